#include "framework/core/waits/PredicateCallback.h"

#include <algorithm>

#include "engine/object/Log.h"

namespace Module {

static std::vector<Pin<PredicateCallback>> entries;

Pin<PredicateCallback> PredicateCallback::Find(const Identity& id) {
    auto found = std::find_if(entries.begin(), entries.end(), [&](auto& entry) { return entry->id == id; });
    return found == entries.end() ? nullptr : *found;
}

void PredicateCallback::OnCreat(Identity newId, std::function<bool()> newPredicate,
                                std::function<void()> newCallback, bool removeAfter) {
    id = std::move(newId);
    predicate = std::move(newPredicate);
    callback = std::move(newCallback);
    autoRemove = removeAfter;
    entries.push_back(Pin<PredicateCallback>(this));
}

void PredicateCallback::Update() {
    if (entries.empty()) return;
    auto snapshot = entries;
    for (auto& entry : snapshot) {
        bool lives = Guarded("predicate callback", [&] {
            entry->OnUpdate();
            if (!entry->PredicateJudge()) return;
            if (entry->autoRemove) std::erase(entries, entry);
            entry->CallBack();
        });
        if (!lives) std::erase(entries, entry);  // or it fails in every frame
    }
}

void PredicateCallback::Clear() {
    entries.clear();
}

}  // namespace Module
