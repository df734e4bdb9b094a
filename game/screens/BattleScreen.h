#pragma once

#include "engine/ui/Canvas.h"
#include "framework/ui/UIBtnBase.h"
#include "game/screens/DynamicJoystick.h"
#include "game/screens/battle/HandNodes.h"

// What one plays a level on, whether there is somebody to fight or not: a stick to walk by, the rest of the
// screen to look around, and prompts over what can be used.
class BattleScreen : public UIViewBase {
    LAMPLIT_OBJECT(BattleScreen, (UIViewBase), leftJoyStick, rightJoyStick, uiCanvas, handNode)

public:
    Ref<DynamicJoystick> leftJoyStick;  // moves
    Ref<UIScrollBase> rightJoyStick;    // looks
    Ref<CanvasGroup> uiCanvas;
    Ref<HandNodes> handNode;

    // Its parts move when something happens, not when it is opened or covered.
    void EnterAnimator(std::function<void()> finish) override { finish(); }
    void ExitAnimator(std::function<void()> finish) override { finish(); }
    virtual void InterfaceBtn();  // uses what is nearest to the middle of the picture
};
