#pragma once

#include "game/flow/BattleTypes.h"
#include "game/screens/battle/BattleScreen.h"

// The battle screen of levels without a battle: one walks, looks and uses things.
class BlackGameUI : public BattleScreen {
    LAMPLIT_OBJECT(BlackGameUI, (BattleScreen), setBtn)

public:
    Ref<UIBtnBase> setBtn;

    void OnChildStart() override;
    std::string WhyNot(const std::string& control) const override;
    void Say(const std::string& line, const std::string&);
    void StartMove(Vector2, Vector2);
    void RoleMove(Vector2, Vector2, float);
    void StopMove(Vector2, Vector2);
    void OnStartRotate(Vector2, Vector2);
    void OnDragUI(Vector2, Vector2 movement, float);
    void OnStopRotate(Vector2, Vector2);
};
