#pragma once

#include "game/data/MonsterTables.h"
#include "game/flow/BattleSystem.h"
#include "game/monsters/Monster.h"

enum class MonsterAtlasStation { NotUnlocked, Unlock };  // stored

// A kind of monster, as the player knows it.
class MonsterAtlas : public Object {
public:
    const char* ClassName() const override { return "MonsterAtlas"; }
    MonsterAtlas(Project::Data::AtlasData row, MonsterAtlasStation station)
        : dbData(std::move(row)), station(station) {}
    const Project::Data::AtlasData dbData;
    MonsterAtlasStation station;

    bool isUnlocked() const { return station == MonsterAtlasStation::Unlock; }
    int kills() const;
    bool Covers(int monsterId) const;  // a row of MonsterData
};

// What the player has learnt of monsters by killing them.
class MonsterAtlasCtrl : public BattleSystem {
    LAMPLIT_OBJECT(MonsterAtlasCtrl, (BattleSystem), initMonsterAtlas)

public:
    Pin<RunTimeAction> initMonsterAtlas;
    std::vector<Pin<MonsterAtlas>> monsterAtlas;
    static inline Event<const Ref<MonsterAtlas>&> onUnlock;  // a page can be read from now on

    void GetMonsterAtlas(const Ref<MonsterAtlas>& page);  // unlocks it
    Ref<MonsterAtlas> GetMonsterAtlasData(int id) const;
    Ref<MonsterAtlas> MonsterIDGetMonsterAtlasData(int monsterId) const;
    bool GetMonsterAtlasStation(int id) const;
    bool MonsterIDGetMonsterAtlasStation(int monsterId) const;

    void StartBattle(EnterNodeType) override;
    void OnRestart(EnterNodeType) override;

private:
    void Begin();
    void OnMonsterDead(const Ref<Monster>& monster, const Ref<MonsterPart>&, DeadType, const Damage&);
};
