/*
 * Shows a prompt for one LookPoint, keeps it over that point on the screen and passes a click on
 * to it. Show links node and point both ways, UpdateNode places the node, and ReturnToPool undoes
 * both links.
 */
#include "game/screens/UIInteractionNode.h"

#include "framework/ui/UIController.h"
#include "game/screens/PlayerInputCtrl.h"

void UIInteractionNode::OnCreated() {
    btn->AddListener({this, &UIInteractionNode::Click});
}

void UIInteractionNode::Show(const Ref<LookPoint>& point) {
    lookPoint = point;
    // The point must exist here. It holds the node until ReturnToPool.
    lookPoint->uiNode = Ref<Component>(this);
    tips->SetKey(point->tips);
    // keyOf may be unset; then, or without a key name, the hand is shown instead.
    key->text = PlayerInputCtrl::keyOf ? PlayerInputCtrl::keyOf("UIInteractionNode") : "";
    hand->SetActive(key->text.empty());
}

void UIInteractionNode::UpdateNode(const Ref<Camera>& eye) {
    bool isSeen = lookPoint && eye && eye->WorldToScreen(lookPoint->transform().position()).z > 0;
    sceneObject().SetActive(isSeen);
    // A point behind the camera would still project somewhere, so no place is worked out for it.
    if (isSeen)
        static_cast<RectTransform&>(transform())
            .anchoredPosition(UIController::Convert3DToUI(eye, lookPoint->transform().position()));
}

void UIInteractionNode::Click() {
    if (lookPoint) lookPoint->onInteractive();
}

void UIInteractionNode::ReturnToPool() {
    // The point is told first, while the link to it still exists.
    if (lookPoint) lookPoint->uiNode = {};
    lookPoint = {};
}
