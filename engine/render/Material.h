#pragma once

#include "engine/render/Texture.h"

namespace Engine {

LAMPLIT_DEFINE_ENUM(Surface, Solid, Cut, Sheet, Glow)

// What things are made of. A .mat file:
//   {"texture": "Paint/Plaster.paint", "gloss": 0.12, "rim": 0.1}
// Solid is lit by moon and lamps; Cut leaves out what is less than half opaque; Glow is lit from within
// (lanterns, windows); Sheet is blended over the picture and lit by nothing (clouds, threads, sparks).
class Material : public Asset {
    LAMPLIT_OBJECT(Material, (Asset), surface, texture, gloss, translucency, rim, glow, twoSided, sway, metal,
                   additive, fogged, repeat, shinesThrough)

public:
    Surface surface = Surface::Solid;
    Pin<Texture> texture;
    float gloss = 0.1f;      // highlights; strong only on paving, lacquer, tiles
    float translucency = 0;  // light that comes through from behind: paper 0.5, cloth 0.35, talisman 0.7
    float rim = 0.1f;        // the pale edge against the moon: paper 0.95, cloth 0.7
    float glow = 1;          // of Glow and Sheet
    bool twoSided = false;
    bool sway = false;                      // moves in the wind where the vertices' opacity lets it
    bool metal = false;                     // mirrors the sky
    bool additive = false, fogged = false;  // of Sheet
    bool repeat = true;                     // the texture goes on at its edge, but for a Sheet's
    // A Sheet that scenery doesn't hide, only who or what moves before it. Against the sky it is not seen.
    bool shinesThrough = false;

    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);
};

}  // namespace Engine
