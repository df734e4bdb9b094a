#include "engine/platform/Storage.h"

#include <fcntl.h>
#include <sys/file.h>

#include <cerrno>
#include <cstdlib>

namespace Engine {

static std::filesystem::path chosen;

void Storage::SetFolder(std::filesystem::path folder) {
    chosen = std::filesystem::absolute(folder);
    std::filesystem::create_directories(chosen);
}

const std::filesystem::path& Storage::folder() {
    if (chosen.empty()) {
        const char* data = std::getenv("XDG_DATA_HOME");
        const char* home = std::getenv("HOME");
        SetFolder(data && *data ? std::filesystem::path(data) / "lamplit"
                                : std::filesystem::path(home && *home ? home : ".") / ".local/share/lamplit");
    }
    return chosen;
}

bool Storage::Claim(const std::filesystem::path& folder) {
    if (!folder.empty()) SetFolder(folder);
    int held = open(Storage::folder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);  // stays open
    return flock(held, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

}  // namespace Engine
