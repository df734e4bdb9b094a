#pragma once

#include "framework/ui/UIBtnBase.h"
#include "game/flow/BattleTypes.h"
#include "game/screens/DynamicJoystick.h"

// The battle screen of levels without a battle: one walks, looks and uses things.
class BlackGameUI : public UIViewBase {
    LAMPLIT_OBJECT(BlackGameUI, (UIViewBase), leftJoyStick, rightJoyStick, setBtn)

public:
    Ref<DynamicJoystick> leftJoyStick;
    Ref<UIScrollBase> rightJoyStick;
    Ref<UIBtnBase> setBtn;

    void OnChildStart() override;
    void StartMove(Vector2, Vector2);
    void RoleMove(Vector2, Vector2, float);
    void StopMove(Vector2, Vector2);
    void OnStartRotate(Vector2, Vector2);
    void OnDragUI(Vector2, Vector2 movement, float);
    void OnStopRotate(Vector2, Vector2);
};
