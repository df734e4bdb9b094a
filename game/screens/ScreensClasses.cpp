#include "game/screens/ScreensClasses.h"

#include "framework/ui/Bindings.h"
#include "game/screens/AgeTipPopup.h"
#include "game/screens/MainUI.h"
#include "game/screens/OpenAppUI.h"

template <class... All>
static void Add() { (Bindings::Add<All>(), ...); }

void AddScreenClasses() {
    Add<AgeTipPopup, LevelItem, MainUI, MainUILevel, MenuSlip, OpenAppUI>();
    Classes::Add<FirstGameTimeline>();
}
