#include "game/screens/battle/GameUI.h"

#include <algorithm>

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/ui/UIController.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/growth/alchemy/AlchemyCtrl.h"
#include "game/player/Player.h"
#include "game/progression/BagManager.h"
#include "game/progression/ItemEntities.h"
#include "game/screens/battle/MonsterBlood.h"
#include "game/screens/battle/NewMark.h"

static bool IsTaught(TeachingName lesson) {  // at least for the moment
    return AboveFlow::teachingIsStart(lesson);
}

// In the bag: one that heals, or one that gives more health while none of its kind works.
static bool HasHealthPill() {
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    return std::ranges::any_of(BagManager::bagList, [&](auto& item) {
        auto pill = item->entity.template As<AlchemyEntity>();
        bool helps = furnace && pill && pill->alchemyData.BuffType == AlchemyCtrl::QX &&
                     !furnace->SlotOf(*pill).isActive;
        return helps || item->entity.template As<HPEntity>();
    });
}

void GameUI::OnChildStart() {
    ObjectPool::Cache("UI/GameUI/UIInteractionNode.prefab", 1);

    leftJoyStick->AddDragDown({this, &GameUI::StartMove});
    leftJoyStick->AddDrag({this, &GameUI::RoleMove});
    leftJoyStick->AddDragUp({this, &GameUI::StopMove});
    rightJoyStick->AddDragPrepare({this, &GameUI::OnRotateDown});
    rightJoyStick->AddDrag({this, &GameUI::OnDragUI});
    rightJoyStick->AddDragUp({this, &GameUI::OnStopRotate});
    attackBtn->AddDragPrepare({this, &GameUI::AttackScrollDown});
    attackBtn->AddPointUp({this, &GameUI::AttackScrollUp});
    attackBtn->AddDrag({this, &GameUI::OnDragUI});
    attackBtnImage = attackBtn->sceneObject().children().at(0)->GetComponent<Image>();
    crouchIcon = crouchBtn->sceneObject().children().at(0)->GetComponent<Image>();
    attackBtn1->AddPointDown({this, &GameUI::AttackBtnDown});
    attackBtn1->AddPointUp({this, &GameUI::AttackBtnUp});

    crouchBtn->AddListener({this, &GameUI::CrouchBtnDown});
    dodgeBtn->AddListener({this, &GameUI::DodgeBtnDown});
    changeBtn->AddListener({this, &GameUI::ChangeWeapon});
    pillBtn->AddListener({this, &GameUI::UsePill});
    hideBtn->AddListener({this, &GameUI::HideBtnDown});
    weaponBtn->AddListener({this, &GameUI::WeaponBtnDown});
    weaponSelectMask->AddListener({this, &GameUI::CloseWeaponSelect});
    weaponBgTrans->localScale(Tools::GetScreenScale());
    NewMark::Recall(*weaponTip);

    if (auto player = IBattlePlayer::current) {
        Ref<GameUI> self(this);  // the player outlives this screen when a level is left
        player->Listen(
            [self](PlayerStation station) {
                if (self) self->OnPlayerAddStation(station);
            },
            [self](PlayerStation station) {
                if (self) self->OnPlayerRemoveStation(station);
            });
        shownPills = player->condition().pillCount;
    }
    if (Player::player) Player::player->weaponManager->OnGetNewWeapon.Add({this, &GameUI::OnGetNewWeapon});
    TeachBtnInit();
    EventCenter::Register(Events::GameTeachStart, {this, &GameUI::OnTeaching});
    EventCenter::Register(Events::GameTeachComplete, {this, &GameUI::OnTeaching});
    EventCenter::Register(Events::OnSpecialPropSaw, {this, &GameUI::OnSpecialPropSawEvent});
    specialPropIcon->Init();
    pillCount->text = std::to_string(shownPills);
}

void GameUI::OnDestroyed() {
    Async::StopAsync(this);
}

void GameUI::OnSpecialPropSawEvent(bool isSeen, Ref<Transform> place, Pin<Sprite> picture) {
    isSeen ? specialPropIcon->ShowIcon(place, picture) : specialPropIcon->HideIcon();
}

// What lessons have not taught yet isn't there.
void GameUI::TeachBtnInit() {
    leftJoyStick->OnActive(IsTaught(TeachingName::MoveTeaching));
    GateAttack();
    showDodgeBtn = IsTaught(TeachingName::DodgeTeaching);
    dodgeBtn->OnActive(showDodgeBtn);
    showCrouchBtn = IsTaught(TeachingName::CrouchTeaching);
    crouchBtn->OnActive(showCrouchBtn);
    changeBtn->OnActive(IsTaught(TeachingName::RangedAttackTeaching));
    pillBtn->OnActive(IsTaught(TeachingName::HealTeaching));
}

