#pragma once

#include "game/monsters/types/EliteMonster.h"

// Kinds of monsters that behave differently from others. What they look like, what they can do and how strong
// they are stands in their folders, and most are an AttackMonster like any other.
namespace MT {

class QingBody : public AttackMonster {
    LAMPLIT_OBJECT(QingBody, (AttackMonster))

public:
    float moveSpeed() const override;
};

// Asleep it is nothing but a pot. It shatters when it dies.
class WalkTeapot : public AttackMonster {
    LAMPLIT_OBJECT(WalkTeapot, (AttackMonster), zhengti, ob, smoke, ear, _canAddParalysis)

public:
    std::vector<Ref<SceneObject>> zhengti;  // what is seen of the whole one
    Ref<SceneObject> ob;                    // and of its pieces
    Ref<SceneObject> smoke;                 // while it runs
    Ref<SceneObject> ear;                   // where one listens to it while it sleeps
    bool _canAddParalysis = false;

    void SwitchSuipian(bool whole);
    void Idle(int type) override;
    MonsterIdleStatus WakeUpFromSleep(CompleteCall callback) override;
    bool SwitchMoveStyle(MoveStyle style) override;
    void BackToBornState() override;
    bool Exc(const Damage& damage) override;
    bool OnDead(const Ref<ITarget>& part, DeadType type, const Damage& damage) override;
    bool canAddParalysis() const override { return _canAddParalysis && AttackMonster::canAddParalysis(); }
    Ref<Transform> assPoint() const override {  // asleep it is only a pot
        return idleStatus() == MonsterIdleStatus::Sleep ? Ref<Transform>() : AttackMonster::assPoint();
    }

private:
    void ShowLimbs(bool shown);
};

class EliteWaterMonkey : public EliteMonster {
    LAMPLIT_OBJECT(EliteWaterMonkey, (EliteMonster))

public:
    void PlayBornAnimation(CompleteCall callback) override;
};

// Nothing reaches it before it has got up.
class EliteQingBody : public EliteMonster {
    LAMPLIT_OBJECT(EliteQingBody, (EliteMonster))

public:
    bool canHurt() const override;
};

class WhiteNoCommon : public EliteMonster {
    LAMPLIT_OBJECT(WhiteNoCommon, (EliteMonster))

public:
    bool Alarm() override;
};

// As long as he is fog nothing hurts him.
class BlackNoCommon : public EliteMonster {
    LAMPLIT_OBJECT(BlackNoCommon, (EliteMonster))

public:
    bool isFog() const;
    bool canHurt() const override { return !isFog() && EliteMonster::canHurt(); }
    bool canAddParalysis() const override;
    void PlayBornAnimation(CompleteCall callback) override;
};

class KillFishMan : public Boss {
    LAMPLIT_OBJECT(KillFishMan, (Boss))
};

class LiuSon : public Boss {
    LAMPLIT_OBJECT(LiuSon, (Boss))
};

// Lady Liu. In her second form she takes the bodies of others, and comes back from each.
class GhostLiu : public Boss {
    LAMPLIT_OBJECT(GhostLiu, (Boss))
};

class GhostLiu2 : public Boss {
    LAMPLIT_OBJECT(GhostLiu2, (Boss))

public:
    int index = 0;  // of the body that she takes next

    void ReduceTili(const Ref<IMonsterActiveSkill>&) override {}  // her skills pay when they begin
    void BackToBornState() override;
    void OnEnabled() override;
};

class GhostLiu3 : public KillFishMan {
    LAMPLIT_OBJECT(GhostLiu3, (KillFishMan))

public:
    void BackToBornState() override;
};

class GhostLiu4 : public LiuSon {
    LAMPLIT_OBJECT(GhostLiu4, (LiuSon))

public:
    using LiuSon::OnHurt;
    void OnHurt(Damage) override {}  // fire that clings to him does no harm
    void BackToBornState() override;
};

}  // namespace MT

// Its steps are heard: the events of the clips by which it goes.
class MonsterSteps : public Component {
    LAMPLIT_OBJECT(MonsterSteps, (Component), sound, clips, leastWeight)

public:
    std::string sound;
    std::vector<std::string> clips{"Walk"};
    float leastWeight = 0;  // of a clip in its blend, above which it counts

    void OnCreated() override;

private:
    void OnStep(const AnimationEvent& event, int);
};

void AddMonsterKinds();
