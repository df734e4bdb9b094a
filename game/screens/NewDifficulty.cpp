#include "game/screens/NewDifficulty.h"

#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/progression/AdsWait.h"
#include "game/progression/Offer.h"

constexpr float besideIcon = 26;
constexpr float height = 780, withWords = 890;  // of the card

void NewDifficulty::OnChildStart() {
    button->AddListener({this, &NewDifficulty::OnOk});
    back->AddListener({this, &NewDifficulty::Back});
}

void NewDifficulty::Refresh(const Args& args) {
    mission = args.at(0).As<Ref<Mission>>();
    title->text = mission->GetText(Mission::Title);
    auto offer = mission->unlockIap().As<RewardBag>();
    if (offer) Offer::Show(mission->dbData.unlockIap, true);
    bool isWatched = offer && offer->iapState() == IapState::Normal;
    if (!offer && mission->station() == CommonStation::Unlocked) mission->RunningMission();
    words->text = offer ? "" : mission->GetText(Mission::unlockDes);
    card->sizeDelta({card->sizeDelta().x, offer ? height : withWords});
    adsIcon->SetActive(isWatched);
    alone->SetActive(!isWatched);
    AdsWait::On(*button, isWatched);
    back->OnActive(isWatched);
    buttonText->text = Language::GetContent(isWatched ? "3240" : CommonPopup::ok);
    buttonText->rectTransform().anchoredPosition({isWatched ? besideIcon : 0, 0});
    mission->GetIcon("Picture", [self = Ref(this)](const Pin<Sprite>& picture) {
        if (self) self->icon->sprite = picture;
    });
}

void NewDifficulty::OnOk() {
    auto offer = mission->unlockIap().As<RewardBag>();
    if (!offer) return Back();
    Offer::Ask(offer, [self = Ref(this)](auto&) {
        if (self) self->Opened();
    });
}

void NewDifficulty::Opened() {
    OnExit({});
    CommonPopup::Popup(Language::GetContent(CommonPopup::notice), mission->GetText(Mission::unlockDes),
                       icon->sprite);
}
