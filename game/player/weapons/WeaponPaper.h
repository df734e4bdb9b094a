#pragma once

#include "game/player/weapons/Weapon.h"

// Talismans: paper charms that are thrown and cost energy. What an attack will cost is set aside from the tap
// until the paper leaves the hand, so that the next tap can't spend it again.
class WeaponPaper : public Weapon {
    LAMPLIT_OBJECT(WeaponPaper, (Weapon), attackEffectPath, AttackAudio)

public:
    std::string attackEffectPath;  // template of what flies

    void Init(const Ref<Player>& player, bool readData) override;
    void AttackBtnDown() override;
    void AttackBtnUp() override;
    void OnFrame() override;
    void Attack() override;  // by the clip: the paper leaves the hand
    void AttackAudio(const std::string& audioName) { PlayAudio(audioName); }
    void OnAnimStateEnter(const std::string& stateName) override;

private:
    void PlayAttackAnim(AttackType type);
    Vector3 TargetPoint() const;
    void EndAttack() override;

    float norAtkExpend = 0, combeAtkExpend = 0;  // energy set aside
    bool waitCombe = false;                      // the next throw is asked for and hasn't begun
};
