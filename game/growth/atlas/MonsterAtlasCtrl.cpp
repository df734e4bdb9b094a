/*
 * Unlocks atlas pages by kill counts. OnRestart builds the pages from the atlas table and the
 * saved rows; after that each monster's death finds the page that lists its ID and compares the
 * page's kills with its threshold. Unlocking saves a row, raises onUnlock and sends an analytics
 * event. The lookups at the end serve callers that have either a page ID or a monster ID.
 */
#include "game/growth/atlas/MonsterAtlasCtrl.h"

#include "framework/core/run/GameDebug.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"

using Project::Data::AtlasData;
using Project::Data::MonsterAtlasSaveData;

// Counts by the page's model, whereas Covers goes by its list of monster IDs, so the two columns
// have to agree for a kill to count toward the page it finds.
int MonsterAtlas::kills() const {
    return AttackMonster::GetMonsterDeadCount({dbData.MosterModel});
}

bool MonsterAtlas::Covers(int monsterId) const {
    // Whole IDs are compared after the split: "12|15" covers 12 and 15, but not 1 or 5.
    auto ids = ExtendUtil::Split(dbData.MosterID1, '|');
    return std::any_of(ids.begin(), ids.end(), [=](auto& id) { return ExtendUtil::ToInt(id) == monsterId; });
}

void MonsterAtlasCtrl::StartBattle(EnterNodeType) {
    Monster::OnMonsterDead.Add({this, &MonsterAtlasCtrl::OnMonsterDead});
}

void MonsterAtlasCtrl::OnRestart(EnterNodeType) {
    monsterAtlas.clear();
    for (auto& row : DataMgr::Instance().GetSqlService<AtlasData>().tableList()) {
        // A page whose list is empty or starts with the separator has no first monster and is left
        // out.
        if (row.MosterID1.empty() || row.MosterID1[0] == '|') continue;
        auto saved = DataMgr::Instance().GetSqlService<MonsterAtlasSaveData>().Where(
            [&](auto& one) { return one.targetId == row.ID; });
        monsterAtlas.push_back(New<MonsterAtlas>(
            row, saved ? MonsterAtlasStation(saved->station) : MonsterAtlasStation::NotUnlocked));
    }
    initMonsterAtlas = Step(&MonsterAtlasCtrl::Begin);
}

void MonsterAtlasCtrl::Begin() {
    initMonsterAtlas = nullptr;
    BattleController::NextFinishAction("initMonsterAtlas");
}

void MonsterAtlasCtrl::OnMonsterDead(const Ref<Monster>& monster, const Ref<MonsterPart>&, DeadType,
                                     const Damage&) {
    auto killed = monster.As<AttackMonster>();
    auto page = killed ? MonsterIDGetMonsterAtlasData(killed->data().ID) : Ref<MonsterAtlas>();
    // With AtlasRelock 10, a count of 9 leaves the page locked and 10 opens it. Later kills pass
    // this test too; GetMonsterAtlas turns them away.
    if (page && page->kills() >= page->dbData.AtlasRelock) GetMonsterAtlas(page);
}

void MonsterAtlasCtrl::GetMonsterAtlas(const Ref<MonsterAtlas>& page) {
    if (!page) return GameDebug::LogError("怪物图鉴为空");
    if (std::exchange(page->station, MonsterAtlasStation::Unlock) == MonsterAtlasStation::Unlock) return;
    MonsterAtlasSaveData row;
    row.targetId = page->dbData.ID;
    row.station = int(MonsterAtlasStation::Unlock);
    DataMgr::Instance().Together([&] {
        DataMgr::Instance().GetSqlService<MonsterAtlasSaveData>().Insert(row);
        // Listeners run inside the same Together call as the insert, and find the station already
        // changed.
        onUnlock(page);
    });
    AnalyticsEvent::SendEvent(AnalyticsType::AtlasUnlock, std::to_string(page->dbData.ID), false);
}

Ref<MonsterAtlas> MonsterAtlasCtrl::GetMonsterAtlasData(int id) const {
    for (auto& page : monsterAtlas)
        if (page->dbData.ID == id) return page;
    return {};
}

Ref<MonsterAtlas> MonsterAtlasCtrl::MonsterIDGetMonsterAtlasData(int monsterId) const {
    // If two pages list the same monster, the first in the current order wins.
    for (auto& page : monsterAtlas)
        if (page->Covers(monsterId)) return page;
    return {};
}

bool MonsterAtlasCtrl::GetMonsterAtlasStation(int id) const {
    auto page = GetMonsterAtlasData(id);
    // An ID without a page counts as locked.
    return page && page->isUnlocked();
}

bool MonsterAtlasCtrl::MonsterIDGetMonsterAtlasStation(int monsterId) const {
    auto page = MonsterIDGetMonsterAtlasData(monsterId);
    return page && page->isUnlocked();
}
