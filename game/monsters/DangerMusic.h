#pragma once

#include "framework/kit/AudioManager.h"
#include "game/flow/BattleSystem.h"
#include "game/flow/IMonster.h"

// Music that knows what goes on. It falls silent while somebody is near who doesn't know of the player, and
// for some time after a fight; who seeks him or hunts him has a piece of his own, and a gong tells from where
// he was seen. Elites bring their music, and scenes keep what they play.
class DangerMusic : public BattleSystem {
    LAMPLIT_OBJECT(DangerMusic, (BattleSystem))

public:
    void OnUpdate() override;
    void ExitBattle(OutGameStation) override;

private:
    enum class Danger { None, Near, Sought, Hunted, Elite };
    // A piece that plays over the place's own, for as long as it is heard.
    struct Piece {
        const char* name;
        Ref<AudioSourceProxy> voice;
        float volume = 0;
        void Fade(bool heard, float seconds);
        void End();
    };
    Danger Look();
    void Announce();

    Piece sought{"BGM_sought", {}, 0}, hunted{"BGM_hunted", {}, 0},
        heart{"Heartbeat", {}, 0};  // of who won't stand much more
    Danger known = Danger::None;
    Ref<IMonster> hunter;
    float volume = 1, silence = 0;  // of the place's music; seconds until it comes back
};
