#include "game/screens/battle/HandNodes.h"

#include "framework/core/loading/AssetLoad.h"
#include "game/flow/AboveFlow.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/battle/BattleScreen.h"

void HandNodes::ShowHand(bool show, const Ref<LookPoint>& lookPoint, const PropsCtrl::Told& callback) {
    if (!show) {
        std::erase_if(interNodes, [&](auto& node) { return !node || node->lookPoint == lookPoint; });
        return;
    }
    AssetLoad::LoadSceneObject<UIInteractionNode>(
        "UI/GameUI/UIInteractionNode.prefab", transform(),
        [=, self = Ref(this)](const Ref<UIInteractionNode>& node) {
            if (!self || !node) return;
            if (!lookPoint || !lookPoint->isLoadNode || lookPoint->uiNode)
                return ObjectPool::ReturnToPool(node.Get());  // it came late
            node->transform().localScale({1, 1, 1});
            node->Show(lookPoint);
            self->interNodes.push_back(node);
            if (callback) callback();
        });
}

Ref<UIInteractionNode> HandNodes::Nearest(bool isUsable) const {
    Ref<UIInteractionNode> nearest;
    float least = 0;
    for (auto& node : interNodes) {
        if (!node->lookPoint || !node->sceneObject().activeInHierarchy()) continue;
        if (isUsable && !node->isNear) continue;
        float aside = node->lookPoint->Aside();
        if (!nearest || aside < least) nearest = node, least = aside;
    }
    return nearest;
}

// A finger taps any of them. The key is for one, and only that one names it: none, while it is for a blow.
void HandNodes::OnAfterFrame() {
    for (auto& node : interNodes) node->UpdateNode(AboveFlow::playerCamera());
    auto screen = sceneObject().GetComponentInParent<BattleScreen>();
    auto chosen = screen->WithinReach();
    for (auto& node : interNodes)
        if (node->lookPoint)
            node->ShowStyle(node->isNear && (PlayerInputCtrl::byTouch() || node->btn == chosen));
    if (auto nearest = Nearest())  // no other one lies on its words
        nearest->transform().siblingIndex(transform().childCount() - 1);
    for (auto& node : interNodes)
        for (auto& other : interNodes)
            if (!node->isButton() && other->isButton()) node->MakeWayFor(*other);
}
