#pragma once

#include "engine/asset/Asset.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/kit/SkillAction.h"

namespace Module {

LAMPLIT_DEFINE_ENUM(SkillStation, Ready, OnRelease, CD)

enum class BreakSkillFlag {
    None = 0,
    WithAnimation = 1,
    BreakAction = 2  // the running action is told, too
};
LAMPLIT_FLAGS(BreakSkillFlag)

// A skill as SkillCtrl sees it.
class ISkill : public virtual ILogObject,
               public virtual IconObject,
               public virtual ITextObject,
               public virtual IRandomWeight {
public:
    virtual Pin<ISkillAction> cd() const = 0;
    virtual void cd(Pin<ISkillAction> action) = 0;
    virtual bool isReadyRelease() const = 0;
    virtual SkillStation station() const = 0;
    virtual std::string name() const = 0;
    virtual bool isActive() const = 0;
    virtual void isActive(bool value) = 0;
    virtual void Release(std::function<void(bool)> callback) = 0;
    virtual void Pause() = 0;
    virtual void Continue() = 0;
    virtual bool Break(BreakSkillFlag flag) = 0;
    virtual void OnUnload() = 0;
    virtual bool OnUpdate() = 0;
};

// Released because the agent wants it.
class IActiveSkill : public virtual ISkill {
public:
    virtual bool isWanted() const = 0;
    virtual void UpdateTry() {}  // in frames in which it was wanted and refused
};

// Released because something happened to the agent.
class IPassiveSkill : public virtual ISkill {
public:
    virtual bool Trigger(const Args& args) = 0;  // whether it takes this occasion
};

// Something an agent does as one unit: a list of actions that run one after another, then a cooldown. Skills
// are authored assets; each agent has its own copies. Kinds push their actions in OnInit and do their work in
// the hooks:
//     class Bite : public Skill, public IActiveSkill {
//         LAMPLIT_OBJECT(Bite, (Skill), reach)
//         void OnInit(ISkillObject& owner) override {
//             PushAction(New<SkillAction::AnimationAction>("Bite", 0, owner));
//             cd(New<SkillAction::TimeAction>(3, owner));
//         }
class Skill : public Asset, public virtual ISkill {
    LAMPLIT_OBJECT(Skill, (Asset), skillName, keyId, weight)

public:
    std::string skillName;  // where it isn't that of its class
    int keyId = 0;
    float weight = 0;  // where chance decides between skills

    Ref<ISkillObject> owner;
    Event<bool, SkillStation> onStationChanged;  // isActive, station

    Pin<Skill> Copy() const;  // as it was authored
    void OnLoadToOwner(ISkillObject& owner);
    void PushAction(Pin<ISkillAction> action) { _actions.push_back(std::move(action)); }
    template <class T>
    Pin<T> GetAction(int index) const {
        return _actions.at(size_t(index)).template As<T>();
    }
    const std::vector<Pin<ISkillAction>>& actions() const { return _actions; }
    Pin<ISkillAction> runningAction() const;  // absent unless it is being released
    void EnterReady() { CdEnd(); }            // ends the cooldown

    std::string name() const override { return skillName.empty() ? ClassName() : skillName; }
    std::string ToString() const { return name(); }
    bool isReadyRelease() const override { return isActive() && station() == SkillStation::Ready; }
    virtual float cdTotalTime() const;  // seconds; 0 for a cooldown that is no TimeAction
    virtual float cdTime() const;       // what is left of it
    SkillStation station() const override { return _station; }
    virtual void station(SkillStation value);
    bool isActive() const override { return _isActive; }
    void isActive(bool value) override;
    virtual int KeyId() const { return keyId; }
    float randomWeight() const override { return weight; }
    Pin<ISkillAction> cd() const override { return _cd; }
    void cd(Pin<ISkillAction> action) override { _cd = std::move(action); }

    void Release(std::function<void(bool)> callback) override;  // true when it ran to its end
    bool Break(BreakSkillFlag flag) override;
    void Pause() override;
    void Continue() override;
    bool OnUpdate() override;  // false in the frame in which an action ended
    void OnUnload() override;

    std::string GetText(const std::string& type) override { return {}; }
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override {}
    std::string logName() const override { return owner->logName(); }
    bool isLog() const override { return owner->isLog(); }
    void isLog(bool value) override { owner->isLog(value); }
    void LogFormat(const std::string& format, const Args& args) override { owner->LogFormat(format, args); }

protected:
    virtual void OnInit(ISkillObject& owner) = 0;
    virtual void OnDispose() = 0;
    virtual void OnRelesePrepare() {}                    // before the first action starts
    virtual void OnReleaseStart() {}                     // after it
    virtual void OnActionEnter(ISkillAction& action) {}  // not for the first
    virtual void OnActionEnd(ISkillAction& action) {}    // not for the last
    virtual void OnReleaseEnd(bool complete) {}
    virtual void OnCdStart() {}
    virtual void OnCdEnd() {}
    virtual void OnActionUpdate(ISkillAction& action, float percent) {}
    virtual void OnCdUpdate(float percent) {}
    virtual bool OnBreak(BreakSkillFlag flag) { return true; }  // false: it won't be broken

private:
    friend class SkillCtrl;
    void EndAction(bool complete);
    void EnterCd();
    void CdEnd();

    std::vector<Pin<ISkillAction>> _actions;
    size_t actionIndex = 0;
    Pin<ISkillAction> _cd;
    SkillStation _station = SkillStation::Ready;
    bool _isActive = false, ending = false;
    std::function<void(bool)> onReleaseEnd;
};

}  // namespace Module
