#pragma once

#include <string>

#include "framework/core/events/RedPoint.h"
#include "framework/core/objects/Targets.h"
#include "framework/core/values/Value.h"
#include "framework/kit/IAgentCtrl.h"

namespace Engine {
class Animator;
class CharacterController;
class Director;
class NavAgent;
class Tween;
}  // namespace Engine

// What agents promise to their controllers. An agent inherits what its controllers ask for.
namespace Module {

class AnimationCallback;
class Buff;
class IActiveSkill;

class ILogObject {
public:
    virtual ~ILogObject() = default;
    virtual std::string logName() const = 0;
    virtual bool isLog() const = 0;  // wants to be followed by developers
    virtual void isLog(bool value) = 0;
    virtual void LogFormat(const std::string& format, const Args& args) = 0;  // "{0} …"; it may be dropped
};

// The agent's own time, by which its controllers measure everything. It stands while the game is paused,
// unless that is ignored.
class ITimeCtrl {
public:
    virtual ~ITimeCtrl() = default;
    virtual float timeScale() const = 0;
    virtual float GetUnscaleDelatime(bool ignorePause) const = 0;
    virtual float GetDelatime(bool ignorePause) const = 0;
    virtual void SetTimescale(float timeScale) = 0;
    virtual Tween& SetTimescale(float timeScale, float time) = 0;
};

// onSwitchStation tells controllers that something they depend on has changed.
class IAgentObject : public virtual ILogObject, public virtual ITimeCtrl, public virtual ISwitchEventObject {
public:
    virtual const AgentCtrls& agentCtrls() const = 0;
    template <class T>
    Ref<T> GetAgentCtrl() const {
        return agentCtrls().template Get<T>();
    }
};

class ISkillObject : public virtual IAgentObject {
public:
    virtual bool canReleaseSkill() const = 0;
    virtual Ref<IActiveSkill> RefreshReadySkill() = 0;  // the one that it wants next, or none
    virtual void OnReleasingSkill(IActiveSkill& skill) = 0;
};

class ITimelineSkillObject : public virtual ISkillObject {
public:
    virtual Director& timeLinePlayer() const = 0;
};

class IBuffObject : public virtual IAgentObject, public virtual ITarget {
public:
    virtual void OnAddBuff(Buff& buff) = 0;  // also when one begins anew
    virtual void OnRemoveBuff(Buff& buff) = 0;
};

class IAnimaotr : public virtual IAgentObject, public virtual ITarget {
public:
    virtual Animator& animator() const = 0;
    virtual Ref<AnimationCallback> animationCallback() const = 0;
    virtual bool canReceiveEvent() const = 0;  // of its clips
};

// Fades into a state last a part of that state's length, those of layers seconds.
class IAnimatorObject : public virtual IAnimaotr {
public:
    virtual float GetTranslateTime(const std::string& name) const = 0;
    virtual float GetLayerFadeTime(int type, const std::string& name) const = 0;  // 0 in, 1 out
    virtual float getBreakTranslation(int layer, const std::string& name) const = 0;
    // Where a layer goes when its play is broken; empty: it stays.
    virtual std::string GetLayerDefaultAnimation(int layer) const = 0;
    virtual void OnBreakAnamition(int layer, const std::string& name, bool sendEvent) = 0;
};

class IStateMechineObject : public virtual IAnimaotr {};

class ISimpleBehaviorObject : public virtual IAgentObject {};

class IMoveObject : public virtual IAgentObject, public virtual ITarget {
public:
    virtual float rotateToMove() const = 0;      // degrees; further off it turns before it walks
    virtual float stopMoveDistance() const = 0;  // metres before the goal
    virtual float rotateSpeed() const = 0;       // degrees a second
    virtual float moveSpeed() const = 0;         // metres a second; 0 is standing
};

class INavMoveObject : public virtual IMoveObject {
public:
    virtual NavAgent& navmesh() const = 0;
    virtual Vector3 faceDirection() const = 0;  // where it wants to look
    virtual Vector3 terrainNormal() const = 0;  // what it stands upright on
    virtual bool autoBraking() const = 0;       // slows down before the goal
};

class IPatrolObject : public virtual INavMoveObject {
public:
    virtual Vector3 GetPatrolPoint(int& index) = 0;  // may move the index on
};

class ICharacterObject : public virtual IMoveObject {
public:
    virtual CharacterController& character() const = 0;
};

}  // namespace Module
