#include "engine/render/Renderer.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/gl.h>

#include <deque>

#include "engine/asset/Assets.h"
#include "engine/input/Window.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/platform/Screen.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawn.h"
#include "engine/render/FullScreen.h"
#include "engine/render/Joined.h"
#include "engine/render/Lamp.h"
#include "engine/render/LiveShapes.h"
#include "engine/render/Materials.h"
#include "engine/render/Merged.h"
#include "engine/render/MoonShadow.h"
#include "engine/render/Night.h"
#include "engine/render/OverlayDrawing.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Passes.h"
#include "engine/render/Picture.h"
#include "engine/render/PixelValues.h"
#include "engine/render/ScreenEffect.h"
#include "engine/render/Sharpness.h"
#include "engine/render/Showing.h"
#include "engine/render/SoftShadow.h"
#include "engine/render/Trail.h"
#include "engine/render/paint/PaintedTexture.h"
#include "engine/render/shape/Hanging.h"
#include "engine/render/shape/Shape.h"
#include "engine/time/Profile.h"

namespace Engine {

static int level = 2, interval = 1, framesSince = 0;
static std::vector<OverlayBatch> overlay;
static std::deque<Pin<Texture>> coming;  // to the card
static bool readsAhead = true;
static Ogre::LogManager* log = nullptr;

namespace {

// What OGRE has to say goes to our log, when it is bad news.
struct Complaints : Ogre::LogListener {
    void messageLogged(const Ogre::String& message, Ogre::LogMessageLevel importance, bool,
                       const Ogre::String&, bool&) override {
        if (importance >= Ogre::LML_CRITICAL) Log::Error("drawing: ", message);
    }
} complaints;

// The cores of a processor that draws begin with what they were handed while the rest is still on its way.
// Every triangle takes half a kilobyte until then, so the rest waits once enough lies before them.
struct EarlyStart : Ogre::RenderObjectListener {
    static constexpr size_t portion = 7'000, most = 3;  // triangles; portions
    size_t corners = 0;
    std::deque<GLsync> handed;

