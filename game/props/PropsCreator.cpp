/*
 * Carries a thing of the level from its saved record to a running prop and back. When the battle
 * begins the record is read or started afresh; entering a node then loads the model and
 * initialises it from that record or from the authored start. Later actions come through
 * RunLogical, which hands them to the prop and notes in propSave what must survive. Each such
 * change marks the record dirty and asks for one delayed save, and GetWriteDate gathers the last
 * values when it is written. Loading may answer later, so its callbacks check that the creator
 * still exists.
 */
#include "game/props/PropsCreator.h"

#include "engine/asset/Assets.h"
#include "engine/physics/Collider.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/objects/Group.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleController.h"
#include "game/props/PropsBase.h"

// Enumerations are written as their numbers, so renumbering one changes the meaning of existing
// saves. Without receiver counts or propsData a null is written, which Read takes as empty.
std::string PropSave::Write() const {
    Json counts;
    if (!reciverCount.empty()) counts = reciverCount;
    return Json{{"isDirty", false},
                {"lastRunLogical", int(lastRunLogical)},
                {"runlogicalArgs", runlogicalArgs},
                {"reciverCount", counts},
                {"propsData", propsData ? Json(*propsData) : Json()},
                {"interactiveCount", interactiveCount},
                {"saveStation", int(saveStation)},
                {"mapIsGet", int(mapIsGet)}}
        .dump();
}

// Parsing doesn't throw here: broken text gives a value that is no object. lastRunLogical and
// saveStation must be there, while the other fields fall back to their defaults. A value of the
// wrong type inside makes the whole record unreadable, so no half-filled one is returned.
std::optional<PropSave> PropSave::Read(const std::string& text) {
    auto json = Json::parse(text, nullptr, false);
    if (!json.is_object()) return {};
    PropSave save;
    try {
        save.lastRunLogical = RunLogicalName(json.at("lastRunLogical").get<int>());
        if (auto& args = json["runlogicalArgs"]; args.is_array())
            save.runlogicalArgs = args.get<std::vector<std::string>>();
        if (auto& counts = json["reciverCount"]; counts.is_array())
            save.reciverCount = counts.get<std::vector<int>>();
        if (auto& data = json["propsData"]; data.is_string()) save.propsData = data.get<std::string>();
        save.interactiveCount = json.value("interactiveCount", 0);
        save.saveStation = SaveStation(json.at("saveStation").get<int>());
        save.mapIsGet = json.value("mapIsGet", 0) == 1;
    } catch (const Json::exception&) {
        return {};
    }
    return save;
}

// The name goes into the place of {0}: "Door" gives "Props/Scene/Door.prefab".
std::string PropsCreator::GetPrefabPath(const std::string& name) {
    return ExtendUtil::Format(ModelPath, {name});
}

// An empty name is accepted, because a trigger has no model of its own.
void ReadValue(Reader& reader, const Json& json, PropModelName& model) {
    Engine::ReadValue(reader, json, model.name);
    std::string address = PropsCreator::GetPrefabPath(model.name);
    if (!model.name.empty() && Assets::Find(address).empty()) reader.Fault("there is no " + address);
}

// The first item whose prefab has the name of the model becomes the entity. Without a match, or
// for a trigger, it stays null, and canAddMap then answers true.
void PropsCreator::OnCreated() {
    editorList.push_back(this);
    if (isTrigger) return;
    for (auto& item : PropEntity::entityList)
        if (item->dbData.prefab == modelName.name) {
            entity = item;
            break;
        }
}

void PropsCreator::OnStart() {
    if (!group.empty()) Group::GetGroup(group, Ref<Object>(this));
}

void PropsCreator::OnDestroyed() {
    for (auto& receiver : _receiver) receiver->Dispose();
    std::erase(editorList, Ref<PropsCreator>(this));
}

// The level begins. A thing whose record is not to be found waits for its Active.
void PropsCreator::OnEnterBattle(EnterNodeType type) {
    // A creator that keeps its record in the second save file reads it however the level begins.
    // The others start here with an empty record.
    if (type == EnterNodeType::FromSave || saveFileName == SaveStore::save2Path) return LoadSave();
    propSave.emplace();
    _saveStation = SaveStation::UnActive;
}

