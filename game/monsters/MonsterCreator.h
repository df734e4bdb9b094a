#pragma once

#include "engine/object/SceneObject.h"
#include "engine/time/Method.h"
#include "framework/data/ISaveStore.h"
#include "game/flow/IMissionEditor.h"
#include "game/flow/IMonster.h"
#include "game/flow/LevelEvents.h"
#include "game/flow/NodeBase.h"
#include "game/monsters/MonsterLevel.h"

class AttackMonster;
class Monster;
class MonsterCreator;

LAMPLIT_DEFINE_ENUM(PatrolType, Loop, Pingpong, Random)

LAMPLIT_DEFINE_ENUM(BehaviorType, None, Idle, Parallel, Chase)  // None: it idles, too

// What a monster is about when it comes to life. "Idle" with "1" sleeps, with "2" kneels.
struct MonsterBornStation {
    LAMPLIT_DESCRIBE(MonsterBornStation, (), bornStation, behavior, Args)
    std::vector<MonsterStation> bornStation;  // flags
    BehaviorType behavior = BehaviorType::None;
    std::vector<std::string> Args;
    MonsterStation flags() const;
    Module::Args args() const { return Module::Args(Args.begin(), Args.end()); }
};

// What a monster knows of its place in the level: its spawner's settings when it was loaded.
struct MonsterEditorData {
    MonsterEditorData() = default;
    explicit MonsterEditorData(MonsterCreator& creator);

    int id = 0;
    std::vector<MonsterLeveEditor> levelEditor;
    Ref<MonsterCreator> creator;
    bool loadHide = false, notNav = false;
    int dropId = 0;
    std::vector<std::string> matchInfo;
    MonsterModelName modeName;  // another one for the next form
    MonsterBornStation bornStation, resetStation;
};

// One monster of a level, at its place: loads it when its node is reached, steps it, and remembers whether it
// lives.
//     {"name": "Guard", "position": [2, 0, 5], "MonsterCreator": {"id": 3, "modeName": "ManBody",
//      "loadNodeID": 2, "bornStation": {"behavior": "Parallel"}, "patrolPoint": ["/Round/1", "/Round/2"]}}
class MonsterCreator : public Component,
                       public IMissionEditor,
                       public ISaveStore,
                       public IEventReceiver,
                       public IEventSender {
    LAMPLIT_OBJECT(MonsterCreator, (Component), id, specialName, loadNodeID, modeName, loadHide, save, notNav,
                   resetOnPlayerDead, bornStation, resetStation, dropId, matchInfo, levelEditor, eventSenders,
                   eventRecivers, patrolType, patrolWaitTime, patrolPoint)

public:
    using Answer = std::function<void(const Ref<Monster>&)>;

    static inline std::vector<Ref<MonsterCreator>> creatList;  // all there are, in order

    int id = 0;               // unique in its level
    std::string specialName;  // key of a name of its own
    int loadNodeID = 1;       // the task node in which it appears
    MonsterModelName modeName{"ManBody"};
    bool loadHide = false;          // until an event shows it
    bool save = true;               // dead ones stay dead in a continued run
    bool notNav = false;            // never walks
    bool resetOnPlayerDead = true;  // comes back with the player, also when it slept or was dead
    MonsterBornStation bornStation, resetStation;  // at first; when it comes home
    int dropId = 0;                                // 0: that of its row
    std::vector<std::string> matchInfo;
    std::vector<MonsterLeveEditor> levelEditor;  // the first counts; empty: that of the model
    std::vector<EventSenderEditor> eventSenders;
    std::vector<EventReciverEditor> eventRecivers;
    PatrolType patrolType = PatrolType::Loop;
    float patrolWaitTime = 0;  // at each point; 0: that of its row
    std::vector<Ref<Transform>> patrolPoint;

    InitStation initStation = InitStation::Unload;  // how far its monster's life has come
    float toPlayerDistance = 0;                     // of the spawner or its monster, whichever is nearer
    Ref<Monster> monster;                           // absent before it is loaded and after it is gone
    bool comesOn = false;                           // an event shows it, and it doesn't stand there yet

    // Loads a model below the parent and hands it its settings.
    static void CreatMonster(const MonsterEditorData& data, const Ref<Transform>& parent, Answer callback);
    void LoadModel();
    void LoadModel(Answer callback);
    void DestroyMonster();
    void SetMonsterActive(bool active, std::function<void()> callback = nullptr);
    Method Show();
    void BackToBornState();
    void OnNodeEnter(NodeBase& node);
    void TrySendEvent(SendEventCondition condition, const std::vector<std::string>& args);
    float GetToPlayerDistance() const;
    void Save();

    void OnEnterBattle(EnterNodeType type) override;

    std::string localFileName() const override { return "SaveData"; }
    OptionalText localGroup() const override { return "Monster"; }
    OptionalText localUid() const override { return "MonsterSave_" + std::to_string(id); }
    std::string GetWriteDate() override { return std::to_string(int(initStation)); }

    int key() const override { return id; }
    const std::vector<Pin<EventReceiver>>& receiver() const override { return _receiver; }
    std::vector<EventSender>& sender() override { return _sender; }
    void EventCallback(int, Ref<IEventCallback>) override {}
    void RunLogical(const LevelAction& action) override;
    bool TryPredicate(SendEventCondition predicate, const std::vector<std::string>& sendArg,
                      const std::vector<std::string>& predicateArgs) override;

    void OnCreated() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    Method SwitchBehavior(std::string name);

    std::vector<Pin<EventReceiver>> _receiver;
    std::vector<EventSender> _sender;
    std::vector<Answer> waiting;  // for the model that is on its way
};

// Above the spawners of a stretch of a level.
class MonsterParent : public Component {
    LAMPLIT_OBJECT(MonsterParent, (Component), idPool)

public:
    Vector2 idPool;  // from, to: the ids that its spawners may have
    Ref<MonsterCreator> Find(int id) const;
};
