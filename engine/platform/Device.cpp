/*
 * Answers questions about the machine from Linux's files and calls, and keeps what the game sets
 * in plain variables. A file that can't be read gives an empty string, which NumberIn turns into
 * 0, so a missing source needs no handling of its own. Orientation, wakefulness and the
 * gyroscope's state are merely remembered here, for others to set and ask.
 */
#include "engine/platform/Device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <optional>
#include <random>
#include <thread>

#include "engine/object/Log.h"
#include "engine/platform/Network.h"
#include "engine/platform/Storage.h"

namespace Engine {

namespace {

ScreenOrientation held = ScreenOrientation::LandscapeLeft;
bool awake = false, gyroscope = false;
// Empty means that there is no gyroscope, which is not the same as one at rest with a rate of
// zero.
std::optional<Vector3> turning;
// Empty until PretendNetwork is called; from then on its value replaces the look at the
// interfaces.
std::optional<bool> network;

std::string FirstLine(const std::filesystem::path& file) {
    std::ifstream in(file);
    std::string line;
    std::getline(in, line);
    return line;
}

// What follows the name on its line: `PRETTY_NAME="Debian GNU/Linux 12"`, `cpu MHz : 2400.0`.
std::string Entry(const char* file, const std::string& name) {
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) {
        if (line.compare(0, name.size(), name) != 0) continue;
        // In `PRETTY_NAME="Debian GNU/Linux 12"` the name takes 11 characters and `="` two more,
        // so the value begins at 13 and ends before the closing quote. A line with nothing after
        // its separators is passed over and the search goes on.
        size_t from = line.find_first_not_of(" \t:=\"", name.size()), to = line.find_last_not_of(" \"");
        if (from != line.npos) return line.substr(from, to - from + 1);
    }
    return {};
}

double NumberIn(const std::string& text) {
    // stod throws on text that doesn't begin with a number and on one that a double can't hold;
    // both count as 0.
    try {
        return text.empty() ? 0 : std::stod(text);
    } catch (const std::exception&) {
        return 0;
    }
}

bool IsIdentifier(const std::string& text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

// Everything that has no place in a web address as it stands becomes its "%20" form.
std::string Escaped(const std::string& address) {
    static const char* digits = "0123456789ABCDEF";
    std::string escaped;
    // Unsigned, so that a byte such as 0xC3 becomes %C3; as a negative char it would index outside
    // the digits. A percent sign passes unchanged, so what is escaped already isn't escaped twice.
    for (unsigned char c : address) {
        if (c > ' ' && c < 0x7f && !std::strchr("\"<>\\^`{|}", c))
            escaped += char(c);
        else
            (escaped += '%') += {digits[c >> 4], digits[c & 15]};
    }
    return escaped;
}

}  // namespace

std::string Device::uniqueIdentifier() {
    auto file = Storage::folder() / "device";
    std::string identifier = FirstLine(file);
    // Anything but 32 lower-case hexadecimal digits, a missing or damaged file included, is
    // replaced by a new identifier.
    if (IsIdentifier(identifier)) return identifier;
    std::random_device chance;
    identifier.clear();
    for (int i = 0; i < 32; i++) identifier += "0123456789abcdef"[chance() % 16];
    std::ofstream out(file);
    // The new identifier is returned even if it couldn't be written. It isn't kept in memory, so a
    // later call may then make another.
    if (!(out << identifier << '\n' << std::flush)) Log::Error("cannot write ", file.string());
    return identifier;
}

std::string Device::model() {
    for (const char* file : {"/sys/class/dmi/id/product_name", "/proc/device-tree/model"})
        if (std::string name = FirstLine(file); !name.empty())
            return name.c_str();  // the latter ends in a zero
    return "unknown";
}

std::string Device::system() {
    // Zeroed, so that a failing uname leaves empty names.
    utsname names{};
    uname(&names);
    std::string distribution = Entry("/etc/os-release", "PRETTY_NAME");
    return std::string(names.sysname) + " " + names.release +
           (distribution.empty() ? "" : " (" + distribution + ")");
}

const char* Device::applicationIdentifier() {
    return "org.lamplit.game";
}

const char* Device::applicationVersion() {
    return "1.0.0";
}

int Device::systemMemory() {
    // The shift comes after the product: 4194304 pages of 4096 bytes give 16384 megabytes.
    return int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGE_SIZE) >> 20);
}

int Device::graphicsMemory() {
    double most = 0;
    // With an error code the walk is empty where the folder is missing, instead of throwing.
    std::error_code none;
    for (auto& card : std::filesystem::directory_iterator("/sys/class/drm", none))
        most = std::max(most, NumberIn(FirstLine(card.path() / "device/mem_info_vram_total")));
    return int(most / (1 << 20));
}

int Device::processorFrequency() {
    // This file counts in kilohertz, so 2400000 becomes 2400; the fallback is in megahertz
    // already.
    double kilohertz = NumberIn(FirstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"));
    return int(kilohertz > 0 ? kilohertz / 1000 : NumberIn(Entry("/proc/cpuinfo", "cpu MHz")));
}

ScreenOrientation Device::orientation() {
    return held;
}
void Device::orientation(ScreenOrientation value) {
    held = value;
}
bool Device::keepAwake() {
    return awake;
}
void Device::keepAwake(bool value) {
    awake = value;
}

bool Device::hasGyroscope() {
    return turning.has_value();
}
bool Device::gyroscopeEnabled() {
    return gyroscope;
}
void Device::gyroscopeEnabled(bool value) {
    gyroscope = value;
}
Vector3 Device::gyroscopeRate() {
    return gyroscope ? turning.value_or(Vector3()) : Vector3();
}
void Device::SetGyroscopeRate(const Vector3& rate) {
    turning = rate;
}
void Device::ForgetGyroscope() {
    turning.reset();
}

void PretendNetwork(bool isThere) {
    network = isThere;
}

// Looks for an interface that is up and running, isn't the loopback and has an IPv4 or IPv6
// address. That tells nothing about whether a server far away would answer.
bool Device::isNetworkReachable() {
    if (network) return *network;
    ifaddrs* all = nullptr;
    if (getifaddrs(&all)) return false;
    bool reachable = false;
    for (ifaddrs* one = all; one; one = one->ifa_next) {
        bool runs = (one->ifa_flags & (IFF_UP | IFF_RUNNING)) == (IFF_UP | IFF_RUNNING) &&
                    !(one->ifa_flags & IFF_LOOPBACK);
        // An interface may be listed without an address, and then the pointer is null.
        int family = one->ifa_addr ? one->ifa_addr->sa_family : AF_UNSPEC;
        reachable |= runs && (family == AF_INET || family == AF_INET6);
    }
    freeifaddrs(all);
    return reachable;
}

bool Device::OpenAddress(const std::string& address) {
    std::string scheme = address.substr(0, address.find("://"));
    std::transform(scheme.begin(), scheme.end(), scheme.begin(),
                   [](unsigned char c) { return std::tolower(c); });
    if ((scheme != "http" && scheme != "https") || address.size() <= scheme.size() + 3) {
        Log::Error("not a web address: ", address);
        return false;
    }
    std::string browser = "xdg-open", escaped = Escaped(address);
    // The address is one argument of its own, with no shell in between to read its signs. Both
    // strings must outlive the spawn call, since only pointers are passed.
    char* words[] = {browser.data(), escaped.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, words[0], nullptr, nullptr, words, environ)) {
        Log::Error("no browser to open ", escaped);
        return false;
    }
    // A child that nobody waits for stays behind as a zombie. A thread of its own does the
    // waiting, so that the game goes on while the browser opens.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace Engine
