#pragma once

#include "engine/render/Camera.h"
#include "framework/core/IPoolObject.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/UIBtnBase.h"
#include "game/props/LookPoint.h"

// The prompt over something that can be used: a strip of paper with a vermilion seal.
class UIInteractionNode : public Component, public IPoolObject {
    LAMPLIT_OBJECT(UIInteractionNode, (Component), btn, tips, hand, key)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> btn;
    Ref<Label> tips;
    Ref<SceneObject> hand;  // on the seal, or the key that does it
    Ref<Text> key;
    Ref<LookPoint> lookPoint;

    void Show(const Ref<LookPoint>& point);
    void UpdateNode(const Ref<Camera>& eye);  // over its point; hidden while that lies behind the player
    void Click();
    void ReturnToPool() override;
    void OnCreated() override;
};
