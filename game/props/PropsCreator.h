#pragma once

#include "framework/data/ISaveStore.h"
#include "game/flow/IMissionEditor.h"
#include "game/flow/LevelEvents.h"
#include "game/flow/TaskNode.h"
#include "game/props/InteractiveObject.h"

class PropEntity;
class PropsBase;

// A thing as the level's save keeps it.
class PropSave {
public:
    RunLogicalName lastRunLogical{};  // the action to bring it back by
    std::vector<std::string> runlogicalArgs;
    std::vector<int> reciverCount;  // how often each receiver has answered
    OptionalText propsData;         // its class's own
    int interactiveCount = 0;
    SaveStation saveStation{};
    bool mapIsGet = false;
    bool isDirty = false;

    std::string Write() const;
    static std::optional<PropSave> Read(const std::string& text);  // none for one that this build can't read
};

struct CreatorExtuil {
    LAMPLIT_DESCRIBE(CreatorExtuil, (), mapType, mapId, areaId)
    MapType mapType = MapType::Prop;
    int mapId = 0, areaId = 0;
};

// A template of Props/Scene, and the item with this model.
struct PropModelName {
    std::string name;
};
void ReadValue(Reader& reader, const Json& json, PropModelName& model);  // one that isn't there is a fault

// Places a thing in a level: which model, how it begins, what it sends and answers to. The model itself is
// made when a node is entered, below this object.
//     {"name": "CourtDoor", "position": [0, 0, 6], "PropsCreator": {"id": 12, "modelName": "Door"}}
class PropsCreator : public Component,
                     public IMissionEditor,
                     public ISaveStore,
                     public IEventReceiver,
                     public IEventSender,
                     public IMapInfo {
    LAMPLIT_OBJECT(PropsCreator, (Component), id, formerId, group, interactiveTips, uiShowTips, asks,
                   isTrigger, isLight, modelName, creatHide, bounds, staticLoad, props, _loadNodes,
                   _initNodes, _unloadNodes, unloadUnDestroy, initLogical, initLocalCount,
                   remainInteractiveCount, count, saveFileName, matchInfo, extuil, eventSenders,
                   eventRecivers)

public:
    static constexpr const char* ModelPath = "Props/Scene/{0}.prefab";
    static constexpr const char* NormalTriggerPath = "Props/Scene/NormalTrigger.prefab";
    static std::string GetPrefabPath(const std::string& name);
    static inline std::vector<Ref<PropsCreator>> editorList;    // all of the level, as they were made
    using Answer = std::function<void(const Ref<PropsBase>&)>;  // absent when there is none

    int id = 0;         // unique in its mission: saves, events and the graph's conditions name it
    int formerId = 0;   // by which saves of earlier versions know it
    std::string group;  // one of several, of which chance picks
    std::string interactiveTips, uiShowTips;  // keys of texts: after a use, beside the prompt
    std::string asks;                         // and before one that can't be undone
    bool isTrigger = false;                   // a box that feels the player pass, instead of a model
    bool isLight = false;                     // the box doesn't feel who stands behind something
    PropModelName modelName;
    bool creatHide = false;        // it begins switched off
    Bounds bounds{{}, {1, 1, 1}};  // of the trigger
    bool staticLoad = false;       // `props` stands in the level already
    Ref<PropsBase> props;          // once it is loaded
    int _loadNodes = 0, _initNodes = 0;
    int _unloadNodes = 0;          // it is gone for good from there on: 1 for node 1, 2 for 2, 4 for 3 …
    bool unloadUnDestroy = false;  // what is left of it stays to be seen
    PropsInitLogical initLogical;
    int initLocalCount = -1;          // in so many games on this device; -1: in all
    int remainInteractiveCount = -1;  // so often can it be used; -1: always
    int count = 1;                    // items that it holds
    // "SaveData" goes with the level's progress; "SaveData2" stays when a new game begins.
    std::string saveFileName = "SaveData";
    std::vector<std::string> matchInfo;  // keys that it shares with what opens it
    CreatorExtuil extuil;
    std::vector<EventSenderEditor> eventSenders;
    std::vector<EventReciverEditor> eventRecivers;

    Ref<PropEntity> entity;
    std::optional<PropSave> propSave;
    bool _isGet = false;     // it was used
    bool isRenamed = false;  // since the save was made that goes on
    SaveStation saveStation() const { return _saveStation; }

    // The one road for whatever happens to the prop.
    void RunLogical(const LevelAction& action) override;
    void TrySendEvent(SendEventCondition condition, const std::vector<std::string>& args);
    bool HasSent(int eventId) const;  // as far as its state tells
    bool TryPredicate(SendEventCondition predicate, const std::vector<std::string>& sendArg,
                      const std::vector<std::string>& predicateArgs) override;
    void EventCallback(int, Ref<IEventCallback>) override {}
    Ref<IEventCallback> asSender() { return Ref<IEventSender>(this); }  // of what its prop does to itself
    void InitEvent();
    int key() const override { return id; }
    std::vector<EventSender>& sender() override { return _sender; }
    const std::vector<Pin<EventReceiver>>& receiver() const override { return _receiver; }

    void OnEnterBattle(EnterNodeType type) override;
    void OnNodeEnter(const Ref<TaskNode>& node, const Answer& callback, EnterNodeType enterType);
    void LoadModel(std::function<void()> callback);
    void InitPropNew(const Answer& callback);
    void InitPropFromSave(const PropSave& save, const Answer& callback, EnterNodeType enterType);
    void ManualLoadUnloadProps(bool load);
    void SetActiveLayer();
    bool ShouldUnload(int curNodeId) const { return InMask(_unloadNodes, curNodeId); }
    bool ShouldLoad(int curNodeId) const { return InMask(_loadNodes, curNodeId); }
    bool ShouldInit(int curNodeId) const { return InMask(_initNodes, curNodeId); }

    void LoadSave();
    void Save();
    void FlushData(RunLogicalName logical, const std::vector<std::string>& args);
    void SetDirty();  // something that is saved with the prop has changed
    std::string localFileName() const override { return saveFileName; }
    OptionalText localGroup() const override { return "Props"; }
    OptionalText localUid() const override { return UidOf(id); }
    std::string GetWriteDate() override;

    bool isGet() const override;
    MapType mapType() const override { return extuil.mapType; }
    int mapId() const override { return extuil.mapId; }
    bool canAddMap() const;

    void OnCreated() override;
    void OnStart() override;
    void OnDestroyed() override;

private:
    void Reset(LevelAction action);
    void Init(const PropsInitLogical& logical, const std::string& customData, const Answer& callback,
              EnterNodeType enterType);
    void StandAsLeft(const Answer& callback);

    static std::string UidOf(int id) { return "Props_" + std::to_string(id); }
    static bool InMask(int mask, int node) { return node >= 1 && node <= 31 && mask >> (node - 1) & 1; }

    SaveStation _saveStation{};
    std::vector<EventSender> _sender;
    std::vector<Pin<EventReceiver>> _receiver;
};
