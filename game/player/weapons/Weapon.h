#pragma once

#include "engine/animation/Animator.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/time/Method.h"
#include "framework/data/ISaveStore.h"
#include "game/flow/IHurtObject.h"
#include "game/player/IBattlePlayer.h"
#include "game/player/weapons/IWeaponAnimEvent.h"
#include "game/player/weapons/WeaponArgs.h"

enum class BulletType : int;
class ICollection;
class Player;
class WeaponEntity;

// One of the things that the player's hands can hold: an object below the player's own with an animator, and
// a point where the eyes are while it is held. One is active at a time.
//
// All are used alike. A press draws the arm back, letting go strikes, and who has learned it holds the button
// for a stronger blow. A press during a blow is served by the next one, as soon as the clip lets the arm go.
// Each kind of weapon says what its blow does, and costs: a sword's is paid for when it begins, a talisman
// when it leaves the hand.
class Weapon : public Component, public ISaveStore, public IWeaponAnimEvent {
    LAMPLIT_OBJECT(Weapon, (Component), weaponID, weaponArgs, weaponType, animator, cameraPoint, firePoint,
                   fireEffect, weaponRenderers, weaponShow, weaponShowTime, weaponShowCD, firstGetAnim,
                   attackExpend, chargeAttack, maxChargeTime)

public:
    int weaponID = 23001;
    Pin<WeaponArgs> weaponArgs;
    WeaponType weaponType = WeaponType::Empty;
    Ref<Animator> animator;
    Ref<Transform> cameraPoint;
    Ref<Transform> firePoint;  // where its shots and sounds begin
    std::string fireEffect;
    std::vector<Ref<MeshRenderer>> weaponRenderers;  // wear its skin
    bool weaponShow = false;                         // plays with the weapon when nothing happens for long
    float weaponShowTime = 3, weaponShowCD = 60;
    bool firstGetAnim = false;                     // looks at it when it is held for the first time ever
    float attackExpend = 20;                       // stamina or energy of one attack
    float chargeAttack = 0.5f, maxChargeTime = 1;  // seconds held until it charges, and then until it is full

    Ref<WeaponEntity> entity;  // its item; the bare hands have none
    int level = 0, bulletCount = 0, maxBulletCount = 7;
    BulletType bulletType() const;                 // the ammunition that it is for
    GameAttribute baseAttribute, weaponAttribute;  // of the weapon itself, and with its upgrades
    Ref<IAimObject> aimMonster;

    // With a row, an item and its upgrades behind it. Called once a level, before anything else.
    virtual void Init(const Ref<Player>& player, bool readData);
    float GetAccurate() const { return 0; }  // by how much it may miss
    Method TakeOut();
    void TakeBack();
    bool CanAttack() const { return act != Act::Swing; }
    void AttackBtnDown();
    void AttackBtnUp() { Serve(); }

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
    // What the arm is at. Nothing but Serve, the clips and EndAttack change it.
    enum class Act {
        Rest,
        Draw,    // back, until the button is let go
        Charge,  // held back for a stronger blow
        Swing
    };
    Act act = Act::Rest;
    int attackCount = 0;   // blows of the present chain that have landed
    float charge = 0;      // how much of it the present blow has, 0 to 1
    bool charged = false;  // which is enough for another kind of blow, that costs twice as much
    bool isWeak = false;   // it began without strength
    float Cost() const { return charged ? 2 * attackExpend : attackExpend; }
    bool IsPending() const { return act == Act::Charge || (act == Act::Swing && !hasLanded); }

    // What one kind of weapon says about its attacks.
    virtual PlayerStation attackStation() const { return PlayerStation::MeleeAttack; }  // while it attacks
    virtual bool CanPay() const { return true; }                                        // for one more
    virtual void TellPoor() const {}                                                    // that one can't
    virtual bool CanCharge() const;                                                     // who has learned it
    virtual float leastCharge() const { return 0; }  // else the blow is a plain one
    virtual void OnCharge(float) {}                  // each frame; seconds since it began
    virtual void OnLetGo() {}                        // of what was held back
    virtual void OnSwing() {}                        // one begins
    virtual void EndSwing();                         // the chain is over, and the arm comes back

    bool Lands();  // by the clips: the blow counts from now on. False when it was broken off and only fades
    void AttackOpen() { isOpen = true; }  // and from now on the next one may begin
    void EndAttack();                     // whatever is under way: the hand has something else to do

    // What the middle of the screen is on, if it can be aimed at.
    Ref<IAimObject> AimCheck(float distance);
    std::string AudioGroup() const;

    Ref<Player> player;
    bool isIdle = false;
    float idleTime = 0, weaponShowCDTemp = 0;
    RaycastHit hits;  // of the last aiming

private:
    void Serve();
    void OnSwingOver();
    void Draw();
    void Hurry();
    void HoldBack();
    void Swing(const std::string& state, float fade, float from = 0);
    float Drawn() const;

    std::string FirstGetKey() const;
    void EndFirstGet();
    void RefeshAtt();
    void ResetLevle();
    void OnCollectionChange(const Ref<ICollection>& item);
    void ReadData();

    float drawnAt = 0;                       // when the arm drew back, or would have if it had been free
    bool isHeldOver = false;                 // the button was pressed while it wasn't
    bool hasLanded = false, isOpen = false;  // of the present swing
    bool goesOn = false;                     // into the next, though the finger is still down
    bool isFirstGet = false;                 // looks at it for the first time, and does nothing else
};
