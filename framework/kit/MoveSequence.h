#pragma once

#include <deque>

#include "framework/core/space/LineTrack.h"

namespace Module {

// Several motion tracks, one after another.
class MoveSequence : public Object {
public:
    Event<const Vector3&, const Vector3&> onBounce;  // where and in which direction a track ended
    Event<> onComplete;

    void AddItem(Pin<IMoveTrack> track);
    Pin<IMoveTrack> currMove() const { return tracks.empty() ? Pin<IMoveTrack>() : tracks.front(); }
    Vector3 UpdatePosition(float detaTime);
    Vector3 UpdatePosition(float detaTime, const Vector3& endValue);

private:
    void OnTrackEnd();
    bool End();

    std::deque<Pin<IMoveTrack>> tracks;
    Vector3 position;
    bool active = true;
};

}  // namespace Module