void PropsCreator::LoadSave() {
    auto text = SaveStore::Read(*this);
    // The present id is tried first, then the former one: with formerId 12 the record "Props_12"
    // is looked up. isRenamed is set only if that second search finds something.
    if (!text && formerId) {
        text = SaveStore::Read(saveFileName, UidOf(formerId));
        isRenamed = bool(text);
    }
    propSave = text ? PropSave::Read(*text) : std::nullopt;
    if (text && !text->empty() && !propSave) Log::Error("prop ", id, ": its record can't be read: ", *text);
    _saveStation = propSave ? propSave->saveStation : SaveStation::UnActive;
    if (_saveStation == SaveStation::Unload && !_unloadNodes)
        _saveStation = SaveStation::Init;  // an earlier version of the level was done with it
}

// What has become of a thing in one stretch of the level holds in the next: taken, it is taken for good.
void PropsCreator::OnNodeEnter(const Ref<TaskNode>& node, const Answer& callback, EnterNodeType enterType) {
    // Once Unload is recorded it also holds at nodes whose bit isn't set. With _unloadNodes 2 the
    // thing goes at node 2, and at node 3 the saved station alone keeps it away.
    if (ShouldUnload(node->id) || _saveStation == SaveStation::Unload) {
        if (std::exchange(_saveStation, SaveStation::Unload) != SaveStation::Unload) SetDirty();
        if (enterType == EnterNodeType::FromSave && unloadUnDestroy && propSave) return StandAsLeft(callback);
        // Not saved, so that the record keeps the action before it, which StandAsLeft needs to
        // show what is left.
        if (props && !props->ContainStation(PropsStation::Destroyed))
            props->RunLogicalOnSelfNoSave(RunLogicalName::Destroy);
        return callback({});
    }
    // Within a running level nothing is loaded or initialised again; the answer is the prop that
    // stands there, or none.
    if (enterType == EnterNodeType::NextNode || enterType == EnterNodeType::SkipNode) return callback(props);
    LoadModel([self = Ref<PropsCreator>(this), callback, enterType] {
        if (!self) return callback({});
        bool isKept = enterType == EnterNodeType::FromSave || self->saveFileName == SaveStore::save2Path;
        if (self->propSave && isKept) {
            self->InitPropFromSave(PropSave(*self->propSave), callback, enterType);
        } else {
            if (enterType == EnterNodeType::FromSave)
                Log::Error("没有存档且SaveStation不是none : ", self->id);
            self->InitPropNew(callback);
        }
        // Comes after the initialisation, so that the prop has its state before its object is
        // switched off. The station is UnActive already, so this marks nothing dirty.
        if (self->_saveStation == SaveStation::UnActive) self->ManualLoadUnloadProps(false);
    });
}

// It is done with, but what is left of it is still to be seen when the level is continued.
void PropsCreator::StandAsLeft(const Answer& callback) {
    // The thing is first brought back by its last action and only then destroyed, so its remains
    // match how it was left. The node gets no prop as its answer, since this one is done with.
    LoadModel([self = Ref<PropsCreator>(this), callback] {
        if (self && self->props)
            self->InitPropFromSave(
                PropSave(*self->propSave),
                [](auto& left) {
                    if (left) left->RunLogicalOnSelfNoSave(RunLogicalName::Destroy);
                },
                EnterNodeType::FromSave);
        callback({});
    });
}

// The callback also runs when loading has failed, and props is then null, so callers must check
// it. A prop that is already there is answered at once, which makes repeated calls harmless.
void PropsCreator::LoadModel(std::function<void()> callback) {
    if (staticLoad) {
        if (props)
            props->creator = this, SetActiveLayer();
        else
            Log::Error(id, " 没有找到prop，检查静态加载相关！！！");
    }
    if (staticLoad || props) return callback();
    auto arrived = [self = Ref<PropsCreator>(this),
                    callback = std::move(callback)](const Ref<PropsBase>& made) {
        if (self && made) {
            self->props = made;
            made->creator = self;
            // All triggers share one template, which must carry a BoxCollider; its size and centre
            // come from the creator's bounds. creatHide has no effect on them.
            if (self->isTrigger) {
                auto box = made->sceneObject().GetComponent<BoxCollider>();
                box->size = self->bounds.size;
                box->center = self->bounds.center;
            } else if (self->creatHide) {
                made->sceneObject().SetActive(false);
            }
            self->SetActiveLayer();
        }
        callback();
    };
    AssetLoad::LoadSceneObject<PropsBase>(isTrigger ? NormalTriggerPath : GetPrefabPath(modelName.name),
                                          transform(), arrived);
}

// Templates are authored with what is seen on a layer that nothing meets.
void PropsCreator::SetActiveLayer() {
    for (auto& part : props->sceneObject().GetComponentsInChildren<Component>(true))
        if (part->sceneObject().layer == MaskLayer::UnVisiableProps)
            part->sceneObject().layer = props->ActiveLayer();
}

