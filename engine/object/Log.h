#pragma once

#include <functional>
#include <locale>
#include <sstream>
#include <string>
#include <vector>

namespace Engine {

// One line of log goes to standard error, and to whoever listens (tests, the developer console).
class Log {
public:
    enum class Level { Info, Warning, Error };

    template <class... Parts>
    static void Info(const Parts&... parts) {
        Write(Level::Info, Join(parts...));
    }
    template <class... Parts>
    static void Warning(const Parts&... parts) {
        Write(Level::Warning, Join(parts...));
    }
    template <class... Parts>
    static void Error(const Parts&... parts) {
        Write(Level::Error, Join(parts...));
    }

    static void Quiet(bool quiet);  // nothing goes to standard error

private:
    template <class... Parts>
    static std::string Join(const Parts&... parts) {
        std::ostringstream out;
        out.imbue(std::locale::classic());
        (out << ... << parts);
        return out.str();
    }
    static void Write(Level level, const std::string& line);
};

// Hears each line while it lives, those of other threads in their threads.
class LogListener {
public:
    using Hear = std::function<void(Log::Level, const std::string& line)>;

    explicit LogListener(Hear hear);
    ~LogListener();
    LogListener(const LogListener&) = delete;
    LogListener& operator=(const LogListener&) = delete;
    static LogListener ErrorsInto(std::vector<std::string>& list);  // which outlives it

private:
    friend class Log;
    const Hear hear;
};

void LogFailure(const std::string& origin);  // of the exception being handled

// Runs a call that must not take its caller down: a failure is logged with its origin, a text or a call that
// makes one, and ends only the call.
template <class Origin, class Call>
bool Guarded(const Origin& origin, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        if constexpr (std::is_invocable_v<const Origin&>)
            LogFailure(origin());
        else
            LogFailure(origin);
        return false;
    }
}

}  // namespace Engine
