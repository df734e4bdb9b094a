/*
 * Tints a title, its outline and a background image for the on or off value passed in. Parts that
 * are not assigned are skipped, and the outline is fetched or added once, at creation.
 */
#include "framework/ui/ToggleChangeTextColor.h"

#include "framework/core/objects/ExtendObjects.h"

namespace Module {

void ToggleChangeTextColor::OnCreated() {
    if (isOutLine) _outline = ExtendUtil::AddOrGetComponent<Outline>(sceneObject());
}

void ToggleChangeTextColor::ChangeTextColor(bool value) {
    if (titleText) titleText->color = value ? selectColor : unSelectColor;
    if (isOutLine && _outline) _outline->color = value ? selectOutLine : unSelectOutLine;
    ChangeSelectImgColor(value);
}

void ToggleChangeTextColor::ChangeSelectImgColor(bool value) {
    if (defaultImg) defaultImg->color = value ? Color{1, 1, 1, 1} : unSelectImgColor;
}

}  // namespace Module
