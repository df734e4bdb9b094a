#pragma once

#include "framework/core/values/Value.h"

namespace Module {

class UIObject;

LAMPLIT_DEFINE_ENUM(UITweenType, None, Fade, Left, Right, Up, Down, Scale)

LAMPLIT_DEFINE_ENUM(OpenFlag,
                    Inorder,   // on top of the others
                    Insertion  // back to where it stands among them, else alone
)

LAMPLIT_DEFINE_ENUM(UIOpenDirection, Forward, Backward, Stay)

// How a screen was opened last, and what happened to it since.
struct UIModel {
    UITweenType tweenType = UITweenType::None;
    OpenFlag flag = OpenFlag::Inorder;
    bool isPopup = false;
    Args args;
    float time = 0;        // seconds since it was opened, pauses included
    Ref<UIObject> lastUI;  // what lay on top before
    int visitCount = 0;
    UIOpenDirection direction = UIOpenDirection::Forward;

    void UpdateModel();
    static UITweenType Invert(UITweenType tweentype);  // the way back
};

}  // namespace Module
