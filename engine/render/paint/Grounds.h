#pragma once

#include "engine/object/Reader.h"
#include "engine/render/paint/Painting.h"

namespace Engine {

// What a painting begins with: a whole surface of some stuff, with its bumps and gloss. Chosen by name in
// .paint files:
// {"ground": "Planks", "dark": "#4A3426", "light": "#A58262", "count": 5}
struct Ground {
    LAMPLIT_DESCRIBE(Ground, (), dark, light, seed)
    Color dark = Color::Hex(0xD9D2C2), light = Color::Hex(0xF4EFE3);
    int seed = 3;
    virtual ~Ground() = default;
    virtual const char* Wrong() const { return nullptr; }  // what is impossible about its measures
    virtual void Paint(Painting& painting) const = 0;
};

std::unique_ptr<Ground> ReadGround(Reader& reader, const std::string& kind, const Json& json);

}  // namespace Engine
