#pragma once

#include "engine/render/Camera.h"
#include "framework/core/EventReceiver.h"
#include "game/flow/IRewardObject.h"
#include "game/flow/TeachingName.h"

// What flow asks of rooms that stand on it (docs/architecture.md has their order). Each hands its part in
// once, in its Add…Classes(), which app/main.cpp calls. Until then nothing happens.
struct AboveFlow {
    // The player
    static inline std::function<void(RunLogicalName logical, const Ref<IEventCallback>& sender,
                                     RunLogicalFlag flag, const std::vector<std::string>& args)>
        runPlayerLogical = [](auto...) {};
    static inline std::function<Ref<Camera>()> playerCamera = [] {
        return Ref<Camera>();
    };  // absent without a player
    static inline std::function<void(const std::string& key)> playStory = [](auto&) {};

    // Lessons: whether the player knows it already, or is at least being taught; and that a scene has taught
    // it. Without lessons everything is known.
    static inline std::function<bool(TeachingName)> completeTeaching = [](TeachingName) { return true; };
    static inline std::function<bool(TeachingName)> teachingIsStart = completeTeaching;
    static inline std::function<void(TeachingName)> endTeaching = [](TeachingName) {};

    // Monsters: the debug log of the one that this object belongs to, if any
    static inline std::function<bool(SceneObject& part)> switchMonsterLog = [](auto&) { return false; };

    // Bag and store
    static inline std::function<void()> initBagMatch = [] {}, saveBag = [] {};
    static inline std::function<Pin<IRewardObject>(int id)> getRewardBag = [](int) {
        return Pin<IRewardObject>();
    };
};
