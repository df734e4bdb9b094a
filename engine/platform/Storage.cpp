/*
 * Settles where the game's files go, making the folder on the way. The first call of folder()
 * picks the user's own place unless SetFolder or Claim has named another before.
 */
#include "engine/platform/Storage.h"

#include <fcntl.h>
#include <sys/file.h>

#include <cerrno>
#include <cstdlib>
#include <stdexcept>

namespace Engine {

static std::filesystem::path chosen;

// The user's own folder for one kind of files (XDG).
static std::filesystem::path UserFolder(const char* variable, const char* belowHome) {
    // A variable that is set but empty counts as absent. With only HOME=/home/me, the data goes to
    // /home/me/.local/share/lamplit.
    const char *named = std::getenv(variable), *home = std::getenv("HOME");
    return (named && *named ? std::filesystem::path(named)
                            : std::filesystem::path(home && *home ? home : ".") / belowHome) /
           "lamplit";
}

void Storage::SetFolder(std::filesystem::path folder) {
    // Absolute, so that a later change of the working directory doesn't move it.
    chosen = std::filesystem::absolute(folder);
    std::error_code fault;
    std::filesystem::create_directories(chosen, fault);
    if (fault)
        throw std::runtime_error("Progress can't be kept in " + chosen.string() + ": " + fault.message() +
                                 "\nAnother folder is chosen with ./play --data DIR\n"
                                 "进度存不进这里，请用 ./play --data DIR 另选文件夹。");
}

const std::filesystem::path& Storage::folder() {
    if (chosen.empty()) SetFolder(UserFolder("XDG_DATA_HOME", ".local/share"));
    return chosen;
}

std::filesystem::path Storage::cache() {
    return UserFolder("XDG_CACHE_HOME", ".cache");
}

bool Storage::Claim(const std::filesystem::path& folder) {
    if (!folder.empty()) SetFolder(folder);
    int held = open(Storage::folder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // stays open
    // The lock lasts as long as the descriptor, which O_CLOEXEC keeps from started programs, or
    // they could hold it after the game has ended. Only a lock held elsewhere gives false; any
    // other failure lets the game run.
    return flock(held, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

}  // namespace Engine
