#pragma once

#include "engine/object/Callback.h"
#include "engine/object/SceneObject.h"
#include "engine/time/Method.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventCenter.h"
#include "framework/ui/UIModel.h"

namespace Module {

class AsyncTask;
class Identity;
class UIProcedure;
class UIViewBase;
class Voter;

// One screen by its name, for the whole run. Its view is loaded when it first opens, and may come and go.
class UIObject : public Object {
public:
    enum class OpenOrClose { Close = 1, Open = 2 };

    explicit UIObject(std::string name);
    const std::string m_winName;
    const std::string path;  // of its template: "UI/BagUI/BagUI.prefab"

    // The first two are told once and then forget who listened.
    Event<UITweenType> OnOpenComplete, OnCloseComplete;
    Event<UITweenType> onSequenceComplete;  // after each close
    Event<const Ref<UIViewBase>&> OnLoadView;

    bool exists() const;  // whether the game has a template for it
    const Ref<UIViewBase>& viewBase() const { return _mViewBase; }
    Ref<SceneObject> sceneObject() const;
    bool isInit() const { return initialised; }
    bool isActive() const { return bool(_mViewBase); }
    bool isVisiable() const;
    void isVisiable(bool value);
    AsyncTask UntilSeen(const Identity& key);  // at once when there is no template for it

    // Instead of the view's own values, until its next refresh.
    void SetTweenDelay(float delay) { setDelay = delay; }
    void SetTweenInterval(float interval) { setInterval = interval; }

    void Prepare();                                           // the view, for who may open it soon
    void Destroy();                                           // the view; the next opening loads it again
    void ReloadUI(std::function<void()> callback = nullptr);  // for developers who change a template

    // A transition of the view. The callback hears false when it has begun and true when it is over, and
    // nothing when there could be none.
    Ref<Tween> JustOpen(UITweenType tweenType, std::function<void(bool over)> callback);
    Ref<Tween> JustClose(UITweenType tweenType, std::function<void(bool over)> callback);

    // What lies over a screen that is coming or going.
    static constexpr const char* shield = "Shield";

    std::string ToString() const { return m_winName; }

private:
    friend class UIController;

    // By the view stack only. The callback comes when the next request may begin.
    void Open(UITweenType tweenType, OpenFlag flag, bool isPopup, const Args& args,
              std::function<void()> callback);
    void Close(UITweenType tweenType, std::function<void()> callback);
    void Abandon();  // the stack was cleared in the middle

    bool isLost() const;  // in a transition without a view

    void Load(bool isPopup, std::function<void()> callback);
    Method Loaded(Ref<SceneObject> object);
    void Enter(const Pin<UIProcedure>& procedure, const UIModel& request,
               const std::vector<Pin<UIObject>>& readyClose);
    void Take(const UIModel& request);
    void Refresh(const Ref<UIObject>& lastUI, const Args& args);
    void RefreshSelf(const Ref<UIObject>& lastUI);

    Ref<Tween> TweenUI(UITweenType tweenType, OpenOrClose state);
    void Straighten();
    void HideOrDestroy();
    void Shield(bool up);

    // What a screen does on its way, and who hears of it, must not stop the way: failures are logged.
    void Tell(const char* what, const std::function<void(UIViewBase&)>& step);
    void Dispatch(const EventKey<std::string>& key) const;
    void Animate(void (UIViewBase::*animator)(std::function<void()>), const Pin<Voter>& voter);

    Ref<UIViewBase> _mViewBase;
    Ref<Tween> uiTweener;
    std::optional<float> setDelay, setInterval;
    Pin<UIProcedure> procedure;        // that this screen is in
    std::function<void()> whenLoaded;  // of the latest who asked
    bool initialised = false, loading = false, asPopup = false;
};

}  // namespace Module
