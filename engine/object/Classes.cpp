#include "engine/object/Classes.h"

#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"

namespace Engine {

static std::unordered_map<std::string, ClassInfo>& All() {
    static std::unordered_map<std::string, ClassInfo> classes;
    return classes;
}

static void* Begin(const Object& object, ptrdiff_t place) {
    return reinterpret_cast<char*>(const_cast<Object*>(&object)) - place;
}

void ClassInfo::Read(Reader& reader, const Json& json, Object& one) const {
    described->Read(reader, json, Begin(one, object));
}

void ClassInfo::Copy(const Object& from, Object& to, const Remap& remap) const {
    described->Copy(Begin(from, object), Begin(to, object), remap);
}

Json ClassInfo::Show(const Object& one) const {
    return described->Show(Begin(one, object));
}

void Classes::Insert(ClassInfo info) {
    for (auto& field : info.described->all()) {
        info.fields.push_back(field.name);
        if (field.kind->floats) info.floats[field.name] = {field.kind->floats, field.place - info.object};
    }
    for (auto& operation : info.described->operations()) info.operations[operation.name] = operation;
    All()[info.name] = std::move(info);
}

const ClassInfo* Classes::Find(const std::string& name) {
    auto found = All().find(name);
    return found == All().end() ? nullptr : &found->second;
}

std::vector<std::string> Classes::Names() {
    std::vector<std::string> names;
    for (auto& [name, info] : All()) names.push_back(name);
    std::sort(names.begin(), names.end());
    return names;
}

bool Classes::Call(Object& object, const std::string& operation, const Json& arguments) {
    const ClassInfo* info = Of(object);
    auto found = info ? info->operations.find(operation) : decltype(info->operations.begin()){};
    if (!info || found == info->operations.end()) {
        Log::Error(object.ClassName(), " has no operation ", operation);
        return false;
    }
    Pin<Object> stays(&object);
    return Guarded(operation.c_str(), [&] { found->second(object, arguments); });
}

}  // namespace Engine
