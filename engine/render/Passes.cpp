/*
 * Holds the pictures that the scene is drawn into and brings them to the window through
 * full-screen passes. The quality picks both the picture and the way: 0 enlarges a small one, 1
 * smooths, 2 adds glow. If screen effects are active, the result goes through them in turn before
 * it reaches the window. Canvases are made when first needed and dropped when the size changes, so
 * scene must have been called for a quality before Finish reads that picture.
 */
#include "engine/render/Passes.h"

#include <OgreDepthBuffer.h>

#include "engine/asset/Assets.h"
#include "engine/platform/Screen.h"
#include "engine/render/FullScreen.h"
#include "engine/render/Materials.h"
#include "engine/render/ScreenEffect.h"

namespace Engine {

namespace {

// The viewport stays null for the pictures that scene hands out; MakePassCanvas fills it in.
struct Canvas {  // what a pass draws into
    Ogre::TexturePtr texture;
    Ogre::Viewport* viewport = nullptr;
};

Canvas scenes[3], finished[2], glow, glowAcross, wide, wideAcross;
Ogre::Pass *glowPass, *blurPass, *joinPass, *finalPass, *smoothPass, *enlargePass;
std::map<std::string, Ogre::Pass*> effectPasses;  // by shader; null for the broken ones
// The screen size the canvases are made for, which fits compares with the present one.
int width = 0, height = 0;
int effectsReadyFor = -1;  // this quality

Canvas MakeCanvas(const char* name, float size, Ogre::PixelFormat format = Ogre::PF_FLOAT16_RGBA,
                  Ogre::uint samples = 0) {
    // A side has at least one pixel: 10 pixels at a sixteenth would be 0.625 and become 1.
    auto part = [size](int whole) { return Ogre::uint(std::max(float(whole) * size, 1.0f)); };
    Canvas canvas;
    canvas.texture = Ogre::TextureManager::getSingleton().createManual(
        name, "General", Ogre::TEX_TYPE_2D, part(width), part(height), 0, format, Ogre::TU_RENDERTARGET,
        nullptr, false, samples);
    canvas.texture->getBuffer()->getRenderTarget()->setAutoUpdated(false);
    return canvas;
}

// Into which only passes draw.
Canvas MakePassCanvas(const char* name, float size, Ogre::PixelFormat format = Ogre::PF_FLOAT16_RGBA) {
    Canvas canvas = MakeCanvas(name, size, format);
    auto* target = canvas.texture->getBuffer()->getRenderTarget();
    target->setDepthBufferPool(Ogre::DepthBuffer::POOL_NO_DEPTH);  // as large as the picture itself
    canvas.viewport = target->addViewport(FullScreen::nobody());
    return canvas;
}

// The step is given in pixels of the whole screen, whatever the size of the input. At 1920 wide, 4
// becomes 4/1920, which is one pixel of a canvas with a quarter of the width.
void Run(Ogre::Pass* pass, std::initializer_list<Ogre::TexturePtr> inputs, Ogre::Viewport* into,
         Ogre::Vector2 step) {
    pass->getFragmentProgramParameters()->setNamedConstant("pixel",
                                                           step / Ogre::Vector2(float(width), float(height)));
    FullScreen::Draw(pass, inputs, into);
}

}  // namespace

void Passes::Open() {
    glowPass = FullScreen::MakePass("glow", "Glow.frag", {}, {"scene"});
    blurPass = FullScreen::MakePass("blur", "Blur.frag", {}, {"scene"});
    finalPass = FullScreen::MakePass("final", "Final.frag", {}, {"scene", "glow"});
    joinPass = FullScreen::MakePass("join", "Join.frag", {}, {"scene", "wideGlow"});
    smoothPass = FullScreen::MakePass("smooth", "Smooth.frag", {}, {"scene"});
    enlargePass = FullScreen::MakePass("enlarge", "Enlarge.frag", {}, {"scene"});
    Resize();
}

// Removing the texture from the manager frees its name, under which the next one will be made. The
// emptied canvas tells the makers that it is missing.
static void Drop(Canvas& canvas) {
    if (canvas.texture) Ogre::TextureManager::getSingleton().remove(canvas.texture);
    canvas = {};
}

static void DropCanvases() {
    for (Canvas* canvas : {&scenes[0], &scenes[1], &scenes[2], &finished[0], &finished[1], &glow, &glowAcross,
                           &wide, &wideAcross})
        Drop(*canvas);
}

void Passes::Close() {
    effectPasses.clear();
    // No quality has this number, so the next Finish runs MakeReady again.
    effectsReadyFor = -1;
    DropCanvases();
}

// Only one of them is drawn into, as long as the player doesn't change the quality.
Ogre::RenderTarget* Passes::scene(int quality) {
    // Only a graphics card draws four samples in no time; without them the last pass smooths the edges.
    const Ogre::uint samples = Graphics::now->hasCard ? 4 : 0;
    // The quality is the index and must be 0, 1 or 2. At 0.8, a screen of 1920 by 1080 gets a
    // picture of 1536 by 864.
    auto& picture = scenes[quality];
    if (!picture.texture)
        picture = quality == 0   ? MakeCanvas("smallPicture", 0.8f, Ogre::PF_BYTE_RGBA)
                  : quality == 1 ? MakeCanvas("plainPicture", 1, Ogre::PF_BYTE_RGBA, samples)
                                 : MakeCanvas("scenePicture", 1, Ogre::PF_FLOAT16_RGBA, samples);
    return picture.texture->getBuffer()->getRenderTarget();
}

bool Passes::fits() {
    return width == Screen::width() && height == Screen::height();
}

// Makes nothing itself: the canvases come back at their next use. A target that scene returned
// earlier must be asked for again.
void Passes::Resize() {
    width = Screen::width();
    height = Screen::height();
    DropCanvases();
}

static void MakeGlowCanvases() {
    // One stands for all four, as they are made and dropped together.
    if (glow.texture) return;
    glow = MakePassCanvas("glow", 1 / 4.0f);
    glowAcross = MakePassCanvas("glowAcross", 1 / 4.0f);
    wide = MakePassCanvas("wide", 1 / 16.0f);
    wideAcross = MakePassCanvas("wideAcross", 1 / 16.0f);
}

static void Enlarge(Ogre::Viewport* into, float part) {
    auto& small = scenes[0].texture;
    Ogre::Vector2 size(float(small->getWidth()), float(small->getHeight()));
    // Only this corner of the small picture is used. Of 1536 pixels, a part of 0.7 leaves 1075
    // after rounding down; end is then 1075/1536, and last is 1074.5/1536, the middle of the last
    // pixel drawn.
    Ogre::Vector2 drawn(std::floor(size.x * part), std::floor(size.y * part));
    Ogre::Vector2 end = drawn / size, last = (drawn - 0.5f) / size;
    enlargePass->getFragmentProgramParameters()->setNamedConstant(
        "drawn", Ogre::Vector4(end.x, end.y, last.x, last.y));
    FullScreen::Draw(enlargePass, {small}, into);
}

static void LayPicture(Ogre::Viewport* into, int quality, float part) {
    if (quality == 0) return Enlarge(into, part);
    if (quality == 1) return Run(smoothPass, {scenes[1].texture}, into, {1, 1});
    MakeGlowCanvases();
    // The blur runs across and then down, with a second canvas in between because a pass can't
    // read the one it draws into. The wide glow starts from the finished narrow one, with steps
    // four times as long.
    Run(glowPass, {scenes[2].texture}, glow.viewport, {1, 1});
    Run(blurPass, {glow.texture}, glowAcross.viewport, {4, 0});
    Run(blurPass, {glowAcross.texture}, glow.viewport, {0, 4});
    Run(blurPass, {glow.texture}, wideAcross.viewport, {16, 0});
    Run(blurPass, {wideAcross.texture}, wide.viewport, {0, 16});
    // glowAcross is free again by now, while glow and wide are both being read.
    FullScreen::Draw(joinPass, {glow.texture, wide.texture}, glowAcross.viewport);
    Run(finalPass, {scenes[2].texture, glowAcross.texture}, into, {1, 1});
}

static Ogre::Pass* PassOf(const std::string& shader) {
    // The entry is there, as null, before the pass is made. A shader that fails is thus not tried
    // again each frame.
    auto [entry, isNew] = effectPasses.try_emplace(shader);
    if (isNew)
        entry->second = FullScreen::MakePass("effect " + shader, shader + ".frag", {}, {"scene", "depths"});
    return entry->second;
}

static Ogre::Pass* PassOf(const ScreenEffect& effect) {
    auto* pass = PassOf(effect.shader);
    // The pass outlives the frame, so the values are set anew at each call.
    if (pass)
        for (auto& [name, value] : effect.values)
            pass->getFragmentProgramParameters()->setNamedConstant(
                name, Ogre::Vector4(value.x, value.y, value.z, value.w));
    return pass;
}

static void LayEffects(const std::vector<Ogre::Pass*>& effects, Ogre::Viewport* window, int quality,
                       float part) {
    // One effect needs one canvas, and two or more get by with both. The list must not be empty,
    // or the first canvas might not exist.
    for (size_t i = 0; i < std::min(effects.size(), std::size(finished)); i++)
        if (!finished[i].texture)
            finished[i] = MakePassCanvas(i ? "finishedToo" : "finished", 1, Ogre::PF_BYTE_RGBA);
    LayPicture(finished[0].viewport, quality, part);
    // Without passes nobody wrote down the distances: everything then counts as a metre away.
    auto depths = quality == 2 ? scenes[2].texture : Graphics::Plain("white", 0xffffffff);
    // The two canvases take turns. With three effects, the first reads 0 and draws into 1, the
    // second reads 1 and draws into 0, and the third reads 0 and draws into the window.
    for (size_t i = 0; i < effects.size(); i++)
        FullScreen::Draw(effects[i], {finished[i % 2].texture, depths},
                         i + 1 < effects.size() ? finished[(i + 1) % 2].viewport : window);
}

// A processor that draws holds all of this in the game's own memory. What it made stays in its cache on the
// disk, from where it comes in no time.
static void ForgetEffects() {
    std::erase_if(effectPasses, [](auto& entry) {
        if (entry.second) Ogre::MaterialManager::getSingleton().remove("effect " + entry.first, "General");
        // Null entries stay, so that broken shaders aren't tried again. The others are made anew
        // by PassOf when they are next wanted.
        return entry.second;
    });
    for (auto& canvas : finished) Drop(canvas);
    Materials::DropPrograms();
}

// Each effect once, under the first picture: whoever dies doesn't wait for the look of death.
static void MakeReady(Ogre::Viewport* window, int quality, float part) {
    static const std::string folder = "Shaders/", ending = ".frag";
    for (auto& address : Assets::List(folder)) {
        auto name = address.substr(folder.size());
        // Effects lie in a folder below this one. Glow.frag has no slash in its name and is passed
        // over, like the other programs directly in Shaders.
        if (name.find('/') == name.npos || !name.ends_with(ending)) continue;  // no effect
        if (auto* pass = PassOf(name.substr(0, name.size() - ending.size())))
            LayEffects({pass}, window, quality, part);
    }
}

bool Passes::areReady(int quality) {
    return effectsReadyFor == quality;
}

void Passes::Finish(Ogre::Viewport* window, int quality, float part) {
    // True for the first picture after Open and after each change of quality. What MakeReady
    // leaves in the window is covered by the real picture further down.
    if (std::exchange(effectsReadyFor, quality) != quality) MakeReady(window, quality, part);
    std::vector<Ogre::Pass*> effects;
    for (const ScreenEffect* effect : ScreenEffect::all())
        if (auto* pass = PassOf(*effect)) effects.push_back(pass);
    if (!effects.empty()) return LayEffects(effects, window, quality, part);
    // A canvas in finished shows that effects have been laid since the last clearing, so the work
    // of forgetting isn't repeated each frame.
    if (finished[0].texture && !Graphics::now->hasCard) ForgetEffects();
    LayPicture(window, quality, part);
}

}  // namespace Engine
