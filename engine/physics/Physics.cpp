/*
 * Drives the physics world in steps of fixed length and holds the settings around it, such as
 * which layers meet. Update gathers the frame's time in `behind` and spends it in whole steps,
 * each going from the components' own step through Bullet to the write-back and the meetings. The
 * other functions change or read the world between updates.
 */
#include "engine/physics/Physics.h"

#include <algorithm>
#include <array>

#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Meetings.h"
#include "engine/physics/Ragdoll.h"
#include "engine/physics/Solid.h"
#include "engine/time/Time.h"

namespace Engine {

// Bit b of entry a says whether layers a and b meet. Every pair does at first, and LayersMeet
// writes both entries so that they agree: parting 3 and 5 clears bit 5 in entry 3 and bit 3 in
// entry 5.
static std::array<uint32_t, 32> meets = [] {
    std::array<uint32_t, 32> all;
    all.fill(~0u);
    return all;
}();
static float behind = 0;  // time that no step has covered yet

unsigned LayersThatMeet(int layer) {
    return meets[size_t(layer)];
}

void Physics::LayersMeet(int a, int b, bool meet) {
    auto set = [meet](uint32_t& mask, int layer) {
        mask = meet ? mask | (1u << layer) : mask & ~(1u << layer);
    };
    set(meets.at(size_t(a)), b);
    set(meets.at(size_t(b)), a);
}

void Physics::Gravity(const Vector3& value) {
    // This is the pull on bodies; CharacterController::SimpleMove falls by a figure of its own.
    Solid::world().setGravity(ToBullet(value));
}

static void TakeWrittenMeasures() {
    // Gathered first and renewed afterwards, so that Renew may change the list of solids without
    // upsetting the walk over it.
    std::vector<Pin<Solid>> outdated;
    for (Solid* solid : Solid::all())
        if (solid->isOutdated()) outdated.emplace_back(solid);
    for (auto& solid : outdated)
        if (solid->bullet) solid->Renew();  // else it went with another of its body
}

static void WriteBack() {
    // Static only to keep its memory from step to step; it is emptied on each call.
    static std::vector<std::pair<int, Solid*>> moved;
    moved.clear();
    for (Solid* solid : Solid::all()) {
        if (!solid->isFree || solid->puppet || !solid->bullet->isActive()) continue;
        int depth = 0;
        // Counts the parents, so that an object at the root has depth 0 and its child 1.
        for (SceneObject* at = solid->object().parent(); at; at = at->parent()) depth++;
        moved.push_back({depth, solid});
    }
    // Outer objects first, as they take the inner ones along.
    std::stable_sort(moved.begin(), moved.end(), [](auto& a, auto& b) { return a.first < b.first; });
    for (auto& [depth, solid] : moved) solid->WriteBack();
}

void Physics::Update(float seconds) {
    constexpr int most = 8;  // a very slow frame loses time rather than the next frames
    behind = std::min(behind + seconds, Time::physicsStep() * most);
    TakeWrittenMeasures();
    // Asked anew for each step: what happens in one may pause the game.
    auto step = [] { return Time::timeScale() > 0 ? Time::physicsStep() : 0; };
    // With steps of 0.02 and 0.05 gathered, two steps run and 0.01 waits for the next frame.
    // `length` is kept because the time taken off has to be that of the step just run, even if the
    // setting changed during it.
    for (float length; (length = step()) > 0 && behind >= length; behind -= length) {
        World::RunPhysicsSteps();
        FollowObjects();
        // With 0 substeps Bullet goes forward by exactly `length` in one step and keeps no
        // remainder of its own beside `behind`.
        Solid::world().stepSimulation(length, 0);
        // Has to come before the second FollowObjects, which passes the bodies' new places on to
        // the triggers that Find tests.
        WriteBack();
        FollowObjects();  // triggers that hang on bodies
        Meetings::Find();
    }
}

void Physics::Clear() {
    Meetings::Clear();
    behind = 0;
    // The world can only end once no solid is left in it.
    if (Solid::all().empty()) Solid::EndWorld();
}

// What stops nobody's feet, as cloth, is none.
std::vector<Ref<Collider>> Physics::Scenery(unsigned layers) {
    std::vector<Ref<Collider>> scenery;
    for (Solid* solid : Solid::all())
        if (solid->isScenery() && (layers & (1u << solid->layer())) && LayersThatMeet(solid->layer()))
            scenery.push_back(solid->colliders[0]);
    return scenery;
}

std::vector<Vector3> Physics::DebugLines() {
    // Takes the lines that Bullet would draw and keeps their ends, two points to a line.
    struct Lines : btIDebugDraw {
        std::vector<Vector3> points;
        void drawLine(const btVector3& a, const btVector3& b, const btVector3&) override {
            points.push_back(FromBullet(a));
            points.push_back(FromBullet(b));
        }
        void drawContactPoint(const btVector3&, const btVector3&, btScalar, int, const btVector3&) override {}
        void reportErrorWarning(const char* text) override { Log::Warning(text); }
        void draw3dText(const btVector3&, const char*) override {}
        void setDebugMode(int) override {}
        int getDebugMode() const override { return DBG_DrawWireframe; }
    } lines;
    FollowObjects();
    auto& world = Solid::world();
    world.setDebugDrawer(&lines);
    world.debugDrawWorld();
    // The drawer lives on this function's stack, so the world must let go of it before the return.
    world.setDebugDrawer(nullptr);
    // A member of a local is not moved by itself on return; without the move all points would be
    // copied.
    return std::move(lines.points);
}

void AddPhysicsClasses() {
    Classes::Add<BoxCollider, SphereCollider, CapsuleCollider, MeshCollider, CharacterController, RigidBody,
                 Joint, Ragdoll>();
}

}  // namespace Engine
