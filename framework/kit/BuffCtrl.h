#pragma once

#include "framework/kit/Buff.h"

namespace Module {

// The buffs of an agent:
//     GetAgentCtrl<BuffCtrl>()->AddBuff<FireBuff>(BuffType::Restart, {5});
class BuffCtrl : public AgentCtrl<IBuffObject> {
public:
    using AgentCtrl::AgentCtrl;

    // Absent when it has one already and ignores the second.
    template <class T>
    Ref<T> AddBuff(BuffType buffType, const BuffOption& option, const Args& args = {}) {
        return Add(
                   typeid(T), [] { return Pin<Buff>(New<T>()); }, buffType, option, args)
            .template As<T>();
    }
    template <class T>
    bool ContainBuff() const {  // or one that derives from it
        for (auto& buff : buffs)
            if (dynamic_cast<const T*>(buff.Get())) return true;
        return false;
    }
    void RemoveBuff(const std::string& name);
    void RemoveBuff(Buff& buff);
    void ClearBuff();  // the owner isn't told
    const std::vector<Pin<Buff>>& buffList() const { return buffs; }

    bool OnUpdate() override;
    void Pause() override;
    void Continue() override;
    void OnAgentDead() override;
    void OnDestroy() override { buffs.clear(); }

private:
    Ref<Buff> Add(const std::type_info& kind, Pin<Buff> (*make)(), BuffType type, const BuffOption& option,
                  const Args& args);

    std::vector<Pin<Buff>> buffs;  // in the order in which they came
};

}  // namespace Module
