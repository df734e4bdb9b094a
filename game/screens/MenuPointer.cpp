#include "game/screens/MenuPointer.h"

#include <limits>

#include "engine/input/Input.h"
#include "engine/object/World.h"
#include "engine/platform/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/RootCanvas.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleTypes.h"
#include "game/progression/AdsWait.h"
#include "game/progression/UIMoney.h"
#include "game/screens/MenuSlip.h"

using Controls = std::vector<Ref<Selectable>>;

static Vector2 CenterOf(const Component& control) {
    return Canvases::CenterOf(control.sceneObject());
}

static Ref<Selectable> At(Vector2 place) {
    auto hits = Canvases::HitTest(place);
    return hits.empty() ? Ref<Selectable>() : hits[0]->GetComponentInParent<Selectable>();
}

Controls MenuPointer::Pressable() {
    Controls found;
    Rect screen{0, 0, float(Screen::width()), float(Screen::height())};  // a card may have slid out of it
    for (auto& scene : World::scenes())
        for (auto& root : scene->roots())
            for (auto& control : root->GetComponentsInChildren<Selectable>())
                if (At(CenterOf(*control)) == control && screen.Contains(CenterOf(*control)))
                    found.push_back(control);
    return found;
}

static Vector2 HalfOf(const Selectable* control) {
    if (!control) return {};
    auto& rect = RectTransform::Get(control->transform());
    return rect.rect().Size() * (rect.lossyScale().x / 2);
}

// What fills the screen behind other controls takes presses beside them. No key goes there, unless
// they begin there.
static bool IsGround(const Selectable& control) {
    Vector2 half = HalfOf(&control);
    return half.x * 2 >= Screen::width() && half.y * 2 >= Screen::height();
}

// The one thing that a page asks for is vermilion.
static bool IsVermilion(const Selectable& control) {
    return control.picture && control.picture->sprite && control.picture->sprite->name == "Primary";
}

static bool AsksForAds(const Selectable& control) {
    return bool(control.sceneObject().GetComponentInChildren<AdsWait>());
}

// What can't be pressed in a list can still be read.
static bool IsOfUse(const Selectable& control) {
    return control.CanBeUsed() || control.sceneObject().GetComponentInParent<ScrollRect>();
}

// The nearest one that lies that way and is of use. What overlaps across the way isn't aside, however wide
// it is; the next step is found also from further away.
static Ref<Selectable> Next(const Controls& controls, const Ref<Selectable>& now, Vector2 from, Vector2 way) {
    Ref<Selectable> next;
    float nearest = std::numeric_limits<float>::max();
    Vector2 across{std::abs(way.y), std::abs(way.x)};
    for (auto& control : controls) {
        Vector2 to = CenterOf(*control) - from;
        float ahead = Vector2::Dot(to, way), offset = (to - way * ahead).Length();
        float aside =
            std::max(0.0f, offset - Vector2::Dot(HalfOf(control.Get()) + HalfOf(now.Get()), across));
        float distance = (ahead + aside * 2 + offset * 0.1f) * (IsVermilion(*control) ? 0.5f : 1);
        if (ahead < 4 || aside > ahead * 2 || distance >= nearest || !IsOfUse(*control) || IsGround(*control))
            continue;
        nearest = distance;
        next = control;
    }
    return next;
}

// Which control keys begin with; the least rank first. Keys that lead somewhere begin in the list, where one
// chooses what the vermilion button is about. Nobody is led to the store.
static int Rank(const Selectable& control, bool leads) {
    enum { Line, Choice, NextStep, Chosen, Other, Plus };
    auto* choice = dynamic_cast<const Toggle*>(&control);
    auto* slip = dynamic_cast<const MenuSlip*>(&control);
    if (leads && control.isSelected() && control.sceneObject().GetComponentInParent<ScrollRect>())
        return Line;
    if (leads && choice && choice->isOn() && choice->toggleGroup()) return Choice;
    if (slip ? slip->isLit() : IsVermilion(control)) return NextStep;
    if (control.sceneObject().GetComponentInParent<UIMoney>()) return Plus;
    return control.isSelected() ? Chosen : Other;
}

static bool IsChosen(const Selectable& control) {
    auto* choice = dynamic_cast<const Toggle*>(&control);
    return choice ? choice->isOn() : control.isSelected();
}

// What KeysBegin marks, of a list its chosen line, else the nearest to the middle of those with the least
// rank; never an advertisement. Of two that are as near it is the one that lies the way of the press.
static Ref<Selectable> NextStep(Vector2 way = {}) {
    Vector2 middle{Screen::width() / 2.0f, Screen::height() / 2.0f};
    Ref<Selectable> best, marked;
    std::pair least{std::numeric_limits<int>::max(), 0.0f};
    for (auto& control : MenuPointer::Pressable()) {
        bool begins = bool(control->sceneObject().GetComponentInParent<KeysBegin>());
        if (!control->CanBeUsed() || AsksForAds(*control) || (IsGround(*control) && !begins)) continue;
        if (begins) {
            if (IsChosen(*control)) return control;
            if (!marked) marked = control;
        }
        Vector2 from = CenterOf(*control) - middle;
        std::pair cost{Rank(*control, way.SquaredLength() > 0),
                       from.Length() - Vector2::Dot(from, way) * 0.1f};
        if (cost >= least) continue;
        least = cost;
        best = control;
    }
    return marked ? marked : best;
}

