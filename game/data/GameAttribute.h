#pragma once

#include "framework/data/NumberField.h"
#include "game/data/IAttribute.h"

using Module::FloatField;

// What the player, a weapon, an upgrade, a talent, an artifact or a pill adds to fighting and moving. Sources
// are summed and scaled field by field.
struct GameAttribute : Project::Data::Attributes<FloatField> {
    LAMPLIT_DESCRIBE(GameAttribute, (Attributes))

    GameAttribute() = default;
    explicit GameAttribute(float value);  // of every field

    GameAttribute& operator+=(const GameAttribute& other);
    GameAttribute& operator*=(const GameAttribute& other);
};

// A number stands for the set that has it in every field.
GameAttribute operator+(GameAttribute a, const GameAttribute& b);
GameAttribute operator*(GameAttribute a, const GameAttribute& b);
inline GameAttribute operator+(float value, const GameAttribute& a) {
    return GameAttribute(value) + a;
}
inline GameAttribute operator+(const GameAttribute& a, float value) {
    return value + a;
}
inline GameAttribute operator*(float value, const GameAttribute& a) {
    return GameAttribute(value) * a;
}
inline GameAttribute operator*(const GameAttribute& a, float value) {
    return value * a;
}

struct AttributeHelper {
    struct Split {
        GameAttribute base, growth;  // growth: what the row gives as "%25", here 25
    };
    static Split GetAttributeByType(const Project::Data::IAttribute& row);
};
