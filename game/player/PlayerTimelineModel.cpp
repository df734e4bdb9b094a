#include "game/player/PlayerTimelineModel.h"

#include "game/player/Player.h"

void PlayerTimelineModel::NearPlane(float metres) {
    if (auto& player = Player::player)
        for (auto& camera : {player->evCamera, player->effectCamera})
            if (camera) camera->nearPlane = metres;
}

static void Switch(const Ref<SceneObject>& thing, bool on) {
    if (thing) thing->SetActive(on);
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
