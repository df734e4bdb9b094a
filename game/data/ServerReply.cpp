#include "game/data/ServerReply.h"

ServerReply::ServerReply(const std::string& text) : json(Parse(text)), code(Text("code")) {}

Engine::Json ServerReply::Parse(const std::string& text) {
    auto shallow = [](int depth, auto, auto&) { return depth < 100; };
    return Engine::Json::parse(text, shallow, false);
}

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
