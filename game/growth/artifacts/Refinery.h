#pragma once

#include "game/player/artifacts/FaqiItem.h"

// Refining draws an artifact's entries anew, and the player keeps the new ones or the old. What was drawn is
// kept with its payment until then, so that it is still there when the game ends meanwhile.
struct Refinery {
    static constexpr int offer = 30201;  // the advertisement that pays, too

    static int Price(const FaqiItem& item);  // souls; more for more entries
    static void Draw(const FaqiItem& item);  // for nothing
    static bool PayWithSouls(const FaqiItem& item);
    static void Watch(const Ref<FaqiItem>& item, std::function<void()> done);

    static Pin<FaqiItem> Drawn();  // that waits for the choice; mostly none, and outside levels never
    static void Keep(const FaqiItem& drawn);
    static void KeepOld();
};
