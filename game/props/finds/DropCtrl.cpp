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
void DropCtrl::Save() {
    std::vector<std::string> records;
    for (auto& bag : drops) {
        if (!bag) continue;
        Vector3 at = bag->transform().position();
        records.push_back(
            Joined({std::to_string(bag->drop->dbData->ID),
                    Joined({Culture::Text(at.x), Culture::Text(at.y), Culture::Text(at.z)}, "^"),
                    Joined(bag->drop->match, "^")},
                   "|"));
    }
    SaveStore::Write(saveKey, Joined(records, "_"), "Drop");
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
