#pragma once

#include "engine/render/MeshRenderer.h"

namespace Engine {

// The parts of a shape, already built: equal lists of parts share one mesh.
struct ShapeParts {
    Pin<Mesh> mesh;
};
void ReadValue(Reader& reader, const Json& json, ShapeParts& parts);

// Something made of simple parts, as content says it: a list of {"shape": "Box", "size": [1, 2, 1],
// "material": "Wood", …}. What each kind of part takes stands in docs/content.md.
class Shape : public MeshRenderer {
    LAMPLIT_OBJECT(Shape, (MeshRenderer), parts)

public:
    ShapeParts parts;
    void OnEnabled() override;
};

}  // namespace Engine
