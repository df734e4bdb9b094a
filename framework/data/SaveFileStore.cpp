#include "framework/data/SaveFileStore.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <unordered_map>

#include "BuildSettings.h"
#include "engine/object/Log.h"
#include "engine/platform/Storage.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/core/waits/Async.h"
#include "framework/data/AboveData.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/PlayerInfo.h"
#include "framework/data/SafeFiles.h"
#include "framework/data/SaveThread.h"
#include "framework/data/SqlData.h"

namespace Module {

namespace {
struct File {
    std::string name;
    std::filesystem::path path;
    std::vector<SaveFileInfo> info;
    std::optional<std::vector<SaveFileInfo>> lent;    // what it was before
    bool flushing = false;                            // asked for, not yet handed to the saving thread
    bool writing = false;                             // handed to it
    std::unordered_map<OptionalText, size_t> places;  // of the keys; made anew after a deletion

    SaveFileInfo* Find(const OptionalText& key) {
        if (places.empty())
            for (size_t i = 0; i < info.size(); i++) places.emplace(info[i].key, i);
        auto found = places.find(key);
        return found == places.end() ? nullptr : &info[found->second];
    }
};
}  // namespace

static std::deque<File> files;                // in the order of their registration
static bool isKeeping = false;                // KeepWriting is at it
static std::atomic<bool> isUnderWay = false;  // a save
static std::atomic<bool> isRefused = false;   // the last one, by the disk

static File* Find(const std::string& name) {
    for (auto& file : files)
        if (file.name == name) return &file;
    return nullptr;
}

static std::string FileKey() {
    return EncryptionHelper::MD5Encrypt(PlayerInfo::pid() + BuildSettings::saveKeySuffix);
}

void SaveFileStore::InitLocalFile(const std::string& name) {
    if (Find(name)) throw std::invalid_argument("the save file " + name + " is already registered");
    auto& file = files.emplace_back();
    file.name = name;
    file.path = Storage::folder() / name;
    if (leavesFilesAlone) return;
    try {
        SafeFiles::Read(file.path,
                        [&](const std::string& content) { file.info = ReadSaveFile(content, FileKey()); });
    } catch (const std::exception& fault) {  // the disk's
        leavesFilesAlone = true;
        Log::Error("what is reached now will be lost: ", fault.what());
    }
}

OptionalText SaveFileStore::GetString(const std::string& path, const OptionalText& key) {
    auto* file = Find(path);
    auto* entry = file ? file->Find(key) : nullptr;
    return entry ? entry->value : OptionalText();
}

std::optional<std::vector<std::string>> SaveFileStore::GetGroup(const std::string& path,
                                                                const OptionalText& group) {
    auto* file = Find(path);
    if (!file || file->info.empty()) return {};
    std::vector<std::string> values;
    for (auto& entry : file->info)
        if (entry.group == group) values.push_back(entry.value.value_or(""));
    return values;
}

void SaveFileStore::SetString(const std::string& path, const OptionalText& key, const OptionalText& data,
                              const OptionalText& group) {
    auto* file = Find(path);
    if (!file) return;
    if (auto* entry = file->Find(key)) {
        *entry = {group, key, data};
    } else {
        file->places.emplace(key, file->info.size());
        file->info.push_back({group, key, data});
    }
}

void SaveFileStore::DeleteKey(const std::string& path, const OptionalText& key) {
    auto* file = Find(path);
    auto* entry = file ? file->Find(key) : nullptr;
    if (!entry) return;
    file->info.erase(file->info.begin() + (entry - file->info.data()));
    file->places.clear();
}

void SaveFileStore::DeleteGroup(const std::string& path, const OptionalText& group) {
    auto* file = Find(path);
    if (file && std::erase_if(file->info, [&](auto& entry) { return entry.group == group; }))
        file->places.clear();
}

void SaveFileStore::Lend(const std::string& path) {
    auto* file = Find(path);
    if (!file || file->lent) return;
    file->lent = std::exchange(file->info, {});
    file->places.clear();
}

void SaveFileStore::GiveBack(const std::string& path) {
    auto* file = Find(path);
    if (!file || !file->lent) return;
    file->info = *std::exchange(file->lent, std::nullopt);
    file->places.clear();
}

void SaveFileStore::DeleteFile(const std::string& path) {
    auto* file = Find(path);
    if (!file) return;
    SaveThread::Finish();
    if (!leavesFilesAlone) SafeFiles::Delete(file->path);
    file->info.clear();
    file->lent.reset();
    file->places.clear();
    file->flushing = file->writing = false;
}

bool SaveFileStore::Exists(const std::string& path) {
    auto* file = Find(path);
    if (file && file->flushing) return true;
    if (leavesFilesAlone) return file && !file->info.empty();
    if (!SaveThread::isIdle()) SaveThread::Finish();
    return SafeFiles::Exists(Storage::folder() / path);
}

static bool IsFlushing() {
    return std::any_of(files.begin(), files.end(), [](auto& file) { return file.flushing; });
}

// When no save is under way. What the last one could not write is written again.
static void WriteFlushed() {
    bool isAgain = isRefused.exchange(false);
    std::vector<std::pair<std::filesystem::path, std::vector<SaveFileInfo>>> copies;
    for (auto& file : files) {
        file.writing = std::exchange(file.flushing, false) || (isAgain && file.writing);
        if (file.writing) copies.emplace_back(file.path, file.lent.value_or(file.info));
    }
    if (copies.empty() || SaveFileStore::leavesFilesAlone) return;
    isUnderWay = true;
    SaveThread::Run([copies = std::move(copies), key = FileKey()] {
        isRefused = true;
        std::shared_ptr<void> end(nullptr, [](void*) { isUnderWay = false; });
        std::vector<SafeFiles::File> contents;
        for (auto& [path, info] : copies) contents.push_back({path, WriteSaveFile(info, key)});
        auto progress = copies.front().first.parent_path() / ConstKey::Player_data;
        SqlData::SyncJournal(progress);
        SafeFiles::Write(contents);
        SqlData::KeepJournal(progress);
        isRefused = false;
    });
}

// Only one save is under way, and none waits: whatever comes meanwhile goes with the next one.
static Method KeepWriting() {
    constexpr float patience = 5;  // before a refused one is tried again
    isKeeping = true;
    std::shared_ptr<void> end(nullptr, [](void*) { isKeeping = false; });
    while (IsFlushing() || isRefused) {
        co_await Async::WaitForEndOfFrame(&files);
        if (isUnderWay) co_await Async::WaitUntil([] { return !isUnderWay; }, &files);
        WriteFlushed();
        // Whoever asks the thread has its failures told in the log.
        co_await Async::WaitUntil([] { return SaveThread::isIdle() || !isUnderWay; }, &files);
        if (!isRefused) continue;
        AboveData::tellNotSaved();
        co_await Async::WaitforSecondsRealTime(patience, &files);
    }
}

static void FlushSoon() {
    if (!isKeeping) KeepWriting();
}

void SaveFileStore::Flush() {
    for (auto& file : files) file.flushing = true;
    FlushSoon();
}

void SaveFileStore::Flush(const std::string& path) {
    if (auto* file = Find(path)) file->flushing = true;
    FlushSoon();
}

bool SaveFileStore::isSaved() {
    return !IsFlushing() && SaveThread::isIdle() && !isRefused;
}

void SaveFileStore::FinishFlush() {
    SaveThread::Finish();
    WriteFlushed();
    SaveThread::Finish();
}

void SaveFileStore::Clear() {
    Async::StopAsync(&files);
    files.clear();
    isRefused = false;
    leavesFilesAlone = false;
}

}  // namespace Module
