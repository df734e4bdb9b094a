#pragma once

#include "engine/math/Random.h"
#include "game/flow/IHurtObject.h"

class AttackMonster;
class MonsterPart;

// What is seen of a monster's states and of the blows that it takes. Each frame it reads what is so, and
// nothing can stay behind.
//   a blow            the part that was hit gives way, in the frame of the blow, to where the blow went
//   the last blow     and what it tears off flies
//   a broken guard    its threads snap, as they do at death, come down and hang on it
//   frost, thunder    ice grows on it; it trembles, and sparks run over it
class StateLook : public Component {
    LAMPLIT_OBJECT(StateLook, (Component), end)

public:
    static constexpr int stepOrder = 40;  // over its pose, before the ragdoll

    std::string end = "Thread_snap";  // how its death sounds

    void OnCreated() override;
    void OnAfterFrame() override;
    void OnDisabled() override;

private:
    // A joint on its way back.
    struct Sway {
        Ref<Transform> joint;
        Vector3 axis;  // in the world
        float degrees = 0, time = 0;
        Quaternion posed, left;  // as its animation has it, and as it was left here
    };
    void OnDamage(const Ref<AttackMonster>& who, const Ref<MonsterPart>& part, const Damage& damage);
    void Push(const Ref<Transform>& joint, const Vector3& way, float degrees, bool hangs);
    void Tremble(float seconds);
    void ShowThreads();
    void Light(float strength);

    Ref<AttackMonster> monster;
    Ref<SceneObject> taut, slack, ice, sparks;
    std::vector<Sway> sways;
    Ref<MonsterPart> fatal;  // that the last blow struck
    Vector3 fatalWay;
    Dice dice{1};
    float flash = 0, lit = 0, untilShake = 0, sinceCut = 0;
    bool wasCut = false, wasDead = false;
};
