#pragma once

#include <map>

#include "engine/render/MeshRenderer.h"
#include "game/flow/IMonster.h"
#include "game/player/weapons/Weapon.h"
#include "game/player/weapons/WeaponModel.h"

namespace Engine {
struct AnimationEvent;
}

// On a sword's model: lights up for a moment.
class WeaponSwordChargeEffect : public Component {
    LAMPLIT_OBJECT(WeaponSwordChargeEffect, (Component), chargeEffect, lifeTime)

public:
    Ref<SceneObject> chargeEffect;
    float lifeTime = 0.3f;

    void Show();
    void OnFrame() override;
    void OnDisabled() override;

private:
    float _time = 0;
    bool isShow = false;
};

// The sword. Each blow costs stamina; who has none left swings slowly, and for nothing. One that is held back
// gets stronger all the time.
//
// A swing strikes what one sees it pass: each monster once, as far as it reaches. Its way is known from its
// clip, so that it is the same at any frame rate.
class WeaponSword : public Weapon {
    LAMPLIT_OBJECT(WeaponSword, (Weapon), hitPointRoot, hitPiontCount, reach, sceneryReach, jianqiEffect,
                   atkAudios, handeRender, fullCharge, rim, MeleeAttackStart, MeleeAttackEnd, AttackOpen,
                   AttackAudio)

public:
    struct AtkAudio {
        LAMPLIT_DESCRIBE(AtkAudio, (), key, audioName)
        std::string key, audioName;
    };

    Ref<Transform> hitPointRoot;  // its first children are points of the blade
    int hitPiontCount = 0;
    float reach = 2.3f;         // metres from the eyes: the arm and the step that one doesn't see count, too
    float sceneryReach = 1.5f;  // to what only gives sparks
    // What the blade draws through the air, for each swing of a chain.
    std::vector<Ref<SceneObject>> jianqiEffect;
    std::vector<AtkAudio> atkAudios;
    Ref<MeshRenderer> handeRender;            // lights up while it charges
    Ref<WeaponSwordChargeEffect> fullCharge;  // when it can't get stronger
    Ref<WeaponModelCtrl> rim;                 // the blade, that shines through such a blow

    void Init(const Ref<Player>& player, bool readData) override;
    void OnFrame() override;
    void OnAfterFrame() override;

    // By the clips: the blade begins to cut, ends it, and sounds.
    void MeleeAttackStart(const AnimationEvent& event);
    void MeleeAttackEnd();
    void AttackAudio(const std::string& key);

private:
    // Where the points of the blade are while it cuts, seen from the eyes, at equal steps of the clip's time.
    struct Swing {
        float begin = 0, length = 0;  // seconds in the clip, and of all of it
        std::vector<std::vector<Vector3>> way;
    };
    void LearnSwings();

    void OnCharge(float seconds) override;
    void OnSwing() override;
    void EndSwing() override;
    void AttackCheck(bool toItsEnd);
    void Cut(const Ray& ray);
    void Hit(const RaycastHit& hit, const Ref<IHurtObject>& target);
    void FeelHit(float strength);
    void Glow(float strength);
    std::string GetAuioName(const std::string& key) const;

    std::map<std::string, Swing> swings;  // by their states
    std::string swing;                    // the present one, while the blade cuts
    size_t swung = 0;                     // steps of its way that are done
    Vector3 lastEyes;                     // where they were then
    Quaternion lastLook;
    std::vector<Ref<Collider>> hurtObjs;  // by the present swing
    std::vector<Ref<IMonster>> hurtMonster;
    bool atkAudio = false;  // it has been heard on something
    bool isFull = false;    // and that it can't get stronger
    float stuck = 0;        // seconds for which the blade is held up by what it met
};
