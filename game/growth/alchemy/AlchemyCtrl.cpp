/*
 * Runs the eight pill slots: it restores them from the save, counts their time down, ends them,
 * and adds up what the working pills give the player. It also makes pills out of ingredients.
 * OnRestart schedules InitAlchemy, which collects the pills and then reads the slots; after that
 * OnUpdate takes time off each active one. Whoever changes a slot dispatches OnChangeAlchemyDrug,
 * so that listeners can follow. A slot's isActive decides whether its other fields count.
 */
#include "game/growth/alchemy/AlchemyCtrl.h"

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/player/PlayerCtrl.h"
#include "game/progression/BagManager.h"

static constexpr const char* slotsKey = "DanYaoConfigs";

AlchemyCtrl::AlchemyCtrl() {
    // Types start at 1 and indexes at 0: ZS, which is 2, sits at index 1. SlotOf, GetGrowAtt and
    // the saved order rely on this.
    for (int i = 0; i < int(DanYaoBuffConfigs.size()); i++)
        DanYaoBuffConfigs[size_t(i)].danYaoBuffType = i + 1;
}

void AlchemyCtrl::OnRestart(EnterNodeType) {
    // InitAlchemy clears this action when it runs and reports its end to BattleController under
    // the same name.
    initAlchemy = Step(&AlchemyCtrl::InitAlchemy);
}

void AlchemyCtrl::InitAlchemy() {
    constexpr int firstRecipe = 20050;  // everybody knows it
    initAlchemy = nullptr;
    // Emptied first, since a restart would otherwise list each pill twice.
    alchemyList.clear();
    for (auto& entity : PropEntity::entityList) {
        if (auto pill = entity.As<AlchemyEntity>()) alchemyList.push_back(pill);
    }
    // Given only while it isn't owned, so later restarts neither grant it nor send the event
    // again.
    if (auto scroll = PropEntity::GetEntity(firstRecipe); scroll && !scroll->isGet()) {
        scroll->GetReward(1, RewardFlag::NoAudio);
        AnalyticsEvent::SendEvent(AnalyticsType::GetRecipe, std::to_string(firstRecipe), false);
    }
    ReadSlots();
    BattleController::NextFinishAction("initAlchemy");
}

// A record that says nothing sensible leaves its slot empty.
void AlchemyCtrl::ReadSlots() {
    // One record for each slot, in order. "True_90_2_20075" as the second record gives slot 2 the
    // pill 20075 for 90 seconds, if that pill's BuffType is 2. The third field is written but not
    // read: the position says which slot it is.
    auto records = ExtendUtil::Split(SaveStore::Read(slotsKey).value_or(""), '|');
    for (size_t i = 0; i < std::min(records.size(), DanYaoBuffConfigs.size()); i++) {
        auto fields = ExtendUtil::Split(records[i], '_');
        if (fields.size() < 4 || fields[0] != "True") continue;
        auto pill = PropEntity::GetEntity(ExtendUtil::ToInt(fields[3])).As<AlchemyEntity>();
        float time = ExtendUtil::ToFloat(fields[1]);
        auto& slot = DanYaoBuffConfigs[i];
        // A pill of another type is refused, because SlotOf would look for it in a different slot.
        if (pill && time > 0 && pill->alchemyData.BuffType == slot.danYaoBuffType)
            slot.isActive = true, slot.time = time, slot.alchemyEntity = pill;
    }
    if (isHaveAlchemyActive()) EventCenter::Dispatch(Events::OnChangeAlchemyDrug);
}

// Idle slots get a record too, since ReadSlots goes by position. Their pill is not looked at, as a
// slot that was never used has none.
void AlchemyCtrl::Save() {
    std::string text;
    for (auto& slot : DanYaoBuffConfigs)
        text += (text.empty() ? "" : "|") + std::string(slot.isActive ? "True_" : "False_") +
                Culture::Text(slot.time) + "_" + std::to_string(slot.danYaoBuffType) + "_" +
                std::to_string(slot.isActive ? slot.alchemyEntity->dbData.ID : 0);
    SaveStore::Write(slotsKey, text, "");
}

