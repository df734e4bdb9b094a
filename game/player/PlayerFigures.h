#pragma once

#include <string>

#include "game/data/GameAttribute.h"

class Weapon;

// What something changes about the player, told before it is paid for: the numbers that the next blow has,
// given or taken.
namespace PlayerFigures {

using Field = FloatField GameAttribute::*;

// What comes to the player's numbers, or goes.
struct Change {
    AttributeHelper::Split attributes{};
    GameAttribute blows{};   // by how much each blow grows besides,
    GameAttribute throws{};  // and each talisman
    int onlyHealth = 0;      // the most health is just this, unless it is 0
    int lessEnergy = 0;
};
Change operator-(Change a, const Change& b);

// "Health  100 → 120", a line for each number that differs. Both are changes of what holds now.
std::string Lines(const Change& before, const Change& after);

// What counts in a blow with this weapon, if it had these attributes itself.
GameAttribute InFight(const Weapon& weapon, const GameAttribute& attribute);
std::string Shown(Field field, float value);
std::string Step(Field field, float now, float then);  // "100 → 120" on paper; one number when they are alike

}  // namespace PlayerFigures
