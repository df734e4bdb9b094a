/*
 * Compares two pictures of the front screen, taken by Seen as sets of strings: one before another
 * screen covers it, one after that has gone. IsDone is called until it returns true and goes
 * through two halves, told apart by isBack; in both it waits until the expected screen has stood
 * for a while. Tell then logs the differences in both directions.
 */
#include "game/autoplay/CoverCheck.h"

#include <memory>
#include <set>

#include "engine/loop/State.h"
#include "engine/object/Log.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleTypes.h"

namespace Autoplay {

namespace {

constexpr float settled = 1.2f;  // seconds until a screen stands still

class Covering {
public:
    // Members are made in the order of their declaration, so before is taken ahead of Open. The
    // cover has to differ from the screen, or Front() couldn't tell the two halves apart.
    Covering() : screen(Front()), cover(screen == "StoreUI" ? "AchievementUI" : "StoreUI"), before(Seen()) {
        UIController::Open(cover, UITweenType::None);
    }

    bool IsDone() {
        if (UIController::isBusy() || Front() != (isBack ? screen : cover)) return false;
        if ((stood += Time::unscaledDeltaTime()) < settled) return false;
        stood = 0;
        // The first time, exchange gives false: the cover is sent back and the wait starts again.
        // The second time it gives true and the comparison follows.
        if (!std::exchange(isBack, true)) return UIController::Back(), false;
        auto now = Seen();
        Tell(before, now, " is gone after another screen");
        Tell(now, before, " has come with another screen");
        return true;
    }

private:
    using Things = std::set<std::string>;

    static std::string Front() {
        auto top = UIController::currentUI();
        return top ? top->m_winName : "";
    }
    // By its place, and what it says but for numbers, which may run.
    static Things Seen() {
        Things things;
        auto top = UIController::currentUI();
        std::string whole = top && top->sceneObject() ? top->sceneObject()->Path() : "";
        for (auto& one : Canvases::AllSeen()) {
            if (!one.graphic || one.graphic->additive || one.alpha * one.graphic->shownColor().a < 0.1f)
                continue;
            std::string thing = one.graphic->sceneObject().Path();
            if (!thing.starts_with(whole)) continue;
            if (auto* text = dynamic_cast<const Text*>(one.graphic.Get())) thing += " \"" + text->text + "\"";
            // Digits go from the path as well, so "Item12" and "Item7" count as one thing.
            std::erase_if(thing, [](char letter) { return letter >= '0' && letter <= '9'; });
            things.insert(thing);
        }
        return things;
    }
    static void Tell(const Things& all, const Things& other, const char* what) {
        for (auto& thing : all)
            if (!other.contains(thing)) Log::Error(thing, what);
    }

    const std::string screen, cover;
    const Things before;
    float stood = 0;
    bool isBack = false;
};

}  // namespace

void CoverCheck::AddStep() {
    State::AddStep("covered", [](auto&) {
        return [covering = std::make_shared<Covering>()] { return covering->IsDone(); };
    });
}

}  // namespace Autoplay
