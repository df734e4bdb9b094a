#pragma once

#include "engine/animation/Animator.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/time/Tween.h"
#include "game/flow/IHurtObject.h"
#include "game/props/InteractiveToBag.h"
#include "game/props/Pieces.h"

// Used by hand; what that does, others decide.
class OnlyInteractive : public PropsBase {
    LAMPLIT_OBJECT(OnlyInteractive, (PropsBase))
};

// Opens a screen, with itself as argument.
class OnlyInteractiveOpenUI : public OnlyInteractive {
    LAMPLIT_OBJECT(OnlyInteractiveOpenUI, (OnlyInteractive), OpenUIName)

public:
    std::string OpenUIName;
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool CanInteractiveDeep(bool) override { return !OpenUIName.empty(); }
    void OnInteractive() override;
};

// Takes souls from whoever uses it, or nothing from who hasn't got as many.
class OfferingProp : public OnlyInteractive {
    LAMPLIT_OBJECT(OfferingProp, (OnlyInteractive), souls, flame)

public:
    int souls = 0;
    Ref<SceneObject> flame;  // that takes them
    bool CanInteractiveDeep(bool fromMonster) override;
};

// Only events move it.
class OnlyReceiveEventProp : public PropsBase {
    LAMPLIT_OBJECT(OnlyReceiveEventProp, (PropsBase))

public:
    bool canInteractive() const override { return false; }
};

LAMPLIT_DEFINE_ENUM(WatchStyle, OpenWatch, InterShowTips)  // in the popup; only its answer is shown

// Letters, diaries, relics: one reads them where they lie.
class OnlyWatchProps : public ShownProp {
    LAMPLIT_OBJECT(OnlyWatchProps, (ShownProp), watchStyle)

public:
    WatchStyle watchStyle = WatchStyle::OpenWatch;
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Watch; }
    void OnInteractive() override;
    PutToBagStyle buttonStyle() const override { return PutToBagStyle::BackToHud; }
    void OnButtonPutToBag() override { BackToHud(); }
};

// An area of the map hears who passes its creator's trigger.
class IMapAreaMark {
public:
    virtual ~IMapAreaMark() = default;
    virtual void Enter(int creatorId) = 0;
    virtual void Exit(int creatorId) = 0;
};

// A box that feels the player come and go.
class NormalTrigger : public PropsBase {
    LAMPLIT_OBJECT(NormalTrigger, (PropsBase))

public:
    static constexpr const char* TagPlayer = "PlayerTrigger";

    std::string tips() const override { return ""; }
    std::string interactiveTips() const override { return ""; }
    int ActiveLayer() const override;
    void Init(const PropsInitLogical& logical, const Ref<PropEntity>& entity, const std::string& customData,
              EnterNodeType enterType) override;
    bool ExitTrigger(bool fromMonster);
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    static bool IsPlayer(const Collider& other);

private:
    Ref<IMapAreaMark> mark;
};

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
