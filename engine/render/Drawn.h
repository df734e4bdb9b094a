#pragma once

#include "engine/render/Graphics.h"
#include "engine/render/Materials.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Walls.h"

namespace Engine {

class Company;

struct MeshRenderer::Device {
    Ogre::Entity* entity = nullptr;
    Ogre::SceneNode* node = nullptr;
    unsigned seen = 0;                        // the transform's changes
    Ogre::Vector4 tint{-1, 0, 0, 0}, effect;  // as last sent
    Materials::Needs needs;                   // what its materials have
    int scenery = -1;                         // the merged scenery it is part of
    int unchanged = 0;                        // for so many pictures
    size_t resting = 0;                       // its number among what stands still for now
    std::shared_ptr<Company> company;         // or of a puppet that is drawn as a whole
    Walls::Triangles walls;                   // in its own space
    bool alone = false;                       // it looks otherwise than the rest of its puppet
    Ogre::AxisAlignedBox shading;             // where its shadow was last drawn
};

// Private to this room: all mesh renderers, mirrored in OGRE's scene. Static ones are merged, region by
// region and material by material, when the first picture after their appearance is drawn.
class Drawn {
public:
    static void Add(MeshRenderer& renderer);
    static void Remove(MeshRenderer& renderer);
    static void Sync();
    static void Clear();
    static Ogre::MeshPtr Use(Mesh& mesh);
    // Where what hides other things is now. Others than these layers are not drawn.
    static void TellWalls(uint32_t layers);
    // What everything that is drawn must say of itself, or it would show the colour of the one before.
    static void SetValues(Ogre::Renderable& renderable, const Ogre::Vector4& tint,
                          const Ogre::Vector4& effect);

    static MeshRenderer::Device& DeviceOf(MeshRenderer& renderer) { return *renderer.device; }
    static Ogre::AxisAlignedBox BoxAround(MeshRenderer& renderer);
    // Colour and effects of one, as shaders take them.
    static std::pair<Ogre::Vector4, Ogre::Vector4> ValuesOf(const MeshRenderer& renderer);
    static bool IsTouched(const Ogre::Vector4& tint, const Ogre::Vector4& effect) {
        return tint.w < 0.99f || effect.x > 0 || effect.y > 0 || effect.w > 0;
    }

    struct Scenery;

private:
    static Ogre::Entity* MakeEntity(MeshRenderer& renderer, Mesh& mesh);
    static bool Merges(const MeshRenderer& renderer);
    static void Merge(std::vector<MeshRenderer*> members);
    static void MergeArrived();
    static bool Turns(MeshRenderer& renderer);
    static void Place(MeshRenderer& renderer);
    static bool CanRest(const MeshRenderer& renderer);
    static void Rest(MeshRenderer& renderer);
    static void Wake(MeshRenderer& renderer);
    static void MoveShadow(MeshRenderer& renderer);
};

}  // namespace Engine
