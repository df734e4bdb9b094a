#pragma once

#include "engine/time/Pace.h"
#include "engine/ui/Sprite.h"
#include "game/props/things/Lantern.h"

// On something special of the level: notices whether the player has it in view.
class SpecialPropMark : public Component {
    LAMPLIT_OBJECT(SpecialPropMark, (Component), tar)

public:
    Ref<Transform> tar;  // the point that counts
    bool isVisiable = false;

    virtual void UpdateInCamera();
    virtual void OnSaw() {}
    virtual void OnUnSaw() {}
    void OnFrame() override;

private:
    Beat looks{3};
};

// Of all lanterns only the nearest one is told of ("OnSpecialPropSaw").
class SpecialPropMarkDenglong : public SpecialPropMark {
    LAMPLIT_OBJECT(SpecialPropMarkDenglong, (SpecialPropMark), light, unlight)

public:
    static inline Ref<SpecialPropMarkDenglong> minDisDenglong;  // the nearest one

    Pin<Sprite> light, unlight;  // its picture, lit and not
    float distance2player = 9999;

    void UpdateInCamera() override;
    void OnSaw() override { Tell(true); }
    void OnUnSaw() override { Tell(false); }
    void OnCreated() override;
    void OnDisabled() override;

private:
    void Tell(bool isSeen);
    Ref<FuHuoDengLongProp> propBase;
};
