#pragma once

#include "engine/object/Callback.h"
#include "engine/object/SceneObject.h"
#include "game/flow/BattleTypes.h"

// A place in the level where something can be used: while the player can reach it, the battle screen shows a
// prompt there.
class LookPoint : public Component {
    LAMPLIT_OBJECT(LookPoint, (Component), tips)

public:
    std::string tips;       // key of what the prompt says
    Event<> onInteractive;  // the prompt was tapped
    Ref<Component> uiNode;  // the prompt, while there is one
    bool isNear = false;    // the player can reach it

    // Into reach and out of it. Who shows it calls back once its prompt is there.
    using Told = std::function<void()>;
    static inline Event<bool, const Ref<LookPoint>&, const Told&> onLookPoint;
    void Reach(bool near, const Told& callback = nullptr);
    void OnDisabled() override { Reach(false); }
};
