#pragma once

#include "engine/math/Shapes.h"
#include "framework/core/events/EventReceiver.h"
#include "game/flow/BattleTypes.h"

// What a thing of the world is in. Flags: several may hold at once.
enum class PropsStation {
    Locked = 1,  // On does not open it
    Off = 2,     // closed, switched off, broken
    Hide = 4,
    UnActive = 8,    // nobody can use it
    Destroyed = 16,  // it is gone for good: loading and unloading leave it alone
};
LAMPLIT_FLAGS(PropsStation)
LAMPLIT_ENUM(PropsStation, Locked, Off, Hide, UnActive, Destroyed)

// What the prompt over a thing shows.
LAMPLIT_DEFINE_ENUM(InterActiveStyle, Handle, HideDoor, Lockdead, Watch, HideToDesk, WatchTV, ConnotWatchTV,
                    noPickUp, Shop, None)

// Whether a thing is there; saved as a number.
enum class SaveStation {
    None,
    Unload,  // gone since a node that is done without it
    Load,
    Init,      // shown
    UnActive,  // waits for its Active
};
LAMPLIT_ENUM(SaveStation, None, Unload, Load, Init, UnActive)

enum class MapType { Main = 1, Door, Prop, Trigger };
LAMPLIT_ENUM(MapType, Main, Door, Prop, Trigger)

// The action by which a thing begins: {"runLogical": "Lock"}.
struct PropsInitLogical {
    LAMPLIT_DESCRIBE(PropsInitLogical, (), runLogical, station, args)
    RunLogicalName runLogical = RunLogicalName::None;
    PropsStation station{};
    std::vector<std::string> args;
};
