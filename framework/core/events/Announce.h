#pragma once

#include "engine/object/Log.h"
#include "framework/core/events/EventKeys.h"

namespace Module {

// Raises an event for who has more to do than to tell it: that a listener fails is only logged.
//     Announce(Events::OnPlayerDeath);
template <class... Args>
void Announce(const EventKey<Args...>& key, std::type_identity_t<Passed<Args>>... args) {
    Guarded(key.name, [&] { EventCenter::Dispatch(key, args...); });
}

}  // namespace Module
