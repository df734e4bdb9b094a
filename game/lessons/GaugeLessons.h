#pragma once

#include "game/lessons/Teaching.h"
#include "game/player/PlayerDamage.h"

// What the gauges tell, when they matter for the first time. That is in a fight, which stands still
// meanwhile, but not twice.
class GaugeTeaching : public Teaching {
public:
    using Teaching::Teaching;
    bool isForFights() const override { return true; }
    bool CanBegin() const override;
    float breather() const override { return 10; }
};

class StrengthTeaching : public GaugeTeaching {
public:
    StrengthTeaching() : GaugeTeaching(TeachingName::StrengthTeaching) {}
    void Listen() override;
    bool isOccasion() const override;
    Method Lesson() override;

private:
    void OnPlayerComplete();  // each player is another one
    void OnStrengthChange(float);
};

class MpTeaching : public GaugeTeaching {
public:
    MpTeaching() : GaugeTeaching(TeachingName::MpTeaching) {}
    void Listen() override;
    bool isOccasion() const override;
    Method Lesson() override;

private:
    void OnTextTip(TextTipType type);
    double failed = -60;  // when he couldn't throw
};

// After the first heavy blow: what is left, and how to get it back. It brings the button of pills.
class HealTeaching : public GaugeTeaching {
public:
    HealTeaching() : GaugeTeaching(TeachingName::HealTeaching) {}
    void Listen() override;
    bool isFoundOut() const override;
    bool isOccasion() const override;
    Method Lesson() override;

private:
    static constexpr float DAMAGE = 10;
    void OnPlayerHurt(int, const PlayerDamage& damage);
    bool isLetDrink() const;
    double hurt = -60;  // when he last was
};
