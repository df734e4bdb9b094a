#include "game/monsters/DangerMusic.h"

#include <cmath>

#include "framework/core/time/TimeHelper.h"
#include "game/flow/BattleController.h"
#include "game/flow/TaskNode.h"
#include "game/monsters/MonsterVoice.h"
#include "game/player/Player.h"

static constexpr float nearby = 11, silentAfter = 5;  // metres, seconds

static bool Fights(const Ref<IMonster>& monster) {
    return monster && monster->isFighting() && monster->sceneObject().activeInHierarchy();
}

// Scenes of the story have music of their own; an execution is a part of the fight.
static bool SceneHasMusic() {
    auto music = AudioManager::BGMProxy();
    auto node = BattleController::currNode();
    return Player::player->inTimeline && music && node && music->GetCurPlayName() != node->nodeSetting.bgm;
}

DangerMusic::Danger DangerMusic::Look() {
    if (!Player::player || !Player::player->IsAlive() || SceneHasMusic()) return Danger::None;
    if (Player::player->inTimeline) return known;
    auto most = Danger::None;
    if (!Fights(hunter)) hunter = nullptr;
    for (auto& monster : IMonsterCtrl::Living()) {
        if (!monster->sceneObject().activeInHierarchy()) continue;
        if (Fights(monster)) {
            most = Danger::Hunted;
            if (!hunter || monster->monsterType() > hunter->monsterType()) hunter = monster;
        } else if (monster->fightState() == FightState::Alert) {
            most = std::max(most, Danger::Sought);
        } else if (monster->toPlayerDistance() < nearby) {
            most = std::max(most, Danger::Near);
        }
    }
    return hunter && hunter->isGreat() ? Danger::Elite : most;
}

std::string DangerMusic::Wanted() const {
    if (known == Danger::Sought) return "BGM_sought";
    if (known == Danger::Hunted) return "BGM_hunted";
    if (known != Danger::Elite || !hunter) return "";
    auto voice = hunter->sceneObject().GetComponent<MonsterVoice>();
    if (!voice || voice->music.empty()) return "BGM_bossfight";
    float lost = 1 - hunter->hp() / std::max(hunter->maxHp(), 1.0f), acts = float(voice->music.size());
    return voice->music[size_t(std::clamp(lost * acts, 0.0f, acts - 1))];
}

// In the bar of what plays already; after a silence with a phrase of its own.
void DangerMusic::Enter(Piece& piece) {
    float place = 0;
    for (auto& [name, other] : pieces)
        if (other.volume > 0 && other.voice) place = other.voice->source->time();
    if (place == 0 && piece.voice) place = std::ceil(piece.voice->source->time() / phrase) * phrase;
    piece.voice->SetTime(place);
}

void DangerMusic::Play(const std::string& name, float seconds) {
    if (!name.empty()) {
        auto& piece = pieces[name];
        if (!piece.voice) piece.voice = AudioManager::PlayUI(name, true);
        if (piece.voice && piece.volume == 0) Enter(piece);
    }
    for (auto& [other, piece] : pieces) Fade(piece, other == name, seconds);
}

void DangerMusic::Fade(Piece& piece, bool isHeard, float seconds) {
    if (!piece.voice) return;
    piece.volume = MoveTowards(piece.volume, isHeard ? 1 : 0, seconds * (isHeard ? 2 : 0.4f));
    piece.voice->SetMaxVolume(piece.volume);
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
    bool isOver =
        before >= Danger::Hunted && danger < Danger::Sought && Player::player && Player::player->IsAlive();
    if (isOver) AudioManager::PlayUI("Fight_over");
    Play(Wanted(), seconds);

    auto& player = Player::player;
    bool isWeak = player && !player->inTimeline && player->IsAlive() && player->hp < player->maxHp * 0.25f;
    if (isWeak && !heart.voice) heart.voice = AudioManager::PlayUI("Heartbeat", true);
    Fade(heart, isWeak, seconds);

    bool ofScene = player && SceneHasMusic();
    silence = danger == Danger::None ? std::max(silence - seconds, 0.0f) : silentAfter;
    bool isHeard = ofScene || silence == 0;
    float pace = ofScene ? 2 : isHeard ? 0.3f : 0.7f;
    volume = MoveTowards(volume, isHeard ? 1 : 0, seconds * pace);
    if (auto music = AudioManager::BGMProxy()) {
        if (std::exchange(place, music->GetCurPlayName()) != music->GetCurPlayName())
            volume = 0;  // a new one comes softly
        music->SetMaxVolume(volume);
    }
}

void DangerMusic::ExitBattle(OutGameStation) {
    for (auto& [name, piece] : std::exchange(pieces, {}))
        if (piece.voice) piece.voice->GiveBack();
    if (auto beats = std::exchange(heart, {}).voice) beats->GiveBack();
    if (auto music = AudioManager::BGMProxy()) music->SetMaxVolume(1);
}