static Ref<Selectable> Under() {  // the pointer
    return At(Input::pointer());
}

void MenuPointer::Choose(const Ref<Selectable>& control) {
    glides = false;
    chosen = control;
    hidden = 0;
    if (!control) return;
    if (IsVermilion(*control) || AsksForAds(*control) ||
        control->sceneObject().GetComponentInParent<UIMoney>())
        last.erase(screen);  // whoever comes back doesn't pay or watch by mistake
    else
        last[screen] = control;
    if (auto list = control->sceneObject().GetComponentInParent<ScrollRect>())
        list->Show(static_cast<const RectTransform&>(control->transform()));
    Input::Point(at = CenterOf(*control));
}

void MenuPointer::Glide(Vector2 way) {
    guides = false;
    glides = true;
    Vector2 to = Input::pointer() + way;
    Input::Point(
        {std::clamp(to.x, 0.0f, Screen::width() - 1.0f), std::clamp(to.y, 0.0f, Screen::height() - 1.0f)});
}

void MenuPointer::Step(Vector2 way) {
    bool isFirst = untilNext == 0;
    if (!isFirst && (untilNext -= Time::unscaledDeltaTime()) > 0) return;
    untilNext = isFirst ? 0.4f : 0.12f;
    if (!std::exchange(guides, true)) {
        chosen = nullptr, at = Input::pointer();
        if (!Under()) return Choose(NextStep(way));
    }
    if (auto slider = chosen.As<Slider>(); slider && way.x != 0) {
        if (slider->CanBeUsed()) slider->value(slider->value() + way.x * (slider->high - slider->low) / 20);
        return;
    }
    if (!chosen) chosen = Under();
    // A list is gone through to its end, also where it isn't seen yet, before what lies beyond it.
    auto list = chosen ? chosen->sceneObject().GetComponentInParent<ScrollRect>() : Ref<ScrollRect>();
    Ref<Selectable> next;
    if (list)
        next = Next(list->content->sceneObject().GetComponentsInChildren<Selectable>(), chosen, at, way);
    if (!next) next = Next(Pressable(), chosen, at, way);
    if (next) Choose(next);
}

// Whether there is nothing else to press.
static bool IsOnlyOne(const Ref<Selectable>& control) {
    auto all = MenuPointer::Pressable();
    return control && std::none_of(all.begin(), all.end(), [&](auto& other) {
               return !(other == control) && other->CanBeUsed() && !IsGround(*other);
           });
}

// The first press shows what the next one will do, unless there is no choice. A stick that has led the
// pointer onto a map presses there.
void MenuPointer::Press(bool down) {
    if (down && !Under() && !(glides && Pointers::CanDrag(Input::pointer()))) {
        guides = true;
        Choose(NextStep());
        if (!IsOnlyOne(chosen)) return;
    }
    if (down && guides && chosen.As<Slider>()) return;  // it would jump to its middle
    Input::SetFinger(0, Input::pointer(), down);
}

void MenuPointer::OnFrame(bool isMenu) {
    auto top = UIController::currentUI();
    std::string now = (top ? top->m_winName : "") + (CommonPopup::isPopup ? "?" : "");
    if (std::exchange(screen, now) != now) chosen = nullptr, glides = false;
    if (!isMenu || (Input::pointer() - at).SquaredLength() > 4) guides = false;  // the mouse does
    if (guides)
        Follow();
    else
        chosen = nullptr, at = Input::pointer();
    Frame();
}

// Whoever comes back to a screen goes on where he was.
void MenuPointer::Follow() {
    hidden = chosen && Canvases::IsTouchable(chosen->sceneObject()) ? 0 : hidden + Time::unscaledDeltaTime();
    if (hidden > 0.2f && !UIController::isBusy()) {
        auto before = last[screen];
        bool goesOn = before && !CommonPopup::isPopup && Canvases::IsTouchable(before->sceneObject()) &&
                      IsOfUse(*before);
        Choose(goesOn ? before : NextStep());
    } else if (chosen && (CenterOf(*chosen) - at).SquaredLength() > 100) {
        Input::Point(at = CenterOf(*chosen));  // not each frame: a hand on the mouse couldn't get away
    }
}

void MenuPointer::Frame() const {
    auto* frame = RootCanvas::Instance ? RootCanvas::Instance->transform().Find("Pointed") : nullptr;
    if (!frame) return;
    bool isSeen = chosen && !IsGround(*chosen);
    frame->sceneObject().SetActive(isSeen);
    if (!isSeen) return;
    auto& control =
        chosen->picture ? chosen->picture->rectTransform() : RectTransform::Get(chosen->transform());
    Vector2 middle = control.rect().Center();
    frame->position(control.TransformPoint({middle.x, middle.y, 0}));
    frame->rotation(control.rotation());
    RectTransform::Get(*frame).SetSize(
        control.rect().Size() * (control.lossyScale().x / frame->lossyScale().x) + Vector2{22, 22});
}
