#include "game/props/finds/DropCtrl.h"

#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/TaskNode.h"

static std::string Joined(const std::vector<std::string>& parts, const char* between) {
    std::string text;
    for (auto& part : parts) text += (&part == &parts.front() ? "" : between) + part;
    return text;
}

// "drop|x^y^z|key^key", and "_" between them.
static std::string Record(const Drop& drop, const Vector3& at) {
    return Joined({std::to_string(drop.dbData->ID),
                   Joined({Culture::Text(at.x), Culture::Text(at.y), Culture::Text(at.z)}, "^"),
                   Joined(drop.match, "^")},
                  "|");
}

void DropCtrl::Save() {
    std::vector<std::string> records;
    for (auto& bag : drops)
        if (bag) records.push_back(Record(*bag->drop, bag->transform().position()));
    for (auto& [drop, place] : coming)
        if (drop) records.push_back(Record(*drop, place));
    SaveStore::Write(saveKey, Joined(records, "_"), "Drop");
}

void DropCtrl::Expect(const Ref<Drop>& drop, const Vector3& place) {
    if (drop->dbData) coming.emplace_back(drop, place);
}

void DropCtrl::Forget(const Drop& drop) {
    std::erase_if(coming, [&](auto& one) { return !one.first || one.first.Get() == &drop; });
}

void DropCtrl::Lay(DropBag& bag) {
    Forget(*bag.drop);
    if (bag.drop->dbData && bag.drop->dbData->saveData == 1) drops.push_back(&bag);
}

void DropCtrl::OnRestart(EnterNodeType enterType) {
    isBack = enterType == EnterNodeType::FromSave;
}

// What is in them, chance decides anew, and some of it comes to the player at once, with all that works on
// him. Who comes back only for the level's end has had them.
void DropCtrl::OnStartFight(NodeBase&) {
    auto node = BattleController::currNode();
    bool isWon = node && node->station == NodeStation::Complete;
    if (!isBack || isWon) return;
    auto text = SaveStore::Read(saveKey);
    if (!text || text->empty()) return;
    for (auto& record : ExtendUtil::Split(*text, '_')) {
        auto fields = ExtendUtil::Split(record, '|');
        auto place = fields.size() == 3 ? ExtendUtil::Split(fields[1], '^') : std::vector<std::string>();
        if (place.size() != 3) {
            Log::Error("a loot bag's record can't be read: ", record);
            continue;
        }
        Vector3 at{ExtendUtil::ToFloat(place[0]), ExtendUtil::ToFloat(place[1]),
                   ExtendUtil::ToFloat(place[2])};
        auto keys = fields[2].empty() ? std::vector<std::string>() : ExtendUtil::Split(fields[2], '^');
        New<Drop>(ExtendUtil::ToInt(fields[0]))->GetDropBag(at, keys);
    }
}
