#pragma once

#include "engine/object/Callback.h"
#include "engine/object/Describe.h"

namespace Module {
using namespace Engine;

// The game's logical inputs. A pad's buttons have the names that are printed on it.
enum class InputKeys {
    LeftJoyStick,
    AttackBtn,
    RightJotStick,
    CrouchBtn,
    DodgeBtn,
    ViewBtn,
    JoystickA,
    JoystickB,
    JoystickX,
    JoystickY,
    MenuBtn,
    JoystickLB,
    JoystickRB,
    PillBtn,
    RunBtn,
    BagBtn,
    MapBtn,
    ArtifactBtn
};
LAMPLIT_ENUM(InputKeys, LeftJoyStick, AttackBtn, RightJotStick, CrouchBtn, DodgeBtn, ViewBtn, JoystickA,
             JoystickB, JoystickX, JoystickY, MenuBtn, JoystickLB, JoystickRB, PillBtn, RunBtn, BagBtn,
             MapBtn, ArtifactBtn)

// What screens need from rooms and floors above them. The entry object hands it in at start; until then
// nothing happens.
struct AboveUI {
    static inline std::function<void(const std::string& name)> playSound = [](auto&) {};

    // Tells a button when a logical input goes down or up.
    static inline std::function<void(InputKeys key, bool down, const Callback<>& action)> registerKey =
        [](auto...) {};
    static inline std::function<void(InputKeys key, bool down, const Callback<>& action)> unRegisterKey =
        [](auto...) {};
};

}  // namespace Module
