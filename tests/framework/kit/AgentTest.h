/*
 * Gives the kit's tests an agent on which the controllers can run. One component implements their
 * interfaces with fixed answers, finds its animator, director and nav agent on its own scene
 * object, and notes some of what it is told, for a test to read back with Told(). The fixture
 * builds that object anew for each test but adds no controllers: a test puts those it needs into
 * ctrls and updates them itself.
 */
#pragma once

#include "../core/CoreTest.h"
#include "engine/animation/Director.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavMesh.h"
#include "engine/physics/Collider.h"
#include "framework/kit/AnimatedAgent.h"
#include "framework/kit/AnimationCallback.h"
#include "framework/kit/AnimatorCtrl.h"
#include "framework/kit/BuffCtrl.h"
#include "framework/kit/KitClasses.h"
#include "framework/kit/NavMoveCtrl.h"
#include "framework/kit/SimpleBehavior.h"
#include "framework/kit/SkillCtrl.h"
#include "framework/kit/StateMachineCtrl.h"

// An agent that notes what its controllers tell it.
class TestAgent : public Component,
                  public IAnimatorObject,
                  public AnimatedAgent,
                  public IStateMechineObject,
                  public ITimelineSkillObject,
                  public IBuffObject,
                  public ISimpleBehaviorObject,
                  public INavMoveObject {
    LAMPLIT_OBJECT(TestAgent, (Component))

public:
    AgentCtrls ctrls;
    // Handed out unchanged whenever a ready skill is asked for, so a test sets it to choose the
    // next skill and leaves it empty to offer none.
    Ref<IActiveSkill> wanted;
    bool canRelease = true;
    float pace = 2, farthestTurn = 60;
    std::string normal = "Normal";

    // The controllers work on this agent, so they go as soon as it is destroyed and don't wait for
    // its fields to end.
    void OnDestroyed() override { ctrls.Clear(); }

    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return transform().position(); }
    bool isVisiable() const override { return true; }
    const AgentCtrls& agentCtrls() const override { return ctrls; }
    std::string logName() const override { return "agent"; }
    bool isLog() const override { return false; }
    void isLog(bool) override {}
    void LogFormat(const std::string&, const Args&) override {}

    bool canReleaseSkill() const override { return canRelease; }
    Ref<IActiveSkill> RefreshReadySkill() override { return wanted; }
    void OnReleasingSkill(IActiveSkill& skill) override { Note("releasing"); }
    // Looked up at each call and dereferenced at once: the object must carry the component, as
    // with the animator and the nav agent below.
    Director& timeLinePlayer() const override { return *sceneObject().GetComponent<Director>(); }
    void OnAddBuff(Buff&) override { Note("added"); }
    void OnRemoveBuff(Buff&) override { Note("removed"); }

    Animator& animator() const override { return *sceneObject().GetComponent<Animator>(); }
    // May be empty, unlike the animator: the fixture adds none, and a test that wants the events
    // of clips adds it.
    Ref<AnimationCallback> animationCallback() const override {
        return sceneObject().GetComponent<AnimationCallback>();
    }
    bool canReceiveEvent() const override { return true; }
    float GetTranslateTime(const std::string&) const override { return 0.1f; }
    // Shorter than the Run(0.3f) after which the animator tests read a weight as settled.
    float GetLayerFadeTime(int, const std::string&) const override { return 0.2f; }
    float getBreakTranslation(int, const std::string&) const override { return 0; }
    std::string GetLayerDefaultAnimation(int) const override { return normal; }
    // A break of Bite on layer 2 reads "broken:2Bite!", or "broken:2Bite" when no event is to be
    // sent.
    void OnBreakAnamition(int layer, const std::string& name, bool sendEvent) override {
        Note("broken:" + std::to_string(layer) + name + (sendEvent ? "!" : ""));
    }

    float rotateToMove() const override { return farthestTurn; }
    float stopMoveDistance() const override { return 0.1f; }
    float rotateSpeed() const override { return 180; }
    float moveSpeed() const override { return pace; }
    NavAgent& navmesh() const override { return *sceneObject().GetComponent<NavAgent>(); }
    // Not normalised, and zero when the agent stands on its steering target.
    Vector3 faceDirection() const override { return navmesh().steeringTarget() - transform().position(); }
    Vector3 terrainNormal() const override { return Vector3::up; }
    bool autoBraking() const override { return false; }
};

struct AgentTest : CoreTest {
    TestAgent* agent = nullptr;

    void SetUp() override {
        CoreTest::SetUp();
        AddKitClasses();
        auto& object = SceneObject::Create("agent");
        object.AddComponent<Animator>();
        object.AddComponent<Director>();
        object.AddComponent<NavAgent>();
        // Added last, so that the components it looks up are already on the object.
        agent = &object.AddComponent<TestAgent>();
    }
};
