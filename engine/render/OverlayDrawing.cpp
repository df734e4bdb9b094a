/*
 * Lays batches of textured triangles over a finished picture, with one material and one pair of
 * buffers for all of them. Open makes the material and the buffer descriptions, and Draw may run
 * between it and Close. Draw adds up the sizes, lets the buffers grow, copies all batches at once
 * and then draws them in list order as ranges of indices, so that later ones lie on top. The first
 * Draw after Open sends some unseen triangles ahead.
 */
#include "engine/render/OverlayDrawing.h"

#include "engine/platform/Screen.h"

namespace Engine {

// Owned here: Open makes both and Close deletes them. The pass belongs to its material.
static Ogre::VertexData* vertices = nullptr;
static Ogre::IndexData* indices = nullptr;
static Ogre::Pass* pass = nullptr;
static bool isReady = false;

void OverlayDrawing::Open() {
    vertices = OGRE_NEW Ogre::VertexData;
    indices = OGRE_NEW Ogre::IndexData;
    auto* layout = vertices->vertexDeclaration;
    // The offsets must follow OverlayVertex: two floats at 0, two at 8, four at 16. Send copies
    // the structs as they are.
    layout->addElement(0, 0, Ogre::VET_FLOAT2, Ogre::VES_POSITION);
    layout->addElement(0, 8, Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES);
    layout->addElement(0, 16, Ogre::VET_FLOAT4, Ogre::VES_DIFFUSE);
    auto material = Ogre::MaterialManager::getSingleton().create("overlay", "General");
    pass = material->getTechnique(0)->getPass(0);
    pass->setVertexProgram(Graphics::Program("Overlay.vert", {}));
    pass->setFragmentProgram(Graphics::Program("Overlay.frag", {}));
    // The colour is added whole, and what lies below is kept by one minus alpha: 0.5 at alpha 0.5
    // over 0.4 gives 0.5 + 0.2 = 0.7. At alpha 0 it simply adds.
    pass->setSceneBlending(Ogre::SBF_ONE, Ogre::SBF_ONE_MINUS_SOURCE_ALPHA);
    pass->setDepthCheckEnabled(false);
    pass->setDepthWriteEnabled(false);
    pass->setCullingMode(Ogre::CULL_NONE);
    auto* unit = pass->createTextureUnitState();
    unit->setTextureAddressingMode(Ogre::TextureUnitState::TAM_CLAMP);
    // Pieces are drawn for the largest screens. A processor takes half as long again for both sizes beside
    // the one that is needed.
    unit->setTextureFiltering(Graphics::now->hasCard ? Ogre::TFO_TRILINEAR : Ogre::TFO_BILINEAR);
    pass->getFragmentProgramParameters()->setNamedConstant("picture", 0);
    material->load();
    isReady = false;
}

void OverlayDrawing::Close() {
    OGRE_DELETE vertices;
    OGRE_DELETE indices;
    vertices = nullptr;
    indices = nullptr;
}

// As many as are wanted now, and for a while as many more.
static void MakeRoom(size_t vertexCount, size_t indexCount) {
    auto& buffers = Ogre::HardwareBufferManager::getSingleton();
    auto* binding = vertices->vertexBufferBinding;
    // Buffers grow but don't shrink: 100 vertices wanted make room for 200, which lasts until more
    // than 200 are wanted.
    if (!binding->isBufferBound(0) || binding->getBuffer(0)->getNumVertices() < vertexCount)
        binding->setBinding(
            0, buffers.createVertexBuffer(sizeof(OverlayVertex), vertexCount * 2,
                                          Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY_DISCARDABLE));
    if (!indices->indexBuffer || indices->indexBuffer->getNumIndexes() < indexCount)
        indices->indexBuffer =
            buffers.createIndexBuffer(Ogre::HardwareIndexBuffer::IT_32BIT, indexCount * 2,
                                      Ogre::HardwareBuffer::HBU_DYNAMIC_WRITE_ONLY_DISCARDABLE);
}

static void Send(const std::vector<OverlayBatch>& batches) {
    // Discarding gives up the old contents, so everything is written anew. Both guards unlock at
    // the end of Send, before the drawing starts.
    Ogre::HardwareBufferLockGuard v(vertices->vertexBufferBinding->getBuffer(0),
                                    Ogre::HardwareBuffer::HBL_DISCARD);
    Ogre::HardwareBufferLockGuard i(indices->indexBuffer, Ogre::HardwareBuffer::HBL_DISCARD);
    auto* vertex = static_cast<OverlayVertex*>(v.pData);
    auto* index = static_cast<uint32_t*>(i.pData);
    uint32_t first = 0;
    for (auto& batch : batches) {
        vertex = std::copy(batch.vertices.begin(), batch.vertices.end(), vertex);
        // A batch counts its indices from its own first vertex. After a batch of 4 vertices, index
        // 2 of the next one becomes 6.
        for (uint32_t one : batch.indices) *index++ = first + one;
        first += uint32_t(batch.vertices.size());
    }
}

// A processor that draws makes the shader for each kind of picture: whether its sides are powers of two, and
// whether there are smaller ones of it.
static std::vector<OverlayBatch> UnseenOfEachKind() {
    // 12 is no power of two and 16 is; with and without mipmaps that makes eight pictures.
    std::vector<OverlayBatch> all;
    for (int width : {12, 16})
        for (int height : {12, 16})
            for (bool mipmaps : {false, true}) {
                auto& batch = all.emplace_back();
                batch.texture = Texture::Create(width, height, {}, mipmaps);
                // One vertex serves as all three corners, so the triangle covers no pixel.
                batch.vertices.resize(1);
                batch.indices = {0, 0, 0};
            }
    return all;
}

void OverlayDrawing::Draw(const std::vector<OverlayBatch>& batches, Ogre::Viewport* viewport) {
    // isReady turns true before the inner call, which would otherwise call itself without end. It
    // must come before Send, as it fills the same buffers.
    if (!std::exchange(isReady, true)) Draw(UnseenOfEachKind(), viewport);
    size_t vertexCount = 0, indexCount = 0;
    for (auto& batch : batches) vertexCount += batch.vertices.size(), indexCount += batch.indices.size();
    if (!indexCount) return;
    MakeRoom(vertexCount, indexCount);
    Send(batches);

    Ogre::RenderOperation operation;
    operation.vertexData = vertices;
    operation.indexData = indices;
    operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
    operation.useIndexes = true;
    vertices->vertexStart = 0;
    vertices->vertexCount = vertexCount;
    auto& system = *Graphics::now->root->getRenderSystem();
    // The screen spans two units: at 1920 wide, pixel 960 becomes 1.
    Ogre::Vector2 toScreen(2.0f / float(Screen::width()), 2.0f / float(Screen::height()));
    pass->getVertexProgramParameters()->setNamedConstant("toScreen", toScreen);
    size_t start = 0;
    for (auto& batch : batches) {
        indices->indexStart = start;
        indices->indexCount = batch.indices.size();
        start += batch.indices.size();
        if (batch.indices.empty()) continue;
        pass->getFragmentProgramParameters()->setNamedConstant(
            "covers", batch.blend == OverlayBatch::Blend::Additive ? 0.0f : 1.0f);
        pass->getTextureUnitState(0)->setTexture(Graphics::Use(batch.texture.Get()));
        const Rect& clip = batch.clip;
        bool clipped = clip.width > 0 && clip.height > 0;
        if (clipped)
            system.setScissorTest(true, Ogre::Rect(long(clip.x), long(clip.y), long(clip.x + clip.width),
                                                   long(clip.y + clip.height)));
        Graphics::now->scene->manualRender(&operation, pass, viewport, Ogre::Affine3::IDENTITY,
                                           Ogre::Affine3::IDENTITY, Ogre::Matrix4::IDENTITY);
        // Otherwise the next batch without a clip would be cut by this one.
        if (clipped) system.setScissorTest(false);
    }
}

}  // namespace Engine
