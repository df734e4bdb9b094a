#include "game/lessons/TeachingHint.h"

#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "game/lessons/TeachingManager.h"
#include "game/screens/PlayerInputCtrl.h"

static constexpr float edge = 44, gap = 20;             // inside the card; between its parts
static constexpr float longest = 620, shortened = 440;  // line of the text; of one that is read in a fight
static constexpr Vector2 corner{edge, 2 - edge};
static constexpr float reach = 70;  // from the control to the card
static constexpr float bars = 170;  // health and energy take so much of the lower edge

static void Leave() {
    if (TeachingManager::CurTeaching) TeachingManager::CurTeaching->EndTeaching();
}

void TeachingHint::OnCreated() {
    skipBtn->AddListener(&Leave);
}

void TeachingHint::Show(SceneObject& shown, bool canLeave, bool isToRead) {
    control = shown;
    isRead = isToRead;
    isTold = isToRead && !canLeave;
    skipBtn->sceneObject().SetActive(canLeave);
    OnAfterFrame();
}

std::string TeachingHint::How() const {
    if (PlayerInputCtrl::byTouch()) return Language::GetContent(gesture);
    auto name = PlayerInputCtrl::KeyOf(key.empty() ? control->name : key);
    if (!name.empty()) return name;
    return PlayerInputCtrl::hands == PlayerInputCtrl::Hands::Pad ? "A" : Language::GetContent("3702");
}

static Vector2 Place(Text& text, Vector2 at, float width = 0) {
    auto& rect = text.rectTransform();
    Vector2 size = text.text.empty() ? Vector2() : text.preferredSize(width);
    rect.anchoredPosition(at);
    rect.sizeDelta({width > 0 ? width : size.x, size.y});
    return size;
}

Vector2 TeachingHint::Fit() {
    how->text = isRead ? ExtendUtil::Format(Language::GetContent("3708"), {How()}) : How();
    cap->sceneObject().SetActive(!isTold);
    cap->sizeDelta({std::max(how->preferredSize(0).x + 44, cap->sizeDelta().y), cap->sizeDelta().y});
    float key = isTold ? 0 : cap->sizeDelta().x + gap;
    // "Space: dodge", but "Out of breath. Click: go on".
    float before = isRead ? 0 : key;
    Vector2 head = Place(*title, {corner.x + before, corner.y + 2});
    cap->anchoredPosition({corner.x + (isRead ? head.x + gap : 0), corner.y});
    Vector2 below{corner.x, corner.y - cap->sizeDelta().y - gap};
    Vector2 words = Place(*text, below, isTold ? shortened : longest);
    Vector2 size{std::max(key + head.x, words.x) + 2 * edge, cap->sizeDelta().y + 2 * edge};
    if (words.y > 0) size.y += words.y + gap / 2;
    card->sizeDelta(size);
    return size;
}

// With keys and a mouse, stick and attack are there, but not seen.
static bool IsClear(const SceneObject& control) {
    for (auto* at = &control; at; at = at->parent())
        if (auto group = at->GetComponent<CanvasGroup>(); group && group->alpha <= 0) return false;
    return true;
}

// At the right corner of the card that is away from the control.
void TeachingHint::PlaceSkip(bool above) {
    auto& rect = RectTransform::Get(skipBtn->transform());
    float edge = above ? 1 : 0;
    rect.Anchors({1, edge}, {1, edge});
    rect.anchoredPosition({0, above ? 12 : -12 - rect.rect().height});
}

// Beside the control, on the side where there is more room. Without one to be seen the card hangs from
// the upper edge: below it the level speaks, and lies what can be used.
void TeachingHint::OnAfterFrame() {
    finger->SetActive(sways && PlayerInputCtrl::byTouch());
    auto* rect = control ? RectTransform::Of(&control->transform()) : nullptr;
    if (!rect) return;
    auto& page = RectTransform::Get(transform());
    Rect screen = page.rect(), own = rect->rect();
    auto point = [&](float x, float y) {
        Vector3 pixels = rect->TransformPoint({x, y, 0});
        return page.ScreenToLocal({pixels.x, pixels.y});
    };
    Vector2 low = point(own.x, own.y), high = point(own.x + own.width, own.y + own.height);
    Vector2 middle = (low + high) / 2, half = (high - low) / 2, size = Fit();
    bool isSeen = half.y < screen.height / 3 && IsClear(*control);
    bool isLong = std::max(half.x, half.y) > std::min(half.x, half.y) * 1.25f;
    ring->sceneObject().SetActive(isSeen && !isLong);
    frame->sceneObject().SetActive(isSeen && isLong);
    paper->SetActive(half.x > half.y && !isTold);  // it would lie over the bar that is told of
    line->sceneObject().SetActive(isSeen);
    if (!isSeen) return card->anchoredPosition({0, -screen.y - 165});

    for (auto& mark : {ring, frame}) mark->anchoredPosition(middle);
    float radius = std::max(half.x, half.y);
    ring->sizeDelta({radius * 2, radius * 2});
    frame->sizeDelta({half.x * 2 + 24, half.y * 2 + 24});
    half = isLong ? half + Vector2{12, 12} : Vector2{radius, radius} * 1.12f;

    // Nobody fights behind a card, nor without seeing his health.
    bool hidesBars = !PlayerInputCtrl::byTouch() && middle.y - size.y / 2 < bars - screen.height / 2;
    bool isBeside = isTold || (std::abs(middle.x) > screen.width * 0.16f && !hidesBars);
    Vector2 room{screen.width / 2 - 60 - size.x / 2, screen.height / 2 - 90 - size.y / 2}, at;
    if (isBeside) {
        float side = isTold || middle.x > 0 ? -1.0f : 1.0f;
        at = {middle.x + side * (half.x + reach + size.x / 2), std::clamp(middle.y, -room.y, room.y)};
        line->sizeDelta({reach, 3});
        line->anchoredPosition({middle.x + side * (half.x + reach / 2), middle.y});
    } else {
        float side = middle.y > 0 ? -1.0f : 1.0f;
        at = {std::clamp(middle.x, -room.x, room.x), middle.y + side * (half.y + reach + size.y / 2)};
        line->sizeDelta({3, reach});
        line->anchoredPosition({middle.x, middle.y + side * (half.y + reach / 2)});
    }
    card->anchoredPosition(at);
    PlaceSkip(!isBeside && middle.y < 0);
}
