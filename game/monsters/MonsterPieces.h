#pragma once

#include "engine/animation/Animator.h"
#include "framework/core/events/EventTools.h"
#include "game/monsters/Monster.h"

// A point of a monster by which eyes can see it.
class MonsterSensorPoint : public AgentSensorPoint {
    LAMPLIT_OBJECT(MonsterSensorPoint, (AgentSensorPoint), monster)

public:
    Ref<Monster> monster;
    bool isSenserable() const override {
        return monster && monster->isAlive() && sceneObject().activeInHierarchy();
    }
};

// Turns as another joint does.
class TwistCheck : public Component {
    LAMPLIT_OBJECT(TwistCheck, (Component), target)

public:
    static constexpr int stepOrder = 10;  // after whoever moves the other one
    Ref<Transform> target;
    void OnAfterFrame() override {
        if (target) transform().localRotation(target->localRotation());
    }
};

// One that doesn't fight: it flees from noises, and from who looks at it for too long.
class EscapeMonster : public Monster {
    LAMPLIT_OBJECT(EscapeMonster, (Monster), seePlayerEscape)

public:
    float seePlayerEscape = 3;  // seconds
    float seePlayerTime = 0;
    bool isEscape = false;

    void Escape();
    void OnHearTarget(const Vector3&, const Args&) override { Escape(); }
    bool OnUpdate() override;

protected:
    void AddCtrl() override;
};

// The old woman of the second mission. Once she has left, she is away for the rest of that night. Whom a
// scene takes away leaves a trace; what else lies there is the level's.
class LiuPo : public Component {
    LAMPLIT_OBJECT(LiuPo, (Component), animator, head, bloodTrace)

public:
    Ref<Animator> animator;
    Ref<Transform> head;
    Ref<SceneObject> bloodTrace;

    void OnCreated() override;
    void OnFrame() override;  // she looks at the player

private:
    void Hide(const std::string&, const Ref<IEventCallback>&) { Leave(goes); }
    void ForceHide() { Leave(bleeds); }
    void Leave(const std::string& how);
    void Vanish(const std::string& how);
    static constexpr const char *goes = "0", *bleeds = "1";  // saved
};
