#include "game/samples/AgentSample.h"

#include <algorithm>

#include "engine/loop/State.h"
#include "engine/time/Tween.h"
#include "framework/core/run/GameDebug.h"
#include "framework/kit/AnimatorCtrl.h"
#include "framework/kit/BuffCtrl.h"
#include "framework/kit/NavMoveCtrl.h"
#include "framework/kit/SimpleBehavior.h"
#include "framework/kit/SkillCtrl.h"

namespace Samples {

namespace {

constexpr float stroll = 1.1f, hurry = 2.6f, flight = 3.4f;

// What the villager is about.
class Conduct : public SimpleBehavior {
protected:
    SampleVillager& villager() const { return dynamic_cast<SampleVillager&>(*owner); }
    Pin<AnimationPlay> Play(const std::string& name) const {
        return owner->GetAgentCtrl<AnimatorCtrl>()->Play(name);
    }
};

// From one place to the next, with a rest at each.
class GoAbout : public Conduct {
    LAMPLIT_OBJECT(GoAbout, ())

public:
    void OnStart(ISimpleBehaviorObject& agent, const Args& args) override {
        Conduct::OnStart(agent, args);
        rest = 0.5f;
    }
    TaskStatus OnUpdate() override {
        bool stays = !villager().isThere() || villager().round.empty();
        if (stays || (rest -= owner->GetDelatime(false)) > 0) return TaskStatus::Running;
        rest = 2;
        villager().Walk(villager().round[next++ % villager().round.size()]->position(), stroll);
        return TaskStatus::Running;
    }

private:
    size_t next = 0;
    float rest = 0;
};

// Turns to where a noise came from, goes as near as the ground lets him, and peers about from several places.
class LookFor : public Conduct {
    LAMPLIT_OBJECT(LookFor, ())

public:
    void OnStart(ISimpleBehaviorObject& agent, const Args& args) override {
        Conduct::OnStart(agent, args);
        noise = args.at(0).As<Vector3>();
        villager().Walk(noise, 0);  // on the spot he only turns
        villager().watched = noise;
        play = Play("Startle");
    }
    TaskStatus OnUpdate() override {
        if (play && !play->isComplete()) return TaskStatus::Running;
        if (std::exchange(play, nullptr)) {
            if (tried == 4) return villager().watched.reset(), TaskStatus::Success;
            Vector3 near;
            Navigation::IsFree(villager().transform().position(), noise, near);
            const float sideways[] = {0, -1, 0.9f, -1.6f};
            villager().Walk(near + Vector3{sideways[tried++], 0, 0}, stroll);
        } else if (villager().isThere()) {
            play = Play("Seek");
        }
        return TaskStatus::Running;
    }
    void OnEnd() override { villager().watched.reset(); }

private:
    Vector3 noise;
    Pin<AnimationPlay> play;
    int tried = 0;
};

// Tells whoever he sees what he thinks of it.
class Confront : public Conduct {
    LAMPLIT_OBJECT(Confront, ())

public:
    TaskStatus OnUpdate() override {
        auto skills = owner->GetAgentCtrl<SkillCtrl>();
        if (skills->isBusy() || skills->UpdateRelease() || villager().sees()) return TaskStatus::Running;
        return TaskStatus::Success;
    }
};

class Flee : public Conduct {
    LAMPLIT_OBJECT(Flee, ())

public:
    void OnStart(ISimpleBehaviorObject& agent, const Args& args) override {
        Conduct::OnStart(agent, args);
        start = villager().transform().position();
        owner->GetAgentCtrl<AnimatorCtrl>()->Play("Panic", 1);
        villager().watched.reset();
    }
    TaskStatus OnUpdate() override {
        const Vector3 ways[] = {{1.5f, 0, -1.5f}, {-1.8f, 0, -2.2f}, {-2.2f, 0, -0.8f}, {0.8f, 0, -2.6f}};
        if (villager().isThere()) villager().Walk(start + ways[turn++ % 4], flight);
        return TaskStatus::Running;
    }
    void OnEnd() override { owner->GetAgentCtrl<AnimatorCtrl>()->BreakAnimation(1, false); }

private:
    Vector3 start;
    size_t turn = 0;
};

// Runs up to his target, shakes his fist at it and stamps.
class Scolding : public Skill, public IActiveSkill {
    LAMPLIT_OBJECT(Scolding, (Skill))

public:
    bool isWanted() const override { return villager().sees(); }

protected:
    void OnInit(ISkillObject& agent) override {
        auto isNear = [this] {
            Vector3 way = villager().target->targetPoint() - villager().transform().position();
            return Vector2(way.x, way.z).Length() < 1.5f;
        };
        PushAction(New<SkillAction::PredicateAction>(agent, isNear));
        PushAction(New<SkillAction::AnimationAction>("Scold", 0, agent));
        PushAction(New<SkillAction::AnimationAction>("Stamp", 0, agent));
        cd(New<SkillAction::TimeAction>(2.0f, agent));
    }
    void OnDispose() override {}
    void OnReleaseStart() override { villager().Walk(villager().target->targetPoint(), hurry); }
    void OnActionEnter(ISkillAction&) override {
        villager().pace = 0;
        villager().watched = villager().target->targetPoint();
    }
    void OnReleaseEnd(bool) override { villager().watched.reset(); }

private:
    SampleVillager& villager() const { return dynamic_cast<SampleVillager&>(*owner); }
};

class Burning : public Buff {
public:
    std::string name() const override { return "Burning"; }
    void OnAdd() override {
        Buff::OnAdd();
        Show(true);
    }
    void OnRemove() override {
        Buff::OnRemove();
        Show(false);
    }

private:
    void Show(bool burns) { dynamic_cast<SampleVillager&>(*owner).flames->SetActive(burns); }
};

}  // namespace

void SampleHider::OnStart() {
    State::AddAction("Knock", [self = Ref(*this)](const std::string&) { self->Knock(); });
}

void SampleHider::Knock() {
    Tweens::Start(0.7f, [jar = jar](float part, bool) {
        jar->localRotation(Quaternion::Euler(0, 0, 5 * (1 - part) * std::sin(part * 22)));
    }).With(*jar);
    for (auto& near : AgentHear::TrySensor(targetPoint(), 14)) near->Sensor(targetPoint(), {"Check"});
}

void SampleVillager::OnStart() {
    targets = {target};
    eye->includeSights = {New<DistanceEyeSight>(eye->transform(), 12, 110)};
    eye->onFousTarget.Add({this, &SampleVillager::OnSee});
    ear->onHearTarget.Add({this, &SampleVillager::OnHear});
    ctrls.Add<AnimatorCtrl>(*this);
    ctrls.Add<NavMoveCtrl>(*this);
    ctrls.Add<SkillCtrl>(*this).SetSkill<Skill>({New<Scolding>()});
    ctrls.Add<SimpleBehaviorCtrl>(*this).SwitchBehavior(New<GoAbout>());
    ctrls.Add<BuffCtrl>(*this);

    State::AddAction("Ignite", [self = Ref(*this)](const std::string&) { self->Burn(); });
    State::Add("villager", [self = Ref(*this)] {
        if (!self) return Json();
        auto skill = self->ctrls.Get<SkillCtrl>()->allSkill()[0];
        auto conduct = self->ctrls.Get<SimpleBehaviorCtrl>()->currBehavior();
        auto running = skill->runningAction().As<SkillAction::AnimationAction>();
        Vector3 place = self->transform().position();
        return Json{{"conduct", conduct ? conduct->ClassName() : ""},
                    {"skill", running ? running->name : EnumName(skill->station())},
                    {"sees", self->sees()},
                    {"burns", self->flames->activeSelf()},
                    {"speed", self->navmesh().velocity().Length()},
                    {"x", place.x},
                    {"z", place.z}};
    });
}

void SampleVillager::OnFrame() {
    eye->OnUpdate();
    float speed = navmesh().velocity().Length();
    animator().SetBool("Walk", speed > 0.2f);
    animator().SetFloat("Pace", std::max(speed / stroll, 0.5f));
    auto conduct = ctrls.Get<SimpleBehaviorCtrl>();
    if (ctrls.OnUpdate() && !conduct->currBehavior()) conduct->SwitchBehavior(New<GoAbout>());
}

void SampleVillager::Walk(const Vector3& to, float metresPerSecond) {
    pace = metresPerSecond;
    ctrls.Get<NavMoveCtrl>()->MoveTo(to);
}

bool SampleVillager::isThere() const {
    return ctrls.Get<NavMoveCtrl>()->station() == MoveStation::Idle;
}

void SampleVillager::OnHear(const Vector3& from, const Args& args) {
    if (canReleaseSkill() && !sees()) ctrls.Get<SimpleBehaviorCtrl>()->SwitchBehavior(New<LookFor>(), {from});
}

void SampleVillager::OnSee(const Ref<ISensorTarget>&) {
    if (canReleaseSkill()) ctrls.Get<SimpleBehaviorCtrl>()->SwitchBehavior(New<Confront>());
}

void SampleVillager::Burn() {
    ctrls.Get<SkillCtrl>()->BreakSkill(BreakSkillFlag::WithAnimation | BreakSkillFlag::BreakAction);
    ctrls.Get<BuffCtrl>()->AddBuff<Burning>(BuffType::Restart, {5});
    ctrls.Get<SimpleBehaviorCtrl>()->SwitchBehavior(New<Flee>());
}

void SampleVillager::OnRemoveBuff(Buff&) {
    ctrls.Get<SimpleBehaviorCtrl>()->SwitchBehavior(New<GoAbout>());
}

Ref<IActiveSkill> SampleVillager::RefreshReadySkill() {
    auto scolding = ctrls.Get<SkillCtrl>()->allSkill()[0].As<IActiveSkill>();
    return scolding->isWanted() ? Ref<IActiveSkill>(scolding) : nullptr;
}

Vector3 SampleVillager::faceDirection() const {
    return watched.value_or(navmesh().steeringTarget()) - transform().position();
}

void SampleVillager::LogFormat(const std::string& format, const Args& args) {
    if (isLog()) GameDebug::LogFormat(format, args);
}

void AddAgentSample() {
    Classes::Add<SampleHider, SampleVillager>();
}

}  // namespace Samples
