#include "engine/render/Merged.h"

#include <deque>

#include "engine/platform/Cores.h"
#include "engine/render/Corner.h"
#include "engine/render/Drawn.h"
#include "engine/render/Groups.h"
#include "engine/render/Lamp.h"
#include "engine/render/Renderer.h"

namespace Engine {

constexpr float regionSize = 8;  // metres

namespace {

// The triangles that the present picture needs of all batches, one after the other.
struct Chosen : Ogre::SceneManager::Listener {
    std::vector<uint32_t> corners;
    Ogre::HardwareIndexBufferSharedPtr buffer;

    void preFindVisibleObjects(Ogre::SceneManager*, Ogre::SceneManager::IlluminationRenderStage,
                               Ogre::Viewport*) override {
        corners.clear();
    }
    void postFindVisibleObjects(Ogre::SceneManager*, Ogre::SceneManager::IlluminationRenderStage,
                                Ogre::Viewport*) override {
        if (corners.empty()) return;
        if (!buffer || buffer->getNumIndexes() < corners.size())
            buffer = Ogre::HardwareBufferManager::getSingleton().createIndexBuffer(
                Ogre::HardwareIndexBuffer::IT_32BIT, corners.size() * 3 / 2,
                Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY);
        buffer->writeData(0, corners.size() * sizeof corners[0], corners.data());
    }
} chosen;

}  // namespace

// What stands in one square of the ground, or a thing alone.
struct Merged::Region {
    size_t number;
    Ogre::AxisAlignedBox around;
    // As the present picture sees it.
    float away = 0;  // m², of its nearest corner
    size_t level = 0;

    bool IsSeen(const Ogre::Camera& camera) {
        if (!camera.isVisible(around)) return false;
        away = around.squaredDistance(camera.getDerivedPosition());
        // All that stands together is equally fine, or the shade of one thing would be cut out of another.
        float middle = around.getCenter().distance(camera.getLodCamera()->getDerivedPosition());
        level = FarDetail::LevelAt(middle - around.getHalfSize().length());
        return true;
    }

    // Whether figures of a lantern turn on it. The last quarter of the way is too dark for that.
    bool Turns() const {
        return Renderer::quality() > 0 &&
               std::any_of(Lamp::all().begin(), Lamp::all().end(), [&](const Lamp* lamp) {
                   float reach = lamp->range * 0.75f;
                   return lamp->turningShadows &&
                          around.squaredDistance(ToOgre(lamp->transform().position())) < reach * reach;
               });
    }
};

// What a region has of one material: corners, and triangles between them for each distance.
struct Merged::Portion {
    struct Part {
        Vector3 position, size;
        Quaternion turn;
        const MeshSection& section;
        const FarDetail::Levels& triangles;
    };
    using Triangles = std::array<std::vector<uint32_t>, FarDetail::levels>;
    Ogre::AxisAlignedBox around;
    uint32_t first = 0, size = 0;  // of its corners
    std::array<std::shared_ptr<const Groups>, FarDetail::levels> groups;
    // Until they are sent.
    std::vector<Part> parts;
    std::vector<Corner> corners;
    Walls::Triangles hiding;

    // On any core.
    void Build(const Material& material, const Material* wall) {
        std::vector<Ogre::Vector3> places;
        Triangles triangles;
        for (auto& part : parts) Lay(part, wall, places, triangles);
        std::vector<Part>().swap(parts);
        for (auto& place : places) around.merge(place);
        for (size_t i = 0; i < groups.size(); i++)
            groups[i] =
                i > 0 && triangles[i] == triangles[i - 1]
                    ? groups[i - 1]
                    : std::make_shared<Groups>(places, triangles[i], material.twoSided || material.sway);
    }

    void Lay(const Part& part, const Material* wall, std::vector<Ogre::Vector3>& places,
             Triangles& triangles) {
        const auto first = uint32_t(places.size());
        const Vector3& size = part.size;
        for (auto& vertex : part.section.vertices) {
            const Vector3 &at = vertex.position, &n = vertex.normal;
            auto& p = places.emplace_back(
                ToOgre(part.position + part.turn * Vector3(at.x * size.x, at.y * size.y, at.z * size.z)));
            corners.emplace_back(
                p, ToOgre(part.turn * Vector3(n.x / size.x, n.y / size.y, n.z / size.z).Normalized()),
                vertex.uv, vertex.tint);
        }
        if (wall)
            Walls::Collect({places.begin() + first, places.end()}, part.section.indices, wall->twoSided,
                           hiding);
        for (size_t level = 0; level < triangles.size(); level++)
            for (size_t i = 0; i + 2 < part.triangles[level]->size(); i += 3)
                for (size_t corner : {i, i + 2, i + 1})  // mirrored, a triangle runs the other way round
                    triangles[level].push_back(first + (*part.triangles[level])[corner]);
    }
};

// What the present picture shows of one material, as far as it lies about equally far away.
struct Merged::Layer : Ogre::Renderable {
    const Batch& batch;
    Ogre::MaterialPtr material;
    float away = 0;
    Ogre::IndexData seen;

