#pragma once

#include "engine/time/Method.h"
#include "framework/core/run/GameEntry.h"
#include "game/flow/IHurtObject.h"

// lamplit --scene PlayerSample: a yard to try the player's movements in, without a level around them.
namespace Samples {

using namespace Engine;
using namespace Module;

class PlayerEntry : public GameEntry<PlayerEntry> {
    LAMPLIT_OBJECT(PlayerEntry, (GameEntry<PlayerEntry>), start)

public:
    Ref<Transform> start;

    void Back() override;
    void OnPause() override {}
    void OnContinue() override {}
    void OnStart() override { Begin(); }
    void OnFrame() override;

private:
    Method Begin();
};

// Takes blows and counts them; scripts read them as practice.blows and practice.damage.
class PracticeFigure : public Component, public IHurtObject, public IAimObject {
    LAMPLIT_OBJECT(PracticeFigure, (Component))

public:
    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Paper; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
    void OnCreated() override { home = transform().localRotation(); }

private:
    Quaternion home;
};

void AddPlayerSample();

}  // namespace Samples
