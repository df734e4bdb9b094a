#include "framework/ui/UIModel.h"

#include "framework/core/time/TimeHelper.h"

namespace Module {

void UIModel::UpdateModel() {
    time += TimeHelper::unscaledDeltaTimeIgnorePause();
}

UITweenType UIModel::Invert(UITweenType tweentype) {
    switch (tweentype) {
        case UITweenType::Left:
            return UITweenType::Right;
        case UITweenType::Right:
            return UITweenType::Left;
        case UITweenType::Up:
            return UITweenType::Down;
        case UITweenType::Down:
            return UITweenType::Up;
        default:
            return tweentype;
    }
}

}  // namespace Module
