#include "game/lessons/TeachingHint.h"

#include "engine/loop/Stage.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "framework/core/space/ExtendGeometry.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/Language.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "game/lessons/TeachingManager.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/battle/BattleControl.h"
#include "game/screens/battle/GameUI.h"
#include "game/screens/battle/SeenFighters.h"

static constexpr float edge = 44, gap = 20;             // inside the card; between its parts
static constexpr float longest = 620, shortened = 440;  // line of the text; of one that is read in a fight
static constexpr Vector2 corner{edge, 2 - edge};
static constexpr float reach = 70;     // from the control to the card
static constexpr float skipRoom = 76;  // beyond the card, for the way out of the lesson

static void Leave() {
    if (TeachingManager::CurTeaching) TeachingManager::CurTeaching->EndTeaching();
}

void TeachingHint::OnCreated() {
    skipBtn->AddListener(&Leave);
}

void TeachingHint::Show(SceneObject& shown, bool canLeave, bool isToRead) {
    control = shown;
    isRead = isToRead;
    stood = 0;
    aside.reset();
    skipBtn->sceneObject().SetActive(canLeave);
    OnAfterFrame();
}

std::string TeachingHint::How() const {
    if (PlayerInputCtrl::byTouch()) return Language::GetContent(gesture);
    auto& name = key.empty() ? control->name : key;
    // While a lesson holds all else, only a button of its own works a control: a pad's "B" leaves the lesson.
    bool holds = skipBtn->sceneObject().activeSelf();
    bool hasOwn = !holds || !PlayerInputCtrl::SourceOf(name, PlayerInputCtrl::hands).empty();
    if (auto own = PlayerInputCtrl::KeyOf(name); hasOwn && !own.empty()) return own;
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
    cap->sizeDelta({std::max(how->preferredSize(0).x + 44, cap->sizeDelta().y), cap->sizeDelta().y});
    float key = cap->sizeDelta().x + gap;
    // "Space: dodge", but "Out of breath. Click: go on".
    float before = isRead ? 0 : key;
    Vector2 head = Place(*title, {corner.x + before, corner.y + 2});
    cap->anchoredPosition({corner.x + (isRead ? head.x + gap : 0), corner.y});
    Vector2 below{corner.x, corner.y - cap->sizeDelta().y - gap};
    Vector2 words = Place(*text, below, isRead ? shortened : longest);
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

static Rect Around(Vector2 middle, Vector2 size) {
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}
static Rect Both(const Rect& a, const Rect& b) {
    Vector2 low{std::min(a.x, b.x), std::min(a.y, b.y)},
        high{std::max(a.Max().x, b.Max().x), std::max(a.Max().y, b.Max().y)};
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}
static bool Meet(const Rect& a, const Rect& b) {
    return ExtendUtil::SharedArea(a, b) > 0;
}

RectTransform& TeachingHint::page() const {
    return RectTransform::Get(transform());
}

Rect TeachingHint::OnPage(const RectTransform& part) const {
    Rect own = part.rect();
    auto point = [&](Vector2 corner) {
        Vector3 pixels = part.TransformPoint({corner.x, corner.y, 0});
        return page().ScreenToLocal({pixels.x, pixels.y});
    };
    Vector2 low = point(own.Min()), high = point(own.Max());
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// What is seen of it: its plate, or all its parts but for light and labels. No size when there is nothing.
Rect TeachingHint::Drawn(const SceneObject& whole) const {
    auto* plate = RectTransform::Of(&whole.transform());
    if (plate && plate->parts.graphic && plate->parts.graphic->shownColor().a > 0.1f) return OnPage(*plate);
    Rect all;
    for (auto& one : Canvases::AllSeen()) {
        if (!one.graphic || one.graphic->additive || dynamic_cast<const Text*>(one.graphic.Get())) continue;
        if (one.alpha * one.graphic->shownColor().a < 0.1f) continue;
        if (!one.graphic->sceneObject().IsPartOf(whole)) continue;
        Rect part = OnPage(one.graphic->rectTransform());
        all = all.width > 0 ? Both(all, part) : part;
    }
    return all;
}

// Health, stamina and energy of who fights.
Rect TeachingHint::Bars() const {
    auto top = UIController::currentUI();
    auto* battle = top ? dynamic_cast<GameUI*>(top->viewBase().Get()) : nullptr;
    return battle ? Drawn(battle->playerStateUI->topRoot->sceneObject()) : Rect();
}

// Rings what is round, frames what is long; gives the room that this takes. Bars lie close together: the
// frame of a thin one is finer, and none has paper.
Rect TeachingHint::Mark(const Rect& place) {
    constexpr float thin = 16, fine = 0.6f;
    Vector2 middle = place.Center(), size = place.Size();
    float longer = std::max(size.x, size.y), shorter = std::min(size.x, size.y);
    bool isLong = longer > shorter * 1.25f;
    ring->sceneObject().SetActive(!isLong);
    frame->sceneObject().SetActive(isLong);
    paper->SetActive(size.x > size.y && shorter >= thin && !Meet(place, Bars()));
    for (auto& mark : {ring, frame}) mark->anchoredPosition(middle);
    ring->sizeDelta({longer, longer});
    float scale = shorter < thin ? fine : 1;
    Vector2 room = size + Vector2{24, 24} * scale;
    frame->localScale(Vector3::one * scale);
    frame->sizeDelta(room * (1 / scale));
    return Around(middle, isLong ? room : Vector2{longer, longer} * 1.12f);
}

// On the side where there is more room; beside what is so tall that the card and the way out wouldn't fit
// over it.
void TeachingHint::PlaceCard(const Rect& lit, Vector2 size) {
    Rect screen = page().rect(), bars = Bars();
    Vector2 middle = lit.Center(), room = screen.Size() / 2 - Vector2{60, 90} - size / 2;
    float side = middle.x > 0 ? -1.0f : 1.0f, far = lit.width / 2 + reach;
    Vector2 at{middle.x + side * (far + size.x / 2), std::clamp(middle.y, -room.y, room.y)};
    float tall = lit.height / 2 + reach + size.y + skipRoom;
    bool isTall = tall > screen.height / 2 + std::abs(middle.y);
    bool isBeside = (isTall || std::abs(middle.x) > screen.width * 0.16f) && !Meet(Around(at, size), bars);
    if (isBeside) {
        line->sizeDelta({reach, 3});
        line->anchoredPosition({middle.x + side * (far - reach / 2), middle.y});
    } else {
        side = middle.y > 0 ? -1.0f : 1.0f, far = lit.height / 2 + reach;
        at = {std::clamp(middle.x, -room.x, room.x), middle.y + side * (far + size.y / 2)};
        line->sizeDelta({3, reach});
        line->anchoredPosition({middle.x, middle.y + side * (far - reach / 2)});
    }
    card->anchoredPosition(at);
    // At the right corner that is away from the control, or from the bars.
    PlaceSkip((!isBeside && middle.y < 0) || Meet(Around(at - Vector2{0, 80}, size), bars));
}

void TeachingHint::PlaceSkip(bool isAbove) {
    auto& skip = RectTransform::Get(skipBtn->transform());
    skip.Anchors({1, float(isAbove)}, {1, float(isAbove)});
    skip.anchoredPosition({0, isAbove ? skipRoom - skip.rect().height : -skipRoom});
}

// Who fights sees the bars, and whom he fights: it stands above them, beside the middle.
void TeachingHint::PlaceOverBars(const Rect& lit, Vector2 size) {
    constexpr float inside = 30;  // where the line leaves the bar
    float top = std::max(Bars().Max().y, lit.Max().y), left = lit.x + inside;
    card->anchoredPosition({left + inside - size.x / 2, top + reach / 2 + size.y / 2});
    line->sceneObject().SetActive(lit.Max().y >= top);  // else it would cross another one
    line->sizeDelta({3, reach / 2});
    line->anchoredPosition({left, top + reach / 4});
    PlaceSkip(true);
}

bool TeachingHint::HidesFighter() const {
    Rect own = OnPage(*card);
    auto all = SeenFighters();
    return std::any_of(all.begin(), all.end(), [&](auto& one) {
        return ExtendUtil::SharedArea(own, one) > own.width * own.height / 10;
    });
}

// Where the card would hide a fighter, it goes to an edge of the picture that is free, as near to its control
// as can be, and stays there as long as that is so. Who is surrounded sees no card until there is room.
void TeachingHint::KeepClear(const Rect& lit, Vector2 size) {
    auto covered = SeenFighters();
    auto hides = [&](Vector2 at) {
        float sum = 0;
        for (auto& one : covered) sum += ExtendUtil::SharedArea(Around(at, size), one);
        return sum;
    };
    constexpr float little = 400;
    card->sceneObject().SetActive(true);
    if (!aside && hides(card->anchoredPosition()) < little) return;
    for (auto& control : BattleControl::Seen()) covered.push_back(control);
    covered.push_back(Bars());
    covered.push_back(lit);
    Vector2 room = page().rect().Size() / 2 - Vector2{40, 40} - size / 2;
    auto place = [=](Vector2 part) { return Vector2{part.x * room.x, part.y * room.y}; };
    auto cost = [&](Vector2 part) { return 10 * hides(place(part)) + (place(part) - lit.Center()).Length(); };
    if (!aside || hides(place(*aside)) > little) {
        aside = Vector2{0, 1};
        for (float x : {-1.0f, 0.0f, 1.0f})
            for (float y : {-1.0f, -0.5f, 0.0f, 0.5f})
                if (cost({x, y}) < cost(*aside)) aside = Vector2{x, y};
    }
    card->anchoredPosition(place(*aside));
    line->sceneObject().SetActive(false);
    PlaceSkip(aside->y < 0);
    bool isHeld = skipBtn->sceneObject().activeSelf();  // nobody strikes meanwhile
    card->sceneObject().SetActive(isHeld || !HidesFighter());
}

// Without a control to be seen the card hangs from the upper edge: below it the level speaks, and lies what
// can be used.
void TeachingHint::OnAfterFrame() {
    finger->SetActive(sways && PlayerInputCtrl::byTouch());
    cap->sceneObject().SetActive(!isRead || !UICommpont::isFreezed());  // "go on" only once one can
    auto* rect = control ? RectTransform::Of(&control->transform()) : nullptr;
    if (!rect) return;
    Rect place = OnPage(*rect), screen = page().rect();
    Vector2 size = Fit();
    bool isSeen = place.height < screen.height * 0.8f && IsClear(*control);
    for (auto& mark : {ring, frame, line}) mark->sceneObject().SetActive(isSeen);
    Rect lit = isSeen ? Mark(place) : Rect();
    if (!isSeen)
        card->anchoredPosition({0, -screen.y - 165});
    else
        Meet(place, Bars()) ? PlaceOverBars(lit, size) : PlaceCard(lit, size);
    KeepClear(lit, size);
    if (Stage::options().developer) Watch(lit);
}

// Whoever tries the game hears of a hint that leaves out what it speaks of, or hides it, the bars, a fighter
// or its own way out.
void TeachingHint::Watch(const Rect& lit) {
    constexpr float settled = 1;
    float before = std::exchange(stood, stood + Time::unscaledDeltaTime());
    if (before >= settled || stood < settled) return;
    Rect all = Drawn(*control), own = OnPage(*card), bars = Bars();
    auto say = [&](const char* what) { Log::Error("the hint for ", control->Path(), " ", what); };
    bool isSeen = lit.width > 0;
    if (isSeen && (lit.width < all.width * 0.8f || lit.height < all.height * 0.8f))
        say("frames a part of it");
    if (isSeen && Meet(own, all)) say("covers it");
    if (Meet(own, bars)) say("covers health or energy");
    Rect skip = OnPage(RectTransform::Get(skipBtn->transform()));
    bool isWhole = ExtendUtil::SharedArea(skip, page().rect()) > 0.99f * skip.width * skip.height;
    if (skipBtn->sceneObject().activeSelf() && (!isWhole || Meet(skip, lit))) say("hides how to leave it");
    if (card->sceneObject().activeSelf() && HidesFighter()) say("covers who fights");
}
