#pragma once

#include <functional>
#include <map>

#include "framework/core/loading/AssetLoad.h"
#include "game/flow/BattleSystem.h"
#include "game/monsters/MonsterCreator.h"

// All monsters of a level. Noises reach their ears through it.
class MonsterCtrl : public BattleSystem, public IMonsterCtrl {
    LAMPLIT_OBJECT(MonsterCtrl, (BattleSystem))

public:
    Pin<MonsterConfig> levelConfig;
    std::vector<Ref<MonsterCreator>> exitMonster;  // the spawners there were when the node was entered
    int DeadMonster = 0;                           // killed in this run
    double heavyBlowAt = -100;                     // seconds of the game, when one was last announced

    std::vector<Ref<IMonster>> monsters() const override;
    int GetMonsterProperty(MonsterType type);  // who makes way for whom: the lower goes first
    void ResetMonster() override;
    void ResetMonster(const std::function<bool(MonsterCreator&)>& predicate);
    void ClearStage() override;
    void TrySensorMonster(const Monster& sensor, float radius);  // one that fights calls the others
    void TrySensorMonster(SensorMonsterType type, const Vector3& point, float radius) override;
    Ref<Monster> GetNeaMonster(const Vector3& point) const;

    std::vector<Ref<AttackMonster>> fighters() const;  // that live
    Ref<AttackMonster> boss();                         // that fights; absent while none does
    void ChangeBoss() { _boss = nullptr; }

    void BattlePrepare(EnterNodeType type) override;
    void OnRestart(EnterNodeType type) override;
    void OnNodeEnter(NodeBase& node, EnterNodeType type) override;
    void OnPlayerDead() override { ResetMonster(); }
    void OnPause() override;
    void OnTaskResult(bool result) override;
    void Save() override;

private:
    std::map<MonsterType, int> navProperty;
    Ref<AttackMonster> _boss;
};
