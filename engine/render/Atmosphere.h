#pragma once

#include "engine/object/Component.h"
#include "engine/render/Material.h"

namespace Engine {

// What hangs over everything, and the colour that it gives the light.
struct SkyLook {
    LAMPLIT_DESCRIBE(SkyLook, (), moonRadius, moonColor, moonStrength, haze, hazeStrength, zenith, moonPaper,
                     shadowStrip)
    float moonRadius = 0.12f;  // radians; 0.235 behind a monster
    Color moonColor = Color::Hex(0x9FC0E8);
    float moonStrength = 0.95f;
    Color haze = Color::Hex(0x9DB4C0);
    float hazeStrength = 0.46f;
    Color zenith = Color::Hex(0x0A1226);
    Pin<Texture> moonPaper;
    Pin<Texture> shadowStrip;  // the silhouettes that a great lantern turns
};

// A sky to change to, {"class": "NightSky", "moonColor": "#E05030"}: it can stand wherever a material is
// asked for.
class NightSky : public Material, public SkyLook {
    LAMPLIT_OBJECT(NightSky, (Material, SkyLook))
};

// What lies between the eye and things, and the light that comes from everywhere.
struct Air {
    LAMPLIT_DESCRIBE(Air, (), above, aboveStrength, below, belowStrength, fogEverywhere, fogOnGround,
                     fogFalloff, ground, fogLow, fogHigh, fogStrength)
    Color above = Color::Hex(0x3D5F92), below = Color::Hex(0x1C2438);
    float aboveStrength = 0.62f, belowStrength = 0.9f;
    float fogEverywhere = 0.012f, fogOnGround = 0.05f,
          fogFalloff = 0.55f;  // a village; a graveyard 0.035, 0.16, 1.1
    float ground = 0;
    Color fogLow = Color::Hex(0x274A68), fogHigh = Color::Hex(0x1A2C4A);
    float fogStrength = 0.8f;

    static Air Between(const Air& from, const Air& to, float t);
};

// The night of a scene: moon, fog, sky. Every value may be moved while the game runs. That of the active
// scene counts, where it has none the latest enabled one, and without any there is this one, as it stands
// here. One beside a Camera is the air of its picture alone (previews).
class Atmosphere : public Component, public SkyLook, public Air {
    LAMPLIT_OBJECT(Atmosphere, (Component, SkyLook, Air), moonAngles, moonLift, fogFrom, fogTo)

public:
    Vector2 moonAngles{0, 14};     // heading (0 forward, positive right) and height in degrees
    float moonLift = 10;           // its light comes from this much higher than it hangs
    float fogFrom = 0, fogTo = 0;  // metres in which everything fades away; 0: it never does

    static Atmosphere& current();
    Vector3 towardsMoon(float lift = 0) const;

    void OnEnabled() override;
    void OnDisabled() override;
};

}  // namespace Engine
