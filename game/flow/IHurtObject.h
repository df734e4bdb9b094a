#pragma once

#include "framework/core/objects/Targets.h"
#include "game/flow/Damage.h"

LAMPLIT_DEFINE_ENUM(Hurtmaterial, None, Mental, Wood, Stone, Meat, Close, Paper, Glass, Plastic, Water)

// Anything that a weapon can hit.
class IHurtObject {
public:
    virtual ~IHurtObject() = default;
    virtual bool hurtDestroy() const { return true; }  // stops a thrown talisman
    virtual Transform& transform() const = 0;
    virtual Hurtmaterial hurtMaterial() const = 0;
    // What remains of the hit goes back to the weapon.
    virtual Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) = 0;
};

// Marks what the player's aim may hold on to.
class IAimObject {
public:
    virtual ~IAimObject() = default;
};
