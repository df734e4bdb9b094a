#include "game/screens/battle/GameUIHurtEffect.h"

#include "engine/math/Random.h"
#include "engine/math/Scalar.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/time/TimeHelper.h"
#include "game/player/IBattlePlayer.h"
#include "game/player/PlayerDamage.h"
#include "game/screens/battle/Awareness.h"

constexpr float lowHp = 0.33f;      // of the most
constexpr float woundsReach = 400;  // from the middle
constexpr float crouchFadeTime = 0.5f;

void GameUIHurtEffect::OnStart() {
    EventCenter::Register(Events::OnPlayerHurt, {this, &GameUIHurtEffect::OnPlayerHurt});
    EventCenter::Register(Events::PerfectDodge, {this, &GameUIHurtEffect::OnPerfectDodge});
    EventCenter::Register(Events::YinYangYuEffect, {this, &GameUIHurtEffect::YinYangYU});
    EventCenter::Register(Events::OnPlayerDeath, {this, &GameUIHurtEffect::OnPlayerDeath});
    for (auto& config : effectCongfigs)
        if (!config.effect) ObjectPool::Cache(config.effectPath, 1);
    if (auto player = IBattlePlayer::current) lastHp = player->condition().hp;
}

void GameUIHurtEffect::OnPlayerHurt(int type, const PlayerDamage&) {
    auto config = std::find_if(effectCongfigs.begin(), effectCongfigs.end(),
                               [=](auto& one) { return one.type == type; });
    if (config == effectCongfigs.end()) return;
    if (config->effect) return config->effect->Show();
    AssetLoad::LoadSceneObject<GameUIEffect>(
        config->effectPath, transform(), [](const Ref<GameUIEffect>& wound) {
            if (!wound) return;
            float angle = Random::Range(0.0f, 2 * pi),
                  way = woundsReach * std::sqrt(Random::Range(0.0f, 1.0f));
            auto& rect = RectTransform::Get(wound->transform());
            rect.anchoredPosition({way * std::cos(angle), way * std::sin(angle)});
            rect.localScale({1, 1, 1});
            wound->Show();
        });
}

void GameUIHurtEffect::OnPlayerDeath() {
    for (auto& config : effectCongfigs)
        if (config.effect) config.effect->sceneObject().SetActive(false);
}

void GameUIHurtEffect::OnPerfectDodge() {
    dodgeText->Show();
    dodgeLine->Show();
}

void GameUIHurtEffect::OnFrame() {
    auto player = IBattlePlayer::current;
    if (!player) return;
    auto now = player->condition();
    hpLowEffect->SetActive(now.hp < lowHp * now.maxHp);
    if (now.hp > std::exchange(lastHp, now.hp) && !hpUpEffect->sceneObject().activeSelf()) hpUpEffect->Show();

    float& alpha = crouchEffectImage->color.a;
    bool isUnseen = now.isSquat && Awareness() == FightState::Normal;
    float step = TimeHelper::unscaledDeltaTimeIgnorePause() / crouchFadeTime;
    alpha = isUnseen ? std::min(alpha + step, 1.0f) : std::max(alpha - step, 0.0f);
    crouchEffectImage->sceneObject().SetActive(alpha > 0);
}
