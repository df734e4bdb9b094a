#include "game/screens/battle/GameUITips.h"

#include "engine/physics/Collider.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/space/ExtendGeometry.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/Culture.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/player/Player.h"
#include "game/progression/MoneyInfo.h"
#include "game/screens/battle/GameUI.h"

constexpr const char* soulsKnown = "FirstGetSoulTip";
constexpr float soulsRest = 1, soulsCount = 0.5f;  // seconds until the number grows, and while it does

static int Souls() {
    auto account = MoneyInfo::GetMoneyEntity(MoneyType::Soul);
    return account ? account->count() : 0;
}

void GameUITips::OnCreated() {
    gameui = sceneObject().GetComponentInParent<GameUI>();
    height = RectTransform::Get(chapterTip->transform()).anchoredPosition().y;
    EventCenter::Register(Events::ShowTextTip, {this, &GameUITips::ShowTextTip});
    EventCenter::Register(Events::DropProps, {this, &GameUITips::GetProp});
    EventCenter::Register(Events::DropSoul, {this, &GameUITips::GetSoul});
    EventCenter::Register(Events::piao, {this, &GameUITips::PiaoZi});
    EventCenter::Register(Events::piao1, {this, &GameUITips::PiaoZi1});
    EventCenter::Register(Events::ShowWinBossUI, {this, &GameUITips::ShowWinBossUI});
    Monster::OnMonsterDead.Add({this, &GameUITips::KillMonster});
}

void GameUITips::OnDestroyed() {
    Async::StopAsync(this);
    if (isPausing && Player::player)
        Player::player->waitTimelinePlay = false;  // or no story would ever begin
}

void GameUITips::OnEnabled() {
    soulTip->SetActive(LocalFileMgr::ContainKey(soulsKnown));
    soulText->text = std::to_string(Souls());
}

// The souls themselves are in the purse.
void GameUITips::OnDisabled() {
    soulInfos.clear();
    countTime = soulsCount;
    if (soulAddText) soulAddText->sceneObject().SetActive(false);  // else the whole screen goes
}

void GameUITips::OnFrame() {
    if (gameui->isInScene()) return;  // all this can wait until it is seen
    if (AboveFlow::isTeaching() && TimeHelper::isPause()) chapterTip->sceneObject().SetActive(false);
    float seconds = TimeHelper::unscaledDeltaTimeIgnorePause();
    constexpr float inPeace = 3, shortest = 0.5f;  // when more wait, they go by faster
    float waiting = std::max(float(propInfos.size()), inPeace);
    float time = std::max(porpTipTime * inPeace / waiting, shortest);
    if (propTip->activeSelf() && (propTime += seconds) >= time) {
        propInfos.pop_front();
        propTip->SetActive(false);
    }
    if (!propInfos.empty() && !propTip->activeSelf()) ShowPorpTip();
    CountSouls(seconds);
    if (isSayingLater) Say();
    if (chapterTip->sceneObject().activeSelf()) KeepOffFaces();
}

void GameUITips::GetProp(const Pin<Sprite>& icon, float amount, const std::string& name) {
    propInfos.push_back({.sp = icon, .str = amount > 0 ? name + "  +" + Culture::Text(amount) : name});
}

void GameUITips::PiaoZi(const std::string& key) {
    propInfos.push_back({.str = Language::GetContent(key), .sound = "UI_enemyreborn"});
}

void GameUITips::ShowPorpTip() {
    auto& info = propInfos.front();
    if (!info.sound.empty()) AudioManager::PlayUI(info.sound);
    propIcon->sprite = info.sp;
    propIcon->sceneObject().parent()->SetActive(bool(info.sp));
    propText->text = info.str;
    propTip->SetActive(true);
    propTime = 0;
}

// Told before they are in the purse.
void GameUITips::GetSoul(const Pin<Sprite>&, float amount) {
    LocalFileMgr::SetInt(soulsKnown, 1);
    if (!sceneObject().activeInHierarchy()) return;
    soulInfos.push_back({.str = "+" + Culture::Text(amount), .arg = Souls(), .count = amount});
    if (soulInfos.size() == 1) ShowSoulTip();
}

void GameUITips::ShowSoulTip() {
    auto& info = soulInfos.front();
    soulTip->SetActive(true);
    soulAddText->text = info.str;
    soulAddText->sceneObject().SetActive(true);
    if (countTime >= soulsCount) soulText->text = std::to_string(info.arg);
    soulTime = 0;
}

