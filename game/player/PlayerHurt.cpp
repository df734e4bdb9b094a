// Blows that the player deals and takes, and how it comes back.
#include "engine/math/Random.h"
#include "framework/core/Async.h"
#include "framework/core/EventKeys.h"
#include "framework/core/RandomHelper.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/BlackMaskChange.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"

Damage Player::CreateDamage(const Weapon& weapon, const Ref<IHurtObject>&, bool isAss) const {
    if (inTimeline) return {};
    auto att = playerAtt + weapon.weaponAttribute;
    Damage damage(att);
    damage.weapon = weapon.weaponType;
    bool isMelee = weapon.weaponType == WeaponType::MeleeWeapon;
    damage.damage = !isMelee ? att.gunAtt : isAss ? att.assDamage : att.meleeAtt;
    damage.isCrit = RandomHelper::RandomValue(att.violentAttP);
    if (damage.isCrit) damage.damage *= att.violentAttK;
    if (weapon.weaponArgs) damage.force = weapon.weaponArgs->attackForce;
    return damage;
}

void Player::Lose(float health) {
    health *= 1 + playerAtt.PlayerHurtK;
    hurtCount++;
    hurtDamage += health;
    ChangeHp(-health);
}

void Player::OnHurt(const PlayerDamage& damage) {
    if (ContainStation(Station::GodState) || inTimeline || !IsAlive()) return;
    if (!damage.monster || !damage.monster->isAlive()) return;
    if (dodgeGodClock && dodgeGodClock->isActive()) return;
    EventCenter::Dispatch(Events::OnPlayerHurt, damage.attackType, damage);
    for (auto& part : std::vector(PlayerParts))
        if (part->partType == PlayerPartType::DodgePoint) part->Remove();
    Lose(damage.damage);
    if (!IsAlive() && faqiCtrl->faqiDeathCount > 0) {
        faqiCtrl->faqiDeathCount--;
        ChangeHp(1);
        EventCenter::Dispatch(Events::YinYangYuEffect);
    } else if (!IsAlive()) {
        OnPlayerDeath();
    } else {
        Cry();
    }
    EventCenter::Dispatch(Events::OnHurtUnDeath, !IsAlive());
}

void Player::OnHurt(float part, int attackType) {
    if (ContainStation(Station::GodState) || inTimeline || !IsAlive()) return;
    Lose(maxHp * part);
    Cry();
    if (!IsAlive()) OnPlayerDeath();
    PlayerDamage damage;
    damage.damage = maxHp * part * (1 + playerAtt.PlayerHurtK);
    damage.attackType = attackType;
    EventCenter::Dispatch(Events::OnPlayerHurt, attackType, damage);
    EventCenter::Dispatch(Events::OnHurtUnDeathPlayCough, !IsAlive());
}

void Player::Cry() {
    auto& sounds = argConfig->hurtAudio;
    if (t_hurt > 0 || sounds.empty()) return;
    t_hurt = argConfig->hurtAudioTime;
    AudioManager::Play(sounds[Random::Range(0, int(sounds.size()))], transform());
}

// Falls, and stands up again where the level began or where the last lantern burns.
Method Player::OnPlayerDeath() {
    if (ContainStation(Station::UsePill)) BreakUsePill();
    ChangeStrength(maxStrength);
    EventCenter::Dispatch(Events::OnPlayerDeath);
    BattleController::Save();
    inTimeline = true;
    UIController::canPhysiceback(false);
    AddStation(Station::Death);
    LevelView();
    Squat(false);
    ShowBody(PlayerTimelineModel::ShowModel::None, "Death");
    co_await Async::WaitforSeconds(2.4f, this);
    BlackMaskChange::Instance->Open(1.5f);
    co_await Async::WaitforSeconds(1.5f, this);
    BattleController::TrySendEvent(SendEventCondition::Dead);
    if (auto& level = BattleController::ctrlProcedure()) level->OnPlayerDead();
    GoToStart([self = Ref<Player>(this)] {
        if (self) self->Revive();
    });
}

void Player::Revive() {
    inTimeline = false;
    UIController::canPhysiceback(true);
    FillUp();
    BattleController::Save();
    PlayWeakUp([self = Ref<Player>(this)] {
        if (!self || !self->IsAlive()) return;
        self->RemoveStation(Station::Death);
        EventCenter::Dispatch(Events::OnPlayerResurgence);
    });
    BattleController::TrySendEvent(SendEventCondition::PlayerBorn);
}
