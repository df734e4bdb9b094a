#pragma once

#include "Recipe.h"

namespace Engine {

// One note of a layer, chance and tune already worked out.
struct Note {
    float start = 0, seconds = 1;
    float level = 1;  // a factor
    float pan = 0;
    float factor = 1;           // on the layer's pitch
    float from = 0, hertz = 0;  // of a tune; 0: the layer's own pitch

    float Pitch(const Layer& layer, float time) const;
};

using Samples = std::vector<float>;
using Body = std::vector<Vector3>;

// The bare sound of a note; its swell, filters and place come after.
Samples Make(const Layer& layer, const Note& note, const Body& body);

}  // namespace Engine
