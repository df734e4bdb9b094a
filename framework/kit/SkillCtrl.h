#pragma once

#include "engine/time/Method.h"
#include "framework/kit/Skill.h"

namespace Module {

// The skills of an agent. Of the active ones it releases one at a time; passive ones run beside it.
class SkillCtrl : public AgentCtrl<ISkillObject> {
public:
    using AgentCtrl::AgentCtrl;
    using Released = std::function<void(bool complete)>;

    // The agent's own copies, in place of those it has or beside them.
    template <class T>
    void SetSkill(const std::vector<Pin<T>>& skill) {
        ClearSkill();
        AddSkill(skill);
    }
    template <class T>
    void AddSkill(const std::vector<Pin<T>>& skill) {
        Load(std::vector<Pin<Skill>>(skill.begin(), skill.end()));
    }
    void RemoveSkill(const std::string& name);
    void ClearSkill();

    const std::vector<Pin<Skill>>& allSkill() const { return skills; }
    Ref<IActiveSkill> currActive() const { return current; }
    Ref<IActiveSkill> readyRelease() const { return ready; }  // what the agent wants next
    bool isBusy() const { return bool(current); }

    bool UpdateRelease(Released callback = nullptr);  // tells the wanted skill when it is refused
    bool TryRelease(Released callback = nullptr) { return TryRelease(ready, std::move(callback)); }
    bool TryRelease(const Ref<IActiveSkill>& skill, Released callback = nullptr);
    bool CanReleaseSkill(const Ref<IActiveSkill>& skill) const;
    void UpdateCheck();
    // The first passive skill that is ready, fits and takes the occasion.
    Ref<IPassiveSkill> TriggerPassive(const std::function<bool(IPassiveSkill&)>& predicate,
                                      Released callback = nullptr, const Args& args = {});
    bool BreakSkill(BreakSkillFlag flag);  // false when none runs

    Method ClearCD();  // ends every cooldown, once no skill runs any more
    void ResetSkillCD();

    bool OnUpdate() override;
    void Pause() override;
    void Continue() override;
    void OnDestroy() override { ClearSkill(); }

private:
    void Load(std::vector<Pin<Skill>> skill);
    void Forget(const Pin<Skill>& skill);

    std::vector<Pin<Skill>> skills;
    Ref<IActiveSkill> current, ready;
    bool clearingWaits = false;
};

}  // namespace Module
