#pragma once

#include "engine/ui/Toggle.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/waits/Async.h"
#include "framework/core/waits/Voter.h"
#include "framework/ui/ButtonConfig.h"

namespace Module {

class UIToggleGroup;

// A switch, or one of several choices: directly below a group it belongs to it.
class UIToggle : public Toggle, public IPoolObject, public IButtonConfig {
    LAMPLIT_OBJECT(UIToggle, (Toggle), _config, onGo, offGo)

public:
    ButtonConfig _config;
    Ref<SceneObject> onGo, offGo;  // seen while it is on, and while it is off

    const ButtonConfig& config() const override { return _config; }
    virtual void OnAwake() {}
    virtual void OnToggle(bool on) {}
    virtual void OnPoint(PointerEvent& eventData) {}
    void ReturnToPool() override { onClick.Clear(); }

    template <class... Bound>
    void AddListener(Callback<bool, std::type_identity_t<Bound>...> callback, Bound... bound) {
        onClick.Add([=](bool on) { callback(on, bound...); });
    }
    void OnActive(bool active, const std::function<bool()>& fun = nullptr) {
        sceneObject().SetActive(active && _config.isAllowed() && (!fun || fun()));
    }
    int index();  // in its group, -1 without one
    int clickCount() const { return _clickCount; }

    void OnCreated() override;
    void OnDestroyed() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    friend class UIToggleGroup;
    void Changed(bool on);
    void ShowMarks(bool on) const;

    Event<bool> onClick;
    bool _ison = false;
    int _clickCount = 0;
};

class UIToggleGroup : public ToggleGroup, public IPoolObject {
    LAMPLIT_OBJECT(UIToggleGroup, (ToggleGroup), startSetDefault)

public:
    bool startSetDefault = true;  // one is on from the beginning

    Ref<UIToggle> currentToggle();
    int currentIndex();
    int GetToggleIndex(const Ref<UIToggle>& toggle) const;
    virtual void OnToggleChanged(const Ref<UIToggle>& toggle, bool on);

    template <class... Bound>
    void AddListener(Callback<const Ref<UIToggle>&, bool, std::type_identity_t<Bound>...> callback,
                     Bound... bound) {
        onToggleChange.Add([=](const Ref<UIToggle>& toggle, bool on) { callback(toggle, on, bound...); });
    }
    // As a click would; the flag stands in for the toggle's own meanwhile.
    void NotifyToggleOn(const Ref<UIToggle>& toggle, bool sendCallback = true,
                        UIButtonFlag flag = UIButtonFlag::None);
    void NotifyToggleOn(int index, bool sendCallback = true, UIButtonFlag flag = UIButtonFlag::None);

    // comparison(a, b) is below 0 when a comes before b.
    template <class T>
    void SortToggles(const std::function<int(T&, T&)>& comparison, bool sortTransform) {
        std::stable_sort(toggles.begin(), toggles.end(), [&](auto& a, auto& b) {
            return comparison(dynamic_cast<T&>(*a), dynamic_cast<T&>(*b)) < 0;
        });
        for (int i = 0; sortTransform && i < int(toggles.size()); i++)
            toggles[i]->transform().siblingIndex(i);
    }

    // Members made from a template; the callback gets them once all are there, in order if asked for.
    template <class T>
    void CreatToggle(std::string path, Ref<Transform> parent, int count,
                     std::function<void(const std::vector<Ref<T>>&)> callback, bool byOrder) {
        auto made = std::make_shared<std::vector<Ref<T>>>();
        Create(
            std::move(path), parent, count, byOrder,
            [made](const Ref<SceneObject>& object) { made->push_back(object->GetComponent<T>()); },
            [made, callback = std::move(callback)] { callback(*made); });
    }

    void ReturnToPool() override;
    void OnStart() override {
        if (startSetDefault) Settle();
    }

private:
    Method Create(std::string path, Ref<Transform> parent, int count, bool byOrder,
                  std::function<void(const Ref<SceneObject>&)> take, std::function<void()> complete);

    Ref<UIToggle> _currToggle;
    Event<const Ref<UIToggle>&, bool> onToggleChange;
};

}  // namespace Module
