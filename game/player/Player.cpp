#include "game/player/Player.h"

#include "engine/time/Time.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/kit/AudioManager.h"
#include "game/data/SaveStore.h"
#include "game/player/body/PlayerDeath.h"
#include "game/player/body/PlayerDodge.h"
#include "game/player/body/PlayerHands.h"
#include "game/player/body/PlayerPush.h"
#include "game/player/body/PlayerWounds.h"
#include "game/player/scenes/PlayerScenes.h"

// Its template has those that it tunes.
template <class Side>
static void Find(Player& player, Ref<Side>& side) {
    side = player.sceneObject().GetComponent<Side>();
    if (!side) side = player.sceneObject().AddComponent<Side>();
    side->player = player;
}

void Player::OnCreated() {
    player = this;
    IBattlePlayer::current = Ref<IBattlePlayer>(this);
    PlayerBody::OnCreated();
    Find(*this, dodge);
    Find(*this, push);
    Find(*this, hands);
    Find(*this, wounds);
    Find(*this, death);
    Find(*this, scenes);
}

void Player::Init() {
    ReadLife();
    ObjectPool::Cache(PlayerDodge::decoyPath, 2);
    PlayerParts.push_back(sceneObject().AddComponent<PlayerCenterPart>());
    EventCenter::Register(Events::GamePause, {death.Get(), &PlayerDeath::OnGamePause});
    EventCenter::Register(Events::OnChangeAlchemyDrug, {this, &Player::RefeshAttribute});
    EventCenter::Register(Events::OnChangeFaqi, {this, &Player::OnChangeFaqi});
    EventCenter::Register(Events::OnChangeEquipWeapon, {hands.Get(), &PlayerHands::OnChangeEquipWeapon});
}

void Player::ShowPlayer(EnterNodeType enterType) {
    if (enterType == EnterNodeType::FromSave)
        if (auto text = SaveStore::Read(saveKey)) {
            auto saved = ExtendUtil::Split(*text, '|');
            if (saved.size() > 3) wounds->hurtCount = ExtendUtil::ToInt(saved[3]);
            if (saved.size() > 4) wounds->hurtDamage = ExtendUtil::ToFloat(saved[4]);
            if (saved.size() > 5) setAside = ExtendUtil::ToInt(saved[5]);
        }
    BeginLife();
    hands->Begin();
}

void Player::Save() {
    std::string text;
    for (const Value& value : {Value(hp), Value(energy), Value(strength), Value(wounds->hurtCount),
                               Value(wounds->hurtDamage), Value(setAside)})
        text += (text.empty() ? "" : "|") + value.ToString();
    SaveStore::Write(SaveStore::savePath, saveKey, text, saveKey);
    hands->Save();
}

void Player::OnFrame() {
    if (IsAlive()) MakeNoise();
    float seconds = TimeHelper::unscaledDeltaTime();
    if (seconds <= 0) return;
    wounds->Heal(seconds);
    Walk(seconds);
    Look(seconds);
    UpdateFight();
    Recover(seconds, !IsRun && !AnyStation(Station::Dodge | Station::MeleeAttack));
    UpdateGyro(seconds);
}

void Player::OnStation(Station flag, bool comes) {
    if (flag == Station::Running) DoEvCamFov(comes ? 70 : 60, 0.2f);
    if (flag == Station::DragMove && !comes) hands->GiveBody(Keeper::Drag);
    if (flag == Station::Weak && comes) AudioManager::Play("Panting", transform());
}

void Player::Place(const Transform& place) {
    PutAt(place);
    cameraRoot->localEulerAngles({});
    if (hands->isBodyFree()) characterController->Move({});
}

IBattlePlayer::Condition Player::condition() const {
    auto type = currentWeapon ? currentWeapon->weaponType : WeaponType::Empty;
    auto hand = type == WeaponType::Empty    ? Condition::Empty
                : type == WeaponType::Thrown ? Condition::Talisman
                                             : Condition::Sword;
    return {.hp = hp,
            .maxHp = maxHp,
            .strength = strength,
            .maxStrength = maxStrength,
            .energy = energy,
            .maxEnergy = maxEnergy,
            .pillCount = pillCount,
            .canStand = canStand,
            .isSquat = isSquat,
            .isRun = IsRun,
            .notRun = NotRun(),
            .hand = hand,
            .weaponIcon = hands->icon(),
            .baseHp = playerBaseAtt.hp,
            .baseStrength = playerBaseAtt.strength,
            .isFighting = fightState == PlayerFightState::Fight,
            .isWeak = ContainStation(Station::Weak)};
}

