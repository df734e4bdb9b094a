/*
 * Turns bag entries into save records and back, names the file and key they are saved under, and
 * joins them to the matches of their keys. BagManager numbers the copies before writing, as the
 * save key depends on copy.
 */
#include "game/progression/BagItem.h"

#include "framework/core/values/ExtendUtil.h"
#include "game/data/SaveStore.h"
#include "game/progression/BagManager.h"

BagItem::BagItem(const Ref<PropEntity>& entity, int count, int editorId, std::vector<std::string> match)
    : entity(entity), count(count), editorId(editorId), matchInfo(std::move(match)) {}

Pin<BagItem> BagItem::Read(const std::string& record) {
    auto fields = ExtendUtil::Split(record, '|');
    if (fields.size() < 4) return {};
    auto entity = PropEntity::GetEntity(ExtendUtil::ToInt(fields[0]));
    if (!entity) return {};
    return New<BagItem>(entity, ExtendUtil::ToInt(fields[1]), ExtendUtil::ToInt(fields[3]),
                        ExtendUtil::Split(fields[2], '_'));
}

// Item 7 with count 3, keys a and b and editor id 0 gives "7|3|a_b|0", which Read splits in the
// same order.
std::string BagItem::GetWriteDate() {
    std::string keys;
    for (auto& key : matchInfo)
        if (!key.empty()) keys += (keys.empty() ? "" : "_") + key;
    return std::to_string(entity->dbData.ID) + "|" + std::to_string(count) + "|" + keys + "|" +
           std::to_string(editorId);
}

std::string BagItem::localFileName() const {
    bool isKept = entity.As<PermanentEntity>() || entity->dbData.isCollection == 1;  // artifacts, too
    return isKept || BagManager::isForNextRun ? SaveStore::save2Path : SaveStore::savePath;
}

std::string BagItem::BagSaveId() const {
    std::string id = "Bag_" + std::to_string(entity->dbData.ID);
    return copy ? id + "_" + std::to_string(copy + 1) : id;
}

void BagItem::InitMatch() {
    // A repeated call, as when a level begins, mustn't join twice, so the old matches are left
    // first.
    LeaveMatch();
    for (auto& key : matchInfo) {
        if (key.empty()) continue;
        matchObject.push_back(Match::GetMatch(key, "Battle"));
        matchObject.back()->TryAddToStore(Ref<IMatch>(this));
    }
}

void BagItem::LeaveMatch() {
    // The list is emptied before the loop, so a second call finds nothing to leave.
    for (auto& match : std::exchange(matchObject, {})) match->RemoveMatch(Ref<IMatch>(this));
}

bool BagItem::CanMatch(const Ref<IMatch>& target) {
    return std::any_of(matchObject.begin(), matchObject.end(),
                       [&](auto& match) { return match->CanMatch({target}); });
}

void BagItem::SetStation(CollectionStation value) {
    if (entity->SetStation(value)) onSwitchStation();
}
