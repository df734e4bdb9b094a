/*
 * Passes the state changes of a toggle on to its listeners, its group and its on and off marks.
 * The inherited changed event leads to Changed, which filters out repeats and then informs
 * everyone in a fixed order. The group remembers the toggle that reported last, can switch one on
 * from code, and can fill itself with members loaded from a template.
 */
#include "framework/ui/UIToggle.h"

#include "framework/core/run/GameDebug.h"
#include "framework/core/values/ExtendLists.h"

namespace Module {

void UIToggle::OnCreated() {
    if (look == Look::None) GameDebug::LogError("按钮过渡为none: ", sceneObject().Path());
    // A toggle that isn't admitted leaves here, before it looks for a group or subscribes to
    // changed.
    if (!_config.Admit(*this)) return;
    if (SceneObject* row = sceneObject().parent(); row && !toggleGroup())
        toggleGroup(row->GetComponent<ToggleGroup>());
    // The starting state is taken over and shown before subscribing, so it isn't counted as a
    // click.
    _ison = isOn();
    ShowMarks(_ison);
    changed.Add({this, &UIToggle::Changed});
    OnAwake();
}

void UIToggle::OnDestroyed() {
    changed.Clear();
    onClick.Clear();
}

void UIToggle::ShowMarks(bool on) const {
    if (onGo) onGo->SetActive(on);
    if (offGo) offGo->SetActive(!on);
}

void UIToggle::Changed(bool on) {
    // The exchange stores the new state and yields the old one. With _ison false, a first
    // Changed(true) passes and a second returns here, so repeats reach neither the listeners nor
    // the click count.
    if (on == std::exchange(_ison, on)) return;
    onClick(on);
    _clickCount++;
    _config.Tell(sceneObject().name);
    if (auto members = toggleGroup().As<UIToggleGroup>()) members->OnToggleChanged(Ref<UIToggle>(this), on);
    ShowMarks(on);
    OnToggle(on);
}

void UIToggle::OnPointerClick(PointerEvent& event) {
    Toggle::OnPointerClick(event);
    _config.Sound();
    OnPoint(event);
}

int UIToggle::index() {
    auto members = toggleGroup().As<UIToggleGroup>();
    return members ? members->GetToggleIndex(this) : -1;
}

Ref<UIToggle> UIToggleGroup::currentToggle() {
    // The default is chosen on first demand and then kept. With startSetDefault off or no members,
    // the result stays absent and currentIndex gives -1.
    if (!_currToggle && startSetDefault && !toggles.empty()) _currToggle = toggles[0].As<UIToggle>();
    return _currToggle;
}

int UIToggleGroup::currentIndex() {
    auto current = currentToggle();
    return current ? current->index() : -1;
}

int UIToggleGroup::GetToggleIndex(const Ref<UIToggle>& toggle) const {
    return ExtendUtil::Index(toggles, toggle);
}

void UIToggleGroup::OnToggleChanged(const Ref<UIToggle>& toggle, bool on) {
    _currToggle = toggle;
    onToggleChange(toggle, on);
}

void UIToggleGroup::NotifyToggleOn(const Ref<UIToggle>& toggle, bool sendCallback, UIButtonFlag flag) {
    if (!toggle) return;
    toggle->isOn(true);
    UIButtonFlag own = std::exchange(toggle->_config.flag, flag);
    TurnOthersOff(*toggle, sendCallback);
    toggle->_config.flag = own;
}

void UIToggleGroup::NotifyToggleOn(int index, bool sendCallback, UIButtonFlag flag) {
    // An index out of range is ignored. Otherwise the marks of all members are set first: with
    // three toggles and index 1 they show off, on, off, whether or not a state change follows.
    if (index < 0 || index >= int(toggles.size())) return;
    auto chosen = toggles[index].As<UIToggle>();
    for (auto& one : toggles)
        if (auto toggle = one.As<UIToggle>()) toggle->ShowMarks(toggle == chosen);
    NotifyToggleOn(chosen, sendCallback, flag);
}

// The parameters are taken by value because this coroutine can be suspended while the loads are
// under way, and must own what it still uses.
Method UIToggleGroup::Create(std::string path, Ref<Transform> parent, int count, bool byOrder,
                             std::function<void(const Ref<SceneObject>&)> take,
                             std::function<void()> complete) {
    auto voter = New<Voter>(count, std::move(complete));
    for (int i = 0; i < count; i++) {
        AssetLoad::LoadSceneObject(
            path, parent, [self = Pin<UIToggleGroup>(this), voter, take](const Ref<SceneObject>& object) {
                // The group is set before take sees the object. A load that brings no object still
                // votes below, so one failure doesn't hold up the count.
                if (object) {
                    if (auto toggle = object->GetComponent<UIToggle>())
                        toggle->toggleGroup(Ref<ToggleGroup>(self.Get()));
                    take(object);
                }
                voter->Add();
            });
        // In order, load i + 1 starts only after more than i votes: after the first load (i = 0)
        // it waits for one vote, after the third for three. Otherwise all loads start at once and
        // take hears them as they arrive.
        std::function<bool()> arrived = [voter, i] { return voter->count() > i; };
        if (byOrder) co_await Async::WaitUntil(arrived, this);
    }
}

void UIToggleGroup::ReturnToPool() {
    // Goes through a copy, since taking a toggle out of its group may change the list.
    for (auto& toggle : std::vector(toggles))
        if (toggle) toggle->toggleGroup(nullptr);
    onToggleChange.Clear();
}

}  // namespace Module
