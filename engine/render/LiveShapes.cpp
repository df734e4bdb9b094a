#include "engine/render/LiveShapes.h"

#include <map>

#include "engine/asset/Assets.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugLines.h"
#include "engine/render/Drawn.h"
#include "engine/render/Lamp.h"
#include "engine/render/LiveRenderer.h"
#include "engine/render/Materials.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

struct Batch {
    Ogre::ManualObject* shape = nullptr;
    std::vector<MeshVertex> corners;
    bool sorted = false;  // the farthest first, for what covers what is behind it
    int idle = 0;         // pictures without it
};
// By material, layer, and, for what lamps light, the one who lays it: lamps are chosen for each batch.
using Key = std::tuple<ObjectHandle*, uint32_t, const void*>;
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
    Ogre::ManualObject*& shape = batch.shape;
    bool isNew = !shape;
    if (isNew) {
        if (!root) root = Graphics::now->scene->getRootSceneNode()->createChildSceneNode();
        static int count = 0;
        shape = Graphics::now->scene->createManualObject("live" + std::to_string(count++));
        shape->setDynamic(true);
        shape->setVisibilityFlags(visibility);
        shape->setRenderQueueGroup(material && material->surface != Surface::Sheet ? Ogre::RENDER_QUEUE_MAIN
                                                                                   : Ogre::RENDER_QUEUE_9);
        root->attachObject(shape);
    }
    shape->estimateVertexCount(batch.corners.size());
    shape->estimateIndexCount(batch.corners.size() / 4 * 6);
    if (isNew)
        shape->begin(Materials::Use(material), Ogre::RenderOperation::OT_TRIANGLE_LIST);
    else
        shape->beginUpdate(0);
    for (auto& corner : batch.corners) {
        shape->position(ToOgre(corner.position));
        shape->normal(ToOgre(corner.normal));
        shape->textureCoord(corner.uv.x, corner.uv.y);
        shape->colour(Stored(corner.tint));
    }
    for (Ogre::uint32 i = 0; i + 3 < batch.corners.size(); i += 4) shape->quad(i, i + 1, i + 2, i + 3);
    shape->end();
    if (isNew) Drawn::SetValues(*shape->getSections()[0], {1, 1, 1, 1}, {0, 0, 1, 0});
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
        float size = 0.72f + 0.128f * lamp->range,
              light = std::sqrt(lamp->Strength(Time::sinceStart()) * 0.5f) * 0.5f;
        auto part = [light](float c) { return std::min(c * light, 1.0f); };
        LiveRenderer::AddQuad(corners, middle, eye.right * size, eye.up * size,
                              {part(lamp->color.r), part(lamp->color.g), part(lamp->color.b), 0.3f});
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
        bool lit = !material || material->surface != Surface::Sheet;
        Batch& batch = batches[{renderer->material.Handle(), layer, lit ? renderer : nullptr}];
        batch.sorted = !lit && !material->additive;
        renderer->Lay(batch.corners, eye);
    }
    if (!plain) {
        plain = New<Material>();
        plain->surface = Surface::Sheet;
        halo = Assets::Get<Material>("Materials/Halo.mat");
    }
    if (!DebugLines::all().empty()) LayLines(batches[{plain.Handle(), ~0u >> 4, nullptr}].corners, eye);
    if (halos && halo) LayHalos(batches[{halo.Handle(), Halos, nullptr}].corners, eye, layers);
    for (auto entry = batches.begin(); entry != batches.end();) {
        auto& [key, batch] = *entry;
        batch.idle = batch.corners.empty() ? batch.idle + 1 : 0;
        if (batch.idle > 1000) {  // its renderer may be long gone
            if (batch.shape) Graphics::now->scene->destroyManualObject(batch.shape);
            entry = batches.erase(entry);
            continue;
        }
        ++entry;
        if (batch.shape) batch.shape->setVisible(!batch.corners.empty());
        if (batch.corners.empty()) continue;  // its material may be gone, too
        if (batch.sorted && batch.corners.size() > 4) SortQuads(batch.corners, eye.position);
        auto* handle = std::get<0>(key);
        Fill(batch, handle ? static_cast<Material*>(handle->object) : nullptr, std::get<1>(key));
    }
}

void LiveShapes::Clear() {
    batches.clear();
    root = nullptr;
    plain = halo = nullptr;
}

}  // namespace Engine
