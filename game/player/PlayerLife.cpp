/*
 * Keeps health, stamina, energy, pills and states within their limits, and derives those limits
 * from base values, purchases and artifacts. ReadLife must come before BeginLife, which works out
 * the attributes and fills everything. Later changes to purchases or artifacts go through
 * RefeshAttribute, which moves both the limits and the present values. Stamina also drives the
 * Weak state, and states end one another by the rules in argConfig.
 */
#include "game/player/PlayerLife.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/LocalFileMgr.h"
#include "game/data/DataMgr.h"
#include "game/data/PlayerTables.h"
#include "game/data/SaveTables.h"
#include "game/flow/BattleController.h"

using Project::Data::PlayerSaveDataAdd;

void PlayerLife::ReadLife() {
    if (auto bought = DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().WhereID(1)) {
        maxHpUp = ExtendUtil::ToIntField(bought->arg1);
        maxStrengthUp = ExtendUtil::ToIntField(bought->arg2);
    }
    auto rows = DataMgr::Instance().GetSqlService<Project::Data::PlayerData>().tableList();
    if (!rows.empty()) playerBaseAtt = AttributeHelper::GetAttributeByType(rows.front()).base;
    // Without a FaqiCtrl in the level the default one stays, so the pointer needs no check
    // elsewhere.
    if (auto worn = BattleController::GetCtrl<FaqiCtrl>()) faqiCtrl = worn;
}

// One always comes whole.
void PlayerLife::BeginLife() {
    lastFaqiMaxHp = faqiCtrl->faqiMaxHp;
    RefeshAttribute();
    // Noted here so that OnChangeFaqi doesn't take the pills of artifacts worn from the start for
    // new ones.
    pillCountAdd = faqiCtrl->faqiHealCount;
    pillCount = MaxPillCount();
    hp = maxHp, energy = maxEnergy;
    AddStrength(maxStrength);
}

GameAttribute PlayerLife::GetPlayerAttribute(const AttributeHelper::Split& more) const {
    AttributeHelper::Split sum{playerBaseAtt + more.base, more.growth};
    for (auto& source : BattleController::GetCtrls<IAttributeSource>()) {
        auto part = source->GetAttribute();
        sum.base += part.base;
        sum.growth += part.growth;
    }
    // Growth from all sources is added up first and applied once: base 100 with growths of 0.1 and
    // 0.2 gives 130, not 132.
    return sum.base * (1 + sum.growth);
}

GameAttribute PlayerLife::GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const {
    GameAttribute growth;
    for (auto& source : BattleController::GetCtrls<IAttributeSource>())
        growth += source->GetGrowAtt(weapon, part);
    return growth;
}

GameAttribute PlayerLife::MostOf(GameAttribute all, int onlyHealth, int lessEnergy) const {
    constexpr float leastEnergy = 10;
    float health = (all.hp + maxHpUp) * (1 + faqiCtrl->faqiAddMaxHp);
    // A fixed health replaces the sum altogether, bought health and faqiAddMaxHp included.
    all.hp = FloatField(onlyHealth >= 1 ? float(onlyHealth) : health);
    if (lessEnergy >= 1)
        all.energy = FloatField(std::max(float(all.energy) - float(lessEnergy), leastEnergy));
    all.strength = FloatField(all.strength + maxStrengthUp);
    return all;
}

void PlayerLife::RefeshAttribute() {
    playerAtt = GetPlayerAttribute();
    // More room is filled at once; what no longer fits is lost.
    auto fit = [](float value, float& most, float wanted) {
        // With 80 of 100, a limit of 120 gives +20, so 100 of 120; a limit of 70 gives -10, so 70
        // of 70. With 50 of 100 and a limit of 70 nothing is lost.
        float change = wanted > most ? wanted - most : std::min(wanted - value, 0.0f);
        // The limit must change before the caller applies the change, because the Change methods
        // clamp to it.
        most = wanted;
        return change;
    };
    auto wanted = MostOf(playerAtt, faqiCtrl->faqiMaxHp, faqiCtrl->faqiMaxMp);
    // What an artifact held down comes back empty.
    bool heals = lastFaqiMaxHp == 0 || faqiCtrl->faqiMaxHp >= 1;
    if (faqiCtrl->faqiMaxHp >= 1) lastFaqiMaxHp = faqiCtrl->faqiMaxHp;
    if (float change = fit(hp, maxHp, wanted.hp); change < 0 || (change > 0 && heals)) ChangeHp(change);
    if (float change = fit(energy, maxEnergy, wanted.energy)) ChangeEnergy(change);
    // ChangeStrength would refuse a loss outside a fight and leave stamina above its new limit.
    if (float change = fit(strength, maxStrength, wanted.strength)) AddStrength(change);
}

float PlayerLife::ChangeHp(float change) {
    hp = std::clamp(hp + change, 0.0f, maxHp);
    onHpChange(change);
    return hp;
}

void PlayerLife::ChangeEnergy(float change) {
    energy = std::clamp(energy + change, 0.0f, maxEnergy);
    onEnerggrChange(change);
}

void PlayerLife::ChangeStrength(float change) {
    if (change >= 0 || fightState == PlayerFightState::Fight) AddStrength(change);
}

