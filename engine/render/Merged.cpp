#include "engine/render/Merged.h"

#include <deque>

#include "engine/platform/Cores.h"
#include "engine/render/Corner.h"
#include "engine/render/Drawn.h"
#include "engine/render/Groups.h"
#include "engine/render/Lamp.h"
#include "engine/render/Renderer.h"
#include "engine/time/Profile.h"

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
    bool isBuilt = false;
    Ogre::AxisAlignedBox around;  // until it is built, rather too large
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

    // Whether a lantern's figures turn on it.
    bool Turns() const {
        return Renderer::quality() > 0 &&
               std::any_of(Lamp::all().begin(), Lamp::all().end(), [&](const Lamp* lamp) {
                   return lamp->TurnsOn(
                       std::sqrt(around.squaredDistance(ToOgre(lamp->transform().position()))));
               });
    }
};

// What a region has of one material: corners, and triangles between them for each distance.
struct Merged::Portion {
    struct Part {
        Vector3 position, size;
        Quaternion turn;
        const Mesh& mesh;
        size_t number;  // of its section
        const std::vector<FarDetail::Levels>& triangles;

        Ogre::Vector3 Place(const Vector3& p) const {
            return ToOgre(position + turn * Vector3(p.x * size.x, p.y * size.y, p.z * size.z));
        }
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
        const MeshSection& section = part.mesh.sections[part.number];
        const FarDetail::Levels& fewer = part.triangles[part.number];
        for (auto& vertex : section.vertices) {
            const Vector3& n = vertex.normal;
            auto& p = places.emplace_back(part.Place(vertex.position));
            corners.emplace_back(
                p, ToOgre(part.turn * Vector3(n.x / size.x, n.y / size.y, n.z / size.z).Normalized()),
                vertex.uv, vertex.tint);
        }
        if (wall)
            Walls::Collect({places.begin() + first, places.end()}, section.indices, wall->twoSided, hiding);
        for (size_t level = 0; level < triangles.size(); level++)
            for (size_t i = 0; i + 2 < fewer[level]->size(); i += 3)
                for (size_t corner : {i, i + 2, i + 1})  // mirrored, a triangle runs the other way round
                    triangles[level].push_back(first + (*fewer[level])[corner]);
    }
};

// What the present picture shows of one material, as far as it lies about equally far away.
struct Merged::Layer : Ogre::Renderable {
    const Batch& batch;
    Ogre::MaterialPtr material;
    float away = 0;
    Ogre::IndexData seen;

