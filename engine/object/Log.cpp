/*
 * Sends each line to standard error unless quiet, then to the registered listeners under one lock.
 * Listeners enter themselves on construction and leave on destruction, so the list can hold plain
 * pointers.
 */
#include "engine/object/Log.h"

#include <cstdio>
#include <mutex>

namespace Engine {

static std::recursive_mutex listening;  // who hears a line may log one
static std::vector<const LogListener*> listeners;
static bool quiet = false;

LogListener::LogListener(Hear hear) : hear(std::move(hear)) {
    std::scoped_lock lock(listening);
    listeners.push_back(this);
}

LogListener::~LogListener() {
    std::scoped_lock lock(listening);
    std::erase(listeners, this);
}

LogListener LogListener::ErrorsInto(std::vector<std::string>& list) {
    // Built in place in the caller, so the address that the constructor registered stays right.
    return LogListener([&list](Log::Level level, const std::string& line) {
        if (level == Log::Level::Error) list.push_back(line);
    });
}

void Log::Quiet(bool value) {
    quiet = value;
}

void Log::Write(Level level, const std::string& line) {
    static const char* const names[] = {"", "warning: ", "error: "};
    if (!quiet) std::fprintf(stderr, "%s%s\n", names[int(level)], line.c_str());
    std::scoped_lock lock(listening);
    for (auto* listener : std::vector(listeners)) listener->hear(level, line);
}

void LogFailure(const std::string& origin) {
    // Throws the current exception again to learn its type, which needs a caller inside a catch
    // block.
    try {
        throw;
    } catch (const std::exception& failure) {
        Log::Error(origin, ": ", failure.what());
    } catch (...) {
        Log::Error(origin, ": unknown failure");
    }
}

}  // namespace Engine
