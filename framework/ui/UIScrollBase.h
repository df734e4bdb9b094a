#pragma once

#include "engine/ui/Pointer.h"
#include "framework/ui/ButtonConfig.h"

namespace Module {

// A rectangle that feels fingers: the look pad, the attack pad, a model that is turned. Places and movements
// are in pixels of the screen.
class UIScrollBase : public Component,
                     public IPointerDown,
                     public IPointerUp,
                     public IBeginDrag,
                     public IDrag,
                     public IEndDrag,
                     public IButtonConfig {
    LAMPLIT_OBJECT(UIScrollBase, (Component), isMutiTouch, _config)

public:
    static constexpr int stepOrder = -10;  // before what it moves

    bool isMutiTouch = false;  // more than one finger at a time
    ButtonConfig _config;
    const ButtonConfig& config() const override { return _config; }

    virtual void OnActive(bool active) { sceneObject().SetActive(active && _config.isAllowed()); }
    void Stop();  // as if all fingers were lifted

    // At each press: its place.
    template <class... Bound>
    void AddDragPrepare(Callback<Vector2, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        Add(onDragPrepare, std::move(callBack), bound...);
    }
    void RemoveDragPrepare(const Callback<Vector2>& callBack) { onDragPrepare.Remove(callBack); }
    template <class... Bound>
    void AddPointUp(Callback<Vector2, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        Add(onPointUp, std::move(callBack), bound...);
    }
    // When a drag begins and ends: its place and its direction.
    template <class... Bound>
    void AddDragDown(Callback<Vector2, Vector2, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        Add(onDragDown, std::move(callBack), bound...);
    }
    void RemoveDragDown(const Callback<Vector2, Vector2>& callBack) { onDragDown.Remove(callBack); }
    void ClearDragDown() { onDragDown.Clear(); }
    template <class... Bound>
    void AddDragUp(Callback<Vector2, Vector2, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        Add(onDragUp, std::move(callBack), bound...);
    }
    void RemoveDragUp(const Callback<Vector2, Vector2>& callBack) { onDragUp.Remove(callBack); }
    void ClearDragUp() { onDragUp.Clear(); }
    // In every frame of a finger, resting ones too: its place, its movement since the last frame, the seconds
    // so far.
    template <class... Bound>
    void AddDrag(Callback<Vector2, Vector2, float, std::type_identity_t<Bound>...> callBack, Bound... bound) {
        Add(onDrag, std::move(callBack), bound...);
    }
    void RemoveDrag(const Callback<Vector2, Vector2, float>& callBack) { onDrag.Remove(callBack); }
    void ClearDrag() { onDrag.Clear(); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent&) override {}  // told each frame
    void OnEndDrag(PointerEvent& event) override;
    void OnFrame() override;
    void OnDisabled() override { Stop(); }
    void OnApplicationPause(bool paused) override;
    void OnDestroyed() override;

protected:
    // Whether this finger counts: others that come down meanwhile don't, unless it takes many.
    bool Follows(const PointerEvent& event) { return Find(event); }
    bool Follow(PointerEvent& event);  // from now on, if it counts
    bool isHeld() const { return !pointInfo.empty(); }

    Event<Vector2> onDragPrepare, onPointUp;
    bool isDrag = false;  // tells of its fingers in each frame

private:
    struct PointInfo {
        Ref<PointerEvent> pointer;
        float time = 0;
        bool isPointing = true, lifted = false;
        Vector2 lastPos;
    };
    PointInfo* Find(const PointerEvent& event);
    void TellEnd();

    template <class... Told, class... Bound>
    static void Add(Event<Told...>& event, Callback<Told..., Bound...> callBack, Bound... bound) {
        if constexpr (sizeof...(Bound) == 0)
            event.Add(std::move(callBack));
        else
            event.Add([=](Told... told) { callBack(told..., bound...); });
    }

    Event<Vector2, Vector2> onDragDown, onDragUp;
    Event<Vector2, Vector2, float> onDrag;
    std::vector<PointInfo> pointInfo;  // in the order in which they came
    bool disableClear = false;
};

}  // namespace Module
