#pragma once

#include "engine/object/Describe.h"

// The lessons. Their names are stored.
LAMPLIT_DEFINE_ENUM(TeachingName, MoveTeaching, WeakExecutionTeaching, RangedAttackTeaching, DodgeTeaching,
                    RunTeaching, CrouchTeaching, AssTeaching, ChangeWeaponTeaching, FaqiTeaching,
                    DenglongTeaching, WeaponRandomTeaching, WeaponEquipTeaching, WeaponUpgradeTeaching,
                    MpTeaching, StrengthTeaching, BagTeaching, MapTeaching, TurntableTeaching, CupTeaching,
                    HeiWuChangAnim, PoPoAnim, HealTeaching, DeBuffTeaching, RedEyeMonTeaching)
