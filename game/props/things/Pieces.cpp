#include "game/props/things/Pieces.h"

#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/waits/Async.h"

void Pieces::Push(const Ref<RigidBody>& piece, const Vector3& from, float force, float radius) {
    auto& object = piece->sceneObject();
    object.layer = MaskLayer::unActiveThing;
    if (auto form = object.GetComponent<Collider>()) {
        if (auto mesh = form.As<MeshCollider>()) mesh->convex = true;
        form->enabled(true);
    }
    if (auto shape = object.GetComponent<MeshRenderer>()) shape->enabled(true);
    piece->kinematic = false;
    piece->gravity = true;
    piece->AddExplosionForce(force, from, radius);
}

void Pieces::Hide(const std::vector<Ref<RigidBody>>& pieces) {
    for (auto& piece : pieces)
        if (piece) piece->sceneObject().SetActive(false);
}

Method Pieces::CleanUp(std::vector<Ref<RigidBody>> pieces, Ref<Object> owner) {
    if (!pieces.empty()) pieces.back()->sceneObject().SetActive(false);
    co_await Async::WaitforSeconds(5, owner);
    Hide(pieces);
}
