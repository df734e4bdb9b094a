#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "framework/core/values/Value.h"

namespace Engine {
class Camera;
}

namespace Module {

// Covers all screens and takes every touch while its object is active.
class UIMask : public Component {
    LAMPLIT_OBJECT(UIMask, (Component), bg, maskColor, normalColor)

public:
    Ref<Image> bg;
    Color maskColor{0, 0, 0, 0.5f}, normalColor{0, 0, 0, 0};
    void ShowMask() { bg->color = maskColor; }
    void HideMask() { bg->color = normalColor; }
};

// The fixed objects of the screens' scene, and who keeps touches away. Anchors are absent where the scene has
// none.
class UICommpont {
public:
    static Ref<SceneObject> UIRoot();
    static Ref<Canvas> UICanvas();
    static Ref<Canvas> UICanvasScaler();
    static Ref<Canvas> UICanvas3D();
    static Ref<Camera> camera2D();
    static Ref<Transform> creatPoint3D();  // below it stand models shown in screens
    static Ref<UIMask> Mask();
    static Ref<Transform> winParent();  // of screens
    static Ref<Transform> topParent();  // of popups
    static Ref<Transform> TopMenu();
    static Ref<Transform> MenuBar();
    static Ref<Transform> Left();  // where screens slide from and to
    static Ref<Transform> Right();
    static Ref<Transform> Up();
    static Ref<Transform> Down();

    // Touches are kept away until each key was released as often as it was given. `mask` also dims the
    // screen.
    static void FreezeUI(const Value& key, bool mask = false);
    static void UnFreezeUI(const Value& key);
    static void FreezeUITime(const Value& key, float time, bool mask = false);  // seconds of real time
    static void UnFreezeUI(const Value& key, float time);                       // after seconds of game time
    static void UnFreezeUIAll();
    static void ClearList();  // the mask stays as it is
    static bool isFreezed() { return !m_freezeList.empty(); }
    static std::vector<Value>& GetFreezeList() { return m_freezeList; }

private:
    static inline std::vector<Value> m_freezeList;
};

class AEUICommpont {
public:
    static Ref<Transform> creatPoint3d() { return UICommpont::creatPoint3D(); }
};

}  // namespace Module
