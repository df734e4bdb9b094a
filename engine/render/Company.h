#pragma once

#include "engine/render/Drawn.h"

namespace Engine {

class Joined;

// Private to this room: the parts below one Joined, drawn as a whole. The triangles stay on the card, each
// corner with the number of its part; where the parts are just now is told with each picture. Twins share the
// triangles.
class Company {
public:
    static constexpr size_t mostParts = 32;  // Surface.vert has room for them

    ~Company();

    // False when this one has to be drawn alone.
    static bool Join(MeshRenderer& renderer, uint32_t flags);
    void Leave(const MeshRenderer& renderer);

    static std::vector<MeshRenderer*> Odd();  // those that look otherwise than the others just now
    static void Place();                      // all, where their parts are
    static void Forget();
    static void Clear();

private:
    struct Batch;
    struct Shape;
    static constexpr unsigned never = ~0u;
    struct Member {
        MeshRenderer* renderer;  // null while it is away; it may come back
        const void* who;
        Pin<Mesh> mesh;
        unsigned seen = never;  // the transform's changes
        Ogre::AxisAlignedBox around;
    };
    void Build();
    void Follow();

    std::vector<Member> members;
    std::vector<Ogre::Matrix4> places;
    std::vector<std::unique_ptr<Batch>> batches;
    std::shared_ptr<Shape> shape;
    Ogre::SceneNode* node = nullptr;
    Ogre::AxisAlignedBox around;
    uint32_t flags = 0;
    bool grown = false;
    Materials::Needs needs{false, false, true};
    Ogre::Vector4 tint{-1, 0, 0, 0}, effect;
};

}  // namespace Engine
