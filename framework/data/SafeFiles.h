#pragma once

#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

namespace Module {

// The disk is full, locked or takes nothing: nothing is wrong with what lies on it.
struct DiskFault : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Files that must survive a kill, a power cut and a full disk. What is written together appears together:
// either all of it or nothing, and each file's last version stays beside it as "<name>.old".
class SafeFiles {
public:
    struct File {
        std::filesystem::path path;
        std::string content;
    };
    // All in one folder. Raises std::system_error and leaves the files as they were.
    static void Write(const std::vector<File>& files);
    // Offers the file to `use` and, should that raise an exception, its last version. What is of no use is
    // set aside under another name, with a line in the log. False when nothing was left to use. Faults of the
    // disk (DiskFault, std::system_error) condemn no file: they go on to the caller.
    static bool Read(const std::filesystem::path& path,
                     const std::function<void(const std::string& content)>& use);

    // As the last version, without touching the file itself.
    static void Keep(const std::filesystem::path& path, const std::string& lastVersion);

    static void Sync(const std::filesystem::path& path);  // a file or a folder: safe from a power cut then

    static bool Exists(const std::filesystem::path& path);
    static void Delete(const std::filesystem::path& path);  // with its last version

    static std::filesystem::path Old(const std::filesystem::path& path);  // where the last version lies
    static void SetAside(const std::filesystem::path& path, const std::string& why);
    static void DeleteSetAside(const std::filesystem::path& folder);
};

}  // namespace Module
