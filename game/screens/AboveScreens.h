#pragma once

#include "framework/core/RedPoint.h"
#include "game/flow/Mission.h"
#include "game/screens/IBattlePlayer.h"
#include "game/screens/TeachingName.h"

// What the result screens tell of the player.
struct PlayedRun {
    int pills = 0, shots = 0, deaths = 0;
};

// What menu and battle screen ask of rooms that stand above this one. Each hands its part in at the start of
// the game; until then its buttons are out of use and its lists empty.
struct AboveScreens {
    static inline std::function<Ref<IBattlePlayer>()> player = [] {
        return Ref<IBattlePlayer>();
    };  // absent outside levels

    // The key that stands for a control of the battle screen, by the control's name: "dodgeBtn", "Space".
    // Absent where one plays with thumbs.
    static inline std::function<std::string(const std::string& control)> keyOf;

    static inline std::function<PlayedRun()> run = [] { return PlayedRun(); };
    static inline std::function<int()> deadMonsters = [] { return 0; };

    using Dots = std::function<std::vector<Ref<IRedPoint>>()>;
    static inline Dots achievements = [] { return std::vector<Ref<IRedPoint>>(); };
    static inline Dots dailyTasks = achievements, collections = achievements;

    // Whether the player knows it already. Without lessons everything is known.
    static inline std::function<bool(TeachingName)> completeTeaching = [](TeachingName) { return true; };

    static inline std::function<void()> openStore;               // absent: there is no store
    static inline std::function<void()> queryPurchases = [] {};  // brings back what was paid for
    static inline std::function<void()> newGameBag = [] {};      // only what is permanent stays in it
    // Takes the player through a level's offer. Without a store it is free.
    static inline std::function<void(const Ref<Mission>&, std::function<void(bool got)>)> unlockLevel =
        [](const Ref<Mission>& mission, auto answer) { answer(mission->GetReward(1, RewardFlag::None) > 0); };
};
