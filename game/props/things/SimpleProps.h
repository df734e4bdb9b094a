#pragma once

#include "game/props/finds/InteractiveToBag.h"

// Used by hand; what that does, others decide.
class OnlyInteractive : public PropsBase {
    LAMPLIT_OBJECT(OnlyInteractive, (PropsBase), sound)

public:
    std::string sound;  // of its use
    void OnInteractive() override;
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

// Nobody rests there while a great enemy fights him.
class RestingPlace : public OnlyInteractiveOpenUI {
    LAMPLIT_OBJECT(RestingPlace, (OnlyInteractiveOpenUI))

public:
    std::string tips() const override;
    std::string interactiveTips() const override;
    bool CanInteractiveDeep(bool fromMonster) override;
};

// All that it gives is health.
class HealingPlace : public RestingPlace {
    LAMPLIT_OBJECT(HealingPlace, (RestingPlace))

public:
    std::string interactiveTips() const override;
    bool CanInteractiveDeep(bool fromMonster) override;
};

// Takes souls from whoever uses it, or nothing from who hasn't got as many.
class OfferingProp : public OnlyInteractive {
    LAMPLIT_OBJECT(OfferingProp, (OnlyInteractive), souls, flame)

public:
    int souls = 0;
    Ref<SceneObject> flame;                 // that takes them
    std::string question() const override;  // of who has them
    bool CanInteractiveDeep(bool fromMonster) override;
    bool Interactive(bool fromMonster) override;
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
    void OnFrame() override;
    static bool IsPlayer(const Collider& other);

private:
    bool IsHidden(const Collider& player) const;
    void Feel();

    Ref<IMapAreaMark> mark;
    Ref<Collider> hidden;  // the player, who is inside, but isn't felt yet
};
