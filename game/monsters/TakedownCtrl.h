#pragma once

#include "engine/time/Pace.h"
#include "game/flow/Damage.h"
#include "game/monsters/FighterCtrl.h"

// Silent kills of who doesn't know of the player, and executions of who has lost its guard.
class TakedownCtrl : public FighterCtrl {
public:
    using FighterCtrl::FighterCtrl;

    bool canAss = false, canExc = false;  // just now

    void Look();          // each frame; it looks twenty times a second at most
    bool isOpen() const;  // to an execution, by whoever steps before it
    bool facesPlayer() const;
    // The scene begins: true when it will kill. At its end the same damage is dealt.
    bool Ass(const Damage& damage);
    void AssEnd(const Damage& damage, int type);
    bool Exc(const Damage& damage);
    void ExcEnd(const Damage& damage);

private:
    bool canAssPrivate() const;
    bool canExcPrivate() const;

    Beat looks{3};
};
