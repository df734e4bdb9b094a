#include "engine/render/Drawn.h"

#include <chrono>
#include <map>
#include <unordered_map>

#include "engine/asset/Assets.h"
#include "engine/object/SceneObject.h"
#include "engine/platform/Cores.h"
#include "engine/render/Company.h"
#include "engine/render/Corner.h"
#include "engine/render/Cut.h"
#include "engine/render/FarDetail.h"
#include "engine/render/Lamp.h"
#include "engine/render/Merged.h"
#include "engine/render/MoonShadow.h"
#include "engine/render/SoftShadow.h"
#include "engine/time/Profile.h"

namespace Engine {

struct Drawn::Scenery {
    std::unique_ptr<Merged> shapes;
    std::vector<MeshRenderer*> members;
    bool broken = false;  // a member left
};

static std::vector<MeshRenderer*> moving, arriving;
static std::map<int, std::unique_ptr<Drawn::Scenery>> sceneries;
struct Known {
    Pin<Mesh> mesh;
    Ogre::MeshPtr drawn;
    std::vector<FarDetail::Levels> triangles;
};
static std::unordered_map<ObjectHandle*, Known> meshes;
static std::map<uint32_t, std::unique_ptr<Merged>> resting;  // what may move but doesn't, by its flags
static std::unordered_map<ObjectHandle*, std::vector<Pin<Mesh>>> sceneryParts;  // by the whole

// What moves about on a soft disc is in the moon's map only where a graphics card draws that again and again,
// and never on a disc of no strength.
static bool CastsShadow(const MeshRenderer& renderer) {
    if (!renderer.castsShadow) return false;
    auto disc = renderer.sceneObject().GetComponentInParent<SoftShadow>();
    return !disc || (Graphics::now->hasCard && disc->strength > 0);
}

static uint32_t FlagsOf(const MeshRenderer& renderer) {
    return LayerBit(renderer.sceneObject().layer) | (CastsShadow(renderer) ? uint32_t(ShadowCaster) : 0u);
}

static Pin<Material> MaterialOf(const MeshRenderer& renderer, const MeshSection& section) {
    if (renderer.material) return renderer.material;
    return section.material.empty() ? Pin<Material>() : Assets::Get<Material>(section.material);
}

static Pin<Material> SheetOf(const MeshRenderer& renderer) {
    for (auto& section : renderer.mesh->sections)
        if (auto material = MaterialOf(renderer, section); material && material->surface == Surface::Sheet)
            return material;
    return {};
}

static bool IsSheet(const MeshRenderer& renderer) {
    return bool(SheetOf(renderer));
}

void Drawn::SetValues(Ogre::Renderable& renderable, const Ogre::Vector4& tint, const Ogre::Vector4& effect) {
    renderable.setCustomParameter(0, tint);
    renderable.setCustomParameter(1, effect);
}

Ogre::AxisAlignedBox Drawn::BoxAround(MeshRenderer& renderer) {
    Bounds box = renderer.BoxAround();
    Ogre::Vector3 middle = ToOgre(box.center), half(box.size.x / 2, box.size.y / 2, box.size.z / 2);
    return {middle - half, middle + half};
}

std::pair<Ogre::Vector4, Ogre::Vector4> Drawn::ValuesOf(const MeshRenderer& renderer) {
    Ogre::Vector3 colour = Linear(renderer.tint);
    return {{colour.x, colour.y, colour.z, renderer.tint.a * renderer._alpha},
            {renderer.dissolve, renderer.flash, renderer.glow, renderer.frost}};
}

Ogre::MeshPtr Drawn::Use(Mesh& mesh) {
    auto& entry = meshes[mesh.Handle()];
    if (entry.drawn) return entry.drawn;
    static int count = 0;
    auto shape = Ogre::MeshManager::getSingleton().createManual("mesh" + std::to_string(count++), "General");
    Ogre::AxisAlignedBox around;
    float farthest = 0;
    for (auto& section : mesh.sections) {
        std::vector<Corner> corners;
        for (auto& v : section.vertices) {
            const Ogre::Vector3 p = ToOgre(v.position);
            corners.emplace_back(p, ToOgre(v.normal), v.uv, v.tint);
            around.merge(p);
            farthest = std::max(farthest, p.length());
        }
        while (corners.size() < 2)  // OGRE wants something in every section
            corners.emplace_back(Ogre::Vector3::ZERO, Ogre::Vector3::UNIT_Y, Vector2(), Color());
        auto* part = shape->createSubMesh();
        part->useSharedVertices = false;
        part->vertexData = OGRE_NEW Ogre::VertexData;
        Corner::Send(corners, *part->vertexData);
        OGRE_DELETE part->indexData;
        part->indexData =
            FarDetail::Send(section.indices, corners.size() <= 65536 ? Ogre::HardwareIndexBuffer::IT_16BIT
                                                                     : Ogre::HardwareIndexBuffer::IT_32BIT);
    }
    shape->_setBounds(around, false);
    shape->_setBoundingSphereRadius(farthest);
    shape->load();
    entry.mesh = Pin<Mesh>(&mesh);
    entry.drawn = shape;
    if (entry.triangles.empty()) entry.triangles = FarDetail::Of(mesh);
    FarDetail::Add(*shape, entry.triangles);
    return shape;
}

// Whether a lantern's figures turn on it.
bool Drawn::Turns(MeshRenderer& renderer) {
    auto around = renderer.Around();
    return std::any_of(Lamp::all().begin(), Lamp::all().end(), [&](const Lamp* lamp) {
        return lamp->TurnsOn((lamp->transform().position() - around.middle).Length() - around.radius);
    });
}

// Doors above all can hide what is behind them.
static Walls::Triangles WallsOf(const Mesh& mesh, const Ogre::Entity& entity) {
    Walls::Triangles walls;
    for (size_t i = 0; i < mesh.sections.size(); i++) {
        auto* wall = Materials::Wall(*entity.getSubEntity(i)->getMaterial());
        if (!wall) continue;
        std::vector<Ogre::Vector3> places;
        for (auto& vertex : mesh.sections[i].vertices) places.push_back(ToOgre(vertex.position));
        Walls::Collect(places, mesh.sections[i].indices, wall->twoSided, walls);
    }
    Walls::Join(walls);
    return walls;
}

Ogre::Entity* Drawn::MakeEntity(MeshRenderer& renderer, Mesh& mesh) {
    Ogre::Entity* entity = Graphics::now->scene->createEntity(Use(mesh));
    entity->setVisibilityFlags(FlagsOf(renderer));
    renderer.device->needs.turning = Turns(renderer);
    for (size_t i = 0; i < entity->getNumSubEntities(); i++)
        entity->getSubEntity(i)->setMaterial(
            Materials::UseTouchable(MaterialOf(renderer, mesh.sections[i]).Get(), renderer.device->needs));
    // After the scenery and material by material: of many small things each switch costs more than its
    // pixels.
    entity->setRenderQueueGroup(Ogre::RENDER_QUEUE_6);
    if (auto sheet = SheetOf(renderer)) {  // after everything solid, and out of the moon's shadow
        entity->setRenderQueueGroup(Ogre::RENDER_QUEUE_9);
        entity->setVisibilityFlags(LayerBit(renderer.sceneObject().layer));
        if (sheet->shinesThrough) {  // over the scenery, below what moves before it; no wall leaves it out
            entity->setRenderQueueGroup(Ogre::RENDER_QUEUE_MAIN + 5);
            entity->getMesh()->_setBounds(Ogre::AxisAlignedBox::BOX_INFINITE, false);
        }
    }
    return entity;
}

// Scenery that has nothing of its own to say becomes part of one big shape.
bool Drawn::Merges(const MeshRenderer& renderer) {
    return renderer.sceneObject().isStatic && renderer.tint == Color() && renderer._alpha == 1 &&
           renderer.glow == 1 && !IsSheet(renderer);
}

// A floor or a long wall in parts, each as fine as its distance needs.
static const std::vector<Pin<Mesh>>& PartsOf(Mesh& mesh) {
    auto& known = sceneryParts[mesh.Handle()];
    if (!known.empty()) return known;
    Vector3 size = mesh.bounds().size;
    known = std::max(size.x, size.z) > 12 ? CutUp(mesh, 6) : std::vector{Pin<Mesh>(&mesh)};
    return known;
}

// The card's copy of a mesh that no single thing shows; it is made anew when one does.
static void LetGo(std::unordered_map<ObjectHandle*, Known>::iterator entry) {
    auto& mesh = entry->second.drawn;
    if (mesh && mesh.use_count() > Ogre::ResourceGroupManager::RESOURCE_SYSTEM_NUM_REFERENCE_COUNTS + 1)
        return;
    if (mesh) Ogre::MeshManager::getSingleton().remove(mesh);
    meshes.erase(entry);
}

void Drawn::Merge(std::vector<MeshRenderer*> members) {
    static int count = 0;
    auto shapes = std::make_unique<Merged>(FlagsOf(*members[0]));
    count++;
    for (auto* renderer : members) {
        renderer->device->scenery = count;
        for (auto& part : PartsOf(*renderer->mesh)) {
            std::vector<Ogre::MaterialPtr> materials;
            for (auto& section : part->sections)
                materials.push_back(
                    Materials::Use(MaterialOf(*renderer, section).Get(), renderer->device->needs));
            shapes->Add(renderer->transform(), part, materials);
        }
    }
    shapes->Show();
    sceneryParts.clear();
    sceneries[count] = std::make_unique<Scenery>(Scenery{std::move(shapes), std::move(members)});
}

void Drawn::Add(MeshRenderer& renderer) {
    if (!Graphics::now || !renderer.mesh || renderer.mesh->sections.empty()) return;
    renderer.device = std::make_unique<MeshRenderer::Device>();
    arriving.push_back(&renderer);
}

void Drawn::Remove(MeshRenderer& renderer) {
    if (!renderer.device) return;
    auto device = std::move(renderer.device);
    std::erase(arriving, &renderer);
    if (device->company) {
        device->company->Leave(renderer);
    } else if (device->scenery >= 0) {
        MoonShadow::Touch(device->shading);
        auto& scenery = *sceneries.at(device->scenery);
        std::erase(scenery.members, &renderer);
        scenery.broken = true;
    } else if (device->entity) {
        std::erase(moving, &renderer);
        if (device->resting) resting.at(device->entity->getVisibilityFlags())->Leave(device->resting);
        MoonShadow::Touch(device->shading);
        Graphics::now->scene->destroyEntity(device->entity);
        Graphics::now->scene->destroySceneNode(device->node);
    }
}

// What their meshes need from afar.
static void Know(const std::vector<MeshRenderer*>& renderers) {
    std::vector<Known*> unknown;
    for (auto* renderer : renderers) {
        auto& entry = meshes[renderer->mesh.Handle()];
        if (!entry.mesh) unknown.push_back(&entry);
        entry.mesh = renderer->mesh;
    }
    OnAllCores(int(unknown.size()),
               [&](int i) { unknown[size_t(i)]->triangles = FarDetail::Of(*unknown[size_t(i)]->mesh); });
}

void Drawn::MergeArrived() {
    Profile::Timer timer("merging");
    std::map<uint32_t, std::vector<MeshRenderer*>> groups;
    std::vector<MeshRenderer*> single;
    for (auto* renderer : std::exchange(arriving, {})) {
        if (Merges(*renderer)) {
            groups[FlagsOf(*renderer)].push_back(renderer);
            continue;
        }
        if (!IsSheet(*renderer) && Company::Join(*renderer, FlagsOf(*renderer))) continue;
        single.push_back(renderer);
    }
    Know(single);
    for (auto* renderer : single) {
        renderer->device->entity = MakeEntity(*renderer, *renderer->mesh);
        renderer->device->walls = WallsOf(*renderer->mesh, *renderer->device->entity);
        renderer->device->node = Graphics::now->scene->getRootSceneNode()->createChildSceneNode();
        renderer->device->node->attachObject(renderer->device->entity);
        moving.push_back(renderer);
    }
    for (auto& [flags, members] : groups) {
        for (auto* renderer : members) {
            auto& shading = renderer->device->shading;
            if (!(flags & ShadowCaster) || !shading.isNull()) continue;  // merged anew, it was there already
            shading = BoxAround(*renderer);
            MoonShadow::Touch(shading);
        }
        Merge(std::move(members));
    }
}

// Where it was and where it is, the moon's shadow changes. A processor that draws takes too long over the map
// for what only breathes or sways.
void Drawn::MoveShadow(MeshRenderer& renderer) {
    auto& device = *renderer.device;
    if (!(device.entity->getVisibilityFlags() & ShadowCaster)) return;
    auto& was = device.shading;
    auto now = BoxAround(renderer);
    constexpr float little = 0.15f;
    if (!Graphics::now->hasCard && !was.isNull() && now.getMinimum().distance(was.getMinimum()) < little &&
        now.getMaximum().distance(was.getMaximum()) < little)
        return;
    MoonShadow::Touch(was);
    MoonShadow::Touch(now);
    was = now;
}

// Drawn together with all else that stands still, until it changes. That costs next to nothing either way.
void Drawn::Rest(MeshRenderer& renderer) {
    auto& device = *renderer.device;
    std::vector<Ogre::MaterialPtr> materials;
    for (auto* part : device.entity->getSubEntities()) materials.push_back(part->getMaterial());
    auto& all = resting[device.entity->getVisibilityFlags()];
    if (!all) all = std::make_unique<Merged>(device.entity->getVisibilityFlags());
    auto& known = meshes.at(renderer.mesh.Handle());
    device.resting = all->Join(renderer.transform(), *known.mesh, known.triangles, materials);
    Graphics::now->scene->getRootSceneNode()->removeChild(device.node);
}

void Drawn::Wake(MeshRenderer& renderer) {
    auto& device = *renderer.device;
    device.unchanged = 0;
    if (!device.resting) return;
    resting.at(device.entity->getVisibilityFlags())->Leave(std::exchange(device.resting, 0));
    Graphics::now->scene->getRootSceneNode()->addChild(device.node);
}

bool Drawn::CanRest(const MeshRenderer& renderer) {
    constexpr int longEnough = 100;
    auto& device = *renderer.device;
    const Ogre::Vector3& size = device.node->getScale();
    return !device.resting && device.unchanged > longEnough && device.tint == Ogre::Vector4(1, 1, 1, 1) &&
           device.effect == Ogre::Vector4(0, 0, 1, 0) && size.x * size.y * size.z != 0 && !IsSheet(renderer);
}

void Drawn::Place(MeshRenderer& renderer) {
    auto& device = *renderer.device;
    auto& transform = renderer.transform();
    if (device.seen != transform.changes()) {
        Wake(renderer);
        device.seen = transform.changes();
        Vector3 size = transform.lossyScale();
        MoveShadow(renderer);
        device.node->setPosition(ToOgre(transform.position()));
        device.node->setOrientation(ToOgre(transform.rotation()));
        device.node->setScale(size.x, size.y, size.z);
        device.node->setVisible(size.x != 0 && size.y != 0 &&
                                size.z != 0);  // a thing of no size has no normals
    }
    auto [tint, effect] = ValuesOf(renderer);
    if (tint == device.tint && effect == device.effect) {
        device.unchanged++;
        return;
    }
    Wake(renderer);
    device.tint = tint;
    device.effect = effect;
    bool touched = IsTouched(tint, effect);
    if (touched != device.needs.touched) {
        device.needs.touched = touched;
        for (size_t i = 0; i < device.entity->getNumSubEntities(); i++)
            device.entity->getSubEntity(i)->setMaterial(
                Materials::Use(MaterialOf(renderer, renderer.mesh->sections[i]).Get(), device.needs));
    }
    for (auto* part : device.entity->getSubEntities()) SetValues(*part, tint, effect);
}

void Drawn::Sync() {
    size_t before = sceneries.size();
    bool isLeft = false;
    for (auto scenery = sceneries.begin(); scenery != sceneries.end();) {
        if (!scenery->second->broken) {
            ++scenery;
            continue;
        }
        for (auto* left : scenery->second->members) {
            left->device->scenery = -1;
            arriving.push_back(left);
        }
        scenery = sceneries.erase(scenery);
    }
    if (sceneries.size() < before)  // a scene went: what was only its own goes, too
        for (auto entry = meshes.begin(); entry != meshes.end();) {
            auto next = std::next(entry);
            if (entry->first->pins == 1) LetGo(entry);
            entry = next;
        }
    if (sceneries.size() < before) Company::Forget(), isLeft = true;
    for (auto* odd : Company::Odd()) {
        Remove(*odd);
        Add(*odd);
        odd->device->alone = true;
    }
    // What no picture needs yet, a region at a time.
    for (auto& [key, scenery] : sceneries)
        if (scenery->shapes->BuildMore()) break;
    if (!arriving.empty()) MergeArrived();
    for (auto* renderer : moving) Place(*renderer);
    // Not all at once, as each takes a moment.
    const auto enough = std::chrono::steady_clock::now() + std::chrono::milliseconds(1);
    for (auto* renderer : moving) {
        if (!CanRest(*renderer)) continue;
        Rest(*renderer);
        if (std::chrono::steady_clock::now() > enough) break;
    }
    Company::Place();
    if (!isLeft) return;
    for (auto& [flags, all] : resting) all->Tidy();
    Materials::Forget();
}

void Drawn::TellWalls(uint32_t layers) {
    for (auto& [key, scenery] : sceneries)
        if (scenery->shapes->visibility & layers) Walls::Add(scenery->shapes->walls());
    for (auto* renderer : moving) {
        auto& device = *renderer->device;
        if (device.walls.empty() || device.needs.touched || !device.entity->isVisible()) continue;
        if (device.entity->getVisibilityFlags() & layers)
            Walls::Add(device.walls, device.node->_getFullTransform());
    }
}

void Drawn::Clear() {
    sceneries.clear();
    resting.clear();
    Company::Clear();
    meshes.clear();
    sceneryParts.clear();
}

}  // namespace Engine
