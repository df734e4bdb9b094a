/*
 * Keeps the phone's objects by class name and carries traffic both ways: the game finds an object
 * with Instance and runs its methods with Call, and answers come back through SendPhoneMessage to
 * a component of the scene. The first Instance fills the table by way of Phone::Open. An unknown
 * class or method throws, while a message without a receiver is only logged.
 */
#include "framework/data/phone/PhoneObject.h"

#include "engine/object/Classes.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "framework/data/phone/Phone.h"

namespace SDK {

// Made at the first use, so it doesn't depend on the order in which static objects are set up.
static std::map<std::string, PhoneObject>& All() {
    static std::map<std::string, PhoneObject> all;
    return all;
}

PhoneObject& PhoneObject::Instance(const std::string& className) {
    // An empty table is the sign that the phone isn't open yet.
    if (All().empty()) Phone::Open();
    auto found = All().find(className);
    if (found == All().end()) throw std::runtime_error("the phone has no class " + className);
    return found->second;
}

void PhoneObject::Add(const std::string& className, PhoneObject object) {
    // The map keeps its entries in place, so references from Instance stay valid and see the
    // replacement.
    All()[className] = std::move(object);
}

Value PhoneObject::Call(const std::string& method, const Args& arguments) const {
    auto found = methods.find(method);
    if (found == methods.end()) throw std::runtime_error("the phone's object has no method " + method);
    return found->second(arguments);
}

void SendPhoneMessage(const std::string& method, const std::string& text) {
    auto receiver = World::Find("UACommunication");
    if (!receiver) return Engine::Log::Error("nobody receives the phone's message ", method);
    // The loop runs over its own list, whatever the operation does to the object's components.
    auto parts = receiver->components();
    for (auto& part : parts)
        if (auto* info = Classes::Of(*part); info && info->operations.contains(method)) {
            // The operation takes its arguments as a JSON array, here with the text as the only
            // element. The first component that knows the name ends the search.
            Guarded(method.c_str(), [&] { info->operations.at(method)(*part, Json::array({text})); });
            return;
        }
    Engine::Log::Error("UACommunication has no operation for the phone's message ", method);
}

}  // namespace SDK
