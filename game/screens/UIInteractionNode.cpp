#include "game/screens/UIInteractionNode.h"

#include "framework/core/ObjectPool.h"
#include "framework/ui/Bindings.h"
#include "framework/ui/UIController.h"
#include "game/screens/AboveScreens.h"

void LookPoint::Reach(bool near, const Told& callback) {
    isNear = near;
    onLookPoint(near, Ref<LookPoint>(this), callback);
    if (!near && uiNode) ObjectPool::ReturnToPool(uiNode.Get());
}

void UIInteractionNode::OnCreated() {
    Bindings::Bind(*this);
    btn->AddListener({this, &UIInteractionNode::Click});
}

void UIInteractionNode::Show(const Ref<LookPoint>& point) {
    lookPoint = point;
    lookPoint->uiNode = Ref<UIInteractionNode>(this);
    tips->SetKey(point->tips);
    key->text = AboveScreens::keyOf ? AboveScreens::keyOf("UIInteractionNode") : "";
    hand->SetActive(key->text.empty());
}

void UIInteractionNode::UpdateNode(const Ref<Camera>& eye) {
    bool isSeen = lookPoint && eye && eye->WorldToScreen(lookPoint->transform().position()).z > 0;
    sceneObject().SetActive(isSeen);
    if (isSeen)
        static_cast<RectTransform&>(transform())
            .anchoredPosition(UIController::Convert3DToUI(eye, lookPoint->transform().position()));
}

void UIInteractionNode::Click() {
    if (lookPoint) lookPoint->onInteractive();
}

void UIInteractionNode::ReturnToPool() {
    if (lookPoint) lookPoint->uiNode = {};
    lookPoint = {};
}
