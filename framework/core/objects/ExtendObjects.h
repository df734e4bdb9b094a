#pragma once

#include <functional>

#include "engine/object/World.h"
#include "engine/time/Tween.h"

namespace Engine {
class AudioSource;
class Graphic;
class Sprite;
class Texture;
}  // namespace Engine

// Small operations on scene objects and their transforms.
namespace Module::ExtendUtil {
using namespace Engine;

// A missing object is only told in the log.
void OnActive(const Ref<SceneObject>& object, bool active);
void OnActive(const Ref<Transform>& transform, bool active);

template <class T>
bool IsNullOrDestroyed(const Ref<T>& object) {
    return !object;
}

template <class T>
T& AddOrGetComponent(SceneObject& object) {
    auto found = object.GetComponent<T>();
    return found ? *found : object.AddComponent<T>();
}
Component* AddOrGetComponent(SceneObject& object, const std::string& className);

Pin<Sprite> ToSprite(const Pin<Texture>& texture);
void SetAlpha(Graphic& graphic, float alpha);
Tween& FadeTo(Graphic& graphic, float alpha, float seconds);  // ends with the graphic

// All below the root, itself included, whose name contains this text; depth first.
std::vector<Ref<Transform>> GetNameChildren(const Transform& root, const std::string& name,
                                            bool includeUnactive);
Ref<Transform> GetNameChild(const Transform& root, const std::string& name, bool includeUnactive);
// "Court/Lantern", from just below the stop, or from the root of the scene.
std::string GetPathInScene(const Transform& transform, const Transform* stop = nullptr);

Transform& AddEmptyChild(Transform& parent, const std::string& name);  // at the origin of the world
Transform& NewChild(Transform& parent, const std::string& name);       // where the parent is
Transform& FindOrNew(Transform& parent, const std::string& path);
// Below the parent and exactly where it is. Its size in the world stays, or on a canvas its size below its
// parent. Nothing when either is missing.
void SetParentZero(const Ref<Transform>& transform, const Ref<Transform>& parent);
void SetPosZero(Transform& transform);
void SetPosAllZero(Transform& transform);          // and its size to 1
void ClearChild(const Ref<Transform>& transform);  // through AssetLoad::Destroy
void ClearChildImmediate(Transform& transform);

void SetLayer(Component& component, int layer, bool includeChild);
void SetLayer(Component& component, const std::string& layerName, bool includeChild);
void SetTag(Component& component, const std::string& tag, bool includeChild);  // not to inactive children

// Children in the order of the list.
template <class T>
void Sort(Transform&, const std::vector<Ref<T>>& children) {
    for (int i = 0; i < int(children.size()); i++) children[i]->transform().siblingIndex(i);
}
// Sorted first: comparison(a, b) is below 0 when a comes before b. Without a list, all T below the layout.
template <class T, class Comparison>
void Sort(Transform& layout, const Comparison& comparison, std::vector<Ref<T>> children = {}) {
    if (children.empty()) children = layout.sceneObject().GetComponentsInChildren<T>(true);
    std::stable_sort(children.begin(), children.end(),
                     [&](auto& a, auto& b) { return comparison(a, b) < 0; });
    Sort(layout, children);
}

void CopyFrom(AudioSource& source, const AudioSource& from);  // all settings, not what it plays
// Turns to look along the direction while moving to this distance before the point; gives the move.
Tween& DOLookAt(Transform& target, const Vector3& toward, const Vector3& direction, float distance,
                float duation);

}  // namespace Module::ExtendUtil
