#pragma once

#include "engine/object/SceneObject.h"
#include "game/flow/IHurtObject.h"

// A limb that a blow has struck off. It flies, lies where it falls, and crumbles after a while.
class TornLimb : public Component {
    LAMPLIT_OBJECT(TornLimb, (Component))

public:
    // What is seen of the limb goes to where the blow went; the limb itself stays as it is.
    static void Fly(const SceneObject& limb, const Vector3& way);

    void OnFrame() override;

private:
    float time = 0;
};
