/*
 * Introduces objects that join under the same key, in whatever order they arrive. Each store sits
 * in one shared list from its first use until its last member is removed or it is cleared by key,
 * by tag or altogether.
 */
#include "framework/core/objects/Match.h"

#include <algorithm>

namespace Module {

static std::vector<Pin<Match>> matchDic;

Pin<Match> Match::GetMatch(const Identity& key, const Identity& tag) {
    for (auto& match : matchDic)
        if (match->matchKey == key) return match;
    matchDic.push_back(New<Match>(key, tag));
    return matchDic.back();
}

void Match::TryAddToStore(const Ref<IMatch>& target) {
    if (used) {
        // A copy, because a member may join or leave from within OnMatchSuccess and change
        // matchStore. With A stored and B joining, A is told {B}, then B is told {A}.
        auto members = matchStore;
        for (auto& member : members)
            if (member) member->OnMatchSuccess({target});
        target->OnMatchSuccess(members);
    }
    used = true;
    matchStore.push_back(target);
}

bool Match::CanMatch(const std::vector<Ref<IMatch>>& targets) const {
    return std::all_of(targets.begin(), targets.end(), [&](auto& target) {
        return std::find(matchStore.begin(), matchStore.end(), target) != matchStore.end();
    });
}

void Match::RemoveMatch(const Ref<IMatch>& member) {
    auto found = std::find(matchStore.begin(), matchStore.end(), member);
    if (found != matchStore.end()) matchStore.erase(found);
    // The list may hold the last Pin to this object, so nothing here may touch its fields after
    // the erase.
    if (matchStore.empty()) std::erase(matchDic, Pin<Match>(this));
}

void Match::ClearAll() {
    for (auto& match : matchDic) match->ClearStore();
    matchDic.clear();
}

void Match::ClearTag(const Identity& tag) {
    std::erase_if(matchDic, [&](auto& match) {
        if (!(match->tag == tag)) return false;
        match->ClearStore();
        return true;
    });
}

void Match::CleaMatch(const Identity& key) {
    std::erase_if(matchDic, [&](auto& match) { return match->matchKey == key; });
}

}  // namespace Module