void GameUI::Know(const std::string& control) const {
    using enum TeachingName;
    static const std::map<std::string, TeachingName> lessons{{"dodgeBtn", DodgeTeaching},
                                                             {"crouchBtn", CrouchTeaching},
                                                             {"pillBtn", HealTeaching},
                                                             {"runRoot", RunTeaching}};
    auto found = lessons.find(control);
    if (found != lessons.end() && !isInScene() && AboveFlow::completeTeaching(MoveTeaching) &&
        !AboveFlow::completeTeaching(found->second))
        AboveFlow::endTeaching(found->second);
}

void GameUI::OnTeaching(TeachingName) {
    TeachBtnInit();
    ShowWeapon();
}

void GameUI::GateAttack() {
    bool taught = IsTaught(TeachingName::MoveTeaching);
    attackBtn->OnActive(taught);
    attackBtn1->OnActive(taught);
}

// Who went from the selector to another screen is through with it.
void GameUI::Refresh(const Args&) {
    if (weaponGiftSlot->sceneObject().activeSelf()) return CloseWeaponSelect();
    ShowWeapon();
}

void GameUI::ShowWeapon() {
    using Condition = IBattlePlayer::Condition;
    auto player = IBattlePlayer::current;
    auto now = player ? player->condition() : Condition();
    if (now.hand == Condition::Empty) {
        weaponBtn->OnActive(false);
        attackBtn->OnActive(false);
        attackBtn1->OnActive(false);
        return;
    }
    weaponBtn->OnActive(hasChoice());
    GateAttack();
    attackBtnImage->sprite = attackImg[now.hand == Condition::Talisman];
    SpriteLoader::LoadIcon(now.weaponIcon,
                           [self = Ref<GameUI>(this), key = now.weaponIcon](const Pin<Sprite>& icon) {
                               auto player = IBattlePlayer::current;
                               if (self && icon && player && player->condition().weaponIcon == key)
                                   self->weaponIcon->sprite = icon;
                           });
}

static constexpr PlayerStation hidesControls =
    PlayerStation::Ass | PlayerStation::Excute | PlayerStation::Death | PlayerStation::Story;

// What could be opened above a scene holds the world, and a scene lets nobody go back.
void GameUI::ShowControls() {
    bool isFree = !isInScene();
    gameCtrlGroup->SetActive(isFree);
    hideGroup->blocksTouches = isFree;
    if (!isFree && weaponGiftSlot->sceneObject().activeSelf()) CloseWeaponSelect();
}

void GameUI::OnPlayerAddStation(PlayerStation station) {
    using enum PlayerStation;
    if (Has(hidesControls, station)) {
        awayFor = awayFor | station;
        sinceScene = 0;  // also where it hides the whole screen
        ShowControls();
    }
    if (station == Story) sceneObject().GetComponentInChildren<MonsterBlood>(true)->LeaveStage();
    if (station == WeaponChanging) weaponBtn->OnActive(false);
    if (station == Running) runRt->localScale({2.5f, 1.5f, 1});
    // What a key asks for meanwhile is remembered: it doesn't slip as a thumb does.
    if (station == Dodge && PlayerInputCtrl::byTouch() && !std::exchange(dodgesByThumb, true))
        TakeTouches(false);
}

void GameUI::OnPlayerRemoveStation(PlayerStation station) {
    using enum PlayerStation;
    if (Has(hidesControls, station)) {
        awayFor = awayFor & ~station;
        ShowControls();
    }
    if (station == WeaponChanging) ShowWeapon();
    if (station == Running) runRt->localScale({1, 1, 1});
    if (station == Dodge && std::exchange(dodgesByThumb, false)) TakeTouches(true);
}

void GameUI::StartMove(Vector2, Vector2) {
    auto player = IBattlePlayer::current;
    if (!player) return;
    player->StartMove(EInputType::UI);
    if (!player->condition().notRun) runRoot->SetActive(true);
}

void GameUI::RoleMove(Vector2 position, Vector2, float seconds) {
    auto player = IBattlePlayer::current;
    if (!player) return;
    player->Movement(leftJoyStick->deflection(), EInputType::UI);
    moveHide = moveHide || seconds > hideTime;
    UpdateRunState(position);
}

void GameUI::UpdateRunState(Vector2 position) {
    auto player = IBattlePlayer::current;
    if (!player) return;
    auto now = player->condition();
    bool looksHidden = runRt->localScale().x <= 0.01f;
    if (looksHidden != now.notRun) {
        runRoot->SetActive(!now.notRun);
        runRt->localScale(now.notRun ? Vector3() : Vector3{1, 1, 1});
    }
    if (!runRt->ContainsScreenPoint(position)) {
        isAddAim = false;
        if (std::exchange(isRun, false)) player->StopRun();
    } else if (isAddAim) {
        if (now.isRun) player->StopRun();
    } else if (!std::exchange(isRun, true)) {
        player->StartRun();
    }
}

