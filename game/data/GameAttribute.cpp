/*
 * Calculates with whole sets of attributes by walking the described fields, so no field is named
 * here and a newly described one is included. GetAttributeByType turns a table row of texts into
 * two such sets, plain numbers and percentages, pairing texts and numbers by position.
 */
#include "game/data/GameAttribute.h"

using namespace Module;

GameAttribute::GameAttribute(float value) {
    Engine::ForEachField<GameAttribute>([&](auto, auto field) { this->*field = FloatField(value); });
}

GameAttribute& GameAttribute::operator+=(const GameAttribute& other) {
    Engine::ForEachField<GameAttribute>([&](auto, auto field) { this->*field += other.*field; });
    return *this;
}

GameAttribute& GameAttribute::operator*=(const GameAttribute& other) {
    Engine::ForEachField<GameAttribute>([&](auto, auto field) { this->*field *= other.*field; });
    return *this;
}

// The left operand is a copy, so the sum is built in it and both arguments stay as they were.
GameAttribute operator+(GameAttribute a, const GameAttribute& b) {
    return a += b;
}
GameAttribute operator*(GameAttribute a, const GameAttribute& b) {
    return a *= b;
}

AttributeHelper::Split AttributeHelper::GetAttributeByType(const Project::Data::IAttribute& row) {
    // Pointers into the row, used only within this call. Both walks follow the one description in
    // Attributes, so next yields exactly one text for each number.
    std::vector<const std::string*> texts;  // in the order of the fields
    Engine::ForEachField<Project::Data::IAttribute>(
        [&](auto, auto column) { texts.push_back(&(row.*column)); });
    Split split;
    auto next = texts.begin();
    Engine::ForEachField<GameAttribute>([&](auto, auto field) {
        const std::string& text = **next++;
        bool percent = text.starts_with('%');
        // A step of its own: g++ 12 would write into a copy.
        GameAttribute& part = percent ? split.growth : split.base;
        // The bool serves as the offset: "%25" is cut at 1 and puts 25 into growth, "12" is cut at
        // 0 and puts 12 into base. The same field of the other set keeps its default.
        part.*field = ExtendUtil::ToFloatField(text.substr(percent));
    });
    return split;
}
