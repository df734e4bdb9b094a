#include "game/monsters/status/TornLimb.h"

#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/MeshRenderer.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"

static constexpr float lies = 9, crumbles = 1;  // seconds

static void CopyLook(const SceneObject& from, SceneObject& to) {
    to.layer = MaskLayer::deadMonster;
    if (auto seen = from.GetComponent<MeshRenderer>()) {
        auto& copy = to.AddComponent<MeshRenderer>();
        copy.mesh = seen->mesh;
        copy.material = seen->material;
        copy.tint = seen->tint;
    }
    for (auto& part : from.children()) {
        if (!part->activeSelf() || !part->GetComponentInChildren<MeshRenderer>(true)) continue;
        auto& child = SceneObject::Create(part->name, &to);
        child.transform().localPosition(part->transform().localPosition());
        child.transform().localRotation(part->transform().localRotation());
        child.transform().localScale(part->transform().localScale());
        CopyLook(*part, child);
    }
}

void TornLimb::Fly(const SceneObject& limb, const Vector3& way) {
    auto& torn = SceneObject::Create("TornLimb", nullptr, false);
    torn.transform().position(limb.transform().position());
    torn.transform().rotation(limb.transform().rotation());
    CopyLook(limb, torn);
    bool isHead = limb.name == "Head";
    auto& hull = torn.AddComponent<CapsuleCollider>();
    hull.radius = isHead ? 0.15f : 0.07f;
    hull.height = isHead ? 0.32f : 0.6f;
    hull.center = {0, isHead ? 0.15f : -0.3f, 0};
    auto& body = torn.AddComponent<RigidBody>();
    torn.AddComponent<TornLimb>();
    torn.SetActive(true);
    body.velocity(way.Normalized() * 2.4f + Vector3{0, 3.2f, 0});
    body.AddForce(way.Normalized() * 60, torn.transform().TransformPoint({0, isHead ? 0.3f : -0.6f, 0}));
}

void TornLimb::OnFrame() {
    time += TimeHelper::deltaTime();
    if (time < lies) return;
    for (auto& seen : sceneObject().GetComponentsInChildren<MeshRenderer>())
        seen->dissolve = (time - lies) / crumbles;
    if (time > lies + crumbles) World::Destroy(sceneObject());
}
