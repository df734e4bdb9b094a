#pragma once

#include "engine/math/Random.h"
#include "game/monsters/AttackMonster.h"

// What a monster lets hear of itself: the sounds NAME_idle now and then, also asleep, so that it is heard in
// the dark, NAME_wonder and NAME_notice when it begins to seek or to hunt the player, NAME_hurt and
// NAME_death.
class MonsterVoice : public Component {
    LAMPLIT_OBJECT(MonsterVoice, (Component), voice, music)

public:
    std::string voice;
    // While it fights: one piece for each act, which are equal parts of its health.
    std::vector<std::string> music;

    void OnCreated() override;
    void OnFrame() override;

private:
    void Cry(const char* why);

    Ref<AttackMonster> monster;
    FightState knew = FightState::Normal;
    float hp = 0, sinceHurt = 0, sinceAlert = 0, untilIdle = 0;
    bool wasInScene = false;  // which ends with the blow that it showed
    Dice dice{1};
};
