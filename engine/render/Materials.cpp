#include "engine/render/Materials.h"

#include <malloc.h>

#include <chrono>
#include <unordered_map>

#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
#include "engine/object/Log.h"
#include "engine/render/Company.h"
#include "engine/render/Corner.h"
#include "engine/render/Drawn.h"
#include "engine/render/Night.h"
#include "engine/render/PixelValues.h"
#include "engine/time/Profile.h"

namespace Engine {

Pin<Asset> Material::Load(const std::string& address, const std::filesystem::path& file) {
    auto text = std::make_shared<const std::string>(Assets::ReadText(file));
    auto material = New<Material>();
    Reader reader(address, text);
    ReadFields(reader, ParseAuthored(*text), *material);
    return material;
}

constexpr const char* schemes[] = {"plain", "calm", "full"};

const char* Materials::Scheme(int quality) {
    return schemes[quality];
}

struct Made {
    Pin<Material> source;
    Ogre::MaterialPtr materials[2][2][2];  // by their needs
};
static std::unordered_map<ObjectHandle*, Made> made;
static std::unordered_map<const Ogre::Material*, std::pair<Material*, Materials::Needs>> sources;
static std::vector<Ogre::MaterialPtr> fresh;  // no picture has shown them yet
static int listedFor = -1, readyFor = -1;     // qualities: all kinds are known, and were drawn

static bool IsWet(const Material& m) {
    return m.gloss > 0.6f && m.texture;
}

// Without highlights bumps are seen on wet stones only.
static bool IsBumpy(const Material& m, int quality) {
    return m.texture && m.texture->normals && (quality == 2 || (quality == 1 && IsWet(m)));
}

// Each set of defines is one more shader, which takes a tenth of a second to make and more than a megabyte to
// keep. So what costs little for each pixel comes together, and does nothing where it isn't wanted.
static void ChoosePrograms(Ogre::Pass& pass, const Material& m, int quality, Materials::Needs needs) {
    const bool isSheet = m.surface == Surface::Sheet, full = quality == 2;
    const bool thin = m.twoSided || m.translucency > 0 || m.metal || needs.touched;
    // Metal, lights, stains and what walks about cover little of a picture.
    const bool touched = needs.touched || m.metal || m.surface != Surface::Solid || (thin && needs.joined);
    std::vector<std::string> vertex, fragment;
    if (m.sway || (thin && m.surface == Surface::Solid && !m.metal)) vertex.push_back("SWAY");
    if (needs.joined) vertex.push_back("JOINED " + std::to_string(3 * Company::mostParts));
    if (!full) fragment.push_back("PLAIN");
    if (isSheet) {
        if (m.fogged) fragment.push_back("FOGGED");
    } else {
        if (needs.turning && quality > 0) fragment.push_back("TURNING");
        if (touched) fragment.push_back("TOUCHED");
        if (m.surface == Surface::Cut) fragment.push_back("CUT");
        if (m.surface == Surface::Glow) fragment.push_back("GLOW");
        if (thin) fragment.push_back("THIN");
        if (m.metal) fragment.push_back("METAL");
        if (IsBumpy(m, quality)) fragment.push_back("BUMP");
        if (full && m.gloss > 0.25f) fragment.push_back("SHINE");
        if (!full && IsWet(m)) fragment.push_back("MOONPATH");
    }
    pass.setVertexProgram(Graphics::Program("Surface.vert", vertex));
    pass.setFragmentProgram(Graphics::Program(isSheet ? "Sheet.frag" : "Surface.frag", fragment));
}

// In the order of the samplers' names in TellPrograms.
static void GiveTextures(Ogre::Pass& pass, const Material& m, int quality) {
    auto unit = [&](Ogre::TexturePtr texture, Ogre::TextureFilterOptions filter, bool wrap) {
        auto* state = pass.createTextureUnitState();
        state->setTexture(texture);
        state->setTextureFiltering(filter);
        if (!wrap) state->setTextureAddressingMode(Ogre::TextureUnitState::TAM_CLAMP);
    };
    // A processor pays a tenth of the picture for a difference that nobody finds.
    auto smooth = quality > 0 && Graphics::now->hasCard ? Ogre::TFO_TRILINEAR : Ogre::TFO_BILINEAR;
    // Sheets never repeat theirs: a processor that draws makes all shaders drawn after such a one once more.
    const bool isSheet = m.surface == Surface::Sheet;
    unit(Graphics::Use(m.texture.Get(), {.rounded = true}), smooth, m.repeat && !isSheet);
    if (isSheet) return;
    unit(IsBumpy(m, quality) ? Graphics::Use(m.texture->normals.Get(), {.halved = true, .rounded = true})
                             : Graphics::Plain("flat", 0x8080ffff),
         smooth, m.repeat);
    unit(Ogre::TextureManager::getSingleton().getByName("moonShadow", "General"), Ogre::TFO_NONE, true);
    unit(quality > 0 ? Night::Strip() : Graphics::Plain("white", 0xffffffff), Ogre::TFO_BILINEAR, true);
}

static void TellPrograms(Ogre::Pass& pass, const Material& m, Materials::Needs needs) {
    using Auto = Ogre::GpuProgramParameters;
    auto v = pass.getVertexProgramParameters(), f = pass.getFragmentProgramParameters();
    v->setIgnoreMissingParams(true);
    f->setIgnoreMissingParams(true);
    v->setNamedAutoConstant("worldViewProj", Auto::ACT_WORLDVIEWPROJ_MATRIX);
    v->setNamedAutoConstant("world", Auto::ACT_WORLD_MATRIX);
    v->setNamedConstant("sway", m.sway ? 0.12f : 0.0f);
    if (needs.joined) {
        v->setNamedAutoConstant("parts", Auto::ACT_WORLD_MATRIX_ARRAY_3x4);
        v->setNamedAutoConstant("viewProj", Auto::ACT_VIEWPROJ_MATRIX);
    }
    v->addSharedParameters(Graphics::now->frame);
    int sampler = 0;
    for (const char* name : {"picture", "normals", "moonShadow", "shadowStrip"})
        f->setNamedConstant(name, sampler++);
    PixelValues::TellOf(*f);
    f->setNamedConstant("substance", Ogre::Vector4(m.gloss, m.translucency, m.rim, m.glow));
    f->setNamedAutoConstant("tint", Auto::ACT_CUSTOM, 0);
    f->setNamedAutoConstant("effect", Auto::ACT_CUSTOM, 1);
}

static void FillPass(Ogre::Pass& pass, const Material& m, int quality, Materials::Needs needs) {
    const bool isSheet = m.surface == Surface::Sheet;
    ChoosePrograms(pass, m, quality, needs);
    if (m.twoSided || isSheet) {
        pass.setCullingMode(Ogre::CULL_NONE);
        pass.setManualCullingMode(Ogre::MANUAL_CULL_NONE);
    }
    if (isSheet) {  // the target's opacity holds the depth: keep it
        pass.setSeparateSceneBlending(Ogre::SBF_SOURCE_ALPHA,
                                      m.additive ? Ogre::SBF_ONE : Ogre::SBF_ONE_MINUS_SOURCE_ALPHA,
                                      Ogre::SBF_ZERO, Ogre::SBF_ONE);
        pass.setDepthWriteEnabled(false);
        pass.setDepthCheckEnabled(!m.shinesThrough);
    }
    GiveTextures(pass, m, quality);
    TellPrograms(pass, m, needs);
}

namespace {

struct OnDemand : Ogre::MaterialManager::Listener {
    Ogre::Technique* handleSchemeNotFound(unsigned short, const Ogre::String& scheme,
                                          Ogre::Material* material, unsigned short,
                                          const Ogre::Renderable*) override {
        auto source = sources.find(material);
        auto* known = std::find(std::begin(schemes), std::end(schemes), scheme);
        if (source == sources.end() || known == std::end(schemes)) return nullptr;
        auto* technique = material->createTechnique();
        technique->setSchemeName(scheme);
        FillPass(*technique->createPass(), *source->second.first, int(known - schemes),
                 source->second.second);
        material->compile();
        technique->_load();
        return technique;
    }
} onDemand;

}  // namespace

void Materials::DropPrograms() {
    auto& system = *Graphics::now->root->getRenderSystem();
    system.unbindGpuProgram(Ogre::GPT_VERTEX_PROGRAM);
    system.unbindGpuProgram(Ogre::GPT_FRAGMENT_PROGRAM);
    Ogre::HighLevelGpuProgramManager::getSingleton().removeUnreferencedResources();
}

template <class Each>
static void ForEach(const Made& entry, Each each) {
    for (auto& byTurning : entry.materials)
        for (auto& byJoined : byTurning)
            for (auto& material : byJoined)
                if (material) each(material);
}

namespace {

// One corner thrice, with all that a vertex program asks for.
struct Spot : Ogre::SimpleRenderable {
    Ogre::VertexData vertices;

