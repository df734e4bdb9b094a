#pragma once

#include "engine/animation/Animator.h"
#include "game/flow/IHurtObject.h"
#include "game/props/things/PaperPeople.h"
#include "game/props/things/SimpleProps.h"

// A gong. Hands strike it, and so does whatever meets it, from afar, too. Locked, its turn hasn't come.
class GongProp : public OnlyInteractive, public IHurtObject {
    LAMPLIT_OBJECT(GongProp, (OnlyInteractive), disc, rest, notYet)

public:
    Ref<Transform> disc;
    float rest = 5;      // seconds until it is still
    std::string notYet;  // key of what the player is told while it is locked

    bool canInteractive() const override { return !swings && OnlyInteractive::canInteractive(); }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool CanInteractiveDeep(bool fromMonster) override;
    void OnInteractive() override { Sound(); }

    Transform& transform() const override { return Component::transform(); }
    Hurtmaterial hurtMaterial() const override { return Hurtmaterial::Mental; }
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;

private:
    Method Sound();
    bool swings = false;
};

// Guests of a rite. Whoever stands before them a moment too long is seen, which the level hears of as their
// Interactive. While they bow (On) they see nobody, and Locked they mind nobody any more.
class GuestsProp : public OnlyReceiveEventProp {
    LAMPLIT_OBJECT(GuestsProp, (OnlyReceiveEventProp), eye, floor, bowTime, patience)

public:
    Ref<Transform> eye;                  // from where they look; absent: they only bow
    Bounds floor;                        // that they overlook, from here
    float bowTime = 6, patience = 1.2f;  // seconds

    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;
    void OnFrame() override;
    void Notice();  // the player, whatever they do

private:
    bool Sees() const;
    void Pose();

    float bows = 0;  // seconds left
    float seen = 0;  // seconds of him; below 0 they look elsewhere
};

// One of them. Struck, he sways, and now they all know who is there.
class GuestBody : public PaperBody {
    LAMPLIT_OBJECT(GuestBody, (PaperBody))

public:
    Damage& OnHurt(const Ref<ITarget>& source, Damage& damage) override;
};
