#pragma once

#include "game/lessons/Teaching.h"
#include "game/screens/battle/AssExcuteBtn.h"

class BreakGauge;
class GameUI;

// How to end an enemy at one blow. It waits until one is within reach.
class BlowTeaching : public Teaching {
public:
    using Teaching::Teaching;
    void Listen() override;
    bool isOccasion() const override;

protected:
    bool isForFights() const override { return true; }
    virtual bool isAss() const = 0;  // from behind, else of who has lost its guard
    AsyncTask Strike(int hint);
    Ref<AssExcuteBtn> assBtn;  // within reach now, or the last that was

private:
    void OnButton(const Ref<Monster>&, bool isAssBtn, const Ref<AssExcuteBtn>& button);
};

class WeakExecutionTeaching : public BlowTeaching {
public:
    WeakExecutionTeaching() : BlowTeaching(TeachingName::WeakExecutionTeaching) {}
    void Listen() override;
    bool isAss() const override { return false; }
    Method Lesson() override;

private:
    Ref<BreakGauge> Guard(GameUI& screen) const;
    void OnScene(const Ref<IMonster>&, TimeLineType type);  // he has found out
    void OnHit(bool isAlive, const Ref<IMonsterPart>& part);
    bool isTold = false;
};

class AssTeaching : public BlowTeaching {
public:
    AssTeaching() : BlowTeaching(TeachingName::AssTeaching) {}
    void Listen() override;
    bool isAss() const override { return true; }
    Method Lesson() override;

private:
    void OnSilentBlow();
};

// Where the level says so, or as soon as he has a talisman of his own.
class RangedAttackTeaching : public Teaching {
public:
    RangedAttackTeaching() : Teaching(TeachingName::RangedAttackTeaching) {}
    void Listen() override;
    bool isFoundOut() const override;
    bool isOccasion() const override;
    Method Lesson() override;

private:
    void OnPlayerComplete();
    void OnGetProp(const Ref<PropEntity>&, int) { OnPlayerComplete(); }
};

// After a sword was put into a slot.
class ChangeWeaponTeaching : public Teaching {
public:
    ChangeWeaponTeaching() : Teaching(TeachingName::ChangeWeaponTeaching) {}
    static bool CarriesFound();  // a sword besides the first one
    void Listen() override;
    bool isFoundOut() const override;
    bool isOccasion() const override;
    float breather() const override { return someTime; }
    Method Lesson() override;
};

// Three pictures and a few words, over the battle that stands still.
class PictureTeaching : public Teaching {
public:
    using Teaching::Teaching;
    bool isForFights() const override { return true; }
    Method Lesson() override;
};

// What builds up on an enemy.
class DeBuffTeaching : public PictureTeaching {
public:
    DeBuffTeaching() : PictureTeaching(TeachingName::DeBuffTeaching) {}
    void Listen() override;
    bool isOccasion() const override;

private:
    void OnAddBuff();
    double built = -60;  // when something last did
};

class RedEyeMonTeaching : public PictureTeaching {
public:
    RedEyeMonTeaching() : PictureTeaching(TeachingName::RedEyeMonTeaching) {}
    void Listen() override;
    bool isOccasion() const override;

private:
    void OnMonsterFight(const Ref<IMonster>& monster);
};
