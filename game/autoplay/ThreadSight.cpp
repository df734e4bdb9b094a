#include "game/autoplay/ThreadSight.h"

#include <cstdio>

#include "engine/asset/Assets.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "framework/core/space/MaskLayer.h"
#include "game/autoplay/ScriptedPlayer.h"
#include "game/player/Player.h"
#include "game/props/map/Crossings.h"
#include "game/props/map/MapCtrl.h"

namespace Autoplay {

using namespace Engine;

struct Thread {
    Vector3 place;      // of the errand
    float bottom, top;  // of what is seen of it through walls
};

static std::optional<Thread> Hanging() {
    auto map = MapCtrl::Instance();
    auto sign = map ? map->Obj_MainLineSign : Ref<MapSceneSignTriggerHide>();
    if (!sign) return {};
    for (auto& renderer : sign->sceneObject().GetComponentsInChildren<MeshRenderer>())
        for (auto& section : renderer->mesh->sections)
            if (!section.material.empty() && section.vertices[0].tint.a > 0 &&
                Assets::Get<Material>(section.material)->shinesThrough) {
                Bounds bounds = renderer->mesh->bounds();
                float from = renderer->transform().position().y;
                return Thread{sign->transform().position(), from + bounds.Min().y, from + bounds.Max().y};
            }
    return {};
}

static bool IsFree(const Vector3& eyes, const Vector3& point) {
    RaycastHit wall;
    Vector3 way = point - eyes;
    return !Physics::Raycast({eyes, way.Normalized()}, way.Length(), wall, MaskLayer::obstacal);
}

// By who looks straight ahead: part of the thread, or else its lantern.
static bool IsSeen(const Thread& thread, const Vector3& eyes, float heading) {
    constexpr float enough = 0.1f;   // of the picture's height
    constexpr float edge = 0.08f;    // where he doesn't look, at each side of the picture
    constexpr float lantern = 2.5f;  // metres over the ground
    auto& camera = *Player::player->evCamera;
    Vector3 way = Quaternion::Euler({0, -heading, 0}) * (thread.place - eyes);
    float up = std::tan(camera.fieldOfView * toRadians / 2) * way.z, right = up * camera.aspect();
    if (way.z <= 0 || std::abs(way.x) > right * (1 - 2 * edge)) return false;
    float low = std::max(thread.bottom - eyes.y, -up), high = std::min(thread.top - eyes.y, up);
    if (high - low > enough * 2 * up) return true;
    Vector3 light = thread.place + Vector3{0, lantern, 0};
    return std::abs(light.y - eyes.y) < up * (1 - 2 * edge) && IsFree(eyes, light);
}

static std::string Fault(const char* what, const Vector3& at, const Thread& thread) {
    char text[160];
    snprintf(text, sizeof text, "%s at %.1f %.1f, it hangs at %.1f %.1f %.1f", what, at.x, at.z,
             thread.place.x, thread.place.y, thread.place.z);
    return text;
}

std::string ThreadSight::Ahead() {
    auto thread = Hanging();
    if (!thread) return "no thread leads him on";
    auto& camera = Player::player->evCamera->transform();
    bool isSeen = IsSeen(*thread, camera.position(), camera.eulerAngles().y);
    return isSeen ? "" : Fault("the thread is out of his sight", camera.position(), *thread);
}

// The nearest place to the thread that he sees from there.
static Vector3 Nearer(const Vector3& at, const Vector3& thread) {
    Vector3 best = at, ground;
    for (float far : {2.0f, 4.0f, 6.0f})
        for (float turn = 0; turn < 360; turn += 22.5f) {
            Vector3 spot = at + Quaternion::Euler({0, turn, 0}) * Vector3{0, 0, far};
            if (Navigation::FindNearest(spot, 1, ground) &&
                Flat(thread - ground).Length() < Flat(thread - best).Length() - 0.2f &&
                Crossings::Walk(at, ground).value_or(far * 2) < far * 1.5f)
                best = ground;
        }
    return best;
}

// Where he ends who follows it from there; absent when he gets to it.
static std::optional<Vector3> Lost(const MapCtrl::Node& errand, const Vector3& from) {
    constexpr float atHand = 5;
    constexpr int longest = 60;  // steps
    Vector3 at = from;
    for (int i = 0; i < longest; i++) {
        Vector3 thread = MapCtrl::Instance()->HangingPlace(errand, at);
        if (Flat(thread - at).Length() < atHand) return {};
        Vector3 next = Nearer(at, thread);
        if (next == at) break;
        at = next;
    }
    return at;
}

std::string ThreadSight::DeadEnd() {
    constexpr float apart = 2, much = 14;  // metres
    auto map = MapCtrl::Instance();
    auto* errand = map ? map->currentShowMainSignNode() : nullptr;
    auto thread = Hanging();
    NavPath way;
    Vector3 ground;
    if (!errand || !thread || !Navigation::FindNearest(thread->place, 4, ground) ||
        !Navigation::FindPath(Player::player->transform().position(), ground, way))
        return "";
    for (size_t i = 1; i < way.corners.size(); i++) {
        Vector3 along = way.corners[i] - way.corners[i - 1];
        for (float gone = 0; gone < along.Length(); gone += apart) {
            Vector3 start = way.corners[i - 1] + along.Normalized() * gone;
            auto end = Lost(*errand, start);
            if (!end) continue;
            Vector3 goal = map->HangingPlace(*errand, *end);
            auto there = Crossings::Walk(start, *end), back = Crossings::Walk(*end, goal),
                 direct = Crossings::Walk(start, goal);
            if (there && back && direct && *there + *back - *direct > much)
                return Fault("who goes straight to the thread ends", *end, Thread{goal, 0, 0});
        }
    }
    return "";
}

std::string ThreadSight::OnTheWay() {
    constexpr float near = 4, apart = 1, high = 1.6f;  // metres
    auto thread = Hanging();
    Vector3 ground;
    NavPath path;
    if (!thread || !Navigation::FindNearest(thread->place, 4, ground) ||
        !Navigation::FindPath(Player::player->transform().position(), ground, path))
        return "";
    for (size_t i = 1; i < path.corners.size(); i++) {
        Vector3 from = path.corners[i - 1], along = path.corners[i] - from;
        for (float gone = 0; gone < along.Length(); gone += apart) {
            Vector3 eyes = from + along.Normalized() * gone + Vector3{0, high, 0}, way = thread->place - eyes;
            float heading = std::atan2(way.x, way.z) * toDegrees;
            if (Flat(way).Length() > near && !IsSeen(*thread, eyes, heading))
                return Fault("who turns to the thread doesn't see it", eyes, *thread);
        }
    }
    return "";
}

}  // namespace Autoplay
