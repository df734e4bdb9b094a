/*
 * Holds the scenes and takes their components through start, steps and end, all on one shared
 * State. Enabled components enter lists by kind of step and order; a pass starts the waiting ones
 * first, then calls the lists in ascending order. Destroy only marks its target and queues it, and
 * EndFrame later makes the last calls and lets go of it, while DestroyNow and RemoveScene do so at
 * once. Component calls may create, disable or destroy others, so the loops here work on pinned
 * objects and on batches or counts taken beforehand.
 */
#include "engine/object/World.h"

#include "engine/object/Log.h"

namespace Engine {

namespace {

// Does not keep its target alive: if that ends some other way first, EndFrame drops the entry.
struct Doomed {
    Ref<Object> object;
    float remaining;
};

// Live components with steps, by their order and then in the order in which they were enabled.
// A component that leaves during a pass leaves an empty place, closed after the pass.
using StepLists = std::map<int, std::vector<Component*>>;

struct State {
    std::vector<std::unique_ptr<Scene>> scenes;
    Scene* active = nullptr;
    // The index is the kind of step and also the bit in a component's steps: 0 frame, 1 after
    // frame, 2 physics.
    StepLists lists[3];
    std::vector<Ref<Component>> toStart;
    // Pins, so that the targets stay in memory until EndFrame has made their last calls.
    std::vector<Pin<Object>> dying;
    std::vector<Doomed> doomed;
    int live = 0;
};

State& Now() {
    static State state;
    return state;
}

const char keptScene[] = "Kept";

}  // namespace

Scene& World::AddScene(const std::string& name) {
    auto& scenes = Now().scenes;
    scenes.push_back(std::make_unique<Scene>(name));
    return *scenes.back();
}

Scene* World::FindScene(const std::string& name) {
    for (auto& scene : Now().scenes)
        if (scene->name == name) return scene.get();
    return nullptr;
}

void World::RemoveScene(const std::string& name) {
    Scene* scene = FindScene(name);
    if (!scene) return;
    while (!scene->objects.empty()) DestroyNow(*scene->objects.back());
    auto& scenes = Now().scenes;
    // Otherwise the pointer would outlive its scene; activeScene() chooses another when next
    // asked.
    if (Now().active == scene) Now().active = nullptr;
    scenes.erase(std::find_if(scenes.begin(), scenes.end(), [&](auto& one) { return one.get() == scene; }));
}

Scene& World::activeScene() {
    State& now = Now();
    if (!now.active) {
        // There is no break, so the scene added last wins; the kept scene is never chosen here.
        for (auto& scene : now.scenes)
            if (scene->name != keptScene) now.active = scene.get();
        if (!now.active) now.active = &AddScene("Start");
    }
    return *now.active;
}

void World::activeScene(Scene& scene) {
    Now().active = &scene;
}

const std::vector<std::unique_ptr<Scene>>& World::scenes() {
    return Now().scenes;
}

void World::MoveToScene(SceneObject& object, Scene& scene) {
    if (object.IsDestroyed()) return;
    if (object.parent()) return Log::Error(object.Path(), ": only a root object moves to another scene");
    // The pin holds the object while it is in neither scene's list.
    auto self = object.Detach();
    object.home = &scene;
    scene.objects.push_back(self);
}

void World::Keep(SceneObject& object) {
    // MoveToScene refuses a child. The default keepWorld leaves the object where it is in the
    // world.
    if (object.parent()) object.transform().SetParent(nullptr);
    Scene* kept = FindScene(keptScene);
    MoveToScene(object, kept ? *kept : AddScene(keptScene));
}

bool World::isKept(const Scene& scene) {
    return scene.name == keptScene;
}

// "/Court/Lantern" and "Court/Lantern" are the same. If the rest of the path fails below one root,
// the next root of that name is tried, in this scene and then in the others.
Ref<SceneObject> World::Find(std::string_view path) {
    if (!path.empty() && path[0] == '/') path.remove_prefix(1);
    size_t slash = path.find('/');
    std::string_view root = path.substr(0, slash);
    for (auto& scene : Now().scenes) {
        for (auto& object : scene->objects) {
            if (object->name != root || !object->activeInHierarchy()) continue;
            Transform* found =
                slash == path.npos ? &object->transform() : object->transform().Find(path.substr(slash + 1));
            // Transform::Find also returns inactive objects, so the one found is checked as well
            // as its root.
            if (found && found->sceneObject().activeInHierarchy())
                return Ref<SceneObject>(found->sceneObject());
        }
    }
    return {};
}

void World::MarkAbsent(SceneObject& object) {
    // What was below an object was marked along with it; stopping here also keeps live from being
    // counted down twice.
    if (object.IsDestroyed()) return;
    object.MarkDestroyed();
    Now().live--;
    for (auto& component : object.parts) component->MarkDestroyed();
    for (auto& child : object.below) MarkAbsent(*child);
}

void World::Destroy(Object& target) {
    if (target.IsDestroyed()) return;
    if (auto* object = dynamic_cast<SceneObject*>(&target))
        MarkAbsent(*object);
    else if (auto* component = dynamic_cast<Component*>(&target))
        component->MarkDestroyed();
    else
        return Log::Error("only scene objects and components can be destroyed, not a ", target.ClassName());
    Now().dying.push_back(Pin<Object>(&target));
}

// The delay runs in the scaled seconds given to EndFrame: 0.5 with frames of 0.2 leaves 0.3, 0.1,
// then -0.1, so the target goes in the third. Frames of zero scaled time hold it back.
void World::Destroy(Object& target, float delaySeconds) {
    if (delaySeconds <= 0) return Destroy(target);
    Now().doomed.push_back({Ref<Object>(&target), delaySeconds});
}

void World::DestroyNow(Object& target) {
    // The target may already be queued by Destroy. It is then ended here, and EndFrame later finds
    // it detached and passes over it.
    Pin<Object> stays(&target);
    if (auto* object = dynamic_cast<SceneObject*>(&target)) {
        MarkAbsent(*object);
        End(*object);
    } else if (auto* component = dynamic_cast<Component*>(&target)) {
        component->MarkDestroyed();
        EndComponent(*component);
    }
}

void World::EndComponent(Component& component) {
    Pin<Component> stays(&component);
    auto& parts = component.sceneObject().parts;
    auto place = std::find(parts.begin(), parts.end(), stays);
    if (place == parts.end()) return;  // ended before, with its object
    if (component.live) {
        // Cleared before the calls, so that ending the component again from within OnDisabled does
        // not repeat them.
        component.live = false;
        Leave(component);
        Guarded(component.ClassName(), [&] { component.OnDisabled(); });
    }
    if (component.created) Guarded(component.ClassName(), [&] { component.OnDestroyed(); });
    // The calls above may have added or removed components, which makes the earlier iterator
    // invalid.
    place = std::find(parts.begin(), parts.end(), stays);
    if (place != parts.end()) parts.erase(place);
}

void World::End(SceneObject& object) {
    Pin<SceneObject> stays(&object);
    object.wanted = object.active = false;
    while (!object.below.empty()) End(*object.below.back());
    while (!object.parts.empty()) EndComponent(*object.parts.back());
    // Leaving the list of the parent or scene is what lets the loops over below and over a scene's
    // objects come to an end.
    if (object.above.Raw() || object.home) object.Detach();
    object.home = nullptr;
}

// Works in two passes: make builds the objects and components and notes which copy belongs to
// which original, then the fields are copied. A field may refer to something further down the
// tree, so its copy must exist before any field is written.
SceneObject& World::Copy(const SceneObject& original, SceneObject* parent) {
    Remap remap;
    std::vector<std::pair<const Component*, Component*>> pairs;
    std::function<SceneObject&(const SceneObject&, SceneObject*, bool)> make =
        [&](const SceneObject& from, SceneObject* under, bool root) -> SceneObject& {
        // The copy gets the same kind of Transform as the original, or a plain one when that kind
        // is not known or cannot be created.
        const ClassInfo* kind = Classes::Of(from.transform());
        auto placement = kind && kind->create ? kind->create().As<Transform>() : New<Transform>();
        // Inactive until everything is in place, so that no creation call sees half a copy.
        SceneObject& to = SceneObject::CreateWith(placement, root ? from.name + "(Clone)" : from.name, under,
                                                  !root && from.wanted);
        to.tag = from.tag, to.layer = from.layer, to.isStatic = from.isStatic;
        to.transform().localPosition(from.transform().localPosition());
        to.transform().localRotation(from.transform().localRotation());
        to.transform().localScale(from.transform().localScale());
        remap[&from] = &to;
        for (auto& component : from.parts) {
            if (component->IsDestroyed()) continue;
            // The Transform was made with its object, so it is paired here and not added a second
            // time.
            Component* copy = component.Get() == &from.transform() ? &to.transform()
                                                                   : to.AddComponent(component->ClassName());
            // A class that is not known by name is left out of the copy.
            if (!copy) continue;
            copy->wanted = component->wanted;
            remap[component.Get()] = copy;
            pairs.push_back({component.Get(), copy});
        }
        for (auto& child : from.below)
            if (!child->IsDestroyed()) make(*child, &to, false);
        return to;
    };
    SceneObject& copy = make(original, parent, true);
    for (auto& [from, to] : pairs)
        if (const ClassInfo* info = Classes::Of(*from)) info->Copy(*from, *to, remap);
    // Only the root was held inactive; the children already carry their own wish, and this lets it
    // take effect.
    copy.SetActive(original.wanted);
    return copy;
}

// With steps 5, binary 101, a component joins lists 0 and 2. One that has started before is not
// queued again when it is enabled anew.
void World::Enter(Component& component) {
    if (!component.started) Now().toStart.push_back(Ref<Component>(&component));
    for (int kind = 0; kind < 3; kind++)
        if (component.steps & (1u << kind)) Now().lists[kind][component.order].push_back(&component);
}

// The order and steps must be the same as in Enter, or the entry is not found and its pointer
// stays in the list. The place is emptied and not erased because RunSteps may be going through
// this list by index.
void World::Leave(Component& component) {
    for (int kind = 0; kind < 3; kind++) {
        if (!(component.steps & (1u << kind))) continue;
        auto& list = Now().lists[kind][component.order];
        auto found = std::find(list.rbegin(), list.rend(), &component);
        if (found != list.rend()) *found = nullptr;
    }
}

void World::StartPending() {
    auto& waiting = Now().toStart;
    while (!waiting.empty()) {
        // OnStart may enable further components; they collect in the emptied list and are taken in
        // the next round.
        auto now = std::exchange(waiting, {});
        // Stable, so that equal orders start in the order in which they were enabled.
        std::stable_sort(now.begin(), now.end(), [](auto& a, auto& b) {
            return (a.Raw() ? a.Raw()->order : 0) < (b.Raw() ? b.Raw()->order : 0);
        });
        for (auto& component : now) {
            // One disabled before its start is dropped here and queued again by Enter when it is
            // next enabled. One queued twice starts once.
            if (!component || !component->live || component->started) continue;
            Pin<Component> stays(component);
            // Set before the call, so that switching off and on within OnStart does not queue it
            // again.
            stays->started = true;
            Guarded(stays->ClassName(), [&] { stays->OnStart(); });
        }
    }
}

void World::RunSteps(int kind, void (Component::*step)()) {
    // Starts run before every order, so that what the entry object made this frame starts before it is first
    // stepped.
    StartPending();
    for (auto& [order, list] : Now().lists[kind]) {
        // What joins this order during the pass waits for the next pass. What joins a higher order
        // is started after this list and still stepped in this pass: enabled during order 0, a
        // component of order 5 gets its step now. The index stays valid when the list grows.
        size_t count = list.size();
        for (size_t i = 0; i < count; i++) {
            Component* component = list[i];
            // A component given to Destroy remains in its list until EndFrame, so it has to be
            // skipped here.
            if (!component || !component->started || component->IsDestroyed()) continue;
            Pin<Component> stays(component);
            Guarded([&] { return component->ClassName() + (" of " + component->sceneObject().Path()); },
                    [&] { (component->*step)(); });
        }
        std::erase(list, nullptr);
        StartPending();
    }
}

void World::RunFrameSteps() {
    RunSteps(0, &Component::OnFrame);
}
void World::RunAfterFrameSteps() {
    RunSteps(1, &Component::OnAfterFrame);
}
void World::RunPhysicsSteps() {
    RunSteps(2, &Component::OnPhysicsStep);
}

void World::EndFrame(float scaledSeconds) {
    State& now = Now();
    for (size_t i = 0; i < now.doomed.size(); i++)
        if ((now.doomed[i].remaining -= scaledSeconds) <= 0 && now.doomed[i].object)
            Destroy(*now.doomed[i].object);
    std::erase_if(now.doomed, [](auto& one) { return !one.object; });
    // Last calls may destroy more; those form the next batch and end in this same frame.
    while (!now.dying.empty()) {
        for (auto& target : std::exchange(now.dying, {})) {
            if (auto* object = dynamic_cast<SceneObject*>(target.Get())) {
                // With neither parent nor scene it has already ended, with its parent or through
                // DestroyNow.
                if (object->above.Raw() || object->home) End(*object);
            } else {
                EndComponent(static_cast<Component&>(*target));
            }
        }
    }
}

void World::Notify(const std::function<void(Component&)>& notice) {
    // Listeners are gathered and pinned first, since a notice may change the very tree being
    // walked. Those destroyed by an earlier notice are skipped.
    std::vector<Pin<Component>> listeners;
    for (auto& scene : Now().scenes)
        for (auto& root : scene->objects)
            root->Walk(
                [&](const SceneObject& object) {
                    for (auto& component : object.parts)
                        if (component->live) listeners.push_back(component);
                    return true;
                },
                false);
    for (auto& component : listeners)
        if (!component->IsDestroyed()) Guarded(component->ClassName(), [&] { notice(*component); });
}

void World::Clear() {
    while (!Now().scenes.empty()) RemoveScene(std::string(Now().scenes.back()->name));
    // Ends what the last calls destroyed meanwhile; zero seconds bring no delayed target closer.
    EndFrame(0);
    Now().toStart.clear();
    Now().doomed.clear();
}

// The count falls when an object is marked destroyed, not when its memory is freed.
int World::liveObjects() {
    return Now().live;
}

void World::Born() {
    Now().live++;
}

}  // namespace Engine
