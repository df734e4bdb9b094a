/*
 * Drives one prompt over a usable thing, from its look to the use itself. Show binds it to a
 * LookPoint; UpdateNode follows that point on the screen and settles isNear, while ShowStyle draws
 * the seal or the spark. A tap goes through Click, perhaps a question, then Use and Answer, whose
 * text stays for its reading time. KeepClear finds a free spot from the reach of the visible
 * slips, so the position is worked out again when a text grows. ReturnToPool drops the point, and
 * a late reply to an old question then does nothing.
 */
#include "game/screens/battle/UIInteractionNode.h"

#include <algorithm>

#include "engine/time/Time.h"
#include "framework/core/space/ExtendGeometry.h"
#include "framework/core/waits/Async.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/player/IBattlePlayer.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/SeenFighters.h"

static constexpr float halfSeal = 58, answerBelow = 112;  // that reaches below the prompt

void UIInteractionNode::OnCreated() {
    btn->AddListener({this, &UIInteractionNode::Click});
}

void UIInteractionNode::OnDestroyed() {
    Async::StopAsync(this);  // an answer may still stand there
}

void UIInteractionNode::Show(const Ref<LookPoint>& point) {
    lookPoint = point;
    lookPoint->uiNode = Ref<IInteractionNode>(this);
    isNear = !lookPoint->onCircle();
    ShowStyle(isNear);
    HideFailTips();
}

// At his feet is a place below his picture, also where he has just stepped over it.
static Vector3 PlaceOf(const LookPoint& point, const Camera& eye) {
    constexpr float nearest = 0.3f;  // metres ahead
    auto& view = eye.transform();
    bool isAhead = Vector3::Dot(point.position() - view.position(), view.forward()) > nearest;
    // The substitute is given in the camera's own axes, one metre down and 0.3 ahead, so it still
    // counts as in front of the camera in UpdateNode.
    return isAhead || !point.IsUnderfoot() ? point.position()
                                           : view.position() + view.rotation() * Vector3{0, -1, nearest};
}

void UIInteractionNode::UpdateNode(const Ref<Camera>& eye) {
    Vector3 place = lookPoint && eye ? PlaceOf(*lookPoint, *eye) : Vector3();
    bool isSeen = lookPoint && eye && eye->WorldToScreen(place).z > 0;
    sceneObject().SetActive(isSeen);
    if (!isSeen) return;
    over = UIController::Convert3DToUI(eye, place);
    Place();
    btn->interactable = lookPoint->isButtonActive();
    // At the border it stays as it is, or it would flicker.
    if (lookPoint->IsInVisiable(1) || !lookPoint->IsInVisiable(1.2f)) isNear = !lookPoint->onCircle();
    // Area reads the position that Place has just set, so this test has to come after it.
    if (isNear && isInTheWay()) isNear = false;
}

void UIInteractionNode::Place() {
    RectTransform::Get(transform()).anchoredPosition(KeepClear(over, Reach()));
}

Rect UIInteractionNode::Area() const {
    Vector2 at = RectTransform::Get(transform()).anchoredPosition();
    float words = RectTransform::Get(showTips->sceneObject().parent()->transform()).offsetMax().x;
    return {at.x - halfSeal, at.y - halfSeal, halfSeal + std::max(halfSeal, words), 2 * halfSeal};
}

// His key is for who fights him there, and nothing is to lie over whom he fights. Who turns away from him can
// use it.
bool UIInteractionNode::isInTheWay() {
    constexpr float moment = 0.5f;  // seconds after he has left
    auto& player = IBattlePlayer::current;
    if (!player || !player->condition().isFighting) return false;
    Rect own = Area();
    auto fighters = SeenFighters();
    bool isOver = std::any_of(fighters.begin(), fighters.end(),
                              [&](auto& one) { return ExtendUtil::SharedArea(own, one) > 0; });
    // Each overlapping frame pushes the end further on, so a fighter swaying at the edge doesn't
    // make the prompt flicker.
    if (isOver) restsUntil = Time::sinceStart() + moment;
    return Time::sinceStart() < restsUntil;
}

// Off the controls that way: behind one there may be the next.
static Vector2 Aside(Vector2 place, Vector2 way, Vector2 reach) {
    auto controls = BattleControl::Seen();
    // A push off one control may land on another already checked, so the whole list is gone
    // through as many times as it has entries.
    for (size_t i = 0; i < controls.size(); i++)
        for (auto& control : controls) {
            // Each value is the push that would clear the control on that side; the two overlap
            // only while all four are positive. A control from x 100 to 200 and a place at 150
            // without slips give left 108, and the move to 42 ends the seal exactly at 100.
            float up = control.Max().y - place.y + answerBelow, down = place.y + halfSeal - control.y,
                  left = place.x + std::max(halfSeal, reach.y) - control.x,
                  right = control.Max().x - place.x + std::max(halfSeal, reach.x);
            if (std::min({up, down, left, right}) > 0)
                place = place + way * (way.y > 0 ? up : way.x < 0 ? left : right);
        }
    return place;
}

