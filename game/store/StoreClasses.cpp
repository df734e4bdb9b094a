/*
 * Makes the store's components and battle systems known to the framework, and adds a reading and
 * an action to State. ShownCards looks into the lottery's view when asked, while SkipHours
 * replaces the wall clock.
 */
#include "game/store/StoreClasses.h"

#include "engine/loop/State.h"
#include "engine/time/Time.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleSystems.h"
#include "game/store/BulletUI.h"
#include "game/store/LimitRewardUI.h"
#include "game/store/LotteryUI.h"
#include "game/store/MeditationNode.h"
#include "game/store/StoreUI.h"

// Counts the cards whose face is active together with its parents, and gives 0 when there is no
// LotteryUI view.
static Json ShownCards() {
    int shown = 0;
    if (auto lottery = UIController::Get("LotteryUI")->viewBase().As<LotteryUI>())
        for (auto& card : lottery->ShowResultContent->ltteryWeaponItem)
            shown += card->face->activeInHierarchy();
    return shown;
}

void AddStoreClasses() {
    Bindings::Add<BulletUI, BulletUIItem, LotteryIntroduceItem, LotteryIntroducePopup,
                  LotteryShowResultContent, LotteryUI, LimitRewardUI, LotteryWeaponItem, MeditationNode,
                  MeditationUI, ShopItem, StoreUI, StoreUIChinese>();
    BattleSystems::Add<LimitRewardCtrl, LotteryCtrl>();

    State::Add("cards", ShownCards);  // of the lottery
    State::AddAction("SkipHours", [](const std::string& hours) {
        // The sum lasts between calls, so 5 and then 3 put the clock 8 hours ahead. The clock gets
        // its own copy of the sum, hence a new one is set after every change. Text that does not
        // begin with a number makes stoi throw.
        static std::chrono::hours skipped{};
        skipped += std::chrono::hours(std::stoi(hours));
        Time::SetWallClock([skipped = skipped] { return Time::WallClock::now() + skipped; });
    });
}
