/*
 * Lights that fly from a lamp to a target that may move. WispLamp loads a Wisp after every pause
 * and starts it with Fly once it has arrived; the Wisp then moves itself each frame and goes back
 * to the pool when its track ends.
 */
#include "game/yard/Wisp.h"

#include "engine/loop/State.h"
#include "framework/core/AssetLoad.h"
#include "framework/core/Async.h"
#include "framework/core/TimeHelper.h"
#include "game/yard/YardEntry.h"

namespace Yard {

void Wisp::Fly(const Vector3& from, const Ref<Transform>& to) {
    target = to;
    track = New<LineTrack>(from, to->position(), seconds);
    // Bends the way sideways by swerve and upwards by rise, and adds nothing along z.
    track->offset =
        XYZOffset{XYZOffset::GetMountine(swerve, 0.5f, 1), XYZOffset::GetMountine(rise, 0.5f, 1), {}};
    // A light from the pool still stands where its last flight ended, so it is moved before it can
    // be seen there.
    transform().position(from);
}

void Wisp::OnFrame() {
    if (!track || !target) return;
    // The target's present position is passed in each frame, so the track ends where the target is
    // now.
    transform().position(track->UpdatePosition(TimeHelper::deltaTime(), target->position()));
    if (!track->isActive()) ObjectPool::ReturnToPool(this);
}

void WispLamp::OnStart() {
    // The entry object brings the pool's root and the framework's updates, so it has to be there
    // before Send starts.
    YardEntry::Begin();
    State::Add("wisps", [self = Ref<WispLamp>(this)] {
        if (!self) return Json();
        auto flying = self->sceneObject().GetComponentsInChildren<Wisp>().size();
        return Json{{"sent", self->sent}, {"flying", flying}};
    });
    Send();
}

void WispLamp::OnDestroyed() {
    // Send loops without end, so the lamp has to stop it on leaving.
    Async::StopAsync(this);
}

Method WispLamp::Send() {
    for (;;) {
        co_await Async::WaitforSeconds(pause, this);
        AssetLoad::LoadSceneObject<Wisp>(wisp, transform(),
                                         [self = Ref<WispLamp>(this)](const Ref<Wisp>& light) {
                                             // Loading may finish after the lamp or its target is
                                             // gone.
                                             if (light && self && self->to)
                                                 light->Fly(self->transform().position(), self->to);
                                         });
        // Counts the lights asked for, even if one never flies.
        sent++;
    }
}

}  // namespace Yard
