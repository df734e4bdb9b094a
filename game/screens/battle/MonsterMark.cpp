#include "game/screens/battle/MonsterMark.h"

#include "engine/platform/Screen.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/Culture.h"
#include "framework/ui/UIController.h"
#include "game/monsters/AttackMonster.h"
#include "game/player/Player.h"

void MonsterMark::Show(const std::string& name, const Ref<Transform>& parent, const Ref<MonsterPart>& part,
                       const Damage& damage) {
    if (!part || !part->monster || damage.damage <= 0) return;
    AssetLoad::LoadSceneObject<MonsterMark>(
        AssetLoad::GetFolderFilePath("GameUI/" + name + ".prefab", AssetFolderType::UI), parent,
        [=](const Ref<MonsterMark>& mark) {
            if (mark) mark->SetDamageTip(part, damage);
        });
}

void MonsterMark::SetDamageTip(const Ref<MonsterPart>& part, const Damage& damage) {
    if (!part || !part->monster) return ResetDamageTip();  // gone while this was being made
    monster = part->monster;
    Vector3 place = monster->transform().position();
    Vector3 anchor = damage.hitPoint;
    hitPoint = anchor;
    if (anchor == Vector3()) {
        anchor = (part->bloodParent ? *part->bloodParent : part->transform()).position();
        hitPoint = place;
    }
    offset = place - anchor;
    nowTime = disTime;
    OnAfterFrame();  // or it would be seen for a frame where it was last
}

void MonsterMark::OnAfterFrame() {
    auto eye = Player::player ? Player::player->evCamera : Ref<Camera>();
    if (nowTime <= 0 || !monster || !eye || !IsInView(*eye)) return ResetDamageTip();
    RectTransform::Get(transform())
        .anchoredPosition(UIController::Convert3DToUI(eye, monster->transform().position() - offset) + shift);
    nowTime -= TimeHelper::deltaTime();
}

bool MonsterMark::IsInView(const Camera& eye) const {
    Vector3 at = eye.WorldToScreen(hitPoint);
    return at.x >= 0 && at.y >= 0 && at.x <= float(Screen::width()) && at.y <= float(Screen::height()) &&
           eye.WorldToScreen(monster->transform().position()).z > 0;
}

void StateMark::SetDamageTip(const Ref<MonsterPart>& part, const Damage& damage) {
    constexpr float aside = 170;
    auto eye = Player::player ? Player::player->evCamera : Ref<Camera>();
    bool isLeft = part && part->monster && eye &&
                  eye->WorldToScreen(damage.hitPoint).x < eye->WorldToScreen(part->monster->targetPoint()).x;
    Shift({isLeft ? -aside : aside, 0});
    MonsterMark::SetDamageTip(part, damage);
}

void DamageTip::SetDamageTip(const Ref<MonsterPart>& part, const Damage& damage) {
    size_t style = 2 * size_t(damage.isHead) + size_t(damage.isCrit);
    for (size_t i = 0; i < valueText.size(); i++) valueText[i]->sceneObject().SetActive(i == style);
    valueText.at(style)->text = "-" + Culture::Tenths(damage.damage);
    static int latest = 0;  // blows that fall on one place are read side by side
    static constexpr Vector2 places[] = {{0, 0}, {84, 34}, {-84, 34}, {44, -44}, {-44, -44}};
    Shift(places[latest++ % std::size(places)]);
    MonsterMark::SetDamageTip(part, damage);
}
