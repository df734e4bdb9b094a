#include "engine/render/LiveShapes.h"

#include <bit>
#include <map>

#include "engine/asset/Assets.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/Corner.h"
#include "engine/render/DebugLines.h"
#include "engine/render/Drawn.h"
#include "engine/render/Lamp.h"
#include "engine/render/LiveRenderer.h"
#include "engine/render/Materials.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

// Quads, four corners each.
struct Quads : Ogre::SimpleRenderable {
    Ogre::VertexData vertices;
    Ogre::IndexData triangles;
    float turn = 0;  // what lies equally far off is drawn in this order

    Quads() { Drawn::SetValues(*this, {1, 1, 1, 1}, {0, 0, 1, 0}); }
    void MakeRoom(size_t corners);
    void Lay(const std::vector<MeshVertex>& corners);

    void getRenderOperation(Ogre::RenderOperation& operation) override {
        operation.vertexData = &vertices;
        operation.indexData = &triangles;
        operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
        operation.useIndexes = true;
    }
    Ogre::Real getBoundingRadius() const override { return 0; }
    Ogre::Real getSquaredViewDepth(const Ogre::Camera* camera) const override {
        return getParentNode()->getSquaredViewDepth(camera) - turn;
    }
};

void Quads::MakeRoom(size_t corners) {
    vertices.vertexCount = 0;
    Corner::MakeRoom(corners, vertices, Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY);
    std::vector<uint32_t> order;
    for (uint32_t i = 0; i + 3 < corners; i += 4)
        order.insert(order.end(), {i, i + 1, i + 2, i + 2, i + 3, i});
    triangles.indexBuffer = Ogre::HardwareBufferManager::getSingleton().createIndexBuffer(
        Ogre::HardwareIndexBuffer::IT_32BIT, order.size(), Ogre::HardwareBuffer::HBU_STATIC_WRITE_ONLY);
    triangles.indexBuffer->writeData(0, order.size() * sizeof order[0], order.data());
}

void Quads::Lay(const std::vector<MeshVertex>& corners) {
    if (corners.size() > vertices.vertexCount) MakeRoom(std::bit_ceil(std::max<size_t>(corners.size(), 64)));
    static std::vector<Corner> sent;
    sent.clear();
    mBox.setNull();
    for (auto& corner : corners) {
        const Ogre::Vector3 at = ToOgre(corner.position);
        sent.emplace_back(at, ToOgre(corner.normal), corner.uv, corner.tint);
        mBox.merge(at);
    }
    vertices.vertexBufferBinding->getBuffer(0)->writeData(0, sent.size() * sizeof sent[0], sent.data(), true);
    triangles.indexCount = corners.size() / 4 * 6;
}

struct Batch {
    static inline int count = 0;
    const int number = count++;
    std::unique_ptr<Quads> shape;
    std::vector<MeshVertex> corners;
    bool sorted = false;  // the farthest first, for what covers what is behind it
    int idle = 0;         // pictures without it
};
using Key = std::pair<ObjectHandle*, uint32_t>;  // material and layer
std::map<Key, Batch> batches;
Ogre::SceneNode* root = nullptr;
Pin<Material> plain, halo;

void SortQuads(std::vector<MeshVertex>& corners, const Vector3& eye) {
    std::vector<std::pair<float, uint32_t>> order(corners.size() / 4);
    for (uint32_t i = 0; i < order.size(); i++)
        order[i] = {-((corners[i * 4].position + corners[i * 4 + 2].position) * 0.5f - eye).SquaredLength(),
                    i};
    std::sort(order.begin(), order.end());
    std::vector<MeshVertex> sorted;
    sorted.reserve(corners.size());
    for (auto& [distance, i] : order)
        sorted.insert(sorted.end(), corners.begin() + i * 4, corners.begin() + i * 4 + 4);
    corners.swap(sorted);
}

