#include "engine/render/Merged.h"

#include "engine/platform/Cores.h"
#include "engine/render/Drawn.h"
#include "engine/render/Groups.h"
#include "engine/render/Lighting.h"

namespace Engine {

constexpr float regionSize = 8;  // metres

namespace {

struct Corner {
    float x, y, z;
    int8_t normal[4];
    float u, v;
    uint32_t colour;
};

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
    const Region& region;
    const bool bothSides;
    Ogre::AxisAlignedBox around;
    std::vector<Corner> corners;  // until they are sent
    Levels triangles;
    Ogre::VertexData vertices;
    std::array<std::shared_ptr<const Groups>, FarDetail::levels> groups;
    const Ogre::Camera* camera = nullptr;
    size_t level = 0;
    Ogre::IndexData seen;

    Batch(const Region& region, bool bothSides) : region(region), bothSides(bothSides) {}

    void Group() {
        std::vector<Ogre::Vector3> places;
        for (auto& corner : corners) places.push_back({corner.x, corner.y, corner.z});
        for (size_t i = 0; i < groups.size(); i++)
            groups[i] = i > 0 && triangles[i] == triangles[i - 1]
                            ? groups[i - 1]
                            : std::make_shared<Groups>(places, triangles[i], bothSides);
        triangles = {};
    }

    void Send() {
        auto& buffers = Ogre::HardwareBufferManager::getSingleton();
        auto* layout = vertices.vertexDeclaration;
        layout->addElement(0, offsetof(Corner, x), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
        layout->addElement(0, offsetof(Corner, normal), Ogre::VET_BYTE4_NORM, Ogre::VES_NORMAL);
        layout->addElement(0, offsetof(Corner, u), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES);
        layout->addElement(0, offsetof(Corner, colour), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
        auto buffer = buffers.createVertexBuffer(sizeof(Corner), corners.size(),
                                                 Ogre::HardwareBuffer::HBU_STATIC_WRITE_ONLY);
        buffer->writeData(0, corners.size() * sizeof(Corner), corners.data());
        vertices.vertexBufferBinding->setBinding(0, buffer);
        vertices.vertexCount = corners.size();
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
    const Vector3 position = at.position(), size = at.lossyScale();
    const Quaternion turn = at.rotation();
    auto place = [&](const Vector3& p) {
        return ToOgre(position + turn * Vector3(p.x * size.x, p.y * size.y, p.z * size.z));
    };
    Ogre::AxisAlignedBox around;
    for (auto& section : mesh.sections)
        for (auto& vertex : section.vertices) around.merge(place(vertex.position));
    if (around.isNull()) return;
    auto cell = [](float x) { return int(std::floor(x / regionSize + 0.5f)); };
    auto& region = regions[{cell(around.getCenter().x), cell(around.getCenter().z)}];
    region.around.merge(around);

    auto& triangles = known.at(&mesh);
    for (size_t i = 0; i < mesh.sections.size(); i++) {
        if (mesh.sections[i].indices.empty()) continue;
        auto& batch = region.batches[materials[i].get()];
        if (!batch) {
            auto& made = Materials::Source(*materials[i]);
            batch = std::make_unique<Batch>(region, made.twoSided || made.sway);
            batch->setMaterial(materials[i]);
        }
        auto first = uint32_t(batch->corners.size());
        std::vector<Ogre::Vector3> places;
        for (auto& vertex : mesh.sections[i].vertices) {
            Ogre::Vector3 p = places.emplace_back(place(vertex.position));
            batch->around.merge(p);
            const Vector3& n = vertex.normal;
            Ogre::Vector3 normal =
                ToOgre(turn * Vector3(n.x / size.x, n.y / size.y, n.z / size.z).Normalized()) * 127;
            auto part = [](float x) { return int8_t(std::lround(x)); };
            batch->corners.push_back({p.x,
                                      p.y,
                                      p.z,
                                      {part(normal.x), part(normal.y), part(normal.z), 0},
                                      vertex.uv.x,
                                      vertex.uv.y,
                                      Stored(vertex.tint).getAsABGR()});
        }
        if (auto* wall = Materials::Wall(*materials[i]))
            Walls::Collect(places, mesh.sections[i].indices, wall->twoSided, hiding);
        for (size_t level = 0; level < FarDetail::levels; level++)
            for (size_t k = 0; k + 2 < triangles[i][level].size(); k += 3)
                for (size_t corner : {k, k + 2, k + 1})  // mirrored, a triangle runs the other way round
                    batch->triangles[level].push_back(first + triangles[i][level][corner]);
    }
}

void Merged::Show() {
    known.clear();
    std::vector<Batch*> batches;
    for (auto& [place, region] : regions)
        for (auto& [material, batch] : region.batches) batches.push_back(batch.get());
    OnAllCores(int(batches.size()) + 1, [&](int i) {
        if (i == 0)
            Walls::Join(hiding);
        else
            batches[size_t(i) - 1]->Group();
    });
    for (auto& [place, region] : regions) {
        region.node = Graphics::now->scene->getRootSceneNode()->createChildSceneNode();
        for (auto& [material, batch] : region.batches) {
            batch->Send();
            batch->setListener(&Lighting::now());
            batch->setVisibilityFlags(visibility);
            Drawn::SetValues(*batch, {1, 1, 1, 1}, {0, 0, 1, 0});
            region.node->attachObject(batch.get());
        }
    }
}

}  // namespace Engine
