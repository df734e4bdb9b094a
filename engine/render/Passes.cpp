#include "engine/render/Passes.h"

#include "engine/platform/Screen.h"
#include "engine/render/FullScreen.h"

namespace Engine {

namespace {

struct Canvas {  // what a pass draws into
    Ogre::TexturePtr texture;
    Ogre::Viewport* viewport = nullptr;
};

enum Size { Whole = 1, Quarter = 4, Sixteenth = 16 };

Canvas scenePicture, glow, glowAcross, wide, wideAcross;
Ogre::Pass *glowPass[3], *blurPass, *finalPass;
int width = 0, height = 0;

Canvas MakeCanvas(const char* name, Size size, Ogre::uint samples = 0) {
    auto part = [size](int whole) { return Ogre::uint(std::max(whole / int(size), 1)); };
    Canvas canvas;
    canvas.texture = Ogre::TextureManager::getSingleton().createManual(name, "General", Ogre::TEX_TYPE_2D, part(width), part(height), 0,
                                                                       Ogre::PF_FLOAT16_RGBA, Ogre::TU_RENDERTARGET, nullptr, false, samples);
    auto* target = canvas.texture->getBuffer()->getRenderTarget();
    target->setAutoUpdated(false);
    if (size != Whole) canvas.viewport = target->addViewport(FullScreen::nobody());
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
    Resize();
}

void Passes::Close() {
    for (Canvas* canvas : {&scenePicture, &glow, &glowAcross, &wide, &wideAcross}) *canvas = {};
}

Ogre::RenderTarget* Passes::scene() { return scenePicture.texture->getBuffer()->getRenderTarget(); }

bool Passes::fits() { return width == Screen::width() && height == Screen::height(); }

void Passes::Resize() {
    width = Screen::width();
    height = Screen::height();
    for (Canvas* canvas : {&scenePicture, &glow, &glowAcross, &wide, &wideAcross}) {
        if (canvas->texture) Ogre::TextureManager::getSingleton().remove(canvas->texture);
        *canvas = {};
    }
    // Only a graphics card draws four samples in no time; without them the final pass smooths the edges.
    scenePicture = MakeCanvas("scenePicture", Whole, Graphics::now->hasCard ? 4 : 0);
    glow = MakeCanvas("glow", Quarter);
    glowAcross = MakeCanvas("glowAcross", Quarter);
    wide = MakeCanvas("wide", Sixteenth);
    wideAcross = MakeCanvas("wideAcross", Sixteenth);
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
