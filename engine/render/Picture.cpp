#include "engine/render/Picture.h"

#include <OgreScriptCompiler.h>

#include <unordered_map>

#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Materials.h"
#include "engine/render/Night.h"

namespace Engine {

struct View {
    Ogre::Camera* camera = nullptr;
    Ogre::SceneNode* node = nullptr;
    Ogre::RenderTarget* target = nullptr;
    Ogre::Viewport* viewport = nullptr;
    int quality = -1;
};
static std::unordered_map<Camera*, View> views;

static void MakePass(const std::string& name, const char* shader, std::vector<std::string> defines, int inputs) {
    auto material = Ogre::MaterialManager::getSingleton().create(name, "General");
    auto* pass = material->getTechnique(0)->getPass(0);
    pass->setVertexProgram(Graphics::Program("Screen.vert", {}));
    pass->setFragmentProgram(Graphics::Program(shader, defines));
    pass->setDepthCheckEnabled(false);
    pass->setDepthWriteEnabled(false);
    pass->setCullingMode(Ogre::CULL_NONE);
    for (int i = 0; i < inputs; i++) {
        auto* unit = pass->createTextureUnitState();
        unit->setTextureAddressingMode(Ogre::TextureUnitState::TAM_CLAMP);
        unit->setTextureFiltering(i == 0 && inputs == 3 ? Ogre::TFO_NONE : Ogre::TFO_BILINEAR);
    }
    pass->getVertexProgramParameters()->setNamedAutoConstant("worldViewProj", Ogre::GpuProgramParameters::ACT_WORLDVIEWPROJ_MATRIX);
    auto f = pass->getFragmentProgramParameters();
    f->setIgnoreMissingParams(true);
    int sampler = 0;
    for (const char* input : {"scene", "glow", "wideGlow"}) f->setNamedConstant(input, sampler++);
    f->addSharedParameters(Graphics::now->frame);
}

// The size of a pixel, and the way of the blurs, follow the window.
static void TellSizes() {
    Ogre::Vector2 pixel(1.0f / float(Screen::width()), 1.0f / float(Screen::height()));
    struct Pass { const char* name; float x, y; };
    for (auto& pass : {Pass{"glowFull", 1, 1}, {"glowCalm", 1, 1}, {"final", 1, 1}, {"blurAcross", 4, 0}, {"blurDown", 0, 4},
                       {"blurWideAcross", 16, 0}, {"blurWideDown", 0, 16}})
        Ogre::MaterialManager::getSingleton().getByName(pass.name, "General")->getTechnique(0)->getPass(0)->getFragmentProgramParameters()
            ->setNamedConstant("pixel", pixel * Ogre::Vector2(pass.x, pass.y));
}

void Picture::MakePasses() {
    MakePass("glowFull", "Glow.frag", {"CONTACT"}, 1);
    MakePass("glowCalm", "Glow.frag", {}, 1);
    for (const char* blur : {"blurAcross", "blurDown", "blurWideAcross", "blurWideDown"}) MakePass(blur, "Blur.frag", {}, 1);
    MakePass("final", "Final.frag", {}, 3);
    TellSizes();
    for (std::string scheme : {"Full", "Calm"}) {
        std::string script = "compositor " + scheme + R"( { technique {
            texture scene target_width target_height PF_FLOAT16_RGBA no_fsaa
            texture near target_width_scaled 0.25 target_height_scaled 0.25 PF_FLOAT16_RGBA no_fsaa
            texture across target_width_scaled 0.25 target_height_scaled 0.25 PF_FLOAT16_RGBA no_fsaa
            texture wide target_width_scaled 0.0625 target_height_scaled 0.0625 PF_FLOAT16_RGBA no_fsaa
            texture wideAcross target_width_scaled 0.0625 target_height_scaled 0.0625 PF_FLOAT16_RGBA no_fsaa
            target scene { input none  pass clear { colour_value 0 0 0 1000 }  pass render_scene { } }
            target near { input none  pass render_quad { material glow)" + scheme + R"(  input 0 scene } }
            target across { input none  pass render_quad { material blurAcross  input 0 near } }
            target near { input none  pass render_quad { material blurDown  input 0 across } }
            target wideAcross { input none  pass render_quad { material blurWideAcross  input 0 near } }
            target wide { input none  pass render_quad { material blurWideDown  input 0 wideAcross } }
            target_output { input none  pass render_quad { material final  input 0 scene  input 1 near  input 2 wide } }
        } })";
        for (size_t at = 0; (at = script.find("  ", at)) != script.npos;) {  // the compiler wants a line for each of these
            bool betweenWords = script[at + 2] != ' ' && at && script[at - 1] != '\n' && script[at - 1] != ' ';
            if (betweenWords) script.replace(at, 2, "\n");
            else at++;
        }
        Ogre::DataStreamPtr stream(OGRE_NEW Ogre::MemoryDataStream(script.data(), script.size()));
        Ogre::ScriptCompilerManager::getSingleton().parseScript(stream, "General");
    }
}

