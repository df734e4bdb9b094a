#pragma once

#include <string>

namespace SDK {

// What stands in for the phone on other machines: advertisements, purchases, analytics, common services and
// the real-name check behind the same names, answering as late and by the same messages as the real ones.
class Phone {
public:
    // How advertisements end. Silent ones never answer.
    enum class Advertisement { Watched, ClosedEarly, Failed, Silent };
    static inline Advertisement advertisement = Advertisement::Watched;

    static inline bool isRegistered = true;  // with the real name
    static inline bool isVerified = true;    // what the real-name dialog finds
    static inline int userType = 0;          // 0 may play at any time

    static void Open();
};

}  // namespace SDK
