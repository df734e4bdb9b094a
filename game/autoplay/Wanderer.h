#pragma once

#include "game/autoplay/RandomPlayer.h"
#include "game/flow/TaskNode.h"
#include "game/props/doors/Door.h"

// Finds the end of any level by himself: "wander 0.3". He does what the level's graph waits for, and where he
// can't, tries whatever he can reach until something leads on. On three of ten occasions he does something
// else first: runs against doors and shuts them, dies, leaves and comes back, kills the game, turns back,
// teleports, does last things first and uses things twice; some stretches he runs through past everybody. The
// step fails where nothing that he can do brings him any further.
// Where the golden thread hangs he mostly does only what he finds there and on the way to it: it has to lead
// to the end from wherever he is, whatever he did before.
namespace Autoplay {

class Wanderer : public RandomPlayer {
public:
    static void AddStep();

private:
    struct Aim {
        std::string name;
        int rank;  // the lowest first
        Vector3 at;
        Step step;
    };

    Step Play();
    void CheckStretch();
    bool IsHeldBack();
    void LeaveScreens();
    void MeetMonsters();
    Ref<IMonster> Hunter() const override { return {}; }
    void Choose();

    std::vector<Aim> Aims();
    void AddThing(std::vector<Aim>& aims, const Ref<PropsBase>& thing);
    std::vector<Aim> AimsAtThread(const Vector3& thread);
    Step Do(const std::string& name, float seconds, Step step);
    Step WalkTo(const Vector3& place);
    Step WaitBefore(const Vector3& place);

    void Tell(const std::string& detour) const;  // for the count of levels.sh
    Step Stray();
    Step ShutDoor();
    Step Break();  // off, whatever he is about
    Step Press();

    float strays = 0;  // the part of his deeds that lead nowhere
    Ref<TaskNode> stretch;
    double since = 0;                  // in it
    std::map<std::string, int> tried;  // in it, and how often
    bool isMerciful = false, breaksOff = false;
    static constexpr double playful = 150;  // seconds in one stretch, after which he only wants to get on
    bool isSparing() const { return isMerciful && now < since + playful; }
    double changedAt = never;  // the ground to walk on

    Vector3 heldAt;  // by whom he leads
    double heldSince = 0;

    bool isLed = true;  // by the thread, in this stretch
    Vector3 thread;     // where it hung last
    int triesThere = 0;
};

}  // namespace Autoplay
