#pragma once

#include "engine/animation/Director.h"
#include "game/flow/NodeParent.h"
#include "game/props/LookPoint.h"

// Something by which the player gets on in a level: a lamp to rest at, a gate to walk through. Conditions of
// the mission's graph name it by its creatorId: {"predicate": "Intaractive", "arg": ["1"]}.
class WayProp : public Component {
    LAMPLIT_OBJECT(WayProp, (Component), creatorId, lookPoint, reach, opening)

public:
    int creatorId = 0;
    Ref<LookPoint> lookPoint;  // where it can be tapped; absent: whoever comes near uses it
    float reach = 3;           // metres from the player's eyes
    Ref<Director> opening;     // plays when it is used

    void Interactive();
    void OnStart() override;
    void OnFrame() override;

private:
    bool isReached() const;
    Ref<NodeParent> node;
};
