#include "engine/render/Graphics.h"

#include "engine/asset/Assets.h"
#include "engine/object/Log.h"
#include "engine/render/PixelValues.h"

namespace Engine {

Graphics* Graphics::now = nullptr;

uint32_t LayerBit(int layer) {
    static int bits[32], used = 0;
    int& bit = bits[layer & 31];
    if (!bit) bit = std::min(++used, 28);
    return 1u << (bit - 1);
}

static std::string Source(const std::string& file) {
    auto path = Assets::Find("Shaders/" + file);
    if (path.empty()) {
        Log::Error("there is no shader ", file);
        return "";
    }
    return Assets::ReadText(path);
}

std::string Graphics::Program(const std::string& file, const std::vector<std::string>& defines) {
    std::string name = file;
    for (auto& define : defines) name += "|" + define;
    auto& manager = Ogre::HighLevelGpuProgramManager::getSingleton();
    if (manager.getByName(name, "General")) return name;
    bool vertex = file.find(".vert") != file.npos;
    bool needsAir =
        file == "Surface.frag" || file == "Sky.frag" || file == "Sheet.frag" || file == "Final.frag";
    std::string source =
        "#version 330 core\n#extension GL_ARB_shading_language_420pack : enable\n#define FOG_LAMPS " +
        std::to_string(lampsInFog) + "\n#define SHADOW_SIZE " + std::to_string(shadowSize) +
        ".0\n#define KNOWN_UNIT " + std::to_string(PixelValues::unit) + "\n#define SQUARES " +
        std::to_string(Lighting::across) + "\n#define SQUARE_SIZE " + std::to_string(Lighting::squareSize) +
        "\n";
    for (auto& define : defines) source += "#define " + define + "\n";
    if (needsAir) source += Source("Air.glsl");
    auto program = manager.createProgram(name, "General", "glsl",
                                         vertex ? Ogre::GPT_VERTEX_PROGRAM : Ogre::GPT_FRAGMENT_PROGRAM);
    program->setSource(source + Source(file));
    program->load();
    now->hasCompiled = true;
    if (program->hasCompileError()) Log::Error("the shader ", name, " does not compile");
    return name;
}

Ogre::TexturePtr Graphics::Plain(const char* name, unsigned rgba) {
    auto& manager = Ogre::TextureManager::getSingleton();
    if (auto found = manager.getByName(name, "General")) return found;
    // With a mipmap like any other texture, or drivers would make each shader once more for it.
    constexpr int size = 2;
    std::vector<uint8_t> pixels;
    for (int i = 0; i < size * size; i++)
        for (int part : {24, 16, 8, 0}) pixels.push_back(uint8_t(rgba >> part));
    Ogre::Image image;
    image.loadDynamicImage(pixels.data(), size, size, 1, Ogre::PF_BYTE_RGBA);
    return manager.loadImage(name, "General", image);
}

}  // namespace Engine
