#pragma once

#include "engine/math/Shapes.h"
#include "framework/core/events/EventReceiver.h"
#include "game/flow/BattleTypes.h"

// What a thing of the world is in. Flags: several may hold at once.
LAMPLIT_DEFINE_FLAGS(PropsStation,
                     Locked,  // On does not open it
                     Off,     // closed, switched off, broken
                     Hide,
                     UnActive,  // nobody can use it
                     Destroyed  // it is gone for good: loading and unloading leave it alone
)

// What the prompt over a thing shows.
LAMPLIT_DEFINE_ENUM(InterActiveStyle, Handle, HideDoor, Lockdead, Watch, HideToDesk, WatchTV, ConnotWatchTV,
                    noPickUp, Shop, None)

// Whether a thing is there; saved as a number.
LAMPLIT_DEFINE_ENUM(SaveStation, None,
                    Unload,  // gone since a node that is done without it
                    Load,
                    Init,     // shown
                    UnActive  // waits for its Active
)

LAMPLIT_DEFINE_ENUM_FROM(1, MapType, Main, Door, Prop, Trigger)

// The action by which a thing begins: {"runLogical": "Lock"}.
struct PropsInitLogical {
    LAMPLIT_DESCRIBE(PropsInitLogical, (), runLogical, station, args)
    RunLogicalName runLogical = RunLogicalName::None;
    PropsStation station{};
    std::vector<std::string> args;
};
