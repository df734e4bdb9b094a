// Blows that the player deals and takes.
#include "engine/math/Random.h"
#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/values/RandomHelper.h"
#include "framework/kit/AudioManager.h"
#include "game/player/Player.h"
#include "game/player/cameras/GameCameraCtrl.h"

// Builds the blow from the player's numbers and the weapon's together, multiplied by the growth
// for this weapon and part. In a timeline it gives an empty Damage.
Damage Player::CreateDamage(const Weapon& weapon, const Ref<IHurtObject>& target, bool isAss) const {
    if (inTimeline) return {};
    auto part = target.As<IMonsterPart>();
    // The part is null when the target isn't a monster's, and the sources of growth are handed
    // that null.
    auto att = (playerAtt + weapon.weaponAttribute) * (1 + GetGrowAtt(weapon, part));
    Damage damage(att);
    damage.weapon = weapon.weaponType;
    bool isMelee = weapon.weaponType == WeaponType::MeleeWeapon;
    damage.damage = !isMelee ? att.gunAtt : isAss ? att.assDamage : att.meleeAtt;
    // A melee blow with isAss gets no extra for the head. Head and crit multiply: gunAtt 40 with
    // gunHeadAttK 2 and violentAttK 1.5 gives 120.
    if (part && part->partType() == MonsterPartType::Head && !(isMelee && isAss))
        damage.damage *= att.gunHeadAttK;
    damage.isCrit = RandomHelper::RandomValue(att.violentAttP);
    if (damage.isCrit) damage.damage *= att.violentAttK;
    if (weapon.weaponArgs) damage.force = weapon.weaponArgs->attackForce;
    return damage;
}

void Player::RefeshMaxDamage(const Damage& blow) {
    // Each number keeps its own maximum, so maxDamage can be put together from several blows.
    for (auto number : {&Damage::damage, &Damage::lagDamage, &Damage::ripDamage, &Damage::fireValue,
                        &Damage::electicValue, &Damage::iceValue, &Damage::fireDamage, &Damage::force})
        maxDamage.*number = std::max(maxDamage.*number, blow.*number);
}

void Player::Lose(float health) {
    // PlayerHurtK is an offset from 1: -0.2 turns a loss of 10 into 8. The statistics count the
    // changed loss, even the part that exceeds the health left.
    health *= 1 + playerAtt.PlayerHurtK;
    hurtCount++;
    hurtDamage += health;
    ChangeHp(-health);
}

void Player::OnHurt(const PlayerDamage& damage) {
    if (ContainStation(Station::GodState) || inTimeline || !IsAlive()) return;
    if (!damage.monster || !damage.monster->isAlive()) return;
    if (dodgeGodClock && dodgeGodClock->isActive()) return;
    // Listeners hear of the blow before any health is lost, with the damage as it was dealt,
    // before PlayerHurtK.
    Announce(Events::OnPlayerHurt, damage.attackType, damage);
    // Goes over a copy, so the loop holds even if Remove changes PlayerParts.
    for (auto& part : std::vector(PlayerParts))
        if (part->partType == PlayerPartType::DodgePoint) part->Remove();
    Lose(damage.damage);
    FeelBlow(damage);
    // Health is already 0 here. One faqiDeathCount is spent to bring it back to 1, and then
    // neither death nor the cry follows.
    if (!IsAlive() && faqiCtrl->faqiDeathCount > 0) {
        faqiCtrl->faqiDeathCount--;
        ChangeHp(1);
        Announce(Events::YinYangYuEffect);
    } else if (!IsAlive()) {
        OnPlayerDeath(damage);
    } else if (damage.outAnim) {
        GetoutMonster(damage.monster);
    } else {
        Cry();
    }
    EventCenter::Dispatch(Events::OnHurtUnDeath, !IsAlive());
}

float Player::AsideOfLook(const Vector3& place) const {
    // The height is dropped from the way, so a place straight ahead but far above is not aside for
    // a level view.
    Vector3 way = place - transform().position();
    return Vector3::Angle(transform().forward(), {way.x, 0, way.z});
}

// One feels and hears from where.
void Player::FeelBlow(const PlayerDamage& damage) {
    Vector3 from = damage.monster->targetPoint(), head = cameraRoot->position();
    AudioManager::Play("Player_struck", head + (from - head).Normalized() * 0.5f);
    // The knock grows with the damage but stays between 1 and 7: 10 damage gives 3.5, and from 20
    // on it is 7.
    if (cameraCtrl) cameraCtrl->Knock(from, std::clamp(damage.damage * 0.35f, 1.0f, 7.0f));
}

// Takes a share of the full health, with no monster behind it, so the dodge clock isn't asked.
// Lose applies PlayerHurtK to it, and the report repeats that sum: a part of 0.1 from 200 health
// with PlayerHurtK 0.5 costs 30.
void Player::OnHurt(float part, int attackType, const std::string& cause) {
    if (ContainStation(Station::GodState) || inTimeline || !IsAlive()) return;
    Lose(maxHp * part);
    Cry();
    PlayerDamage damage;
    damage.damage = maxHp * part * (1 + playerAtt.PlayerHurtK);
    damage.attackType = attackType;
    damage.cause = cause;
    if (!IsAlive()) OnPlayerDeath(damage);
    EventCenter::Dispatch(Events::OnPlayerHurt, attackType, damage);
    EventCenter::Dispatch(Events::OnHurtUnDeathPlayCough, !IsAlive());
}

void Player::Cry() {
    auto& sounds = argConfig->hurtAudio;
    if (t_hurt > 0 || sounds.empty()) return;
    // OnFrame counts this down in unscaled time; until it reaches 0, further blows are silent.
    t_hurt = argConfig->hurtAudioTime;
    AudioManager::Play(sounds[Random::Range(0, int(sounds.size()))], transform());
}
