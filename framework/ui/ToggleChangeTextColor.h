/*
 * Holds the parts and colours of one toggle. ChangeTextColor recolours all of them,
 * ChangeSelectImgColor the background alone.
 */
#pragma once

#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"

namespace Module {
using namespace Engine;

// Colours a toggle's title and background by its state.
class ToggleChangeTextColor : public Component {
    LAMPLIT_OBJECT(ToggleChangeTextColor, (Component), ToggleObj, titleText, defaultImg, selectColor,
                   unSelectColor, unSelectImgColor, isOutLine, selectOutLine, unSelectOutLine,
                   ChangeTextColor)

public:
    Ref<Toggle> ToggleObj;
    Ref<Text> titleText;
    Ref<Image> defaultImg;
    Color selectColor, unSelectColor, unSelectImgColor;
    // Must be set before OnCreated, the one place that fills _outline; turned on later, it changes
    // nothing.
    bool isOutLine = false;
    Color selectOutLine, unSelectOutLine;

    void ChangeTextColor(bool value);
    void ChangeSelectImgColor(bool value);
    void OnCreated() override;

private:
    Ref<Outline> _outline;
};

}  // namespace Module
