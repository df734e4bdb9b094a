#pragma once

#include "engine/math/Matrix.h"
#include "engine/object/Callback.h"
#include "framework/core/space/Line.h"
#include "framework/core/space/TrackOffset.h"

namespace Module {

// Moves a point over time; its owner steps it.
class IMoveTrack : public Object {
public:
    virtual Vector3 position() const = 0;   // of the latest step
    virtual Vector3 direction() const = 0;  // of its movement
    virtual bool isActive() const = 0;
    virtual Vector3 UpdatePosition(float detaTime) = 0;
    virtual void ChangeEndValue(const Vector3& endValue) = 0;
    Vector3 UpdatePosition(float detaTime, const Vector3& endValue) {
        ChangeEndValue(endValue);
        return UpdatePosition(detaTime);
    }

    float loop = 1;       // periods of the offset on the whole way
    bool noEnd = false;   // runs until its owner drops it
    IEquation equation;   // the way covered over time; evenly without one
    ITrackOffset offset;  // the bend of the way; straight without one
    Event<> onComplete;
};

// From a start to an end, which may move meanwhile:  track = New<LineTrack>(from, to, 0.5f);
class LineTrack : public IMoveTrack {
public:
    LineTrack(const Vector3& fromPoint, const Vector3& endPoint, float time);
    LineTrack(const Line& line, float time) : LineTrack(line.from, line.to, time) {}
    LineTrack(const Vector3& fromPoint, float time) : LineTrack(fromPoint, fromPoint, time) {}

    using IMoveTrack::UpdatePosition;
    Vector3 UpdatePosition(float detaTime) override;
    void ChangeEndValue(const Vector3& endValue) override;  // the start itself changes nothing

    Vector3 position() const override { return now; }
    Vector3 direction() const override { return heading; }
    bool isActive() const override { return active; }
    const Vector3& fromPoint() const { return start; }
    const Vector3& endPoint() const { return end; }
    float duation() const { return duration; }
    float speed() const { return metresPerSecond; }
    float percent() const { return noEnd ? 0 : time / duration; }

    float time = 0;         // run so far
    Event<float> onUpdate;  // with the part of the time that has passed

private:
    const Vector3 start;
    Vector3 end, now, heading;
    Matrix placement;  // z along the way, y up
    const float duration;
    float metresPerSecond = 0;
    bool active = true;
};

}  // namespace Module