    void notifyRenderSingleObject(Ogre::Renderable* thing, const Ogre::Pass*,
                                  const Ogre::AutoParamDataSource*, const Ogre::LightList*, bool) override {
        Ogre::RenderOperation operation;
        thing->getRenderOperation(operation);
        corners += operation.useIndexes ? operation.indexData->indexCount : operation.vertexData->vertexCount;
        if (corners < portion * 3) return;
        corners = 0;
        handed.push_back(glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
        glFlush();
        if (handed.size() <= most) return;
        constexpr GLuint64 second = 1'000'000'000;
        glClientWaitSync(handed.front(), 0, second);
        glDeleteSync(handed.front());
        handed.pop_front();
    }
} earlyStart;

// The window is SDL's. OGRE would resize it itself; here it is only told.
struct WindowSize : Ogre::RenderWindow {
    static void Set(Ogre::RenderWindow& window, Ogre::uint width, Ogre::uint height) {
        window.*(&WindowSize::mWidth) = width;
        window.*(&WindowSize::mHeight) = height;
        for (unsigned short i = 0; i < window.getNumViewports(); i++)
            window.getViewport(i)->_updateDimensions();
    }
};

}  // namespace

static void DefineFrame(Ogre::GpuSharedParameters& frame) {
    for (const char* name : {"eye", "moonLight", "viewForward", "viewRight", "viewUp"})
        frame.addConstantDefinition(name, Ogre::GCT_FLOAT3);
    for (const char* name : {"time", "nearLampCount"}) frame.addConstantDefinition(name, Ogre::GCT_FLOAT1);
    frame.addConstantDefinition("shadowView", Ogre::GCT_MATRIX_4X4);
    frame.addConstantDefinition("shadowRange", Ogre::GCT_FLOAT4);
    frame.addConstantDefinition("shadowHeights", Ogre::GCT_FLOAT2);
    frame.addConstantDefinition("nearLamps", Ogre::GCT_FLOAT4, lampsInFog);
    frame.addConstantDefinition("nearLampColours", Ogre::GCT_FLOAT4, lampsInFog);
}

bool Renderer::Open() {
    auto graphics = std::make_unique<Graphics>();
    try {
        log = OGRE_NEW Ogre::LogManager;
        log->createLog("", true, false, true)->addListener(&complaints);
        graphics->root = OGRE_NEW Ogre::Root("", "", "");
        graphics->root->loadPlugin(OGRE_PLUGINS "/RenderSystem_GL3Plus");
        graphics->root->setRenderSystem(graphics->root->getAvailableRenderers().at(0));
        graphics->root->initialise(false);
        Ogre::NameValuePairList options{{"currentGLContext", "true"}, {"externalGLControl", "true"}};
        graphics->window = graphics->root->createRenderWindow("Lamplit", Ogre::uint(Screen::width()),
                                                              Ogre::uint(Screen::height()), false, &options);
        graphics->window->setAutoUpdated(false);
        graphics->scene = graphics->root->createSceneManager();
        std::string device = graphics->root->getRenderSystem()->getCapabilities()->getDeviceName();
        graphics->hasCard = device.find("llvmpipe") == device.npos &&
                            device.find("softpipe") == device.npos && device.find("SWR") == device.npos;
        if (!graphics->hasCard) graphics->scene->addRenderObjectListener(&earlyStart);
        graphics->frame = Ogre::GpuProgramManager::getSingleton().createSharedParameters("frame");
        DefineFrame(*graphics->frame);
        // Near things first: what they hide is not shaded at all.
        auto* solid = graphics->scene->getRenderQueue()->getQueueGroup(Ogre::RENDER_QUEUE_MAIN);
        solid->resetOrganisationModes();
        solid->addOrganisationMode(Ogre::QueuedRenderableCollection::OM_SORT_ASCENDING);

        Graphics::now = graphics.release();
        Materials::Open();
        Merged::Open();
        Showing::Open();
        PixelValues::Open();
        FullScreen::Open();
        MoonShadow::Open();
        Night::Open();
        Passes::Open();
        OverlayDrawing::Open();
        Graphics::now->screen = Graphics::now->window->addViewport(FullScreen::nobody(), -1);
        Graphics::now->screen->setBackgroundColour(Ogre::ColourValue::Black);
        return true;
    } catch (const std::exception& fault) {
        Log::Error("this machine cannot draw: ", fault.what());
        Graphics::now = nullptr;
        return false;
    }
}

bool Renderer::isOpen() {
    return Graphics::now != nullptr;
}

void Renderer::Close() {
    if (!Graphics::now) return;
    overlay.clear();
    coming.clear();
    earlyStart.handed.clear();
    Showing::Close();
    OverlayDrawing::Close();
    Picture::Clear();
    LiveShapes::Clear();
    Drawn::Clear();
    Merged::Close();
    PixelValues::Close();
    Materials::Clear();
    Night::Close();
    MoonShadow::Close();
    Passes::Close();
    FullScreen::Close();
    for (auto* picture : Texture::Device::all()) picture->texture = nullptr, picture->stale = true;
    Graphics* graphics = std::exchange(Graphics::now, nullptr);
    graphics->frame.reset();
    OGRE_DELETE graphics->root;
    delete graphics;
    OGRE_DELETE log;
}

void Renderer::SetOverlay(std::vector<OverlayBatch> batches) {
    overlay = std::move(batches);
}

void Renderer::Send(Texture& texture) {
    if (isOpen()) Graphics::Use(&texture);
}

void Renderer::SendSoon(Texture& texture) {
    Pin<Texture> next(&texture);
    if (!isOpen() || !readsAhead || !texture.device->stale ||
        std::find(coming.begin(), coming.end(), next) != coming.end())
        return;
    texture.ReadAhead();
    coming.push_back(std::move(next));
}

bool Renderer::hasSentAll() {
    return coming.empty();
}

void Renderer::sendsSoon(bool value) {
    readsAhead = value;
}

// One in each frame: a large one takes a frame's time.
static void SendNext() {
    if (coming.empty() || coming.front()->isReading()) return;
    Renderer::Send(*coming.front());
    coming.pop_front();
}

static void DrawPicture(float part) {
    auto& g = *Graphics::now;
    if (int(g.window->getWidth()) != Screen::width() || int(g.window->getHeight()) != Screen::height()) {
        WindowSize::Set(*g.window, Ogre::uint(Screen::width()), Ogre::uint(Screen::height()));
    }
    g.root->_fireFrameStarted();
    Drawn::Sync();
    if (auto main = Camera::main()) {
        Profile::Timer timer("moon's shadow");
        MoonShadow::Update(main->transform().position());
    }
    if (!Picture::Draw(level, part)) {
        Showing::Finish();
        // Once a preview was drawn and is gone, OGRE takes the window for bound when it isn't: the page would
        // never change again.
        auto& system = *g.root->getRenderSystem();
        system._setViewport(nullptr);
        system._setViewport(g.screen);
        g.screen->clear();
    }
    OverlayDrawing::Draw(overlay, g.screen);
    g.root->_fireFrameRenderingQueued();
    g.root->_fireFrameEnded();
}

void Renderer::Draw() {
    MeshRenderer::NoticeVisible();
    SendNext();
    if (!Graphics::now || !Window::isSeen() || ++framesSince < interval) return;
    framesSince = 0;
    if (!Graphics::now->hasCard) Sharpness::Follow();
    DrawPicture(Sharpness::now());
    // What a driver compiles by takes six megabytes, and two milliseconds to make anew.
    if (std::exchange(Graphics::now->hasCompiled, false)) glReleaseShaderCompiler();
    Showing::Drawn();
}

void Renderer::ShowUntil(std::chrono::steady_clock::time_point end) {
    Showing::TryUntil(end);
    Sharpness::Rests(
        std::max(end - std::chrono::steady_clock::now(), std::chrono::steady_clock::duration::zero()));
}

Pin<Texture> Renderer::TakePicture() {
    if (!Graphics::now) return {};
    DrawPicture(1);  // anew: what is left behind a window once it is shown is nobody's promise
    auto& window = *Graphics::now->window;
    std::vector<uint8_t> pixels(size_t(window.getWidth()) * window.getHeight() * 4);
    Ogre::PixelBox box(window.getWidth(), window.getHeight(), 1, Ogre::PF_BYTE_RGBA, pixels.data());
    window.copyContentsToMemory(Ogre::Box(0, 0, window.getWidth(), window.getHeight()), box,
                                Ogre::RenderTarget::FB_BACK);
    for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    return Texture::Create(int(window.getWidth()), int(window.getHeight()), std::move(pixels));
}

bool Renderer::SavePicture(const std::string& file) {
    auto picture = TakePicture();
    return picture && picture->Save(file);
}

int Renderer::quality() {
    return level;
}
void Renderer::quality(int value) {
    level = std::clamp(value, 0, 2);
}
void Renderer::drawInterval(int frames) {
    interval = std::max(frames, 1);
}
int Renderer::batches() {
    return Picture::batches();
}

std::vector<Renderer::Held> Renderer::textures() {
    std::vector<Held> all;
    if (!Graphics::now) return all;
    auto textures = Ogre::TextureManager::getSingleton().getResourceIterator();
    while (textures.hasMoreElements()) {
        auto resource = textures.getNext();
        auto& texture = static_cast<Ogre::Texture&>(*resource);
        size_t bytes = 0;
        for (Ogre::uint32 level = 0; level <= texture.getNumMipmaps(); level++)
            bytes += Ogre::PixelUtil::getMemorySize(std::max(texture.getWidth() >> level, 1u),
                                                    std::max(texture.getHeight() >> level, 1u), 1,
                                                    texture.getFormat());
        all.push_back({texture.getName() + ", " + std::to_string(texture.getWidth()) + " × " +
                           std::to_string(texture.getHeight()) + " " +
                           Ogre::PixelUtil::getFormatName(texture.getFormat()),
                       bytes});
    }
    for (auto* picture : Texture::Device::all())
        if (auto& pixels = picture->owner.rgba; !pixels.empty())
            all.push_back({"pixels of " + picture->owner.address, pixels.capacity()});
    std::sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.bytes > b.bytes; });
    return all;
}

void AddRenderClasses() {
    Classes::Add<Camera, MeshRenderer, Shape, Hanging, Lamp, Atmosphere, NightSky, ParticleSystem, Trail,
                 SoftShadow, Joined, ScreenEffect, RenderTexture>();
    Assets::AddKind(".png", Texture::Load);
    Assets::AddKind(".mat", Material::Load);
    Assets::AddKind(".paint", PaintedTexture::Load);
}

}  // namespace Engine
