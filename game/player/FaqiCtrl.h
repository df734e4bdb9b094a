#pragma once

#include "game/flow/BattleSystem.h"
#include "game/player/IAttributeSource.h"

// What the artifacts that the player wears do. The fields are effects that the player's body asks for.
class FaqiCtrl : public BattleSystem, public IAttributeSource {
    LAMPLIT_OBJECT(FaqiCtrl, (BattleSystem))

public:
    float faqiAddMaxHp = 0;         // of the most health
    int faqiMaxHp = 0;              // the most health is just this, unless it is 0
    int faqiMaxMp = 0;              // less energy at most
    float faqiRecoverMP = 0;        // energy comes back faster by this part
    int faqiDeathCount = 0;         // deaths that don't count
    int faqiHealCount = 0;          // more pills
    float faqiHealRate = 0;         // by which they heal less
    bool faqiPerfectDodge = false;  // a dodge in the last moment counts
    bool faqiFuTrack = false;       // talismans find their way
    bool faqiDebuffKill = false;    // fire and frost may kill
    bool faqiImmune = false;        // fog does nothing

    AttributeHelper::Split GetAttribute() const override { return {}; }
};
