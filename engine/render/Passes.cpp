#include "engine/render/Passes.h"

#include "engine/platform/Screen.h"
#include "engine/render/FullScreen.h"

namespace Engine {

namespace {

struct Canvas {  // what a pass draws into
    Ogre::TexturePtr texture;
    Ogre::Viewport* viewport = nullptr;
};

Canvas scenePicture, smallPicture, glow, glowAcross, wide, wideAcross;
Ogre::Pass *glowPass[3], *blurPass, *finalPass, *enlargePass;
int width = 0, height = 0;

Canvas MakeCanvas(const char* name, float size, Ogre::PixelFormat format = Ogre::PF_FLOAT16_RGBA, Ogre::uint samples = 0) {
    auto part = [size](int whole) { return Ogre::uint(std::max(float(whole) * size, 1.0f)); };
    Canvas canvas;
    canvas.texture = Ogre::TextureManager::getSingleton().createManual(name, "General", Ogre::TEX_TYPE_2D, part(width), part(height), 0, format,
                                                                       Ogre::TU_RENDERTARGET, nullptr, false, samples);
    canvas.texture->getBuffer()->getRenderTarget()->setAutoUpdated(false);
    return canvas;
}

// Into which only passes draw.
Canvas MakeGlowCanvas(const char* name, float size) {
    Canvas canvas = MakeCanvas(name, size);
    canvas.viewport = canvas.texture->getBuffer()->getRenderTarget()->addViewport(FullScreen::nobody());
    return canvas;
}

void Run(Ogre::Pass* pass, std::initializer_list<Ogre::TexturePtr> inputs, Ogre::Viewport* into, Ogre::Vector2 step) {
    pass->getFragmentProgramParameters()->setNamedConstant("pixel", step / Ogre::Vector2(float(width), float(height)));
    FullScreen::Draw(pass, inputs, into);
}

}  // namespace

void Passes::Open() {
    glowPass[1] = FullScreen::MakePass("glowCalm", "Glow.frag", {}, 1);
    glowPass[2] = FullScreen::MakePass("glowFull", "Glow.frag", {"CONTACT"}, 1);
    blurPass = FullScreen::MakePass("blur", "Blur.frag", {}, 1);
    finalPass = FullScreen::MakePass("final", "Final.frag", {}, 3);
    enlargePass = FullScreen::MakePass("enlarge", "Copy.frag", {}, 1);
    Resize();
}

void Passes::Close() {
    for (Canvas* canvas : {&scenePicture, &smallPicture, &glow, &glowAcross, &wide, &wideAcross}) *canvas = {};
}

Ogre::RenderTarget* Passes::scene() { return scenePicture.texture->getBuffer()->getRenderTarget(); }

Ogre::RenderTarget* Passes::smallScene() { return smallPicture.texture->getBuffer()->getRenderTarget(); }

void Passes::Enlarge(Ogre::Viewport* window) { FullScreen::Draw(enlargePass, {smallPicture.texture}, window); }

bool Passes::fits() { return width == Screen::width() && height == Screen::height(); }

void Passes::Resize() {
    width = Screen::width();
    height = Screen::height();
    for (Canvas* canvas : {&scenePicture, &smallPicture, &glow, &glowAcross, &wide, &wideAcross}) {
        if (canvas->texture) Ogre::TextureManager::getSingleton().remove(canvas->texture);
        *canvas = {};
    }
    // Only a graphics card draws four samples in no time; without them the final pass smooths the edges.
    scenePicture = MakeCanvas("scenePicture", 1, Ogre::PF_FLOAT16_RGBA, Graphics::now->hasCard ? 4 : 0);
    smallPicture = MakeCanvas("smallPicture", 0.8f, Ogre::PF_BYTE_RGBA);
    glow = MakeGlowCanvas("glow", 1 / 4.0f);
    glowAcross = MakeGlowCanvas("glowAcross", 1 / 4.0f);
    wide = MakeGlowCanvas("wide", 1 / 16.0f);
    wideAcross = MakeGlowCanvas("wideAcross", 1 / 16.0f);
}

void Passes::Finish(Ogre::Viewport* window, int quality) {
    Run(glowPass[quality], {scenePicture.texture}, glow.viewport, {1, 1});
    Run(blurPass, {glow.texture}, glowAcross.viewport, {4, 0});
    Run(blurPass, {glowAcross.texture}, glow.viewport, {0, 4});
    Run(blurPass, {glow.texture}, wideAcross.viewport, {16, 0});
    Run(blurPass, {wideAcross.texture}, wide.viewport, {0, 16});
    Run(finalPass, {scenePicture.texture, glow.texture, wide.texture}, window, {1, 1});
}

}  // namespace Engine
