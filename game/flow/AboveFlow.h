#pragma once

#include "engine/render/Camera.h"
#include "framework/core/EventReceiver.h"
#include "game/flow/IRewardObject.h"

// How the rooms of the game stand to each other: game/data < game/flow < all others (player, screens,
// monsters, …). They include flow and call BattleController; flow never names them. It reaches them in three
// ways:
//   - battle systems, by name                     BattleSystems::Add<PlayerCtrl>();
//   - steps of the game's start, by name          GamePlay::AddStep("InputSystem", InputSystem::Init);
//   - what else it needs, here                    AboveFlow::saveBag = BagManager::Save;
// Each room hands its own in once, in its Add…Classes(), which app/main.cpp calls. Until then nothing
// happens.
struct AboveFlow {
    // The player
    static inline std::function<void(RunLogicalName logical, const Ref<IEventCallback>& sender,
                                     RunLogicalFlag flag, const std::vector<std::string>& args)>
        runPlayerLogical = [](auto...) {};
    static inline std::function<Ref<Camera>()> playerCamera = [] {
        return Ref<Camera>();
    };  // absent without a player
    static inline std::function<void(const std::string& key)> playStory = [](auto&) {};

    // Monsters: the debug log of the one that this object belongs to, if any
    static inline std::function<bool(SceneObject& part)> switchMonsterLog = [](auto&) { return false; };

    // Bag and store
    static inline std::function<void()> initBagMatch = [] {}, saveBag = [] {};
    static inline std::function<Pin<IRewardObject>(int id)> getRewardBag = [](int) {
        return Pin<IRewardObject>();
    };
};
