#pragma once

#include "game/props/PropsCtrl.h"
#include "game/screens/battle/UIInteractionNode.h"

// The layer of a battle screen with the prompts over what can be used nearby.
class HandNodes : public Component {
    LAMPLIT_OBJECT(HandNodes, (Component))

public:
    static constexpr int stepOrder = 10;  // they lie where the eyes have come to see them
    std::vector<Ref<UIInteractionNode>> interNodes;

    void ShowHand(bool show, const Ref<LookPoint>& lookPoint, const PropsCtrl::Told& callback);
    Ref<UIInteractionNode> Nearest(bool isUsable = true) const;  // to where the player looks

    void OnCreated() override { PropsCtrl::onShowLookPoint.Add({this, &HandNodes::ShowHand}); }
    void OnAfterFrame() override;
};
