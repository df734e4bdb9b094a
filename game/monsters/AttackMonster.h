#pragma once

#include "engine/math/Shapes.h"
#include "engine/physics/Ragdoll.h"
#include "engine/render/MeshRenderer.h"
#include "game/monsters/Monster.h"
#include "game/monsters/MonsterPart.h"
#include "game/monsters/status/StateCtrl.h"

class FaceRoomCtrl;
class SenseCtrl;
class TakedownCtrl;
struct PlayerDamage;

// What a blow met. The first two decoys that the player leaves count as missed, those after them are told by
// their number.
namespace Hit {
enum : int { OnPlayer = 0, Nothing = 2, OnWall = 3 };
}

// A monster that fights the player: it hunts him, its blows reach him, and his reach it. Its template names
// its kind, which derives from this.
//   SenseCtrl           how it notices, loses and looks for him
//   AttackMonster       hunting, strikes, hurts
//   status/             what blows build up in it: a broken guard, staggers, fire, frost, thunder
//   TakedownCtrl        silent kills and executions
//   FaceRoomCtrl        how near it comes to the player's eyes
//   AttackMonsterDead   its death
class AttackMonster : public Monster {
    LAMPLIT_OBJECT(AttackMonster, (Monster), countsAs, ragdoll, monsterParts, _assPoint, _excPoint, fire,
                   breakPart, _canAddRip, smoothDampToDir, smoothDampTime, faceRoom)

public:
    MonsterModelName countsAs;  // whose kills its own are, too
    Ref<Ragdoll> ragdoll;
    std::vector<Ref<MonsterPart>> monsterParts;  // one of them a body
    Ref<Transform> _assPoint, _excPoint;
    Ref<SceneObject> fire;  // shown while it burns
    bool breakPart = true;  // a fatal hit may tear off what it hits
    bool _canAddRip = true;
    bool smoothDampToDir = true;  // it strafes softly while it circles
    float smoothDampTime = 0.3f;
    float faceRoom = 0.85f;  // metres from the player's eyes to its face, more for who is wide or tall

    Ref<SenseCtrl> senses;
    Ref<TakedownCtrl> takedowns;
    Ref<FaceRoomCtrl> room;

    void Idle(int type) override;  // 1: asleep, 2: on its knees, where it has such a pose
    bool OnUpdate() override;
    void OnHearTarget(const Vector3& point, const Args& args) override;
    bool SwitchFightState(FightState state, bool fightAlerm) override;
    virtual void Chase(bool fightAlerm, MoveCall success = nullptr);
    virtual void LosePlayer();
    virtual void PlayBornAnimation(CompleteCall callback);
    Method ExitConfrontation();
    void BackToBornState() override;
    void StopAttack() override;
    virtual float seePlayerFightTime() const;  // seconds of seeing him until it hunts him
    void AimMonster() override;

    // Strikes, and tells what it met: OnPlayer also when there is nobody to strike. A miss costs stamina.
    // None gets through walls and closed doors. The first is for what touches him, the last for what was
    // thrown.
    int HurtPlayer(const PlayerDamage& damage, const Vector3& from);
    int HurtPlayer(const PlayerDamage& damage, const Bounds& damageBounds, Transform& damagePoint,
                   bool resetPos, const Ref<IMonsterActiveSkill>& skill);
    int HurtPlayer(const PlayerDamage& damage, float raduis, const Vector3& damagePoint,
                   const Ref<IMonsterActiveSkill>& skill);
    int HurtPlayer(const PlayerDamage& damage, const Bounds& damageBounds, const Transform& thrown);
    bool canStrikePlayer() const;            // both live
    virtual void AwaitStrike(float waited);  // seconds, while it has none
    virtual void ReduceTili(const Ref<IMonsterActiveSkill>& skill);

    // Hurts
    Damage& OnHurt(const Ref<ITarget>& part, Damage& damage) override;
    void OnHurt(Damage damage) override;
    Ref<MonsterPart> FindPart(MonsterPartType type) const;
    Ref<SceneObject> GetPartSkin(MonsterPartType type) const;
    void BendAlong(const Vector3& way);  // when it staggers next
    void ForEachSkinMaterial(const std::function<void(MeshRenderer&)>& callback) const;
    void SetSkin(const std::string& value, float number) const;  // "dissolve", "frost", "flash"

    // States
    virtual bool canAddRip() const;
    virtual bool canAddElect() const;
    virtual bool canAddFire() const;
    virtual bool canAddFreeze() const;
    void ClearBuffState();  // of all gauges
    template <class T>
    bool ContainBuff(Ref<StateCtrl>* gauge = nullptr) const {  // and the gauge that it came from
        if (gauge) *gauge = StateCtrl::Of<T>(*this);
        return buffCtrl() && buffCtrl()->template ContainBuff<T>();
    }

    // Death
    bool OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) override;
    void LieDead();  // its fall is over, and it leaves what it had
    void BreakPart(MonsterPart& part);
    virtual Method RongJie();  // it dissolves
    virtual void BeginRongjie() {}
    static int GetMonsterDeadCount(const MonsterModelName& kind);
    static MonsterModelName ConvertNormal(const MonsterModelName& kind);  // what it is a variant of

    // Silent kills and executions
    bool canAss() const override;
    bool canExc() const override;
    Ref<Transform> assPoint() const override { return _assPoint; }
    Ref<Transform> excPoint() const override { return _excPoint; }
    bool Ass(const Damage& damage) override;
    void AssEnd(const Damage& damage, int type) override;
    bool Exc(const Damage& damage) override;
    void ExcEnd(const Damage& damage) override;
    void WakeUp(int layer, CompleteCall callback = nullptr);  // gets up from its knees

    Vector3 faceDirection() const override;
    float stopMoveDistance() const override;
    float moveSpeed() const override;
    float GetTranslateTime(const std::string& name) const override;
    float GetLayerFadeTime(int type, const std::string& name) const override;

    bool AddStation(MonsterStation flags) override;
    bool isSeePlayer() const override;
    bool canHear() const override;
    bool canReleaseSkill() const override;
    bool isItsTurn() const;  // to strike
    bool isBeforeHisEyes() const;

    void OnCreated() override;
    void OnAfterFrame() override;

protected:
    void AddCtrl() override;
    void OnBuffAdded() override;
    void Wound(const Ref<ITarget>& part, const Damage& damage) override;

private:
    bool canBuildUp(MonsterStation unless) const;
    void Flash();
    void Flinch(const Vector3& way);
    void Strafe();
    void OnChase(const MoveCall& success);
    bool HasWayTo(const Vector3& playerPart) const;
    int Strike(const PlayerDamage& damage, const std::function<bool(const Vector3&)>& reaches,
               const Ref<IMonsterActiveSkill>& skill);
    void PlayDeath(const Ref<MonsterPart>& part, DeadType type);
    void TellDeath(const Ref<MonsterPart>& part, DeadType type, const Damage& damage);
    void CountKill() const;
    void CanBeHit(bool can);
    void Whole();
    Method Fall(Ref<MonsterPart> part, Damage damage);

    std::vector<Ref<SceneObject>> torn;  // limbs that broke off
    Ref<Tween> flinch;
    float moveDirLerp = 0;
    float waitedForStrike = 0;
    // Seconds of the game, when it last began to strike, and when a blow of its last landed.
    double raisedAt = 0, landedAt = -100;
    char deadKey = 0, fallKey = 0;
};
