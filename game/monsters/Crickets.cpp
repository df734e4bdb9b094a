#include "game/monsters/Crickets.h"

#include "engine/time/Time.h"
#include "framework/core/time/TimeHelper.h"
#include "game/flow/BattleController.h"
#include "game/flow/IMonster.h"

void Crickets::OnStart() {
    song = sceneObject().GetComponent<AudioSource>();
    if (song) loudness = song->volume;
}

bool Crickets::IsSafe() const {
    auto all = IMonsterCtrl::Living();
    return std::none_of(all.begin(), all.end(), [this](auto& monster) {
        return (monster->transform().position() - transform().position()).Length() < fright;
    });
}

void Crickets::OnFrame() {
    if (!song) return;
    double now = Time::sinceStart();
    if (now >= nextLook) {
        nextLook = now + 0.3;
        if (!IsSafe()) calmAt = now + 3;
    }
    // They stop at once, and come back one by one.
    bool sings = now >= calmAt;
    float most = TimeHelper::deltaTime() * (sings ? 0.35f : 3);
    song->volume = std::clamp((sings ? loudness : 0) - song->volume, -most, most) + song->volume;
}
