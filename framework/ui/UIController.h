#pragma once

#include <deque>
#include <map>

#include "framework/core/run/Singleton.h"
#include "framework/ui/UIObject.h"

namespace Engine {
class Camera;
class RectTransform;
}  // namespace Engine

namespace Module {

// The stack of screens, by name: UIController::Open("BagUI", UITweenType::Fade). A request is queued and
// carried out in a later frame, one at a time, closes before openings. While a screen is being exchanged no
// touch arrives.
class UIController : public Singleton<UIController> {
public:
    static Ref<UIObject> Get(const std::string& win);  // made at the first request

    static Ref<UIObject> Open(const std::string& win, UITweenType tweenType, Args args = {}) {
        return Open(win, tweenType, OpenFlag::Inorder, std::move(args));
    }
    static Ref<UIObject> Open(const std::string& win, UITweenType tweenType, OpenFlag flag, Args args = {});
    // Above the screen on top, which stays open.
    static Ref<UIObject> Popup(const std::string& win, UITweenType tweenType, Args args = {}) {
        return Popup(win, tweenType, OpenFlag::Inorder, std::move(args));
    }
    static Ref<UIObject> Popup(const std::string& win, UITweenType tweenType, OpenFlag flag, Args args = {});
    static Ref<UIObject> Close(const std::string& win, UITweenType tweenType);  // absent when it is not open

    // At once, without transitions; one that is under way ends there, and requests that wait are dropped.
    static void ClearStack(bool destroyThem, bool ContainCurrent);
    static void Back();          // answers the dialog, else the top screen decides what that means
    static bool PhysicalBack();  // by the device's back key: false when it doesn't work now

    static Ref<UIObject> currentUI();
    static const std::vector<Pin<UIObject>>& winList() { return Instance().m_winPool; }  // the last is on top
    static int WinCount() { return int(winList().size()); }
    static bool isBusy() { return bool(Instance().running); }

    // Whether the device's back key works. It never does while touches are blocked.
    static bool canPhysiceback();
    static void canPhysiceback(bool value) { Instance()._canPhysiceBack = value; }

    static void SortUI();  // the top screen before the others, and the mask before it
    static void Update();  // by SystemUpdate

    // Places on the canvas for things of the world. Without a camera: 0, 0.
    static Vector2 Convert3DToUI(const Ref<Camera>& camera, const Vector3& pos);
    static Vector2 Convert3DToUIWorld(const Ref<Camera>& camera, const Vector3& pos);
    static Vector2 ConvertScreenToUI(Vector2 point);
    static Vector2 ConverUI2NewParent(const RectTransform& newParent, const RectTransform& ui,
                                      const Ref<Camera>& camera);

private:
    friend class UIObject;
    struct OpenInfo {
        Pin<UIObject> ui;
        UITweenType tween;
        OpenFlag flag;
        bool isPopup;
        Args args;
    };
    struct CloseInfo {
        Pin<UIObject> ui;
        UITweenType tween;
    };
    static Ref<UIObject> Request(const std::string& win, UITweenType tweenType, OpenFlag flag, bool isPopup,
                                 Args args);
    void SortStack(const Pin<UIObject>& ui, OpenFlag flag);

    bool _canPhysiceBack = true;
    Pin<UIObject> running;  // that is being opened or closed
    std::vector<Pin<UIObject>> m_winPool;
    std::deque<OpenInfo> readyOpenWindow;
    std::deque<CloseInfo> readyCloseWin;
    std::map<std::string, Pin<UIObject>> m_windows;
};

}  // namespace Module
