#pragma once

#include "engine/input/Input.h"
#include "framework/core/loading/ObjectPool.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/core/run/MonoSingleton.h"
#include "framework/core/settings/Config.h"
#include "framework/core/waits/AsyncLoadProcess.h"

namespace Module {

// The one object on which every frame hangs: class GamePlay : public GameEntry<GamePlay>. It steps before all
// others. The game's own entry runs SystemUpdate::Update after this step.
template <class T>
class GameEntry : public MonoSingleton<T>, public IConfig {
    LAMPLIT_OBJECT(GameEntry, (MonoSingleton<T>), dontDestroy, _config)

public:
    static constexpr int stepOrder = -1000;

    std::vector<Ref<SceneObject>> dontDestroy;  // survive all scene loads
    Pin<Config> _config;
    const Pin<Config>& config() const override { return _config; }

    Pin<AsyncLoadProcess> process;
    Event<> OnGameUpdate;     // each frame, after the back key
    Event<> OnGameFixUpdate;  // each physics step
    Event<> OnBack;           // raised by the game's entry once a screen has stepped back

    virtual void Back() = 0;
    virtual void OnPause() = 0;
    virtual void OnContinue() = 0;

    void OnCreated() override {
        for (auto& object : dontDestroy)
            if (object) World::Keep(*object);
        process = New<AsyncLoadProcess>();
    }
    void OnFrame() override {
        if (Input::backPressed()) Guarded("Back", [this] { Back(); });
        OnGameUpdate();
    }
    void OnPhysicsStep() override { OnGameFixUpdate(); }
    void OnApplicationPause(bool paused) override { paused ? OnPause() : OnContinue(); }
    void OnApplicationFocus(bool focused) override { focused ? OnContinue() : OnPause(); }
    void OnApplicationQuit() override {
        MonoSingleton<T>::OnApplicationQuit();
        ObjectPool::IsQuit = true;
    }
    void OnDestroyed() override { EndOfRun::Run(); }
};

}  // namespace Module
