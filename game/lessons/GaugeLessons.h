#pragma once

#include "game/lessons/Teaching.h"
#include "game/player/PlayerDamage.h"

// What the gauges tell, when they matter for the first time.
class StrengthTeaching : public Teaching {
public:
    StrengthTeaching() : Teaching(TeachingName::StrengthTeaching) {}
    void Listen() override;
    Method Lesson() override;

private:
    void OnPlayerComplete();  // each player is another one
    void OnStrengthChange(float);
};

class MpTeaching : public Teaching {
public:
    MpTeaching() : Teaching(TeachingName::MpTeaching) {}
    void Listen() override;
    Method Lesson() override;

private:
    void OnTextTip(TextTipType type);
};

// After the first heavy blow. It brings the button of pills.
class HealTeaching : public Teaching {
public:
    HealTeaching() : Teaching(TeachingName::HealTeaching) {}
    void Listen() override;
    bool CanBegin() const override;
    Method Lesson() override;

private:
    static constexpr float DAMAGE = 10;
    void OnPlayerHurt(int, const PlayerDamage& damage);
};
