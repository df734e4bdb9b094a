#include "game/player/input/InputSystem.h"

#include <algorithm>

#include "engine/input/Input.h"

namespace {

using enum InputKeys;

// Of several, players are told the first.
const std::map<InputKeys, std::vector<std::string>> buttons = {
    {AttackBtn, {"Pad RT", "Pad RB", "Pad A", "Mouse Left"}},
    {CrouchBtn, {"Pad RSD", "C"}},
    {DodgeBtn, {"Pad X", "Space"}},
    {ViewBtn, {"Pad View", "Tab"}},
    {JoystickA, {"Pad A", "Return", "Keypad Enter"}},
    {JoystickB, {"Pad B"}},
    {JoystickX, {"Pad X"}},
    {JoystickY, {"Pad Y", "F"}},
    {MenuBtn, {"Pad Menu", "P"}},
    {JoystickLB, {"Pad LB", "Q"}},
    {JoystickRB, {"Pad RB"}},
    {PillBtn, {"Pad LT", "R"}},
    {RunBtn, {"Left Shift", "Right Shift"}},
    {BagBtn, {"B"}},
    {MapBtn, {"M"}},
    {ArtifactBtn, {"T"}},
    {StoreBtn, {"G"}},
    {TaskBtn, {"J"}},
    {AtlasBtn, {"L"}},
};

struct ButtonInput : InputBase {
    explicit ButtonInput(const std::vector<std::string>& sources) : sources(sources) {}
    void OnUpdate() override {
        for (auto& source : sources) {
            bool wentUp = Input::wentUp(source), isHeld = Input::isDown(source);
            if (wentUp && isHeld) keyUp();  // let go and pressed again since the last frame
            if (Input::wentDown(source)) keyDown();
            if (wentUp && !isHeld) keyUp();
        }
    }
    const std::vector<std::string>& sources;
};

struct RightAxisInput : InputBase {
    void OnUpdate() override { getInptV2({Input::Axis("RSH"), Input::Axis("RSV")}); }
};

}  // namespace

void LeftAxisInput::OnUpdate() {
    static const char* const sources[][2] = {{"Horizontal", "Vertical"}, {"LSH", "LSV"}, {"DPadH", "DPadV"}};
    if (Input::wentDown("Pad LSD")) keyDown();
    for (auto& source : sources) {
        Vector2 way{Input::Axis(source[0]), Input::Axis(source[1])};
        if ((inputType && inputType != &source) || way.SquaredLength() == 0) continue;
        inputType = &source;
        return getInptV2(way);
    }
    if (std::exchange(inputType, nullptr)) getInptV2({});
}

InputSystem::InputSystem() {
    inputMapper = {{LeftJoyStick, New<LeftAxisInput>()}, {RightJotStick, New<RightAxisInput>()}};
    for (auto& [key, sources] : buttons) inputMapper[key] = New<ButtonInput>(sources);
}

std::string InputSystem::SourceOf(InputKeys key, bool pad) {
    for (auto& source : buttons.at(key))
        if (source.starts_with("Pad") == pad) return source;
    return "";
}

bool InputSystem::isUsed(bool pad) {
    auto isHeld = [pad](auto& source) { return source.starts_with("Pad") == pad && Input::isDown(source); };
    return std::any_of(buttons.begin(), buttons.end(), [&](auto& entry) {
        return std::any_of(entry.second.begin(), entry.second.end(), isHeld);
    });
}

void InputSystem::Init(const Pin<AsyncLoadProcess>& process) {
    process->Reset();
    Input::hands = [] {
        for (auto& [key, input] : Instance().inputMapper) input->OnUpdate();
    };
    process->SetComplete();
}
