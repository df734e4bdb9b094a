#pragma once

#include "framework/core/IRewardObject.h"
#include "game/flow/BattleTypes.h"
