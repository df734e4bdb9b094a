/*
 * Brings a level's things in when a node begins, and saves them together with two lists of its
 * own. Entering a node stores the node and the entry type for a step, which hands both to the
 * creators. Once these have called back, the step reads the lists if the level comes from a save,
 * and then tells the battle flow that "loadPros" is finished. Saving goes through the creators
 * first and writes the lists under the same keys that reading uses.
 */
#include "game/props/PropsCtrl.h"

#include "engine/object/Fields.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/waits/Voter.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/LevelSlips.h"
#include "game/flow/NodeParent.h"
#include "game/props/things/WayProp.h"

void PropsCtrl::OnNodeEnter(NodeBase& entered, EnterNodeType type) {
    node = Ref<NodeBase>(entered).As<TaskNode>();
    enterType = type;
    loadPros = Step(&PropsCtrl::LoadPros);
}

static void TellVainWays(const TaskNode& node, std::set<int> ids) {
    // Ways have no creator, so their ids join the set before the conditions are compared with it;
    // hidden ways count too.
    if (node.nodeParent)
        for (auto& way : node.nodeParent->sceneObject().GetComponentsInChildren<WayProp>(true))
            ids.insert(way->creatorId);
    for (auto kind : {PredicateType::Intaractive, PredicateType::AddStation, PredicateType::RemoveStation})
        TellVain(node, kind, ids);
}

void PropsCtrl::LoadPros() {
    // A copy, so that the number of votes and the loop below agree even if the list changes while
    // creators work.
    auto creators = PropsCreator::editorList;
    auto ids = IdsOf(creators);
    if (node) TellVainWays(*node, std::move(ids));
    auto done = [self = Ref<PropsCtrl>(this)] {
        if (!self) return;
        if (self->enterType == EnterNodeType::FromSave) self->ReadLists();
        // The step is cleared before the flow hears of it, since the flow may go on at once.
        self->loadPros = nullptr;
        BattleController::NextFinishAction("loadPros");
    };
    auto voter = New<Voter>(int(creators.size()), done);
    for (auto& creator : creators)
        creator->OnNodeEnter(
            node, [voter](auto&) { voter->Add(); }, enterType);
}

template <class T>
static void ReadList(const char* key, std::vector<T>& list) {
    auto text = SaveStore::Read(key);
    // A missing or empty entry leaves the list as it is. Text that cannot be parsed gives no
    // array, so the list ends up empty.
    if (!text || text->empty()) return;
    auto json = Json::parse(*text, nullptr, false);
    Reader reader(key);
    list.clear();
    if (json.is_array()) ReadValue(reader, json, list);
}

void PropsCtrl::ReadLists() {
    ReadList(countListKey, countDownList);
    ReadList(popupedPropKey, propPopupedMarkList);
}

void PropsCtrl::Save() {
    for (auto& creator : PropsCreator::editorList) creator->Save();
    SaveStore::Write(countListKey, WriteValue(countDownList).dump(), "");
    SaveStore::Write(popupedPropKey, WriteValue(propPopupedMarkList).dump(), "");
}

bool PropsCtrl::IsPopuped(int id) const {
    return ExtendUtil::Contains(propPopupedMarkList, id);
}

void PropsCtrl::AddCountDownCreator(const CountDownSave& countDown) {
    // The first entry of a creator wins: after {7, 30}, adding {7, 10} changes nothing and 30
    // stays.
    if (!HaveCountDownCreator(countDown.creatorId)) countDownList.push_back(countDown);
}

bool PropsCtrl::HaveCountDownCreator(int id) const {
    return std::any_of(countDownList.begin(), countDownList.end(),
                       [=](auto& one) { return one.creatorId == id; });
}
