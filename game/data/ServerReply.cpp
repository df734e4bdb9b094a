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

std::optional<std::string> ServerReply::Plain(const char* member) const {
    constexpr size_t longest = 4096;
    auto found = json.is_object() ? json.find(member) : json.end();
    if (found == json.end() || !(found->is_string() || found->is_number())) return {};
    std::string text = Text(member);
    if (text.empty() || text.size() > longest) return {};
    return text;
}

const Engine::Json& ServerReply::Data() const {
    static const Engine::Json none;
    if (!json.is_object()) return none;
    auto found = json.find("data");
    return found == json.end() ? none : *found;
}