void GameUI::StopMove(Vector2, Vector2) {
    auto player = IBattlePlayer::current;
    if (player) player->StopMove();
    if (std::exchange(isRun, false) && player) player->StopRun();
    if (!hideGroup) return;  // the screen ended under the finger
    moveHide = false;
    ShowMenus();
    runRoot->SetActive(false);
}

// Who has a key for them needs to see them where he has time to choose one. A fight may end in a scene, which
// begins a little later and doesn't bring them along.
void GameUI::ShowMenus() {
    constexpr double moment = 0.5;  // seconds
    auto player = IBattlePlayer::current;
    double now = Time::unscaledSinceStart();
    if (player && player->condition().isFighting) lastFight = now;
    bool hasTime = weaponGiftSlot->sceneObject().activeSelf();
    bool isBusy = isInScene() || (!hasTime && (now < lastFight + moment || isNearScene()));
    bool away = moveHide || (isBusy && !PlayerInputCtrl::byTouch());
    if (std::exchange(areMenusAway, away) == away) return;
    Tweens::Kill(*this);
    if (away)
        hideGroup->FadeTo(0, 0.2f).Unscaled().Id(*this);
    else
        hideGroup->alpha = 1;
}

void GameUI::PlayFade(std::function<void()> callback) {
    uiCanvas->FadeTo(1, 0.5f).Unscaled().OnComplete(std::move(callback));
}

void GameUI::OnRotateDown(Vector2) {
    rotateScrollDown = true;
    if (auto player = IBattlePlayer::current; player && !attackScrollDown) player->StartRotate();
}

void GameUI::OnDragUI(Vector2, Vector2 movement, float) {
    if (auto player = IBattlePlayer::current) player->Rotate(movement);
}

void GameUI::OnStopRotate(Vector2, Vector2) {
    rotateScrollDown = false;
    if (auto player = IBattlePlayer::current; player && !attackScrollDown) player->StopRotate();
}

void GameUI::AttackScrollDown(Vector2) {
    attackScrollDown = true;
    attackBtn1->isSelected(true);
    if (auto player = IBattlePlayer::current; player && !rotateScrollDown) player->StartRotate();
    AttackBtnDown(ButtonTriggerType::Point);
}

void GameUI::AttackScrollUp(Vector2) {
    attackScrollDown = false;
    if (attackBtn1) attackBtn1->isSelected(false);  // absent when the screen ends under the finger
    if (auto player = IBattlePlayer::current; player && !rotateScrollDown) player->StopRotate();
    AttackBtnUp(ButtonTriggerType::Point);
}

// Pad and button together are one press.
void GameUI::AttackBtnDown(ButtonTriggerType) {
    if (auto player = IBattlePlayer::current; player && !std::exchange(attackBtnDown, true))
        player->AttackBtnDown();
}

void GameUI::AttackBtnUp(ButtonTriggerType) {
    if (auto player = IBattlePlayer::current; player && std::exchange(attackBtnDown, false))
        player->AttackBtnUp();
}

void GameUI::CrouchBtnDown() {
    if (auto player = IBattlePlayer::current) player->StandOrSquat();
}
void GameUI::DodgeBtnDown() {
    if (auto player = IBattlePlayer::current) player->Dodge();
}
void GameUI::ChangeWeapon() {
    if (auto player = IBattlePlayer::current) player->WeaponQuickChange();
}
void GameUI::UsePill() {
    if (auto player = IBattlePlayer::current) player->UsePill();
}
void GameUI::HideBtnDown() {
    if (auto player = IBattlePlayer::current) player->ExitHideProp();
}

bool GameUI::hasChoice() const {
    return IsTaught(TeachingName::RangedAttackTeaching);
}

void GameUI::OnGetNewWeapon(int) {
    NewMark::Show(*weaponTip, true);
}

void GameUI::WeaponBtnDown() {
    if (weaponGiftSlot->sceneObject().activeSelf()) return CloseWeaponSelect();
    BattleController::Pause(winName);
    NewMark::Show(*weaponTip, false);  // he sees it now
    weaponGiftSlot->Show();
}

void GameUI::CloseWeaponSelect() {
    ShowWeapon();
    BattleController::Continue(winName);
    weaponGiftSlot->Close();
}

void GameUI::OnFrame() {
    BattleScreen::OnFrame();
    CountPills();
}

