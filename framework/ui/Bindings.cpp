#include "framework/ui/Bindings.h"

#include <map>

namespace Module {

using KnownClasses = std::map<std::string, std::vector<Bindings::Field>, std::less<>>;

static KnownClasses& Known() {
    static KnownClasses known;
    return known;
}

std::vector<Bindings::Field>& Bindings::Insert(const std::string& className) {
    auto& fields = Known()[className];
    fields.clear();
    return fields;
}

const std::vector<Bindings::Field>* Bindings::Fields(std::string_view className) {
    auto found = Known().find(className);
    return found == Known().end() ? nullptr : &found->second;
}

static bool BindsItself(const SceneObject& object) {
    for (auto& component : object.components())
        if (Bindings::Fields(component->ClassName())) return true;
    return false;
}

SceneObject* Bindings::Find(SceneObject& below, const std::string& name) {
    for (auto& child : below.children()) {
        if (child->name == name) return child.Get();
        if (!BindsItself(*child))
            if (SceneObject* found = Find(*child, name)) return found;
    }
    return nullptr;
}

void Bindings::Bind(Component& component) {
    if (auto* fields = Fields(component.ClassName()))
        for (auto& field : *fields)
            if (!field.isSet(component))
                if (SceneObject* element = Find(component.sceneObject(), field.name))
                    field.take(component, *element);
}

void Bindings::Bind(SceneObject& made) {
    made.Walk(
        [](const SceneObject& object) {
            for (auto& component : object.components()) Bind(*component);
            return true;
        },
        true);
}

}  // namespace Module
