#pragma once

#include <stdexcept>

#include "framework/kit/AgentObject.h"

namespace Module {

enum class CharacterMoveType { World, Relative };
enum class MoveFlag { RotateToTarget = 1 };

// The place of a controller that would move agents by a character controller instead of the navigation mesh.
// It has not been written: whoever uses it is told so.
class CharacterMoveCtrl : public IAgentCtrl {
public:
    template <class T>
    Ref<T> GetAgentCtrl() const {
        Missing();
    }
    bool isPause() const override { return false; }
    bool OnUpdate() override { Missing(); }
    void Pause() override { Missing(); }
    void Continue() override { Missing(); }
    void OnAgentDead() override { Missing(); }
    void OnDestroy() override { Missing(); }
    void EditorInit() override { Missing(); }

private:
    [[noreturn]] static void Missing() { throw std::logic_error("CharacterMoveCtrl is not implemented"); }
};

}  // namespace Module
