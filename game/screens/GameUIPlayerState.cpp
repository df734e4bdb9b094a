#include "game/screens/GameUIPlayerState.h"

#include "engine/math/Scalar.h"
#include "framework/core/TimeHelper.h"
#include "game/player/IBattlePlayer.h"

constexpr float lostWaits = 0.4f, lostDrains = 0.3f;  // seconds
constexpr float energyPerFlame = 10;

void GameUIPlayerState::OnCreated() {
    Refesh();
    lost = hpBar->fillAmount;
}

void GameUIPlayerState::Refesh() {
    auto player = IBattlePlayer::current;
    if (!player) return;
    auto now = player->condition();
    auto part = [](float value, float most) { return most > 0 ? Clamp01(value / most) : 0; };
    hpBar->fillAmount = part(now.hp, now.maxHp);
    strengthBar->fillAmount = part(now.strength, now.maxStrength);
    for (size_t i = 0; i < flames.size(); i++) {
        float needs = energyPerFlame * float(i + 1);
        flames[i]->SetActive(now.maxEnergy >= needs);
        flames[i]->children().front()->SetActive(now.energy >= needs);
    }
}

void GameUIPlayerState::OnFrame() {
    Refesh();
    float now = hpBar->fillAmount, seconds = TimeHelper::deltaTime();
    if (lost <= now) {
        lost = now, rest = lostWaits;
    } else if ((rest -= seconds) <= 0) {
        lost = std::max(now, lost - seconds / lostDrains);
    }
    hpLost->fillAmount = lost;
}
