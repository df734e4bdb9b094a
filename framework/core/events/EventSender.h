#pragma once

#include <vector>

#include "engine/object/Describe.h"
#include "framework/core/events/EventTools.h"

namespace Module {

// When a level object sends its numbered events.
LAMPLIT_DEFINE_ENUM(SendEventCondition, None, Interactive, AddStation, RemoveStation, Dead, PlayerBorn,
                    StartFight, PutToBag, ExitTrigger)

struct EventID {
    LAMPLIT_DESCRIBE(EventID, (), eventKey, eventArgs)
    int eventKey = 0;
    std::string eventArgs;
    std::string ToString() const { return std::to_string(eventKey); }
};

class IEventSender;

// One wire from a level object: on this condition, these events.
struct EventSender {
    LAMPLIT_DESCRIBE(EventSender, (), predicate, predicateArgs, eventKey)
    SendEventCondition predicate = SendEventCondition::None;
    std::vector<std::string> predicateArgs;
    std::vector<EventID> eventKey;
    Ref<IEventSender> sender;

    void InitSender(Ref<IEventSender> host) { sender = std::move(host); }
    // Called by the host when the condition may have come true.
    void TrySendEvent(const std::vector<std::string>& arg) const;
    void Send() const;
};

class IEventSender : public IEventCallback {
public:
    virtual std::vector<EventSender>& sender() = 0;
    virtual bool TryPredicate(SendEventCondition predicate, const std::vector<std::string>& sendArg,
                              const std::vector<std::string>& predicateArgs) = 0;
};

}  // namespace Module
