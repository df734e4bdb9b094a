#pragma once

#include "engine/object/Component.h"
#include "game/flow/LevelEvents.h"

// Where the player begins in a node, and what happens in the level when the player is born there, fights or
// dies.
class PlayerCreator : public Component, public IEventSender, public IEventReceiver {
    LAMPLIT_OBJECT(PlayerCreator, (Component), eventSender, eventRecivers, flashPoints)

public:
    std::vector<EventSenderEditor> eventSender;
    std::vector<EventReciverEditor> eventRecivers;
    std::vector<Ref<Transform>> flashPoints;  // where scenes can put the player

    void TrySendEvent(SendEventCondition predicate, const std::vector<std::string>& args = {});

    int key() const override { return 0; }
    std::vector<EventSender>& sender() override { return _sender; }
    const std::vector<Pin<EventReceiver>>& receiver() const override { return _receiver; }
    bool TryPredicate(SendEventCondition predicate, const std::vector<std::string>& sendArg,
                      const std::vector<std::string>& predicateArgs) override;
    // What concerns the whole level at once, the rest is the player's (AboveFlow::runPlayerLogical).
    void RunLogical(const LevelAction& action) override;
    void EventCallback(int, Ref<IEventCallback>) override {}

    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::vector<EventSender> _sender;
    std::vector<Pin<EventReceiver>> _receiver;
};
