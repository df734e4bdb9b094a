#include "framework/core/events/EventSender.h"

namespace Module {

void EventSender::TrySendEvent(const std::vector<std::string>& arg) const {
    if (!eventKey.empty() && sender && sender->TryPredicate(predicate, arg, predicateArgs)) Send();
}

void EventSender::Send() const {
    auto events = eventKey;  // an answer may end the host, and this sender with it
    auto from = sender;
    for (auto& event : events) EventTools::SendEvent(event.eventKey, event.eventArgs, from);
}

}  // namespace Module
