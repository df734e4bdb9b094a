#pragma once

#include "game/data/StoreTables.h"
#include "game/flow/BattleSystem.h"
#include "game/player/weapons/WeaponEntity.h"

// One sword that was drawn.
struct LuckyDrawDataStruct {
    Project::Data::LuckyDrawData luckyDrawData;
    bool isFirstGet = false;  // else the player has it already, and got souls for it

    Ref<WeaponEntity> weapon() const;
    int quality() const;  // 1 to 3; 0 for a weapon that doesn't exist
};

// What the grave promises besides its chances.
struct LotteryRules {
    LAMPLIT_DESCRIBE(LotteryRules, (), beforeDrawTimes, beforeDrawWeaponId, minimumDrawTimes, minimumQuality,
                     guideMustBeWeaponId)
    int beforeDrawTimes = 5, beforeDrawWeaponId = 23002;  // this one comes among the first draws
    int minimumDrawTimes = 10, minimumQuality = 3;        // then one this good at the latest so often
    int guideMustBeWeaponId = 23003;                      // in the lesson
};

// The grave of swords: one ticket, one sword.
class LotteryCtrl : public BattleSystem {
    LAMPLIT_OBJECT(LotteryCtrl, (BattleSystem))

public:
    using Results = std::vector<LuckyDrawDataStruct>;

    static inline std::vector<Project::Data::LuckyDrawData> luckyDrawData;  // what can be drawn
    static void FillPool();
    void StartBattle(EnterNodeType) override { FillPool(); }

    static bool UnEnoughDraw(int times);                           // there are tickets for it
    static Results GetDrawData(int times);                         // by chance alone
    static float Chance(const Project::Data::LuckyDrawData& row);  // 0 to 1

    // Takes the tickets and gives the swords, or does neither: nothing comes back then.
    static Results Draw(int times, const LotteryRules& rules);

    // In how many draws the promised sword comes at the latest, the early one or the good one. 0: that is
    // only counted when the first draws are over.
    struct Promise {
        bool isEarly;
        int draws;
    };
    static Promise NextPromise(const LotteryRules& rules);
    static int GetAddUpQualityTimes();  // most swords of the highest quality in draws that all had one
};
