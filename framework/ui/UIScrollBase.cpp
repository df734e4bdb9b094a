/*
 * Turns pointer events into press, drag and release events for its listeners. Follow opens one
 * record for a finger that counts, OnFrame reports that finger's movement while isDrag is set, and
 * OnEndDrag and OnPointerUp close the drag and mark the finger as lifted. Records are removed in
 * OnFrame, not at the moment of lifting, so handlers that run before the next frame still find
 * them.
 */
#include "framework/ui/UIScrollBase.h"

#include "framework/core/time/TimeHelper.h"

namespace Module {

UIScrollBase::PointInfo* UIScrollBase::Find(const PointerEvent& event) {
    auto found = std::find_if(pointInfo.begin(), pointInfo.end(),
                              [&](auto& info) { return info.pointer.Get() == &event; });
    return found == pointInfo.end() ? nullptr : &*found;
}

// A finger that hasn't moved gives the zero vector instead of a division by zero. From (0, 0) to
// (3, 4) the length is 5 and the result (0.6, 0.8).
static Vector2 Direction(Vector2 from, Vector2 to) {
    Vector2 way = to - from;
    float length = way.Length();
    return length > 0 ? way / length : Vector2();
}

bool UIScrollBase::Follow(PointerEvent& event) {
    // Carries out the clearing that Stop put off, so that a press arriving before the next OnFrame
    // isn't refused because of fingers already ended.
    if (std::exchange(disableClear, false)) pointInfo.clear();
    if (Find(event)) return true;
    if (!pointInfo.empty() && !isMutiTouch) return false;
    PointInfo info;
    info.pointer = event;
    info.lastPos = event.position;
    pointInfo.push_back(info);
    return true;
}

void UIScrollBase::OnPointerDown(PointerEvent& event) {
    Follow(event);
    onDragPrepare(event.position);
    isDrag = true;
}

void UIScrollBase::OnBeginDrag(PointerEvent& event) {
    if (auto* info = Find(event)) onDragDown(event.position, Direction(info->lastPos, event.position));
}

void UIScrollBase::OnEndDrag(PointerEvent& event) {
    auto* info = Find(event);
    if (!info) return;
    isDrag = false;
    // Must be computed before lastPos is overwritten below, or it would be zero.
    Vector2 direction = Direction(info->lastPos, event.position);
    info->time = 0;
    info->isPointing = false;
    info->lastPos = event.position;
    onDragUp(event.position, direction);
}

void UIScrollBase::OnPointerUp(PointerEvent& event) {
    auto* info = Find(event);
    if (!info) return;
    info->lifted = true;
    onPointUp(event.position);
}

void UIScrollBase::OnFrame() {
    if (std::exchange(disableClear, false)) pointInfo.clear();
    if (isDrag) {
        for (size_t i = 0; i < pointInfo.size(); i++) {  // a listener may stop it
            auto& info = pointInfo[i];
            if (!info.isPointing || !info.pointer) continue;
            // Unscaled time, so the seconds told to listeners don't depend on the game's time
            // scale.
            info.time += TimeHelper::unscaledDeltaTimeIgnorePause();
            Vector2 now = info.pointer->position, movement = now - info.lastPos;
            // Stored before the listeners hear of it. A finger going from (100, 50) to (104, 50)
            // gives the movement (4, 0), and (0, 0) in the next frame if it rests.
            info.lastPos = now;
            onDrag(now, movement, info.time);
        }
    }
    std::erase_if(pointInfo, [](auto& info) { return info.lifted || !info.pointer; });
}

void UIScrollBase::TellEnd() {
    onDragUp({}, {});
    onPointUp({});
}

void UIScrollBase::Stop() {
    if (pointInfo.empty()) return;
    TellEnd();
    // Clearing here would invalidate the record that OnFrame holds when a drag listener calls
    // Stop, so the list is emptied at the next Follow or OnFrame.
    disableClear = true;
}

void UIScrollBase::OnApplicationPause(bool paused) {
    if (!paused) return;
    TellEnd();
    pointInfo.clear();
}

void UIScrollBase::OnDestroyed() {
    onDragPrepare.Clear();
    onPointUp.Clear();
    onDragDown.Clear();
    onDragUp.Clear();
    onDrag.Clear();
}

}  // namespace Module
