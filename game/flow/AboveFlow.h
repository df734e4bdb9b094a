#pragma once

#include "engine/render/Camera.h"
#include "framework/core/events/EventReceiver.h"
#include "framework/core/objects/IRewardObject.h"
#include "framework/core/run/Hook.h"
#include "game/flow/BattleTypes.h"
#include "game/flow/TeachingName.h"

// What flow asks of rooms that stand on it (docs/architecture.md has their order).
struct AboveFlow {
    // The player
    static inline Hook<void(const LevelAction&)> runPlayerLogical{"runPlayerLogical"};
    static inline Hook<Ref<Camera>()> playerCamera{"playerCamera"};  // absent without a player
    static inline Hook<void(const std::string& key)> playStory{"playStory"};
    static inline Hook<bool()> isInScene{"isInScene"};  // or dying

    // Lessons: whether the player knows it already, or is at least being taught; and that a scene has taught
    // it. Without lessons everything is known.
    static inline Hook<bool(TeachingName)> completeTeaching{"completeTeaching", [](auto) { return true; }};
    static inline Hook<bool(TeachingName)> teachingIsStart{"teachingIsStart", [](auto) { return true; }};
    static inline Hook<void(TeachingName)> endTeaching{"endTeaching"};
    static inline Hook<bool()> isTeaching{"isTeaching"};  // something, at present

    // Monsters: the debug log of the one that this object belongs to, if any
    static inline Hook<bool(SceneObject& part)> switchMonsterLog{"switchMonsterLog"};

    // Bag and store
    static inline Hook<void()> initBagMatch{"initBagMatch"}, saveBag{"saveBag"};
    static inline Hook<Pin<IRewardObject>(int id)> getRewardBag{"getRewardBag"};
};
