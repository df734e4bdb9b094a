/*
 * Places an icon over a lantern on the battle screen and decides every frame whether it can be
 * seen. ShowIcon only stores the target and its picture; OnAfterFrame switches the image on once
 * the place passes both visibility tests. HideIcon clears image, flag and target together, so a
 * vanished target or player ends the display until the next ShowIcon.
 */
#include "game/screens/battle/ToolsStandIcon.h"

#include "framework/core/space/MaskLayer.h"
#include "framework/kit/PhysicsTools.h"
#include "framework/ui/UIController.h"
#include "game/player/Player.h"
#include "game/props/SpecialPropMark.h"

void ToolsStandIcon::Init() {
    HideIcon();
    if (auto nearest = SpecialPropMarkDenglong::minDisDenglong; nearest && nearest->isVisiable)
        nearest->OnSaw();
}

void ToolsStandIcon::ShowIcon(const Ref<Transform>& trans, const Pin<Sprite>& sprite) {
    toolsstandTrans = trans;
    isShow = true;
    if (sprite) image->sprite = sprite;
}

void ToolsStandIcon::HideIcon() {
    image->enabled(false);
    isShow = false;
    toolsstandTrans = {};
}

bool ToolsStandIcon::IsHidden(const Vector3& eye) const {
    Vector3 from = toolsstandTrans->position(), way = eye - from;
    float far = way.Length();
    // The ray runs from the lantern exactly as far as the eye, so walls behind the player don't
    // count.
    return far > distance || PhysicsTools::Raycast({from, way.Normalized()}, far, MaskLayer::obstacal);
}

// The edge of the screen cuts nothing off.
bool ToolsStandIcon::IsWhole(Vector2 at) const {
    auto& page = RectTransform::Get(sceneObject().parent()->transform());
    float scale = image->transform().localScale().x;
    Vector2 room = (page.rect().Size() - image->rectTransform().rect().Size() * scale) / 2;
    return std::abs(at.x) <= room.x && std::abs(at.y) <= room.y;
}

void ToolsStandIcon::OnAfterFrame() {
    if (!isShow) return;
    auto player = Player::player;
    if (!toolsstandTrans || !player) return HideIcon();
    Vector3 eye = player->cameraRoot->position(), place = toolsstandTrans->position();
    // With the default distance, 5 metres give 0.5, and thus a scale midway between the two,
    // 0.625.
    float far = std::min(1.0f, (place - eye).Length() / distance);
    image->transform().localScale(Vector3::Lerp(maxScale, minScale, far));
    Vector2 at = UIController::Convert3DToUI(player->evCamera, place);
    RectTransform::Get(transform()).anchoredPosition(at);
    image->enabled(IsWhole(at) && !IsHidden(eye));
}
