#pragma once

#include "engine/render/Trail.h"
#include "framework/core/loading/IPoolObject.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/skills/MonsterSkill.h"

namespace MS {
class LSDodge;
}

LAMPLIT_DEFINE_ENUM(FireState, None, Forward, Backward)

// The Black one's hook. It leaves his hand, drags along whom it catches, and is pulled back on its chain.
class BNCWeapon : public Component {
    LAMPLIT_OBJECT(BNCWeapon, (Component), trail)

public:
    Ref<Trail> trail;
    FireState fireState = FireState::None;
    float flyTime = 0;
    int isHurtPlayer = Hit::Nothing;  // what the last strike met

    void TrainOpen(bool active);
    void PreFire(const Ref<MonsterSkill>& skill);
    void Fire();
    // One step of its flight; true when it has met the player or his shadow.
    bool UpdateFire(const Vector3& dir, float speed, const Bounds& bounds, const PlayerDamage& damage);
    void La(float backTime);
    void ResetTo();  // into the hand, and whoever it holds is free

    void OnCreated() override;
    void OnDestroyed() override { LetGo(); }

private:
    void LetGo();

    Ref<AttackMonster> monster;
    Ref<Transform> oriParent;  // the hand
    Vector3 oriPlace;
    Quaternion oriTurn;
    Ref<MonsterSkill> skill;
    Ref<Tween> back;
    bool drags = false;
};

// Only seen: whom the general's shot hits, his skill decides.
class LiuSonBullet : public Component, public IPoolObject {
    LAMPLIT_OBJECT(LiuSonBullet, (Component), speed, exitTime, trail)

public:
    float speed = 40, exitTime = 1, flytTime = 0;
    Ref<Trail> trail;

    void clear();
    void OnFrame() override;
    void OnGetObjectFromPool() override { flytTime = 0; }
};

// Around the general, as long as he is quick enough: what would strike him there meets his lance, and he
// steps aside.
class LiuSonDodgeTrigger : public Component, public IHurtObject, public IMonsterPart {
    LAMPLIT_OBJECT(LiuSonDodgeTrigger, (Component), material, dodgeType)

public:
    Hurtmaterial material = Hurtmaterial::None;
    MonsterDir dodgeType = MonsterDir::Mid;
    Ref<MS::LSDodge> dodge;  // set by himself

    // His for who can be struck only once by a swing: where he steps aside the rest of it misses, too.
    Ref<IMonster> owner() const override;
    void OnFrame() override;
    MonsterPartType partType() const override { return MonsterPartType::Body; }
    bool hurtDestroy() const override { return false; }
    Hurtmaterial hurtMaterial() const override { return material; }
    Transform& transform() const override { return Component::transform(); }
    Damage& OnHurt(const Ref<ITarget>&, Damage& damage) override;
};
