#pragma once

#include <map>

#include "framework/kit/AudioManager.h"
#include "game/flow/BattleSystem.h"
#include "game/flow/IMonster.h"

// Music that knows what goes on. The place's own piece falls silent while somebody is near who doesn't know
// of the player, and for some time after a fight. Whoever seeks or hunts him brings another, each boss his
// own and a new one with each of his acts; a gong tells from where the player was seen.
//
// A piece once begun runs on unheard: nobody hears its first bar twice. All pieces of danger have phrases of
// `phrase` seconds, in which one takes over from another.
class DangerMusic : public BattleSystem {
    LAMPLIT_OBJECT(DangerMusic, (BattleSystem))

public:
    static constexpr float phrase = 8;

    void OnUpdate() override;
    void ExitBattle(OutGameStation) override;

private:
    enum class Danger { None, Near, Sought, Hunted, Elite };
    struct Piece {
        Ref<AudioSourceProxy> voice;
        float volume = 0;
    };
    Danger Look();
    std::string Wanted() const;
    void Announce();
    void Play(const std::string& name, float seconds);
    void Enter(Piece& piece);
    static void Fade(Piece& piece, bool isHeard, float seconds);

    std::map<std::string, Piece> pieces;  // that were heard in this battle, by name
    Piece heart;                          // of who won't stand much more
    Danger known = Danger::None;
    Ref<IMonster> hunter;           // the strongest of them
    std::string place;              // its music
    float volume = 1, silence = 0;  // of that; seconds until it comes back
};
