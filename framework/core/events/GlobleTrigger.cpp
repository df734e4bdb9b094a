/*
 * Keeps values waiting under a key until Trigger takes them out and passes them to a callback; a
 * key that is already waiting keeps its first value.
 */
#include "framework/core/events/GlobleTrigger.h"

#include <algorithm>

namespace Module {

static std::vector<std::pair<Identity, Args>> waiting;

static auto Find(const Identity& key) {
    return std::find_if(waiting.begin(), waiting.end(), [&](auto& one) { return one.first == key; });
}

void GlobleTrigger::AddTrigger(const Identity& key, Args value) {
    if (Find(key) == waiting.end()) waiting.emplace_back(key, std::move(value));
}

void GlobleTrigger::Trigger(const Identity& key, const std::function<void(const Args&)>& callback) {
    auto found = Find(key);
    if (found == waiting.end()) return;
    // Moved out and erased before the callback runs, so that the callback may add the same key
    // again or clear the list without touching the value it reads. An empty callback still uses
    // the value up.
    Args value = std::move(found->second);
    waiting.erase(found);
    if (callback) callback(value);
}

void GlobleTrigger::Clear() {
    waiting.clear();
}

}  // namespace Module
