/*
 * Keeps the buffs of one agent, adds or restarts them and drops those that are over. RemoveBuff
 * works in two steps: OnRemove makes the buff inactive, then OnUpdate takes it off the list and
 * tells the owner. ClearBuff and OnAgentDead empty the list themselves.
 */
#include "framework/kit/BuffCtrl.h"

#include <algorithm>

namespace Module {

Ref<Buff> BuffCtrl::Add(const std::type_info& kind, Pin<Buff> (*make)(), BuffType type,
                        const BuffOption& option, const Args& args) {
    Pin<Buff> buff;
    // One that was removed and only waits for the next update is no longer there.
    if (type != BuffType::Independent)
        for (auto& one : buffs)
            if (Buff& known = *one; typeid(known) == kind && known.active && !buff) buff = one;
    if (buff && type == BuffType::IgnoreSecond) return {};
    if (!buff) {
        buff = make();
        buff->OnInit(*owner, type, args);
        buff->OnAdd();
        buffs.push_back(buff);
    }
    // For a new buff and a known one alike, so that a repeated one counts from zero with the new
    // option.
    buff->Restart(option);
    owner->OnAddBuff(*buff);
    return buff;
}

void BuffCtrl::RemoveBuff(const std::string& name) {
    // Goes through a copy, as OnRemove may change the list.
    for (auto& buff : std::vector(buffs))
        if (buff->name() == name) buff->OnRemove();
}

void BuffCtrl::RemoveBuff(Buff& buff) {
    if (std::any_of(buffs.begin(), buffs.end(), [&](auto& one) { return one.Get() == &buff; }))
        buff.OnRemove();
}

void BuffCtrl::ClearBuff() {
    for (auto& buff : std::vector(buffs)) buff->OnRemove();
    buffs.clear();
}

bool BuffCtrl::OnUpdate() {
    if (buffs.empty()) return true;
    float seconds = owner->GetUnscaleDelatime(false);
    for (size_t i = 0; i < buffs.size(); i++) {
        if (Pin<Buff> buff = buffs[i]; !buff->OnUpdate(seconds)) {
            buff->OnRemove();
            break;
        }
    }
    for (size_t i = buffs.size(); i-- > 0;) {
        // Going backwards, an erase leaves the lower indexes valid; the index is checked again
        // because OnRemoveBuff may have shortened the list.
        if (i >= buffs.size() || buffs[i]->active) continue;
        Pin<Buff> ended = buffs[i];
        buffs.erase(buffs.begin() + long(i));
        owner->OnRemoveBuff(*ended);
    }
    return true;
}

void BuffCtrl::Pause() {
    paused = true;
    for (auto& buff : buffs) buff->Pause();
}

void BuffCtrl::Continue() {
    paused = false;
    for (auto& buff : buffs) buff->Continue();
}

void BuffCtrl::OnAgentDead() {
    for (auto& buff : std::exchange(buffs, {})) buff->Stop();
}

}  // namespace Module
