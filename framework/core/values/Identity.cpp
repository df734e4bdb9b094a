#include "framework/core/values/Identity.h"

namespace Module {

std::string Identity::ToString() const {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* number = std::get_if<int64_t>(&value)) return std::to_string(*number);
    if (auto* object = std::get_if<Ref<const Object>>(&value); object && object->Raw())
        return object->Raw()->ClassName();
    return "";
}

}  // namespace Module
