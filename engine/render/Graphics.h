#pragma once

// Private to this room: what its files share of OGRE. Everything above is x right, y up, z forward; OGRE
// looks along -z with the same x and y. ToOgre is the one place where the world is mirrored.

#include <Ogre.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/asset/Mesh.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Shapes.h"
#include "engine/math/Vector.h"
#include "engine/render/RenderTexture.h"

namespace Engine {

inline Ogre::Vector3 ToOgre(const Vector3& v) {
    return {v.x, v.y, -v.z};
}
inline Ogre::Quaternion ToOgre(const Quaternion& q) {
    return {q.w, -q.x, -q.y, q.z};
}
// Light adds up only when it is not gamma-encoded.
inline Ogre::Vector3 Linear(const Color& c, float strength = 1) {
    return Ogre::Vector3(c.r * c.r, c.g * c.g, c.b * c.b) * strength;
}

// As it lies in the mesh: OGRE rounds down. Surface.vert makes light of it again.
inline Ogre::ColourValue Stored(const MeshTint& tint) {
    auto part = [](uint8_t x) { return (float(x) + 0.5f) / 255; };
    return Ogre::ColourValue(part(tint.r), part(tint.g), part(tint.b), part(tint.a));
}

struct Texture::Device {
    explicit Device(Texture& owner) : owner(owner) { all().insert(this); }
    ~Device() { all().erase(this); }
    // They let go of the card when the renderer closes, whoever keeps the pictures, even to the end of the
    // program.
    static std::set<Device*>& all() {
        static auto* devices = new std::set<Device*>;
        return *devices;
    }
    Texture& owner;
    Ogre::TexturePtr texture;
    bool mipmaps = false;
    bool half = false;     // of the size of the pixels
    bool stale = true;     // the pixels changed since they were sent
    bool inParts = false;  // written to again and again: once the card has it, what comes goes there alone
};

struct TextureSize {      // as the card has it
    bool halved = false;  // it takes a quarter of the room
    // Up to powers of two: a processor that draws makes each shader once more for other sizes.
    bool rounded = false;
};

class Graphics {
public:
    static Graphics* now;  // null while the renderer is closed

    Ogre::Root* root = nullptr;
    Ogre::RenderWindow* window = nullptr;
    Ogre::SceneManager* scene = nullptr;
    Ogre::GpuSharedParametersPtr frame;  // what all shaders know
    Ogre::Viewport* screen = nullptr;    // the window, for what lies over the whole picture
    bool hasCard = false;                // false while the processor draws
    bool hasCompiled = false;            // shaders, since the last picture

    // A GLSL program from Shaders/, made once for each set of defines. The names of its samplers in their
    // order.
    static std::string Program(const std::string& file, const std::vector<std::string>& defines);
    // White when absent.
    static Ogre::TexturePtr Use(Texture* texture, TextureSize size = {});
    static Ogre::RenderTarget* Target(RenderTexture& texture);
    // Nobody draws into it any more. It is made anew when somebody does.
    static void LetGo(RenderTexture& texture);
    static Ogre::TexturePtr Plain(const char* name, unsigned rgba);

    template <class T>
    void Set(const char* name, const T& value) {
        frame->setNamedConstant(name, value);
    }
};

enum Visibility : uint32_t {  // beside the bits of the layers
    ShadowCaster = 1u << 28,
    Sky = 1u << 29,
    Halos = 1u << 30,
};
// Layers get their bits as they are first drawn: 28 of the 32 can be told apart.
uint32_t LayerBit(int layer);

constexpr int lampsInFog = 16, shadowSize = 2048;

}  // namespace Engine