    Spot() {
        Corner::Send(std::vector<Corner>(3, {{0, 0, 0}, {0, 1, 0}, {}, Color()}), vertices);
        Drawn::SetValues(*this, {1, 1, 1, 1}, {0, 0, 1, 0});
    }
    void getRenderOperation(Ogre::RenderOperation& operation) override {
        operation.vertexData = &vertices;
        operation.operationType = Ogre::RenderOperation::OT_TRIANGLE_LIST;
        operation.useIndexes = false;
    }
    void getWorldTransforms(Ogre::Matrix4* at) const override { *at = Ogre::Matrix4::IDENTITY; }
    Ogre::Real getBoundingRadius() const override { return 0; }
    Ogre::Real getSquaredViewDepth(const Ogre::Camera*) const override { return 0; }
};

// The same as puppets have it.
std::unique_ptr<Ogre::ManualObject> MakeJoinedSpot() {
    auto spot = std::make_unique<Ogre::ManualObject>("spot");
    spot->begin("BaseWhite", Ogre::RenderOperation::OT_TRIANGLE_LIST, "General");
    spot->position(0, 0, 0);
    spot->normal(0, 1, 0);
    spot->textureCoord(0, 0);
    spot->textureCoord(0);
    spot->colour(1, 1, 1, 1);
    spot->triangle(0, 0, 0);
    Drawn::SetValues(*spot->end(), {1, 1, 1, 1}, {0, 0, 1, 0});
    return spot;
}

struct Spots {
    Spot single;
    std::unique_ptr<Ogre::ManualObject> joined = MakeJoinedSpot();

