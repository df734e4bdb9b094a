/*
 * Walks all canvases in drawing order, and from that one walk come both the batches for the
 * renderer and the list of seen elements that touches and searches use. LayOut fits and lays out
 * the root canvases, draws if a renderer is open, and marks the list as old. The next AllSeen
 * gathers it anew without a brush, and later questions share that result until LayOut runs again.
 * HitTest and FindVisible read the list backwards, because what is drawn last lies on top.
 */
#include "engine/ui/Canvases.h"

#include <cmath>

#include "engine/platform/Screen.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/PartTween.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace Engine {

namespace {

std::vector<Canvases::Seen> seen;
bool isOld = true;  // something may have changed since it was gathered

// Edges are widened to whole pixels, so a mask does not cut into a pixel that its rectangle
// touches only in part.
Rect PixelsOf(const RectTransform& rect) {
    Rect own = rect.rect();
    Vector3 a = rect.TransformPoint({own.x, own.y, 0}),
            b = rect.TransformPoint({own.x + own.width, own.y + own.height, 0});
    float left = std::floor(std::min(a.x, b.x)),
          top = std::floor(float(Screen::height()) - std::max(a.y, b.y));
    return {left, top, std::ceil(std::max(a.x, b.x)) - left,
            std::ceil(float(Screen::height()) - std::min(a.y, b.y)) - top};
}

// A clip without size means everything, so b is the answer. {0, 0, 100, 100} and {80, 50, 100,
// 100} share {80, 50, 20, 50}; with nothing in common the size is -1, which Walk and Brush take as
// nothing seen, and which stays so for all masks further down.
Rect Common(const Rect& a, const Rect& b) {
    if (a.width == 0 && a.height == 0) return b;
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y), right = std::min(a.x + a.width, b.x + b.width),
          bottom = std::min(a.y + a.height, b.y + b.height);
    return right > x && bottom > y ? Rect{x, y, right - x, bottom - y} : Rect{0, 0, -1, -1};
}

// Everything that a canvas shows, in the order of siblings; with a brush it is also drawn.
void Walk(SceneObject& object, const Canvas& canvas, Shade shade, Brush* brush) {
    // The shade comes by value, so what is changed here reaches the children but not the siblings.
    if (!object.activeSelf() || object.IsDestroyed()) return;
    if (auto* rect = RectTransform::Of(&object.transform())) {
        auto& parts = rect->parts;
        if (parts.canvas && parts.canvas != &canvas && parts.canvas->sortsItself) return;  // has its own turn
        if (parts.canvas && !parts.canvas->takesTouches) shade.touches = false;
        for (Shading* one : parts.shadings) one->Change(shade, *rect);
        if (Graphic* graphic = parts.graphic; graphic && !graphic->IsDestroyed() && shade.clip.width >= 0) {
            if (brush) {
                brush->Begin(rect->localToWorld(), shade,
                             graphic->additive ? OverlayBatch::Blend::Additive : OverlayBatch::Blend::Normal);
                graphic->Draw(*brush, rect->rect());
                brush->End();
            }
            seen.push_back(
                {Ref<Graphic>(graphic), shade.clip, shade.touches && graphic->touchable, shade.alpha});
        }
        // Cleared after the element itself is drawn, else its children would inherit the outline.
        shade.outline.a = 0;
        // Comes after the graphic too: a mask clips what lies below it, not its own picture.
        if (parts.mask) shade.clip = Common(shade.clip, PixelsOf(*rect));
    }
    for (auto& child : object.children()) Walk(*child, canvas, shade, brush);
}

void WalkAll(Brush* brush) {
    seen.clear();
    std::vector<Canvas*> sorted;
    for (Canvas* canvas : Canvas::all())
        if (canvas->sortsItself || canvas->isRoot()) sorted.push_back(canvas);
    // Stable, so canvases of equal order keep the order in which they were enabled.
    std::stable_sort(sorted.begin(), sorted.end(), [](Canvas* a, Canvas* b) { return a->order < b->order; });
    for (Canvas* canvas : sorted) {
        // A canvas lifted out of its place still fades with what it belongs to.
        Shade shade;
        std::vector<RectTransform*> around;
        for (SceneObject* at = canvas->sceneObject().parent(); at; at = at->parent())
            if (auto* rect = RectTransform::Of(&at->transform())) around.push_back(rect);
        // The rectangles were gathered from the nearest outward, but the outermost must act first:
        // a group that ignores its parents can only undo what has already been applied. Masks
        // further up are not applied here.
        for (auto rect = around.rbegin(); rect != around.rend(); ++rect)
            for (Shading* one : (*rect)->parts.shadings) one->Change(shade, **rect);
        shade.outline.a = 0;
        Walk(canvas->sceneObject(), *canvas, shade, brush);
    }
}

