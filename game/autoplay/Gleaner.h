#pragma once

#include "game/autoplay/StretchVisitor.h"
#include "game/props/finds/DropBag.h"

// From this stretch of a level to its last one, takes whatever could lie there: "glean". At each metre of the
// ground, and where each monster begins, it leaves what the beaten leave, steps over it, looks down and
// presses the key. So it does with all that lies there to be taken; for what else can be used, the key only
// has to be offered. The step fails, and names what isn't taken.
namespace Autoplay {

class Gleaner : public StretchVisitor {
public:
    static void AddStep();

private:
    // Whoever stands over something beside which nothing else lies has to get it from there.
    enum Kind { Lies, Falls, FallsAlone };
    struct Find {
        std::string name;
        Vector3 at;
        Kind kind;
        Ref<LookPoint> thing{};  // that lies there
    };

    void Arrive() override;
    bool Visit() override;
    void AddThings();
    void AddMonsters();
    void AddGround();
    void Calm();
    void Begin(const Find& find);
    void Leave(const Vector3& at);
    bool Takes(const Find& find);  // true when that is over

    std::set<std::string> known;
    std::vector<Find> waiting;
    std::vector<int> rewards;  // whatever anybody leaves, by turns
    size_t left = 0;
    std::vector<Vector3> places;  // where he stands for it, the next one last
    Ref<LookPoint> point;
    Ref<DropBag> bag;
    bool hasBegun = false, isTaken = false;
    int tries = 0, patience = 0;  // from how many places; frames for this one
};

}  // namespace Autoplay
