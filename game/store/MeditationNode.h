#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/BattleTypes.h"
#include "game/player/CoveringView.h"

// A place to sit in meditation: one of the blessings, watched for, and how long it still lasts.
class MeditationNode : public Component {
    LAMPLIT_OBJECT(MeditationNode, (Component), index, configId, contentLanguage, icon, Txt_GetRewardTimer,
                   obj_activeEffect, Btn_Watch)

public:
    static constexpr bool bindsByName = true;
    static constexpr int blessing = 30701;  // the advertisement for each of them
    int index = 1;                          // of SpecialBuffCtrl
    int configId = 33051;                   // the row of TongYong with its seconds
    std::string contentLanguage;            // what it does
    Ref<Image> icon;                        // in the node's dialogs, too
    Ref<Text> Txt_GetRewardTimer;
    Ref<SceneObject> obj_activeEffect;
    Ref<UIBtnBase> Btn_Watch;

    void OnCreated() override;
    void OnEnabled() override { RefreshUIShow(); }

private:
    void OnBuffChange(int changed);
    void RefreshUIShow();
    void GetRewardEvent();
    void AffirmGetBuff(bool isNewGet);
};

// Where they are, by a lantern.
class MeditationUI : public PausingView {
    LAMPLIT_OBJECT(MeditationUI, (PausingView))

public:
    void Refresh(const Args& args) override;
};
