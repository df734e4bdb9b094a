/*
 * Finds the fixed objects of the UI scene by path and keeps touches away while work is going on.
 * FreezeUI adds a key to one shared list and switches the mask on; UnFreezeUI takes one entry out
 * and switches the mask off once the list is empty. The timed forms do the same through
 * ReleaseLater.
 */
#include "framework/ui/UICommpont.h"

#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "framework/core/waits/Async.h"

namespace Module {

// The object at a path below the UI root, hidden ones too; looked for again once it is gone.
static Ref<SceneObject> Below(Ref<SceneObject>& known, const char* path) {
    if (!known)
        if (auto root = UICommpont::UIRoot())
            if (Transform* found = root->transform().Find(path)) known = found->sceneObject();
    // Empty if the root or the path is not there; nothing is remembered then, so the next call
    // searches again.
    return known;
}

template <class T>
static Ref<T> ComponentAt(Ref<SceneObject>& known, const char* path) {
    auto object = Below(known, path);
    return object ? object->GetComponent<T>() : Ref<T>();
}

// Each use makes a function with its own static, so every anchor remembers its own object. Two
// anchors with the same path search separately.
#define ANCHOR(Type, Name, path)               \
    Ref<Type> UICommpont::Name() {             \
        static Ref<SceneObject> known;         \
        return ComponentAt<Type>(known, path); \
    }

Ref<SceneObject> UICommpont::UIRoot() {
    static Ref<SceneObject> root;
    if (!root) root = World::Find("UIRoot");
    return root;
}

ANCHOR(Canvas, UICanvas, "Canvas")
ANCHOR(Canvas, UICanvasScaler, "Canvas")
ANCHOR(Canvas, UICanvas3D, "3DCanvas")
ANCHOR(Camera, camera2D, "Camera/2D")
ANCHOR(Transform, creatPoint3D, "3DParent/prefab")
ANCHOR(UIMask, Mask, "Canvas/Mask")
ANCHOR(Transform, winParent, "Canvas/Windows")
ANCHOR(Transform, topParent, "Canvas/TopWindow")
ANCHOR(Transform, TopMenu, "Canvas/TopWindow/TopMenu")
ANCHOR(Transform, MenuBar, "Canvas/TopWindow/MenuBar")
ANCHOR(Transform, Left, "Canvas/PrefabUI/WinPos/Left")
ANCHOR(Transform, Right, "Canvas/PrefabUI/WinPos/Right")
ANCHOR(Transform, Up, "Canvas/PrefabUI/WinPos/Up")
ANCHOR(Transform, Down, "Canvas/PrefabUI/WinPos/Down")

#undef ANCHOR

static void Release() {
    auto mask = UICommpont::Mask();
    if (!mask) return;
    mask->sceneObject().SetActive(false);
    mask->HideMask();
}

void UICommpont::FreezeUI(const Value& key, bool mask) {
    // Added even when the scene has no mask, so isFreezed() holds there too. The same key twice
    // makes two entries and needs two releases.
    m_freezeList.push_back(key);
    auto cover = Mask();
    if (!cover) return;
    cover->sceneObject().SetActive(true);
    // Without `mask` the colour is left alone: a screen dimmed by an earlier key stays dim until
    // the last one is released.
    if (mask) cover->ShowMask();
}

void UICommpont::UnFreezeUI(const Value& key) {
    auto found = std::find(m_freezeList.begin(), m_freezeList.end(), key);
    if (found != m_freezeList.end()) m_freezeList.erase(found);
    // Tested even if the key was not found, so a release after ClearList still takes down the mask
    // that was left up.
    if (m_freezeList.empty()) Release();
}

// The key is taken by value: the coroutine goes on after its caller has returned, when a reference
// could point to a key that is gone.
static Method ReleaseLater(Value key, AsyncTask wait) {
    co_await wait;
    UICommpont::UnFreezeUI(key);
}

void UICommpont::FreezeUITime(const Value& key, float time, bool mask) {
    FreezeUI(key, mask);
    ReleaseLater(key, Async::WaitforSecondsRealTime(time));
}

void UICommpont::UnFreezeUI(const Value& key, float time) {
    ReleaseLater(key, Async::WaitforSeconds(time));
}

void UICommpont::UnFreezeUIAll() {
    Release();
    ClearList();
}

void UICommpont::ClearList() {
    m_freezeList.clear();
}

}  // namespace Module
