#include "framework/core/values/Value.h"

#include <stdexcept>

#include "engine/object/TypeName.h"

#include "framework/core/values/Culture.h"

namespace Module {

std::string Value::ToString() const {
    struct {
        std::string operator()(std::monostate) const { return ""; }
        std::string operator()(bool value) const { return value ? "True" : "False"; }
        std::string operator()(int value) const { return std::to_string(value); }
        std::string operator()(int64_t value) const { return std::to_string(value); }
        std::string operator()(float value) const { return Culture::Text(value); }
        std::string operator()(double value) const { return Culture::Text(value); }
        std::string operator()(const std::string& value) const { return value; }
        std::string operator()(const Member& value) const {
            return value.name.empty() ? std::to_string(value.number) : value.name;
        }
        std::string operator()(const Pin<Object>& value) const { return value->ClassName(); }
        std::string operator()(const std::any& value) const { return value.type().name(); }
    } text;
    return std::visit(text, held);
}

bool Value::operator==(const Value& other) const {
    if (held.index() != other.held.index()) return false;
    return std::visit(
        [&](const auto& mine) {
            using Kind = std::decay_t<decltype(mine)>;
            const Kind& theirs = std::get<Kind>(other.held);
            if constexpr (std::is_same_v<Kind, std::any>)
                return false;
            else if constexpr (std::is_same_v<Kind, Member>)
                return mine.type == theirs.type && mine.number == theirs.number;
            else
                return mine == theirs;
        },
        held);
}

void Value::WrongKind(const std::type_info& wanted) const {
    throw std::invalid_argument("the value \"" + ToString() + "\" is no " + TypeName(wanted));
}

}  // namespace Module
