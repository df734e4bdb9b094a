#pragma once

#include "engine/object/Component.h"
#include "engine/physics/CharacterController.h"

namespace Yard {

using namespace Engine;

// Whoever visits the yard: walks with W A S D, looks around by dragging a finger or the mouse over the
// picture.
class YardWalker : public Component {
    LAMPLIT_OBJECT(YardWalker, (Component), speed, eyes, steps)

public:
    float speed = 2.6f;
    Ref<Transform> eyes;
    std::vector<std::string> steps;  // sounds of the feet

    void Look(float right, float down);
    static Ref<YardWalker> visitor();

    void OnStart() override;
    void OnFrame() override;

private:
    Ref<CharacterController> body;
    Vector3 pace;
    float heading = 0, pitch = 0, walked = 0;
};

}  // namespace Yard
