/*
 * Holds the table from key text to event behind the typed calls of the header. Find and Add are
 * the untyped half of AddDispatcher, which looks a key up, creates a missing event and reports
 * differing argument types through WrongTypes.
 */
#include "framework/core/events/EventCenter.h"

#include <stdexcept>
#include <unordered_map>

#include "engine/object/TypeName.h"

namespace Module {

// Never freed: keys hold on to their events, and handlers may still leave while the program ends.
static auto& events = *new std::unordered_map<std::string, std::unique_ptr<GameEventBase>>;

GameEventBase* EventCenter::Find(const std::string& key) {
    auto found = events.find(key);
    return found == events.end() ? nullptr : found->second.get();
}

// Call it only for a key that Find doesn't know: replacing an event would free the old one, to
// which an EventKey may still point.
GameEventBase& EventCenter::Add(std::unique_ptr<GameEventBase> event) {
    auto& place = events[event->ID];
    place = std::move(event);
    return *place;
}

void EventCenter::WrongTypes(const GameEventBase& event, const std::type_info& asked) {
    throw std::logic_error("the event \"" + event.ID + "\" has the arguments " + TypeName(event.Arguments()) +
                           ", not " + TypeName(asked));
}

size_t EventCenter::listeners() {
    size_t count = 0;
    for (auto& [key, event] : events) count += event->Count();
    return count;
}

void EventCenter::Clear() {
    for (auto& [key, event] : events) event->Clear();
}

}  // namespace Module
