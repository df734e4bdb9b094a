/*
 * Moves the pooled projectiles that monsters send at the player. Launch sets the course and calls
 * Begin; from then on each physics step runs Fly while isFire and skill are set, until End gives
 * the object back to its pool. Waiting ones aren't set flying by the pool but by their own clock.
 * The kinds differ in how they steer, when they give up and what Burst shows.
 */
#include "game/monsters/skills/FlyingObject.h"

#include "framework/core/time/TimeHelper.h"
#include "framework/kit/EffectPlay.h"
#include "framework/kit/PhysicsTools.h"
#include "game/monsters/AttackMonster.h"
#include "game/player/Player.h"

// What all share

void Projectile::Begin(const Vector3& from, IRemoteSkill& sender) {
    skill = Pin<IRemoteSkill>(&sender);
    // Bounds and lifetime are taken once here, while speed and damage are asked of the skill
    // during the flight.
    damageBounds = sender.damageBound();
    returnTime = sender.returnTime();
    flyTime = 0;
    Component::transform().position(from);
    sceneObject().SetActive(true);
    // After the move, so that no streak is drawn from where it last ended.
    for (auto& trail : sceneObject().GetComponentsInChildren<Trail>()) trail->Clear();
}

void Projectile::ReturnToPool() {
    isFire = false;
    skill = nullptr;
}

void Projectile::OnPhysicsStep() {
    if (float step = TimeHelper::fixedDeltaTime(); isFire && skill && step > 0) Fly(step);
}

void Projectile::End(bool bursts) {
    if (bursts) Burst();
    ObjectPool::ReturnToPool(this);
}

bool Projectile::StrikePlayer() {
    auto monster = skill->monster();
    // Without its monster it counts as having struck, which makes the caller end it.
    return !monster ||
           monster->HurtPlayer(skill->GetDamage(0), damageBounds, Component::transform()) != Hit::Nothing;
}

bool Projectile::MeetsObstacal(const Vector3& way, float distance) const {
    RaycastHit hit;
    // The player on the way isn't an obstacle, even if the mask holds his layer; StrikePlayer
    // deals with him.
    return PhysicsTools::Raycast(Component::transform().position(), way, hit, distance, obstacal) &&
           hit.collider->sceneObject().layer != MaskLayer::Playerlayer;
}

// Straight ahead

void FlyingObject::Launch(const Vector3& from, const Vector3& way, IRemoteSkill& sender) {
    // A pooled object may still carry the track of its last flight.
    track = nullptr;
    dir = way.Normalized();
    transform().rotation(Quaternion::LookRotation(dir));
    Begin(from, sender);
}

bool FlyingObject::isAlive() const {
    auto monster = skill->monster();
    return monster && monster->canStrikePlayer();
}

void FlyingObject::Fly(float seconds) {
    if (!isAlive()) return End(false);
    float distance = skill->flySp() * seconds;
    // At speed 20 and a step of 0.02 it looks 0.4 metres ahead. Without this first look it could
    // start through a wall that stands right before it.
    if (flyTime == 0 && MeetsObstacal(dir, distance)) return End(true);  // later each step looks at the next
    flyTime += seconds;
    transform().position(track ? track->UpdatePosition(seconds) : transform().position() + dir * distance);
    if (flyTime >= returnTime) return End(false);
    if (StrikePlayer() || MeetsObstacal(dir, distance)) End(true);
}

void YiKouTan::Launch(const Vector3& from, const Vector3& aimPoint, const Curve& height,
                      IRemoteSkill& sender) {
    FlyingObject::Launch(from, aimPoint - from, sender);
    // The aim is the middle of the line, not its end: from 0 over 10 it goes to 20. At speed 10
    // the time is 2 * 20 / 10 = 4 seconds. The floor of 0.1 keeps a speed of 0 from dividing by
    // zero.
    Vector3 end = aimPoint * 2 - from;
    // Only after the base Launch, which clears the track.
    track = New<LineTrack>(from, end, 2 * Vector3::Distance(from, end) / std::max(sender.flySp(), 0.1f));
    track->offset = XYZOffset{{}, height, {}};
}

bool YiKouTan::isAlive() const {
    return Player::player && Player::player->IsAlive();
}

// After a while

void WaitingObject::OnPhysicsStep() {
    // Runs before the clock, so the step that sets isFire doesn't move it yet; it flies from the
    // next one. If the flight ended in here, skill is empty and the rest is skipped.
    FlyingObject::OnPhysicsStep();
    if (!skill || isFire) return;
    float step = TimeHelper::fixedDeltaTime();
    fireCurrTime += step;
    isFire = fireCurrTime >= delayFireTime;
    if (!isFire) Wait(step);
}

void WaitingObject::ReturnToPool() {
    FlyingObject::ReturnToPool();
    fireCurrTime = 0;
}

void FogAttack::Wait(float) {
    if (!Player::player) return;
    // Overwrites the direction from Launch, so it flies the way it looked in its last waiting
    // step.
    dir = (Player::player->CenterPostion() + chaseOffset - transform().position()).Normalized();
    transform().rotation(Quaternion::LookRotation(dir));
}

void FogAttack::Burst() {
    EffectPlay::Play("FogEnd", transform().position(), transform().eulerAngles());
}

void MT::GouhunSan::OnPhysicsStep() {
    WaitingObject::OnPhysicsStep();
    if (!skill || !san) return;
    float step = TimeHelper::fixedDeltaTime();
    // By default 3.6 degrees in a step of 0.02 seconds while it waits, and 10.8 in flight.
    san->Rotate({0, 0, rotateSpeed * (isFire ? 3 : 1) * step});
}

// After somebody

void FollowFlyingObject::Launch(const Vector3& from, const Ref<ITarget>& followed, const Vector3& aside,
                                IRemoteSkill& sender) {
    target = followed;
    offset = aside;
    Begin(from, sender);
}

void FollowFlyingObject::Fly(float seconds) {
    if (!target || !Player::player || !Player::player->IsAlive()) return End(true);
    Vector3 way = target->targetPoint() + offset - Component::transform().position();
    float distance = skill->flySp() * seconds;
    flyTime += seconds;
    Component::transform().position(Component::transform().position() + way.Normalized() * distance);
    if (way.Length() > 0.01f) Component::transform().rotation(Quaternion::LookRotation(way));
    // Ends with a burst when its time is up, too, unlike FlyingObject.
    if (flyTime >= returnTime || StrikePlayer() || MeetsObstacal(way.Normalized(), distance)) End(true);
}

void MT::Ghost::Burst() {
    EffectPlay::Play("whiteBust", transform().position(), transform().eulerAngles());
}

Damage& MT::Ghost::OnHurt(const Ref<ITarget>&, Damage& damage) {
    // Even a blow without damage ends it, but only in flight, so that one already back in the pool
    // isn't returned twice.
    if (isFire) End(true);
    return damage;
}

void YuanQi::OnGetObjectFromPool() {
    FollowFlyingObject::OnGetObjectFromPool();
    // It comes back from the pool shrunken and with its old hits.
    currShotCount = 0;
    transform().localScale(Vector3::one);
}

Damage& YuanQi::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (damage.damage <= 0 || !isFire) return damage;
    currShotCount++;
    // By default the size goes from 1 to 0.5 and 0.25, if each shrinking finishes before the next
    // hit; the third hit ends it.
    Tweens::Scale(transform(), transform().localScale() * scale, 0.1f);
    if (currShotCount >= remainShotCount) End(false);
    return damage;
}
