#pragma once

#include <string>

namespace SDK {

// Lines about the traffic with the phone, for its developers. Never the content itself: it may be what the
// player typed, bought, or is called.
class Log {
public:
    static void D(const std::string& param);
    static void Received(const std::string& label, const std::string& content);

private:
    static bool isLog();
};

}  // namespace SDK
