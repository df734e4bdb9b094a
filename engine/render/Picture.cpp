#include "engine/render/Picture.h"

#include <optional>
#include <unordered_map>

#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawn.h"
#include "engine/render/FullScreen.h"
#include "engine/render/LiveShapes.h"
#include "engine/render/Materials.h"
#include "engine/render/Night.h"
#include "engine/render/Passes.h"
#include "engine/render/ScreenEffect.h"
#include "engine/render/Showing.h"
#include "engine/render/Walls.h"

namespace Engine {

namespace {

struct View {
    Ogre::Camera* camera = nullptr;
    Ogre::SceneNode* node = nullptr;
    Ogre::Viewport* viewport = nullptr;
    Pin<RenderTexture> texture;  // stays as long as there is a viewport on it
};
std::unordered_map<Camera*, View> views;
int batchCount = 0;

void DropViewport(View& view) {
    if (view.viewport) view.viewport->getTarget()->removeViewport(view.viewport->getZOrder());
    view.viewport = nullptr;
    view.texture = nullptr;
}

// Sees what no wall hides.
struct BeforeWalls : Ogre::Frustum {
    const Ogre::Camera& camera;
    explicit BeforeWalls(const Ogre::Camera& camera) : camera(camera) {}
    bool isVisible(const Ogre::AxisAlignedBox& box, Ogre::FrustumPlane* by) const override {
        return camera.Ogre::Frustum::isVisible(box, by) && !Walls::Hide(box);
    }
    bool isVisible(const Ogre::Sphere& ball, Ogre::FrustumPlane* by) const override {
        return camera.Ogre::Frustum::isVisible(ball, by);
    }
};

uint32_t LayersOf(const Camera& camera) {
    uint32_t mask = 0;
    for (int layer = 0; layer < 32; layer++)
        if (camera.Draws(Layers::NameOf(layer))) mask |= LayerBit(layer);
    return mask;
}

View& ViewOf(Camera& camera, Ogre::RenderTarget& target) {
    View& view = views[&camera];
    if (!view.camera) {
        static int count = 0;
        auto& scene = *Graphics::now->scene;
        view.camera = scene.createCamera("camera" + std::to_string(count++));
        view.node = scene.getRootSceneNode()->createChildSceneNode();
        view.node->attachObject(view.camera);
    }
    if (!view.viewport || view.viewport->getTarget() != &target) {
        static int order = 0;
        DropViewport(view);
        view.texture = camera.target;
        view.viewport = target.addViewport(view.camera, order++);
        view.viewport->setOverlaysEnabled(false);
    }
    return view;
}

void Place(const Camera& camera, View& view) {
    const Transform& at = camera.transform();
    view.node->setPosition(ToOgre(at.position()));
    view.node->setOrientation(ToOgre(at.rotation()));
    float near = std::max(camera.nearPlane, 0.001f);  // OGRE refuses what nobody can see by
    view.camera->setFOVy(Ogre::Degree(std::clamp(camera.fieldOfView, 1.0f, 170.0f)));
    view.camera->setNearClipDistance(near);
    view.camera->setFarClipDistance(std::max(camera.farPlane, near * 2));
    view.camera->setAspectRatio(std::clamp(camera.aspect(), 0.01f, 100.0f));
}

// An overlay keeps the picture and has a depth of its own.
void ClearBefore(const Camera& camera, Ogre::Viewport& viewport, int quality) {
    viewport.setClearEveryFrame(true, camera.overlay ? Ogre::FBT_DEPTH : Ogre::FBT_COLOUR | Ogre::FBT_DEPTH);
    bool isTransparent = camera.target && camera.target->transparent;
    float opaque = quality == 2 ? 1000 : 1;  // there opacity holds the depth
    viewport.setBackgroundColour(Ogre::ColourValue(0, 0, 0, isTransparent ? 0 : opaque));
}

// What is laid over the world stands in its light.
void TellLight(const Camera& camera, uint32_t layers) {
    Night::Tell(camera);
    if (auto main = Camera::main(); main && camera.overlay) layers |= LayersOf(*main);
    Night::TellLamps(camera, layers);
}

void DrawOne(Camera& camera, Ogre::RenderTarget& target, int quality, float part = 1) {
    View& view = ViewOf(camera, target);
    if (view.viewport->getWidth() != part) view.viewport->setDimensions(0, 0, part, part);
    Place(camera, view);
    ClearBefore(camera, *view.viewport, quality);

    const uint32_t layers = LayersOf(camera);
    const bool isTransparent = camera.target && camera.target->transparent,
               hasSky = !camera.overlay && !isTransparent,
               hasHalos = quality < 2 && !camera.overlay && !camera.target;
    uint32_t seen = layers;
    if (hasSky) seen |= Sky;
    if (hasHalos) seen |= Halos;
    view.viewport->setVisibilityMask(seen);
    TellLight(camera, layers);
    view.viewport->setMaterialScheme(Materials::Scheme(quality));
    LiveShapes::Lay(camera, layers, hasHalos);
    std::optional<BeforeWalls> open;
    if (!camera.target && !camera.overlay) {
        Walls::Begin(*view.camera);
        Drawn::TellWalls(layers);
        view.camera->setCullingFrustum(&open.emplace(*view.camera));
    }
    if (&target == Graphics::now->window) Showing::Finish();
    target._beginUpdate();
    target._updateViewport(view.viewport);
    if (!camera.target) Materials::MakeReady(quality, *view.viewport, true);
    target._endUpdate();
    view.camera->setCullingFrustum(nullptr);
    if (!camera.target) batchCount += view.viewport->_getNumRenderedBatches();
}

// Behind a loading screen there is time for what the first picture would have to wait for.
void Prepare(int quality) {
    if (Materials::areReady()) return;
    constexpr int order = -1;  // views count from 0 on
    Ogre::RenderTarget& target = *Passes::scene(quality);
    auto& unseen = target.hasViewportWithZOrder(order) ? *target.getViewportByZOrder(order)
                                                       : *target.addViewport(FullScreen::nobody(), order);
    unseen.setVisibilityMask(0);
    unseen.setMaterialScheme(Materials::Scheme(quality));
    target._updateViewport(&unseen);
    Materials::MakeReady(quality, unseen, false);
}

}  // namespace

bool Picture::Draw(int quality, float part) {
    batchCount = 0;
    static int chosen = quality;
    if (chosen != quality) Materials::Leave(std::exchange(chosen, quality));
    if (!Passes::fits()) {
        for (auto& [camera, view] : views)
            if (!view.texture) DropViewport(view);
        Passes::Resize();
    }
    std::vector<Camera*> cameras = Camera::all();
    for (Camera* camera : cameras)
        if (camera->target) DrawOne(*camera, *Graphics::Target(*camera->target), 0);
    Ref<Camera> main = Camera::main();
    if (!main) return Prepare(quality), false;

    Ogre::RenderTarget& window = *Graphics::now->window;
    if (!main->postProcessing) quality = 0;
    // A card needs no smaller picture, and so none at all where nothing follows.
    const bool isDirect =
        quality == 0 && (!main->postProcessing || (Graphics::now->hasCard && ScreenEffect::all().empty() &&
                                                   Passes::areReady(quality)));
    Ogre::RenderTarget& target = isDirect ? window : *Passes::scene(quality);
    if (isDirect || quality > 0) part = 1;
    DrawOne(*main, target, quality, part);
    std::vector<Camera*> after;  // those that want to stay as they are
    for (Camera* camera : cameras) {
        if (!camera->overlay || camera->target) continue;
        if (camera->postProcessing || &target == &window)
            DrawOne(*camera, target, quality, part);
        else
            after.push_back(camera);
    }
    if (&target != &window) {
        Night::Tell(*main);  // an overlay may have looked from elsewhere
        Night::TellLamps(*main, LayersOf(*main));
        target.swapBuffers();
        Passes::Finish(Graphics::now->screen, quality, part);
    }
    for (Camera* camera : after) DrawOne(*camera, window, 0);
    return true;
}

void Picture::Forget(Camera& camera) {
    auto found = views.find(&camera);
    if (found == views.end()) return;
    if (Graphics::now) {
        auto& view = found->second;
        const Pin<RenderTexture> texture = view.texture;
        DropViewport(view);
        if (texture && std::none_of(views.begin(), views.end(),
                                    [&](auto& other) { return other.second.texture == texture; }))
            Graphics::LetGo(*texture);
        Graphics::now->scene->destroyCamera(view.camera);
        Graphics::now->scene->destroySceneNode(view.node);
    }
    views.erase(found);
}

void Picture::Clear() {
    for (auto& [camera, view] : views) DropViewport(view);
    views.clear();
}

int Picture::batches() {
    return batchCount;
}

}  // namespace Engine
