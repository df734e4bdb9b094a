#include "game/player/artifacts/FaqiCtrl.h"

#include <set>

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/run/EndOfRun.h"
#include "framework/core/values/RandomHelper.h"
#include "game/data/DataMgr.h"
#include "game/data/HttpCache.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/progression/BagManager.h"

Ref<FaqiCtrl> FaqiCtrl::Get() {
    return BattleController::GetCtrl<FaqiCtrl>();
}

void FaqiCtrl::StartBattle(EnterNodeType) {
    loadFaqi = Step(&FaqiCtrl::LoadFaqi);
}

// Functions read the setting when they are made.
void FaqiCtrl::LoadFaqi() {
    loadFaqi = nullptr;
    AssetLoad::LoadAsset<FaqiFuncValueSO>("Faqi/FaqiFuncEntrySetting.asset",
                                          [self = Ref<FaqiCtrl>(this)](auto& loaded) {
                                              if (!setting) EndOfRun::Add([] { setting = nullptr; });
                                              setting = loaded ? loaded : New<FaqiFuncValueSO>();
                                              if (self) self->BuildList();
                                              BattleController::NextFinishAction("LoadFaqi");
                                          });
}

// What was saved, and what a later build of the game added.
void FaqiCtrl::BuildList() {
    faqiList.clear();
    std::map<int, Pin<FaqiItem>> saved;
    auto texts = SaveStore::ReadGroup(SaveStore::save2Path, FaqiItem::group);
    for (auto& text : texts.value_or(std::vector<std::string>())) {
        if (auto item = FaqiItem::Load(text))
            saved[item->faqiData.ID] = item;
        else
            Log::Error("an artifact can't be read: ", text);
    }
    for (auto& row : DataMgr::Instance().GetSqlService<Project::Data::FaqiData>().tableList()) {
        auto found = saved.find(row.ID);
        Pin<FaqiItem> item = found == saved.end() ? New<FaqiItem>(row) : found->second;
        if (!item->entity) {
            Log::Error("the artifact ", row.ID, " has no item: ", row.propId);
            continue;
        }
        faqiList.push_back(item);
        bool isOwned = item->status != FaqiStatus::UnGet, isInBag = BagManager::GetBagItemNum(row.propId) > 0;
        if (isInBag && !isOwned) item->RandomFaqiValue(true);  // given to the player outside of a level
        if (isOwned && !isInBag)  // a new game empties the bag, and takes no artifact
            BagManager::PutToBag(item->entity, 1, 0, {}, PutBagFlag::NotPizoZi);
    }
    RefreshAllFaqiFuncEntry();
}

void FaqiCtrl::Save() {
    for (auto& item : faqiList) SaveStore::Write(*item);
}

void FaqiCtrl::ExitBattle(OutGameStation) {
    if (noAdRateCD) noAdRateCD->Stop();
}

void FaqiCtrl::GetNewFaqi(const Ref<FaqiEntity>& entity) {
    entity->GetReward(1, RewardFlag::None);
}

// Who finds another one, in a night that he plays again, keeps his own with all that was refined.
void FaqiCtrl::OnGranted(const FaqiEntity& entity) {
    for (auto& item : faqiList)
        if (item->entity.Get() == &entity && item->status == FaqiStatus::UnGet) item->RandomFaqiValue(true);
    EventCenter::Dispatch(Events::OnChangeFaqi);
}

Ref<FaqiItem> FaqiCtrl::IsFaqiEquiped(int equipIndex) const {
    for (auto& item : faqiList)
        if (item->IsEquip() && item->equipIndex == equipIndex) return item;
    return {};
}

std::vector<Ref<FaqiItem>> FaqiCtrl::GetAllFaqiIsGetted() const {
    std::vector<Ref<FaqiItem>> found;
    for (auto& item : faqiList)
        if (item->status != FaqiStatus::UnGet) found.push_back(item);
    return found;
}

std::vector<Ref<IRedPoint>> FaqiCtrl::Dots() const {
    auto found = GetAllFaqiIsGetted();
    return {found.begin(), found.end()};
}

void FaqiCtrl::ChangeFaqiEntry(const FaqiItem& refined) {
    for (auto& item : faqiList)
        if (item->entity == refined.entity) item->entryList = refined.entryList;
    RefreshAllFaqiFuncEntry();
    EventCenter::Dispatch(Events::OnChangeFaqi);
    BattleController::Save();
}

void FaqiCtrl::RefreshAllFaqiFuncEntry() {
    for (auto& item : faqiList) item->funcEntry->UpdateSpecialValue(*item);
    faqiAddMaxHp = faqiAddMaxHpFunc;
    for (auto& item : faqiList)
        if (item->IsEquip())
            for (auto& entry : item->entryList)
                if (int(entry->dbData.EntryArg1) == EntryUse::MaxHp)
                    faqiAddMaxHp += entry->growUpAttribute.hp;
}

AttributeHelper::Split FaqiCtrl::GetAttribute() const {
    AttributeHelper::Split sum;
    auto add = [&](const Entry& entry) {
        if (int(entry.dbData.EntryArg1) != EntryUse::Always) return;
        sum.base += entry.baseAttribute;
        sum.growth += entry.growUpAttribute;
    };
    for (auto& item : faqiList) {
        if (!item->IsEquip()) continue;
        add(*item->funcEntry);
        for (auto& entry : item->entryList) add(*entry);
    }
    return sum;
}

GameAttribute FaqiCtrl::GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const {
    GameAttribute growth;
    for (auto& item : faqiList)
        if (item->IsEquip()) growth += item->GetGrowAtt(weapon, part);
    return growth;
}

bool FaqiCtrl::CanNoAdJudge(const Ref<Iap>& item) {
    if (!item || !item->CanPay() || !HttpCache::NetAvailable()) return false;
    if (!RandomHelper::RandomValue(faqiNoAdRate) || (noAdRateCD && noAdRateCD->isActive())) return false;
    noAdRateCD = New<Clock>(setting->faqiNoAdRateCD);
    noAdRateCD->ignoreTimescale = noAdRateCD->ignorePause = true;
    noAdRateCD->Restart();
    EventCenter::Dispatch(Events::piao, "203114");
    return true;
}
