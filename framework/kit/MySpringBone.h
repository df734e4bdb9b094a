#pragma once

#include "engine/object/Transform.h"

namespace Module {
using namespace Engine;

// Lets a sash, a tassel or a braid swing behind whatever carries it: the bones, each with its length along
// its own -x, follow a tip on a spring.
class MySpringBone : public Component {
    LAMPLIT_OBJECT(MySpringBone, (Component), springEnd, bones, angleClamp, stiffness, bounciness, dampness)

public:
    static constexpr int stepOrder = 10;  // after whoever carries it has moved

    Vector3 springEnd{-1, 0, 0};  // where the tip rests, as seen from here
    std::vector<Ref<Transform>> bones;
    Vector3 angleClamp;  // degrees that each bone may turn around each of its axes
    float stiffness = 1, bounciness = 40, dampness = 0.1f;
    Vector3 currentTipPos, velocity;

    float springLength() const { return springEnd.Length(); }

    void OnStart() override;
    void OnAfterFrame() override;

private:
    void TurnBones(const Vector3& rest) const;
};

}  // namespace Module
