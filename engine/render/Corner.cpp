#include "engine/render/Corner.h"

namespace Engine {

// Each buffer has a layout of its own: a driver that sees one used for buffer after buffer reads it in
// another way from the fifth on, and makes every shader once more for that.
static void Lay(Ogre::VertexData& data) {
    auto& buffers = Ogre::HardwareBufferManager::getSingleton();
    buffers.destroyVertexDeclaration(data.vertexDeclaration);
    auto* layout = data.vertexDeclaration = buffers.createVertexDeclaration();
    layout->addElement(0, offsetof(Corner, x), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
    layout->addElement(0, offsetof(Corner, normal), Ogre::VET_BYTE4_NORM, Ogre::VES_NORMAL);
    layout->addElement(0, offsetof(Corner, u), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES);
    layout->addElement(0, offsetof(Corner, tint), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
}

void Corner::MakeRoom(size_t count, Ogre::VertexData& in, Ogre::HardwareBuffer::Usage usage) {
    auto buffer =
        Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(sizeof(Corner), count, usage);
    if (in.vertexCount) {
        // OGRE's copyData would make the new buffer as small as what is copied.
        std::vector<char> there(in.vertexCount * sizeof(Corner));
        in.vertexBufferBinding->getBuffer(0)->readData(0, there.size(), there.data());
        buffer->writeData(0, there.size(), there.data());
    }
    Lay(in);
    in.vertexBufferBinding->setBinding(0, buffer);
    in.vertexCount = count;
}

void Corner::Send(const std::vector<Corner>& corners, Ogre::VertexData& to, size_t first) {
    if (!to.vertexCount) MakeRoom(corners.size(), to);
    to.vertexBufferBinding->getBuffer(0)->writeData(first * sizeof(Corner), corners.size() * sizeof(Corner),
                                                    corners.data());
}

}  // namespace Engine
