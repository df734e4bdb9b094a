#include "framework/kit/IAgentCtrl.h"

namespace Module {

// They may end the agent, and the list with it: each call keeps its controller, and looks at the list anew.
bool AgentCtrls::OnUpdate() {
    for (size_t i = 0; i < list.size(); i++)
        if (!Pin<IAgentCtrl>(list[i])->OnUpdate()) return false;
    return true;
}

void AgentCtrls::OnAgentDead() {
    for (size_t i = 0; i < list.size(); i++) Pin<IAgentCtrl>(list[i])->OnAgentDead();
}

void AgentCtrls::OnDrawGizmos() {
    for (size_t i = 0; i < list.size(); i++) Pin<IAgentCtrl>(list[i])->OnDrawGizmos();
}

void AgentCtrls::Clear() {
    for (auto& ctrl : std::exchange(list, {})) ctrl->OnDestroy();
}

}  // namespace Module
