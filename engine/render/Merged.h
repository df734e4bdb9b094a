#pragma once

#include <array>
#include <map>
#include <memory>
#include <unordered_map>

#include "engine/object/Transform.h"
#include "engine/render/FarDetail.h"
#include "engine/render/Walls.h"

namespace Engine {

// Private to this room: shapes that stand still, merged material by material. A picture takes only the
// regions that it sees, each with as many triangles as its distance needs. A region is built when it is first
// seen, or before, when there is time.
class Merged {
public:
    static void Open();
    static void Close();

    explicit Merged(uint32_t visibility);
    ~Merged();
    // A material for each section.
    void Add(const Transform& at, const Pin<Mesh>& mesh, const std::vector<Ogre::MaterialPtr>& materials);
    void Show();
    // Some more of what no picture has seen yet. False once nothing is left.
    bool BuildMore();

    // One thing alone, shown at once, and taken out again: for what may move some day. Its number is never 0.
    size_t Join(const Transform& at, const Mesh& mesh, const std::vector<FarDetail::Levels>& triangles,
                const std::vector<Ogre::MaterialPtr>& materials);
    void Leave(size_t number);
    void Tidy();  // lets go of materials of which nothing is left

    const Walls::Triangles& walls() const { return hiding; }

    const uint32_t visibility;

private:
    struct Region;
    struct Portion;
    struct Layer;
    struct Batch;
    struct Whole;
    Region& NewRegion();
    void Add(Region& region, const Transform& at, const Mesh& mesh,
             const std::vector<FarDetail::Levels>& triangles,
             const std::vector<Ogre::MaterialPtr>& materials);
    void Know(const std::vector<Region*>& regions);
    void Build(const std::vector<Region*>& regions);
    void Send(Portion& portion, Batch& batch);
    void Attach();

    Walls::Triangles hiding;
    std::vector<std::unique_ptr<Region>> regions;  // by their number; some have gone
    std::map<std::pair<int, int>, Region*> squares;
    std::map<Ogre::Material*, std::unique_ptr<Batch>> batches;
    std::unique_ptr<Whole> whole;
    struct Known {
        Pin<Mesh> mesh;
        std::vector<FarDetail::Levels> triangles;  // once a region with it is built
    };
    std::unordered_map<const Mesh*, Known> known;  // until all are built
};

}  // namespace Engine
