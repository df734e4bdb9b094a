#pragma once

#include "engine/animation/Director.h"
#include "game/flow/NodeParent.h"
#include "game/props/LookPoint.h"

// Something by which the player gets on in a level: a lamp to rest at, a gate to walk through. Conditions of
// the mission's graph name it by its creatorId: {"predicate": "Intaractive", "arg": ["1"]}. It is always
// there, and counts only while its own node is played. What it opens stays open when that is over.
class WayProp : public Component, public InteractiveObject {
    LAMPLIT_OBJECT(WayProp, (Component), creatorId, lookPoint, reach, opening, tipsKey, asks)

public:
    int creatorId = 0;
    Ref<LookPoint> lookPoint;  // where it can be tapped; absent: whoever comes near and sees it uses it
    float reach = 3;           // metres from the player's eyes, without a point
    Ref<Director> opening;     // plays when its node is over
    std::string tipsKey;       // of what the prompt says
    std::string asks;          // and of the question before it

    bool isActive() const override;
    bool canInteractive() const override { return isActive(); }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool isButtonActive() const override { return isActive(); }
    std::string tips() const override;
    std::string deed() const override;
    std::string interactiveTips() const override { return ""; }
    std::string question() const override;
    SceneObject& gameObject() const override { return sceneObject(); }
    bool Interactive(bool fromMonster) override;

    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;

private:
    bool IsReached() const;
    void Open();

    Ref<NodeParent> node;
    bool isOpen = false;
};
