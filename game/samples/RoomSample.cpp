/*
 * Gives a house a door that swings by trigger and a musician whose sound loops inside it. The door
 * turns its leaves, plays a sound and dispatches an event under its creatorId, so that listeners
 * learn of the change. Both components publish their state for scripts through a Ref that is
 * checked on each read.
 */
#include "game/samples/RoomSample.h"

#include "engine/loop/State.h"
#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "framework/core/events/EventKeys.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/PlayerEar.h"

namespace Samples {

void SampleDoor::OnStart() {
    State::Add("door", [self = Ref(*this)] { return Json(self && self->isOpen ? "open" : "closed"); });
}

void SampleDoor::Swing(bool open) {
    isOpen = open;
    float side = 1;
    for (auto& leaf : leaves) {
        // Stops the leaf's earlier tween, so somebody who turns round in the doorway reverses it
        // from where it stands.
        Tweens::Kill(*leaf);
        Tweens::RotateLocal(*leaf, Quaternion::Euler(0, open ? side * angle : 0, 0), open ? 1.1f : 0.8f)
            .SetEase(Ease::InOutSine)
            .Id(*leaf)
            .With(*leaf);
        // Neighbouring leaves turn opposite ways: with an angle of 100 the first goes to 100 and
        // the second to -100.
        side = -side;
    }
    AudioManager::Play(open ? "Wood_open" : "Wood_close", transform());
    EventCenter::Dispatch(Events::OnOpenCloseRoomPortal, creatorId, open);
}

void SampleMusician::OnStart() {
    State::Add("music", [self = Ref(*this)] {
        auto ear = World::FindComponent<PlayerEar>();
        if (!self || !self->voice || !ear) return Json();
        return Json{{"volume", self->voice->GetVolume()},
                    {"cutoff", self->voice->source->lowPassCutoff},
                    {"echo", EnumName(ear->reverbZone->reverbPreset)}};
    });
}

void SampleMusician::OnFrame() {
    // Tried each frame until a PlayerEar exists. Once voice is set, the test fails and no second
    // loop is started.
    if (!voice && World::FindComponent<PlayerEar>())
        voice = AudioManager::Play(piece, transform(), AudioFlag::Loop);
}

void AddRoomSample() {
    Classes::Add<SampleDoor, SampleMusician>();
}

}  // namespace Samples
