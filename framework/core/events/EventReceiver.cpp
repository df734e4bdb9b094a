/*
 * Wires one numbered event to a list of actions on a level object. After InitReceiver has
 * registered it, each event that arrives runs the actions in order and reports every one to the
 * sender, until Dispose unregisters it. The eventKey must stay the same in between, or Dispose
 * looks under another key.
 */
#include "framework/core/events/EventReceiver.h"

namespace Module {

void EventReceiver::InitReceiver(Ref<IEventReceiver> eventReceiver) {
    receiver = std::move(eventReceiver);
    ResetValue();
}

// Also starts a used-up receiver afresh; registering again adds no second handler, since Register
// removes an equal one first.
void EventReceiver::ResetValue() {
    currReceiveCount = 0;
    EventTools::ReceiveEvent(eventKey, {this, &EventReceiver::OnGetEvent});
}

void EventReceiver::Dispose() {
    EventTools::UnReceiveEvent(eventKey, {this, &EventReceiver::OnGetEvent});
}

void EventReceiver::OnGetEvent(const std::string& eventArgs, const Ref<IEventCallback>& sender) {
    if (receiveCount != -1) {
        // Compared before counting: a receiveCount of 1 lets the counts 0 and 1 pass and stops at
        // 2.
        if (currReceiveCount > receiveCount) return;
        currReceiveCount++;
    }
    auto actions = logical;  // an action may change the wiring
    for (auto& action : actions) {
        if (!receiver) return;  // ended by an action, or earlier in this frame
        auto flag = action.save ? RunLogicalFlag::WithPerformance | RunLogicalFlag::Save
                                : RunLogicalFlag::WithPerformance;
        receiver->RunLogical({action.logical, action.args, sender, flag, eventArgs});
        if (sender) sender->EventCallback(eventKey, receiver);
    }
}

}  // namespace Module