AlchemyCtrl::DanYaoBuffConfig& AlchemyCtrl::SlotOf(const AlchemyEntity& pill) {
    // The clamp keeps the index within the array: a type of 0 leads to the first slot, one of 9 to
    // the last.
    return DanYaoBuffConfigs[size_t(std::clamp(pill.alchemyData.BuffType, int(HX), int(CS)) - 1)];
}

void AlchemyCtrl::UseAlchemyDrug(const Ref<AlchemyEntity>& pill) {
    // Replaces whatever works in the slot and starts the full time. A pill without Times takes no
    // slot and leaves the present one working.
    if (pill->alchemyData.Times > 0) {
        auto& slot = SlotOf(*pill);
        slot.isActive = true, slot.time = pill->alchemyData.Times, slot.alchemyEntity = pill;
    }
    if (pill->alchemyData.BuffType == CS) UIController::Open("MapUI", UITweenType::None);
    EventCenter::Dispatch(Events::OnChangeAlchemyDrug);
}

// The pill stays in alchemyEntity, so readers must ask isActive before they use it.
void AlchemyCtrl::Stop(DanYaoBuffConfig& slot) {
    slot.isActive = false, slot.time = 0;
    EventCenter::Dispatch(Events::OnChangeAlchemyDrug);
}

// Clears the slots itself rather than through Stop, so listeners get one event instead of eight.
void AlchemyCtrl::ResterAlchemyBuff() {
    for (auto& slot : DanYaoBuffConfigs) slot.isActive = false, slot.time = 0;
    EventCenter::Dispatch(Events::OnChangeAlchemyDrug);
}

void AlchemyCtrl::OnUpdate() {
    for (auto& slot : DanYaoBuffConfigs)
        if (slot.isActive && (slot.time -= TimeHelper::deltaTime()) <= 0) Stop(slot);
}

bool AlchemyCtrl::isHaveAlchemyActive() const {
    return std::any_of(DanYaoBuffConfigs.begin(), DanYaoBuffConfigs.end(),
                       [](auto& slot) { return slot.isActive; });
}

// Base and growth are summed apart.
AttributeHelper::Split AlchemyCtrl::GetAttribute() const {
    AttributeHelper::Split sum;
    for (auto& slot : DanYaoBuffConfigs) {
        if (!slot.isActive) continue;
        sum.base += slot.alchemyEntity->change.attributes.base;
        sum.growth += slot.alchemyEntity->change.attributes.growth;
    }
    return sum;
}

// Only the ZS slot counts, whichever weapon or part is hit; ChangeOf fills blows for that type
// alone.
GameAttribute AlchemyCtrl::GetGrowAtt(const Weapon&, const Ref<IMonsterPart>&) const {
    auto& slot = DanYaoBuffConfigs[ZS - 1];
    return slot.isActive ? slot.alchemyEntity->change.blows : GameAttribute();
}

bool AlchemyCtrl::GetMakeAlchemyState() const {
    return std::any_of(alchemyList.begin(), alchemyList.end(), [](auto& pill) {
        return pill->isKnown() && pill->GetFormulaCanCreat() && pill->stationCode() == 0;
    });
}

// In one frame, so that the save has the ingredients or the pill, never both or none.
int AlchemyCtrl::Make(const Ref<AlchemyEntity>& pill, AlchemyCreatType type) {
    if (!pill->GetFormulaCanCreat()) return 0;
    for (auto& material : pill->Materials()) BagManager::ConsumeItem(material.item, material.need);
    // Can be less than the type promises, as the reward is cut to the room in the bag.
    int made = pill->OwnAlchemy(type, 1);
    if (auto player = BattleController::GetCtrl<PlayerCtrl>()) player->OnMakeAlchemy();
    BattleController::Save();
    AnalyticsEvent::SendEvent(AnalyticsType::FormulaManufacturing, std::to_string(pill->dbData.ID), false);
    Announce(Events::AchievementMakeAlchemy);
    return made;
}

// The offer is taken out before anything else, so a second call makes nothing, and a call with 0
// groups drops it. The number of groups doesn't multiply the result.
void AlchemyCtrl::OwnGroup(int groups) {
    if (auto pill = std::exchange(offered, {}); pill && groups > 0)
        lastMade = Make(pill, AlchemyCreatType::Group);
}
