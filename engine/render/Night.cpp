#include "engine/render/Night.h"

#include "engine/math/Scalar.h"
#include "engine/object/SceneObject.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawn.h"
#include "engine/render/Lamp.h"
#include "engine/render/Lighting.h"
#include "engine/render/MoonShadow.h"
#include "engine/render/PixelValues.h"
#include "engine/time/Time.h"

namespace Engine {

static struct {
    Ogre::SceneNode *sky = nullptr, *moon = nullptr;
    Ref<Texture> paper, strip;
} night;

static Ogre::TexturePtr FindStrip() {
    return Ogre::TextureManager::getSingleton().getByName("shadowStrip", "General");
}

static void SendStrip() {
    static const std::vector<uint8_t> white(4, 255);
    auto to = FindStrip();
    if (!to) return;
    const Texture* strip = night.strip.Get();
    bool isDrawn = strip && !strip->pixels().empty();
    auto& pixels = isDrawn ? strip->pixels() : white;
    Ogre::uint32 width = isDrawn ? Ogre::uint32(strip->width()) : 1,
                 height = isDrawn ? Ogre::uint32(strip->height()) : 1;
    to->getBuffer()->blitFromMemory(
        Ogre::PixelBox(width, height, 1, Ogre::PF_BYTE_RGBA, const_cast<uint8_t*>(pixels.data())));
}

Ogre::TexturePtr Night::Strip() {
    if (auto found = FindStrip()) return found;
    auto made = Ogre::TextureManager::getSingleton().createManual(
        "shadowStrip", "General", Ogre::TEX_TYPE_2D, 1024, 256, Ogre::MIP_UNLIMITED, Ogre::PF_BYTE_RGBA,
        Ogre::TU_DEFAULT | Ogre::TU_AUTOMIPMAP);
    SendStrip();
    return made;
}

static void MakeSkyMaterial(const char* name, const std::vector<std::string>& defines) {
    auto material = Ogre::MaterialManager::getSingleton().create(name, "General");
    material->removeAllTechniques();
    for (const char* scheme : {"full", "calm", "plain"}) {
        auto* technique = material->createTechnique();
        technique->setSchemeName(scheme);
        auto* pass = technique->createPass();
        auto all = defines;
        if (std::string(scheme) != "full") all.push_back("PLAIN");
        pass->setVertexProgram(Graphics::Program("Surface.vert", {}));
        pass->setFragmentProgram(Graphics::Program("Sky.frag", all));
        pass->createTextureUnitState()->setTexture(Graphics::Plain("moonPaper", 0xffffffff));
        pass->setCullingMode(Ogre::CULL_NONE);
        pass->setDepthWriteEnabled(false);
        auto v = pass->getVertexProgramParameters(), f = pass->getFragmentProgramParameters();
        v->setIgnoreMissingParams(true);
        f->setIgnoreMissingParams(true);
        v->setNamedAutoConstant("worldViewProj", Ogre::GpuProgramParameters::ACT_WORLDVIEWPROJ_MATRIX);
        v->setNamedAutoConstant("world", Ogre::GpuProgramParameters::ACT_WORLD_MATRIX);
        v->addSharedParameters(Graphics::now->frame);
        PixelValues::TellOf(*f);
    }
}

static void Hang(Ogre::ManualObject& shape, Ogre::SceneNode& node, int order) {
    shape.end();
    auto mesh = shape.convertToMesh(shape.getName(), "General");
    // Handed over in every picture: its shader is ready before one looks up.
    mesh->_setBounds(Ogre::AxisAlignedBox::BOX_INFINITE, false);
    auto* entity = Graphics::now->scene->createEntity(mesh);
    entity->setVisibilityFlags(Sky);
    entity->setRenderQueueGroup(Ogre::uint8(Ogre::RENDER_QUEUE_8 + order));
    node.attachObject(entity);
}

// The moon is a square in the sky: for all the rest of it, nobody works on stains of paper.
void Night::Open() {
    MakeSkyMaterial("sky", {});
    MakeSkyMaterial("moon", {"MOON"});
    night.sky = Graphics::now->scene->getRootSceneNode()->createChildSceneNode();
    night.moon = night.sky->createChildSceneNode();
    Ogre::ManualObject dome("dome");
    dome.begin("sky", Ogre::RenderOperation::OT_TRIANGLE_LIST, "General");
    constexpr int around = 24, rise = 12;
    for (int j = 0; j <= rise; j++)
        for (int i = 0; i <= around; i++) {
            float a = 2 * pi * float(i) / around, h = pi * (float(j) / rise - 0.5f);
            Ogre::Vector3 way(std::cos(h) * std::sin(a), std::sin(h), std::cos(h) * std::cos(a));
            dome.position(way * 800);
            dome.normal(way);
            dome.textureCoord(0, 0);
            dome.colour(1, 1, 1, 0);
        }
    for (int j = 0; j < rise; j++)
        for (int i = 0; i < around; i++) {
            Ogre::uint32 a = Ogre::uint32(j * (around + 1) + i), b = a + around + 1;
            dome.quad(a, a + 1, b + 1, b);
        }
    Hang(dome, *night.sky, 0);
    Ogre::ManualObject square("moon");
    square.begin("moon", Ogre::RenderOperation::OT_TRIANGLE_LIST, "General");
    for (int i = 0; i < 4; i++) {
        square.position(i == 0 || i == 3 ? -1.0f : 1.0f, i < 2 ? -1.0f : 1.0f, 0);
        square.normal(0, 0, 1);
        square.textureCoord(0, 0);
        square.colour(1, 1, 1, 0);
    }
    square.quad(0, 1, 2, 3);
    Hang(square, *night.moon, 1);
}

// With its cut edge it is a little wider than its radius, in radians.
static void PlaceMoon(const Ogre::Vector3& way, float radius) {
    constexpr float away = 790;
    night.moon->setPosition(way * away);
    night.moon->setOrientation(Ogre::Vector3::UNIT_Z.getRotationTo(way));
    float size = away * std::tan(std::asin(std::min(radius * 1.03f, 0.99f)));
    night.moon->setScale(size, size, 1);
}

void Night::Close() {
    night = {};
}

static float Seconds() {
    return float(std::fmod(Time::sinceStart(), 3600.0));
}

static void TellView(const Camera& camera) {
    auto& g = *Graphics::now;
    const Transform& at = camera.transform();
    Ogre::Vector3 eye = ToOgre(at.position());
    float half = std::tan(camera.fieldOfView * toRadians / 2);
    night.sky->setPosition(eye);
    g.Set("eye", eye);
    g.Set("viewForward", ToOgre(at.forward()));
    g.Set("viewRight", ToOgre(at.right()) * half * camera.aspect());
    g.Set("viewUp", ToOgre(at.up()) * half);
    g.Set("time", Seconds());
}

// What is the same for the whole picture is worked out here: a processor that draws would do it for every
// pixel.
static void TellAir(const Atmosphere& air, float eyeHeight) {
    using Values = PixelValues;
    Ogre::Vector3 moonLight = ToOgre(air.towardsMoon(air.moonLift));
    Graphics::now->Set("moonLight", moonLight);
    Values::Set(Values::MoonLight, moonLight, air.fogFrom);
    Values::Set(Values::MoonColour, Linear(air.moonColor, air.moonStrength),
                air.fogTo > air.fogFrom ? 1 / (air.fogTo - air.fogFrom) : 0);
    Values::Set(Values::AmbientAbove, Linear(air.above, air.aboveStrength));
    Values::Set(Values::AmbientBelow, Linear(air.below, air.belowStrength));
    float fogHere = air.fogOnGround * std::exp(-air.fogFalloff * std::max(eyeHeight - air.ground, 0.0f));
    Values::Set(Values::Fog, {air.fogEverywhere, fogHere, air.fogFalloff},
                0.34f / std::max(air.moonRadius * air.moonRadius, 1e-6f));
    Ogre::Vector3 haze = Linear(air.haze, air.hazeStrength);
    Values::Set(Values::FogLow, Linear(air.fogLow, air.fogStrength), haze.x);
    Values::Set(Values::FogHigh, Linear(air.fogHigh, air.fogStrength), haze.y);
    Values::Set(Values::MoonSeen, ToOgre(air.towardsMoon()), haze.z);
    Values::Set(Values::Zenith, Linear(air.zenith), Seconds());
}

static void SendPictures(const SkyLook& sky) {
    if (sky.moonPaper && night.paper != sky.moonPaper) {
        night.paper = sky.moonPaper;
        for (auto* technique :
             Ogre::MaterialManager::getSingleton().getByName("moon", "General")->getTechniques())
            technique->getPass(0)->getTextureUnitState(0)->setTexture(Graphics::Use(sky.moonPaper.Get()));
    }
    if (!(night.strip == sky.shadowStrip)) {
        night.strip = sky.shadowStrip;
        SendStrip();
    }
}

void Night::Tell(const Camera& camera) {
    auto own = camera.sceneObject().GetComponent<Atmosphere>();
    const Atmosphere& air = own ? *own : Atmosphere::current();
    TellView(camera);
    // Where a picture has an air of its own, the scene's things shade nothing.
    Graphics::now->Set("shadowRange", own ? Ogre::Vector4::ZERO : MoonShadow::drawnPart());
    TellAir(air, camera.transform().position().y);
    PlaceMoon(ToOgre(air.towardsMoon()), air.moonRadius);
    SendPictures(air);
}

// One flame near by turns its figures.
static const Lamp* TurningFlame(const Vector3& eye) {
    const Lamp* turning = nullptr;
    float nearest = 1e9f;
    for (const Lamp* lamp : Lamp::all()) {
        float away = (lamp->transform().position() - eye).Length();
        if (!lamp->turningShadows || away > nearest || away > lamp->range + 30) continue;
        turning = lamp;
        nearest = away;
    }
    return turning;
}

namespace {
// A flame whose light hangs in the fog.
struct Haze {
    float weight;
    Ogre::Vector3 place, colour;
};
}  // namespace

static void TellHazes(std::vector<Haze>& hazes) {
    std::sort(hazes.begin(), hazes.end(), [](auto& a, auto& b) { return a.weight > b.weight; });
    std::vector<float> places(lampsInFog * 4), colours(lampsInFog * 4);
    size_t count = std::min<size_t>(hazes.size(), lampsInFog);
    for (size_t i = 0; i < count; i++)
        for (size_t k = 0; k < 3; k++)
            places[i * 4 + k] = hazes[i].place[k], colours[i * 4 + k] = hazes[i].colour[k];
    auto& g = *Graphics::now;
    g.frame->setNamedConstant("nearLamps", places.data(), lampsInFog * 4);
    g.frame->setNamedConstant("nearLampColours", colours.data(), lampsInFog * 4);
    g.Set("nearLampCount", float(count));
}

void Night::TellLamps(const Camera& camera, uint32_t layers) {
    Vector3 eye = camera.transform().position(), forward = camera.transform().forward();
    auto* turning = TurningFlame(eye);
    if (turning)
        PixelValues::Set(PixelValues::TurningFlame, ToOgre(turning->transform().position() - eye),
                         float(std::fmod(Time::sinceStart() * 0.012, 1.0)));
    std::vector<Haze> hazes;
    Lighting::Begin(ToOgre(eye), ToOgre(forward));
    size_t number = 0;
    for (const Lamp* lamp : Lamp::all()) {
        number++;
        if (!(LayerBit(lamp->sceneObject().layer) & layers)) continue;
        Vector3 way = lamp->transform().position() - eye;
        Ogre::Vector3 place = ToOgre(lamp->transform().position());
        Ogre::Vector3 colour = Linear(lamp->color, lamp->Strength(Time::sinceStart()) * 0.5f);
        Lighting::Add(number, place, colour, lamp->range, lamp->core);
        PixelValues::SetLamp(number, ToOgre(way), colour, lamp->range, lamp->core, lamp == turning);

        if (!lamp->flame || Vector3::Dot(way, forward) < -lamp->range) continue;
        colour *= (lamp->core > 5 ? 3.2f : 1.5f) / (1 + lamp->core);
        hazes.push_back({(colour.x + colour.y) * lamp->range / (way.SquaredLength() + 20), place, colour});
    }
    TellHazes(hazes);
    Lighting::Tell();
    PixelValues::Send();
}

}  // namespace Engine