void Fill(Batch& batch, Material* material, uint32_t visibility) {
    if (!batch.shape) {
        if (!root) root = Graphics::now->scene->getRootSceneNode()->createChildSceneNode();
        batch.shape = std::make_unique<Quads>();
        // Light shines through mist.
        batch.shape->turn = (material && material->additive ? 1.0f : 0.0f) + float(batch.number % 100) / 100;
        batch.shape->setMaterial(Materials::Use(material));
        batch.shape->setVisibilityFlags(visibility);
        batch.shape->setRenderQueueGroup(
            material && material->surface != Surface::Sheet ? Ogre::RENDER_QUEUE_MAIN : Ogre::RENDER_QUEUE_9);
        root->attachObject(batch.shape.get());
    }
    batch.shape->Lay(batch.corners);
    root->needUpdate();
}

void LayLines(std::vector<MeshVertex>& corners, const LiveRenderer::Eye& eye) {
    for (auto& line : DebugLines::all()) {
        Vector3 middle = (line.from + line.to) * 0.5f, along = (line.to - line.from) * 0.5f;
        float thickness = 0.0012f * std::max((middle - eye.position).Length(), 0.2f);
        LiveRenderer::AddQuad(corners, middle, along,
                              Vector3::Cross(along, eye.position - middle).Normalized() * thickness,
                              line.color);
    }
}

// Where no pass makes bright things glow, a soft disc of light stands around each flame.
void LayHalos(std::vector<MeshVertex>& corners, const LiveRenderer::Eye& eye, uint32_t layers) {
    for (const Lamp* lamp : Lamp::all()) {
        if (!lamp->flame || !(LayerBit(lamp->sceneObject().layer) & layers)) continue;
        Vector3 middle = lamp->transform().position();
        if (Vector3::Dot(middle - eye.position, eye.forward) < 0) continue;
        float size = 0.72f + 0.128f * lamp->range;
        // From near it would be a fog, with an edge where its plane cuts the lantern.
        float near = std::clamp((middle - eye.position).Length() / size - 1, 0.0f, 1.0f);
        float light = std::sqrt(lamp->Strength(Time::sinceStart()) * 0.5f) * 0.5f * near;
        auto part = [light](float c) { return std::min(c * light, 1.0f); };
        LiveRenderer::AddQuad(corners, middle, eye.right * size, eye.up * size,
                              {part(lamp->color.r), part(lamp->color.g), part(lamp->color.b), 0.3f * near});
    }
}

}  // namespace

void LiveShapes::Lay(const Camera& camera, uint32_t layers, bool halos) {
    for (auto& [key, batch] : batches) batch.corners.clear();
    const Transform& at = camera.transform();
    LiveRenderer::Eye eye{at.position(), at.right(), at.up(), at.forward()};
    for (const LiveRenderer* renderer : LiveRenderer::all()) {
        uint32_t layer = LayerBit(renderer->sceneObject().layer);
        if (!(layer & layers)) continue;
        Material* material = renderer->material.Get();
        Batch& batch = batches[{renderer->material.Handle(), layer}];
        batch.sorted = material && material->surface == Surface::Sheet && !material->additive;
        renderer->Lay(batch.corners, eye);
    }
    if (!plain) {
        plain = New<Material>();
        plain->surface = Surface::Sheet;
        halo = Assets::Get<Material>("Materials/Halo.mat");
    }
    if (!DebugLines::all().empty()) LayLines(batches[{plain.Handle(), ~0u >> 4}].corners, eye);
    if (halos && halo) LayHalos(batches[{halo.Handle(), Halos}].corners, eye, layers);
    for (auto entry = batches.begin(); entry != batches.end();) {
        auto& [key, batch] = *entry;
        batch.idle = batch.corners.empty() ? batch.idle + 1 : 0;
        if (batch.idle > 1000) {  // its renderer may be long gone
            entry = batches.erase(entry);
            continue;
        }
        ++entry;
        if (batch.shape) batch.shape->setVisible(!batch.corners.empty());
        if (batch.corners.empty()) continue;  // its material may be gone, too
        if (batch.sorted && batch.corners.size() > 4) SortQuads(batch.corners, eye.position);
        auto [handle, layer] = key;
        Fill(batch, handle ? static_cast<Material*>(handle->object) : nullptr, layer);
    }
}

void LiveShapes::Clear() {
    batches.clear();
    root = nullptr;
    plain = halo = nullptr;
}

}  // namespace Engine
