#pragma once

#include "engine/object/Component.h"
#include "engine/object/Transform.h"
#include "game/flow/BattleTypes.h"

// How the player's feet go: steps at intervals, each sounding as the ground does, while the head sways with
// them a little.
class Gait : public Component {
    LAMPLIT_OBJECT(Gait, (Component), head, rise, side, roll, softness)

public:
    Ref<Transform> head;  // moved, around its place
    float rise = 0.014f,
          side = 0.007f;     // metres of a plain walk: up and down in each step, left and right in two
    float roll = 0.2f;       // degrees, towards the foot that stands
    float softness = 0.13f;  // seconds that knees take

    struct Pace {
        float interval;  // seconds from step to step
        const std::vector<std::string>& sounds;
        float volume, sway;
    };
    void Step(const Pace& pace);  // a foot comes down
    void Walk(const Pace& pace, float seconds);
    void Stop() { walked = 0; }
    void Bend(float speed);  // of the knees, in metres a second: after a fall, into a dodge

    void OnAfterFrame() override;

    // "stone", unless the scenery is tagged as Wood, Earth or Water, which one wades through.
    static std::string GroundAt(const Vector3& feet);

private:
    float walked = 0, interval = 1;  // seconds since the last step, and until the next
    bool isLeft = false;
    size_t audioIndex = 0;
    float sway = 0, bent = 0, bending = 0;
    Vector3 offset, offsetChange;
};
