#include "game/monsters/DangerMusic.h"

#include "framework/core/TimeHelper.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"

static constexpr float nearby = 13, silentAfter = 6;  // metres, seconds

DangerMusic::Danger DangerMusic::Look() {
    auto ctrl = BattleController::GetCtrl<IMonsterCtrl>();
    if (!ctrl || !Player::player || !Player::player->IsAlive() || Player::player->inTimeline)
        return Danger::None;
    auto most = Danger::None;
    for (auto& monster : ctrl->monsters()) {
        if (!monster || !monster->isAlive() || !monster->sceneObject().activeInHierarchy()) continue;
        bool fights = monster->fightState() == FightState::Fight;
        if (fights) hunter = monster;
        if (fights && monster->monsterType() != MonsterType::Normal) return Danger::Elite;
        if (fights)
            most = Danger::Hunted;
        else if (monster->fightState() == FightState::Alert)
            most = std::max(most, Danger::Sought);
        else if (monster->toPlayerDistance() < nearby)
            most = std::max(most, Danger::Near);
    }
    return most;
}

void DangerMusic::Piece::End() {
    if (auto playing = std::exchange(voice, nullptr)) playing->GiveBack();
    volume = 0;
}

void DangerMusic::Piece::Fade(bool heard, float seconds) {
    if (heard && !voice) voice = AudioManager::PlayUI(name, true);
    if (!voice) return;
    volume = MoveTowards(volume, heard ? 1 : 0, seconds * (heard ? 1.5f : 0.4f));
    voice->SetMaxVolume(volume);
    if (!heard && volume == 0) End();
}

// As loud from afar as from nearby.
void DangerMusic::Announce() {
    if (auto voice = AudioManager::Play("Noticed", hunter->sceneObject().transform()))
        voice->source->minDistance = 15;
}

void DangerMusic::OnUpdate() {
    float seconds = TimeHelper::unscaledDeltaTime();
    auto danger = Look(), before = std::exchange(known, danger);
    if (danger >= Danger::Hunted && before < Danger::Hunted) Announce();
    sought.Fade(danger == Danger::Sought, seconds);
    hunted.Fade(danger == Danger::Hunted, seconds);
    auto& player = Player::player;
    bool inScene = player && player->inTimeline;
    heart.Fade(player && !inScene && player->IsAlive() && player->hp < player->maxHp * 0.25f, seconds);

    silence = danger == Danger::None ? std::max(silence - seconds, 0.0f) : silentAfter;
    bool atOnce = danger == Danger::Elite || inScene, heard = atOnce || silence == 0;
    volume = MoveTowards(volume, heard ? 1 : 0, seconds * (atOnce ? 2 : heard ? 0.25f : 0.7f));
    if (auto music = AudioManager::BGMProxy()) music->SetVolume(volume);
}

void DangerMusic::ExitBattle(OutGameStation) {
    sought.End();
    hunted.End();
    heart.End();
}
