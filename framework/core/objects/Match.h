#pragma once

#include <vector>

#include "framework/core/values/Identity.h"

namespace Module {

// Something that looks for its counterparts: a key and its door, a prop and the place it belongs to.
class IMatch {
public:
    virtual ~IMatch() = default;
    virtual void OnMatchSuccess(const std::vector<Ref<IMatch>>& targets) = 0;
    virtual bool CanMatch(const Ref<IMatch>& target) = 0;
};

// Objects under one key learn of each other when they join. Stores without members leave the registry.
class Match : public Object {
public:
    static Pin<Match> GetMatch(const Identity& key, const Identity& tag = {});  // the first use gives the tag
    static void ClearAll();
    static void ClearTag(const Identity& tag);
    static void CleaMatch(const Identity& key);  // its members stay with it

    Match(Identity key, Identity tag) : matchKey(std::move(key)), tag(std::move(tag)) {}
    const Identity matchKey, tag;

    void TryAddToStore(const Ref<IMatch>& target);
    bool CanMatch(const std::vector<Ref<IMatch>>& targets) const;
    void RemoveMatch(const Ref<IMatch>& member);
    void ClearStore() { matchStore.clear(); }
    std::string ToString() const { return matchKey.ToString(); }

private:
    std::vector<Ref<IMatch>> matchStore;
    bool used = false;  // the very first member meets nobody and isn't told so
};

}  // namespace Module
