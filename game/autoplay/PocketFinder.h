#pragma once

#include <unordered_map>

#include "engine/loop/State.h"
#include "game/props/doors/Door.h"

// Finds where the player gets in and never out again. "pockets" leads his own body from the beginning of the
// stretch to all places that it comes to, a hand's breadth apart, first between the doors as they are and
// then with all of them open. Gaps that only a thinner one could pass count as ways in, for who is pressed by
// a crowd, but not as ways out. The step fails when from some place no way leads back, to a door that can be
// used there or on to the next stretch; falls to death are no trap. "pockets 8" looks only at so many metres
// around where he stands, and takes who gets further for free.
//
// "locks" stands him before each locked or barred door of the stretch, and fails when he gets behind it on
// foot.
namespace Autoplay {

using namespace Engine;

class PocketFinder {
public:
    explicit PocketFinder(float reach) : reach(reach) {}
    static void AddStep();

private:
    struct Place {
        Vector3 at;
        int from;               // whence he first came
        std::vector<int> ways;  // to other places
        bool isHome = false;    // one gets on from here
    };

    State::Going Play();
    Vector3 Beginning() const;
    static State::Going TryLocks();
    bool LeadsTo(const Vector3& there);
    int Search();  // how many pockets there are
    void Begin(const Vector3& at);
    void LookAround(int place);
    void Squeeze(int place, const Vector3& way);
    int Keep(const Vector3& at, bool isPressed, int from);
    uint64_t KeyOf(const Vector3& at, bool isPressed) const;

    void PutAt(const Vector3& at) const;
    bool Go(const Vector3& way) const;  // a place further; false when something stops him
    bool Lands() const;

    void FindHome();
    bool LeadsOn(int place) const;
    bool GetsHome(int place) const;  // by the narrowest way
    int TellPockets() const;

    bool IsFar(const Vector3& at) const { return (at - firm).Length() > reach; }

    float reach;
    float spacing = 0.16f, pressedSpacing = 0.04f;  // metres, in the open and along walls
    bool squeezes = true;
    std::vector<Place> places;
    std::unordered_map<uint64_t, int> known;
    std::vector<Ref<Door>> doors;
    Vector3 firm;  // where he stands well
};

}  // namespace Autoplay
