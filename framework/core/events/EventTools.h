#pragma once

#include "framework/core/events/EventCenter.h"

namespace Module {

// Told by a receiver that it has run one action for the numbered event.
class IEventCallback {
public:
    virtual ~IEventCallback() = default;
    virtual void EventCallback(int eventID, Ref<IEventCallback> receiver) = 0;
};

// The numbered events by which level designers wire objects together. They carry a text and their sender.
class EventTools {
public:
    using Handler = Callback<const std::string&, const Ref<IEventCallback>&>;

    static std::string GetKey(int id) { return "EventKey_" + std::to_string(id); }
    static void SendEvent(int id, const std::string& arg, const Ref<IEventCallback>& sender) {
        EventCenter::Dispatch<std::string, Ref<IEventCallback>>(GetKey(id), arg, sender);
    }
    static void ReceiveEvent(int id, Handler handler) {
        EventCenter::Register<std::string, Ref<IEventCallback>>(GetKey(id), std::move(handler));
    }
    static void UnReceiveEvent(int id, const Handler& handler) {
        EventCenter::UnRegister<std::string, Ref<IEventCallback>>(GetKey(id), handler);
    }
};

}  // namespace Module