void GameUI::CountPills() {
    auto player = IBattlePlayer::current;
    if (!player) return;
    auto now = player->condition();
    pillBtn->interactable = now.pillCount > 0 && now.hp < now.maxHp;
    if (now.pillCount == shownPills) return;
    if (now.pillCount > shownPills) HuluAddAnim();
    shownPills = now.pillCount;
    pillCount->text = std::to_string(shownPills);
}

Method GameUI::HuluAddAnim() {
    while (huluAddAnim && !huluAddAnim->parent()->activeInHierarchy())
        co_await Async::WaitForEndOfFrame(this);  // covered by another screen
    if (!huluAddAnim) co_return;                  // the level was left
    huluAddAnim->SetActive(true);
    co_await Async::WaitforSeconds(0.5f, this);
    if (huluAddAnim) huluAddAnim->SetActive(false);
}

// A scene has the picture for itself, also when another screen was opened and closed over it.
void GameUI::LeavePicture() {
    constexpr float fadeTime = 0.2f;
    float before = seen;
    seen = MoveTowards(seen, !isInScene(), Time::unscaledDeltaTime() / fadeTime);
    sinceScene += Time::unscaledDeltaTime();
    if (before == 1 && seen == 1) return;
    sinceScene = 0;
    uiCanvas->alpha = seen;
    playerStateUI->topRoot->ignoresParents = false;
}

bool GameUI::isNearScene() const {
    constexpr float moment = 0.8f;
    return isInScene() || sinceScene < moment;
}

void GameUI::OnAfterFrame() {
    LeavePicture();
    ShowMenus();
    auto player = IBattlePlayer::current;
    if (!player) return;
    auto now = player->condition();
    if (showCrouchBtn) {
        crouchBtn->OnActive(now.canStand);
        crouchIcon->sprite = crouchImg[now.isSquat];
    }
    if (showDodgeBtn) dodgeBtn->OnActive(now.canStand);
}

std::string GameUI::WhyNot(const std::string& control) const {
    using enum TeachingName;
    static const std::map<std::string, std::string> missing{{"bagBtn", "3258"},  {"mapBtn", "3259"},
                                                            {"faqiBtn", "3260"}, {"storeBtn", "3261"},
                                                            {"taskBtn", "3262"}, {"lanternBtn", "3262"}};
    static const std::map<std::string, TeachingName> lessons{{"dodgeBtn", DodgeTeaching},
                                                             {"crouchBtn", CrouchTeaching},
                                                             {"changeBtn", RangedAttackTeaching},
                                                             {"weaponBtn", RangedAttackTeaching},
                                                             {"pillBtn", HealTeaching}};
    auto player = IBattlePlayer::current;
    if (!player || isInScene()) return "";
    auto now = player->condition();
    if (control == "UIInteractionNode") {
        constexpr double after = 2;  // seconds
        return takedownKey->WhyNot(Time::unscaledSinceStart() < lastFight + after,
                                   BattleScreen::WhyNot(control));
    }
    if (auto found = missing.find(control); found != missing.end()) return found->second;
    if (auto found = lessons.find(control); found != lessons.end() && !IsTaught(found->second))
        return control == "weaponBtn" ? "3268" : "3253";
    if (control == "pillBtn" && now.pillCount == 0) return HasHealthPill() ? "3274" : "3256";
    if (control == "pillBtn") return now.hp >= now.maxHp ? "3257" : "";
    if (control == "attackBtn") return now.hand == IBattlePlayer::Condition::Empty ? "3255" : "";
    return now.canStand ? "" : "3254";
}

// The ground of the weapons to choose from holds back what lies below it.
bool GameUI::IsWayOpen(const SceneObject& past) const {
    return BattleScreen::IsWayOpen(past) && !past.IsPartOf(weaponSelectMask->sceneObject());
}

// Whatever is most urgent: a silent blow, an execution, the nearest thing.
Ref<UIBtnBase> GameUI::WithinReach() const {
    auto blow = takedownKey->Offered();
    return blow || takedownKey->isLate() ? blow : BattleScreen::WithinReach();
}

void GameUI::OnExit(const Args& args) {
    if (weaponGiftSlot->sceneObject().activeSelf()) return CloseWeaponSelect();
    BattleScreen::OnExit(args);
}

// Whoever refuses them allows them again.
void GameUI::TakeTouches(bool takes) {
    refusals += takes ? -1 : 1;
    uiCanvas->blocksTouches = refusals == 0;
    if (refusals == 0) Pointers::PressAgain();  // a thumb that came down meanwhile walks on from here
}

// The last blow at a boss is not to be tapped away.
Method GameUI::WinBoss() {
    TakeTouches(false);
    co_await Async::WaitforSecondsRealTime(1, this);
    TakeTouches(true);
}
