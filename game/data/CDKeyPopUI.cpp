/*
 * Runs the gift code dialog. Typing keeps cdkey up to date, and OnOkBtn hands it to CDKey::TryGet,
 * with the button's interactable state as the lock while a request is under way. Success grants
 * the gift and queues a "RewardUI" screen for each line that has content; failure shows the same
 * message whatever the reason.
 */
#include "game/data/CDKeyPopUI.h"

#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UISequence.h"
#include "game/data/CDKey.h"

using namespace Module;

void CDKeyPopUI::OnChildStart() {
    okBtn->AddListener({this, &CDKeyPopUI::OnOkBtn});
    cancelBtn->AddListener({this, &CDKeyPopUI::OnCancelBtn});
    inputField->changed.Add({this, &CDKeyPopUI::OnInput});
    // Submitting from the keyboard bypasses the button, which is why OnOkBtn checks interactable
    // itself.
    inputField->submitted.Add([this](auto&) { OnOkBtn(); });
}

void CDKeyPopUI::Refresh(const Args&) {
    cdkey.clear();
    inputField->text("");
    okBtn->interactable = true;
}

// All lines are shown, also those that could not be granted.
static void ShowRewards(const CDKey& key) {
    key.GetReward();
    auto rewards = New<UISequence>();
    for (auto& line : key.rewards)
        if (Value content = CDKey::getRewardContent(line); !content.IsNull())
            rewards->Add("RewardUI", UITweenType::None, OpenFlag::Inorder, {content});
    if (rewards->count()) rewards->Popup();
}

void CDKeyPopUI::OnOkBtn() {
    if (!okBtn->interactable) return;
    okBtn->interactable = false;  // a second tap would ask for the same gift, and be refused it
    // The popup may be gone when the answer comes, so self is tested. ShowRewards does not need
    // the popup, and the gift is granted either way.
    auto answered = [self = Ref<CDKeyPopUI>(this)] {
        if (self) self->okBtn->interactable = true;
    };
    auto got = [answered](const CDKey& key) {
        answered();
        ShowRewards(key);
    };
    CDKey::TryGet(cdkey, got, [answered](const std::string&) {
        answered();
        CommonPopup::Ask("723");
    });
}
