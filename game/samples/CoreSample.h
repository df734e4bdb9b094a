#pragma once

#include "engine/time/Method.h"
#include "framework/core/Clock.h"
#include "framework/core/GameEntry.h"
#include "framework/core/LineTrack.h"

// Small scenes that show one room of the framework at work: lamplit --scene CoreSample.
namespace Samples {

using namespace Engine;
using namespace Module;

// The least an entry object is.
class SampleEntry : public GameEntry<SampleEntry> {
    LAMPLIT_OBJECT(SampleEntry, (GameEntry<SampleEntry>))

public:
    void Back() override {}
    void OnPause() override {}
    void OnContinue() override {}
    void OnFrame() override;
};

// A light that flies over to somebody, who may walk on meanwhile, and goes back to its pool there.
class Wisp : public Component, public IPoolObject {
    LAMPLIT_OBJECT(Wisp, (Component), seconds, height)

public:
    float seconds = 2.2f, height = 1.6f;
    void Fly(const Vector3& from, const Ref<Transform>& to);
    void OnFrame() override;

private:
    Pin<LineTrack> track;
    Ref<Transform> target;
};

// Sends wisps across a yard in game time, and opens and closes its door by a clock that no pause holds.
class CoreSample : public Component {
    LAMPLIT_OBJECT(CoreSample, (Component), from, to, door, Pause)

public:
    Ref<Transform> from, to, door;
    void Pause();  // and on again
    void OnStart() override;
    void OnDestroyed() override;

private:
    Method SendWisps();
    void SwingDoor();

    Pin<Clock> clock;
    bool open = false;
    int sent = 0;
};

void AddSampleClasses();

}  // namespace Samples
