#pragma once

#include <map>

#include "engine/loop/State.h"
#include "engine/navigation/Navigation.h"
#include "game/flow/IMonster.h"
#include "game/monsters/skills/FlyingObject.h"
#include "game/player/PlayerDamage.h"
#include "game/props/LookPoint.h"
#include "game/props/doors/Door.h"

// Plays for a script, by the stick and keys that a player has, and as fast as a hand is. These steps go on
// until they are done; whoever hunts the player meanwhile is fought, a death is slept over, and what opens is
// answered:
//   walk X Z [Y]      there, on the ways of the level
//   use 12            up to a thing, and use it; what wants a key gets it out of the bag
//   smash 17          up to a thing, and strike it until it breaks
//   gather [8]        all that lies about, so many metres around
//   kill 101 …        these monsters, in the present manner
//   fight             until nobody hunts the player any more
//   duel LiuSon 18051 one of them alone, as strong as that row of MonsterData.table says, until one of the two falls
//   return            out to the menu and in again, after which all must be as it was but time and place
// "manner Sneak 0.8" says how, and how many of the strikes it sees it dodges:
//   Sneak, Sword, Talisman  with care, each by its own means
//   Newcomer   drinks late and beside whom he fights, and strikes until he is out of breath
//   Fencer     dodges right before a blow falls, strikes until the next one, and always has breath for a dodge
// The others never look at a blow, and drink like a newcomer:
//   Careless   strikes as fast as a newcomer, and runs where others walk
//   Masher     strikes four times a second
//   Circler    walks sideways around whom he fights, and strikes about twice a second
//   Clockwork  dodges every 0.9 s, and strikes once after it
// "tally" prints what it took so far, and which strikes hurt most, also those that were seen. Each death is
// told where it happens, with the strikes that led to it.
namespace Autoplay {

using namespace Engine;

LAMPLIT_DEFINE_ENUM(Manner, Sneak, Sword, Talisman, Newcomer, Fencer, Careless, Masher, Circler, Clockwork)

class ScriptedPlayer {
public:
    static void AddSteps();
    virtual ~ScriptedPlayer() = default;

protected:
    using Step = State::Going;
    Step Begin(Step step);  // with what may come in between
    Step Walk(const std::string& words);
    Step Use(const std::string& words);
    Step Smash(const std::string& words);
    Step Gather(const std::string& words);
    Step Kill(const std::string& words);
    Step Duel(const std::string& words);
    Step Return();
    void Tell() const;
    void TellDeath() const;
    std::string Whereabouts() const;  // his, and whom he fights

    static std::string Screen();  // on top
    bool IsInterrupted();
    bool IsTime(const std::string& what, float pause);  // and not again before the pause is over
    bool Learns();
    bool AnswersScreen();
    void BePatient(double seconds) { again["screen"] = now + seconds; }  // before he gives a screen up
    void Touch(const std::vector<std::string>& buttons);
    void Count();
    void LetGo();

    void Tap(const std::string& key);
    void Face(const Vector3& point);
    void Push(Vector3 way);  // over the ground, wherever it looks
    bool GoTo(const Vector3& goal, float near);
    bool Travel(const Vector3& goal, float near);
    bool OpensDoor(double patience);  // after so many seconds without a step
    void Run();
    bool UseAt(LookPoint& point);
    bool GoesDownAgain();
    virtual Ref<IMonster> Hunter() const;  // whom he fights now
    void Fight(IMonster& monster);
    bool looks() const { return manner < Manner::Careless; }  // at blows
    bool isHasty() const { return !looks() || manner == Manner::Newcomer; }
    bool Throws();
    bool Drinks(const Vector3& toward);
    void StepBack(const Vector3& toward);
    bool Aims(IMonster& monster, const Vector3& toward, bool isFree);
    bool Closes(IMonster& monster, const Vector3& toward);
    float Pause() const;
    void Creep(IMonster& monster);
    bool Dodges();
    bool StepsOut(IMonster& monster);
    void Dodge(const Vector3& way);
    bool KeepsTime(const Vector3& toward);
    void Watch();
    void StepAside(const Vector3& toward);
    void Crouch(bool down);

    int finger = 0;  // with the mouse
    static constexpr double never = 1e9;

    struct Strike {
        Ref<IMonster> by;
        double dodgeAt;
        bool isSeen;
    };

    Manner manner = Manner::Sword;
    float skill = 0.7f;
    double now = 0, begun = 0;            // seconds of the game
    std::map<std::string, double> held;   // keys, and when they are let go
    Vector2 touched;                      // where its finger is
    std::map<std::string, double> again;  // what is not done all the time, and when it may be done next
    std::vector<Strike> strikes;
    struct Shot {
        Ref<Projectile> shot;
        bool isSeen;
    };
    std::vector<Shot> shots;
    float side = 1;  // to which he steps out of a shot's way
    struct Wound {
        double at;
        std::string skill;
        float damage;
        bool wasSeen;  // coming, and yet it hurt
    };
    std::vector<Wound> wounds;

    NavPath path;
    Vector3 pathGoal, lastPlace;
    double used = -never;              // when he last used something
    const LookPoint* place = nullptr;  // what it is going to use, and where one stands for that
    Vector3 standing;
    double lastMoved = 0, around = -never;
    bool wasInterrupted = false;
    int rounds = 0;  // around what stands in his way, since he was here
    bool goesLeft = false;
    Ref<IMonster> opponent, beyond;  // whom he fought last, and whom he can't get to
    double beyondUntil = 0;
    Vector3 roundsBegan;
    Ref<LookPoint> wayDown;  // a well into which he has jumped
    Vector3 below;           // where he came out
    bool isBackUp = false;   // by a death
    Ref<Door> door;          // that he opens, on his way
    double doorSince = 0;

    struct {
        int deaths = 0, blows = 0, pills = 0, dodges = 0;
        float souls = 0;
    } tally;
    bool wasDead = false, tookPill = false;
    float lastSouls = -1;
};

}  // namespace Autoplay
