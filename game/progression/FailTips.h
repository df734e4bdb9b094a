#pragma once

#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIViewBase.h"

// An advertisement could not be shown, or was closed too early.
class AdsFail : public UIViewBase {
    LAMPLIT_OBJECT(AdsFail, (UIViewBase), ok)

public:
    Ref<UIBtnBase> ok;
    void OnChildStart() override { ok->AddListener({this, &AdsFail::Back}); }
};

// A payment came to nothing.
class PayFailUI : public UIViewBase {
    LAMPLIT_OBJECT(PayFailUI, (UIViewBase), message, ok)

public:
    Ref<Text> message;
    Ref<UIBtnBase> ok;
    void OnChildStart() override { ok->AddListener({this, &PayFailUI::Back}); }
    void Refresh(const Args& args) override { message->text = args.empty() ? "" : args[0].ToString(); }
};
