#include "game/flow/MissionGraph.h"

#include <set>

#include "framework/core/objects/ExtendObjects.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/IMissionEditor.h"
#include "game/flow/NodeParent.h"

template <class T>
static Pin<NodeBase> Read(Reader& reader, Json json) {
    auto node = New<T>();
    json.erase("class");
    ReadFields(reader, json, *node);
    return node;
}

void ReadValue(Reader& reader, const Json& json, Pin<NodeBase>& node) {
    std::string kind = json.is_object() ? json.value("class", "") : "";
    if (kind == TaskStart::className)
        node = Read<TaskStart>(reader, json);
    else if (kind == TaskNode::className)
        node = Read<TaskNode>(reader, json);
    else if (kind == TaskEnd::className)
        node = Read<TaskEnd>(reader, json);
    else
        reader.Fault("expected a TaskStart, TaskNode or TaskEnd");
}

std::vector<Ref<TaskNode>> MissionGraph::TaskNodes() const {
    std::vector<Ref<TaskNode>> found;
    for (auto& node : nodes)
        if (auto task = node.As<TaskNode>()) found.push_back(task);
    return found;
}

static Ref<TaskNode> FirstOpen(const std::vector<Ref<NodeBase>>& list) {
    for (auto& node : list)
        if (auto task = node.As<TaskNode>(); task && task->station != NodeStation::Locked) return task;
    return {};
}

// Completes whatever leads to a stretch where the player has been; false when the node leads to none.
static bool CompleteWayOf(const Ref<NodeBase>& node, std::set<Ref<NodeBase>>& seen) {
    if (!seen.insert(node).second) return false;
    bool leads = false;
    for (auto& next : node->nextNode) leads |= CompleteWayOf(next, seen);
    auto task = node.As<TaskNode>();
    if (task && leads) task->CompleteNode();
    return task && task->station != NodeStation::Locked;
}

// The save is an older version's, which lacked stretches or had others instead. Whoever is behind a new one
// stays there: it may want what lay before it. Where his own has gone, the next one begins.
static void GoOnWhereBothKnow(const MissionGraph& graph) {
    Ref<NodeBase> last = graph.startNode();
    std::set<Ref<NodeBase>> seen;
    if (!last) return;
    CompleteWayOf(last, seen);
    while (auto next = FirstOpen(last->nextNode)) {
        if (next->station == NodeStation::Running || !seen.erase(next)) return;  // a graph may lead back
        last = next;
    }
    for (auto& next : last->nextNode)
        if (auto task = next.As<TaskNode>(); task && last.As<TaskNode>()) return task->RunningNode();
}

void MissionGraph::InitNodeStation(EnterNodeType type) {
    std::erase(nodes, nullptr);  // those that could not be read
    std::set<int> ids;           // by which saves know them
    for (auto& task : TaskNodes())
        if (!ids.insert(task->id).second)
            Log::Error(address, ": ", task->name, " has the id ", task->id, ", and so has another stretch");
    for (auto& node : nodes) {
        node->nextNode.clear();
        for (auto& name : node->outPort) {
            auto next =
                std::find_if(nodes.begin(), nodes.end(), [&](auto& other) { return other->name == name; });
            if (next != nodes.end())
                node->nextNode.push_back(*next);
            else
                Log::Error(address, ": ", node->name, " leads to ", name, ", which is no node");
        }
    }
    if (type == EnterNodeType::FromSave) {
        // What the save doesn't know, its version lacked; here it may still be as it was played last.
        auto tasks = TaskNodes();
        if (std::any_of(tasks.begin(), tasks.end(), [](auto& task) { return SaveStore::Read(*task); }))
            for (auto& task : tasks) task->LockNode();
        for (auto& task : tasks)
            if (auto saved = SaveStore::Read(*task)) EnumFromName(*saved, task->station);
        if (!GetFirstNode()) GoOnWhereBothKnow(*this);
    } else if (type == EnterNodeType::Restart) {
        for (auto& task : TaskNodes()) task->LockNode();
        for (auto& node : nodes) {
            if (!node.As<TaskStart>()) continue;
            for (auto& next : node->nextNode)
                if (auto first = next.As<TaskNode>()) return first->RunningNode();
        }
    }
}

void MissionGraph::LoadEditor(EnterNodeType type) {
    auto root = BattleController::root();
    if (!root) return Log::Error("the battle scene has no BattleController: ", address, " stays empty");
    for (auto& task : TaskNodes()) {
        if (!task->parentPrefab) continue;
        auto& object = task->parentPrefab->Instantiate(&root->sceneObject());
        task->nodeParent = ExtendUtil::AddOrGetComponent<NodeParent>(object);
        task->nodeParent->node = task;
        for (auto& editor : object.GetComponentsInChildren<IMissionEditor>(true))
            Guarded(task->name.c_str(), [&] { editor->OnEnterBattle(type); });
    }
}

Ref<TaskStart> MissionGraph::startNode() const {
    for (auto& node : nodes)
        if (auto start = node.As<TaskStart>()) return start;
    return {};
}

Ref<TaskNode> MissionGraph::GetFirstNode() {
    for (auto& node : nodes)
        if (node.As<TaskStart>())
            if (auto first = GetRunningNode(node->nextNode)) return first;
    return {};
}

static bool LeadsToEnd(const TaskNode& task) {
    return std::any_of(task.nextNode.begin(), task.nextNode.end(),
                       [](auto& next) { return bool(next.template As<TaskEnd>()); });
}

Ref<TaskNode> MissionGraph::GetRunningNode(const std::vector<Ref<NodeBase>>& list) {
    std::set<Ref<TaskNode>> passed;  // a graph may lead back
    auto task = FirstOpen(list);
    while (task && task->station != NodeStation::Running) {
        auto next = passed.insert(task).second ? FirstOpen(task->nextNode) : Ref<TaskNode>();
        if (!next && LeadsToEnd(*task)) return task;
        task = next;
    }
    return task;
}

Ref<TaskNode> MissionGraph::GetNode(int id) const {
    for (auto& task : TaskNodes())
        if (task->id == id) return task;
    return {};
}
