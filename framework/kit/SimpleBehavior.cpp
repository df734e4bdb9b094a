/*
 * Ticks a tree of behaviours. The controller holds one node, updates it each frame and ends it
 * once it reports Success or Failure, while composite nodes pass the tick on to their children.
 * OnStart has to come before OnUpdate, since step nodes keep the owner and args from it for the
 * children they start later.
 */
#include "framework/kit/SimpleBehavior.h"

#include <typeinfo>

namespace Module {

SimpleBehavior::SimpleBehavior(std::vector<Pin<ISimpleBehavior>> children) : behaviors(std::move(children)) {
    for (auto& child : behaviors) child->parent(*this);
}

bool SimpleBehavior::Equals(const ISimpleBehavior* other) const {
    return other && typeid(*other) == typeid(*this);
}

void SimpleSteps::OnStart(ISimpleBehaviorObject& owner, const Args& args) {
    SimpleBehavior::OnStart(owner, args);
    this->args = args;
}

// With on = Success and children answering Success, Success, Running, one call ends the first two,
// starts the second and third, and returns Running with position at 2, where the next frame
// resumes.
TaskStatus SimpleSteps::Advance(TaskStatus on) {
    while (position < behaviors.size()) {
        TaskStatus result = behaviors[position]->OnUpdate();
        if (result != on) return result;
        behaviors[position++]->OnEnd();
        if (position < behaviors.size()) behaviors[position]->OnStart(*owner, args);
    }
    return TaskStatus::Success;
}

TaskStatus SimpleParallel::OnUpdate() {
    for (auto& child : behaviors)
        if (child->OnUpdate() == TaskStatus::Failure) return TaskStatus::Failure;
    return TaskStatus::Running;
}

void SimpleBehaviorCtrl::SwitchBehavior(Pin<ISimpleBehavior> behbavior, const Args& args) {
    if (auto before = std::exchange(current, nullptr)) before->OnEnd();
    current = behbavior;
    if (behbavior) behbavior->OnStart(*owner, args);
    owner->LogFormat("切换行为树{0}", {behbavior ? behbavior->ClassName() : ""});
}

bool SimpleBehaviorCtrl::OnUpdate() {
    // Pinned, so that a node which switches the controller away during its own update outlives
    // that call.
    Pin<ISimpleBehavior> node = current;
    if (!node || paused) return true;
    TaskStatus status = node->OnUpdate();
    bool over = status == TaskStatus::Failure || status == TaskStatus::Success;
    if (!over || current != node) return true;  // one that switches by itself has been ended
    // Cleared before OnEnd, so that a behaviour switched to from within OnEnd is not wiped out
    // afterwards.
    current = nullptr;
    node->OnEnd();
    return true;
}

void SimpleBehaviorCtrl::OnDrawGizmos() {
    if (current) current->OnDrawGizmos();
}

}  // namespace Module
