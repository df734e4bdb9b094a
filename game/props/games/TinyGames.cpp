/*
 * Registers the classes and windows of the small games, and lets their state be read and a cup be
 * picked by command. Both reports look for the window on top by its name, and are empty if another
 * is there or the game isn't ready.
 */
#include "engine/loop/State.h"
#include "engine/ui/Pointer.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/UIController.h"
#include "game/props/PropsClasses.h"
#include "game/props/games/Cups.h"
#include "game/props/games/Turntable.h"

template <class T>
static Ref<T> Shown(const char* name) {
    auto screen = UIController::currentUI();
    return screen && screen->m_winName == name ? screen->viewBase().As<T>() : Ref<T>();
}

static Json TellCups() {
    auto cups = Shown<CupUI>("CupUI");
    // Before FadeIn no cup has been chosen yet, so bingoCup() could be empty; root turns
    // interactable only after InitCup.
    if (!cups || !cups->root->interactable) return {};
    return {{"place", cups->bingoCup()->transform().siblingIndex()},
            {"pickable", cups->bingoCup()->button->interactable},
            {"locked", cups->needAd}};
}

static Json TellWheel() {
    auto wheel = Shown<TurntableUI>("TurntableUI");
    if (!wheel || !wheel->root->interactable) return {};
    return {{"status", EnumName(wheel->status())},
            {"wins", wheel->IsOverSector(wheel->StopsAt())},  // if it is stopped now
            {"locked", wheel->needAd}};
}

void AddTinyGames() {
    Classes::Add<BeiziProp, ZhuanPanProp, DoorZhuanPanProp, CupSO, TurntableSO>();
    Bindings::Add<CupItem, CupUI, TurntableUI>();

    State::Add("cups", TellCups);
    State::Add("wheel", TellWheel);
    // "do PickCup Right", "do PickCup Wrong": a tap on one that is, or isn't, the right one.
    State::AddAction("PickCup", [](auto& which) {
        // Any word but "Right" counts as wrong, and the first cup in the list that fits is
        // clicked.
        auto cups = Shown<CupUI>("CupUI");
        if (!cups) throw std::runtime_error("there are no cups");
        for (auto& item : cups->cupItemList)
            if ((item == cups->bingoCup()) == (which == "Right"))
                return Pointers::Click(item->button->sceneObject());
    });
}
