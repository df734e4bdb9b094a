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
// regions that it sees, each with as many triangles as its distance needs.
class Merged {
public:
    static void Open();
    static void Close();

    explicit Merged(uint32_t visibility);
    ~Merged();
    // What each of them needs from afar, worked out on all cores at once. Comes before they are added.
    void Know(const std::vector<const Mesh*>& meshes);
    // A material for each section.
    void Add(const Transform& at, const Mesh& mesh, const std::vector<Ogre::MaterialPtr>& materials);
    void Show();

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
    void Build(Batch& batch);
    void Send(Portion& portion, Batch& batch);
    void Attach();

    Walls::Triangles hiding;
    std::vector<std::unique_ptr<Region>> regions;  // by their number; some have gone
    std::map<std::pair<int, int>, Region*> squares;
    std::map<Ogre::Material*, std::unique_ptr<Batch>> batches;
    std::unique_ptr<Whole> whole;
    std::unordered_map<const Mesh*, std::vector<FarDetail::Levels>> known;  // until all are shown
};

}  // namespace Engine
