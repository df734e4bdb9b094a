#include "game/progression/UnfinishedGrant.h"

#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SaveFileStore.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/progression/BagManager.h"

using Project::Data::PlayerSaveDataAdd;

// What must be there: a counter as it is now, or at least so many of an item. The same is kept in arg3, as
// "IapPayCount30104:1|20032:6".
static std::map<std::string, int> wanted;

static void Keep() {
    std::string text;
    for (auto& [what, count] : wanted) text += (text.empty() ? "" : "|") + what + ":" + std::to_string(count);
    DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().Update([](auto& row) { return row.ID == 1; },
                                                                  "arg3", text);
}

static int InBag(int id) {
    int sum = 0;
    for (auto& item : BagManager::bagList)
        if (item->entity->dbData.ID == id) sum += item->count;
    return sum;
}

static Method ForgetWhenSaved() {
    static int latest = 0;
    int mine = ++latest;
    for (int frame = 0; frame < 3; frame++) co_await Async::WaitForEndOfFrame();
    co_await Async::WaitUntil(SaveFileStore::isSaved);
    if (mine != latest) co_return;
    wanted.clear();
    Keep();
}

void UnfinishedGrant::Note(const RewardBag& bag) {
    std::vector<Ref<PropEntity>> items;
    for (auto& line : bag.content)
        if (auto item = line->reward.As<PropEntity>()) items.push_back(item);
    Note(items, {{bag.payCountKey(), bag.payCount() + 1}});
}

void UnfinishedGrant::Note(const std::vector<Ref<PropEntity>>& items,
                           const std::map<std::string, int>& counters) {
    for (auto& [key, value] : counters) wanted[key] = value;
    for (auto& item : items)
        if (item->dbData.putBag == 1) wanted[std::to_string(item->dbData.ID)] = InBag(item->dbData.ID);
    Keep();
    ForgetWhenSaved();
}

void UnfinishedGrant::Finish() {
    wanted.clear();
    auto row = DataMgr::Instance().GetSqlService<PlayerSaveDataAdd>().WhereID(1);
    if (!row || row->arg3.empty()) return;
    for (auto& entry : ExtendUtil::Split(row->arg3, '|')) {
        auto parts = ExtendUtil::Split(entry, ':');
        if (parts.size() != 2) continue;
        int count = ExtendUtil::ToInt(parts[1]), id = ExtendUtil::ToInt(parts[0]);
        auto item = PropEntity::GetEntity(id);
        if (!item)
            LocalFileMgr::SetInt(parts[0], count);
        else if (int missing = count - InBag(id); missing > 0)
            BagManager::PutToBag(item, missing, 0, {}, PutBagFlag::NotPizoZi);
    }
    ForgetWhenSaved();
}
