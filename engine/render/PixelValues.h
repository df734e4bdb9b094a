#pragma once

#include "engine/render/Lighting.h"

namespace Engine {

// Private to this room: what the programs that colour pixels know of the night, and all its lamps; Air.glsl
// has the same order. They read it from a buffer: from there a processor that draws gets four numbers faster
// than one uniform.
class PixelValues {
public:
    enum Place {
        MoonLight,
        MoonColour,
        AmbientAbove,
        AmbientBelow,
        Fog,
        FogLow,
        FogHigh,
        MoonSeen,
        Zenith,
        TurningFlame,
        Squares,  // lamps there, see Lighting
        Lamps = Squares + Lighting::across * Lighting::across
    };
    static constexpr int unit = 7;  // of textures; passes have fewer

    static void TellOf(Ogre::GpuProgramParameters& program);  // where they are

    static void Open();
    static void Close();
    static void Set(size_t place, const Ogre::Vector3& value, float last = 0);
    static void SetLast(Place place, float last);
    // Lamps have numbers from 1 on, and their places count from the eye.
    static void SetLamp(size_t number, const Ogre::Vector3& at, const Ogre::Vector3& colour, float range,
                        float core, bool turning);
    static void Send();  // for what is drawn from now on
};

}  // namespace Engine
