#include "engine/render/PixelValues.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>

#include <bit>

namespace Engine {

// What was drawn with the last ones may still be under way.
static struct { GLuint buffer, texture; } buffers[16];
static std::vector<Ogre::Vector4> values;

// Always a power of two: a processor that draws makes every shader once more when that changes.
static void MakeRoom(size_t count) {
    if (values.size() < count) values.resize(std::bit_ceil(count), {0, 0, 0, 0});
}

void PixelValues::TellOf(Ogre::GpuProgramParameters& program) {
    program.setNamedConstant("known", unit);
}

void PixelValues::Open() {
    values.clear();
    MakeRoom(Lamps + 2);  // the first lamp is black
    for (auto& [buffer, texture] : buffers) {
        glGenBuffers(1, &buffer);
        glGenTextures(1, &texture);
    }
    Send();  // a processor that draws makes those shaders again that were made without it
}

void PixelValues::Close() {
    for (auto& [buffer, texture] : buffers) {
        glDeleteTextures(1, &texture);
        glDeleteBuffers(1, &buffer);
    }
}

void PixelValues::Set(size_t place, const Ogre::Vector3& value, float last) {
    values[place] = {value.x, value.y, value.z, last};
}

void PixelValues::SetLast(Place place, float last) {
    values[place].w = last;
}

void PixelValues::SetLamp(size_t number, const Ogre::Vector3& at, const Ogre::Vector3& colour, float range,
                          float core, bool turning) {
    size_t place = Lamps + number * 2;
    MakeRoom(place + 2);
    float reach = 1 / std::max(range * range, 1e-6f);
    values[place] = {at.x, at.y, at.z, turning ? -reach : reach};
    values[place + 1] = {colour.x, colour.y, colour.z, core};
}

void PixelValues::Send() {
    static size_t turn = 0;
    auto& [buffer, texture] = buffers[turn++ % std::size(buffers)];
    glBindBuffer(GL_TEXTURE_BUFFER, buffer);
    glBufferData(GL_TEXTURE_BUFFER, GLsizeiptr(values.size() * sizeof values[0]), values.data(),
                 GL_STREAM_DRAW);
    GLint before = 0;  // OGRE remembers which unit it spoke of last
    glGetIntegerv(GL_ACTIVE_TEXTURE, &before);
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_BUFFER, texture);
    glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, buffer);
    glActiveTexture(GLenum(before));
}

}  // namespace Engine
