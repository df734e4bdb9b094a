#include "game/store/LimitRewardUI.h"

#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/flow/BattleController.h"
#include "game/progression/GameService.h"
#include "game/progression/Offer.h"
#include "game/progression/RewardUI.h"

void LimitRewardUI::OnChildStart() {
    ok->AddListener({this, &LimitRewardUI::OnOk});
    back->AddListener({this, &LimitRewardUI::OnBack});
}

void LimitRewardUI::OnOpenStart() {
    if (auto offers = BattleController::GetCtrl<LimitRewardCtrl>()) offers->enterUI = true;
}

void LimitRewardUI::Refresh(const Args&) {
    isCancle = false;
    auto offers = BattleController::GetCtrl<LimitRewardCtrl>();
    rewardBag = offers ? offers->reward() : nullptr;
    if (!rewardBag) return;
    auto currency = Ref<Iap>(rewardBag->iap).As<Currency>();
    bool isFull = rewardBag->stationCode() == 2;
    title->text = rewardBag->GetText("Title");
    picture->Show(*rewardBag, "");
    price->text = isFull ? Language::GetContent("704") : currency ? currency->price() : "";
    adsIcon->SetActive(rewardBag->isAds() && !isFull);
    ok->interactable = !isFull;
    for (size_t i = 0; i < rewardIcon.size(); i++) {
        bool isLine = i < rewardBag->content.size();
        rewardIcon[i]->sceneObject().SetActive(isLine);
        if (!isLine) continue;
        auto& line = *rewardBag->content[i];
        bool heals = bool(line.reward.As<RecoverLife>());
        rewardIcon[i]->Show(line,
                            heals ? Language::GetContent("1014") : "×" + Value(line.finalCount).ToString());
    }
}

void LimitRewardUI::OnFrame() {
    UIViewBase::OnFrame();
    float left = rewardBag ? rewardBag->remainTime() : 0;
    remain->text = ExtendUtil::ToTimeShow(left, Language::GetContent(left >= 60 ? "1907" : "1911"));
    if (isCancle) CommonPopup::UpdateContent(ExtendUtil::ToTimeShow(left, Language::GetContent("1902")));
}

void LimitRewardUI::OnBack() {
    isCancle = true;
    CommonPopup::Ask("1902", {{[this, self = Ref<LimitRewardUI>(this)] {
                                   if (self) isCancle = false;
                               },
                               CommonPopup::cancel},
                              {[this, self = Ref<LimitRewardUI>(this)] {
                                   if (self) Back();
                               },
                               CommonPopup::ok}});
}

void LimitRewardUI::OnOk() {
    if (!rewardBag) return;
    Offer::Ask(rewardBag, [self = Ref<LimitRewardUI>(this)](const Ref<RewardBag>& reward) {
        if (self) self->Back();
        RewardUI::OpenRewardUI(reward);
    });
}
