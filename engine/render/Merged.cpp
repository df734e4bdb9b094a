#include "engine/render/Merged.h"

#include "engine/platform/Cores.h"
#include "engine/render/Corner.h"
#include "engine/render/Drawn.h"
#include "engine/render/Groups.h"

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

// One list of corners, and of triangles between them for each distance.
struct Merged::Batch : Ogre::SimpleRenderable {
    struct Part {
        Vector3 position, size;
        Quaternion turn;
        const MeshSection& section;
        const Levels& triangles;
    };
    Region& region;
    const bool bothSides;
    const Material* const wall;
    Ogre::AxisAlignedBox around;
    // Until they are sent.
    std::vector<Part> parts;
    std::vector<Corner> corners;
    Walls::Triangles hiding;
    Ogre::VertexData vertices;
    std::array<std::shared_ptr<const Groups>, FarDetail::levels> groups;
    const Ogre::Camera* camera = nullptr;
    size_t level = 0;
    Ogre::IndexData seen;

    Batch(Region& region, const Ogre::MaterialPtr& material)
        : region(region),
          bothSides(Materials::Source(*material).twoSided || Materials::Source(*material).sway),
          wall(Materials::Wall(*material)) {
        setMaterial(material);
    }

    size_t Size() const {
        size_t size = 0;
        for (auto& part : parts) size += part.section.vertices.size();
        return size;
    }

    // On any core.
    void Build() {
        std::vector<Ogre::Vector3> places;
        Levels triangles;
        for (auto& part : parts) Lay(part, places, triangles);
        std::vector<Part>().swap(parts);
        for (auto& place : places) around.merge(place);
        for (size_t i = 0; i < groups.size(); i++)
            groups[i] = i > 0 && triangles[i] == triangles[i - 1]
                            ? groups[i - 1]
                            : std::make_shared<Groups>(places, triangles[i], bothSides);
    }

    void Lay(const Part& part, std::vector<Ogre::Vector3>& places, Levels& triangles) {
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
            for (size_t i = 0; i + 2 < part.triangles[level].size(); i += 3)
                for (size_t corner : {i, i + 2, i + 1})  // mirrored, a triangle runs the other way round
                    triangles[level].push_back(first + part.triangles[level][corner]);
    }

    void Send() {
        Corner::Send(corners, vertices);
        corners = {};
    }

    void getRenderOperation(Ogre::RenderOperation& operation) override {
        operation.vertexData = &vertices;
        seen.indexBuffer = chosen.buffer;
        operation.indexData = &seen;
        operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
        operation.useIndexes = true;
    }
    // Its lamps are those around it, and it is drawn after what is nearer.
    const Ogre::AxisAlignedBox& getBoundingBox() const override { return around; }
    Ogre::Real getBoundingRadius() const override { return around.getHalfSize().length(); }
    Ogre::Real getSquaredViewDepth(const Ogre::Camera* camera) const override {
        return around.squaredDistance(camera->getDerivedPosition());
    }
    void _notifyCurrentCamera(Ogre::Camera* camera) override {
        SimpleRenderable::_notifyCurrentCamera(camera);
        this->camera = camera;
        // All that stands together is equally fine, or the shade of one thing would be cut out of another.
        float away = region.around.getCenter().distance(camera->getLodCamera()->getDerivedPosition());
        level = FarDetail::LevelAt(away - region.around.getHalfSize().length());
    }
    void _updateRenderQueue(Ogre::RenderQueue* queue) override {
        if (!camera->isVisible(around)) return;
        seen.indexStart = chosen.corners.size();
        groups[level]->Choose(*camera, chosen.corners);
        seen.indexCount = chosen.corners.size() - seen.indexStart;
        if (seen.indexCount) SimpleRenderable::_updateRenderQueue(queue);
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
    for (auto& [place, region] : regions) {
        region.batches.clear();
        if (region.node) Graphics::now->scene->destroySceneNode(region.node);
    }
}

void Merged::Know(const std::vector<const Mesh*>& meshes) {
    std::vector<std::pair<const Mesh* const, std::vector<Levels>>*> unknown;
    for (auto* mesh : meshes)
        if (auto [entry, isNew] = known.try_emplace(mesh); isNew) unknown.push_back(&*entry);
    OnAllCores(int(unknown.size()), [&](int i) {
        auto& [mesh, triangles] = *unknown[size_t(i)];
        bool simplified = FarDetail::IsWorthIt(*mesh);
        for (auto& section : mesh->sections) {
            auto& levels = triangles.emplace_back();
            for (size_t level = 0; level < levels.size(); level++)
                levels[level] = FarDetail::Triangles(section, simplified ? level : 0);
        }
    });
}

void Merged::Add(const Transform& at, const Mesh& mesh, const std::vector<Ogre::MaterialPtr>& materials) {
    const Vector3 middle = at.TransformPoint(mesh.bounds().center);
    auto cell = [](float x) { return int(std::floor(x / regionSize + 0.5f)); };
    auto& triangles = known.at(&mesh);
    for (size_t i = 0; i < mesh.sections.size(); i++) {
        if (mesh.sections[i].indices.empty()) continue;
        auto& region = regions[{cell(middle.x), cell(middle.z)}];
        auto& batch = region.batches[materials[i].get()];
        if (!batch) batch = std::make_unique<Batch>(region, materials[i]);
        batch->parts.push_back(
            {at.position(), at.lossyScale(), at.rotation(), mesh.sections[i], triangles[i]});
    }
}

void Merged::Show() {
    std::vector<Batch*> batches;
    for (auto& [place, region] : regions) {
        region.node = Graphics::now->scene->getRootSceneNode()->createChildSceneNode();
        for (auto& [material, batch] : region.batches) batches.push_back(batch.get());
    }
    // A few at a time: what they need until they are sent would take as much room
    // as everything else.
    constexpr size_t enough = 100'000;  // corners
    for (size_t from = 0, to = 0; from < batches.size(); from = to) {
        for (size_t corners = 0; to < batches.size() && corners < enough; to++)
            corners += batches[to]->Size();
        OnAllCores(int(to - from), [&](int i) { batches[from + size_t(i)]->Build(); });
        for (size_t i = from; i < to; i++) Show(*batches[i]);
    }
    known.clear();
    Walls::Join(hiding);
}

void Merged::Show(Batch& batch) {
    batch.Send();
    hiding.insert(hiding.end(), batch.hiding.begin(), batch.hiding.end());
    batch.hiding = {};
    batch.setVisibilityFlags(visibility);
    Drawn::SetValues(batch, {1, 1, 1, 1}, {0, 0, 1, 0});
    batch.region.around.merge(batch.around);
    batch.region.node->attachObject(&batch);
}

}  // namespace Engine
