#pragma once

#include "engine/object/SceneObject.h"
#include "game/props/PropsTypes.h"

// Something in the level that can be used: a prop, a loot bag. A LookPoint on it finds out when the player
// can reach it.
class InteractiveObject {
public:
    virtual ~InteractiveObject() = default;
    virtual bool isActive() const = 0;
    virtual bool canInteractive() const = 0;
    virtual InterActiveStyle interactiveStyle() const = 0;
    virtual bool isButtonActive() const = 0;
    virtual std::string tips() const = 0;  // beside the prompt; empty: none
    virtual std::string deed() const;      // what a press takes or does, for whom the prompt shows only a key
    virtual std::string interactiveTips() const = 0;  // said after a use; empty: nothing
    virtual int interactiveTipsLastTime() const { return 1; }
    virtual SceneObject& gameObject() const = 0;
    virtual std::string question() const { return ""; }  // before what can't be undone; empty: none is asked
    virtual bool Interactive(bool fromMonster) = 0;      // whether it happened
};

// Something of the level that a map could show.
class IMapInfo {
public:
    virtual ~IMapInfo() = default;
    virtual bool isGet() const = 0;
    virtual MapType mapType() const = 0;
    virtual int mapId() const = 0;
};

// Says whether what can be taken glints.
class IBilingObject {
public:
    virtual ~IBilingObject() = default;
    virtual bool showBiling() const = 0;
};
