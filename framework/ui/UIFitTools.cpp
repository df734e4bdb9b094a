#include "framework/ui/UIFitTools.h"

#include "framework/core/events/EventKeys.h"
#include "framework/ui/RootCanvas.h"

namespace Module {

void UIFitBase::OnStart() {
    if (auto& canvas = RootCanvas::Instance) {
        safeWidth = canvas->SafeWidth;
        width = canvas->Width;
    }
    StartAnchoredPosition = rect().anchoredPosition();
    StartSizeDelta = rect().sizeDelta();
    Fit(Device::orientation());
    EventCenter::Register(Events::ScreenOrientationChange, {this, &UIFitBase::OnScreenOrientationChange});
}

void UIFitBase::OnScreenOrientationChange(ScreenOrientation orientation) {
    Fit(orientation);
}

void UIFitTools::Fit(ScreenOrientation orientation) {
    bool right = orientation == ScreenOrientation::LandscapeRight;
    if (!right && orientation != ScreenOrientation::LandscapeLeft) return;
    bool avoids = fitType != (right ? FitType::Fit_Left : FitType::Fit_Right);
    if (isStretchAll || (fillsParent())) {
        rect().offsetMin({});
        rect().offsetMax({});
        if (avoids && right) rect().offsetMax({-strip(), 0});
        if (avoids && !right) rect().offsetMin({strip(), 0});
    } else {
        rect().sizeDelta(StartSizeDelta);
        rect().anchoredPosition(StartAnchoredPosition);
        if (!avoids) return;
        rect().sizeDelta({safeWidth, StartSizeDelta.y});
        rect().anchoredPosition(StartAnchoredPosition +
                                Vector2{(width - safeWidth) * (right ? -0.5f : 0.5f), 0});
    }
}

void UIFitTools_Pos_Dynamic::Fit(ScreenOrientation orientation) {
    bool right = orientation == ScreenOrientation::LandscapeRight;
    if (!right && orientation != ScreenOrientation::LandscapeLeft) return;
    bool avoids = fitType == (right ? PosFitType::Pos_Right : PosFitType::Pos_Left);
    float shift = avoids ? (right ? -strip() : strip()) : 0;
    rect().anchoredPosition({StartAnchoredPosition.x + shift, rect().anchoredPosition().y});
}

void UIFitTools_Pos::OnStart() {
    auto& canvas = RootCanvas::Instance;
    if (!canvas) return;
    float inwards = (canvas->Width - canvas->SafeWidth) * 0.5f;
    auto& rect = RectTransform::Get(transform());
    bool stretched = rect.anchorMin().x != rect.anchorMax().x, left = fitType == PosFitType::Pos_Left;
    if (!stretched)
        rect.anchoredPosition(rect.anchoredPosition() + Vector2{left ? inwards : -inwards, 0});
    else if (left)
        rect.offsetMin(rect.offsetMin() + Vector2{inwards, 0});
    else
        rect.offsetMax(rect.offsetMax() - Vector2{inwards, 0});
}

}  // namespace Module
