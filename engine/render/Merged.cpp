#include "engine/render/Merged.h"

#include "engine/render/Drawn.h"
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

}  // namespace

// One list of corners, and of triangles between them for each distance.
struct Merged::Batch : Ogre::SimpleRenderable {
    const Region& region;
    Ogre::AxisAlignedBox around;
    bool hidden = false;
    std::vector<Corner> corners;  // until they are sent
    Levels triangles;
    Ogre::VertexData vertices;
    std::array<std::shared_ptr<Ogre::IndexData>, FarDetail::levels> lists;
    size_t level = 0;

    explicit Batch(const Region& region) : region(region) {}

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
        auto type = corners.size() > 65535 ? Ogre::HardwareIndexBuffer::IT_32BIT
                                           : Ogre::HardwareIndexBuffer::IT_16BIT;
        for (size_t i = 0; i < lists.size(); i++)
            lists[i] = i > 0 && triangles[i] == triangles[i - 1]
                           ? lists[i - 1]
                           : std::shared_ptr<Ogre::IndexData>(FarDetail::Send(triangles[i], type));
        corners = {};
        triangles = {};
    }

    void getRenderOperation(Ogre::RenderOperation& operation) override {
        operation.vertexData = &vertices;
        operation.indexData = lists[level].get();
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
        hidden = !camera->isVisible(around);
        // All that stands together is equally fine, or the shade of one thing would be cut out of another.
        float away = region.around.getCenter().distance(camera->getLodCamera()->getDerivedPosition());
        level = FarDetail::LevelAt(away - region.around.getHalfSize().length());
    }
    void _updateRenderQueue(Ogre::RenderQueue* queue) override {
        if (!hidden) SimpleRenderable::_updateRenderQueue(queue);
    }
};

Merged::Merged(uint32_t visibility) : visibility(visibility) {}

Merged::~Merged() {
    for (auto& [place, region] : regions) {
        region.batches.clear();
        if (region.node) Graphics::now->scene->destroySceneNode(region.node);
    }
}

const std::vector<Merged::Levels>& Merged::TrianglesOf(const Mesh& mesh) {
    auto [entry, isNew] = known.try_emplace(&mesh);
    if (!isNew) return entry->second;
    bool simplified = FarDetail::IsWorthIt(mesh);
    for (auto& section : mesh.sections) {
        auto& levels = entry->second.emplace_back();
        for (size_t i = 0; i < levels.size(); i++)
            levels[i] = FarDetail::Triangles(section, simplified ? i : 0);
    }
    return entry->second;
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

    auto& triangles = TrianglesOf(mesh);
    for (size_t i = 0; i < mesh.sections.size(); i++) {
        if (mesh.sections[i].indices.empty()) continue;
        auto& batch = region.batches[materials[i].get()];
        if (!batch) {
            batch = std::make_unique<Batch>(region);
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
            for (uint32_t corner : triangles[i][level]) batch->triangles[level].push_back(first + corner);
    }
}

void Merged::Show() {
    known.clear();
    Walls::Join(hiding);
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
