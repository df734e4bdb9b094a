#pragma once

#include <functional>
#include <map>
#include <string>

#include "framework/core/values/Value.h"

namespace SDK {
using namespace Module;

// An object on the phone's side of the game, whose methods are called by name. It answers at once with a
// value or later with a message.
class PhoneObject {
public:
    // The "Instance" of a class. Raises std::runtime_error when the phone has no such class.
    static PhoneObject& Instance(const std::string& className);
    static void Add(const std::string& className, PhoneObject object);

    std::map<std::string, std::function<Value(const Args&)>> methods;

    Value Call(const std::string& method, const Args& arguments = {}) const;
};

// Calls an operation, with one text, of whichever component of the scene object "UACommunication" has it.
void SendPhoneMessage(const std::string& method, const std::string& text);

}  // namespace SDK
