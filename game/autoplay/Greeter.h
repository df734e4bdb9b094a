#pragma once

#include "game/autoplay/StretchVisitor.h"
#include "game/props/things/PaperPeople.h"

// From this stretch of a level to its last one, speaks to everybody who could ever stand there, also to whom
// only an event brings, and reads what the prompts of all things say: "greet". The step fails when somebody
// can't be spoken to or says none of his lines, when nothing answers at a look point, when a thing has no
// word of its own or does for good what it didn't ask about, when a key can be taken unseen, for a
// closed place that sounds like open air, and for a lantern at head height.
namespace Autoplay {

class Greeter : public StretchVisitor {
public:
    static void AddStep();

private:
    void Arrive() override;
    bool Visit() override;
    void ReadPrompts();
    void Listen();
    void LookUp();
    void Wake(const Bystander& one);
    bool Greet(const Ref<Bystander>& one);  // true when that is over
    bool Speak(const Bystander& one);
    void StepBefore(const LookPoint& ear);

    double since = 0;
    std::set<std::string> known;
    std::vector<Vector3> silent;  // closed places without an echo
    std::vector<Ref<Bystander>> waiting;
    std::vector<Ref<SceneObject>> woken;
    int side = sides;  // from which he is spoken to
};

}  // namespace Autoplay