void GameUITips::CountSouls(float seconds) {
    if (countTime < soulsCount) {
        countTime = std::min(countTime + TimeHelper::deltaTimeIgnorePause(), soulsCount);
        soulText->text = std::to_string(int(countFrom + (countTo - countFrom) * countTime / soulsCount));
    }
    if (soulInfos.empty()) {  // nothing is being told: what the purse has, also after a death
        if (countTime >= soulsCount) soulText->text = std::to_string(Souls());
        return;
    }
    float before = std::exchange(soulTime, soulTime + seconds);
    if (before < soulsRest && soulTime >= soulsRest) {
        auto& info = soulInfos.front();
        countFrom = float(info.arg), countTo = countFrom + info.count, countTime = 0;
    }
    if (soulTime < std::max(soulTipTime, soulsRest)) return;
    soulAddText->sceneObject().SetActive(false);
    soulInfos.pop_front();
    if (!soulInfos.empty()) ShowSoulTip();
}

void GameUITips::ShowTextTip(TextTipType type) {
    if (size_t(type) < textTips.size()) textTips[size_t(type)]->Show();
}

void GameUITips::PiaoZi1(const std::string& key, const std::string&) {
    said = key;
    Say();
}

void GameUITips::Say() {
    isSayingLater =
        gameui->isInScene() || isBannerComing || (banner && banner->sceneObject().activeInHierarchy());
    if (isSayingLater) return chapterTip->sceneObject().SetActive(false);
    std::string line = Language::GetContent(said);
    chapterText->text = line;
    chapterTip->time = std::max(2.4f, Language::SecondsToRead(line));
    chapterTip->Show();
    isSaidLow = false;
    KeepOffFaces();
}

// With its hair; no size where it isn't before him.
static Rect Face(const AttackMonster& monster, const Ref<Camera>& eye) {
    auto head = monster.FindPart(MonsterPartType::Head);
    auto form = head ? head->sceneObject().GetComponent<SphereCollider>() : Ref<SphereCollider>();
    if (!form || eye->WorldToScreen(head->targetPoint()).z < form->radius) return {};
    Vector2 middle = UIController::Convert3DToUI(eye, head->targetPoint());
    Vector3 edge = head->targetPoint() + eye->transform().right() * form->radius;
    float half = (UIController::Convert3DToUI(eye, edge) - middle).Length();
    return {middle.x - half, middle.y - half, 2 * half, 2 * half};
}

// Of everybody who could strike him now.
static std::vector<Rect> Faces() {
    constexpr float near = 10;  // metres
    std::vector<Rect> all;
    auto eye = Player::player ? Player::player->evCamera : Ref<Camera>();
    if (!eye) return all;
    for (auto& monster : IMonsterCtrl::Living()) {
        auto fighter = monster.As<AttackMonster>();
        if (fighter && fighter->isFighting() && fighter->toPlayerDistance() < near)
            all.push_back(Face(*fighter, eye));
    }
    return all;
}

// Where a face is, it goes below that, and stays there until one comes there, too.
void GameUITips::KeepOffFaces() {
    constexpr float lower = 360, tall = 120;
    float width = chapterText->preferredSize(0).x;
    auto faces = Faces();
    auto at = [&](bool isLow) { return height - (isLow ? lower : 0); };
    auto isFree = [&](bool isLow) {
        Rect line{-width / 2, at(isLow) - tall / 2, width, tall};
        return std::none_of(faces.begin(), faces.end(),
                            [&](auto& face) { return ExtendUtil::SharedArea(line, face) > 0; });
    };
    if (!isFree(isSaidLow) && isFree(!isSaidLow)) isSaidLow = !isSaidLow;
    RectTransform::Get(chapterTip->transform()).anchoredPosition({0, at(isSaidLow)});
}

void GameUITips::KillMonster(const Ref<Monster>& monster, const Ref<MonsterPart>&, DeadType, const Damage&) {
    if (monster->monsterType() == MonsterType::Elite) ShowWinBossUI();
    if (monster->monsterType() == MonsterType::Boss) WinBossPause();
}

void GameUITips::ShowWinBossUI() {
    isBannerComing = true;
    auto show = [self = Ref(this)](const Ref<GameUIEffect>& shown) {
        if (!self) return;
        self->isBannerComing = false;
        if (!shown) return;
        AudioManager::PlayUI("BossFengyin");
        shown->Show();
        self->banner = shown;
        if (self->chapterTip->sceneObject().activeSelf()) self->Say();
    };
    AssetLoad::LoadSceneObject<GameUIEffect>(winBossUI, transform(), show);
}

// The last blow is not to be tapped away, and the story that follows lets it be seen.
Method GameUITips::WinBossPause() {
    isPausing = isBannerComing = true;
    gameui->TakeTouches(false);
    if (Player::player) Player::player->waitTimelinePlay = true;
    co_await Async::WaitforSecondsRealTime(2, this);  // a pause that begins now can only be ended by touches
    isPausing = false;
    gameui->TakeTouches(true);
    if (Player::player) Player::player->waitTimelinePlay = false;
    // Its story, or the end of the level, speaks for itself.
    co_await Async::WaitForEndOfFrame(this);
    auto& level = BattleController::ctrlProcedure();
    bool isTold = !level || level->isResult || !Player::player || Player::player->inTimeline;
    isBannerComing = false;
    if (!isTold) ShowWinBossUI();
}
