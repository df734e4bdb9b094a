#pragma once

#include "engine/object/Component.h"
#include "engine/time/Method.h"
#include "framework/core/waits/Async.h"
#include "game/flow/BattleTypes.h"

class Player;

// One side of the player: what only it needs to know. The player finds its sides, or makes them.
class PlayerSide : public Component {
    LAMPLIT_OBJECT(PlayerSide, (Component))

public:
    Ref<Player> player;

    void OnDestroyed() override { Async::StopAsync(this); }
};
