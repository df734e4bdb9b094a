#pragma once

#include "engine/asset/Mesh.h"
#include "engine/render/Graphics.h"

namespace Engine {

// Private to this room: a corner as the card gets it. Whatever is drawn by the same shader has such corners,
// or the driver would make the shader once more for each kind.
struct Corner {
    float x, y, z;
    int8_t normal[4];
    float u, v;
    MeshTint tint;

    Corner(const Ogre::Vector3& place, const Ogre::Vector3& n, Vector2 uv, MeshTint tint)
        : x(place.x), y(place.y), z(place.z), u(uv.x), v(uv.y), tint(tint) {
        auto part = [](float x) { return int8_t(std::lround(x * 127)); };
        normal[0] = part(n.x), normal[1] = part(n.y), normal[2] = part(n.z), normal[3] = 0;
    }

    // Those that are there already stay.
    static void MakeRoom(size_t count, Ogre::VertexData& in) {
        auto buffer = Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(
            sizeof(Corner), count, Ogre::HardwareBuffer::HBU_STATIC_WRITE_ONLY);
        if (in.vertexCount) {
            // OGRE's copyData would make the new buffer as small as what is copied.
            std::vector<char> there(in.vertexCount * sizeof(Corner));
            in.vertexBufferBinding->getBuffer(0)->readData(0, there.size(), there.data());
            buffer->writeData(0, there.size(), there.data());
        } else {
            auto* layout = in.vertexDeclaration;
            layout->addElement(0, offsetof(Corner, x), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
            layout->addElement(0, offsetof(Corner, normal), Ogre::VET_BYTE4_NORM, Ogre::VES_NORMAL);
            layout->addElement(0, offsetof(Corner, u), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES);
            layout->addElement(0, offsetof(Corner, tint), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
        }
        in.vertexBufferBinding->setBinding(0, buffer);
        in.vertexCount = count;
    }
    static void Send(const std::vector<Corner>& corners, Ogre::VertexData& to, size_t first = 0) {
        if (!to.vertexCount) MakeRoom(corners.size(), to);
        to.vertexBufferBinding->getBuffer(0)->writeData(first * sizeof(Corner),
                                                        corners.size() * sizeof(Corner), corners.data());
    }
};

}  // namespace Engine
