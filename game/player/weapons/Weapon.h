#pragma once

#include "engine/animation/Animator.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Method.h"
#include "framework/data/ISaveStore.h"
#include "game/flow/IHurtObject.h"
#include "game/player/weapons/IWeaponAnimEvent.h"
#include "game/player/weapons/WeaponArgs.h"

enum class BulletType : int;
class ICollection;
class Player;
class WeaponEntity;

// One of the things that the player's hands can hold: an object below the player's own with an animator, and
// a point where the eyes are while it is held. One is active at a time.
class Weapon : public Component, public ISaveStore, public IWeaponAnimEvent {
    LAMPLIT_OBJECT(Weapon, (Component), weaponID, weaponArgs, weaponType, animator, cameraPoint, firePoint,
                   fireEffect, weaponRenderers, weaponShow, weaponShowTime, weaponShowCD, firstGetAnim, attackExpend,
                   chargeAttack, maxChargeTime)

public:
    enum class AttackType { None, NormalAttak, ChargeAttack, CombeAttack };

    int weaponID = 23001;
    Pin<WeaponArgs> weaponArgs;
    WeaponType weaponType = WeaponType::Empty;
    Ref<Animator> animator;
    Ref<Transform> cameraPoint;
    Ref<Transform> firePoint;  // where its shots and sounds begin
    std::string fireEffect;
    std::vector<Ref<MeshRenderer>> weaponRenderers;  // wear its skin
    bool weaponShow = false;  // plays with the weapon when nothing happens for long
    float weaponShowTime = 3, weaponShowCD = 60;
    bool firstGetAnim = false;                     // looks at it when it is held for the first time ever
    float attackExpend = 20;                       // stamina or energy of one attack
    float chargeAttack = 0.5f, maxChargeTime = 1;  // seconds held until it charges, and then until it is full

    Ref<WeaponEntity> entity;  // its item; the bare hands have none
    int level = 0, bulletCount = 0, maxBulletCount = 7;
    BulletType bulletType() const;  // the ammunition that it is for
    GameAttribute baseAttribute, weaponAttribute;  // of the weapon itself, and with its upgrades
    Ref<IAimObject> aimMonster;

    // With a row, an item and its upgrades behind it. Called once a level, before anything else.
    virtual void Init(const Ref<Player>& player, bool readData);
    virtual bool CanAttack() const { return !waitAttack; }
    float GetAccurate() const { return 0; }  // by how much it may miss
    Method TakeOut();
    void TakeBack();
    virtual void AttackBtnDown() {}
    virtual void AttackBtnUp() {}

    // What the weapon does to a target now; `charge` from 0 to 1 counts in its factors. False when that is
    // nothing.
    bool Strike(const Ref<IHurtObject>& target, const Vector3& point, const Vector3& from, float charge = 0);
    void HitSomething(const Vector3& point) const;  // it is heard, and monsters come

    // What the body does moves the hand.
    void Movement(Vector2 direction);
    void Rotate(Vector2 direction);
    void SetRunStation(bool running);
    void StartDodge(Vector3 direction);
    void EndDodge();

    GameAttribute MaxAttribute() const;  // with all upgrades that there are
    void Upgrade(int levels);
    void Save();

    void OnFrame() override;
    void OnDestroyed() override;

    void Attack() override;
    void StartReload() override {}
    void SkillEvent(const std::string&) override {}
    void PlayAudio(const std::string& audioName, const Vector3& position) override;
    void PlayAudio(const std::string& audioName);
    void StopAnimAudio() override;
    void OnAnimStateEnter(const std::string& stateName) override;
    void OnAnimStateExit(const std::string& stateName) override;

    std::string localFileName() const override;
    OptionalText localGroup() const override;
    OptionalText localUid() const override;
    std::string GetWriteDate() override;

protected:
    virtual void OnGamePasue(bool paused);
    virtual void EndAttack() {}  // whatever is under way: the hand has something else to do
    // What the middle of the screen is on, if it can be aimed at.
    Ref<IAimObject> AimCheck(float distance);
    std::string AudioGroup() const;
    void PressAttack();   // the button goes down: the arm draws back at once, as fast as the attack will be
    void BeginAttack();   // it goes up: the first blow goes on from there
    float HeldFor() const;  // seconds since it went down

    Ref<Player> player;
    AttackType attackType = AttackType::None;
    bool attackBtnDown = false;
    bool waitAttack = false;  // an attack is under way
    bool weakAttack = false;  // and began without strength
    int attackCount = 0;      // of the present chain
    float pressedTime = 0;
    bool isIdle = false;
    float idleTime = 0, weaponShowCDTemp = 0;
    RaycastHit hits;  // of the last aiming

private:
    std::string FirstGetKey() const;
    void EndFirstGet();
    void RefeshAtt();
    void ResetLevle();
    void OnCollectionChange(const Ref<ICollection>& item);
    void ReadData();

    bool isFirstGet = false;  // looks at it for the first time, and does nothing else
};
