#pragma once

#include "engine/render/MeshRenderer.h"
#include "game/player/weapons/Weapon.h"

// The sword. A tap of the button swings it, and further taps during a swing go on with the next one; who has
// learned it holds the button for a stronger blow. While the blade cuts, it hits everything on its way once.
class WeaponSword : public Weapon {
    LAMPLIT_OBJECT(WeaponSword, (Weapon), hitPointRoot, hitPiontCount, jianqiEffect, atkAudios, handeRender,
                   MeleeAttackStart, MeleeAttackEnd, AttackAudio)

public:
    struct AtkAudio {
        LAMPLIT_DESCRIBE(AtkAudio, (), key, audioName)
        std::string key, audioName;
    };

    Ref<Transform> hitPointRoot;  // its first children are points of the blade
    int hitPiontCount = 0;
    std::vector<Ref<SceneObject>>
        jianqiEffect;  // what the blade draws through the air, for each swing of a chain
    std::vector<AtkAudio> atkAudios;
    Ref<MeshRenderer> handeRender;  // lights up while it charges

    void Init(const Ref<Player>& player, bool readData) override;
    void AttackBtnDown() override { PressAttack(); }
    void AttackBtnUp() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    void OnAnimStateEnter(const std::string& stateName) override;
    void OnAnimStateExit(const std::string& stateName) override;

    // By the clips: the blade begins to cut, ends it, and sounds.
    void MeleeAttackStart();
    void MeleeAttackEnd();
    void AttackAudio(const std::string& key);

private:
    struct HitTransInfo {
        Ref<Transform> trans;
        Vector3 lastPos;
    };

    void PlayAttackAnim(AttackType type);
    void AttackCheck();
    void Hit(const RaycastHit& hit);
    void ResetState();          // nothing of a chain goes on
    void EndAttack() override;  // nor of the player's attacking
    void Glow(float strength);
    std::string GetAuioName(const std::string& key) const;

    std::vector<HitTransInfo> _hitTransInfos;
    std::vector<Ref<Collider>> hurtObjs;  // by the present swing
    bool needCheckAttack = false;         // the blade cuts
    bool atkAudio = false;                // and has been heard on something
    float damageRatio = 0;                // how full the last charge was, 0 to 1
};
