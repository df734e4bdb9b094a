#include "engine/ui/Toggle.h"

#include "engine/object/SceneObject.h"

namespace Engine {

void Toggle::Show() const {
    if (mark) mark->SetActive(on);
    if (otherwise) otherwise->SetActive(!on);
}

void Toggle::Set(bool value, bool tell) {
    if (value == on) return;
    bool grouped = group && group->isActiveAndEnabled() && isActiveAndEnabled();
    on = value;
    if (grouped && !value && !group->allowsAllOff && !group->isAnyOn()) {  // the last one stays on
        on = true;
        return;
    }
    if (grouped && value) group->TurnOthersOff(*this, tell);
    Show();
    if (!tell) return;
    for (auto& call : std::vector(onChange)) call.Run();
    changed(on);
}

void Toggle::toggleGroup(Ref<ToggleGroup> value) {
    if (group) std::erase(group->toggles, Ref<Toggle>(this));
    group = value;
    if (!group || !isActiveAndEnabled()) return;
    group->toggles.push_back(Ref<Toggle>(this));
    if (on) group->TurnOthersOff(*this);
}

void Toggle::OnEnabled() {
    Selectable::OnEnabled();
    if (group) group->toggles.push_back(Ref<Toggle>(this));
    Show();
}

void Toggle::OnDisabled() {
    Selectable::OnDisabled();
    if (group) std::erase(group->toggles, Ref<Toggle>(this));
}

bool ToggleGroup::isAnyOn() const {
    return std::any_of(toggles.begin(), toggles.end(), [](auto& toggle) { return toggle && toggle->isOn(); });
}

void ToggleGroup::TurnOthersOff(Toggle& on, bool tell) {
    for (auto& other : std::vector(toggles))
        if (other && other.Get() != &on) other->Set(false, tell);
}

void ToggleGroup::Settle() {
    for (auto& toggle : std::vector(toggles))
        if (toggle && toggle->isOn()) return TurnOthersOff(*toggle);
    if (!allowsAllOff && !toggles.empty() && toggles[0]) toggles[0]->isOn(true);
}

}  // namespace Engine
