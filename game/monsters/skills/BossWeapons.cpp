/*
 * Moves the hook and the general's shot, and lets his dodge swallow blows. The hook goes through
 * fireState: PreFire brings it home, Fire sets it to Forward, UpdateFire moves it step by step, La
 * pulls it back and ResetTo ends at None. The drag on the player is kept apart in drags, so that
 * LetGo can free him from whatever state the hook is in.
 */
#include "game/monsters/skills/BossWeapons.h"

#include "engine/object/World.h"
#include "engine/physics/Physics.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/time/TimeHelper.h"
#include "game/monsters/skills/KindSkills.h"
#include "game/player/Player.h"

// The hook

void BNCWeapon::OnCreated() {
    // All this is read while the hook still hangs on the hand; Fire takes it off, and ResetTo
    // needs these values to put it back.
    monster = sceneObject().GetComponentInParent<AttackMonster>();
    oriParent = transform().parent();
    oriPlace = transform().localPosition();
    oriTurn = transform().localRotation();
}

void BNCWeapon::TrainOpen(bool active) {
    if (!trail) return;
    trail->Clear();
    trail->sceneObject().SetActive(active);
}

void BNCWeapon::PreFire(const Ref<MonsterSkill>& by) {
    // Ends a throw that is still out, since Fire does nothing unless the state is None.
    ResetTo();
    skill = by;
    flyTime = 0;
    isHurtPlayer = Hit::Nothing;
}

void BNCWeapon::Fire() {
    if (fireState != FireState::None) return;
    fireState = FireState::Forward;
    transform().SetParent(nullptr);
}

bool BNCWeapon::UpdateFire(const Vector3& dir, float speed, const Bounds& bounds,
                           const PlayerDamage& damage) {
    if (fireState != FireState::Forward || !monster || !monster->canStrikePlayer()) return false;
    float step = TimeHelper::deltaTime();
    flyTime += step;
    RaycastHit wall;
    // The ray is as long as the step: at speed 20 and 0.05 seconds, 1 metre. Before a wall the
    // hook stays where it is, while flyTime runs on.
    if (Physics::Raycast({transform().position(), dir}, speed * step, wall, MaskLayer::obstacal,
                         Triggers::Pass))
        return false;
    transform().position(transform().position() + dir * speed * step);
    transform().rotation(Quaternion::LookRotation(dir));
    isHurtPlayer = monster->HurtPlayer(damage, bounds, transform(), false, {});
    if (isHurtPlayer == Hit::OnPlayer && Player::player && Player::player->IsAlive()) {
        drags = true;
        Player::player->StartDragMove(transform(), monster->transform().position());
    }
    return isHurtPlayer == Hit::OnPlayer;
}

void BNCWeapon::La(float backTime) {
    if (fireState != FireState::Forward) return;
    // Changed first, so that a second call returns above and a miss costs stamina only once.
    fireState = FireState::Backward;
    if (isHurtPlayer == Hit::Nothing && monster) monster->ReduceTili(skill);  // one throw, one miss
    Vector3 from = transform().position();
    auto pull = [this, from](float part, bool) {
        if (!oriParent) return;
        // Worked out anew each time, because the hand moves during the pull.
        Vector3 hand = oriParent->TransformPoint(oriPlace);
        // From 10 metres away and with a still hand, the hook is 5.8 metres off at half time and
        // stops at 1.6.
        if (drags) hand += (from - hand).Normalized() * 1.6f;  // before him, not into him
        transform().position(Vector3::Lerp(from, hand, part));
        if (Vector3 way = hand - transform().position(); way.Length() > 0.01f)
            transform().rotation(Quaternion::LookRotation(way));
    };
    back = Tweens::Start(backTime, pull).With(*this).OnComplete([this] { ResetTo(); });
}

void BNCWeapon::ResetTo() {
    if (back) back->Kill();
    // Before the early returns, so that the player is freed even if the hook is already home or
    // its hand is gone.
    LetGo();
    if (std::exchange(fireState, FireState::None) == FireState::None) return;
    if (!oriParent) return World::Destroy(sceneObject());  // its hand is gone
    transform().SetParent(oriParent.Get());
    transform().localPosition(oriPlace);
    transform().localRotation(oriTurn);
}

void BNCWeapon::LetGo() {
    // The exchange ends each drag once, though both ResetTo and OnDestroyed come here.
    if (std::exchange(drags, false) && Player::player) Player::player->EndDragMove();
}

// The general's

void LiuSonBullet::clear() {
    if (trail) trail->Clear();
}

void LiuSonBullet::OnFrame() {
    float step = TimeHelper::deltaTime();
    flytTime += step;
    // With the default values it flies for one second, about 40 metres.
    if (flytTime >= exitTime) return ObjectPool::ReturnToPool(this);
    transform().position(transform().position() + transform().forward() * speed * step);
}

Ref<IMonster> LiuSonDodgeTrigger::owner() const {
    return dodge ? Ref<IMonster>(dodge->monster()) : Ref<IMonster>();
}

// Otherwise the blade finds him behind it.
void LiuSonDodgeTrigger::OnFrame() {
    if (auto zone = sceneObject().GetComponent<Collider>()) zone->enabled(dodge && dodge->CanDodge());
}

Damage& LiuSonDodgeTrigger::OnHurt(const Ref<ITarget>&, Damage& damage) {
    // The blow is changed in place and handed back: 0 if he steps aside, untouched otherwise.
    if (dodge && dodge->OnHurtDamage(dodgeType)) damage.damage = 0;
    return damage;
}
