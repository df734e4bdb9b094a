#pragma once

#include <string>

#include "engine/object/Describe.h"

namespace Project::Data {

// The attribute columns that players, weapons and talents share, each as a text: "12", "0.5", or a percentage
// "%10". Their order is that of GameAttribute.
struct IAttribute {
    std::string hp, gunAtt, moveSpeed, gunHeadAttK, meleeAtt, paralysis, strength, energy, violentAttP,
        violentAttK, crouchMovek, aimMoveK, runMoveK, hardAttP, hardAttK, shotInterval, bulletCount,
        bulletBag, accurate, recoilForce, attRange, assDamage, FireAtt, FireDebuff, ThunderAtt, ThunderDebuff,
        IceAtt, IceDebuff, AttFlaw, RangeRate, FireDebuffTime, ThunderDebuffTime, IceDebuffTime,
        SkyFuBaseDamage, FireFuBaseDamage, IceFuBaseDamage, ThunderFuBaseDamage, SoulDropRate, PlayerHurtK,
        MpRecoverRate;
    LAMPLIT_DESCRIBE(IAttribute, (), hp, gunAtt, moveSpeed, gunHeadAttK, meleeAtt, paralysis, strength,
                     energy, violentAttP, violentAttK, crouchMovek, aimMoveK, runMoveK, hardAttP, hardAttK,
                     shotInterval, bulletCount, bulletBag, accurate, recoilForce, attRange, assDamage,
                     FireAtt, FireDebuff, ThunderAtt, ThunderDebuff, IceAtt, IceDebuff, AttFlaw, RangeRate,
                     FireDebuffTime, ThunderDebuffTime, IceDebuffTime, SkyFuBaseDamage, FireFuBaseDamage,
                     IceFuBaseDamage, ThunderFuBaseDamage, SoulDropRate, PlayerHurtK, MpRecoverRate)
};

}  // namespace Project::Data
