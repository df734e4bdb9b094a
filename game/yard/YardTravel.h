#pragma once

#include "engine/object/Component.h"
#include "engine/time/Method.h"

namespace Yard {

using namespace Engine;

// Changes between the yard and a lane twenty times, behind a curtain, and counts what that left behind.
class YardTravel : public Component {
    LAMPLIT_OBJECT(YardTravel, (Component))

public:
    static constexpr int journey = 20;
    void Depart();
    void OnStart() override;
    void OnDestroyed() override;

private:
    struct Counts {
        int objects = 0, handles = 0, listeners = 0, waits = 0;
        bool operator==(const Counts&) const = default;
    };
    static Counts Count();
    Method Travel();

    Ref<SceneObject> curtain;
    int changes = 0;
    bool away = false, arrived = false;
    Counts before, after;
};

}  // namespace Yard
