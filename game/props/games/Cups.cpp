/*
 * Runs the game of the three cups, from the prop on the table to the prize. The prop keeps lock
 * and losses in the save; CupUI reads them in InitCup, plays the shuffle in CupProcess and Step,
 * and judges the pick in OnClickCupItem. A cup's place is its sibling index, which always goes
 * with the same entry of posList, so both have to change together. Shuffle and results are waiting
 * methods: those of the UI run on the UI, the first showing of the ball on the cup, and closing
 * has to stop both.
 */
#include "game/props/games/Cups.h"

#include "engine/math/Random.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/progression/MoneyInfo.h"

static constexpr float arcHeight = 100, grows = 0.8f;
static constexpr float toNeighbour = 1.2f, acrossAll = 1.5f;  // times as long

// Nothing saved means unlocked and without losses. A value without a bar, such as "True", is read
// as locked with 0 losses; "False|3" as open after three.
BeiziProp::Record BeiziProp::ReadRecord() const {
    auto saved = SaveStore::Read(std::to_string(settingId) + "_CupNeedAd");
    if (!saved) return {};
    auto parts = ExtendUtil::Split(*saved, '|');
    return {parts[0] == "True", parts.size() > 1 ? ExtendUtil::ToInt(parts[1]) : 0};
}

void BeiziProp::WriteRecord(const Record& record) const {
    SaveStore::Write(std::to_string(settingId) + "_CupNeedAd",
                     (record.needAd ? "True|" : "False|") + std::to_string(record.failedTimes), "");
}

// At most one of the two lights is on: beiziGuang while locked, beiziGuang_lan while playable.
// Once won, both are off; forceUnactive puts them off whatever propSave holds at that moment.
void BeiziProp::RefreshGuang(bool needAd, bool forceUnactive) {
    bool isWon = creator->propSave && creator->propSave->lastRunLogical == RunLogicalName::On;
    bool isShown = !isWon && !forceUnactive;
    beiziGuang_lan->SetActive(isShown && !needAd);
    beiziGuang->SetActive(isShown && needAd);
}

void BeiziProp::OnInitLogical(const LevelAction& action) {
    OnlyInteractiveOpenUI::OnInitLogical(action);
    RefreshGuang(ReadRecord().needAd, action.logical == RunLogicalName::On);
}

void BeiziProp::MatchSuccess() {
    RunLogicalOnSelf(RunLogicalName::On);
    RefreshGuang(false, true);
}

void CupItem::ResetCup(Vector2 position) {
    // A lift or swap still under way would go on writing position and size over what is set below.
    Tweens::Kill(*this);
    Ready(false);
    ShowBall(false);
    cup->anchoredPosition({});
    // Comes after the cup was put down, since the alpha is worked out from its height: 0 here.
    ShowLight();
    transform().localScale({1, 1, 1});
    RectTransform::Get(transform()).anchoredPosition(position);
}

void CupItem::Ready(bool canBePicked) {
    button->interactable = canBePicked;
    button->isSelected(canBePicked);
}

void CupItem::ShowLight() {
    // At a height of 92 of 184 the ball is half visible; under a cup that is down it can't be
    // seen, though it may be active.
    light->alpha = cup->anchoredPosition().y / liftedHeight;
}

void CupItem::Lift(float height) {
    Tweens::Start(0.16f,
                  [this, from = cup->anchoredPosition().y, height](float t, bool) {
                      cup->anchoredPosition({0, Lerp(from, height, t)});
                      ShowLight();
                  })
        .Unscaled()
        .Id(*this)
        .With(*this);
}

void CupItem::OnClick() {
    // The cup goes up before it is judged, so a wrong one is seen to be empty while Miss waits.
    Lift(liftedHeight);
    cupUI->OnClickCupItem(Ref<CupItem>(this));
}

Method CupItem::PreShowBall(std::function<void()> callback) {
    Lift(liftedHeight);
    co_await Async::WaitforSecondsRealTime(1, this);
    Lift(0);
    // Longer than the 0.16 seconds of Lift, so the cup is down before the callback lets the
    // shuffle begin.
    co_await Async::WaitforSecondsRealTime(0.2f, this);
    callback();
}

Vector2 CupItem::Parabola(Vector2 start, Vector2 end, float height, float t) {
    // The added height is 0 at both ends and greatest in the middle: for height 100 and t = 0.5 it
    // is 4 * (50 - 25) = 100.
    return Vector2::Lerp(start, end, t) + Vector2{0, 4 * (height * t - height * t * t)};
}

