#pragma once

#include "engine/animation/Animator.h"
#include "engine/navigation/NavObstacle.h"
#include "game/props/things/SimpleProps.h"

// Two halves of a disc, of which one is missing: the bag has it.
class YinYangJiGuanProp : public PropsBase {
    LAMPLIT_OBJECT(YinYangJiGuanProp, (PropsBase), yinPart, yangPart, lostYinOrYang, effect)

public:
    Ref<Transform> yinPart, yangPart;
    bool lostYinOrYang = false;  // the dark half is the missing one
    Ref<SceneObject> effect;

    bool canInteractive() const override {
        return PropsBase::canInteractive() && ContainStation(PropsStation::Off);
    }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool showBiling() const override { return canInteractive(); }
    std::string tips() const override { return BagTips(); }
    std::string question() const override;  // of who carries what is missing
    void OnInteractive() override;
    void MatchSuccess() override { RunLogicalOnSelf(RunLogicalName::On); }
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;

private:
    const Ref<Transform>& LostPart() const { return lostYinOrYang ? yinPart : yangPart; }
};

// A whole one, that events light.
class YinYangJiGuan2Prop : public PropsBase {
    LAMPLIT_OBJECT(YinYangJiGuan2Prop, (PropsBase), effect)

public:
    Ref<SceneObject> effect;
    bool canInteractive() const override {
        return PropsBase::canInteractive() && ContainStation(PropsStation::Off);
    }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool showBiling() const override { return canInteractive(); }
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;
};

// A statue that is turned from one pose to the other.
class YuYaoDiaoXiangProp : public PropsBase {
    LAMPLIT_OBJECT(YuYaoDiaoXiangProp, (PropsBase), anim, animBlendName, animTime)

public:
    Ref<Animator> anim;
    std::string animBlendName = "Open";  // the animator's number, from 0 to 1
    float animTime = 2;                  // seconds

    bool canInteractive() const override;  // not while somebody strong fights: whom it calls, or another one
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    void OnInteractive() override;
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;

private:
    void Pose(RunLogicalName logical);
    void Blend(float to);
};

// A seal that a scene breaks.
class FengYinProp : public OnlyInteractive {
    LAMPLIT_OBJECT(FengYinProp, (OnlyInteractive), animPoint, flashPointIndex, loadScenes)

public:
    Ref<Transform> animPoint;             // where the scene plays
    int flashPointIndex = 0;              // where the player stands after it
    std::vector<std::string> loadScenes;  // that come and go with it

    bool canInteractive() const override {
        return OnlyInteractive::canInteractive() && !ContainStation(PropsStation::Locked);
    }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    void OnInteractive() override;
    void OnRunPerformance(const LevelAction& action) override;
    void ShowCollider(bool show);
};

// A red seal across a way: it goes out, and can burn again.
class FengYinHongProp : public OnlyInteractive {
    LAMPLIT_OBJECT(FengYinHongProp, (OnlyInteractive))

public:
    bool canInteractive() const override {
        return OnlyInteractive::canInteractive() && !ContainStation(PropsStation::Hide);
    }
    InterActiveStyle interactiveStyle() const override {
        return ContainStation(PropsStation::Locked) ? InterActiveStyle::Watch : InterActiveStyle::Handle;
    }
    void OnInteractive() override;
    void OnInitLogical(const LevelAction& action) override;
    void OnRunPerformance(const LevelAction& action) override;
    void Fade(bool on);
    void ShowCollider(bool show);
};

// Where one could hide.
class HideProp : public OnlyInteractive {
    LAMPLIT_OBJECT(HideProp, (OnlyInteractive), obstacle)

public:
    Ref<NavObstacle> obstacle;
    bool canInteractive() const override { return true; }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::HideDoor; }
    void OnInteractive() override { obstacle->sceneObject().SetActive(true); }
    void Exit() { obstacle->sceneObject().SetActive(false); }
};

// A wall that nobody sees, until an event takes it away.
class TouMingQiangProp : public PropsBase {
    LAMPLIT_OBJECT(TouMingQiangProp, (PropsBase))

public:
    bool canInteractive() const override { return false; }
};

// Behind bars: what closes them is in the bag.
class DoorJinJiProp : public OnlyInteractive {
    LAMPLIT_OBJECT(DoorJinJiProp, (OnlyInteractive))

public:
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    std::string tips() const override { return BagTips(); }
    void OnInteractive() override;
    void MatchSuccess() override;
};
