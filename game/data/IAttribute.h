/*
 * Lists the fighting and moving attributes once, as a template over the type of their values.
 * IAttribute fills it with texts for table columns, and GameAttribute derives from the version
 * with numbers. Because both share one description, code can walk them side by side and match
 * fields by position.
 */
#pragma once

#include <string>

#include "engine/object/Describe.h"

namespace Project::Data {

// What players, weapons and talents have in common, once for texts and once for numbers.
template <class Value>
struct Attributes {
    Value hp, gunAtt, moveSpeed, gunHeadAttK, meleeAtt, paralysis, strength, energy, violentAttP, violentAttK,
        crouchMovek, aimMoveK, runMoveK, hardAttP, hardAttK, shotInterval, bulletCount, bulletBag, accurate,
        recoilForce, attRange, assDamage, FireAtt, FireDebuff, ThunderAtt, ThunderDebuff, IceAtt, IceDebuff,
        AttFlaw, RangeRate, FireDebuffTime, ThunderDebuffTime, IceDebuffTime, SkyFuBaseDamage,
        FireFuBaseDamage, IceFuBaseDamage, ThunderFuBaseDamage, SoulDropRate, PlayerHurtK, MpRecoverRate;
    // Has to name each field declared above: the walks in GameAttribute.cpp go by this list, so a
    // field left out would be neither read from a row, summed nor scaled.
    LAMPLIT_DESCRIBE(Attributes, (), hp, gunAtt, moveSpeed, gunHeadAttK, meleeAtt, paralysis, strength,
                     energy, violentAttP, violentAttK, crouchMovek, aimMoveK, runMoveK, hardAttP, hardAttK,
                     shotInterval, bulletCount, bulletBag, accurate, recoilForce, attRange, assDamage,
                     FireAtt, FireDebuff, ThunderAtt, ThunderDebuff, IceAtt, IceDebuff, AttFlaw, RangeRate,
                     FireDebuffTime, ThunderDebuffTime, IceDebuffTime, SkyFuBaseDamage, FireFuBaseDamage,
                     IceFuBaseDamage, ThunderFuBaseDamage, SoulDropRate, PlayerHurtK, MpRecoverRate)
};

// As columns of a table: "12", "0.5", or a percentage "%10".
using IAttribute = Attributes<std::string>;

}  // namespace Project::Data
