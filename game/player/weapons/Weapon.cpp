#include "game/player/weapons/Weapon.h"

#include <cmath>

#include "framework/core/events/EventKeys.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/EffectPlay.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/Mission.h"
#include "game/player/Player.h"
#include "game/player/weapons/BulletEntity.h"
#include "game/player/weapons/WeaponManager.h"

void Weapon::Init(const Ref<Player>& owner, bool readData) {
    player = owner;
    weaponShowCDTemp = weaponShowCD;
    bulletCount = level = 0;
    baseAttribute = GameAttribute();
    if (weaponID != 0) {
        entity = WeaponManager::Find(weaponID);
        if (!entity) return GameDebug::LogError("武器初始化失败:" + std::to_string(weaponID));
        entity->onGetCollection.Add({this, &Weapon::OnCollectionChange});
        entity->resetLevel.Add({this, &Weapon::ResetLevle});
        baseAttribute = AttributeHelper::GetAttributeByType(entity->weaponData).base;
        auto mission = BattleController::GetCurMission();
        if (!mission || mission->gameMode() == GameMode::Main) level = entity->level;
    }
    RefeshAtt();
    if (readData) ReadData();
    if (entity && entity->equipSkin) entity->equipSkin->Dress(weaponRenderers);
    EventCenter::Register(Events::GamePause, {this, &Weapon::OnGamePasue});
    OnGamePasue(TimeHelper::isPause());
    if (!fireEffect.empty()) ObjectPool::Cache(EffectPlay::GetPath(fireEffect), 1);
}

BulletType Weapon::bulletType() const {
    return BulletType(entity ? entity->weaponData.ammoType : 0);
}

void Weapon::OnDestroyed() {
    AudioManager::StopGroup(AudioGroup(), true);
    Async::StopAsync(this);
}

// The hand goes on in slow motion, but not while the game stands.
void Weapon::OnGamePasue(bool paused) {
    if (animator) animator->unscaled = !paused;
}

// Found in this level, it can be held at once.
void Weapon::OnCollectionChange(const Ref<ICollection>& item) {
    if (item->collectionStation() == CollectionStation::NewGet) player->weaponManager->OnGetWeapon(weaponID);
}

void Weapon::RefeshAtt() {
    weaponAttribute = baseAttribute;
    auto parts = WeaponManager::weaponAllPartDataDic.find(weaponID);
    if (parts == WeaponManager::weaponAllPartDataDic.end() || parts->second.empty()) return;
    for (int i = 0; i < std::min(level, int(parts->second.size())); i++)
        weaponAttribute += parts->second[size_t(i)].attribute;
    maxBulletCount = int(std::nearbyint(float(weaponAttribute.bulletCount)));
}

GameAttribute Weapon::MaxAttribute() const {
    GameAttribute all = baseAttribute;
    auto parts = WeaponManager::weaponAllPartDataDic.find(weaponID);
    if (parts != WeaponManager::weaponAllPartDataDic.end())
        for (auto& part : parts->second) all += part.attribute;
    return all;
}

void Weapon::Upgrade(int levels) {
    level += levels;
    RefeshAtt();
}

void Weapon::ResetLevle() {
    level = entity->level;
    RefeshAtt();
}

Method Weapon::TakeOut() {
    sceneObject().SetActive(true);
    SetRunStation(player->ContainStation(PlayerStation::Running));
    if (firstGetAnim && !LocalFileMgr::ContainKey(FirstGetKey()) && animator->Play("FirstGet")) {
        isFirstGet = true;
        player->AddStation(PlayerStation::WeaponChanging);
        player->AddStation(PlayerStation::Story);
        co_return;
    }
    player->AddStation(PlayerStation::WeaponChanging);
    co_await Async::WaitforSecondsRealTime(0.3f, this);
    if (player) player->RemoveStation(PlayerStation::WeaponChanging);
}

std::string Weapon::FirstGetKey() const {
    return "FirstGetAnim" + std::to_string(weaponID);
}

void Weapon::EndFirstGet() {
    if (!std::exchange(isFirstGet, false)) return;
    LocalFileMgr::Record(FirstGetKey());
    player->RemoveStation(PlayerStation::WeaponChanging);
    player->RemoveStation(PlayerStation::Story);
}

void Weapon::TakeBack() {
    EndFirstGet();
    sceneObject().SetActive(false);
    StopAnimAudio();
    EndAttack();
    aimMonster = nullptr;
}

