#include "game/player/body/PlayerWounds.h"

#include "engine/math/Random.h"
#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerDeath.h"
#include "game/player/body/PlayerDodge.h"
#include "game/player/cameras/GameCameraCtrl.h"
#include "game/player/scenes/PlayerScenes.h"

// What has a result can't be lost any more.
bool PlayerWounds::canBeHurt() const {
    auto& level = BattleController::ctrlProcedure();
    if (level && level->isResult) return false;
    return player->IsAlive() && !player->inTimeline && !player->ContainStation(PlayerStation::GodState);
}

void PlayerWounds::Lose(float health) {
    health *= 1 + player->playerAtt.PlayerHurtK;
    hurtCount++;
    hurtDamage += health;
    player->ChangeHp(-health);
}

void PlayerWounds::OnHurt(const PlayerDamage& damage) {
    if (!canBeHurt() || player->dodge->isSafe()) return;
    if (!damage.monster || !damage.monster->isAlive()) return;
    Announce(Events::OnPlayerHurt, damage.attackType, damage);
    for (auto& part : std::vector(player->PlayerParts))
        if (part->partType == PlayerPartType::DodgePoint) part->Remove();
    Lose(damage.damage);
    FeelBlow(damage);
    int& absorbed = player->faqiCtrl->faqiDeathCount;
    if (!player->IsAlive() && absorbed > 0) {
        absorbed--;
        player->ChangeHp(1);
        Announce(Events::YinYangYuEffect);
    } else if (!player->IsAlive()) {
        player->death->OnPlayerDeath(damage);
    } else if (damage.outAnim) {
        player->scenes->GetoutMonster(damage.monster);
    } else {
        Cry();
    }
    EventCenter::Dispatch(Events::OnHurtUnDeath, !player->IsAlive());
}

// One feels and hears from where.
void PlayerWounds::FeelBlow(const PlayerDamage& damage) {
    Vector3 from = damage.monster->targetPoint(), head = player->cameraRoot->position();
    AudioManager::Play("Player_struck", head + (from - head).Normalized() * 0.5f);
    if (auto& eyes = player->cameraCtrl) eyes->Knock(from, std::clamp(damage.damage * 0.35f, 1.0f, 7.0f));
}

void PlayerWounds::OnHurt(float part, int attackType, const std::string& cause) {
    if (!canBeHurt()) return;
    float health = player->maxHp * part;
    Lose(health);
    Cry();
    PlayerDamage damage;
    damage.damage = health * (1 + player->playerAtt.PlayerHurtK);
    damage.attackType = attackType;
    damage.cause = cause;
    if (!player->IsAlive()) player->death->OnPlayerDeath(damage);
    EventCenter::Dispatch(Events::OnPlayerHurt, attackType, damage);
    EventCenter::Dispatch(Events::OnHurtUnDeathPlayCough, !player->IsAlive());
}

void PlayerWounds::Cry() {
    auto& tuning = *player->argConfig;
    if (t_hurt > 0 || tuning.hurtAudio.empty()) return;
    t_hurt = tuning.hurtAudioTime;
    AudioManager::Play(tuning.hurtAudio[Random::Range(0, int(tuning.hurtAudio.size()))], transform());
}
