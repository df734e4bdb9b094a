#pragma once

#include "game/player/PlayerDamage.h"
#include "game/player/body/PlayerSide.h"

// How the player dies, what brings it back, and where it wakes.
class PlayerDeath : public PlayerSide {
    LAMPLIT_OBJECT(PlayerDeath, (PlayerSide), AddStealth, RemoveStealth, AnimTest)

public:
    bool isAtPoPo = false;  // has been put before the old woman's lantern

    void OnPlayerDeath(const PlayerDamage& damage);
    // Of the node, or to the lantern that was lit last; when wanted, with the scenes around it.
    void GoToStart(std::function<void()> whenThere, bool loadsScenes = false);
    Method PlayWeakUp(std::function<void()> callback);
    void OnGamePause(bool begins);
    // From blows, until all who shield the player have ended it.
    void Shield();
    void EndShield();

    // For content: into the world of ink, and back; the picture slips for a moment.
    void AddStealth() { Flicker(WorldLook::Revival); }
    void RemoveStealth() { Flicker(WorldLook::Normal); }
    void AnimTest();

private:
    enum class WorldLook { Normal, Half, Revival };
    static void SwitchLook(WorldLook look);  // of the whole world

    void PlayerDeathTimeline(const Ref<IMonster>& killer, const std::string& skill);
    Method PlayerDeathAnim();
    const char* Fall() const;  // the animation that there is room for
    void LoseSouls();
    Method WaitAlive();   // dead: what brings it back comes now
    Method Resurgence();  // at a lantern
    Method GoOn();        // there, when the player has read what it cost
    void LookAhead();
    Method ReviveGodState();
    Method Flicker(WorldLook to, std::function<void()> whenOver = nullptr);

    bool resurgenceBuff = false;  // it was blessed when it died
    int shields = 0;
    int lostSouls = 0;        // by its latest death
    std::string lastBlow;     // that caused it, in words
    bool blackDeath = false;  // killed by the Black one
    bool staysThere = false;  // it gets up where it fell
};
