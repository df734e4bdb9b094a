#pragma once

#include "engine/asset/Asset.h"
#include "game/flow/BattleTypes.h"

// How one weapon strikes, as a configuration asset.
class WeaponArgs : public Asset {
    LAMPLIT_OBJECT(WeaponArgs, (Asset), attackForce, forceDelay, animationToRagdollTime, hitSoundRange,
                   attackValue, flawValue, fireDebuffValue, iceDebuffValue, thunderDebuffValue,
                   paralysisValue)

public:
    float attackForce = 5000;  // that a killed thing is pushed with
    float forceDelay = 0.3f, animationToRagdollTime = 0.3f;
    float hitSoundRange = 10;  // how far monsters hear a hit
    // How many times the plain values a fully charged attack has.
    float attackValue = 1, flawValue = 1, fireDebuffValue = 1, iceDebuffValue = 1, thunderDebuffValue = 1,
          paralysisValue = 1;
};
