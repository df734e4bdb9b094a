#include "engine/object/Classes.h"

#include "engine/object/Log.h"
#include "engine/object/SceneObject.h"

namespace Engine {

static std::unordered_map<std::string, ClassInfo>& All() {
    static std::unordered_map<std::string, ClassInfo> classes;
    return classes;
}

void Classes::Insert(ClassInfo info) {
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

// "Lane/Door" for an object and its components; of anything else, the class.
std::string Detail::NameOf(const ObjectHandle* handle) {
    if (!handle || handle->destroyed || !handle->object) return "";
    if (auto* part = dynamic_cast<const Component*>(handle->object)) return part->sceneObject().Path();
    if (auto* object = dynamic_cast<const SceneObject*>(handle->object)) return object->Path();
    return handle->object->ClassName();
}

}  // namespace Engine
