#pragma once

#include "game/player/IBattlePlayer.h"
#include "game/player/PlayerArgConfig.h"
#include "game/player/artifacts/FaqiCtrl.h"

LAMPLIT_DEFINE_ENUM(PlayerFightState, Normal, Fight)

// What the player lives on, all that adds to it, and the states that it is in.
class PlayerLife {
    LAMPLIT_DESCRIBE(PlayerLife, (), argConfig)

public:
    using Station = PlayerStation;

    Pin<PlayerArgConfig> argConfig = New<PlayerArgConfig>();
    // What artifacts do. In a level without them it is there, too, and changes nothing.
    Pin<FaqiCtrl> faqiCtrl = New<FaqiCtrl>();

    float hp = 0, maxHp = 0, strength = 0, maxStrength = 0, energy = 0, maxEnergy = 0;
    int pillCount = 2;
    GameAttribute playerBaseAtt, playerAtt;                      // without and with all that adds to them
    Event<float> onHpChange, onStrengthChange, onEnerggrChange;  // with the change that was asked for
    PlayerFightState fightState = PlayerFightState::Normal;
    bool inPrisonFog = false;

    // Given by talents
    bool canCharge = false;  // weapons may charge
    int faqiCount = 0;       // more places for artifacts
    float dodgeGodTimeAdd = 0;
    float crouchAlarmTime = 0;     // seconds by which monsters notice it later while it crouches
    float MSRang = 0, RSRang = 0;  // by how much less walking and running are heard

    void RefeshAttribute();
    GameAttribute GetPlayerAttribute(const AttributeHelper::Split& more = {}) const;
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const;  // of one blow
    // Health, energy and stamina when full; an artifact may leave just so much health, or less energy.
    GameAttribute MostOf(GameAttribute all, int onlyHealth, int lessEnergy) const;
    float ChangeHp(float change);       // gives what is left
    void ChangeStrength(float change);  // only a fight takes any
    void ChangeEnergy(float change);
    void DebuffChangeEnergy(float change) { ChangeEnergy(change); }  // by a roar
    void EnterPrisonFog(bool inside) { inPrisonFog = inside; }
    void FillUp();  // with everything
    void AddMaxHp(int more);
    void AddMaxStrength(int more);
    void AddPill(int count);
    int MaxPillCount() const { return argConfig->pillCount + faqiCtrl->faqiHealCount; }
    bool IsAlive() const { return hp > 0; }

    // States. False when nothing changed. The tuning says which ones end others.
    Event<Station> onAddStation, onRemoveStation;
    bool AddStation(Station flag);
    bool RemoveStation(Station flag);
    bool ContainStation(Station flags) const { return (_station & flags) == flags; }  // all of them
    bool AnyStation(Station flags) const { return Has(_station, flags); }
    Station station() const { return _station; }
    void station(Station value) { _station = value; }  // past all rules, and nobody hears of it

protected:
    ~PlayerLife() = default;
    void ReadLife();  // once, by the level
    void BeginLife();
    void Recover(float seconds, bool rests);
    void UpdateFight();
    void OnChangeFaqi();
    virtual void OnStation(Station flag, bool comes) = 0;  // before others hear of it

    int setAside = 0;  // draughts of a gourd that he has taken off

private:
    void AddStrength(float change);

    IntField maxHpUp, maxStrengthUp;  // bought for good
    int pillCountAdd = 0, lastFaqiMaxHp = 0;
    Station _station{};
    std::vector<Station> removing;  // those whose rules are under way
    bool toldCircle = false;        // that they lead back to where they began, and end there
};
