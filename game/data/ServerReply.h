#pragma once

#include <optional>
#include <string>

#include "engine/object/Json.h"

// What the game's server says: {"code": 200, …}. Codes and members may come as numbers or as texts. Anything
// that is no such object has no code.
struct ServerReply {
    explicit ServerReply(const std::string& text);

    // Discarded when it is no JSON. What is nested a hundred deep is left out: it would exhaust the stack.
    static Engine::Json Parse(const std::string& text);

    std::string Text(const char* member) const { return Text(json, member); }
    static std::string Text(const Engine::Json& object, const char* member);  // empty when it is missing
    // To be stored: a text or a number of a sane length.
    std::optional<std::string> Plain(const char* member) const;
    const Engine::Json& Data() const;  // the member "data", or null

    Engine::Json json;
    std::string code;
};
