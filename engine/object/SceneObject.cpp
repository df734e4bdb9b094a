/*
 * Builds the tree of scene objects and keeps their components in step with it. A parent, or the
 * scene for a root, pins its objects, while a child points back with a Ref. An object is active
 * when it is wanted and its parent is active; a component is live when its object is active and it
 * is wanted itself. Changes of either wish end in Refresh, which makes the calls to the component.
 * Those calls may change the tree, so loops around them run over copies and pins hold what is
 * being worked on.
 */
#include "engine/object/SceneObject.h"

#include "engine/object/Log.h"
#include "engine/object/World.h"

namespace Engine {

void Component::enabled(bool value) {
    // The wish is kept even without an owner; Attach acts on it later through Refresh.
    wanted = value;
    if (owner) owner->Refresh(*this);
}

std::string SceneObject::Path() const {
    return above ? above->Path() + "/" + name : name;
}

Scene* SceneObject::scene() const {
    // Descendants have no home of their own and ask upward, so moving a branch to another scene
    // changes its root alone.
    return above ? above->scene() : home;
}

SceneObject::~SceneObject() {
    // Whoever still holds the Transform of an object long gone finds a destroyed one, not freed memory.
    static SceneObject* gone = [] {
        // Held by no Pin and not deleted, so it stays valid for any Transform handed to it.
        auto* object = new SceneObject("(gone)");
        object->placement = New<Transform>();
        object->placement->owner = object;
        object->MarkDestroyed();
        return object;
    }();
    if (placement) placement->owner = gone;
}

SceneObject& SceneObject::CreateWith(Pin<Transform> transform, std::string name, SceneObject* parent,
                                     bool active) {
    auto made = Pin<SceneObject>(new SceneObject(std::move(name)));
    SceneObject& object = *made;
    World::Born();
    object.placement = std::move(transform);
    object.wanted = active;
    if (parent) {
        object.above = Ref<SceneObject>(parent);
        parent->below.push_back(made);
    } else {
        object.home = &World::activeScene();
        object.home->objects.push_back(made);
    }
    // Has to be set before Attach, whose Refresh decides by it whether the Transform is created
    // and enabled now.
    object.active = active && (!parent || parent->active);
    const ClassInfo* info = Classes::Of(*object.placement);
    object.Attach(object.placement, info ? info->steps : 0, info ? info->order : 0);
    return object;
}

Component& SceneObject::Attach(Pin<Component> component, unsigned steps, int order) {
    component->owner = this;
    // The object pins its components and these pin it back, so the memory of both stands until one
    // lets go. The Transform is left out and is handed to another owner when its object is freed.
    if (component != Pin<Component>(placement)) component->keepsOwner = Pin<SceneObject>(this);
    component->steps = steps;
    component->order = order;
    parts.push_back(component);
    Refresh(*component);
    return *component;
}

Component* SceneObject::AddComponent(const std::string& className) {
    const ClassInfo* info = Classes::Find(className);
    // An unknown class, one that can't be created and one that is no component all end as an empty
    // pin.
    auto component = info && info->create ? info->create().As<Component>() : Pin<Component>();
    if (!component) {
        Log::Error(Path(), ": there is no component ", className);
        return nullptr;
    }
    return &Attach(component, info->steps, info->order);
}

void SceneObject::Refresh(Component& component) {
    if (component.IsDestroyed()) return;
    // The calls below may drop the last other pin.
    Pin<Component> stays(&component);
    if (active && !component.created) {
        // Marked before the call, so that a Refresh from within OnCreated doesn't run it twice. It
        // runs at the first activation, even for a component that isn't enabled.
        component.created = true;
        Guarded(component.ClassName(), [&] { component.OnCreated(); });
        if (component.IsDestroyed()) return;
    }
    // Worked out after OnCreated, which may have changed the wish: if it disables its component,
    // OnEnabled isn't called.
    bool should = active && component.wanted;
    if (should == component.live) return;
    component.live = should;
    if (should) {
        World::Enter(component);
        Guarded(component.ClassName(), [&] { component.OnEnabled(); });
    } else {
        World::Leave(component);
        Guarded(component.ClassName(), [&] { component.OnDisabled(); });
    }
}

void SceneObject::SetActive(bool value) {
    if (wanted == value) return;
    wanted = value;
    Propagate(!above || above->active);
}

void SceneObject::Propagate(bool parentActive) {
    bool should = wanted && parentActive;
    // Nothing changes further down either, so the branch is left alone. An object switched on
    // below an inactive parent stops here with its wish stored.
    if (should == active) return;
    active = should;
    Pin<SceneObject> stays(this);
    // As they are now: the calls may end components, take children away, or turn this object back. What they
    // add has its state already.
    for (auto& component : std::vector(parts))
        if (active == should) Refresh(*component);
    for (auto& child : std::vector(below))
        if (active == should && child->above.Raw() == this) child->Propagate(active);
}

bool SceneObject::Walk(const std::function<bool(SceneObject&)>& visit, bool includeInactive) {
    // A skipped branch counts as success and its siblings are still visited, whereas false from
    // visit ends the whole walk. The lists are walked directly, so visit must not add or remove
    // children.
    if (!IsThere(includeInactive)) return true;
    if (!visit(*this)) return false;
    for (auto& child : below)
        if (!child->Walk(visit, includeInactive)) return false;
    return true;
}

bool SceneObject::SendMessage(const std::string& operation, const Json& arguments) {
    bool heard = false;
    for (auto& component : std::vector(parts)) {
        const ClassInfo* info = Classes::Of(*component);
        // Asked for each component in turn, since an earlier call may have destroyed this one.
        if (component->IsDestroyed() || !info || !info->operations.count(operation)) continue;
        Classes::Call(*component, operation, arguments);
        heard = true;
    }
    return heard;
}

Pin<SceneObject> SceneObject::Detach() {
    // Taken before the erase, which may drop the only other pin.
    Pin<SceneObject> self(this);
    // Raw still finds a parent that is destroyed but in memory, whose list holds this object.
    SceneObject* parent = above.Raw();
    auto& siblings = parent ? parent->below : home->objects;
    siblings.erase(std::find(siblings.begin(), siblings.end(), self));
    above = nullptr;
    return self;
}

void SceneObject::SetParent(SceneObject* parent) {
    if (IsDestroyed()) return;  // a method may outlive its object, which has no place any more
    if (parent == above.Get() && (parent || home)) return;
    // Read before Detach, which clears the way up to the root that knows the scene.
    Scene* from = scene();
    auto self = Detach();
    if (parent) {
        above = Ref<SceneObject>(parent);
        home = nullptr;
        parent->below.push_back(self);
    } else {
        home = from ? from : &World::activeScene();
        home->objects.push_back(self);
    }
    Propagate(!parent || parent->active);
}

int Transform::siblingIndex() const {
    SceneObject& object = sceneObject();
    if (object.IsDestroyed()) return 0;
    auto& siblings = object.parent() ? object.parent()->below : object.home->objects;
    return int(std::find(siblings.begin(), siblings.end(), Pin<SceneObject>(&object)) - siblings.begin());
}

void Transform::siblingIndex(int index) {
    SceneObject& object = sceneObject();
    if (object.IsDestroyed()) return;
    auto& siblings = object.parent() ? object.parent()->below : object.home->objects;
    auto from = siblings.begin() + siblingIndex();
    // The object is in the list itself, so the upper bound is at least 0.
    auto to = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
    // In A B C D, moving B to 3 rotates B C D into C D B; moving D to 1 rotates B C D into D B C.
    // The others keep their order.
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
}

}  // namespace Engine
