#pragma once

#include <vector>

#include "engine/asset/Asset.h"
#include "engine/math/Quaternion.h"

namespace Engine {

LAMPLIT_DEFINE_ENUM(KeyWay, Smooth, Linear, Stepped)  // from a key to the next

// One value of one thing over time.
struct ClipChannel {
    enum class Kind { Rotation, Position, Scale, Active, Field };
    using Way = KeyWay;
    struct Key {
        float time = 0;
        Vector4 value, tangent;  // a rotation as a quaternion
        Way way = Way::Smooth;
    };

    std::string path;  // below the animator; empty for itself
    Kind kind = Kind::Rotation;
    bool relative = false;         // to how the thing stands in its template
    std::string component, field;  // of a Field
    std::vector<Key> keys;

    Vector4 At(float time) const;
};

// Calls an operation by name: [2.5, "LoadScene", "Night"].
struct TimedCall {
    float time = 0;
    std::string operation;
    Json arguments;
};
void ReadValue(Reader& reader, const Json& json, TimedCall& call);

// A movement that a person wrote (.clip):
//   {"length": 1.2, "loop": true, "keys": "smooth",
//    "tracks": {"Body/ArmLeft": {"turn": [[0, [0, 0, 0]], [0.6, [30, 0, 0]]]},
//               "Hat": {"active": [[0, true], [0.5, false]]},
//               "Flame:Lamp.intensity": [[0, 1], [0.3, 2, "linear"]]},
//    "events": [[0.3, "PlayAudio", "Step"]]}
// "rotation", "position" and "scale" mean what they mean in a template. "turn", "move" and "grow" come on top
// of how the thing stands in its template, so that puppets of different build share a clip. Keys go on
// "smooth", "linear" or "stepped", said for the clip or for one key. A looping clip runs from its last keys
// back to its first.
class AnimationClip : public Asset {
    LAMPLIT_OBJECT(AnimationClip, (Asset), name, length, loop)

public:
    std::string name;  // that of the file, unless the file says another
    float length = 0;  // seconds; that of its last key, unless the file says another
    bool loop = false;
    std::vector<ClipChannel> channels;
    // By time. They go to the components beside the animator; after the arguments comes the AnimationEvent.
    std::vector<TimedCall> events;

    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);
};

// What a clip's event tells the operation that it calls.
struct AnimationEvent {
    LAMPLIT_DESCRIBE(AnimationEvent, (), clip, time, index, weight)

    std::string clip;  // the state's name, or in a blend the clip's own
    float time = 0;
    int index = -1;    // among the clip's events; of several within 0.01 s, the first
    float weight = 0;  // how much of the pose the clip makes at that moment, 0 to 1
};

}  // namespace Engine