void PropsCreator::Init(const PropsInitLogical& logical, const std::string& customData,
                        const Answer& callback, EnterNodeType enterType) {
    if (!props) {
        Log::Error(id, "物品未加载");
        return callback({});
    }
    // Whatever fails in one thing, the level begins.
    Guarded(props->ClassName(), [&] { props->Init(logical, entity, customData, enterType); });
    // Outside the guard, so that whoever waits for this thing is answered even if its Init failed.
    callback(props);
}

// The record is replaced before Init, so that what the first action changes is noted in the new
// one.
void PropsCreator::InitPropNew(const Answer& callback) {
    propSave.emplace();
    LoadModel([self = Ref<PropsCreator>(this), callback] {
        if (self) self->Init(self->initLogical, "", callback, EnterNodeType::Restart);
    });
}

void PropsCreator::InitPropFromSave(const PropSave& save, const Answer& callback, EnterNodeType enterType) {
    _isGet = save.mapIsGet;
    LoadModel([self = Ref<PropsCreator>(this), save, callback, enterType] {
        if (!self) return;
        // Must be set before Init, because isActive asks for the count. With
        // remainInteractiveCount 1 and one use saved, 1 < 1 is false, and the thing comes back
        // used up.
        if (self->props) self->props->interactiveCount = save.interactiveCount;
        self->Init({save.lastRunLogical, {}, save.runlogicalArgs}, save.propsData.value_or(""), callback,
                   enterType);
    });
}

// Only notes the station and switches the object; it loads no model. Without a prop the note alone
// remains. A prop with the Hide station stays dark even when load is true, and a destroyed one
// isn't touched.
void PropsCreator::ManualLoadUnloadProps(bool load) {
    auto station = load ? SaveStation::Init : SaveStation::UnActive;
    if (std::exchange(_saveStation, station) != station) SetDirty();
    if (props && !props->ContainStation(PropsStation::Destroyed))
        props->sceneObject().SetActive(load && !props->ContainStation(PropsStation::Hide));
}

void PropsCreator::RunLogical(const LevelAction& action) {
    if (CommonTools::CommonLogical(action)) return;
    // Without a model only Active has an effect, and it is kept in the record; other actions are
    // dropped.
    if (!props) {
        if (action.logical == RunLogicalName::Active) ManualLoadUnloadProps(true);
        return;
    }
    if (action.logical == RunLogicalName::Reset) return Reset(action);
    // Pinned, because the action may do away with the prop, whose stations are still asked for
    // below.
    Pin<PropsBase> stays = props;
    stays->RunLogical(action);
    // It is brought back locked, whatever the lock has refused meanwhile.
    bool isRefused = (action.logical == RunLogicalName::On || action.logical == RunLogicalName::Off) &&
                     stays->ContainStation(PropsStation::Locked);
    if (Has(action.flag, RunLogicalFlag::Save) && !isRefused) FlushData(action.logical, action.args);
    SetDirty();  // whoever asked has counted it
}

// Takes the action by value, as its name and arguments are replaced by the authored start while
// its flag stays. With the Save flag it is therefore the start, not Reset, that goes into the
// record.
void PropsCreator::Reset(LevelAction action) {
    // Count, object and isInit are put back before the action runs, so that the prop can be active
    // again when it gets it.
    props->interactiveCount = 0;
    props->sceneObject().SetActive(true);
    props->isInit = true;
    action.logical = initLogical.runLogical;
    action.args = initLogical.args;
    RunLogical(action);
    for (auto& receiver : _receiver) receiver->ResetValue();
}

// What the thing is brought back by. Whether it is there at all stands in the record by itself.
void PropsCreator::FlushData(RunLogicalName logical, const std::vector<std::string>& args) {
    // After On and then UnActive, lastRunLogical is still On, with its arguments.
    if (propSave && logical != RunLogicalName::Active && logical != RunLogicalName::UnActive) {
        propSave->lastRunLogical = logical;
        propSave->runlogicalArgs = args;
    }
    SetDirty();
}

