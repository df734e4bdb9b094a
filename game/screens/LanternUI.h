#pragma once

#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIViewBase.h"
#include "game/props/Lantern.h"

// One of the papers that hang by the lantern.
class LanternEntry : public UIBtnBase {
    LAMPLIT_OBJECT(LanternEntry, (UIBtnBase), redPoint, lock, effect)

public:
    static constexpr bool bindsByName = true;
    Ref<SceneObject> redPoint;  // something can be done there right now
    Ref<SceneObject> lock;      // not known yet: pressed, it says what opens it
    Ref<SceneObject> effect;    // its lamp, while it can be used
    void Show(bool isUnlocked, bool isNew);
};

// Home: what one does beside a lit lantern, with the place itself behind it.
class LanternUI : public UIViewBase {
    LAMPLIT_OBJECT(LanternUI, (UIViewBase), Meditation_Btn, Alchemy_Btn, SwordBurial_Btn, Forge_Btn,
                   Talent_Btn, stage)

public:
    Ref<LanternEntry> Meditation_Btn, Alchemy_Btn, SwordBurial_Btn, Forge_Btn, Talent_Btn;
    // What a lantern has for the player now, as its papers call it.
    static std::vector<std::string> Waiting();

    Ref<SceneObject> stage;  // behind it when it was opened without a lantern

    // Both wait for their lesson, which forces them open while it runs.
    void RefreshSwordBurialUnlock(bool forceOpen);
    void RefreshForgeUnlock(bool forceOpen);
    void OpenSwordBurial();
    void OpenForgeUI();

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;
    void OnOpenStart() override;
    void OnCloseStart() override;
    void OnDisabled() override;

private:
    Ref<FuHuoDengLongProp> lantern;
};
