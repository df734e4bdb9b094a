#pragma once

#include <deque>

#include "game/autoplay/ScriptedPlayer.h"

// Wakes wherever one can, and stands still there: "wakes" goes from the menu through all stretches of all
// levels in which one fights, "wakes 17001" through those of one. In each it leaves and goes on, and dies, at
// the stretch's own beginning and at every lantern that stands there by then. The step fails, and names all
// these places, where something feels the player before anybody listens to it, where somebody hunts him
// within a quarter of a minute, or stands awake and in sight behind his back. There he also has each errand
// that he may have in this stretch: the step names those whose golden thread he doesn't see at once, or not
// when he turns round on the way to it, or that leads who goes straight to it into a dead end, and what lies
// over something else on the map.
namespace Autoplay {

class Sleeper : public ScriptedPlayer {
public:
    static void AddStep();

private:
    Ref<IMonster> Hunter() const override { return {}; }  // he only stands there
    Step Play(const std::string& level);
    void EnterNext();
    void AddPlaces();
    Step GoOnAt(const std::string& where, int lantern);
    void ExpectListeners();
    Step Die(int lantern);
    Step Stand(const std::string& where);
    Step FollowErrands(const std::string& place, int lantern);
    void LookForThread(const std::string& where);
    void LookBehind(const std::string& where);
    void Blame(const std::string& where, const std::string& what);
    void Blame(const std::string& where, const IMonster& who, const std::string& what);

    std::deque<int> levels;
    std::deque<Step> plan;
    double stepSince = 0;  // its first one
    std::string home;      // where he wakes
    std::map<std::string, std::string> faults;
};

}  // namespace Autoplay
