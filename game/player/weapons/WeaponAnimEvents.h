#pragma once

#include "engine/animation/StateBehaviour.h"
#include "game/player/weapons/Weapon.h"

// Beside a weapon's animator: its clips call the weapon through it.
class WeaponAnimEventReceive : public Component {
    LAMPLIT_OBJECT(WeaponAnimEventReceive, (Component), weapon, Attack, StartReload, SkillEvent, PlayAudio,
                   StopAnimAudio)

public:
    Ref<Weapon> weapon;

    void Attack() {
        if (weapon) weapon->Attack();
    }
    void StartReload() {
        if (weapon) weapon->StartReload();
    }
    void SkillEvent(const std::string& key) {
        if (weapon) weapon->SkillEvent(key);
    }
    void PlayAudio(const std::string& audioName) {
        if (weapon) weapon->PlayAudio(audioName);
    }
    void StopAnimAudio() {
        if (weapon) weapon->StopAnimAudio();
    }
};

// On a state of the controller: tells the weapon that the state begins or ends.
class WeaponAnimStateEvent : public StateBehaviour {
    LAMPLIT_OBJECT(WeaponAnimStateEvent, (StateBehaviour), stateName, enterEvent, exitEvent)

public:
    std::string stateName;
    bool enterEvent = false, exitEvent = false;

    void OnStateEnter(Animator& animator, const AnimatorStateInfo&, int) override {
        auto weapon = animator.sceneObject().GetComponent<IWeaponAnimEvent>();
        if (weapon && enterEvent && !stateName.empty()) weapon->OnAnimStateEnter(stateName);
    }
    void OnStateExit(Animator& animator, const AnimatorStateInfo&, int) override {
        auto weapon = animator.sceneObject().GetComponent<IWeaponAnimEvent>();
        if (weapon && exitEvent && !stateName.empty()) weapon->OnAnimStateExit(stateName);
    }
};
