/*
 * Gathers helpers for scene objects: switching, finding, creating and parenting them, clearing
 * children, setting layers and tags, and short tweens. They keep no state of their own. Searches
 * and bulk changes go through SceneObject's Walk, whose last argument decides whether inactive
 * objects are included. ObjectPool uses SetParentZero both to place an object and to park it.
 */
#include "framework/core/objects/ExtendObjects.h"

#include "engine/audio/AudioSource.h"
#include "engine/object/Layers.h"
#include "engine/object/Log.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"
#include "framework/core/loading/AssetLoad.h"

namespace Module::ExtendUtil {

void OnActive(const Ref<SceneObject>& object, bool active) {
    if (object)
        object->SetActive(active);
    else
        Log::Error("还没找到对象呢,你到底有过对象吗?");
}

// A null transform is passed on as a null object, so the other overload logs it.
void OnActive(const Ref<Transform>& transform, bool active) {
    OnActive(transform ? Ref(transform->sceneObject()) : Ref<SceneObject>(), active);
}

// Compares the exact class name, so a component of a derived class does not count and a new one is
// added. Destroyed components may still be listed and are passed over.
Component* AddOrGetComponent(SceneObject& object, const std::string& className) {
    for (auto& component : object.components())
        if (!component->IsDestroyed() && className == component->ClassName()) return component.Get();
    return object.AddComponent(className);
}

Pin<Sprite> ToSprite(const Pin<Texture>& texture) {
    return Sprite::Whole(texture);
}

void SetAlpha(Graphic& graphic, float alpha) {
    graphic.color.a = alpha;
}

// Both lambdas hold a Ref of their own, as the tween runs on after this call has returned.
Tween& FadeTo(Graphic& graphic, float alpha, float seconds) {
    Ref<Graphic> shown(graphic);
    return Tweens::To<float>([shown] { return shown->color.a; },
                             [shown](float value) { shown->color.a = value; }, alpha, seconds)
        .With(graphic);
}

// Matches part of a name and respects case: "Item" finds "Item1" and "OldItem", but not "item".
std::vector<Ref<Transform>> GetNameChildren(const Transform& root, const std::string& name,
                                            bool includeUnactive) {
    std::vector<Ref<Transform>> found;
    root.sceneObject().Walk(
        [&](const SceneObject& object) {
            if (object.name.find(name) != std::string::npos) found.push_back(object.transform());
            return true;
        },
        includeUnactive);
    return found;
}

// Gives the first match in the order of the walk, or null; the whole tree is searched even so.
Ref<Transform> GetNameChild(const Transform& root, const std::string& name, bool includeUnactive) {
    auto found = GetNameChildren(root, name, includeUnactive);
    return found.empty() ? nullptr : found.front();
}

// The stop itself is left out: for C below B below A, stopping at A gives "B/C", and without a
// stop "A/B/C". The transform's own name is always in the path.
std::string GetPathInScene(const Transform& transform, const Transform* stop) {
    std::string path = transform.sceneObject().name;
    for (auto* above = transform.parent(); above && above != stop; above = above->parent())
        path = above->sceneObject().name + "/" + path;
    return path;
}

Transform& AddEmptyChild(Transform& parent, const std::string& name) {
    auto& child = SceneObject::Create(name).transform();
    child.SetParent(&parent);
    return child;
}

// Unlike AddEmptyChild, it puts the child at the parent's position and rotation.
Transform& NewChild(Transform& parent, const std::string& name) {
    auto& child = AddEmptyChild(parent, name);
    child.position(parent.position());
    child.rotation(parent.rotation());
    return child;
}

Transform& FindOrNew(Transform& parent, const std::string& path) {
    auto* found = parent.Find(path);
    return found ? *found : AddEmptyChild(parent, path);
}

// Does nothing when either side is null, so a missing parent leaves the object where it was.
// Rotation and position are reset after the move, since they are relative to the new parent;
// SetPosZero does not touch the scale.
void SetParentZero(const Ref<Transform>& transform, const Ref<Transform>& parent) {
    if (!transform || !parent) return;
    transform->SetParent(parent.Get(), !RectTransform::Of(transform.Get()));
    SetPosZero(*transform);
}

void SetPosZero(Transform& transform) {
    transform.localRotation({});
    transform.localPosition({});
}

void SetPosAllZero(Transform& transform) {
    SetPosZero(transform);
    transform.localScale(Vector3::one);
}

void ClearChild(const Ref<Transform>& transform) {
    if (!transform) return;
    // The loop runs over its own list, so destroying children cannot disturb it. The test skips
    // those that have already ended, for instance along with a sibling.
    auto children = transform->sceneObject().children();
    for (auto& child : children)
        if (!child->IsDestroyed()) AssetLoad::Destroy(*child);
}

void ClearChildImmediate(Transform& transform) {
    // The loop ends only because DestroyNow removes the child within the call; a delayed
    // destruction would leave childCount unchanged and repeat forever.
    while (transform.childCount() > 0)
        World::DestroyNow(transform.Child(transform.childCount() - 1).sceneObject());
}

// The object, and those below it if asked for.
static void Visit(Component& component, bool includeChild, bool includeUnactive,
                  const std::function<void(SceneObject&)>& visit) {
    visit(component.sceneObject());
    if (!includeChild) return;
    component.sceneObject().Walk(
        [&](SceneObject& object) {
            visit(object);
            return true;
        },
        includeUnactive);
}

// Reaches inactive children too, so what is switched on later already has the layer.
void SetLayer(Component& component, int layer, bool includeChild) {
    Visit(component, includeChild, true, [&](SceneObject& object) { object.layer = layer; });
}

void SetLayer(Component& component, const std::string& layerName, bool includeChild) {
    int layer = Layers::Find(layerName);
    // A negative result means the name is unknown; it is logged and no object changes.
    if (layer >= 0)
        SetLayer(component, layer, includeChild);
    else
        Log::Error("there is no layer \"", layerName, "\"");
}

// Unlike SetLayer, it passes over inactive children, which keep their old tag.
void SetTag(Component& component, const std::string& tag, bool includeChild) {
    Visit(component, includeChild, false, [&](SceneObject& object) { object.tag = tag; });
}

void CopyFrom(AudioSource& source, const AudioSource& from) {
    source.settings() = from.settings();
}

// Turns the target along the direction and moves it to the given distance before the point. With
// toward (0,0,10), direction (0,0,2) and distance 3 it ends at (0,0,7), as the direction's length
// does not count. Both tweens run over the same time, but only the move is returned, so what a
// caller sets on the result does not reach the rotation.
Tween& DOLookAt(Transform& target, const Vector3& toward, const Vector3& direction, float distance,
                float duation) {
    Tweens::Rotate(target, Quaternion::LookRotation(direction), duation);
    return Tweens::Move(target, toward - direction.Normalized() * distance, duation);
}

}  // namespace Module::ExtendUtil
