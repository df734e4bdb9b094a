#pragma once

#include <deque>
#include <map>

#include "engine/loop/State.h"
#include "game/autoplay/Sight.h"
#include "game/monsters/MonsterCreator.h"
#include "game/player/scenes/PlayerScene.h"

// In the Arena, sees whom he fights: "faces" all kinds of monsters, "faces LiuSon GhostLiu4" these. Each has
// its guard broken, also right before him, plays all scenes that it can have with the player, and goes. The
// step fails, and names the kind and the scene, where during the moment that counts its face, or from behind
// its head, isn't in the picture, something lies across it, something close covers the picture's middle, or
// no execution is offered. With a window it takes a picture of each of these moments. At its end he dies at a
// wall, and has to see more than that.
namespace Autoplay {

class Beholder {
public:
    static void AddStep();

private:
    // What is looked at, when, and how it comes about.
    struct Moment {
        const char* name;
        const PlayerScene::Kind* scene;  // absent: its guard breaks
        bool kills;
        double from, to;     // seconds of the scene
        float distance = 0;  // metres between them; 0: where he stands
    };
    static const std::vector<Moment> moments;

    explicit Beholder(const std::string& words);
    bool Play();
    void Call();
    bool CanBe(const Moment& moment) const;
    void Begin(const Moment& moment);
    void Look(const Moment& moment);
    void LookAtGround(const Moment& moment);
    void Blame(const std::string& where, const std::string& fault);
    std::string Name(const Moment& moment) const { return kinds.front() + " " + moment.name; }
    bool FallsAtWall();  // until it is true
    bool Tell() const;
    std::string Fault(const Moment& moment) const;

    std::deque<std::string> kinds;
    size_t next = 0;  // of the moments
    Ref<MonsterCreator> creator;
    double now = 0, since = 0, lookAgain = 0;
    enum class Act { Calls, Waits, Plays } act = Act::Calls;
    bool isSeen = false;  // this moment, once
    std::map<std::string, std::string> faults;
};

}  // namespace Autoplay
