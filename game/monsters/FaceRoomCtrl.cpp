#include "game/monsters/FaceRoomCtrl.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Scalar.h"
#include "engine/time/Time.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/skills/MoveSkills.h"
#include "game/monsters/skills/StrikeSkills.h"
#include "game/player/Player.h"

using Flag = MonsterStation;

// Whither the player walks: how much of it is towards who stands there, from -1 to 1.
static float Nearer(const Vector3& away) {
    auto& player = *Player::player;
    Vector2 stick = player.wantedWay().Normalized();
    return Vector3::Dot(player.transform().rotation() * Vector3{stick.x, 0, stick.y}, away);
}

void FaceRoomCtrl::Keep() {
    float seconds = Time::deltaTime();
    if (seconds <= 0) return;
    if (isFaceToFace()) Make(seconds);
    CountSteps(seconds);
    Tread(seconds);
}

bool FaceRoomCtrl::isFaceToFace() const {
    constexpr float storey = 1.5f, above = 0.6f;  // from up the steps he sees its face, and it reaches him
    auto& player = Player::player;
    if (!player || player->InScene() || !monster->isFighting()) return false;
    float rise = player->chasePoint().y - monster->transform().position().y;
    return !monster->AnyStation(Flag::TimeLine | Flag::IsSeePlayHide) && rise > -storey && rise < above &&
           (comesOn() || monster->isOnMesh());
}

// Who leaps can't step back.
bool FaceRoomCtrl::comesOn() const {
    return bool(monster->activeSkill<JumpSkill>());
}

// The less of it the farther it stands beside his look: one gets past.
float FaceRoomCtrl::Lacks(const Vector3& away) const {
    constexpr float beside = 55, before = 35;  // degrees
    auto& player = *Player::player;
    Vector3 there = player.chasePoint(), from = monster->transform().position();
    float counts = comesOn() ? 1 : Clamp01((beside - player.AsideOfLook(from)) / (beside - before));
    auto trunk = monster->collider.As<CapsuleCollider>();
    bool isItsBack = !comesOn() && Vector3::Dot(monster->transform().forward(), away) > 0.3f;
    float room = monster->faceRoom * (isItsBack ? 0.5f : 1) + (trunk ? trunk->radius : 0);
    float wanted = counts * room, lacks = 0;
    for (auto type : {MonsterPartType::Head, MonsterPartType::Body})
        if (auto part = monster->FindPart(type))
            lacks = std::max(lacks, wanted - Vector3::Dot(part->transform().position() - there, away));
    if (auto strike = monster->activeSkill<StrikeSkill>())  // and still reaches him
        lacks = std::min(lacks, strike->stopMoveDistance() - 0.15f - Vector3::Dot(from - there, away));
    return lacks > 0 && monster->HasWayToPlayer() ? lacks : 0;
}

void FaceRoomCtrl::Make(float seconds) {
    constexpr float haste = 14, fastest = 4.5f, fastestLeap = 9;  // parts and metres a second
    auto& player = *Player::player;
    Vector3 from = monster->transform().position(), away = Flat(from - player.chasePoint()).Normalized();
    if (away == Vector3::zero) away = player.transform().forward();
    float lacks = Lacks(away);
    if (lacks <= 0) return;
    float walked = std::clamp(Nearer(away) * player.currentSpeed() * seconds, 0.0f, lacks);
    float step = std::min((lacks - walked) * (1 - std::exp(-haste * seconds)),
                          (comesOn() ? fastestLeap : fastest) * seconds);
    if (!monster->isParalysis() && !comesOn()) monster->navmesh().Push(away * step);
    float rest = walked + step - Vector3::Dot(monster->transform().position() - from, away);
    if (rest > 0) player.characterController->Move(away * -rest);
}

void FaceRoomCtrl::CountSteps(float seconds) {
    if (!Player::player) return;
    constexpr float leap = 0.5f;  // in one frame: it was put there
    Vector3 place = monster->transform().position();
    Vector3 away = Flat(place - Player::player->chasePoint()).Normalized();
    float back = Vector3::Dot(place - stood, away);
    if (monster->isFighting() && Nearer(away) > 0.5f)
        given += back > 0 && back < leap ? back : 0;
    else
        given = MoveTowards(given, 0, seconds);
}

// Its feet go along when it is moved in the middle of something else.
void FaceRoomCtrl::Tread(float seconds) {
    constexpr float slow = 0.25f, quick = 0.9f, soft = 8;  // metres a second; parts a second
    auto& body = monster->animator();
    int feet = body.LayerIndex("Feet");
    Vector3 place = monster->transform().position(),
            way = Flat(place - std::exchange(stood, place)) / seconds;
    if (feet < 0) return;
    bool isMoved = way.Length() > slow && monster->isFighting() && !monster->AnyStation(Flag::TimeLine) &&
                   !monster->isParalysis() && monster->navmesh().velocity().Length() < slow &&
                   monster->isOnMesh();
    float wanted = isMoved ? Clamp01((way.Length() - slow) / (quick - slow)) : 0;
    body.layerWeight(feet, MoveTowards(body.layerWeight(feet), wanted, soft * seconds));
    bool isBack = Vector3::Dot(way, monster->transform().forward()) < 0;
    if (wanted > 0)
        body.SetFloat("tread", MoveTowards(body.GetFloat("tread"), isBack ? 1 : -1, soft * seconds));
}
