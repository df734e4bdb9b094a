// How screens come and go: the transitions of UIObject.
#include "framework/core/events/EventKeys.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/run/GameDebug.h"
#include "framework/ui/UICommpont.h"
#include "framework/ui/UIController.h"
#include "framework/ui/UIViewBase.h"

namespace Module {

// Any running transition is killed first, so that it can't go on moving the view after Straighten
// has reset it. When TweenUI yields nothing, the result is null, the callback hears nothing and no
// shield is raised.
Ref<Tween> UIObject::JustOpen(UITweenType tweenType, std::function<void(bool)> callback) {
    if (uiTweener) uiTweener->Kill();
    Straighten();  // it may have been on its way out
    isVisiable(true);
    UIController::SortUI();
    uiTweener = TweenUI(tweenType, OpenOrClose::Open);
    if (!uiTweener) return nullptr;
    Shield(true);
    // The pin keeps this screen alive for as long as the tween holds the handler.
    uiTweener->OnComplete([=, self = Pin<UIObject>(this)] {
        self->Shield(false);
        self->Tell("OnOpenComplete", [](UIViewBase& view) { view.OnOpenComplete(); });
        self->Dispatch(Events::UIOpenComplete);
        self->OnOpenComplete(tweenType);
        // Cleared before the callback, so a listener that the callback adds waits for the next
        // opening.
        self->OnOpenComplete.Clear();
        callback(true);
    });
    // The callback may start another transition and replace uiTweener; the caller still gets the
    // tween begun here.
    Ref<Tween> tween = uiTweener;
    callback(false);
    return tween;
}

Ref<Tween> UIObject::JustClose(UITweenType tweenType, std::function<void(bool)> callback) {
    if (uiTweener) uiTweener->Kill();
    // The start of closing is told before the tween is made, so it is heard even when there is no
    // tween and the view is hidden or destroyed at once.
    Dispatch(Events::UICloseStart);
    Tell("OnCloseStart", [](UIViewBase& view) { view.OnCloseStart(); });
    Dispatch(Events::Event_CloseUI);
    uiTweener = TweenUI(tweenType, OpenOrClose::Close);
    if (!uiTweener) {
        HideOrDestroy();
        return nullptr;
    }
    Shield(true);
    uiTweener->OnComplete([=, self = Pin<UIObject>(this)] {
        UIController::SortUI();
        self->Tell("OnCloseComplete", [](UIViewBase& view) { view.OnCloseComplete(); });
        self->OnCloseComplete(tweenType);
        // UISequence asks for its next screen from within this event, while this view is not yet
        // hidden. Unlike OnCloseComplete, the event isn't cleared, so its listeners must remove
        // themselves.
        self->onSequenceComplete(tweenType);
        self->OnCloseComplete.Clear();
        // Comes after the listeners, who can still use the view, and before the callback, which
        // finds it hidden or gone.
        self->HideOrDestroy();
        callback(true);
    });
    Ref<Tween> tween = uiTweener;
    callback(false);
    return tween;
}

// Puts the view into its starting pose and returns the tween to the final one; closing swaps the
// two. Returns null without a view or for a type not handled here.
Ref<Tween> UIObject::TweenUI(UITweenType tweenType, OpenOrClose state) {
    if (!_mViewBase) {
        GameDebug::LogError("View尚未加载");
        return nullptr;
    }
    Transform& view = _mViewBase->transform();
    bool opens = state == OpenOrClose::Open;
    // A value that was set wins even when it is 0; the view's own counts only while none was set.
    float duration = setInterval.value_or(_mViewBase->tweenInterval);
    Tween* tween = nullptr;
    // With an anchor at (-800, 0, 5), opening starts at (-800, 0, 0) and ends at the origin, and
    // closing runs the other way. Without an anchor both ends are the origin, so nothing moves but
    // the tween still runs its time.
    auto slide = [&](const Ref<Transform>& anchor) {
        Vector3 side = anchor ? anchor->localPosition() : Vector3();
        side.z = 0;
        view.localPosition(opens ? side : Vector3());
        tween = &Tweens::MoveLocal(view, opens ? Vector3() : side, duration);
    };
    switch (tweenType) {
        case UITweenType::None:
            // Of zero length, yet a real tween, so completion goes the same way as for the other
            // types. A delay still applies.
            tween = &Tweens::Scale(view, Vector3::one, 0);
            break;
        case UITweenType::Fade: {
            Ref<CanvasGroup> group = ExtendUtil::AddOrGetComponent<CanvasGroup>(view.sceneObject());
            group->alpha = opens ? 0 : 1;
            tween = &group->FadeTo(opens ? 1 : 0, duration);
            break;
        }
        case UITweenType::Left:
            slide(UICommpont::Left());
            break;
        case UITweenType::Right:
            slide(UICommpont::Right());
            break;
        case UITweenType::Up:
            slide(UICommpont::Up());
            break;
        case UITweenType::Down:
            slide(UICommpont::Down());
            break;
        case UITweenType::Scale:
            view.localScale(Vector3::one * (opens ? 0.0f : 1.0f));
            tween = &Tweens::Scale(view, Vector3::one * (opens ? 1.0f : 0.0f), duration);
            break;
        default:
            return nullptr;
    }
    if (tweenType != UITweenType::None) tween->SetEase(_mViewBase->tweenCurve);
    tween->Delay(setDelay.value_or(_mViewBase->delay)).Unscaled().Id(*this).With(view);
    return *tween;
}

// Undoes what a closing leaves behind: alpha 0 after Fade, scale 0 after Scale, an offset after a
// slide. Each kind must be reset, because the next opening may use another type and would leave
// the rest as it was.
void UIObject::Straighten() {
    if (!_mViewBase) return;
    if (auto group = _mViewBase->sceneObject().GetComponent<CanvasGroup>()) group->alpha = 1;
    _mViewBase->transform().localScale(Vector3::one);
    _mViewBase->transform().localPosition({});
}

void UIObject::HideOrDestroy() {
    // Also taken when the view is already gone. A view that is kept is straightened and freed of
    // its shield, ready to be shown again.
    if (!_mViewBase || _mViewBase->destroyViewOnClose) return Destroy();
    Shield(false);
    Straighten();
    isVisiable(false);
}

// A screen that is coming or going takes no touches, though the next request may already run.
void UIObject::Shield(bool up) {
    if (!_mViewBase) return;
    Transform& view = _mViewBase->transform();
    Transform* over = view.Find(shield);
    // Made when first raised and then reused; lowering one that was never made does nothing.
    if (!over) {
        if (!up) return;
        auto& object = SceneObject::Create<RectTransform>(shield, &view.sceneObject());
        // Fully transparent, so it catches touches without being seen.
        object.AddComponent<Image>().color = {0, 0, 0, 0};
        over = &object.transform();
        RectTransform::Get(*over).Fasten(Hold::Fill);
        RectTransform::Get(*over).sizeDelta({});
    }
    // The last sibling lies on top. This is repeated at each call because the view may have gained
    // children since: with five, the shield goes to index 4.
    over->siblingIndex(view.childCount() - 1);
    over->sceneObject().SetActive(up);
}

}  // namespace Module
