#include "framework/kit/MoveSequence.h"

namespace Module {

void MoveSequence::AddItem(Pin<IMoveTrack> track) {
    track->onComplete.Add({this, &MoveSequence::OnTrackEnd});
    tracks.push_back(std::move(track));
}

void MoveSequence::OnTrackEnd() {
    Pin<IMoveTrack> ended = tracks.front();
    tracks.pop_front();
    ended->onComplete.Remove({this, &MoveSequence::OnTrackEnd});
    onBounce(ended->position(), ended->direction());
}

bool MoveSequence::End() {
    if (!tracks.empty()) return false;
    if (std::exchange(active, false)) onComplete();
    return true;
}

Vector3 MoveSequence::UpdatePosition(float detaTime) {
    if (End()) return position;
    return position = currMove()->UpdatePosition(detaTime);
}

Vector3 MoveSequence::UpdatePosition(float detaTime, const Vector3& endValue) {
    if (End()) return position;
    return position = currMove()->UpdatePosition(detaTime, endValue);
}

}  // namespace Module
