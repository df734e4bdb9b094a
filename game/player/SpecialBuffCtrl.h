#pragma once

#include "framework/data/ISaveStore.h"
#include "game/flow/BattleSystem.h"

// One of the blessings that a lantern gives for a while.
struct BuffData {
    int index = 0;       // 1 souls count twice, 2 herbs do, 4 the next death ends where it happened
    float deadLine = 0;  // seconds left
    bool isGet = false;
};

// The blessings: their time runs while the level is played, and a death ends them all.
class SpecialBuffCtrl : public BattleSystem, public ISaveStore {
    LAMPLIT_OBJECT(SpecialBuffCtrl, (BattleSystem))

public:
    static constexpr int maxBuffCount = 4;
    static inline std::vector<BuffData> buffDatas;  // of the level under way; empty where there are none

    static bool GetSpaceBuffState();  // whether there is one that could be given
    static bool IsDoubleGetBySoul() { return IsActive(1); }
    static bool IsDoubleGetByHerbs() { return IsActive(2); }
    static bool GetResurgenceBuffStatus() { return IsActive(4); }
    static void Give(int index, float seconds);
    static void ClearBuffData();

    void OnRestart(EnterNodeType enterType) override;
    void OnUpdate() override;
    void ExitBattle(OutGameStation station) override;
    void Save() override;

    std::string localFileName() const override;
    OptionalText localGroup() const override { return "SpecialBuffCtrl"; }
    OptionalText localUid() const override { return "SpecialBuffCtrlData"; }
    std::string GetWriteDate() override;

private:
    static bool IsActive(int index);
    void ReadData();
};
