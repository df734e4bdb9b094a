#pragma once

#include "engine/object/Component.h"

namespace Engine {

// Draws what moves below it together, one batch for each material: for puppets, whose parts are many and
// small.
class Joined : public Component {
    LAMPLIT_OBJECT(Joined, (Component))
};

}  // namespace Engine
