#pragma once

#include "engine/ui/Button.h"
#include "framework/core/loading/IPoolObject.h"
#include "framework/ui/ButtonConfig.h"
#include "framework/ui/UIViewBase.h"

namespace Module {

enum class ButtonTriggerType { Disable, Point, Enter };

// The button of every screen. Listeners run in the order in which they were added; values given with one come
// back to it: tabBtn->AddListener({this, &BagUI::OnTab}, 3).
class UIBtnBase : public Button, public IPoolObject, public IButtonConfig {
    LAMPLIT_OBJECT(UIBtnBase, (Button), rejectBtn, _config)

public:
    std::vector<Ref<UIBtnBase>> rejectBtn;  // while one of them is held, this one is not clicked
    ButtonConfig _config;
    Ref<UIViewBase> window;  // the screen around it

    const ButtonConfig& config() const override { return _config; }
    virtual void OnChildDestroy() {}
    virtual void OnChildAwake() {}
    virtual void OnChildStart() {}     // when its screen has been loaded
    virtual void DefaultListener() {}  // at a click, before the listeners
    virtual void OnChildUpdate() {}
    virtual void OnActive(bool active, const std::function<bool()>& fun = nullptr) {
        sceneObject().SetActive(active && _config.isAllowed() && (!fun || fun()));
    }
    void ReturnToPool() override { click.Clear(); }

    void OnClickAction();  // a click, if it could be tapped
    void BtnDown() { onPointDown(ButtonTriggerType::Point); }
    void BtnUp() { onPointUp(ButtonTriggerType::Point); }
    int clickCount() const { return clicks; }
    bool isPointed() const { return pointed; }

    void AddListener(Callback<> callBack) { click.Add(std::move(callBack)); }
    void RemoveListener(const Callback<>& callback) { click.Remove(callback); }
    template <class... Bound>
    requires(sizeof...(Bound) > 0) void AddListener(Callback<std::type_identity_t<Bound>...> callBack,
                                                    Bound... bound) {
        click.Add([=] { callBack(bound...); });
    }
    template <class... Bound>
    void AddPointDown(Callback<ButtonTriggerType, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        if (IsHere()) onPointDown.Add([=](ButtonTriggerType type) { callBack(type, bound...); });
    }
    template <class... Bound>
    void AddPointUp(Callback<ButtonTriggerType, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        if (IsHere()) onPointUp.Add([=](ButtonTriggerType type) { callBack(type, bound...); });
    }
    // Each frame while it is held, with the seconds so far.
    template <class... Bound>
    void AddPointing(Callback<float, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        if (IsHere()) onPointing.Add([=](float time) { callBack(time, bound...); });
    }

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    bool IsHere();  // hidden in builds that don't have it
    void Clicked();
    void Release(ButtonTriggerType how);

    Event<> click;
    Event<ButtonTriggerType> onPointDown, onPointUp;
    Event<float> onPointing;
    bool pointed = false;
    float m_pointTime = 0;
    int clicks = 0;
};

}  // namespace Module
