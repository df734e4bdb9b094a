#pragma once

#include "framework/ui/UIBtnBase.h"

// For whom the game is made. Whoever opened it hears of its closing from its UIObject.
class AgeTipPopup : public Module::UIViewBase {
    LAMPLIT_OBJECT(AgeTipPopup, (UIViewBase), closeBtn)

public:
    Engine::Ref<Module::UIBtnBase> closeBtn;
    void OnClose() { OnExit({}); }
    void OnChildStart() override { closeBtn->AddListener({this, &AgeTipPopup::OnClose}); }
};
