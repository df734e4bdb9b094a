#pragma once

#include "framework/ui/UIBtnBase.h"
#include "game/flow/BattleTypes.h"

// The key for things is for blows first: silent ones, and executions. Whoever presses it a moment before one
// is offered has it, and whoever is a moment late uses nothing else by it.
class TakedownKey : public Component {
    LAMPLIT_OBJECT(TakedownKey, (Component), assNode, excuteNode)

public:
    static constexpr bool bindsByName = true;
    Ref<SceneObject> assNode, excuteNode;  // with the buttons of either kind

    Ref<UIBtnBase> Offered() const;  // of several the one that he looks at
    bool isLate() const;             // it has just gone
    void Remember();                 // a press for which there was nothing
    // Why there is no blow, as the key of a text; else what is said of things.
    std::string WhyNot(bool isFight, const std::string& ofThings) const;
    void OnAfterFrame() override;

private:
    double asked = -100, offered = -100;  // when last
};
