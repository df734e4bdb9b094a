#pragma once

#include "engine/physics/Physics.h"
#include "framework/core/loading/IPoolObject.h"
#include "game/props/InteractiveObject.h"

// The prompt that the battle screen shows over a point.
class IInteractionNode : public IPoolObject {
public:
    virtual void HideFailTips() = 0;  // what the thing said after its last use
};

// Where something in the level can be used. While the player is close, looks there and nothing stands between
// them, the battle screen shows a prompt: a small light first, and a button within reach.
//     {"name": "Knob", "position": [0.5, 1.1, 0.1], "LookPoint": {}}
class LookPoint : public Component {
    LAMPLIT_OBJECT(LookPoint, (Component), distanceFix, reachFix, forwardShow, needCircle,
                   canInteractiveStation)

public:
    static inline float interDistance = 2.5f,
                        circleDistance = 3.5f;  // metres: of the button (times reachFix), and of any prompt
    static inline float interactiveAngle = 30;  // degrees, to the side

    float distanceFix = 1;                 // times as far
    float reachFix = 1.3f;                 // the button alone: so it is there where one stops before it
    bool forwardShow = false;              // only from the side that it faces
    bool needCircle = true;                // there is a prompt beyond reach, too
    PropsStation canInteractiveStation{};  // a prop must be in all of these

    Ref<InteractiveObject> target;
    Ref<IInteractionNode> uiNode;  // the prompt, while there is one
    bool isLoadNode = false;       // it has been asked for
    bool inCamera = false, isForward = false, isLookAtPlayer = false, isCircle = true;
    float currInterDistance = 0;

    void Init(const Ref<InteractiveObject>& object) { target = object; }
    virtual bool canInteractive() { return target && CanInteractive(); }
    virtual InterActiveStyle interactiveStyle() const {
        return target ? target->interactiveStyle() : InterActiveStyle::None;
    }
    virtual bool isButtonActive() const { return target && target->isButtonActive(); }
    virtual std::string tips() const { return target ? target->tips() : ""; }
    std::string deed() const { return target ? target->deed() : ""; }
    virtual std::string interactiveTips() const { return target ? target->interactiveTips() : ""; }
    std::string question() const { return target ? target->question() : ""; }
    virtual bool Interactive();

    bool isActive() const { return target && target->isActive(); }
    float reach() const { return interDistance * distanceFix * reachFix; }
    bool isInReach() const { return currInterDistance < reach(); }  // wherever he looks
    bool onCircle() const { return needCircle && isCircle; }
    Vector3 position() const { return transform().position(); }
    bool IsInVisiable(float k);  // within reach, or k times that
    // Who stands over something has it before him, wherever he looks; and he looks at it who looks down as
    // far as he can.
    bool IsUnderfoot() const;
    virtual float Aside() const;  // degrees from where the player looks
    bool RayPlayer(const Vector3& eye);
    void OpenInteractionNode();
    void CloseInteractionNode();
    void HideFailTips() {
        if (uiNode) uiNode->HideFailTips();
    }

    void OnFrame() override;
    void OnDisabled() override { CloseInteractionNode(); }

private:
    bool IsAtHand(float k) const;  // who stands right before something looks over it
    bool CanInteractive();
    bool IsOwn(const Collider& collider) const;

    std::array<RaycastHit, 10> hitBuffer;
};
