#include "game/player/body/PlayerDodge.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/TextTipType.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerHands.h"

using Station = PlayerStation;

bool PlayerDodge::IsLater(Wish wish) {
    if (!player->ContainStation(Station::Dodge)) return false;
    afterDodge = wish;
    return true;
}

void PlayerDodge::Dodge() {
    if (player->InScene() || player->ContainStation(Station::Story)) return;
    if (player->isSquat && !player->canStand) return;
    bool isSecondTap =
        player->ContainStation(Station::Dodge) && dodged < dodgeTime / 2;  // of the same fright
    if (isSecondTap || IsLater(&::Player::Dodge)) return;
    player->Squat(false);
    if (player->ContainStation(Station::Weak))
        return EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Strength);
    player->ChangeStrength(-player->argConfig->dodgeExpend);
    // Where the stick points now counts, not where the body was going.
    Vector2 way = player->wantedWay();
    if (way.SquaredLength() <= 0.001f) way = {0, -1};
    player->hands->BreakUsePill();
    PhysicsDodge((transform().rotation() * Vector3{way.x, 0, way.y}).Normalized());
}

void PlayerDodge::PhysicsDodge(const Vector3& direction) {
    AudioManager::Play("Player_dodge", transform());
    if (!dodgeGodClock) dodgeGodClock = New<Clock>();
    dodgeGodClock->targetTime = dodgeGodTime + player->dodgeGodTimeAdd;
    dodgeGodClock->Restart();
    dodgeDir = direction;
    dodged = 0;
    player->AddStation(Station::Dodge);
    player->gait()->Bend(1.2f);
    if (player->currentWeapon)
        player->currentWeapon->StartDodge(transform().rotation().Inverse() * direction);
    AssetLoad::LoadSceneObject<PlayerDodgePart>(decoyPath, {}, [self = Ref<PlayerDodge>(this)](auto& decoy) {
        if (!decoy || !self) return;
        decoy->perfectTime = self->player->faqiCtrl->faqiPerfectDodge ? self->perfectDodgeTime : 0;
        decoy->transform().position(self->player->CenterPostion());
        decoy->StartClock(self->player, self->dodgeGodClock->targetTime);
    });
}

// Off at once and softer at the end, by the same way at any frame rate.
Vector3 PlayerDodge::Move(float seconds) {
    auto part = [this] { return dodged / dodgeTime * (1.6f - 0.6f * dodged / dodgeTime); };
    float before = part();
    dodged = std::min(dodged + seconds, dodgeTime);
    float way = (part() - before) * dodgeSpeed * dodgeTime;
    if (dodged >= dodgeTime) {
        player->RemoveStation(Station::Dodge);
        if (player->currentWeapon) player->currentWeapon->EndDodge();
        if (auto wish = std::exchange(afterDodge, nullptr)) ((*player).*wish)();
    }
    return dodgeDir * (way / seconds);
}