void Player::Listen(Callback<Station> added, Callback<Station> removed) {
    onAddStation.Add(std::move(added));
    onRemoveStation.Add(std::move(removed));
}

void Player::AttackBtnDown() {
    attackButton = {true, true, float(Time::sinceStart())};
    if (currentWeapon) currentWeapon->AttackBtnDown();
}

void Player::AttackBtnUp() {
    attackButton.isDown = false;
    if (currentWeapon) currentWeapon->AttackBtnUp();
}

void Player::StandOrSquat() {
    if (dodge->IsLater(&Player::StandOrSquat)) return;
    if (!isSquat || canStand) Squat(!isSquat);
}

void Player::Dodge() {
    dodge->Dodge();
}

void Player::UsePill() {
    if (!dodge->IsLater(&Player::UsePill)) hands->UsePill();
}

void Player::WeaponQuickChange() {
    if (!dodge->IsLater(&Player::WeaponQuickChange)) hands->WeaponQuickChange();
}

void Player::ChangeWeapon(const Ref<Weapon>& weapon) {
    hands->ChangeWeapon(weapon);
}

void Player::RemvoveSlotWeapon(int id) {
    bool isHeld = currentWeapon && currentWeapon->weaponID == id;
    auto next = weaponManager->RemoveSoltWeapon(id);
    if (isHeld) ChangeWeapon(next ? next : weaponManager->defualtWeapon);
}

void Player::WeaponUpgrade(int id, int levels) {
    if (auto weapon = weaponManager->FindWeapon(id)) weapon->Upgrade(levels);
}

Damage Player::CreateDamage(const Weapon& weapon, const Ref<IHurtObject>& target, bool isAss) const {
    if (inTimeline) return {};
    auto part = target.As<IMonsterPart>();
    auto att = (playerAtt + weapon.weaponAttribute) * (1 + GetGrowAtt(weapon, part));
    Damage damage(att);
    damage.weapon = weapon.weaponType;
    bool isMelee = weapon.weaponType == WeaponType::MeleeWeapon;
    damage.damage = !isMelee ? att.gunAtt : isAss ? att.assDamage : att.meleeAtt;
    if (part && part->partType() == MonsterPartType::Head && !(isMelee && isAss))
        damage.damage *= att.gunHeadAttK;
    damage.isCrit = RandomHelper::RandomValue(att.violentAttP);
    if (damage.isCrit) damage.damage *= att.violentAttK;
    if (weapon.weaponArgs) damage.force = weapon.weaponArgs->attackForce;
    return damage;
}

void Player::RefeshMaxDamage(const Damage& blow) {
    for (auto number : {&Damage::damage, &Damage::lagDamage, &Damage::ripDamage, &Damage::fireValue,
                        &Damage::electicValue, &Damage::iceValue, &Damage::fireDamage, &Damage::force})
        maxDamage.*number = std::max(maxDamage.*number, blow.*number);
}

void Player::OnHurt(const PlayerDamage& damage) {
    wounds->OnHurt(damage);
}
void Player::OnHurt(float part, int attackType, const std::string& cause) {
    wounds->OnHurt(part, attackType, cause);
}
void Player::AddImpact(Vector3 direction, float force) {
    push->AddImpact(direction, force);
}
void Player::StartDragMove(const Ref<Transform>& target, const Vector3& puller) {
    push->StartDragMove(target, puller);
}
void Player::EndDragMove() {
    push->EndDragMove();
}

void Player::AssMonster(const Ref<IMonster>& monster) {
    scenes->AssMonster(monster);
}
void Player::ExcuteMonster(const Ref<IMonster>& monster) {
    scenes->ExcuteMonster(monster);
}
bool Player::PlayStoryTimeline(const std::string& key, std::function<void()> callback) {
    return scenes->PlayStoryTimeline(key, std::move(callback));
}
void Player::RemoveSeal(const Ref<Transform>& animPoint, const Ref<SceneObject>& prop) {
    scenes->RemoveSeal(animPoint, prop);
}
void Player::DengLongInteraction(const Ref<SceneObject>& prop, std::function<void()> callback) {
    scenes->DengLongInteraction(prop, std::move(callback));
}
void Player::RunLogical(RunLogicalName logical, const std::vector<std::string>& args) {
    scenes->RunLogical(logical, args);
}
void Player::PlayWeakUp(std::function<void()> callback) {
    death->PlayWeakUp(std::move(callback));
}
