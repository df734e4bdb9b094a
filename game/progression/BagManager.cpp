/*
 * Holds the bag as a list in memory and keeps it in two save files, one for the run and one for
 * what outlasts it. Init reads both into the list, and items are then added and consumed there.
 * While a level is under way PutToBag changes memory alone and Save writes the list; at other
 * times PutToBag writes at once. While isForNextRun is set, entries go to the lasting file, until
 * Save clears it.
 */
#include "game/progression/BagManager.h"

#include <algorithm>
#include <climits>

#include "framework/core/events/EventKeys.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/GamePlay.h"
#include "game/progression/ItemEntities.h"
#include "game/progression/MoneyInfo.h"

// Records that this build can't read stay in their file: another one may.
static std::vector<std::pair<std::string, std::string>> unreadable;

static constexpr const char* group = "BagItem";

void BagManager::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    EndOfRun::Add([] { bagList.clear(); });
    bagList.clear();
    unreadable.clear();
    isForNextRun = false;
    for (std::string file : {SaveStore::savePath, SaveStore::save2Path})
        for (auto& record : SaveStore::ReadGroup(file, group).value_or(std::vector<std::string>())) {
            auto item = BagItem::Read(record);
            if (!item) {
                Log::Warning("the bag keeps what it can't read: ", record);
                unreadable.emplace_back(file, record);
                continue;
            }
            // The flag was cleared above, so localFileName still names the entry's own file at
            // first. An ordinary item found in the lasting file is the mark of a bag gathered for
            // the next run.
            if (file == SaveStore::save2Path && item->localFileName() != file) isForNextRun = true;
            item->InitMatch();
            bagList.push_back(item);
        }
    process->SetComplete();
}

static void Remove(const Pin<BagItem>& item) {
    // Callers pass an element of a copied list: a reference into bagList itself would change under
    // the erase.
    item->LeaveMatch();
    std::erase(BagManager::bagList, item);
}

void BagManager::NewGame() {
    if (isForNextRun) return;
    for (auto& item : std::vector(bagList))
        if (item->localFileName() != SaveStore::save2Path) Remove(item);
}

void BagManager::InitBagMatch() {
    for (auto& item : bagList) item->InitMatch();
}

static void Write() {
    for (auto* file : {SaveStore::savePath, SaveStore::save2Path}) SaveStore::DeleteGroup(file, group);
    std::map<int, int> copies;
    for (auto& item : BagManager::bagList) {
        // Numbers the entries of one item so that their save keys differ: two entries of item 7
        // become Bag_7 and Bag_7_2.
        item->copy = copies[item->entity->dbData.ID]++;
        SaveStore::Write(*item);
    }
    // The question mark keeps these keys apart from those of items, which have a number there.
    int number = 0;
    for (auto& [file, record] : unreadable)
        SaveStore::Write(file, "Bag_?" + std::to_string(++number), record, group);
}

void BagManager::Save() {
    // Cleared before writing, so that items gathered for the next run now go to that run's own
    // file.
    isForNextRun = false;
    Write();
}

std::vector<std::string> BagManager::Records() {
    std::vector<std::string> records;
    for (auto& item : bagList) records.push_back(item->GetWriteDate());
    return records;
}

void BagManager::Become(const std::vector<std::string>& records) {
    for (auto& item : std::vector(bagList)) Remove(item);
    for (auto& record : records)
        if (auto item = BagItem::Read(record)) item->InitMatch(), bagList.push_back(item);
}

// A level under way saves the bag itself, or forgets it. After its result and between levels nobody would.
static bool IsUpToLevel() {
    auto& level = BattleController::ctrlProcedure();
    return level && !level->isResult;
}

// With no run to go on with, what comes now is for the next one, and what the last one left is not.
static void BeginNextRun() {
    if (BattleController::ctrlProcedure() || SaveStore::hasSave()) return;
    // Has to run before the flag is set, because it does nothing afterwards. That is also why a
    // second pick-up keeps the first: the flag is already set then.
    BagManager::NewGame();
    BagManager::isForNextRun = true;
}

// "SaveData" on the disk means that a run can be continued, so only a run makes it.
static void SaveAtOnce() {
    Write();
    SaveFileStore::Flush(SaveStore::save2Path);
    if (SaveStore::hasSave()) SaveFileStore::Flush(SaveStore::savePath);
}

// Adds in 64 bits and clamps, so INT_MAX plus 1 stays INT_MAX.
static int Sum(int a, int b) {
    return int(std::clamp<int64_t>(int64_t(a) + b, INT_MIN, INT_MAX));
}

// A stacking item that is already there just gains the count; the new editor id and match keys are
// dropped.
static void Add(const Ref<PropEntity>& entity, int count, int editorId,
                const std::vector<std::string>& match) {
    bool stacked = false;
    if (entity->dbData.bagShowCount == 1)
        for (auto& item : BagManager::bagList)
            if (item->entity == entity) item->SetCount(Sum(item->count, count)), stacked = true;
    if (stacked) return;
    BagManager::bagList.push_back(New<BagItem>(entity, count, editorId, match));
    BagManager::bagList.back()->InitMatch();
}

