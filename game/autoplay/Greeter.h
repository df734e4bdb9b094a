#pragma once

#include <set>

#include "game/autoplay/ScriptedPlayer.h"
#include "game/flow/TaskNode.h"
#include "game/props/things/PaperPeople.h"

// From this stretch of a level to its last one, speaks to everybody who could ever stand there, also to whom
// only an event brings, and reads what the prompts of all things say: "greet". The step fails when somebody
// can't be spoken to or says none of his lines, when nothing answers at a look point, when a thing has no
// word of its own or does for good what it didn't ask about, when a key can be taken unseen, and for
// a closed place that sounds like open air.
namespace Autoplay {

class Greeter : public ScriptedPlayer {
public:
    static void AddStep();

private:
    static constexpr int sides = 8;

    Step Play();
    void Arrive();
    void ReadPrompts();
    void Listen();
    void Wake(const Bystander& one);
    bool Greet(const Ref<Bystander>& one);  // true when that is over
    bool Speak(const Bystander& one);
    void StepBefore(const LookPoint& ear);
    Ref<IMonster> Hunter() const override { return {}; }

    Ref<TaskNode> stretch;
    double begins = 0, since = 0;
    bool leaves = false;  // the stretch, once
    std::set<std::string> known, faults;
    std::vector<Vector3> silent;  // closed places without an echo
    std::vector<Ref<Bystander>> waiting;
    std::vector<Ref<SceneObject>> woken;
    int side = sides;  // from which he is spoken to
};

}  // namespace Autoplay
