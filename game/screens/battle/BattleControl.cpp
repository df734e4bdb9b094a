/*
 * Places the controls of the battle screen for touch or for keys and pad, and writes the key to
 * press on each. OnCreated notes the designed place; Arrange applies it or the one for keys, then
 * lets ResetValue put stored values on top, and ends with ShowKey. OnFrame repeats this when the
 * player's way of playing changes. StickControl replaces the steps that place it, because it
 * covers half the screen while only its ring is seen.
 */
#include "game/screens/battle/BattleControl.h"

#include "engine/input/Input.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIController.h"
#include "game/screens/battle/DynamicJoystick.h"

void BattleControl::OnCreated() {
    UILocationRead::OnCreated();
    designed = RectTransform::Get(transform()).anchoredPosition();
}

void BattleControl::OnEnabled() {
    // OnDisabled takes it out again, so the list holds the enabled controls.
    all.push_back(Ref<BattleControl>(this));
    Arrange();
}

std::vector<Rect> BattleControl::Seen() {
    std::vector<Rect> places;
    for (auto& one : all) {
        bool isPrompt = one->key == "UIInteractionNode";
        // Prompts are left out, and so are controls hidden for keys, unless the player uses touch.
        if (isPrompt || (!one->isSeen && !PlayerInputCtrl::byTouch())) continue;
        auto& part = one->drawn();
        auto onPage = [&](Vector2 corner) {
            Vector3 pixels = part.TransformPoint({corner.x, corner.y, 0});
            return UIController::ConvertScreenToUI({pixels.x, pixels.y});
        };
        // Corners at -100, -50 and 100, 50 give a size of 200 by 100.
        Vector2 low = onPage(part.rect().Min()), size = onPage(part.rect().Max()) - low;
        places.push_back({low.x, low.y, size.x, size.y});
    }
    return places;
}

// Keys and pads have the same places.
void BattleControl::OnFrame() {
    auto before = std::exchange(shownFor, PlayerInputCtrl::hands);
    if (Input::wentDown("Keys Changed")) ShowKey();
    if (before == shownFor) return;
    // A change to or from touch moves things; between keys and pad only the names differ.
    before == PlayerInputCtrl::Hands::Touch || PlayerInputCtrl::byTouch() ? Arrange() : ShowKey();
}

void BattleControl::NameKeyOf(const std::string& control) {
    key = control;
    ShowKey();
}

void BattleControl::HasKey(bool has) {
    // AssExcuteBtnNode calls this on each frame, so the label is rebuilt only on a change.
    if (std::exchange(hasKey, has) != has) ShowKey();
}

void BattleControl::StandAt(Vector2 anchored) {
    designed = anchored;
    // If OnCreated is still to come, it reads this very position as the designed one.
    RectTransform::Get(transform()).anchoredPosition(anchored);  // it may not have been seen yet
    Arrange();
}

void BattleControl::Arrange() {
    shownFor = PlayerInputCtrl::hands;
    // A place of 0, 0 has length 0 and leaves the control as designed, at scale 1.
    bool byTouch = PlayerInputCtrl::byTouch(), isMoved = !byTouch && place.SquaredLength() > 0;
    auto& rect = RectTransform::Get(transform());
    if (isMovable()) {
        rect.anchoredPosition(isMoved ? place : designed);
        rect.localScale(Vector3::one * (isMoved ? scale : 1));
    }
    // Transparency hides it, while the object stays active and goes on noticing changes in
    // OnFrame.
    if (auto group = sceneObject().GetComponent<CanvasGroup>()) group->alpha = byTouch || isSeen;
    ResetValue();
    ShowKey();
}

void BattleControl::ShowKey() {
    auto* cap = RectTransform::Of(transform().Find("Key"));
    if (!cap) return;
    // Without a key of its own set, the control is looked up by its object's name.
    std::string name = hasKey ? PlayerInputCtrl::KeyOf(key.empty() ? sceneObject().name : key) : "";
    cap->sceneObject().SetActive(!name.empty());
    auto text = cap->sceneObject().GetComponentInChildren<Text>(true);
    text->text = name;
    cap->siblingIndex(transform().childCount() - 1);  // over what else lies on it
    float height = cap->sizeDelta().y;
    // With a height of 40 and a text size of 20, a name 60 wide gets 80, and one 12 wide stays
    // square at 40.
    cap->sizeDelta({std::max(height, text->preferredSize(0).x + text->size), height});

    // Below a large control at the lower edge it would leave the picture.
    if (!keyPlace) keyPlace = cap->anchoredPosition();
    // Back to the designed place first, or the lifts of repeated calls would add up.
    cap->anchoredPosition(*keyPlace);
    float out = -cap->TransformPoint({0, cap->rect().y, 0}).y;
    // The overhang is in pixels and the position in local units: 12 pixels at a scale of 1.5 lift
    // it by 8.
    if (out > 0) cap->anchoredPosition(*keyPlace + Vector2{0, out / transform().lossyScale().y});
}

static DynamicJoystick& StickOf(const Component& control) {
    // The joystick must sit on the same object, as it is used unchecked.
    return *control.sceneObject().GetComponent<DynamicJoystick>();
}

RectTransform& StickControl::drawn() const {
    // Seen therefore reports the ring, not the half of the screen that takes the touch.
    return *StickOf(*this).backGround;
}

void StickControl::OnCreated() {
    BattleControl::OnCreated();
    auto& place = StickOf(*this).defaultJoyStickAnchoredPos;
    ring = {place.x, place.y};
}

void StickControl::Arrange() {
    // The designed place comes first, since the base then calls ResetValue, which may put the
    // stored one over it.
    Rest(ring, 1);
    BattleControl::Arrange();
}

void StickControl::ResetValue() {
    auto stored = Stored();
    if (!stored.hasKey) return;
    auto screen = RectTransform::Get(*transform().parent()).rect();
    // The parent's rect starts at its lower left. With x at -800, a stored -500 becomes 300 from
    // the left edge.
    Rest({stored.position.x - screen.x, stored.position.y - screen.y}, stored.scale);
    // Set after Arrange has chosen its own alpha, so the stored one wins.
    sceneObject().GetComponent<CanvasGroup>()->alpha = stored.alpha;
}

void StickControl::Rest(Vector2 place, float scale) {
    float half = RectTransform::Get(*transform().parent()).rect().width / 2;
    // On a parent 1600 wide, 1300 lies right of 800: the stick takes the right half and rests at
    // 500 within it, and look gets the left.
    bool isRight = place.x > half;
    auto share = [](RectTransform& thumb, bool right) {
        thumb.Anchors({right ? 0.5f : 0, 0}, {right ? 1 : 0.5f, 1});
    };
    share(RectTransform::Get(transform()), isRight);
    if (look) share(*look, !isRight);
    StickOf(*this).Rest({isRight ? place.x - half : place.x, place.y}, scale);
}
