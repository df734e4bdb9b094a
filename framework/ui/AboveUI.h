#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Describe.h"
#include "framework/core/run/Hook.h"

namespace Module {
using namespace Engine;

// The game's logical inputs. A pad's buttons have the names that are printed on it.
LAMPLIT_DEFINE_ENUM(InputKeys, LeftJoyStick, AttackBtn, RightJotStick, CrouchBtn, DodgeBtn, ViewBtn,
                    JoystickA, JoystickB, JoystickX, JoystickY, MenuBtn, JoystickLB, JoystickRB, PillBtn,
                    RunBtn, BagBtn, MapBtn, ArtifactBtn, StoreBtn, TaskBtn, AtlasBtn)

// What screens need from rooms and floors above them.
struct AboveUI {
    static inline Hook<void(const std::string& name)> playSound{"playSound"};

    // Tells a button when a logical input goes down or up.
    static inline Hook<void(InputKeys key, bool down, const Callback<>& action)> registerKey{"registerKey"};
    static inline Hook<void(InputKeys key, bool down, const Callback<>& action)> unRegisterKey{
        "unRegisterKey"};
};

}  // namespace Module
