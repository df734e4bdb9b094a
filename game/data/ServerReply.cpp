#include "game/data/ServerReply.h"

ServerReply::ServerReply(const std::string& text)
    : json(Engine::Json::parse(text, nullptr, false)), code(Text("code")) {}

std::string ServerReply::Text(const Engine::Json& object, const char* member) {
    if (!object.is_object()) return "";
    auto found = object.find(member);
    if (found == object.end() || found->is_null()) return "";
    return found->is_string() ? found->get<std::string>() : found->dump();
}

const Engine::Json& ServerReply::Data() const {
    static const Engine::Json none;
    if (!json.is_object()) return none;
    auto found = json.find("data");
    return found == json.end() ? none : *found;
}