static uint32_t LayersOf(const Camera& camera) {
    uint32_t mask = Sky;
    for (int layer = 0; layer < 32; layer++) {
        bool seen = camera.layers.empty() || std::find(camera.layers.begin(), camera.layers.end(), Layers::NameOf(layer)) != camera.layers.end();
        if (seen) mask |= LayerBit(layer);
    }
    return mask;
}

static void Attach(Camera& camera, View& view, int quality) {
    auto& g = *Graphics::now;
    if (!view.camera) {
        static int count = 0;
        view.camera = g.scene->createCamera("camera" + std::to_string(count++));
        view.node = g.scene->getRootSceneNode()->createChildSceneNode();
        view.node->attachObject(view.camera);
    }
    Ogre::RenderTarget* target = camera.target ? Graphics::Target(*camera.target) : g.window;
    if (view.target != target) {
        static int order = 0;
        view.target = target;
        view.viewport = target->addViewport(view.camera, order++);
        view.viewport->setOverlaysEnabled(false);
        view.quality = -1;
    }
    bool plain = camera.target || !camera.postProcessing;
    quality = plain ? 0 : quality;
    if (view.quality == quality) return;
    auto& compositors = Ogre::CompositorManager::getSingleton();
    compositors.removeCompositorChain(view.viewport);
    view.viewport->setMaterialScheme(Materials::schemes[quality]);
    if (quality > 0) {
        const char* name = quality == 2 ? "Full" : "Calm";
        compositors.addCompositor(view.viewport, name);
        compositors.setCompositorEnabled(view.viewport, name, true);
    }
    view.quality = quality;
}

void Picture::Draw(Camera& camera, int quality) {
    View& view = views[&camera];
    Attach(camera, view, quality);
    const Transform& at = camera.transform();
    view.node->setPosition(ToOgre(at.position()));
    view.node->setOrientation(ToOgre(at.rotation()));
    view.camera->setFOVy(Ogre::Degree(camera.fieldOfView));
    view.camera->setNearClipDistance(camera.nearPlane);
    view.camera->setFarClipDistance(camera.farPlane);
    view.camera->setAspectRatio(camera.aspect());
    view.viewport->setVisibilityMask(LayersOf(camera));
    bool clear = camera.target && camera.target->transparent;
    view.viewport->setBackgroundColour(Ogre::ColourValue(0, 0, 0, clear ? 0.0f : 1.0f));
    Night::Tell(camera);
    Night::TellLamps(at.position(), at.forward());
    view.target->_beginUpdate();
    view.target->_updateViewport(view.viewport);
    view.target->_endUpdate();
}

void Picture::Forget(Camera& camera) {
    auto found = views.find(&camera);
    if (found == views.end()) return;
    if (Graphics::now) {
        auto& view = found->second;
        Ogre::CompositorManager::getSingleton().removeCompositorChain(view.viewport);
        view.target->removeViewport(view.viewport->getZOrder());
        Graphics::now->scene->destroyCamera(view.camera);
        Graphics::now->scene->destroySceneNode(view.node);
    }
    views.erase(found);
}

void Picture::Resized() {
    TellSizes();
    for (auto& [camera, view] : views) view.quality = -1;  // the passes take the new size
}

void Picture::Clear() { views.clear(); }

}  // namespace Engine
