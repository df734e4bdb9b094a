#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Fields.h"

namespace Engine {

enum Steps : unsigned { FrameStep = 1, AfterFrameStep = 2, PhysicsStep = 4 };

// Which steps a class has its own code for, so that the others cost nothing.
template <class T>
constexpr unsigned StepsOf() {
    using Plain = void (Component::*)();
    return (std::is_same_v<decltype(&T::OnFrame), Plain> ? 0u : unsigned(FrameStep)) |
           (std::is_same_v<decltype(&T::OnAfterFrame), Plain> ? 0u : unsigned(AfterFrameStep)) |
           (std::is_same_v<decltype(&T::OnPhysicsStep), Plain> ? 0u : unsigned(PhysicsStep));
}

struct ClassInfo {
    // A field made of floats: a number, a vector or a colour.
    struct Floats {
        int count = 0;
        ptrdiff_t place = 0;  // in the object
        float* at(Object& object) const {
            return reinterpret_cast<float*>(reinterpret_cast<char*>(&object) + place);
        }
    };

    std::string name;
    Pin<Object> (*create)() = nullptr;  // null for a class that only others derive from
    const Fields* described = nullptr;
    ptrdiff_t object = 0;  // where the Object stands in one of this class
    std::vector<std::string> fields;
    std::map<std::string, Floats> floats;  // those that clips can move
    std::map<std::string, Fields::Operation> operations;
    unsigned steps = 0;
    int order = 0;

    void Read(Reader& reader, const Json& json, Object& object) const;
    void Copy(const Object& from, Object& to, const Remap& remap) const;
    Json Show(const Object& object) const;  // what stands in its fields, for whoever looks at them
};

// The classes that content may name. Each room adds its own in one function, called once at start.
class Classes {
public:
    template <class T>
    static void Add();
    template <class First, class Second, class... Others>
    static void Add() {
        Add<First>();
        Add<Second, Others...>();
    }
    static const ClassInfo* Find(const std::string& name);
    static const ClassInfo* Of(const Object& object) { return Find(object.ClassName()); }
    static std::vector<std::string> Names();

    // Calls a described operation of any object; false, and a line in the log, when it has none of that name.
    static bool Call(Object& object, const std::string& operation, const Json& arguments = Json::array());

private:
    static void Insert(ClassInfo info);
};

template <class T>
void Classes::Add() {
    ClassInfo info;
    info.name = T::className;
    info.described = &FieldsOf<T>();
    info.object = PlaceOfBase<T, Object>();
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
        info.create = [] { return Pin<Object>(new T); };
    if constexpr (std::is_base_of_v<Component, T>) {
        info.steps = StepsOf<T>();
        info.order = T::stepOrder;
    }
    Insert(std::move(info));
}

}  // namespace Engine