    explicit Layer(const Batch& batch) : batch(batch) { Drawn::SetValues(*this, {1, 1, 1, 1}, {0, 0, 1, 0}); }
    // The next one, whose triangles follow: to hand over a few costs less with others than alone.
    bool TakesIn(const Layer& next) {
        constexpr size_t few = 300 * 3;
        if (next.material != material || std::min(seen.indexCount, next.seen.indexCount) > few) return false;
        if (seen.indexCount < next.seen.indexCount) away = next.away;
        seen.indexCount += next.seen.indexCount;
        return true;
    }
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
        std::vector<Region*> unbuilt;
        for (auto& region : merged.regions)
            if (region && !region->isBuilt && camera->isVisible(region->around))
                unbuilt.push_back(region.get());
        merged.Build(unbuilt);
        std::vector<Region*> seen[distances * 2];  // without and with turning figures
        for (auto& region : merged.regions)
            if (region && region->IsSeen(*camera)) {
                size_t distance = region->away < 8 * 8 ? 0 : region->away < 24 * 24 ? 1 : 2;
                seen[distance + (region->Turns() ? distances : 0)].push_back(region.get());
            }
        for (auto& regions : seen)
            std::sort(regions.begin(), regions.end(), [](auto* a, auto* b) { return a->away < b->away; });
        for (auto& [material, batch] : merged.batches) {
            Layer* before = nullptr;
            for (size_t i = 0; i < std::size(seen); i++) {
                auto* layer = batch->Choose(*camera, seen[i], i, i >= distances);
                if (!layer || (before && before->TakesIn(*layer))) continue;
                queue->addRenderable(layer, Ogre::RENDER_QUEUE_MAIN);
                before = layer;
            }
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

// What their meshes need from afar.
void Merged::Know(const std::vector<Region*>& regions) {
    std::vector<Known*> unknown;
    for (auto& [material, batch] : batches)
        for (auto* region : regions)
            if (auto* portion = batch->Of(*region))
                for (auto& part : portion->parts)
                    if (part.triangles.empty()) unknown.push_back(&known.at(&part.mesh));
    std::sort(unknown.begin(), unknown.end());
    unknown.erase(std::unique(unknown.begin(), unknown.end()), unknown.end());
    OnAllCores(int(unknown.size()),
               [&](int i) { unknown[size_t(i)]->triangles = FarDetail::Of(*unknown[size_t(i)]->mesh); });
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
        auto& part =
            portion->parts.emplace_back(at.position(), at.lossyScale(), at.rotation(), mesh, i, triangles);
        const Bounds box = mesh.bounds();
        for (int corner = 0; corner < 8; corner++)
            region.around.merge(part.Place(box.center + Vector3(corner & 1 ? box.size.x : -box.size.x,
                                                                corner & 2 ? box.size.y : -box.size.y,
                                                                corner & 4 ? box.size.z : -box.size.z) *
                                                            0.5f));
    }
}

void Merged::Add(const Transform& at, const Pin<Mesh>& mesh,
                 const std::vector<Ogre::MaterialPtr>& materials) {
    const Vector3 middle = at.TransformPoint(mesh->bounds().center);
    auto square = [](float x) { return int(std::floor(x / regionSize + 0.5f)); };
    auto& region = squares[{square(middle.x), square(middle.z)}];
    if (!region) region = &NewRegion();
    auto& entry = known[mesh.Get()];
    entry.mesh = mesh;
    Add(*region, at, *mesh, entry.triangles, materials);
}

void Merged::Show() {
    for (auto& [material, batch] : batches) {
        uint32_t size = 0;
        for (auto& portion : batch->portions) size += portion ? portion->size : 0;
        Corner::MakeRoom(size, batch->vertices);
    }
    squares.clear();
    Attach();
}

bool Merged::BuildMore() {
    if (known.empty()) return false;
    Profile::Timer timer("merging");
    auto next = std::find_if(regions.begin(), regions.end(), [](auto& region) { return !region->isBuilt; });
    if (next != regions.end()) {
        Build({next->get()});
        return true;
    }
    known.clear();
    Walls::Join(hiding);
    return true;
}

void Merged::Attach() {
    if (whole) return;
    whole = std::make_unique<Whole>(*this);
    Graphics::now->scene->getRootSceneNode()->attachObject(whole.get());
}

void Merged::Build(const std::vector<Region*>& regions) {
    if (regions.empty()) return;
    Know(regions);
    std::vector<std::pair<Batch*, Portion*>> portions;
    for (auto& [material, batch] : batches)
        for (auto* region : regions)
            if (auto* portion = batch->Of(*region)) portions.push_back({batch.get(), portion});
    // A few at a time: what they need until they are sent would take as much room as everything else.
    constexpr uint32_t enough = 100'000;  // corners
    for (size_t from = 0, to = 0; from < portions.size(); from = to) {
        for (uint32_t corners = 0; to < portions.size() && corners < enough; to++)
            corners += portions[to].second->size;
        OnAllCores(int(to - from), [&](int i) {
            auto& [batch, portion] = portions[from + size_t(i)];
            portion->Build(Materials::Source(*batch->material), Materials::Wall(*batch->material));
        });
        for (size_t i = from; i < to; i++) Send(*portions[i].second, *portions[i].first);
    }
    for (auto* region : regions) {
        region->isBuilt = true;
        region->around.setNull();
        for (auto& [material, batch] : batches)
            if (auto* portion = batch->Of(*region)) region->around.merge(portion->around);
    }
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
    region.isBuilt = true;
    region.around.setNull();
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
