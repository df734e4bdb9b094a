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
        ptrdiff_t place;          // in the component
        const ValueKind* kind;

        bool isSet(const Component& component) const;
        bool Take(Component& component, SceneObject& element) const;
    };

    template <class T>
    static void Add() {
        Classes::Add<T>();
        AddFields<T, T>(Insert(T::className));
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
    // Those of Part, a base of T or T itself.
    template <class T, class Part>
    static void AddFields(std::vector<Field>& fields) {
        if constexpr (Binds<Part>()) {
            Part::Described::VisitBases([&]<class Base>(Base*) { AddFields<T, Base>(fields); });
            AddFields(fields, FieldsOf<Part>(), PlaceOfBase<T, Part>() - PlaceOfBase<T, Object>());
        }
    }
    static void AddFields(std::vector<Field>& fields, const Engine::Fields& described, ptrdiff_t place);
};

}  // namespace Module