    explicit Layer(const Batch& batch) : batch(batch) { Drawn::SetValues(*this, {1, 1, 1, 1}, {0, 0, 1, 0}); }
    const Ogre::MaterialPtr& getMaterial() const override { return material; }
    void getRenderOperation(Ogre::RenderOperation& operation) override;
    void getWorldTransforms(Ogre::Matrix4* at) const override { *at = Ogre::Matrix4::IDENTITY; }
    Ogre::Real getSquaredViewDepth(const Ogre::Camera*) const override { return away; }
    const Ogre::LightList& getLights() const override {
        static const Ogre::LightList none;
        return none;
    }
};

struct Merged::Batch {
    const Ogre::MaterialPtr material, turned;  // the second is ready before a lantern is lit
    Ogre::VertexData vertices;
    std::vector<std::unique_ptr<Portion>> portions;  // by their region's number; some have none
    std::deque<Layer> layers;                        // made as they are needed

    uint32_t used = 0;                        // corners
    std::multimap<uint32_t, uint32_t> holes;  // among them: how many, from where on

    explicit Batch(const Ogre::MaterialPtr& material)
        : material(material), turned(Materials::Turned(*material)) {}

    Portion* Of(const Region& region) const {
        return region.number < portions.size() ? portions[region.number].get() : nullptr;
    }

    uint32_t FindRoom(uint32_t size) {
        if (auto hole = holes.find(size); hole != holes.end()) return holes.extract(hole).mapped();
        if (used + size > vertices.vertexCount)
            Corner::MakeRoom(std::max<size_t>(used + size, vertices.vertexCount * 3 / 2), vertices);
        return std::exchange(used, used + size);
    }

    // Null when nothing of these regions is seen.
    Layer* Choose(const Ogre::Camera& camera, const std::vector<Region*>& regions, size_t number,
                  bool turns) {
        while (layers.size() <= number) layers.emplace_back(*this);
        Layer& layer = layers[number];
        layer.seen.indexStart = chosen.corners.size();
        for (auto* region : regions) {
            auto* portion = Of(*region);
            if (!portion || !camera.isVisible(portion->around)) continue;
            if (chosen.corners.size() == layer.seen.indexStart) layer.away = region->away;
            portion->groups[region->level]->Choose(camera, portion->first, chosen.corners);
        }
        layer.seen.indexCount = chosen.corners.size() - layer.seen.indexStart;
        if (!layer.seen.indexCount) return nullptr;
        layer.material = turns ? turned : material;
        return &layer;
    }
};

void Merged::Layer::getRenderOperation(Ogre::RenderOperation& operation) {
    operation.vertexData = const_cast<Ogre::VertexData*>(&batch.vertices);
    seen.indexBuffer = chosen.buffer;
    operation.indexData = &seen;
    operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
    operation.useIndexes = true;
}

// Hands over what is near before what is far: so little is worked on that something hides in the end.
struct Merged::Whole : Ogre::MovableObject {
    static inline int count = 0;
    Merged& merged;
    const Ogre::Camera* camera = nullptr;
    const Ogre::AxisAlignedBox everywhere = Ogre::AxisAlignedBox::BOX_INFINITE;