static void ShowNotice(const Ref<PropEntity>& entity, int count, int editorId) {
    bool isSoul(entity.As<SoulInfo>());
    if (isSoul) EventCenter::Dispatch(Events::DropSoul, Pin<Sprite>(), float(count));
    if (!isSoul && editorId < 1 && entity->dbData.putBag != 1) return;
    entity->GetIcon("Normal", [entity, count](const Pin<Sprite>& sprite) {
        if (!sprite || !entity) return;
        EventCenter::Dispatch(Events::DropProps, sprite, float(count),
                              entity->Tint(entity->GetText("Title")));
    });
}

int BagManager::PutToBag(const Ref<PropEntity>& entity, int count, int editorid,
                         const std::vector<std::string>& matchStr, PutBagFlag flag) {
    // With GMUI present a count of zero or less goes on: -2 turns a stack of 5 into 3, without a
    // notice.
    if (count <= 0 && !(GamePlay::Instance() && GamePlay::Instance()->GMUI)) return 0;
    if (entity->dbData.putBag == 1) {
        bool atOnce = !IsUpToLevel();
        // Comes before Add, since NewGame would otherwise drop the new item with the old ones.
        if (atOnce) BeginNextRun();
        Add(entity, count, editorid, matchStr);
        if (atOnce) SaveAtOnce();
    }
    if (!Has(flag, PutBagFlag::NotPizoZi) && count > 0)
        Guarded("pick-up notice", [&] { ShowNotice(entity, count, editorid); });
    return count;
}

void BagManager::Use(Ref<BagItem> item) {
    auto entity = item->entity;
    entity->OnButtonInBag(item);
    AnalyticsEvent::SendEvent(AnalyticsType::UseProps, std::to_string(entity->dbData.ID), true);
}

// Takes from the entries in bag order and removes those that reach zero. With entries of 3 and 4,
// a count of 5 removes the first, leaves 2 in the second and returns 5; a count of 9 empties both
// and returns 7. The change isn't saved here.
int BagManager::ConsumeItem(const Ref<PropEntity>& entity, int count) {
    if (entity->dbData.putBag != 1) return 0;
    int taken = 0;
    for (auto& item : std::vector(bagList)) {
        if (taken >= count) break;
        if (item->entity != entity) continue;
        int part = std::min(count - taken, item->count);
        taken += part;
        item->SetCount(item->count - part);
        if (item->count == 0) Remove(item);
    }
    return taken;
}

int BagManager::ConsumeItem(int id, int count) {
    auto item = FindItem(id);
    return item ? ConsumeItem(item, count) : 0;
}

int BagManager::GetBagItemNum(int id) {
    auto item = FindItem(id);
    return item ? item->count : 0;
}

Ref<BagItem> BagManager::FindItem(int id) {
    for (auto& item : bagList)
        if (item->entity->dbData.ID == id) return item;
    return {};
}

Ref<BagItem> BagManager::Match(const Ref<IMatch>& target) {
    for (auto& item : bagList)
        if (item->CanMatch(target)) return item;
    return {};
}

bool BagManager::HaveBullet() {
    return std::any_of(bagList.begin(), bagList.end(), [](auto& item) {
        return item->count > 0 && item->entity->dbData.field == "BulletEntity";
    });
}

void BagManager::SetRedPoint(const Ref<RedPoint>& point) {
    std::vector<Ref<IRedPoint>> items;
    for (auto& item : bagList) items.push_back(Ref<BagItem>(item));
    if (point) point->SetTarget(items);
}

void BagManager::BagSort() {
    // Entries with equal indexes keep their order. The new order also decides which entry
    // FindItem, Match and ConsumeItem meet first.
    std::stable_sort(bagList.begin(), bagList.end(), [](auto& a, auto& b) {
        return a->entity->dbData.collectionIndex < b->entity->dbData.collectionIndex;
    });
}

// Whoever plays a night again finds its sword again: the second one is no other sword.
static bool IsCopy(const BagItem& item, const std::vector<Ref<BagItem>>& shown) {
    return item.entity.As<PermanentEntity>() && !item.showCount() &&
           std::any_of(shown.begin(), shown.end(), [&](auto& one) { return one->entity == item.entity; });
}

void BagManager::FillIntoByCollectionType(std::vector<std::vector<Ref<BagItem>>>& lists) {
    // A negative type turns into a huge size_t and fails the size check, like one beyond the
    // caller's lists; such entries are left out.
    for (auto& item : bagList)
        if (auto tab = size_t(item->entity->collectionType());
            tab < lists.size() && !IsCopy(*item, lists[tab]))
            lists[tab].push_back(item);
}
