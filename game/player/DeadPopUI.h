#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIViewBase.h"
#include "game/flow/BattleTypes.h"

// A line on death, what caused it, and the souls that it has cost. It stays until the player may go on, and
// then until it is touched. Who touches it before sees that he was understood, and wakes as soon as he may.
class DeadPopUI : public UIViewBase {
    LAMPLIT_OBJECT(DeadPopUI, (UIViewBase), loss, countText, lineText, causeText, continueText, backgroundBtn)

public:
    Ref<SceneObject> loss;  // not seen when there is none
    Ref<Text> countText, lineText, causeText, continueText;
    Ref<UIBtnBase> backgroundBtn;

    // From now on it can be left; that is told once, whatever it is left by.
    void ShowText(std::function<void()> callBack);

    void OnChildStart() override { backgroundBtn->AddListener({this, &DeadPopUI::Back}); }
    void Refresh(const Args& args) override;
    void OnExit(const Args& args) override;

private:
    void ShowWay(const std::string& key, float alpha);

    std::function<void()> callBack;
    bool wantsOn = false;  // was touched too early
};