void PlayerLife::AddStrength(float change) {
    strength = std::clamp(strength + change, 0.0f, maxStrength);
    onStrengthChange(change);
    // Weak begins at 0 and ends only at the full value: with a limit of 100, a player who is back
    // at 60 is still weak.
    if (strength <= 0) {
        AddStation(Station::Weak);
    } else if (strength >= maxStrength) {
        RemoveStation(Station::Weak);
    }
}

void PlayerLife::FillUp() {
    // Forgets a fixed health that is no longer worn, so that greater health heals again.
    lastFaqiMaxHp = faqiCtrl->faqiMaxHp;
    ChangeHp(maxHp);
    ChangeStrength(maxStrength);
    ChangeEnergy(maxEnergy);
    pillCount = MaxPillCount();
}

static void KeepBought(const char* column, int total) {
    // Writes the new total, not the step, into row 1, the one that ReadLife reads.
    DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().Update([](auto& row) { return row.ID == 1; },
                                                                  column, std::to_string(total));
}

void PlayerLife::AddMaxHp(int more) {
    maxHpUp += more;
    KeepBought("arg1", maxHpUp);
    // Needs the raised maxHpUp, which MostOf adds to the limit.
    RefeshAttribute();
    ChangeHp(float(more));
}

void PlayerLife::AddMaxStrength(int more) {
    maxStrengthUp += more;
    KeepBought("arg2", maxStrengthUp);
    RefeshAttribute();
    ChangeStrength(float(more));
}

void PlayerLife::OnChangeFaqi() {
    RefeshAttribute();
    int more = faqiCtrl->faqiHealCount;
    if (more == std::exchange(pillCountAdd, more)) return;
    const char first[] = "FirstAddPillCount";  // the first artifact that gives pills brings one
    if (more > 0 && !LocalFileMgr::ContainKey(first)) {
        // Only the presence of the key counts, not its value, so the gift comes once per save of
        // local data.
        LocalFileMgr::SetInt(first, 0);
        AddPill(1);
    }
    // Pills beyond the plain number go aside and return with the next artifact that gives some:
    // with argConfig->pillCount 2 and 4 pills, 2 are put aside and 2 remain; put on again, they
    // make 4 if the new limit allows it.
    if (more == 0) pillCount -= setAside = std::max(pillCount - argConfig->pillCount, 0);
    if (more > 0) pillCount = std::min(pillCount + std::exchange(setAside, 0), MaxPillCount());
}

bool PlayerLife::AddStation(Station flag) {
    // A dead player takes on no state but GodState.
    if (ContainStation(flag) || (ContainStation(Station::Death) && flag != Station::GodState)) return false;
    // The states that this one rejects end first, so their listeners don't yet see the new one.
    if (auto* rule = argConfig->GetRejectStation(flag))
        for (auto out : rule->outStations) RemoveStation(out);
    // The hook runs while _station still lacks the flag; listeners of onAddStation find it set.
    OnStation(flag, true);
    _station = _station | flag;
    onAddStation(flag);
    return true;
}

// Ends the states that depend on this one first, then the state itself. The rules are followed
// even if the flag isn't set, and only a state that was set is announced.
bool PlayerLife::RemoveStation(Station flag) {
    auto* rule = argConfig->GetBaseStation(flag);
    // The states under way are remembered so that rules in a circle end: if A ends B and B ends A,
    // the second visit to A follows no rules and just removes it. It is logged once per object.
    if (rule && ExtendUtil::Contains(removing, flag)) {
        if (!std::exchange(toldCircle, true))
            Log::Error("baseStationConfig leads from ", EnumName(flag), " back to it");
    } else if (rule) {
        removing.push_back(flag);
        for (auto out : rule->outStations) RemoveStation(out);
        removing.pop_back();
    }
    if (!ContainStation(flag)) return false;
    OnStation(flag, false);
    _station = _station & ~flag;
    onRemoveStation(flag);
    return true;
}

void PlayerLife::AddPill(int count) {
    if (pillCount < MaxPillCount()) pillCount = std::clamp(pillCount + count, 0, MaxPillCount());
}

void PlayerLife::Recover(float seconds, bool rests) {
    // A share of the full stamina each second: 100 at a strengthRecover of 0.1 gives 10 a second.
    if (rests && strength < maxStrength) ChangeStrength(maxStrength * argConfig->strengthRecover * seconds);
    if (energy < maxEnergy && !ContainStation(Station::WaitingAttack))
        ChangeEnergy(argConfig->energyRecover * playerAtt.MpRecoverRate * (1 + faqiCtrl->faqiRecoverMP) *
                     TimeHelper::deltaTime());
}

static bool AnyMonsterFights() {
    auto all = IMonsterCtrl::Living();
    return std::any_of(all.begin(), all.end(), [](auto& monster) { return monster->isFighting(); });
}

void PlayerLife::UpdateFight() {
    bool fights = (inPrisonFog && !faqiCtrl->faqiImmune) || AnyMonsterFights();
    auto now = fights ? PlayerFightState::Fight : PlayerFightState::Normal;
    // Stored before the event, so listeners who read fightState see the new one.
    if (now == std::exchange(fightState, now)) return;
    EventCenter::Dispatch(Events::PlayerFightStateChange, now);
    if (!fights) ChangeStrength(maxStrength);
}
