/*
 * Runs a small yard in which lights fly to a target while a door swings on a clock of its own.
 * CoreSample sends wisps in an endless coroutine, and each Wisp moves itself frame by frame until
 * its track completes and it returns to the pool. The clock and the coroutine both refer back to
 * CoreSample, so OnDestroyed stops them both.
 */
#include "game/samples/CoreSample.h"

#include "engine/loop/State.h"
#include "framework/core/AssetLoad.h"
#include "framework/core/Async.h"
#include "framework/core/CoreClasses.h"
#include "framework/core/SystemUpdate.h"
#include "framework/core/TimeHelper.h"
#include "framework/ui/UIClasses.h"

namespace Samples {

void SampleEntry::OnFrame() {
    GameEntry::OnFrame();
    SystemUpdate::Update();
}

void Wisp::Fly(const Vector3& from, const Ref<Transform>& to) {
    target = to;
    track = New<LineTrack>(from, to->position(), seconds);
    track->offset = XYZOffset{{}, XYZOffset::GetMountine(height, 0.5f, 1), {}};
    track->onComplete.Add([this] { ObjectPool::ReturnToPool(this); });
    transform().position(from);
}

// The target's position is read anew each frame, so the flight bends after somebody who walks on.
void Wisp::OnFrame() {
    if (track && target)
        transform().position(track->UpdatePosition(TimeHelper::deltaTime(), target->position()));
}

void CoreSample::OnStart() {
    clock = New<Clock>(2.5f);
    clock->ignorePause = clock->ignoreTimescale = true;
    clock->onComplete.Add({this, &CoreSample::SwingDoor});
    clock->StartTick();
    SendWisps();
    // The state entry holds a Ref and checks it, so once the sample is gone it yields an empty
    // Json.
    State::Add("sample", [self = Ref<CoreSample>(this)] {
        return self ? Json{{"sent", self->sent},
                           {"door", self->open ? "open" : "closed"},
                           {"paused", TimeHelper::isPause()}}
                    : Json();
    });
}

void CoreSample::OnDestroyed() {
    Async::StopAsync(this);
    clock->Stop();
}

Method CoreSample::SendWisps() {
    for (;;) {
        AssetLoad::LoadSceneObject<Wisp>("Effect/Prefabs/Wisp.prefab", from, [this](const Ref<Wisp>& wisp) {
            if (wisp) wisp->Fly(from->position(), to);
        });
        // Counts the requests, not the arrivals: it rises even when no wisp was loaded.
        sent++;
        co_await Async::WaitforSeconds(0.7f, this);
    }
}

void CoreSample::SwingDoor() {
    open = !open;
    Tweens::RotateLocal(*door, Quaternion::Euler(0, open ? 95 : 0, 0), 1.4f)
        .SetEase(Ease::InOutCubic)
        .Unscaled()
        .With(*door);
    // The clock restarts as the swing begins, not as it ends. Of its 2.5 seconds the swing takes
    // 1.4, so the door rests for 1.1 before it turns back.
    clock->Restart();
}

void CoreSample::Pause() {
    TimeHelper::isPause() ? TimeHelper::Continue() : TimeHelper::Pause();
}

void AddSampleClasses() {
    AddCoreClasses();
    AddUIClasses();
    Classes::Add<SampleEntry>();
    Classes::Add<Wisp>();
    Classes::Add<CoreSample>();
}

}  // namespace Samples
