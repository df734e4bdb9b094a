#pragma once

#include <string>

#include "engine/object/Describe.h"

namespace SDK {

// How advertisements end. Silent ones never answer.
LAMPLIT_DEFINE_ENUM(Advertisement, Watched, ClosedEarly, Failed, Silent)

// How payments end. A silent one was paid, but only who asks for open orders hears of it.
LAMPLIT_DEFINE_ENUM(Payment, Paid, Refused, Failed, Silent)

// What stands in for the phone on other machines: advertisements, purchases, analytics, common services and
// the real-name check behind the same names, answering as late and by the same messages as the real ones.
class Phone {
public:
    static inline Advertisement advertisement = Advertisement::Watched;  // "do Advertisement Failed"
    static inline Payment payment = Payment::Paid;                       // "do Payment Refused"
    static inline bool isRegistered = true;                              // with the real name
    static inline bool isVerified = true;                                // what the real-name dialog finds
    static inline int userType = 0;                                      // 0 may play at any time

    static void Open();
};

}  // namespace SDK
