#include "framework/data/SafeFiles.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <fstream>
#include <mutex>
#include <sstream>
#include <system_error>

#include "engine/object/Log.h"

namespace Module {
using namespace Engine;
namespace fs = std::filesystem;

// A write goes through three states on the disk: complete new files beside the old ones, then a mark that
// they hold, then the new ones in their places and no mark. With the mark a cut-off write is ended, without
// it forgotten.
static const char* const newEnding = ".new";
static const char* const mark = "Saving.mark";
static std::mutex writing;

[[noreturn]] static void Fail(const fs::path& path) {
    throw std::system_error(errno, std::generic_category(), path.filename().string());
}

static void WriteThrough(const fs::path& path, const std::string& content) {
    int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) Fail(path);
    bool good = true;
    for (size_t done = 0; good && done < content.size();) {
        ssize_t written = write(file, content.data() + done, content.size() - done);
        if (written > 0)
            done += size_t(written);
        else
            good = written < 0 && errno == EINTR;
    }
    good = good && fsync(file) == 0;
    int fault = errno;
    close(file);
    if (good) return;
    unlink(path.c_str());  // gives back the space
    errno = fault;
    Fail(path);
}

void SafeFiles::Sync(const fs::path& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    fsync(file);
    close(file);
}

static fs::path With(fs::path path, const char* ending) {
    return path += ending;
}

// There is no moment without a whole file at `path`.
static void Replace(const fs::path& path) {
    std::error_code ignored;
    if (fs::exists(path)) {
        fs::remove(SafeFiles::Old(path), ignored);
        fs::create_hard_link(path, SafeFiles::Old(path), ignored);
    }
    fs::rename(With(path, newEnding), path);
}

void SafeFiles::Write(const std::vector<File>& files) {
    if (files.empty()) return;
    std::lock_guard lock(writing);
    fs::path folder = files.front().path.parent_path();
    try {
        for (auto& file : files) WriteThrough(With(file.path, newEnding), file.content);
        if (files.size() > 1) {
            Sync(folder);
            WriteThrough(folder / mark, "");
            Sync(folder);
        }
    } catch (...) {
        std::error_code ignored;
        fs::remove(folder / mark, ignored);
        for (auto& file : files) fs::remove(With(file.path, newEnding), ignored);
        throw;
    }
    for (auto& file : files) Replace(file.path);
    Sync(folder);
    if (files.size() > 1 && fs::remove(folder / mark)) Sync(folder);
}

// Ends or forgets what a write left behind when it was cut off.
static void Recover(const fs::path& folder) {
    std::lock_guard lock(writing);
    std::error_code ignored;
    bool complete = fs::exists(folder / mark, ignored);
    std::vector<fs::path> left;
    for (auto& entry : fs::directory_iterator(folder, ignored))
        if (entry.path().extension() == newEnding) left.push_back(entry.path());
    for (auto& file : left) {
        if (complete)
            Replace(fs::path(file).replace_extension());
        else
            fs::remove(file, ignored);
    }
    if (!complete) return;
    SafeFiles::Sync(folder);
    fs::remove(folder / mark, ignored);
}

bool SafeFiles::Read(const fs::path& path, const std::function<void(const std::string&)>& use) {
    Recover(path.parent_path());
    for (auto& version : {path, Old(path)}) {
        std::error_code ignored;
        if (!fs::exists(version, ignored)) continue;
        try {
            std::ifstream file(version, std::ios::binary);
            if (!file) Fail(version);
            std::ostringstream content;
            content << file.rdbuf();
            use(content.str());
            if (version != path && !fs::exists(path, ignored))
                Log::Error("saved file ", path.filename().string(), " is gone, its last version counts");
            return true;
        } catch (const DiskFault&) {
            throw;
        } catch (const std::system_error&) {
            throw;
        } catch (const std::exception& fault) {
            SetAside(version, fault.what());
        }
    }
    return false;
}

void SafeFiles::Keep(const fs::path& path, const std::string& lastVersion) {
    std::lock_guard lock(writing);
    fs::path old = Old(path);
    WriteThrough(With(old, newEnding), lastVersion);
    fs::rename(With(old, newEnding), old);
}

bool SafeFiles::Exists(const fs::path& path) {
    std::error_code ignored;
    return fs::exists(path, ignored) || fs::exists(Old(path), ignored);
}

void SafeFiles::Delete(const fs::path& path) {
    std::error_code ignored;
    fs::remove(Old(path), ignored);  // first: alone, it would count as the file
    fs::remove(path, ignored);
    Sync(path.parent_path());
}

fs::path SafeFiles::Old(const fs::path& path) {
    return With(path, ".old");
}

void SafeFiles::SetAside(const fs::path& path, const std::string& why) {
    fs::path aside;
    std::error_code ignored;
    for (int number = 1; aside.empty() || fs::exists(aside, ignored); number++)
        aside = With(path, (".damaged" + std::to_string(number)).c_str());
    fs::rename(path, aside, ignored);
    Log::Error("saved file ", path.filename().string(), " is of no use (", why, "); it now lies beside as ",
               aside.filename().string());
}

void SafeFiles::DeleteSetAside(const fs::path& folder) {
    std::error_code ignored;
    for (auto& entry : fs::directory_iterator(folder, ignored))
        if (entry.path().extension().string().starts_with(".damaged")) fs::remove(entry.path(), ignored);
}

}  // namespace Module
