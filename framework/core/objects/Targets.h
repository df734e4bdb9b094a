#pragma once

#include <functional>
#include <string>

#include "engine/object/Transform.h"

namespace Engine {
class Sprite;
}

// Small promises by which the game's objects know each other. An object that makes several of them inherits
// them virtually where one includes another.
namespace Module {
using namespace Engine;

class IVisiableObject {
public:
    virtual ~IVisiableObject() = default;
    virtual bool isVisiable() const = 0;
};

// Anything that can be aimed at.
class ITarget : public virtual IVisiableObject {
public:
    virtual Transform& transform() const = 0;
    virtual Vector3 targetPoint() const = 0;
};

// Has any number of states at once.
template <class T>
class IStationObject {
public:
    virtual ~IStationObject() = default;
    virtual bool ContainStation(T station) const = 0;
    virtual bool AddStation(T station) = 0;
    virtual bool RemoveStation(T station) = 0;
};

// Has one state at a time.
template <class T>
class ISwitchStation {
public:
    virtual ~ISwitchStation() = default;
    virtual bool SwitchStation(T station) = 0;
};

// Shown on screens by pictures of several kinds: "Normal", "High", "MiniIcon". "Normal.lit" is the lit piece
// of "Normal".
class IconObject {
public:
    virtual ~IconObject() = default;
    virtual void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) = 0;

protected:
    // Of the kind, and of the icon's key as well: ".lit" or nothing.
    static std::string LitEnding(const std::string& type) { return type.ends_with(".lit") ? ".lit" : ""; }
};

// And by texts: "Title", "Des".
class ITextObject {
public:
    virtual ~ITextObject() = default;
    virtual std::string GetText(const std::string& type) = 0;
};

}  // namespace Module
