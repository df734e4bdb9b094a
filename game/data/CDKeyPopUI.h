#pragma once

#include "engine/ui/InputField.h"
#include "framework/ui/UIBtnBase.h"

// Takes a gift code and shows what it brought. It stays open for the next one.
class CDKeyPopUI : public Module::UIViewBase {
    LAMPLIT_OBJECT(CDKeyPopUI, (UIViewBase), okBtn, cancelBtn, inputField)

public:
    Engine::Ref<Module::UIBtnBase> okBtn, cancelBtn;
    Engine::Ref<Engine::InputField> inputField;

    void OnChildStart() override;
    void OnOpenComplete() override { inputField->Focus(true); }
    void Refresh(const Module::Args& args) override;
    void OnOkBtn();
    void OnCancelBtn() { OnExit({}); }

private:
    void OnInput(const std::string& text) { cdkey = text; }
    std::string cdkey;
};
