#include "game/player/artifacts/FaqiItem.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/values/RandomHelper.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveStore.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/progression/BagManager.h"

using Project::Data::EntryData;
using Project::Data::FaqiData;

float FaqiEntity::GetReward(float count, int editorId, const std::vector<std::string>& match,
                            RewardFlag flag) {
    float granted = PropEntity::GetReward(count, editorId, match, flag);
    if (auto item = BagManager::FindItem(dbData.ID)) item->SetCount(1);  // there is one of each
    if (auto artifacts = FaqiCtrl::Get(); artifacts && granted > 0) artifacts->OnGranted(*this);
    EventCenter::Dispatch(Events::TeachEvent, "faqiTeaching");
    AnalyticsEvent::SendEvent(AnalyticsType::GetFaqi, std::to_string(dbData.ID), false);
    return granted;
}

FaqiItem::FaqiItem(FaqiData data)
    : faqiData(std::move(data)),
      entity(PropEntity::GetEntity(faqiData.propId).As<FaqiEntity>()),
      funcEntry(FuncEntry::FuncEntryFactory(ExtendUtil::ToInt(faqiData.function))) {}

Pin<FaqiItem> FaqiItem::Load(const std::string& saveData) {
    auto saved = ExtendUtil::Split(saveData, ',');
    auto row = DataMgr::Instance().GetSqlService<FaqiData>().WhereID(ExtendUtil::ToInt(saved[0]));
    if (!row || saved.size() < 3) return nullptr;
    Pin<FaqiItem> item = New<FaqiItem>(*row);
    if (!item->entity) return nullptr;
    item->status = FaqiStatus(std::clamp(ExtendUtil::ToInt(saved[1]), 0, int(FaqiStatus::UnEquip)));
    item->equipIndex = ExtendUtil::ToInt(saved[2]);
    for (size_t i = 3; i < saved.size(); i++)
        if (auto entry = Entry::Load(saved[i])) item->entryList.push_back(entry);
    return item;
}

Pin<FaqiItem> FaqiItem::Copy() const {
    Pin<FaqiItem> copy = New<FaqiItem>(faqiData);
    copy->status = status;
    copy->equipIndex = equipIndex;
    copy->entryList = entryList;
    return copy;
}

void FaqiItem::RandomFaqiValue(bool newGet) {
    auto rows = DataMgr::Instance().GetSqlService<EntryData>().tableList();
    std::vector<EntryData> candidates;
    for (size_t i = funcEntryCount; i < rows.size(); i++)
        if (sparesHealth() || rows[i].attrType != "hp") candidates.push_back(rows[i]);
    auto chances = ExtendUtil::ToFloatArray(faqiData.probability, '_');
    chances.resize(3);
    size_t had = newGet ? 0 : entryList.size();
    if (newGet) {
        SetStatus(FaqiStatus::NewGet);
        if (entity) entity->collectionStation(CollectionStation::NewGet);
    }
    for (size_t i = 0; i < std::min(had, chances.size()); i++) chances[i] = 100;  // what it has, it keeps
    entryList.clear();
    for (size_t i = 0; i < std::min(had + 1, chances.size()); i++) {
        if (float(Engine::Random::Range(0, 100)) >= chances[i]) continue;
        int drawn = RandomHelper::RandomWeight(candidates);
        if (drawn < 0) return;
        entryList.push_back(New<Entry>(candidates[size_t(drawn)].ID));
        candidates.erase(candidates.begin() + drawn);
        if (!newGet && entryList.back()->rarity == 4) EventCenter::Dispatch(Events::OnGetLegendEntry);
    }
}

static void TellChange() {
    if (auto artifacts = FaqiCtrl::Get()) artifacts->RefreshAllFaqiFuncEntry();
    EventCenter::Dispatch(Events::OnChangeFaqi);
}

void FaqiItem::EquipFaqi(int index) {
    equipIndex = index;
    SetStatus(FaqiStatus::Equip);
    TellChange();
    AnalyticsEvent::SendEvent(AnalyticsType::EquipFaqi, std::to_string(faqiData.propId), false);
}

void FaqiItem::UnEquipFaqi() {
    equipIndex = -1;
    SetStatus(FaqiStatus::UnEquip);
    TellChange();
}

void FaqiItem::SetStatus(FaqiStatus value) {
    bool wasNew = std::exchange(status, value) == FaqiStatus::NewGet;
    if (wasNew != redPointIsOn()) onSwitchStation();
}

GameAttribute FaqiItem::GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const {
    auto growth = funcEntry->GetGrowAtt(weapon, part);
    for (auto& entry : entryList) growth += entry->GetGrowAtt(weapon, part);
    return growth;
}

std::string FaqiItem::FaqiSaveId(const FaqiEntity& entity) {
    return "Faqi_" + std::to_string(entity.dbData.ID);
}

std::string FaqiItem::localFileName() const {
    return SaveStore::save2Path;
}

OptionalText FaqiItem::localUid() const {
    return FaqiSaveId(*entity);
}

std::string FaqiItem::GetWriteDate() {
    std::string text =
        std::to_string(faqiData.ID) + "," + std::to_string(int(status)) + "," + std::to_string(equipIndex);
    for (auto& entry : entryList) text += "," + entry->GetSaveData();
    return text;
}