Vector2 UIInteractionNode::KeepClear(Vector2 place, Vector2 reach) {
    constexpr float border = 120, aboveBars = 264, belowControls = 330;  // with the answer below it
    Vector2 low = UIController::ConvertScreenToUI({0, 0});
    // The origin is the middle of the screen, so negating the lower corner gives the upper one. On
    // a width of 1920, a reach of 300 to the left moves the left bound from -840 to -660.
    float left = low.x + std::max(border, reach.x), right = -low.x - std::max(border, reach.y);
    // Max around min lets the left bound win when the slips are too wide for the screen. The clamp
    // for the height needs ordered bounds, which takes a height of at least 594.
    place = {std::max(left, std::min(place.x, right)),
             std::clamp(place.y, low.y + aboveBars, -low.y - belowControls)};
    // Upward is the fallback; a sideways place wins only when it stays within the bounds and is
    // strictly nearer.
    Vector2 nearest = Aside(place, {0, 1}, reach);
    for (Vector2 way : {Vector2{-1, 0}, Vector2{1, 0}}) {
        Vector2 at = Aside(place, way, reach);
        bool isIn = at.x >= left && at.x <= right;
        if (isIn && (at - place).Length() < (nearest - place).Length()) nearest = at;
    }
    return nearest;
}

Vector2 UIInteractionNode::Reach() const {
    constexpr float margin = 24;
    Vector2 reach;
    for (auto* words : {&showTips, &failTips}) {
        auto& slip = RectTransform::Get((*words)->sceneObject().parent()->transform());
        if (!slip.sceneObject().activeSelf()) continue;
        reach = {std::max(reach.x, margin - slip.offsetMin().x),
                 std::max(reach.y, margin + slip.offsetMax().x)};
    }
    return reach;
}

void UIInteractionNode::TouchableByHand(UIBtnBase& seal) {
    seal.sceneObject().GetComponent<Graphic>()->touchable = PlayerInputCtrl::byTouch();
}

void UIInteractionNode::ShowStyle(bool asButton) {
    TouchableByHand(*btn);
    // Set before SetIconItem, which shows an icon only while this text is empty.
    key->text = PlayerInputCtrl::KeyOf("UIInteractionNode");
    circleIcon->SetActive(!asButton);
    btn->sceneObject().SetActive(asButton);
    if (asButton) SetIconItem(lookPoint->interactiveStyle());
    // Using a thing may change what it offers next.
    auto words = asButton ? lookPoint->tips() : "";
    if (asButton && words.empty() && !key->text.empty()) words = lookPoint->deed();
    Vector2 reached = Reach();
    Say(*showTips, words);
    if ((Reach() - reached).SquaredLength() > 0) Place();  // longer words would leave the picture
}

void UIInteractionNode::SetIconItem(InterActiveStyle style) {
    for (auto& info : icons) {
        info.icon->SetActive(info.station == style && key->text.empty());
        if (info.station != style || !info.mute) continue;
        btn->_config.flag = btn->_config.flag | UIButtonFlag::NoAudio;
        btn->_config.audio = info.audio;
    }
}

// The slip around a text is as long as the text.
void UIInteractionNode::Say(Text& on, const std::string& text) {
    auto& slip = RectTransform::Get(on.sceneObject().parent()->transform());
    slip.sceneObject().SetActive(!text.empty());
    // Hiding a slip leaves its old text and width in place, so showing the same text again needs
    // no new measuring.
    if (text.empty() || on.text == text) return;
    on.text = text;
    slip.sizeDelta({on.preferredSize(0).x + 2.6f * on.size, slip.sizeDelta().y});
}

void UIInteractionNode::Click() {
    if (!lookPoint || !lookPoint->canInteractive()) return;
    auto question = lookPoint->question();
    if (question.empty()) return Use();
    // The popup is answered later. By then the node may be gone or serve another point, which this
    // reply must not use.
    auto use = [self = Ref(this), asked = lookPoint] {
        if (self && self->lookPoint == asked) self->Use();
    };
    CommonPopup::Popup(
        lookPoint->tips(), question, {},
        {{nullptr, Language::GetContent(CommonPopup::notNow)}, {use, Language::GetContent("3270")}});
}

void UIInteractionNode::Use() {
    // Asked again, because the thing may have changed while the question stood open.
    if (!lookPoint || !lookPoint->canInteractive()) return;
    // The use may rebind or release this node, so the point is held apart to compare with
    // afterwards.
    Ref<LookPoint> used = lookPoint;
    used->Interactive();
    if (lookPoint != used || !used) return;  // it is gone
    if (auto answer = used->interactiveTips(); !answer.empty()) Answer(answer);
}

Method UIInteractionNode::Answer(std::string text) {
    // Otherwise the wait of an earlier answer would hide this one too soon.
    Async::StopAsync(this);
    Say(*failTips, text);
    co_await Async::WaitforSeconds(std::max(2.0f, Language::SecondsToRead(text)), this);
    HideFailTips();
}

void UIInteractionNode::HideFailTips() {
    Async::StopAsync(this);
    Say(*failTips, "");
}

void UIInteractionNode::MakeWayFor(const UIInteractionNode& other) {
    auto& slip = RectTransform::Get(failTips->sceneObject().parent()->transform());
    if (!slip.sceneObject().activeSelf()) return;
    Vector2 at = RectTransform::Get(transform()).anchoredPosition() + slip.offsetMin();
    Vector2 size = slip.offsetMax() - slip.offsetMin();
    Rect its = other.Area();
    // The box grows downwards by 112, from 116 to 228 in height, to take in the place of the
    // other's answer.
    its.y -= answerBelow, its.height += answerBelow;
    if (ExtendUtil::SharedArea({at.x, at.y, size.x, size.y}, its) > 0) HideFailTips();
}

void UIInteractionNode::ReturnToPool() {
    HideFailTips();
    lookPoint = {};
}
