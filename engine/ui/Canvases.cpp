#include "engine/ui/Canvases.h"

#include "engine/platform/Screen.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Pointer.h"

namespace Engine {

namespace {

// What was drawn last, in its order: touches are met by what is seen.
struct Seen {
    Ref<Graphic> graphic;
    Rect clip;
    bool takesTouches;
};
std::vector<Seen> seen;

struct State {
    float alpha = 1;
    bool touches = true;
    Rect clip;  // pixels from the top left; no size: everything
};

Rect PixelsOf(const RectTransform& rect) {
    Rect own = rect.rect();
    Vector3 a = rect.TransformPoint({own.x, own.y, 0}), b = rect.TransformPoint({own.x + own.width, own.y + own.height, 0});
    return {std::floor(std::min(a.x, b.x)), std::floor(float(Screen::height()) - std::max(a.y, b.y)), std::ceil(std::abs(b.x - a.x)), std::ceil(std::abs(b.y - a.y))};
}

Rect Common(const Rect& a, const Rect& b) {
    if (a.width == 0 && a.height == 0) return b;
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y), right = std::min(a.x + a.width, b.x + b.width), top = std::min(a.y + a.height, b.y + b.height);
    return right > x && top > y ? Rect{x, y, right - x, top - y} : Rect{0, 0, -1, -1};
}

void Draw(const SceneObject& object, Brush& brush, State state, const Canvas* root) {
    if (!object.activeSelf() || object.IsDestroyed()) return;
    auto* rect = dynamic_cast<const RectTransform*>(&object.transform());
    Graphic* graphic = nullptr;
    for (auto& component : object.components()) {
        if (!component->isActiveAndEnabled() || component->IsDestroyed()) continue;
        if (auto* canvas = dynamic_cast<Canvas*>(component.Get()); canvas && canvas != root && canvas->sortsItself) return;  // has its own turn
        if (auto* group = dynamic_cast<CanvasGroup*>(component.Get())) {
            state.alpha = (group->ignoresParents ? 1 : state.alpha) * group->alpha;
            state.touches = (group->ignoresParents || state.touches) && group->blocksTouches;
        } else if (auto* one = dynamic_cast<Graphic*>(component.Get())) {
            graphic = one;
        }
    }
    if (graphic && rect && state.clip.width >= 0) {
        brush.place = rect->localToWorld();
        brush.alpha = state.alpha;
        brush.clip = state.clip;
        brush.blend = graphic->additive ? OverlayBatch::Blend::Additive : OverlayBatch::Blend::Normal;
        graphic->Draw(brush, rect->rect());
        seen.push_back({Ref<Graphic>(graphic), state.clip, state.touches && graphic->touchable});
    }
    if (rect && object.GetComponent<RectMask>()) state.clip = Common(state.clip, PixelsOf(*rect));
    for (auto& child : object.children()) Draw(*child, brush, state, root);
}

// Children first: a list can only fit what has its size.
void Rebuild(const SceneObject& object) {
    if (!object.activeSelf()) return;
    for (auto& child : object.children()) Rebuild(*child);
    for (auto& component : object.components()) {
        if (!component->isActiveAndEnabled()) continue;
        if (auto* fit = dynamic_cast<FitContent*>(component.Get())) fit->Rebuild();
        else if (auto* group = dynamic_cast<LayoutGroup*>(component.Get())) group->Rebuild();
    }
}

bool PathEndsWith(const std::string& path, const std::string& end) {
    return path.size() >= end.size() && !path.compare(path.size() - end.size(), end.size(), end) && (path.size() == end.size() || path[path.size() - end.size() - 1] == '/');
}

}  // namespace

void Canvases::DispatchTouches() { Pointers::Dispatch(); }

void Canvases::LayOut() {
    seen.clear();
    std::vector<Canvas*> sorted;
    for (Canvas* canvas : Canvas::all())
        if (canvas->isRoot() || canvas->sortsItself) sorted.push_back(canvas);
    for (Canvas* canvas : sorted)
        if (canvas->isRoot()) {
            canvas->Fit();
            Rebuild(canvas->sceneObject());
        }
    std::stable_sort(sorted.begin(), sorted.end(), [](Canvas* a, Canvas* b) { return a->order < b->order; });
    Brush brush;
    for (Canvas* canvas : sorted) {
        State state;
        for (SceneObject* above = canvas->isRoot() ? nullptr : canvas->sceneObject().parent(); above; above = above->parent())
            if (auto group = above->GetComponent<CanvasGroup>()) state.alpha *= group->alpha;
        Draw(canvas->sceneObject(), brush, state, canvas);
    }
    Renderer::SetOverlay(std::move(brush.batches));
}

void Canvases::Clear() {
    seen.clear();
    Pointers::Clear();
}

std::vector<Ref<SceneObject>> Canvases::HitTest(Vector2 pixels) {
    std::vector<Ref<SceneObject>> hits;
    Vector2 fromTop{pixels.x, float(Screen::height()) - pixels.y};
    for (auto one = seen.rbegin(); one != seen.rend(); ++one) {
        if (!one->takesTouches || !one->graphic || !one->graphic->isActiveAndEnabled()) continue;
        if (one->clip.width > 0 && !one->clip.Contains(fromTop)) continue;
        auto& rect = one->graphic->rectTransform();
        if (one->graphic->IsHit(rect.ScreenToLocal(pixels), rect.rect())) hits.push_back(Ref<SceneObject>(one->graphic->sceneObject()));
    }
    return hits;
}

Ref<SceneObject> Canvases::FindVisible(const std::string& name) {
    for (Canvas* canvas : Canvas::all()) {
        if (!canvas->isRoot()) continue;
        Ref<SceneObject> found;
        canvas->sceneObject().Walk([&](const SceneObject& object) {
            if (PathEndsWith(object.Path(), name) && dynamic_cast<const RectTransform*>(&object.transform())) found = const_cast<SceneObject*>(&object);
            return !found;
        }, false);
        if (found) return found;
    }
    return {};
}

Vector2 Canvases::CenterOf(const SceneObject& element) {
    auto* rect = dynamic_cast<const RectTransform*>(&element.transform());
    if (!rect) return {};
    Vector2 middle = rect->rect().Center();
    Vector3 at = rect->TransformPoint({middle.x, middle.y, 0});
    return {at.x, at.y};
}

void AddUiClasses() {
    Classes::Add<RectTransform>();
    Classes::Add<Canvas>();
    Classes::Add<CanvasGroup>();
    Classes::Add<RectMask>();
    Classes::Add<Image>();
    Classes::Add<RawImage>();
    Classes::Add<RadarImage>();
    Classes::Add<Text>();
    Classes::Add<Font>();
    Classes::Add<SpriteAtlas>();
    Classes::Add<Selectable>();
    Classes::Add<Button>();
    Classes::Add<Toggle>();
    Classes::Add<ToggleGroup>();
    Classes::Add<Slider>();
    Classes::Add<InputField>();
    Classes::Add<LayoutGroup>();
    Classes::Add<FitContent>();
    Classes::Add<ScrollRect>();
}

}  // namespace Engine
