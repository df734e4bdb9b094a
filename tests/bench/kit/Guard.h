/*
 * Supplies the agents that the benchmarks in this folder put on a stage. Guard is a single
 * component that implements what its controllers ask of their owner and hands itself to them in
 * OnStart. From then on each frame updates the eye, then the controllers, and then tries to
 * release a skill. Strike is the one skill it owns, and PlayerPoint is something for the eye to
 * find.
 */
#pragma once

#include "engine/animation/Animator.h"
#include "engine/object/SceneObject.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/AgentHear.h"
#include "framework/kit/AgentSee.h"
#include "framework/kit/AnimatedAgent.h"
#include "framework/kit/AnimatorCtrl.h"
#include "framework/kit/SkillCtrl.h"

using namespace Module;

// Strikes again and again.
class Strike : public Skill, public IActiveSkill {
    LAMPLIT_OBJECT(Strike, (Skill))

public:
    // A strike does not depend on a target, so the guards keep striking even when they see nobody.
    bool isWanted() const override { return true; }

protected:
    void OnInit(ISkillObject& owner) override {
        Ref<ISkillObject> self(owner);
        PushAction(New<SkillAction::TimeAction>(0.2f, self));
        std::vector<Pin<ISkillAction>> strike{New<SkillAction::AnimationAction>("Walk", 0, self),
                                              New<SkillAction::TimeAction>(0.6f, self)};
        PushAction(New<SkillAction::MutiAction>(SkillAction::MutiType::Or, strike));
        cd(New<SkillAction::TimeAction>(0.5f, self));
    }
    void OnDispose() override {}
};

// A point of the player's body.
class PlayerPoint : public AgentSensorPoint {
    LAMPLIT_OBJECT(PlayerPoint, (AgentSensorPoint))

public:
    bool isSenserable() const override { return true; }
};

// A puppet as a monster is one: it looks for the player, listens, plays its animations and strikes.
class Guard : public Component,
              public IAnimatorObject,
              public AnimatedAgent,
              public ISkillObject,
              public ISee {
    LAMPLIT_OBJECT(Guard, (Component))

public:
    // Filled by the code that creates the guard. The eye's owner interface gets a reference to
    // this very list, so changes show without a further call.
    std::vector<Ref<ISensorTarget>> targets;
    // Empty until OnStart has run, so nobody may look through it before the first frame.
    Ref<AgentSee> eye;
    AgentCtrls ctrls;
    // Counts the calls of TryRelease that succeeded, one at most in a frame.
    int strikes = 0;

    void OnStart() override {
        // An Animator must be on this object or below it by now, because animator() dereferences
        // the result. It is looked up before the controllers are added, as they receive the guard
        // as their animator object.
        puppet = sceneObject().GetComponentInChildren<Engine::Animator>();
        eye = SceneObject::Create("Eye", &sceneObject()).AddComponent<AgentSee>();
        eye->transform().localPosition({0, 1.5f, 0});
        eye->includeSights = {New<DistanceEyeSight>(eye->transform(), 25, 120),
                              New<DistanceEyeSight>(eye->transform(), 6, 220)};
        sceneObject().AddComponent<AgentHear>().hearRange = 12;
        ctrls.Add<AnimatorCtrl>(Ref<IAnimatorObject>(this));
        ctrls.Add<SkillCtrl>(Ref<ISkillObject>(this)).SetSkill<Skill>({New<Strike>()});
    }
    void OnFrame() override {
        // The eye goes first, so that the controllers and the release work with what is seen in
        // this frame.
        eye->OnUpdate();
        ctrls.OnUpdate();
        auto skills = ctrls.Get<SkillCtrl>();
        if (skills->TryRelease()) strikes++;
    }
    // The controllers were given references to this guard, so they are let go together with it.
    void OnDestroyed() override { ctrls.Clear(); }

    // The qualified name matters: a plain transform() would call this override again without end.
    Transform& transform() const override { return Component::transform(); }
    Vector3 targetPoint() const override { return transform().position(); }
    bool isVisiable() const override { return true; }
    const std::vector<Ref<ISensorTarget>>& seeTargetList() const override { return targets; }
    bool canSee() const override { return true; }

    const AgentCtrls& agentCtrls() const override { return ctrls; }
    std::string logName() const override { return "guard"; }
    bool isLog() const override { return false; }
    void isLog(bool) override {}
    void LogFormat(const std::string&, const Args&) override {}

    bool canReleaseSkill() const override { return true; }
    Ref<IActiveSkill> RefreshReadySkill() override {
        // Index 0 exists because OnStart sets exactly one skill, and the cast holds because Strike
        // is an IActiveSkill. An empty skill list would break this line.
        return ctrls.Get<SkillCtrl>()->allSkill()[0].As<IActiveSkill>();
    }
    void OnReleasingSkill(IActiveSkill&) override {}

    Engine::Animator& animator() const override { return *puppet; }
    Ref<AnimationCallback> animationCallback() const override { return {}; }
    bool canReceiveEvent() const override { return true; }
    float GetTranslateTime(const std::string&) const override { return 0.1f; }
    float GetLayerFadeTime(int, const std::string&) const override { return 0.1f; }
    float getBreakTranslation(int, const std::string&) const override { return 0; }
    std::string GetLayerDefaultAnimation(int) const override { return "Stand"; }
    void OnBreakAnamition(int, const std::string&, bool) override {}

private:
    Ref<Engine::Animator> puppet;
};
