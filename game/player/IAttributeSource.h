#pragma once

#include "game/data/GameAttribute.h"
#include "game/flow/IMonster.h"

class Weapon;

// A battle system that adds to the player's numbers: talents, artifacts, pills. When it changes, it calls
// RefeshAttribute.
class IAttributeSource {
public:
    virtual ~IAttributeSource() = default;
    virtual AttributeHelper::Split GetAttribute() const = 0;  // as long as it is there
    // By how much one blow grows, 0.1 for a tenth; the part is absent when no monster is hit.
    virtual GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const { return {}; }
};
