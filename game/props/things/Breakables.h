#pragma once

#include "game/flow/IHurtObject.h"
#include "game/props/things/Pieces.h"
#include "game/props/things/SimpleProps.h"

// A jar: the first blow breaks it, and there may be something in it.
class TaoGangProp : public OnlyReceiveEventProp, public IHurtObject, public IAimObject {
    LAMPLIT_OBJECT(TaoGangProp, (OnlyReceiveEventProp), rigPieces, dropId)

public:
    std::vector<Ref<RigidBody>> rigPieces;  // its shards, and last the whole jar
    int dropId = 0;                         // of DropData
    void GenDrop();
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;

    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Glass; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;

private:
    void FreeTheWay();
};

// A tombstone that an event breaks.
class MuBeiProp : public OnlyReceiveEventProp {
    LAMPLIT_OBJECT(MuBeiProp, (OnlyReceiveEventProp), pieces)

public:
    std::vector<Ref<RigidBody>> pieces;  // and last the whole stone
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;
};

// Rings at every blow, and whoever is nearest comes to look.
class RopeBellProp : public Component, public IHurtObject {
    LAMPLIT_OBJECT(RopeBellProp, (Component), heard)

public:
    float heard = 25;  // metres
    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Mental; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
};
