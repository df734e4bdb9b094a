#pragma once

#include "engine/object/Callback.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "framework/ui/Bindings.h"
#include "game/flow/BattleTypes.h"

// The ink over everything that a lesson is not about. It lies over all screens and takes every touch;
// controls that are lifted lie over it. The hints stand on it.
class TeachingMaskUI : public Component, public IPointerClick {
    LAMPLIT_OBJECT(TeachingMaskUI, (Component), maskImage)

public:
    static constexpr bool bindsByName = true;
    static constexpr int liftedOrder = 101;  // its own is 100, that of dialogs is higher
    static inline Ref<TeachingMaskUI> Instance;

    Ref<Image> maskImage;

    void OpenMask(bool takesTouches = true);
    void CloseMask();
    void SetAlpha(float alpha);  // gradually
    // On a tap anywhere, or inside the rectangle.
    void AddClickAction(Callback<> action, const Ref<RectTransform>& rect = {});
    void ClearAction();
    bool InRect(Vector2 position) const { return !rect || rect->ContainsScreenPoint(position); }

    void OnCreated() override;
    void OnPointerClick(PointerEvent& event) override;

private:
    Event<> clickRt;
    Ref<RectTransform> rect;
};