// Compares names from the object upward. For "MainUI/startBtn" the name startBtn takes 9
// characters with its slash, and the parent must then equal "MainUI". The length test also keeps
// the index of the slash from running below zero.
bool PathEndsWith(const SceneObject& object, std::string_view end) {
    for (const SceneObject* at = &object; at; at = at->parent()) {
        std::string_view name = at->name;
        if (end == name) return true;
        if (end.size() <= name.size() || !end.ends_with(name) || end[end.size() - name.size() - 1] != '/')
            return false;
        end.remove_suffix(name.size() + 1);
    }
    return false;
}

}  // namespace

void Canvases::DispatchTouches() {
    Pointers::Dispatch();
}

void Canvases::LayOut() {
    // Goes over a copy, so the loop stays valid if a canvas is enabled or disabled meanwhile.
    for (Canvas* canvas : std::vector(Canvas::all()))
        if (canvas->isRoot()) {
            canvas->Fit();
            Follow(canvas->sceneObject());
            Layout::Rebuild(canvas->sceneObject());
        }
    if (Renderer::isOpen()) Renderer::SetOverlay(Draw());
    // Set even though Draw has just filled the list: what changes between this and the next
    // question must be noticed.
    isOld = true;
}

std::vector<OverlayBatch> Canvases::Draw() {
    // Lives on between calls, so the buffers for a piece keep their memory; Take leaves it without
    // batches.
    static Brush brush;
    WalkAll(&brush);
    return brush.Take();
}

void Canvases::Follow(SceneObject& object) {
    if (!object.activeSelf()) return;
    if (auto* rect = RectTransform::Of(&object.transform())) rect->Follow();
    for (auto& child : object.children()) Follow(*child);
}

void Canvases::Clear() {
    seen.clear();
    Pointers::Clear();
    Font::Clear();
}

const std::vector<Canvases::Seen>& Canvases::AllSeen() {
    if (std::exchange(isOld, false)) WalkAll(nullptr);
    return seen;
}

std::vector<Ref<SceneObject>> Canvases::HitTest(Vector2 pixels) {
    std::vector<Ref<SceneObject>> hits;
    // Clips count from the top, while the tests on the rectangle use the place as it came, from
    // the bottom.
    Vector2 fromTop{pixels.x, float(Screen::height()) - pixels.y};
    for (auto one = AllSeen().rbegin(); one != seen.rend(); ++one) {
        // The list may be older than the elements in it, so each is checked again for being gone
        // or disabled.
        if (!one->takesTouches || !one->graphic || !one->graphic->isActiveAndEnabled()) continue;
        if (one->clip.width > 0 && !one->clip.Contains(fromTop)) continue;
        auto& rect = one->graphic->rectTransform();
        if (rect.ContainsScreenPoint(pixels) && one->graphic->IsHit(rect.ScreenToLocal(pixels), rect.rect()))
            hits.push_back(Ref<SceneObject>(one->graphic->sceneObject()));
    }
    return hits;
}

bool Canvases::IsTouchable(const SceneObject& element) {
    auto hits = HitTest(CenterOf(element));
    // The topmost hit may also be a child, such as the label on a button.
    return !hits.empty() && hits[0]->IsPartOf(element);
}

Ref<SceneObject> Canvases::FindVisible(const std::string& name) {
    Rect screen{0, 0, float(Screen::width()), float(Screen::height())};
    // The topmost of this name: what is seen itself, or holds something that is seen.
    for (auto one = AllSeen().rbegin(); one != seen.rend(); ++one)
        for (SceneObject* at = one->alpha > 0.01f && one->graphic ? &one->graphic->sceneObject() : nullptr;
             at; at = at->parent())
            if (PathEndsWith(*at, name) && RectTransform::Of(&at->transform()) &&
                screen.Contains(CenterOf(*at)))
                return Ref<SceneObject>(at);
    return {};
}

Vector2 Canvases::CenterOf(const SceneObject& element) {
    auto* rect = RectTransform::Of(&element.transform());
    if (!rect) return {};
    Vector2 middle = rect->rect().Center();
    // Fit scales a root canvas by its factor and centres it on the screen, so world places below
    // it are already pixels.
    Vector3 at = rect->TransformPoint({middle.x, middle.y, 0});
    return {at.x, at.y};
}

void AddUiClasses() {
    Classes::Add<RectTransform, Canvas, CanvasGroup, RectMask, Image, RawImage, RadarImage, Outline, Text,
                 Font, SpriteAtlas, Selectable, Button, Toggle, ToggleGroup, Slider, InputField, LayoutGroup,
                 FitContent, ScrollRect, PartTween>();
}

}  // namespace Engine
