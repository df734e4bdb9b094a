#include "engine/object/Log.h"

#include <cstdio>
#include <utility>

namespace Engine {

static Log::Listener listener;
static bool quiet = false;

Log::Listener Log::Listen(Listener next) {
    return std::exchange(listener, std::move(next));
}

void Log::Quiet(bool value) {
    quiet = value;
}

void Log::Write(Level level, const std::string& line) {
    static const char* const names[] = {"", "warning: ", "error: "};
    if (!quiet) std::fprintf(stderr, "%s%s\n", names[int(level)], line.c_str());
    if (listener) listener(level, line);
}

void LogFailure(const std::string& origin) {
    try {
        throw;
    } catch (const std::exception& failure) {
        Log::Error(origin, ": ", failure.what());
    } catch (...) {
        Log::Error(origin, ": unknown failure");
    }
}

}  // namespace Engine
