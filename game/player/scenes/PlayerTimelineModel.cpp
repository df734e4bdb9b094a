#include "game/player/scenes/PlayerTimelineModel.h"

#include "engine/render/shape/Shape.h"
#include "game/player/Player.h"

void PlayerTimelineModel::NearPlane(float metres) {
    if (auto& player = Player::player)
        for (auto& camera : {player->evCamera, player->effectCamera})
            if (camera) camera->nearPlane = metres;
}

static void Switch(const Ref<SceneObject>& thing, bool on) {
    if (thing) thing->SetActive(on);
}

// Both hands are made of the same template.
static void Dress(const Ref<SceneObject>& hand, const Ref<Weapon>& own) {
    if (!hand || !own) return;
    for (auto& part : hand->GetComponentsInChildren<Shape>(true)) {
        std::string path;
        for (auto* at = &part->sceneObject(); at != hand.Get(); at = at->parent())
            path = at->name + (path.empty() ? "" : "/") + path;
        auto* twin = own->transform().Find(path);
        auto shape = twin ? twin->sceneObject().GetComponent<Shape>() : Ref<Shape>();
        if (!shape) continue;
        part->parts = shape->parts;
        part->mesh = shape->parts.mesh;
        part->material = shape->material;
        part->Rebuild();
    }
}

void PlayerTimelineModel::Wear(const GameWeaponManager& own) {
    Dress(weaponModel, own.cSwordWeapon);
    Dress(leftWeaponModel, own.cPaperWeapon);
}

void PlayerTimelineModel::Show(ShowModel model) {
    NearPlane(0.01f);
    Switch(lingDang, model == ShowModel::LingDang);
    Switch(huluModel, model == ShowModel::HuLu);
    sceneObject().SetActive(true);
}

void PlayerTimelineModel::Hide() {
    NearPlane(0.2f);
    sceneObject().SetActive(false);
    for (auto* thing : {&weaponModel, &leftWeaponModel, &lingDang, &yuCha, &huluModel}) Switch(*thing, false);
}
