/*
 * Carries a point from a fixed start to an end that may move. Each step adds to the time, finds
 * the point in a frame whose z runs along the way, and lets placement bring it into the world.
 * Reaching the duration raises onComplete once; later steps just return the end.
 */
#include "framework/core/space/LineTrack.h"

#include <cmath>

namespace Module {

LineTrack::LineTrack(const Vector3& fromPoint, const Vector3& endPoint, float time)
    : start(fromPoint),
      end(fromPoint),
      now(fromPoint),
      placement(Matrix::Compose(fromPoint, {}, Vector3::one)),
      duration(std::fabs(time)) {
    ChangeEndValue(endPoint);
}

void LineTrack::ChangeEndValue(const Vector3& endValue) {
    // Equal points give no direction to look along, so the former end and placement stay.
    if (endValue == start) return;
    end = endValue;
    // Measured from the start, not from the present point: 10 metres in 0.5 seconds make 20,
    // however much time has run.
    metresPerSecond = Vector3::Distance(start, end) / duration;
    placement = Matrix::Compose(start, Quaternion::LookRotation(end - start), Vector3::one);
}

Vector3 LineTrack::UpdatePosition(float detaTime) {
    if (!active) return end;
    time += detaTime;
    if (!noEnd && time >= duration) {
        active = false;
        Vector3 reached = end;
        // A handler may drop the last reference to this track; the pin keeps it alive until the
        // call is over.
        Pin<LineTrack> stays(this);
        onComplete();
        return reached;
    }
    // The equation receives the time run and returns a distance along the way, not a fraction of
    // it.
    Vector3 point{0, 0, equation ? equation(time) : time * metresPerSecond};
    if (offset) {
        float period = duration / loop;
        // The offset gets the part of its period that has passed: duration 2 and loop 4 make
        // periods of 0.5, so time 0.6 gives 0.2.
        point += offset(std::fmod(time, period) / period);
    }
    Vector3 before = std::exchange(now, placement.Point(point));
    heading = (now - before).Normalized();
    Vector3 reached = now;
    Pin<LineTrack> stays(this);
    onUpdate(percent());
    return reached;
}

}  // namespace Module