bool Weapon::Strike(const Ref<IHurtObject>& target, const Vector3& point, const Vector3& from, float charge) {
    Damage record = player->CreateDamage(*this, target, false);
    record.hitPoint = point;
    record.dir = point - from;
    if (charge > 0 && weaponArgs) {
        auto scale = [=](float& value, float factor) { value *= 1 + charge * (factor - 1); };
        scale(record.damage, weaponArgs->attackValue);
        scale(record.lagDamage, weaponArgs->paralysisValue);
        scale(record.ripDamage, weaponArgs->flawValue);
        scale(record.fireValue, weaponArgs->fireDebuffValue);
        scale(record.electicValue, weaponArgs->thunderDebuffValue);
        scale(record.iceValue, weaponArgs->iceDebuffValue);
    }
    record.damage = std::ceil(record.damage);
    player->RefeshMaxDamage(record);
    auto part = target.As<IMonsterPart>();
    auto monster = part ? part->owner() : Ref<IMonster>();
    bool canBeAimedAt = part || target->transform().sceneObject().GetComponent<IAimObject>();
    target->OnHurt(player, record);
    if (record.damage <= 0) return false;
    if (canBeAimedAt) EventCenter::Dispatch(Events::HitMonster, !monster || monster->hp() > 0, part);
    return true;
}

void Weapon::HitSomething(const Vector3& point) const {
    auto monsters = BattleController::GetCtrl<IMonsterCtrl>();
    if (!monsters || !weaponArgs) return;
    Vector3 back = (transform().position() - point).Normalized();
    monsters->TrySensorMonster(SensorMonsterType::Shot, point + back, weaponArgs->hitSoundRange);
}

void Weapon::Movement(Vector2 direction) {
    if (!animator) return;
    animator->SetBool("Move", player->isMoving);
    animator->SetFloat("MoveV", direction.y);
    animator->SetFloat("MoveH", direction.x);
}

void Weapon::Rotate(Vector2 direction) {
    if (!animator) return;
    animator->SetBool("Rotate", player->isRotate);
    animator->SetFloat("RotateV", direction.y);
    animator->SetFloat("RotateH", direction.x);
}

void Weapon::SetRunStation(bool running) {
    if (!animator) return;
    animator->SetBool("Runing", running);
    animator->SetFloat("MoveSpeed", running ? 2 : 1);
}

void Weapon::StartDodge(Vector3 direction) {
    StopAnimAudio();
    EndAttack();
    if (!animator) return;
    animator->SetFloat("DodgeV", direction.z);
    animator->SetFloat("DodgeH", direction.x);
    animator->SetBool("Dodge", true);
    animator->CrossFadeInSeconds("Dodge", 0.1f);
}

void Weapon::EndDodge() {
    if (animator) animator->SetBool("Dodge", false);
    Serve();
}

void Weapon::OnFrame() {
    Serve();
    if (!weaponShow) return;
    if (weaponShowCDTemp > 0) {
        weaponShowCDTemp -= TimeHelper::deltaTime();
    } else if (isIdle && player->fightState == PlayerFightState::Normal &&
               (idleTime += TimeHelper::deltaTime()) >= weaponShowTime) {
        idleTime = 0;
        weaponShowCDTemp = weaponShowCD;
        animator->CrossFadeInSeconds("ShowWeapon", 0.3f);
    }
}

Ref<IAimObject> Weapon::AimCheck(float distance) {
    auto& eyes = player->evCamera->transform();
    hits = {};
    Physics::Raycast({eyes.position(), eyes.forward()}, distance, hits, MaskLayer::PlayerShot);
    return aimMonster =
               hits.collider ? hits.collider->sceneObject().GetComponent<IAimObject>() : Ref<IAimObject>();
}

void Weapon::Attack() {
    EventCenter::Dispatch(Events::OnWeaponFire, Ref<Weapon>(this));
}

std::string Weapon::AudioGroup() const {
    return "WeaponAnimAudio" + std::to_string(weaponID);
}

void Weapon::PlayAudio(const std::string& audioName) {
    if (!audioName.empty() && firePoint)
        AudioManager::Play(audioName, *firePoint, AudioFlag::None, AudioGroup());
}

void Weapon::PlayAudio(const std::string& audioName, const Vector3& position) {
    if (!audioName.empty()) AudioManager::Play(audioName, position, AudioFlag::None, AudioGroup());
}

void Weapon::StopAnimAudio() {
    AudioManager::StopGroup(AudioGroup(), true);
}

void Weapon::OnAnimStateEnter(const std::string& stateName) {
    if (stateName == "AttackEnd" && act == Act::Swing) OnSwingOver();
    if (stateName != "NorIdle") return;
    isIdle = true;
    idleTime = 0;
}

void Weapon::OnAnimStateExit(const std::string& stateName) {
    if (stateName == "FirstGet") EndFirstGet();
    if (stateName == "AttackEnd" && !IsPending()) player->RemoveStation(attackStation());
    if (stateName != "NorIdle") return;
    isIdle = false;
    idleTime = 0;
}

std::string Weapon::localFileName() const {
    return SaveStore::savePath;
}

OptionalText Weapon::localGroup() const {
    return "Weapon";
}

OptionalText Weapon::localUid() const {
    return "Weapon_" + std::to_string(weaponID);
}

std::string Weapon::GetWriteDate() {
    return std::to_string(bulletCount);
}

void Weapon::ReadData() {
    if (auto text = SaveStore::Read(*this)) bulletCount = ExtendUtil::ToInt(*text);
}

void Weapon::Save() {
    SaveStore::Write(*this);
}
