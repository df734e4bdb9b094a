#pragma once

#include "engine/ui/Text.h"
#include "game/flow/BattleTypes.h"

// How long an effect lasts.
class BuffConfig : public Component {
    LAMPLIT_OBJECT(BuffConfig, (Component), buffTime)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> buffTime;

    void Show(float seconds);  // 0: it is over
    static std::string TimeText(float seconds);

private:
    int shown = -1;  // whole seconds
};

// What is good for the player just now, and for how long: pills, blessings, a perfect dodge. Death ends all.
class GameBuff : public Component {
    LAMPLIT_OBJECT(GameBuff, (Component), buffConfigs)

public:
    static constexpr bool bindsByName = true;
    std::vector<Ref<BuffConfig>> buffConfigs;  // ten kinds of pills, of which the last is also the first of
                                               // four blessings; the dodge
    void PerfectDodge();
    void PlayerDeathResterBuff();

    void OnCreated() override;
    void OnFrame() override;

private:
    static constexpr size_t firstBlessing = 9, dodge = 13;
    void Show();
    void TellLoss();
    void OnBlessing(int);

    float dodgeTime = 0;
    bool isAny = false;
    bool isGiven = false, wasGiven = false;  // something of a furnace or a lantern; and in the last frame
    bool hasLost = false;                    // by a death, and doesn't know it yet
};
