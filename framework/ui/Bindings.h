#pragma once

#include "engine/object/Classes.h"
#include "engine/object/SceneObject.h"

namespace Module {
using namespace Engine;

// Lets the fields of screens, and of items in them, find their elements by name: a described field okBtn is
// the element "okBtn" below, a list the children of the element of its name. What the template itself says
// about a field holds. Such a class says `static constexpr bool bindsByName = true;` and is added here
// instead of to Classes.
class Bindings {
public:
    struct Field {
        std::string name, wants;  // "UIBtnBase", "UIToggle[]"
        std::function<bool(const Component&)> isSet;
        std::function<bool(Component&, SceneObject& element)> take;
    };

    template <class T>
    static void Add() {
        Classes::Add<T>();
        AddFields<T>(Insert(T::className));
    }
    template <class First, class Second, class... Others>
    static void Add() {
        Add<First>();
        Add<Second, Others...>();
    }
    // Absent for a class that doesn't bind.
    static const std::vector<Field>* Fields(std::string_view className);
    static void Bind(Component& component);
    // All that stands in it. Templates do so with everything that they make.
    static void Bind(SceneObject& made);
    // The element that a field of this name means: names below an item belong to the item.
    static SceneObject* Find(SceneObject& below, const std::string& name);

private:
    static std::vector<Field>& Insert(const std::string& className);

    template <class T>
    static constexpr bool Binds() {
        if constexpr (requires { T::bindsByName; })
            return T::bindsByName;
        else
            return false;
    }
    template <class T>
    static void AddFields(std::vector<Field>& fields) {
        using namespace boost::describe;
        if constexpr (Binds<T>()) {
            boost::mp11::mp_for_each<describe_bases<T, mod_any_access>>(
                [&](auto base) { AddFields<typename decltype(base)::type>(fields); });
            boost::mp11::mp_for_each<describe_members<T, mod_any_access>>(
                [&](auto member) { AddField<T>(fields, member.name, member.pointer); });
        }
    }
    template <class T, class Type>
    static void AddField(std::vector<Field>& fields, const char* name, Type T::*pointer) {
        if constexpr (Engine::Detail::IsRef<Type>::value) {
            fields.push_back(
                {name, NameOf<typename Engine::Detail::IsRef<Type>::Target>(),
                 [=](const Component& owner) { return bool(static_cast<const T&>(owner).*pointer); },
                 [=](Component& owner, SceneObject& element) {
                     return Take(static_cast<T&>(owner).*pointer, element);
                 }});
        } else if constexpr (Engine::Detail::IsVector<Type>::value) {
            if constexpr (Engine::Detail::IsRef<typename Type::value_type>::value)
                fields.push_back(
                    {name, NameOf<typename Engine::Detail::IsRef<typename Type::value_type>::Target>() + "[]",
                     [=](const Component& owner) { return !(static_cast<const T&>(owner).*pointer).empty(); },
                     [=](Component& owner, SceneObject& element) {
                         auto& list = static_cast<T&>(owner).*pointer;
                         for (auto& child : element.children()) {
                             typename Type::value_type one;
                             if (Take(one, *child)) list.push_back(one);
                         }
                         return !list.empty();
                     }});
        }
    }
    template <class Target>
    static bool Take(Ref<Target>& ref, SceneObject& element) {
        if constexpr (std::is_same_v<Target, SceneObject>)
            ref = Ref<SceneObject>(element);
        else
            ref = element.GetComponent<Target>();
        return bool(ref);
    }
    template <class Target>
    static std::string NameOf() {
        if constexpr (requires { Target::className; })
            return Target::className;
        else
            return "SceneObject";
    }
};

}  // namespace Module
