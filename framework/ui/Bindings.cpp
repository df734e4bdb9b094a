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

void Bindings::AddFields(std::vector<Field>& fields, const Engine::Fields& described, ptrdiff_t place) {
    for (auto& field : described.own()) {
        auto* reference = field.kind->list ? field.kind->list->item.reference : field.kind->reference;
        if (reference && !reference->keeps)
            fields.push_back({field.name, std::string(reference->target) + (field.kind->list ? "[]" : ""),
                              place + field.place, field.kind});
    }
}

static void* Place(const Component& component, const Bindings::Field& field) {
    auto* object = static_cast<const Object*>(&component);
    return reinterpret_cast<char*>(const_cast<Object*>(object)) + field.place;
}

bool Bindings::Field::isSet(const Component& component) const {
    if (kind->list) return kind->list->count(Place(component, *this)) > 0;
    ObjectHandle* handle = kind->reference->handle(Place(component, *this));
    return handle && !handle->destroyed && handle->object;
}

static bool TakeElement(void* reference, const ValueKind::Reference& kind, SceneObject& element) {
    if (kind.take(reference, &element)) return true;
    return std::ranges::any_of(element.components(), [&](auto& component) {
        return !component->IsDestroyed() && kind.take(reference, component.Get());
    });
}

bool Bindings::Field::Take(Component& component, SceneObject& element) const {
    void* value = Place(component, *this);
    if (!kind->list) return TakeElement(value, *kind->reference, element);
    // A first look only counts who fits.
    auto& list = *kind->list;
    auto& item = *list.item.reference;
    list.make(value, 1);
    list.make(value, std::ranges::count_if(element.children(), [&](auto& child) {
                  return TakeElement(list.first(value), item, *child);
              }));
    char* next = list.first(value);
    for (auto& child : element.children())
        if (list.count(value) && TakeElement(next, item, *child)) next += list.size;
    return list.count(value) > 0;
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
                    field.Take(component, *element);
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
