/*
 * Rolls new entries on a copy of an artifact and parks the result as text in arg4 of the save row
 * with ID 1, so the artifact itself stays unchanged while the choice is open. Souls and the
 * advertisement lead to the same Draw. Keep puts the parked entries on the artifact and KeepOld
 * drops them; both empty the field, and a new draw overwrites what waits there.
 */
#include "game/growth/artifacts/Refinery.h"

#include "framework/data/SaveFileStore.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/Offer.h"

using Project::Data::PlayerSaveDataAdd;

int Refinery::Price(const FaqiItem& item) {
    constexpr int first = 33039;  // the first price; the next ones follow it
    // No entries cost as much as one, and more than three as much as three: 2 entries read row
    // 33039 + 2 - 1 = 33040.
    int entries = std::clamp(int(item.entryList.size()), 1, 3);
    return int(DataMgr::CommonData2(first + entries - 1).value);
}

static void Note(const std::string& drawn) {
    DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().Update([](auto& row) { return row.ID == 1; },
                                                                  "arg4", drawn);
}

void Refinery::Draw(const FaqiItem& item) {
    auto drawn = item.Copy();
    drawn->RandomFaqiValue(false);
    Note(drawn->GetWriteDate());
}

bool Refinery::PayWithSouls(const FaqiItem& item) {
    bool isPaid = false;
    DataMgr::Instance().Together([&] {
        isPaid = MoneyInfo::Spend(MoneySpendFlag::None, {{MoneyType::Soul, Price(item)}});
        // A refused payment draws nothing, so a draw that already waits is not overwritten.
        if (isPaid) Draw(item);
    });
    return isPaid;
}

void Refinery::Watch(const Ref<FaqiItem>& item, std::function<void()> done) {
    auto draw = [item] {
        if (item) Draw(*item);
    };
    Offer::Ask({.id = offer, .deed = draw}, [done](auto&) { done(); });
}

Pin<FaqiItem> Refinery::Drawn() {
    if (!FaqiCtrl::Get() || !FaqiCtrl::setting) return {};
    auto row = DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().WhereID(1);
    return row && !row->arg4.empty() ? FaqiItem::Load(row->arg4) : Pin<FaqiItem>();
}

void Refinery::Keep(const FaqiItem& drawn) {
    if (auto artifacts = FaqiCtrl::Get()) artifacts->ChangeFaqiEntry(drawn);
    SaveFileStore::FinishFlush();  // first it is on the artifact, then it waits no longer
    Note("");
}

void Refinery::KeepOld() {
    Note("");
}
