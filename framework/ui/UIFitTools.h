#pragma once

#include "engine/platform/Device.h"
#include "engine/ui/RectTransform.h"

namespace Module {
using namespace Engine;

// Keep elements out of the strip that a camera notch takes from one side of the screen.

LAMPLIT_DEFINE_ENUM(FitType, Fit_Left, Fit_Right, Fit_Both)
LAMPLIT_DEFINE_ENUM(PosFitType, Pos_Left, Pos_Right)

// Follows the side to which the device is turned.
class UIFitBase : public Component {
    LAMPLIT_OBJECT(UIFitBase, (Component), ratio)

public:
    float ratio = 1;  // of the strip

    void OnStart() override;

protected:
    virtual void Fit(ScreenOrientation orientation) = 0;
    RectTransform& rect() const { return RectTransform::Get(transform()); }
    float strip() const { return (width - safeWidth) * ratio; }
    float safeWidth = 2000, width = 2160;
    Vector2 StartAnchoredPosition, StartSizeDelta;

private:
    void OnScreenOrientationChange(ScreenOrientation orientation);
};

// Gives the element the width that is left.
class UIFitTools : public UIFitBase {
    LAMPLIT_OBJECT(UIFitTools, (UIFitBase), fitType, isStretchAll)

public:
    FitType fitType = FitType::Fit_Left;
    bool isStretchAll = false;  // whatever its anchors

protected:
    void Fit(ScreenOrientation orientation) override;

private:
    bool fillsParent() const {
        Vector2 low = rect().anchorMin(), high = rect().anchorMax();
        return low.x == 0 && low.y == 0 && high.x == 1 && high.y == 1;
    }
};

// Moves it.
class UIFitTools_Pos_Dynamic : public UIFitBase {
    LAMPLIT_OBJECT(UIFitTools_Pos_Dynamic, (UIFitBase), fitType)

public:
    PosFitType fitType = PosFitType::Pos_Left;

protected:
    void Fit(ScreenOrientation orientation) override;
};

// Moves it once, by half of what both sides lose.
class UIFitTools_Pos : public Component {
    LAMPLIT_OBJECT(UIFitTools_Pos, (Component), fitType)

public:
    PosFitType fitType = PosFitType::Pos_Left;
    void OnStart() override;
};

}  // namespace Module
