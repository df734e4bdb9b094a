#include "game/props/things/SimpleProps.h"

#include "engine/object/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/flow/IMonster.h"
#include "game/player/IBattlePlayer.h"
#include "game/progression/MoneyInfo.h"

static void OpenWith(const std::string& screen, PropsBase& prop) {
    UIController::Open(screen, UITweenType::None, {Ref<PropsBase>(prop)});
}

void OnlyInteractive::OnInteractive() {
    if (!sound.empty()) AudioManager::Play(sound, transform().position());
}

void OnlyInteractiveOpenUI::OnInteractive() {
    OnlyInteractive::OnInteractive();
    OpenWith(OpenUIName, *this);
}

bool RestingPlace::CanInteractiveDeep(bool fromMonster) {
    return !IMonsterCtrl::isGreatFight() && OnlyInteractiveOpenUI::CanInteractiveDeep(fromMonster);
}

std::string RestingPlace::tips() const {
    return IMonsterCtrl::isGreatFight() ? TextOf("3950") : OnlyInteractiveOpenUI::tips();
}

std::string RestingPlace::interactiveTips() const {
    return IMonsterCtrl::isGreatFight() ? TextOf("3949") : OnlyInteractiveOpenUI::interactiveTips();
}

static bool IsHurt() {
    auto& player = IBattlePlayer::current;
    return player && player->condition().hp < player->condition().maxHp;
}

bool HealingPlace::CanInteractiveDeep(bool fromMonster) {
    return IsHurt() && RestingPlace::CanInteractiveDeep(fromMonster);
}

std::string HealingPlace::interactiveTips() const {
    auto own = RestingPlace::interactiveTips();
    return own.empty() && !IsHurt() ? TextOf("3257") : own;
}

std::string OfferingProp::question() const {
    bool isRich = MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count() >= float(souls);
    return isRich ? OnlyInteractive::question() : "";
}

bool OfferingProp::CanInteractiveDeep(bool fromMonster) {
    if (fromMonster) return false;
    bool isPaid = MoneyInfo::Spend(MoneySpendFlag::NotToShop, {{MoneyType::Soul, souls}});
    if (!isPaid) EventCenter::Dispatch(Events::piao, std::string("911"));
    if (isPaid && flame) flame->SetActive(true);
    return isPaid;
}

// What was paid for is kept with the price.
bool OfferingProp::Interactive(bool fromMonster) {
    bool isBurnt = OnlyInteractive::Interactive(fromMonster);
    if (isBurnt) BattleController::Save();
    return isBurnt;
}

void OnlyWatchProps::OnInteractive() {
    AudioManager::Play("Read", transform().position());
    if (watchStyle == WatchStyle::OpenWatch) OpenWith("BagInteractiveUI", *this);
}

int NormalTrigger::ActiveLayer() const {
    return Layers::Find("Ignore Raycast");
}

void NormalTrigger::Init(const PropsInitLogical& logical, const Ref<PropEntity>& item,
                         const std::string& customData, EnterNodeType enterType) {
    PropsBase::Init(logical, item, customData, enterType);
    if (creator) mark = creator->sceneObject().GetComponent<IMapAreaMark>();
}

bool NormalTrigger::IsPlayer(const Collider& other) {
    return other.sceneObject().layer == MaskLayer::Playerlayer && other.sceneObject().tag == TagPlayer;
}

void NormalTrigger::OnTriggerEnter(Collider& other) {
    if (!canInteractive() || !IsPlayer(other)) return;
    if (IsHidden(other))
        hidden = other;
    else
        Feel();
}

void NormalTrigger::Feel() {
    Interactive(false);
    DestroyWhileUnActive();
    if (mark) mark->Enter(creator->id);
}

void NormalTrigger::OnTriggerExit(Collider& other) {
    if (!IsPlayer(other) || std::exchange(hidden, {})) return;
    if (canInteractive()) ExitTrigger(false);
}

// He steps out of his hiding place, the light comes around it, or the level begins in which he woke here.
void NormalTrigger::OnFrame() {
    if (!hidden || IsHidden(*hidden)) return;
    hidden = {};
    if (canInteractive()) Feel();
}

bool NormalTrigger::IsHidden(const Collider& player) const {
    constexpr float narrow = 0.2f;  // metres: what falls through a gap between two sheets shows nobody
    if (BattleController::isBeginning()) return true;
    if (!creator->isLight) return false;
    Vector3 from = transform().position(), way = player.transform().position() - from;
    from.y += creator->bounds.center.y;
    RaycastHit wall;
    return Physics::SphereCast({from, way.Normalized()}, narrow, way.Length(), wall, MaskLayer::obstacal);
}

bool NormalTrigger::ExitTrigger(bool) {
    auto& level = BattleController::ctrlProcedure();
    if ((level && level->isResult) || !hasEnoughInteractiveCount()) return false;
    if (creator->remainInteractiveCount != -1) interactiveCount++;
    creator->SetDirty();
    creator->TrySendEvent(SendEventCondition::ExitTrigger, {});
    if (mark) mark->Exit(creator->id);
    return true;
}