void CupItem::PlayAnim(Vector2 start, Vector2 target, int dir, float time) {
    Tweens::Start(time,
                  [=, this](float t, bool) {
                      // The size is 1 at both ends; at t = 0.5 it is 1 + 0.8 * 0.25 = 1.2 for dir
                      // 1, and 0.8 for dir -1. The arc takes the opposite sign, so the two cups of
                      // a swap pass on different sides.
                      float size = 1 + grows * float(dir) * t * (1 - t);
                      transform().localScale({size, size, size});
                      RectTransform::Get(transform())
                          .anchoredPosition(Parabola(start, target, float(-dir) * arcHeight, t));
                  })
        .SetEase(Ease::InOutQuad)
        .Unscaled()
        .Id(*this)
        .With(*this);
}

void CupUI::OnChildStart() {
    TinyGameUI::OnChildStart();
    for (auto& item : cupItemList) {
        item->cupUI = Ref<CupUI>(this);
        item->button->AddListener({item.Get(), &CupItem::OnClick});
    }
}

void CupUI::Refresh(const Args& args) {
    _prop = args.at(0).As<Ref<BeiziProp>>();
    if (!_prop) return UIController::Back();
    // The table stays invisible and can't be pressed until the settings are there and InitCup has
    // laid it out. Without an asset the defaults of CupSO are played.
    Wait();
    AnalyticsEvent::SendEvent(AnalyticsType::MiniGame, "2", false);
    AssetLoad::LoadAsset<CupSO>("TinyGame/Cup/" + std::to_string(_prop->settingId) + ".asset",
                                [self = Ref<CupUI>(this)](auto& loaded) {
                                    if (!self || !self->_prop) return;
                                    self->cupArg = loaded ? loaded : New<CupSO>();
                                    self->InitCup();
                                    self->FadeIn();
                                });
}

void CupUI::OnCloseStart() {
    // PreShowBall waits on the cup and not on the UI, so the base's StopAsync wouldn't reach it.
    for (auto& item : cupItemList) Async::StopAsync(item.Get());
    UICommpont::UnFreezeUI(winName);  // the level may end in the middle of a game
    TinyGameUI::OnCloseStart();
}

void CupUI::InitCup() {
    prize = PropEntity::GetEntity(cupArg->rewardId);
    count = float(cupArg->rewardNum);
    // A prize that is spare is replaced by souls, and the number by their worth, not by rewardNum.
    if (prize && prize->isSpare())
        prize = MoneyInfo::GetMoneyEntity(MoneyType::Soul), count = PropsBase::WorthOfSpare();
    // Only the amount to show; TakePrize puts in its place what was really given.
    won = prize ? prize->Granted(count, _prop->creator->id) : 0;
    itemNumText->text = "×" + Value(won).ToString();
    itemName->text = prize ? prize->GetText("Title") : "";
    if (prize)
        for (auto& [image, kind] : {std::pair{itemIcon, "Normal"}, {itemLit, "Normal.lit"}})
            prize->GetIcon(kind, Pictures::Into(image));
    for (size_t i = 0; i < cupItemList.size(); i++) {
        // Cup i gets position i and sibling index i, the pairing on which CupAt and Step rely.
        cupItemList[i]->ResetCup(posList[i]->anchoredPosition());
        cupItemList[i]->transform().siblingIndex(int(i));
    }
    _curBingoCup = cupItemList[size_t(Random::Range(0, int(cupItemList.size())))];
    auto record = _prop->ReadRecord();
    needAd = record.needAd;
    failedTimes = record.failedTimes;
    _prop->RefreshGuang(needAd, false);
    // After the fourth loss there is no more play, even unlocked: AskWhatIsDue then gives the
    // prize.
    startBtn->OnActive(!needAd && failedTimes < lossesToWin);
    AskWhatIsDue(failedTimes);
}

void CupUI::Keep() {
    _prop->WriteRecord({needAd, failedTimes});
}

void CupUI::OnClickStart() {
    AudioManager::PlayUI("UI_cupup");
    startBtn->OnActive(false);
    CupProcess();
}

// Nobody can leave or pick while they move.
Method CupUI::CupProcess() {
    auto isStill = [this] { return !isMoving; };
    auto done = [this] { isMoving = false; };
    UICommpont::FreezeUI(winName);
    // The ball stays active under its cup for the whole game, hidden by its alpha alone. That is
    // why Miss has only to lift the cup to show it.
    _curBingoCup->ShowBall(true);
    // Raised before the call, as done lowers it at the end; were it still false, the wait below
    // would be over at once.
    isMoving = true;
    _curBingoCup->PreShowBall(done);
    co_await Async::WaitUntil(isStill, this);
    for (int i = 0; i < cupArg->changeTimes; i++) {
        isMoving = true;
        // With six changes lerpT runs from 0 to 5/6, so changeSpeedEnd is approached but not
        // reached: from 0.5 to 0.3 the last swap has about 0.33.
        Step(done, float(i) / float(cupArg->changeTimes));
        co_await Async::WaitUntil(isStill, this);
    }
    for (auto& item : cupItemList) item->Ready(true);
    UICommpont::UnFreezeUI(winName);
}

