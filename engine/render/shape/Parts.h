#pragma once

#include "engine/object/Reader.h"
#include "engine/render/shape/MeshBuilder.h"

namespace Engine {

// A colour as on screen, as light that surfaces throw back.
inline Color Paint(const Color& c, float strength, float sway = 0) {
    return {c.r * c.r * strength, c.g * c.g * strength, c.b * c.b * strength, sway};
}
inline Color Paint(unsigned hex, float strength, float sway = 0) {
    return Paint(Color::Hex(hex), strength, sway);
}

// One part of a shape as content gives it. Derived parts add their measures and build themselves; `Wrong`
// says what is impossible about them, and a plain box stands in.
struct Part {
    LAMPLIT_DESCRIBE(Part, (), at, turn, scale, material, tint, strength, sway, repeat, step, stepTurn,
                     mirror)
    virtual ~Part() = default;

    Vector3 at, turn, scale{1, 1, 1};
    static constexpr const char* plain = "Wood";
    std::string material = plain;
    std::optional<Color> tint;  // absent: the material as it is
    float strength = 0.6f;      // how light the tint is; pale surfaces under the moon 0.6
    float sway = 0;             // how freely it hangs, for materials that sway
    int repeat = 1;             // laid so many times, each moved and turned on by
    Vector3 step, stepTurn;
    bool mirror = false;  // and once more on the other side (-x)

    Color color() const { return tint ? Paint(*tint, strength, sway) : Color{1, 1, 1, sway}; }
    virtual const char* Wrong() const { return nullptr; }
    virtual void Build(MeshBuilder& builder) const = 0;
};

// A list of parts as content gives it. An impossible one is named in the log, and a plain box stands in.
struct Parts {
    Parts() = default;
    Parts(Parts&&) = default;
    std::vector<std::unique_ptr<Part>> list;
    void Lay(MeshBuilder& builder) const;
    // All of them as one mesh.
    Pin<Mesh> Build(Reader& reader);
};
void ReadValue(Reader& reader, const Json& json, Parts& parts);

// Parts that are placed, repeated and mirrored together.
struct GroupPart : Part {
    LAMPLIT_DESCRIBE(GroupPart, (Part), parts)
    Parts parts;
    const char* Wrong() const override {
        return parts.list.empty() ? "a group needs a list \"parts\"" : nullptr;
    }
    void Build(MeshBuilder& builder) const override { parts.Lay(builder); }
};

// The kinds of parts by name: "Box", "Roof", "Pine".
std::vector<std::string> PartKinds();

}  // namespace Engine