    Ogre::Renderable* For(Materials::Needs needs) {
        return needs.joined ? joined->getSections()[0] : static_cast<Ogre::Renderable*>(&single);
    }
};
std::unique_ptr<Spots> spots;

}  // namespace

// Monsters, blows and sparks come without notice: whatever they are made of, their shader is one of these.
static void KnowAllKinds() {
    auto texture = Texture::Create(4, 4, {}, true);
    auto know = [&](Surface surface, auto change) {
        auto material = New<Material>();
        material->surface = surface;
        material->texture = texture;
        change(*material);
        for (bool joined : {false, true})
            if (!joined || surface == Surface::Solid || surface == Surface::Glow)
                Materials::UseTouchable(material.Get(), {false, false, joined});
    };
    know(Surface::Solid, [](Material&) {});
    know(Surface::Solid, [](Material& paper) { paper.twoSided = true; });
    know(Surface::Solid, [](Material& blade) { blade.metal = true; });
    know(Surface::Glow, [](Material& lantern) { lantern.twoSided = true; });
    know(Surface::Cut, [](Material& stain) { stain.twoSided = true, stain.repeat = false; });
    know(Surface::Sheet, [](Material&) {});
    know(Surface::Sheet, [](Material& spark) { spark.additive = true; });
    know(Surface::Sheet, [](Material& glimmer) { glimmer.shinesThrough = true; });
}

// Whether its pictures are read; other cores do that. One after the other, as a painting and its bumps lie in
// one file.
static bool IsRead(const Ogre::MaterialPtr& material, int quality) {
    auto& source = *sources.at(material.get()).first;
    if (!source.texture) return true;
    source.texture->ReadAhead();
    if (source.texture->isReading()) return false;
    if (!IsBumpy(source, quality) || source.surface == Surface::Sheet) return true;
    source.texture->normals->ReadAhead();
    return !source.texture->normals->isReading();
}

// All that this quality may ever need.
static void List(int quality) {
    KnowAllKinds();
    if (quality > 0) {  // what will rest may do so near a lantern's figures
        std::vector<Ogre::MaterialPtr> single;
        for (auto& [handle, entry] : made)
            if (auto& material = entry.materials[0][0][0]) single.push_back(material);
        for (auto& material : single) Materials::Turned(*material);
    }
    fresh.clear();
    for (auto& [handle, entry] : made)
        ForEach(entry, [](const Ogre::MaterialPtr& material) { fresh.push_back(material); });
}

void Materials::MakeReady(int quality, Ogre::Viewport& into, bool isSeen) {
    if (std::exchange(listedFor, quality) != quality) List(quality);
    const bool isFirst = isSeen && std::exchange(readyFor, quality) != quality;
    Profile::Timer timer("shaders");
    if (!spots) spots = std::make_unique<Spots>();
    Ogre::MaterialManager::getSingleton().setActiveScheme(Scheme(quality));
    // The first picture takes what is left. Later, what is seen was made ready by that, and the rest has
    // time.
    const size_t atOnce = isSeen ? 4 : 16;  // their pixels take much room, which a world to come leaves free
    if (!isFirst)
        for (size_t i = 0; i < std::min(atOnce, fresh.size()); i++) IsRead(fresh.rbegin()[i], quality);
    const auto enough = std::chrono::steady_clock::now() + std::chrono::milliseconds(isSeen ? 8 : 12);
    for (; !fresh.empty() && (isFirst || std::chrono::steady_clock::now() < enough); fresh.pop_back()) {
        if (!isFirst && !IsRead(fresh.back(), quality)) break;
        auto& material = fresh.back();
        Graphics::now->scene->manualRender(
            spots->For(sources.at(material.get()).second), material->getBestTechnique()->getPass(0), &into,
            Ogre::Affine3::IDENTITY, Ogre::Matrix4::IDENTITY, false, false, false);
    }
    if (isFirst) malloc_trim(0);  // making shaders leaves holes everywhere
}

bool Materials::areReady() {
    return fresh.empty();
}

void Materials::Leave(int quality) {
    listedFor = readyFor = -1;
    for (auto& [handle, entry] : made)
        ForEach(entry, [&](const Ogre::MaterialPtr& material) {
            for (auto i = material->getNumTechniques(); i-- > 0;)
                if (material->getTechnique(i)->getSchemeName() == schemes[quality])
                    material->removeTechnique(i);
            material->compile();
        });
    DropPrograms();
}

const Material& Materials::Source(const Ogre::Material& material) {
    return *sources.at(&material).first;
}

const Material* Materials::Wall(const Ogre::Material& material) {
    auto source = sources.find(&material);
    if (source == sources.end() || source->second.second.touched) return nullptr;
    const Material* made = source->second.first;
    bool solid = made->surface == Surface::Solid || made->surface == Surface::Glow;
    return solid && !made->sway ? made : nullptr;
}

void Materials::Forget() {
    constexpr long ours = 1;
    bool any = std::erase_if(made, [](auto& item) {
        auto& entry = item.second;
        bool isShown = false;
        ForEach(entry, [&](const Ogre::MaterialPtr& material) {
            isShown |= material.use_count() >
                       Ogre::ResourceGroupManager::RESOURCE_SYSTEM_NUM_REFERENCE_COUNTS + ours;
        });
        if (isShown) return false;
        ForEach(entry, [](const Ogre::MaterialPtr& material) {
            sources.erase(material.get());
            Ogre::MaterialManager::getSingleton().remove(material);
        });
        return true;
    });
    if (any) Assets::ReleaseUnused();
}

void Materials::Open() {
    Ogre::MaterialManager::getSingleton().addListener(&onDemand);
}

Ogre::MaterialPtr Materials::Use(Material* material, Needs needs) {
    static Pin<Material> paper = New<Material>();
    if (!material) material = paper.Get();
    auto& entry = made[material->Handle()];
    auto& result = entry.materials[needs.touched][needs.turning][needs.joined];
    if (!result) {
        static int count = 0;
        entry.source = Pin<Material>(material);
        // All begin with the moon's view of them, where everything is only its height.
        result = Ogre::MaterialManager::getSingleton()
                     .getByName("heights", "General")
                     ->clone("material" + std::to_string(count++));
        result->load();
        fresh.push_back(result);
        sources[result.get()] = {material, needs};
    }
    return result;
}

Ogre::MaterialPtr Materials::UseTouchable(Material* material, Needs needs) {
    auto now = Use(material, needs);
    needs.touched = true;
    Use(material, needs);
    return now;
}

Ogre::MaterialPtr Materials::Turned(const Ogre::Material& material) {
    auto [source, needs] = sources.at(&material);
    needs.turning = true;
    return Use(source, needs);
}

void Materials::Clear() {
    listedFor = readyFor = -1;
    fresh.clear();
    spots.reset();
    made.clear();
    sources.clear();
}

}  // namespace Engine
