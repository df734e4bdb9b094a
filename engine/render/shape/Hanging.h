#pragma once

#include "engine/object/Component.h"

namespace Engine {

// Keeps its object upright while what it hangs on turns, and lets it swing a little: threads, a lantern on a
// pole.
class Hanging : public Component {
    LAMPLIT_OBJECT(Hanging, (Component), swing, period)

public:
    float swing = 1;   // degrees to each side
    float period = 4;  // seconds for there and back

    void OnAfterFrame() override;
};

}  // namespace Engine
