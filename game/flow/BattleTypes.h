#pragma once

#include "engine/object/Describe.h"
#include "framework/core/values/Flags.h"

// The game's own code stands in the global namespace and calls framework and stage by their plain names.
namespace Module {}
using namespace Engine;
using namespace Module;

// Which procedure runs a mission.
LAMPLIT_DEFINE_ENUM(GameMode, Main, Black)

// How a level or one of its nodes is entered.
LAMPLIT_DEFINE_ENUM(EnterNodeType, Restart, FromSave, NextNode, SkipNode)

// How a level is left.
LAMPLIT_DEFINE_ENUM(OutGameStation, Win, Fail, Break)

LAMPLIT_DEFINE_ENUM(GameStation, UI, Battle)

// Loading: with the saving screen.
enum class SaveFlag { None = 0, Loading = 1 };
LAMPLIT_FLAGS(SaveFlag)

enum class ServiceType { None = 0, NoAds = 1 };
LAMPLIT_FLAGS(ServiceType)

// What happens in a level and may end or advance its node, with the arguments of the event.
LAMPLIT_DEFINE_ENUM(PredicateType,
                    AlwayTrue,     // satisfies every condition
                    AlwayFalse,    // satisfies none
                    Intaractive,   // the prop's creator
                    KillMonster,   // the monster's creator
                    AddStation,    // the prop's creator, the name of the state
                    RemoveStation  // the same
)

LAMPLIT_DEFINE_ENUM(NodeStation, Locked, Running, Complete)  // saved by name
