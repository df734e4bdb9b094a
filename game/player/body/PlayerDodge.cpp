/*
 * Moves the player aside and keeps for later what can't be done meanwhile. Dodge checks whether
 * one may begin, PhysicsDodge starts the clock and sets out the decoy, and Move gives the speed
 * for each frame until dodgeTime is over. A wish that comes during a dodge goes through IsLater
 * into afterDodge, which holds just one, and Move carries it out at the end.
 */
#include "game/player/body/PlayerDodge.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/TextTipType.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerHands.h"

using Station = PlayerStation;

// Hands that press two keys together are never quite at once. Seconds.
constexpr float together = 0.07f;

static bool IsNow(double moment) {
    return Time::sinceStart() - moment < together;
}

// True means that the wish is put off and the caller must leave it alone. The moment is noted even
// outside a dodge, since Dodge looks back at it for keys pressed together.
bool PlayerDodge::IsLater(Wish wish) {
    if (wish != &::Player::Dodge) wishedAt = Time::sinceStart();
    if (!player->ContainStation(Station::Dodge)) return false;
    afterDodge = wish;
    return true;
}

void PlayerDodge::Dodge() {
    if (player->InScene() || player->ContainStation(Station::Story)) return;
    if (player->isSquat && !player->canStand) return;
    // In a dodge of 0.4 seconds a press at 0.1 is dropped, while one at 0.3 is kept as the next
    // dodge.
    bool isSecondTap =
        player->ContainStation(Station::Dodge) && dodged < dodgeTime / 2;  // of the same fright
    if (isSecondTap || IsLater(&::Player::Dodge)) return;
    bool crouches = player->isSquat;
    player->Squat(false);
    if (player->ContainStation(Station::Weak))
        return EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Strength);
    player->ChangeStrength(-player->argConfig->dodgeExpend);
    // What it ends, and was asked for just now, comes after it.
    if (IsNow(wishedAt) && crouches) afterDodge = &::Player::StandOrSquat;
    if (IsNow(wishedAt) && player->ContainStation(Station::UsePill)) afterDodge = &::Player::UsePill;
    player->hands->BreakUsePill();
    PhysicsDodge();
    Vector2 way = player->wantedWay();
    Aim(way.SquaredLength() > 0.001f ? way : Vector2{0, -1});
}

void PlayerDodge::Aim(Vector2 way) {
    Vector3 aside = Vector3{way.x, 0, way.y}.Normalized(), direction = transform().rotation() * aside;
    // Move aims again in its first frames; the same way must not start the weapon's dodge anew.
    // PhysicsDodge empties dodgeDir, so that the first aim passes.
    if ((direction - dodgeDir).Length() < 0.02f) return;
    dodgeDir = direction;
    if (player->currentWeapon) player->currentWeapon->StartDodge(aside);
}

void PlayerDodge::PhysicsDodge() {
    AudioManager::Play("Player_dodge", transform());
    if (!dodgeGodClock) dodgeGodClock = New<Clock>();
    // The clock also counts the frame of the press, of which half has gone by as a rule.
    dodgeGodClock->targetTime = dodgeGodTime + player->dodgeGodTimeAdd + TimeHelper::deltaTime() / 2;
    dodgeGodClock->Restart();
    dodgeDir = gone = {};
    dodged = 0;
    player->AddStation(Station::Dodge);
    player->gait()->Bend(1.2f);
    AssetLoad::LoadSceneObject<PlayerDodgePart>(decoyPath, {}, [self = Ref<PlayerDodge>(this)](auto& decoy) {
        if (!decoy || !self) return;
        decoy->perfectTime = self->player->faqiCtrl->faqiPerfectDodge ? self->perfectDodgeTime : 0;
        decoy->transform().position(self->player->CenterPostion());
        decoy->StartClock(self->player, self->dodgeGodClock->targetTime);
    });
}

// Off at once and softer at the end, by the same way at any frame rate.
Vector3 PlayerDodge::Move(float seconds) {
    if (dodged < together && player->stickWay().SquaredLength() > 0.001f) Aim(player->stickWay());
    dodged = std::min(dodged + seconds, dodgeTime);
    // At half the time 0.5 * (1.6 - 0.3) gives 0.65 of the way, at the end exactly all. The step
    // is the difference to what has gone, so a turn or a long frame is made up for.
    float part = dodged / dodgeTime * (1.6f - 0.6f * dodged / dodgeTime);
    Vector3 way = dodgeDir * (part * dodgeSpeed * dodgeTime), step = way - std::exchange(gone, way);
    if (dodged >= dodgeTime) {
        player->RemoveStation(Station::Dodge);
        if (player->currentWeapon) player->currentWeapon->EndDodge();
        // After the station is off, or IsLater would put a dodge off again; emptied before the
        // call, which may set it.
        if (auto wish = std::exchange(afterDodge, nullptr)) ((*player).*wish)();
    }
    return step / seconds;
}