    explicit Whole(Merged& merged) : MovableObject("merged" + std::to_string(count++)), merged(merged) {
        setVisibilityFlags(merged.visibility);
    }
    const Ogre::String& getMovableType() const override {
        static const Ogre::String type = "Merged";
        return type;
    }
    const Ogre::AxisAlignedBox& getBoundingBox() const override { return everywhere; }
    Ogre::Real getBoundingRadius() const override { return 0; }
    void visitRenderables(Ogre::Renderable::Visitor*, bool) override {}
    void _notifyCurrentCamera(Ogre::Camera* camera) override {
        MovableObject::_notifyCurrentCamera(camera);
        this->camera = camera;
    }
    void _updateRenderQueue(Ogre::RenderQueue* queue) override {
        constexpr size_t distances = 3;
        std::vector<Region*> seen[distances * 2];  // without and with turning figures
        for (auto& region : merged.regions)
            if (region && region->IsSeen(*camera)) {
                size_t distance = region->away < 8 * 8 ? 0 : region->away < 24 * 24 ? 1 : 2;
                seen[distance + (region->Turns() ? distances : 0)].push_back(region.get());
            }
        for (size_t i = 0; i < std::size(seen); i++) {
            std::sort(seen[i].begin(), seen[i].end(), [](auto* a, auto* b) { return a->away < b->away; });
            if (seen[i].empty()) continue;
            for (auto& [material, batch] : merged.batches)
                if (auto* layer = batch->Choose(*camera, seen[i], i, i >= distances))
                    queue->addRenderable(layer, Ogre::RENDER_QUEUE_MAIN);
        }
    }
};

void Merged::Open() {
    Graphics::now->scene->addListener(&chosen);
}

void Merged::Close() {
    chosen.buffer.reset();
}

Merged::Merged(uint32_t visibility) : visibility(visibility) {}

Merged::~Merged() {
    if (whole) Graphics::now->scene->getRootSceneNode()->detachObject(whole.get());
}

void Merged::Know(const std::vector<const Mesh*>& meshes) {
    std::vector<std::pair<const Mesh* const, std::vector<FarDetail::Levels>>*> unknown;
    for (auto* mesh : meshes)
        if (auto [entry, isNew] = known.try_emplace(mesh); isNew) unknown.push_back(&*entry);
    OnAllCores(int(unknown.size()), [&](int i) {
        auto& [mesh, triangles] = *unknown[size_t(i)];
        triangles = FarDetail::Of(*mesh);
    });
}

Merged::Region& Merged::NewRegion() {
    auto free = std::find(regions.begin(), regions.end(), nullptr);
    if (free == regions.end()) free = regions.emplace(free);
    *free = std::make_unique<Region>();
    (*free)->number = size_t(free - regions.begin());
    return **free;
}

void Merged::Add(Region& region, const Transform& at, const Mesh& mesh,
                 const std::vector<FarDetail::Levels>& triangles,
                 const std::vector<Ogre::MaterialPtr>& materials) {
    for (size_t i = 0; i < mesh.sections.size(); i++) {
        if (mesh.sections[i].indices.empty()) continue;
        auto& batch = batches[materials[i].get()];
        if (!batch) batch = std::make_unique<Batch>(materials[i]);
        if (batch->portions.size() <= region.number) batch->portions.resize(region.number + 1);
        auto& portion = batch->portions[region.number];
        if (!portion) portion = std::make_unique<Portion>();
        portion->size += uint32_t(mesh.sections[i].vertices.size());
        portion->parts.push_back(
            {at.position(), at.lossyScale(), at.rotation(), mesh.sections[i], triangles[i]});
    }
}

void Merged::Add(const Transform& at, const Mesh& mesh, const std::vector<Ogre::MaterialPtr>& materials) {
    const Vector3 middle = at.TransformPoint(mesh.bounds().center);
    auto square = [](float x) { return int(std::floor(x / regionSize + 0.5f)); };
    auto& region = squares[{square(middle.x), square(middle.z)}];
    if (!region) region = &NewRegion();
    Add(*region, at, mesh, known.at(&mesh), materials);
}

void Merged::Show() {
    for (auto& [material, batch] : batches) Build(*batch);
    known.clear();
    squares.clear();
    Walls::Join(hiding);
    Attach();
}

void Merged::Attach() {
    if (whole) return;
    whole = std::make_unique<Whole>(*this);
    Graphics::now->scene->getRootSceneNode()->attachObject(whole.get());
}

// Those of its portions that are new.
void Merged::Build(Batch& batch) {
    std::vector<Portion*> portions;
    uint32_t size = 0;
    for (auto& region : regions)
        if (auto* portion = region ? batch.Of(*region) : nullptr; portion && !portion->parts.empty()) {
            portions.push_back(portion);
            size += portion->size;
        }
    if (!batch.used && size) Corner::MakeRoom(size, batch.vertices);
    auto &material = Materials::Source(*batch.material), *wall = Materials::Wall(*batch.material);
    // A few at a time: what they need until they are sent would take as much room as everything else.
    constexpr uint32_t enough = 100'000;  // corners
    for (size_t from = 0, to = 0; from < portions.size(); from = to) {
        for (uint32_t corners = 0; to < portions.size() && corners < enough; to++)
            corners += portions[to]->size;
        OnAllCores(int(to - from), [&](int i) { portions[from + size_t(i)]->Build(material, wall); });
        for (size_t i = from; i < to; i++) Send(*portions[i], batch);
    }
    for (auto& region : regions)
        if (auto* portion = region ? batch.Of(*region) : nullptr) region->around.merge(portion->around);
}

void Merged::Send(Portion& portion, Batch& batch) {
    portion.first = batch.FindRoom(portion.size);
    Corner::Send(portion.corners, batch.vertices, portion.first);
    std::vector<Corner>().swap(portion.corners);
    hiding.insert(hiding.end(), portion.hiding.begin(), portion.hiding.end());
    Walls::Triangles().swap(portion.hiding);
}

size_t Merged::Join(const Transform& at, const Mesh& mesh, const std::vector<FarDetail::Levels>& triangles,
                    const std::vector<Ogre::MaterialPtr>& materials) {
    Region& region = NewRegion();
    Add(region, at, mesh, triangles, materials);
    for (auto& [material, batch] : batches) {
        auto* portion = batch->Of(region);
        if (!portion) continue;
        portion->Build(Materials::Source(*batch->material), nullptr);
        Send(*portion, *batch);
        region.around.merge(portion->around);
    }
    Attach();
    return region.number + 1;
}

void Merged::Leave(size_t number) {
    auto& region = regions[number - 1];
    for (auto& [material, batch] : batches)
        if (auto* portion = batch->Of(*region)) {
            batch->holes.insert({portion->size, portion->first});
            batch->portions[region->number].reset();
        }
    region.reset();
}

void Merged::Tidy() {
    std::erase_if(batches, [](auto& entry) {
        auto& portions = entry.second->portions;
        return std::all_of(portions.begin(), portions.end(), [](auto& portion) { return !portion; });
    });
}

}  // namespace Engine