// What the player has done is not to be done again after a kill. In a scene it may be half done.
static Method SaveSoon() {
    // Shared by all creators: however many things change within the second, one save follows. The
    // flag is tested last, so it isn't set while no fight has started.
    static bool isWaiting = false;
    auto& level = BattleController::ctrlProcedure();
    if (!level || !level->isStartFight || std::exchange(isWaiting, true)) co_return;
    // The deleter of a shared_ptr runs even for a null pointer, so the flag is cleared however the
    // coroutine ends. Otherwise no later change would be saved from here.
    std::shared_ptr<void> end(nullptr, [](void*) { isWaiting = false; });
    co_await Async::WaitforSecondsRealTime(1);
    if (AboveFlow::isInScene()) co_await Async::WaitUntil([] { return !AboveFlow::isInScene(); });
    BattleController::Save();
}

void PropsCreator::SetDirty() {
    if (!propSave) return;
    // Without a model the data and count from the earlier record stay as they are, so a thing that
    // isn't loaded loses nothing.
    if (props) {
        propSave->propsData = props->writeData();
        propSave->interactiveCount = props->interactiveCount;
    }
    propSave->isDirty = true;
    SaveSoon();
}

void PropsCreator::Save() {
    if (propSave && propSave->isDirty) SaveStore::Write(*this);
}

// Needs a record, which Save checks before it writes. Receiver counts, use and station are
// gathered only here, so changes to them made after SetDirty are still written. The mark is
// cleared for the next change.
std::string PropsCreator::GetWriteDate() {
    propSave->reciverCount.clear();
    // If one receiver has a limit, the counts of all are written, because InitEvent matches them
    // by position. Limits -1 and 3 with counts 5 and 2 give [5, 2]; without a limit the list stays
    // empty.
    if (std::any_of(_receiver.begin(), _receiver.end(), [](auto& one) { return one->receiveCount >= 0; }))
        for (auto& receiver : _receiver) propSave->reciverCount.push_back(receiver->currReceiveCount);
    propSave->mapIsGet = _isGet;
    propSave->saveStation = _saveStation;
    propSave->isDirty = false;
    return propSave->Write();
}

// Belongs after the record is read, as the counts come from it. The shorter list decides: a record
// of [2, 1, 4] for two receivers gives them 2 and 1.
void PropsCreator::InitEvent() {
    _sender = CommonTools::CreatSender(eventSenders, this);
    _receiver = CommonTools::CreatReceiver(eventRecivers, this);
    if (propSave)
        for (size_t i = 0; i < std::min(_receiver.size(), propSave->reciverCount.size()); i++)
            _receiver[i]->currReceiveCount = propSave->reciverCount[i];
}

void PropsCreator::TrySendEvent(SendEventCondition condition, const std::vector<std::string>& args) {
    CommonTools::TrySendEvent(_sender, condition, args);
}

bool PropsCreator::HasSent(int eventId) const {
    // _isGet is restored only when the prop is initialised, so until then the record is asked as
    // well.
    bool wasUsed = _isGet || (propSave && propSave->mapIsGet);
    auto isMet = [&](const EventConditionEditor& when) {
        PropsStation station{};
        if (when.sendEventCondition == SendEventCondition::Interactive) return wasUsed;
        // No prop, no argument or an unknown station name counts as not sent. RemoveStation is met
        // whenever the station is absent, even if the prop never had it.
        if (!props || when.args.empty() || !EnumFromName(when.args[0], station)) return false;
        return when.sendEventCondition == SendEventCondition::AddStation ? props->ContainStation(station)
               : when.sendEventCondition == SendEventCondition::RemoveStation
                   ? !props->ContainStation(station)
                   : false;
    };
    return std::any_of(eventSenders.begin(), eventSenders.end(), [&](auto& sender) {
        auto& ids = sender.sendEventID;
        return std::any_of(ids.begin(), ids.end(), [&](auto& one) { return one.sendEventID == eventId; }) &&
               isMet(sender.eventConditionEditor);
    });
}

bool PropsCreator::TryPredicate(SendEventCondition predicate, const std::vector<std::string>& sendArg,
                                const std::vector<std::string>& predicateArgs) {
    // Changes of station must match in their arguments; the next three conditions hold without a
    // comparison, and others are refused.
    switch (predicate) {
        case SendEventCondition::AddStation:
        case SendEventCondition::RemoveStation:
            return CommonTools::IsSameStation(sendArg, predicateArgs);
        case SendEventCondition::None:
        case SendEventCondition::Interactive:
        case SendEventCondition::ExitTrigger:
            return true;
        default:
            return false;
    }
}

bool PropsCreator::isGet() const {
    // The class of a loaded prop can deny that it counts as got; without a prop _isGet decides
    // alone.
    return _isGet && (!props || props->mapIsGet());
}
bool PropsCreator::canAddMap() const {
    return !entity || entity->canAddMap();
}
