/*
 * Declares a hiding figure and a villager who is driven from outside through the interfaces he
 * inherits. The villager keeps his controllers in one AgentCtrls and hands it out through
 * agentCtrls(). His overrides supply the values behind walking, looking, animating and burning,
 * such as his pace, his navigation agent and the default clip of a layer. Hearing and sight come
 * in through OnHear and OnSee, while the flames object doubles as the flag that he is on fire. The
 * scene has to fill in eye and flames, because several overrides read straight through them.
 */
#pragma once

#include <optional>

#include "engine/animation/Animator.h"
#include "engine/navigation/NavAgent.h"
#include "engine/object/SceneObject.h"
#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentObject.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/AnimatedAgent.h"
#include "framework/kit/AnimationCallback.h"

// lamplit --scene AgentSample: a villager who hears, sees, walks, scolds and burns, made of the kit's
// controllers alone. "do Knock" gives away who hides there, "do Ignite" sets the villager on fire.
namespace Samples {

using namespace Engine;
using namespace Module;

// Kneels behind a jar, and knocks against it.
class SampleHider : public AgentSensorPoint {
    LAMPLIT_OBJECT(SampleHider, (AgentSensorPoint), jar)

public:
    Ref<Transform> jar;

    bool isSenserable() const override { return true; }
    void OnStart() override;

private:
    void Knock();
};

class SampleVillager : public Component,
                       public IAnimatorObject,
                       public AnimatedAgent,
                       public ISkillObject,
                       public IBuffObject,
                       public ISimpleBehaviorObject,
                       public INavMoveObject,
                       public ISee {
    LAMPLIT_OBJECT(SampleVillager, (Component), eye, ear, flames, round, target)

public:
    Ref<AgentSee> eye;
    Ref<AgentHear> ear;
    Ref<SceneObject> flames;
    std::vector<Ref<Transform>> round;  // where he goes while nothing happens
    Ref<SampleHider> target;

    // Zero until somebody stores a speed. moveSpeed() hands out this field, so a change here
    // alters the speed that is reported from the next call on.
    float pace = 0;                  // metres a second
    std::optional<Vector3> watched;  // else he looks where he goes

    void Walk(const Vector3& to, float metresPerSecond);
    bool isThere() const;
    // Read from the eye's own list on every call, so there is no second flag here that could fall
    // out of step with it.
    bool sees() const { return !eye->onViewTarget.empty(); }
    void Burn();

    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override { ctrls.Clear(); }

    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return eye->transform().position(); }
    bool isVisiable() const override { return true; }
    const AgentCtrls& agentCtrls() const override { return ctrls; }
    std::string logName() const override { return "villager"; }
    // The log switch lives in the eye. Setting it on the villager sets it for the eye too, and the
    // other way round.
    bool isLog() const override { return eye->isLog; }
    void isLog(bool value) override { eye->isLog = value; }
    void LogFormat(const std::string& format, const Args& args) override;

    // Looked up on each call and dereferenced at once, so the villager's scene object must carry
    // an Animator. The same holds for the NavAgent behind navmesh().
    Animator& animator() const override { return *sceneObject().GetComponent<Animator>(); }
    Ref<AnimationCallback> animationCallback() const override {
        return sceneObject().GetComponent<AnimationCallback>();
    }
    bool canReceiveEvent() const override { return true; }
    float GetTranslateTime(const std::string&) const override { return 0.15f; }
    float GetLayerFadeTime(int, const std::string&) const override { return 0.25f; }
    float getBreakTranslation(int, const std::string&) const override { return 0.1f; }
    // Layer 0 falls back to "Stand", and every other layer to "Still".
    std::string GetLayerDefaultAnimation(int layer) const override { return layer ? "Still" : "Stand"; }
    void OnBreakAnamition(int, const std::string&, bool) override {}

    // While the flames object is active he can release no skill. Its active state is the only
    // condition.
    bool canReleaseSkill() const override { return !flames->activeSelf(); }
    Ref<IActiveSkill> RefreshReadySkill() override;
    void OnReleasingSkill(IActiveSkill&) override {}
    void OnAddBuff(Buff&) override { onSwitchStation(); }
    void OnRemoveBuff(Buff&) override;

    float rotateToMove() const override { return 35; }
    float stopMoveDistance() const override { return 0.1f; }
    float rotateSpeed() const override { return 200; }
    float moveSpeed() const override { return pace; }
    NavAgent& navmesh() const override { return *sceneObject().GetComponent<NavAgent>(); }
    Vector3 faceDirection() const override;
    Vector3 terrainNormal() const override { return Vector3::up; }
    bool autoBraking() const override { return true; }

    // Hands out the member itself and no copy, so a change to targets shows at once to whoever
    // holds the reference.
    const std::vector<Ref<ISensorTarget>>& seeTargetList() const override { return targets; }
    bool canSee() const override { return true; }

private:
    void OnHear(const Vector3& from, const Args& args);
    void OnSee(const Ref<ISensorTarget>& who);

    AgentCtrls ctrls;
    std::vector<Ref<ISensorTarget>> targets;
};

void AddAgentSample();

}  // namespace Samples
