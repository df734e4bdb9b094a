#pragma once

#include "framework/core/loading/AssetLoad.h"
#include "game/monsters/skills/FlyingObject.h"
#include "game/monsters/skills/MonsterSkill.h"

// Sends something at the player whenever one of its clips says so.
class RemoteAttack : public MonsterSkill, public IRemoteSkill {
    LAMPLIT_OBJECT(RemoteAttack, (MonsterSkill), minDistance, maxDistance, minReleaseDistance, moveSpeed,
                   damageBounds, returnToPoolTime, isAim, paysAtStart, keepsComing, room, _stopMoveDistance)

public:
    float minDistance = 0, maxDistance = 0;  // of the player, between which it is wanted
    float minReleaseDistance = 0;            // and nearer than which it begins
    float moveSpeed = 5;                     // of what it sends
    Bounds damageBounds{{}, Vector3::one};
    float returnToPoolTime = 10;
    bool isAim = false;            // it turns with the player meanwhile
    bool paysAtStart = false;      // its stamina, whether it hits or not
    bool keepsComing = false;      // and doesn't wait where it could begin
    float room = 0;                // that it makes between them until its first blow, so that one sees it
    float _stopMoveDistance = -1;  // from the player; below 0 it is the least of those at which it is wanted

    float flySp() const override { return moveSpeed; }
    const Bounds& damageBound() const override { return damageBounds; }
    float returnTime() const override { return returnToPoolTime; }
    Ref<AttackMonster> monster() const override { return MonsterSkill::monster(); }
    PlayerDamage GetDamage(int index) const override { return MonsterSkill::GetDamage(index); }

    float stopMoveDistance() const override {
        return _stopMoveDistance < 0 ? minDistance : _stopMoveDistance;
    }
    bool isWanted() const override;
    bool isOnAttackRange() const override { return IsWithin(0, minReleaseDistance); }
    void UpdateTry() override;

protected:
    void OnInit(ISkillObject& owner) override;
    void OnReleaseStart() override;
    void OnActionUpdate(ISkillAction& action, float percent) override;
    bool OnBreak(BreakSkillFlag flag) override;
    void OnAnimationCallback(const AnimationEvent& event, int index) override;
    virtual void OnReleaseGo(const AnimationEvent& event, int index) = 0;

    void Stay();
    bool IsHeldOff() const;
    bool isRaised = false;                          // nothing has come yet
    bool CanSend() const;                           // after a wait: both are still there, and alive
    Vector3 OnItsSide(const Vector3& point) const;  // there, or above its own place if a wall lies between
    Vector3 Around(const Vector3& from, const Vector3& to) const;  // somewhere between these, seen from it
    // From its pool, switched off. It may come when this skill is long over; nothing comes for a monster that
    // is gone by then.
    template <class T>
    void Take(const std::string& path, std::function<void(T&)> ready) {
        AssetLoad::LoadSceneObject(
            path, {},
            [self = Pin<RemoteAttack>(this), ready = std::move(ready)](const Ref<SceneObject>& object) {
                auto part = object ? object->GetComponent<T>() : Ref<T>();
                if (part && self->CanSend())
                    ready(*part);
                else if (object)
                    ObjectPool::ReturnToPool(object);
            },
            PoolFlag::NotAutoActive);
    }
};

// Throws one thing for each event, straight at where the player is at that moment.
class ThrowAttack : public RemoteAttack {
    LAMPLIT_OBJECT(ThrowAttack, (RemoteAttack), thrown, throwFrom, onlyBlow, targetOffset)

public:
    std::string thrown;    // its template
    int throwFrom = 0;     // a point of the monster
    int onlyBlow = -1;     // the one event that counts; -1: all
    Vector3 targetOffset;  // from the player's middle to what it aims at

protected:
    void OnReleaseGo(const AnimationEvent& event, int index) override;
    void Throw(const Vector3& way);
    Vector3 Aim() const;  // the way from there to him
};
