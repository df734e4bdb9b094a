#include "game/monsters/MonsterVoice.h"

#include "framework/core/time/TimeHelper.h"

void MonsterVoice::OnCreated() {
    monster = sceneObject().GetComponent<AttackMonster>();
    static int made = 0;
    dice = Dice(++made);
    untilIdle = dice.Roll(2, 9);
}

// Not at its head: there the next strike announces itself, and would cut it short.
void MonsterVoice::Cry(const char* why) {
    monster->PlayAudio(voice + "_" + why, -1, MonsterAudioType::Attack);
    untilIdle = dice.Roll(5, 11);
}

void MonsterVoice::OnFrame() {
    if (!monster || monster->initStation() < InitStation::Born) return;
    float seconds = TimeHelper::deltaTime(),
          before = std::exchange(hp, monster->isAlive() ? monster->hp() : 0);
    auto knows = monster->fightState(), known = std::exchange(knew, knows);
    sinceHurt += seconds;
    // Scenes have their own sounds, and who is killed from behind has no time to cry.
    bool inScene = monster->ContainStation(MonsterStation::TimeLine);
    if (std::exchange(wasInScene, inScene) || inScene) return;
    if (hp < before && hp == 0) return Cry("death");
    if (hp < before && sinceHurt > 0.5f) return sinceHurt = 0, Cry("hurt");
    if (hp == 0) return;
    if (knows == FightState::Fight && known < knows) return Cry("notice");
    // Who sees the player at once has no time to wonder.
    sinceAlert = knows == FightState::Alert ? sinceAlert + seconds : 0;
    if (sinceAlert >= 0.5f && sinceAlert - seconds < 0.5f) return Cry("wonder");
    if (knows == FightState::Normal && (untilIdle -= seconds) <= 0) Cry("idle");
}
