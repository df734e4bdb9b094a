#pragma once

#include "engine/time/Method.h"
#include "framework/core/GameEntry.h"

// lamplit --scene PlayerSample: a yard to try the player's movements in, without a level around them.
namespace Samples {

using namespace Engine;
using namespace Module;

class PlayerEntry : public GameEntry<PlayerEntry> {
    LAMPLIT_OBJECT(PlayerEntry, (GameEntry<PlayerEntry>), start)

public:
    Ref<Transform> start;

    void Back() override;
    void OnPause() override {}
    void OnContinue() override {}
    void OnStart() override { Begin(); }
    void OnFrame() override;

private:
    Method Begin();
};

void AddPlayerSample();

}  // namespace Samples
