#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/animation/StateBehaviour.h"

namespace Engine {

// The states an animator can be in and how it goes from one to another (.animator):
//   {"parameters": {"Move": false, "MoveSpeed": 1.0, "Attack": "trigger"},
//    "layers": [{"name": "Body", "default": "Normal", "states": {
//        "Normal": "Clips/Villager/Idle.clip",
//        "Walk": {"blend": "MoveSpeed", "clips": [[0, "Clips/Villager/Walk.clip"], [2,
//        "Clips/Villager/Run.clip"]]}, "Look": {"blend": ["LeftRight", "UpDown"], "clips": [[[-1, 0], "…"],
//        [[0, 1], "…"]]}, "Swing": {"clip": "…", "speed": 1.5, "speedBy": "AttSpeed", "tag": "Attack",
//                  "behaviours": [{"class": "WeaponAnimStateEvent", "stateName": "Swing", "exitEvent":
//                  true}], "next": [{"to": "Normal", "at": 0.9, "fade": 0.2}]}},
//      "any": [{"to": "Swing", "when": ["Attack", "!Move", "MoveSpeed > 0.5"], "fade": 0.1}]},
//     {"name": "Arms", "weight": 0, "additive": true, "mask": ["Body/ArmLeft"], "states": {…}}]}
// "at" waits for that part of the state's length; "fade" is in seconds. A state's speed is also multiplied by
// the float parameter "speedBy", or else by the one that has the state's own name, if there is one. A mask
// names what a layer moves, with all below. The default state is the first, unless the layer names another.
class AnimatorController : public Asset {
    LAMPLIT_OBJECT(AnimatorController, (Asset))

public:
    struct Parameter {
        enum class Kind { Float, Bool, Trigger };
        std::string name;
        Kind kind = Kind::Float;
        float value = 0;
    };
    struct Condition {
        enum class Test { Above, Below };
        int parameter = 0;
        Test test = Test::Above;  // a bool or trigger is 1 when set
        float value = 0.5f;
    };
    struct Transition {
        int to = 0;
        std::vector<Condition> when;
        float at = -1;  // none: at any time
        float fade = 0;
    };
    struct Motion {
        Pin<AnimationClip> clip;
        Vector2 at;  // its place in the blend
    };
    struct State {
        std::string name, tag;
        int nameHash = 0, tagHash = 0;
        std::vector<Motion> motions;
        int blendX = -1, blendY = -1, speedBy = -1;  // parameters
        float speed = 1;
        std::vector<Transition> next;
        std::vector<Pin<StateBehaviour>> behaviours;  // each animator makes its own after these
    };
    struct Layer {
        std::string name;
        float weight = 1;
        bool additive = false;
        std::vector<std::string> mask;
        std::vector<State> states;
        std::vector<Transition> any;
        int defaultState = 0;
    };
    // A clip as the game asks for it: under the name of its state, in a blend under its own.
    struct ClipInfo {
        std::string name;
        float length = 0;
        bool loop = false;
    };

    std::vector<Parameter> parameters;
    std::vector<Layer> layers;
    std::vector<ClipInfo> clips;  // in the order of the file, each name once

    int FindParameter(const std::string& name) const;  // -1 when there is none

    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);
};

}  // namespace Engine