Ref<CupItem> CupUI::CupAt(int place) const {
    for (auto& item : cupItemList)
        if (item->transform().siblingIndex() == place) return item;
    return {};
}

Method CupUI::Step(std::function<void()> callback, float lerpT) {
    // Adding 1 or 2 and wrapping round gives a second place that is never the first: a = 2 and a
    // draw of 2 make b = 4 % 3 = 1.
    int a = Random::Range(0, 3), b = (a + Random::Range(1, 3)) % 3;
    // Both are looked up before any index changes, as CupAt goes by these very indices.
    auto first = CupAt(a), second = CupAt(b);
    Vector2 from = posList.at(size_t(a))->anchoredPosition(), to = posList.at(size_t(b))->anchoredPosition();
    // Places 0 and 2 are two apart and take 1.5 times the base time, neighbours 1.2 times.
    float time = Lerp(cupArg->changeSpeed, cupArg->changeSpeedEnd, lerpT) *
                 (std::abs(a - b) == 1 ? toNeighbour : acrossAll);
    // They change places at once, so that the one that grows is drawn before the other.
    first->transform().siblingIndex(b);
    second->transform().siblingIndex(a);
    AudioManager::PlayUI("Cup_slide");
    int dir = b > a ? 1 : -1;
    first->PlayAnim(from, to, dir, time);
    second->PlayAnim(to, from, -dir, time);
    // The extra tenth lets both tweens end before the next swap starts from the fixed positions.
    co_await Async::WaitforSecondsRealTime(time + 0.1f, this);
    callback();
}

void CupUI::OnClickCupItem(const Ref<CupItem>& item) {
    AudioManager::PlayUI("UI_cupup");
    // One pick only: all the cups are closed before the result is known.
    for (auto& each : cupItemList) each->Ready(false);
    if (item == _curBingoCup)
        OnHit();
    else
        Miss();
}

void CupUI::OnHit() {
    // Needed when the prize comes by AskWhatIsDue: InitCup has just hidden the ball, and no
    // CupProcess has shown it.
    _curBingoCup->ShowBall(true);
    _curBingoCup->Lift(CupItem::liftedHeight);
    // The prize is taken before Hit begins to wait, so closing in that half second costs only the
    // panel.
    Win();
    Hit();
}

Method CupUI::Hit() {
    UICommpont::FreezeUI(winName);
    co_await Async::WaitforSecondsRealTime(0.5f, this);
    UICommpont::UnFreezeUI(winName);
    AudioManager::PlayUI("UI_zhuanpancheng");
    successPanel->OnActive(true);
}

// One sees that it is empty, and then where it was.
Method CupUI::Miss() {
    UICommpont::FreezeUI(winName);
    co_await Async::WaitforSecondsRealTime(0.5f, this);
    AudioManager::PlayUI("UI_zhuanpanbai");
    _curBingoCup->Lift(CupItem::liftedHeight);
    co_await Async::WaitforSecondsRealTime(0.9f, this);
    UICommpont::UnFreezeUI(winName);
    failedTimes++;
    needAd = true;
    // Has to come before InitCup, which reads the record back. After a fourth loss it is "True|4":
    // InitCup then offers the advertisement that wins, and once that is watched, "False|4" leads
    // to OnHit.
    Keep();
    BattleController::Save();
    InitCup();
}

void CupUI::TakePrize() {
    if (!_prop) return;
    _prop->MatchSuccess();
    // won now holds what GetReward returned, and LeaveWithPrize tells of that number.
    if (prize) won = prize->GetReward(count, _prop->creator->id, _prop->creator->matchInfo, RewardFlag::None);
}

void CupUI::LeaveWithPrize() {
    auto name = prize ? prize->GetText("Title") : "";
    CommonPopup::Popup(Language::GetContent(CommonPopup::notice),
                       ExtendUtil::Format(Language::GetContent("1846"), {won, name}), itemIcon->sprite,
                       {{[] { UIController::Back(); }, Language::GetContent(CommonPopup::ok)}});
    AudioManager::PlayUI("UI_reward");
}
