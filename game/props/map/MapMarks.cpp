#include "game/props/map/MapMarks.h"

#include "engine/time/Tween.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/props/things/Lantern.h"

void MapMark::Choose(bool isChosen) {
    isSelected(isChosen);
    if (Obj_Name) Obj_Name->SetActive(isChosen);
    size = isChosen ? 1.35f : 1;
    Tweens::Kill(*this);
    Tweens::Scale(*body, {size, size, 1}, 0.2f).Unscaled().Id(*this).With(*body);
}

Rect MapMark::Room() const {
    auto& picture = RectTransform::Get(body->Child(0));
    Rect rect = picture.rect();
    Vector3 at = transform().position(), from = picture.localPosition() + Vector3{rect.x, rect.y, 0};
    float scale = transform().lossyScale().x * size;
    return {at.x + from.x * scale, at.y + from.y * scale, rect.width * scale, rect.height * scale};
}

void MapMianLineSignData::KeepInSight(const RectTransform& paper, Vector2 window, Vector2 hints) {
    constexpr Vector2 edge{130, 210};  // of title and buttons
    constexpr float around = 90;       // it, with its arrow
    float scale = paper.localScale().x;
    Vector2 room = window / 2 - edge, wanted = paper.anchoredPosition() + place * scale;
    Vector2 seen{std::clamp(wanted.x, -room.x, room.x), std::clamp(wanted.y, -room.y, room.y)};
    if (seen.x < hints.x + around) seen.y = std::max(seen.y, hints.y + around);
    rectTransform().anchoredPosition((seen - paper.anchoredPosition()) / scale);
    Vector2 way = wanted - seen;
    beyond->sceneObject().SetActive(way.Length() > 1);
    beyond->localEulerAngles({0, 0, -std::atan2(way.x, way.y) * 180 / std::numbers::pi_v<float>});
}

void MapLanternData::Show(const FuHuoDengLongProp& lantern, bool fighting) {
    LangternId = lantern.creator->id;
    isOpen = lantern.IsOpen();
    isFighting = fighting;
    Img_Status->sprite = !isOpen ? unActive : isFighting ? forbidActive : isActive;
    Obj_ResurgenceName->SetActive(isOpen && FuHuoDengLongProp::GetLastReviveDenglong() == LangternId);
    sceneObject().GetComponent<Image>()->touchable = isOpen;  // around one that isn't lit, a flag can be set
    Obj_Misty->sprite =
        BattleController::missionId() == Mission::firstNight ? Img_NormaMistyIcon : Img_BloodMistyIcon;
    firstPlayMisty = ExtendUtil::ToBool(SaveStore::Read(*this).value_or("False"));
    RefreshMistyShow();
}

// It lifts before the player's eyes, once.
void MapLanternData::RefreshMistyShow() {
    Tweens::Kill(Obj_Misty.Get());
    bool lifts = isOpen && !firstPlayMisty && AboveFlow::completeTeaching(TeachingName::MapTeaching);
    Obj_Misty->sceneObject().SetActive(!isOpen || lifts);
    Obj_Misty->color.a = 1;
    if (!lifts) return;
    firstPlayMisty = true;
    SaveStore::Write(*this);
    ExtendUtil::FadeTo(*Obj_Misty, 0, 2).Delay(0.3f).SetEase(Ease::InOutSine).Unscaled().Id(Obj_Misty.Get());
}

void MapLanternData::OnZoom(float scale) {
    MapMark::OnZoom(scale);
    Obj_Misty->transform().localScale({scale, scale, 1});
}

std::string MapLanternData::localFileName() const {
    return SaveStore::savePath;
}

void MapLanternControl::RefreshLanternShowStatus(const std::function<Vector2(const Vector3&)>& place,
                                                 const std::function<void(MapLanternData&)>& onTap) {
    std::vector<Ref<FuHuoDengLongProp>> lanterns;
    for (auto& lantern : FuHuoDengLongProp::GetAllDenglong())
        if (!lantern.As<FuHuoDengLongProp2>()) lanterns.push_back(lantern);
    bool isFighting = Player::player && Player::player->fightState == PlayerFightState::Fight;
    btn_LanternData.Fill(transform(), lanterns, [&](MapLanternData& mark, auto& lantern) {
        mark.rectTransform().anchoredPosition(place(lantern->transform().position()));
        mark.Show(*lantern, isFighting);
        mark.AddListener([self = Ref<MapLanternData>(mark), onTap] { onTap(*self); });
    });
}
