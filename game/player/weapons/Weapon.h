#pragma once

#include "engine/animation/Animator.h"
#include "engine/time/Method.h"
#include "game/data/GameAttribute.h"
#include "game/flow/BattleTypes.h"

class Player;

enum class WeaponType { Empty = 1, MeleeWeapon = 2, Thrown = 4, Knife = 8 };
LAMPLIT_ENUM(WeaponType, Empty, MeleeWeapon, Thrown, Knife)

// One of the things that the player's hands can hold: an object below the player's own with an animator, and
// a point where the eyes are while it is held. One is active at a time.
class Weapon : public Component {
    LAMPLIT_OBJECT(Weapon, (Component), weaponID, weaponType, animator, cameraPoint)

public:
    int weaponID = 23001;
    WeaponType weaponType = WeaponType::Empty;
    Ref<Animator> animator;
    Ref<Transform> cameraPoint;

    virtual void Init(const Ref<Player>& player, bool readData);
    virtual Method TakeOut();
    virtual void TakeBack();
    virtual void AttackBtnDown() {}
    virtual void AttackBtnUp() {}

    // What the body does moves the hand.
    void Movement(Vector2 direction);
    void Rotate(Vector2 direction);
    void SetRunStation(bool running);
    virtual void StartDodge(Vector3 direction);
    void EndDodge();

    void Upgrade(int levels);
    void Save();

protected:
    Ref<Player> player;
};
