#pragma once

#include <functional>
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Component.h"

namespace Module {
using namespace Engine;

// Tells when its state has changed.
class ISwitchEventObject {
public:
    virtual ~ISwitchEventObject() = default;
    Event<> onSwitchStation;
};

// Something that may want the player's attention: a reward to take, a new entry.
class IRedPoint : public virtual ISwitchEventObject {
public:
    virtual bool redPointIsOn() const = 0;
};

// The dot on a button. Its object shows while any of its targets wants it; dots can follow dots.
class RedPoint : public Component, public IRedPoint {
    LAMPLIT_OBJECT(RedPoint, (Component))

public:
    bool redPointIsOn() const override;
    void SetTarget(std::vector<Ref<IRedPoint>> targets);  // waits until the dot is first enabled
    void SetPredicate(std::function<bool()> value) { predicate = std::move(value); }  // lights it, too
    void Refresh();
    void OnSwitch() { Refresh(); }

    void OnEnabled() override;

private:
    std::vector<Ref<IRedPoint>> target, waiting;
    std::function<bool()> predicate;
    bool isInit = false, isCache = false;
};

}  // namespace Module
