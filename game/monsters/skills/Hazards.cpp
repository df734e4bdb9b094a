/*
 * Hurts or pushes the player where he stands in something or touches it. Zones keep hasPlayer
 * through their triggers, and OnFrame calls Hurt at intervals while CanHurt agrees; the others act
 * at the moment of touch. CL2PrisonCenter arms its threads, waits, fades and returns to the pool.
 */
#include "game/monsters/skills/Hazards.h"

#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "game/monsters/skills/MonsterSkill.h"
#include "game/player/Player.h"

static bool IsPlayer(const Collider& other) {
    // Both are asked, so that another collider on the player's layer can't enter or leave a zone
    // for him.
    return other.sceneObject().layer == MaskLayer::Playerlayer && other.sceneObject().tag == "PlayerTrigger";
}

// To stand in

void HurtZone::OnTriggerEnter(Collider& other) {
    if (IsPlayer(other)) SetInside(true);
}
void HurtZone::OnTriggerExit(Collider& other) {
    if (IsPlayer(other)) SetInside(false);
}

void HurtZone::OnFrame() {
    if (!hasPlayer || !Player::player || !CanHurt()) return;
    time += TimeHelper::deltaTime();
    if (time < hurtInterval) return;
    // Keeps the rest: with an interval of 0.5, 1.2 seconds give one Hurt and leave 0.2. An
    // interval of 0 hurts each frame and must not reach fmod.
    time = hurtInterval > 0 ? std::fmod(time, hurtInterval) : 0;
    Hurt();
}

void PrisonFog::SetInside(bool inside) {
    // Tells the player only of a change, not of a repeated enter or exit.
    if (inside == hasPlayer) return;
    HurtZone::SetInside(inside);
    if (Player::player) Player::player->EnterPrisonFog(inside);
}

bool PrisonFog::CanHurt() const {
    // Relies on OnFrame having checked the player. While he is immune the clock stands still.
    return !Player::player->faqiCtrl->faqiImmune;
}

void PrisonFog::Hurt() {
    // An exitTime of 20 makes each hurt 0.05; 0 is kept out of the division.
    if (exitTime > 0) Player::player->OnHurt(1.0f / float(exitTime), 3, "3190");
}

void EWWaterZhu::OnEnabled() {
    if (ik) ik->enabled(true);
}
void EWWaterZhu::OnDisabled() {
    HurtZone::OnDisabled();
    if (ik) ik->enabled(false);
}

void EWWaterZhu::Hurt() {
    PlayerDamage blow;
    auto monkey = sceneObject().GetComponentInParent<AttackMonster>();
    if (!monkey || !monkey->isAlive() || !monkey->HasWayToPlayer()) return;
    blow.monster = monkey;
    blow.damage = damage;
    blow.attackType = attackType;
    Player::player->OnHurt(blow);
}

// To touch

void Prison::OnTriggerEnter(Collider& other) {
    // Does nothing until StartHurt has given it a monster.
    if (monster && IsPlayer(other)) monster->HurtPlayer(damage, transform().position());
}

void HamerHurtPlayer::OnTriggerEnter(Collider& other) {
    if (!addForce || !Player::player || other.sceneObject().layer != MaskLayer::Playerlayer) return;
    auto bearer = sceneObject().GetComponentInParent<Monster>();
    // A bearer without a way to the player stops the push; with no bearer at all it still works.
    if (bearer && !bearer->HasWayToPlayer()) return;
    Vector3 way = Player::player->chasePoint() - transform().position();
    Player::player->AddImpact(Flat(way), force);
}

void CL2PrisonCenter::percent(float visible) {
    _percent = std::clamp(visible, 0.0f, 1.0f);
    // The reverse of what is visible: 0.25 gives a dissolve of 0.75.
    for (auto& render : renders)
        if (render) render->dissolve = 1 - _percent;
}

Method CL2PrisonCenter::StartHurt(float duationTime, MonsterSkill& skill) {
    for (auto& thread : sceneObject().GetComponentsInChildren<Prison>()) {
        thread->monster = skill.monster();
        thread->damage = skill.GetDamage(0);
    }
    // From here on skill isn't used any more; it is only a reference and might not outlast the
    // wait.
    co_await Async::WaitforSeconds(duationTime, this);
    while (_percent > 0) {
        co_await Async::WaitForEndOfFrame(this);
        // Fades by 1 a second, so a full one takes about a second.
        percent(_percent - TimeHelper::deltaTime());
    }
    ObjectPool::ReturnToPool(this);
}

void CL2PrisonCenter::ReturnToPool() {
    // Stops a StartHurt that still waits, so that it can't fade the object in its next use, which
    // begins fully visible.
    Async::StopAsync(this);
    percent(1);
}
