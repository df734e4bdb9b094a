#pragma once

#include <map>

#include "engine/math/Vector.h"
#include "framework/core/run/Singleton.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "framework/ui/AboveUI.h"
#include "game/flow/BattleTypes.h"

// One logical input. It looks at its keys and at its place on a pad in each frame and tells who registered.
class InputBase : public Object {
public:
    Event<> keyDown, keyUp;
    Event<Vector2> getInptV2;  // where a stick points, right and up
    virtual void OnUpdate() = 0;
};

// The way to walk. Of keys, stick and cross the first that moves has it, until it comes to rest.
class LeftAxisInput : public InputBase {
public:
    void OnUpdate() override;

private:
    const char* const (*inputType)[2] = nullptr;  // the axes of the source that has it
};

// What keys and pads mean to the game: InputSystem::RegisterKeyDown(InputKeys::CrouchBtn, …). All is told
// before the frame's touches are known, so that fingers put in for it count in the same frame.
class InputSystem : public Singleton<InputSystem> {
public:
    std::map<InputKeys, Pin<InputBase>> inputMapper;

    InputSystem();
    static void Init(const Pin<AsyncLoadProcess>& process);  // start-up step
    static std::string SourceOf(InputKeys key, bool pad);    // the first one; empty when there is none
    static bool isUsed(bool pad);  // something of it is pressed: of a pad, or of keyboard and mouse

    static void RegisterKeyDown(InputKeys key, const Callback<>& action) { Of(key).keyDown.Add(action); }
    static void UnRegisterKeyDown(InputKeys key, const Callback<>& action) { Of(key).keyDown.Remove(action); }
    static void RegisterKeyUp(InputKeys key, const Callback<>& action) { Of(key).keyUp.Add(action); }
    static void UnRegisterKeyUp(InputKeys key, const Callback<>& action) { Of(key).keyUp.Remove(action); }
    static void RegisterGetInput(InputKeys key, const Callback<Vector2>& action) {
        Of(key).getInptV2.Add(action);
    }
    static void UnRegisterGetInput(InputKeys key, const Callback<Vector2>& action) {
        Of(key).getInptV2.Remove(action);
    }

private:
    static InputBase& Of(InputKeys key) { return *Instance().inputMapper.at(key); }
};
