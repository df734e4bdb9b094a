#pragma once

#include "engine/ui/PartTween.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/ui/UIObject.h"

namespace Module {

// Base of every screen. The class has the name of the screen and of its template, UI/BagUI/BagUI.prefab. Its
// described fields that point at parts of the screen find them by themselves: okBtn is the element named
// "okBtn".
class UIViewBase : public Component {
    LAMPLIT_OBJECT(UIViewBase, (Component), delay, tweenInterval, tweenCurve, canPhysicExit,
                   destroyViewOnClose, dynamicGetChildAnimation, Back)

public:
    static constexpr bool bindsByName = true;

    UIModel model;
    std::string winName;
    Ref<UIObject> uiConfig;
    Event<> OnWinInitComplete;  // once, when it has been loaded

    // Of the transitions, set in the template.
    float delay = 0, tweenInterval = 0.4f;
    Curve tweenCurve = Curve::Linear(0, 0, 1, 1);
    bool canPhysicExit = true;              // whether the back key may leave it
    bool destroyViewOnClose = false;        // else it is hidden
    bool dynamicGetChildAnimation = false;  // parts with movements come and go

    virtual void OnChildStart() {}  // once, when it has been loaded
    virtual void OnOpenStart() {}
    virtual void OnOpenComplete() {}  // the transition is over
    virtual void OnCloseStart() {}
    virtual void OnCloseComplete() {}
    virtual void Refresh(const Args& args) {}                  // at each opening, and when it is uncovered
    virtual void OnExit(const Args& args);                     // back
    virtual void EnterAnimator(std::function<void()> finish);  // both must call finish
    virtual void ExitAnimator(std::function<void()> finish);
    void OnFrame() override;  // an override calls it

    void Init(const std::string& name);  // by the view stack
    void Back() { OnExit({}); }          // for buttons in templates
    void ReloadUI(std::function<void()> callback = nullptr) { uiConfig->ReloadUI(std::move(callback)); }

    // An instance of a template from the screen's own folder, such as an item of its list.
    template <class T>
    void LoadTemplate(const std::string& name, const Ref<Transform>& parent,
                      std::function<void(const std::type_identity_t<Ref<T>>&)> callback) {
        AssetLoad::LoadSceneObject<T>(
            ConstKey::GetFolder(AssetFolderType::UI) + "/" + winName + "/" + name + ".prefab", parent,
            std::move(callback));
    }

private:
    void PlayParts(void (PartTween::*play)(), const std::function<void()>& finish);
    std::vector<Ref<PartTween>> m_partTweens;
};

}  // namespace Module
