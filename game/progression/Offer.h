#pragma once

#include "game/progression/RewardBag.h"

// What the player can watch or pay for. Rows of AdsData and IapData say on which page of which store they are
// sold. A screen with an offer of its own says when it shows it, and asks when the player wants it:
//     Offer::Show(Forge::resetOffer);
//     Offer::Ask({.id = Forge::resetOffer, .times = refund, .deed = [=] { weapon->ResetLevel(); }},
//     RewardUI::OpenRewardUI);
struct Offer {
    int id = 0;
    float times = 1;  // of what its row gives
    // Done in the same change of the progress: whenever the game ends, there is both or neither.
    std::function<void()> deed = nullptr;
    IapRewardFlag flags = IapRewardFlag::None;

    Pin<RewardBag> Bag() const;  // nobody has asked for it yet

    using Granted = std::function<void(const Ref<RewardBag>&)>;
    // What the game asks for by its number is reported without the level, what a list offers with it.
    static void Show(int id, bool mission = false);
    static void Ask(const Offer& offer, const Granted& granted = nullptr);
    static void Ask(const Pin<RewardBag>& bag, const Granted& granted,
                    IapRewardFlag flags = IapRewardFlag::None);

    // What is sold on this page of "StoreUI" or "StoreUIChinese" and can be had now, advertisements first.
    // Pages count from 1.
    static std::vector<Pin<RewardBag>> At(const std::string& store, int page);
    static int Pages(const std::string& store);
};
