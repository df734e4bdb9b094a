#pragma once

#include <array>

#include "game/flow/BattleSystem.h"
#include "game/growth/alchemy/AlchemyEntity.h"
#include "game/player/IAttributeSource.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/progression/GameService.h"

// The furnace, and the pills that work on the player: one at a time in each slot, for some minutes of the
// level.
class AlchemyCtrl : public BattleSystem, public IAttributeSource, public IFurnace, public IAlchemyDrugs {
    LAMPLIT_OBJECT(AlchemyCtrl, (BattleSystem), initAlchemy)

public:
    // The slots: energy returns, attack, harm taken, health, energy, stamina, revival, the way to a lantern.
    enum DanYaoBuff { HX = 1, ZS, JS, QX, NL, TL, FH, CS };
    struct DanYaoBuffConfig {
        bool isActive = false;
        float time = 0;  // seconds left
        int danYaoBuffType = 0;
        Ref<AlchemyEntity> alchemyEntity;  // that works in it
    };

    Pin<RunTimeAction> initAlchemy;
    std::vector<Ref<AlchemyEntity>> alchemyList;  // in the order of the table
    std::array<DanYaoBuffConfig, 8> DanYaoBuffConfigs;

    AlchemyCtrl();
    DanYaoBuffConfig& SlotOf(const AlchemyEntity& pill);
    void UseAlchemyDrug(const Ref<AlchemyEntity>& pill);
    void Stop(DanYaoBuffConfig& slot);
    void ResterAlchemyBuff();  // none works any more
    bool isHaveAlchemyActive() const override;
    bool GetMakeAlchemyState() const;  // something can be made right now

    // The ingredients become a pill, or as many as an advertisement gives. Gives how many; 0 when something
    // lacks.
    int Make(const Ref<AlchemyEntity>& pill, AlchemyCreatType type);
    Ref<AlchemyEntity> offered;  // may be doubled by an advertisement
    int lastMade = 0;
    void OwnGroup(int groups) override;

    AttributeHelper::Split GetAttribute() const override;
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const override;

    void OnRestart(EnterNodeType enterType) override;
    void OnUpdate() override;
    void OnPlayerDead() override { ResterAlchemyBuff(); }
    void Save() override;

private:
    void InitAlchemy();
    void ReadSlots();
};
