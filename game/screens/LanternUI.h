#pragma once

#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIViewBase.h"
#include "game/props/things/Lantern.h"
#include "game/screens/LanternEntry.h"

// Home: what one does beside a lit lantern, with the place itself behind it.
class LanternUI : public UIViewBase {
    LAMPLIT_OBJECT(LanternUI, (UIViewBase), Meditation_Btn, Alchemy_Btn, SwordBurial_Btn, Forge_Btn,
                   Talent_Btn, stage, englishNameObj)

public:
    Ref<LanternEntry> Meditation_Btn, Alchemy_Btn, SwordBurial_Btn, Forge_Btn, Talent_Btn;
    // What a lantern has for the player now, as its papers call it.
    static std::vector<std::string> Waiting();

    Ref<SceneObject> stage;                        // behind it when it was opened without a lantern
    std::vector<Ref<SceneObject>> englishNameObj;  // what only builds for channels outside China show

    // What its paper promises: a sword from the grave and a hundred souls light it. It burns on once it is
    // known.
    static bool IsForgeLit();
    // Their lessons force them open.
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
