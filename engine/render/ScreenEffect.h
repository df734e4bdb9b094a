#pragma once

#include <map>
#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

namespace Engine {

// A shader over the finished picture, as long as it is enabled: Shaders/<shader>.frag. It gets the picture as
// `scene`, the distances as the opacity of `depths`, and the values below, each a vec4. Several follow one
// another.
class ScreenEffect : public Component {
    LAMPLIT_OBJECT(ScreenEffect, (Component), shader, values)

public:
    std::string shader;
    std::map<std::string, Vector4> values;

    static const std::vector<ScreenEffect*>& all();
    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Engine
