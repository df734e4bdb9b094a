/*
 * Applies the chosen picture quality to parts of a scene, once at their start and again at each
 * change, and shows or hides the details on a ground by density and by distance from the camera.
 */
#include "game/flow/SceneParts.h"

#include "engine/render/Camera.h"
#include "framework/core/events/EventKeys.h"
#include "framework/ui/Setting.h"

void FollowsQuality::OnStart() {
    OnQualityChange();
    EventCenter::Register(Events::OnQualityChange, {this, &FollowsQuality::OnQualityChange});
}

void FollowsQuality::OnQualityChange() {
    Apply(Setting::graphicSetting.quality.value());
}

void TerrainQuality::Apply(QualityType quality) {
    // The first entry for this quality wins; without one, the setting stays as it was.
    for (auto& one : Config::globleConfig().terrainSettings)
        if (one.type == quality) {
            setting = one;
            return;
        }
}

// One of them in each frame: nobody sees it a moment late.
void TerrainQuality::OnFrame() {
    auto& details = sceneObject().children();
    auto eye = Camera::main();
    if (details.empty() || !eye) return;
    // Wraps at the end of the list. With a density of 0.5, index 1 compares int(1.0) with int(0.5)
    // and is there; index 2 compares int(1.5) with int(1.0) and is not.
    next = (next + 1) % details.size();
    // Spread evenly over the list: of a density of 0.5 every second one.
    bool isThere = int((next + 1) * setting.detailDensity) > int(next * setting.detailDensity);
    Vector3 way = details[next]->transform().position() - eye->transform().position();
    details[next]->SetActive(isThere && way.Length() <= setting.detailDistance);
}

void GameSetting::VolumeSetting::Apply(QualityType quality) {
    if (volume) volume->enabled(quality == QualityType::High);
}

void OcclusionPortalLabel::OnCreated() {
    if (!portal) portal = Ref<SceneObject>(sceneObject());
}
