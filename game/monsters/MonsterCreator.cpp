#include "game/monsters/MonsterCreator.h"

#include <algorithm>

#include "framework/core/loading/AssetLoad.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Answered.h"
#include "framework/core/waits/Async.h"
#include "game/data/SaveStore.h"
#include "game/flow/BattleController.h"
#include "game/flow/TaskNode.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/TakedownCtrl.h"
#include "game/player/Player.h"
#include "game/player/scenes/TimelineCtrl.h"

using Texts = std::vector<std::string>;

MonsterStation MonsterBornStation::flags() const {
    MonsterStation all{};
    for (auto flag : bornStation) all = all | flag;
    return all;
}

MonsterEditorData::MonsterEditorData(MonsterCreator& creator)
    : id(creator.id),
      levelEditor(creator.levelEditor),
      creator(&creator),
      loadHide(creator.loadHide),
      notNav(creator.notNav),
      dropId(creator.dropId),
      matchInfo(creator.matchInfo),
      modeName(creator.modeName),
      bornStation(creator.bornStation),
      resetStation(creator.resetStation) {}

void MonsterCreator::OnCreated() {
    creatList.push_back(this);
}

void MonsterCreator::OnStart() {
    _receiver = CommonTools::CreatReceiver(eventRecivers, Ref<IEventReceiver>(this));
    _sender = CommonTools::CreatSender(eventSenders, Ref<IEventSender>(this));
}

void MonsterCreator::OnDestroyed() {
    Async::StopAsync(this);
    for (auto& one : _receiver) one->Dispose();
    std::erase(creatList, Ref<MonsterCreator>(this));
}

// Into the level and out of it

void MonsterCreator::OnEnterBattle(EnterNodeType type) {
    if (type != EnterNodeType::FromSave || !save) return;
    if (auto saved = SaveStore::Read(*this))
        initStation = InitStation(std::clamp(ExtendUtil::ToInt(*saved), 0, int(InitStation::Gone)));
}

void MonsterCreator::Save() {
    SaveStore::Write(*this);
}

// Whoever goes on finds them also when the game was closed before they had come.
void MonsterCreator::OnNodeEnter(NodeBase& node) {
    auto* task = dynamic_cast<TaskNode*>(&node);
    if (initStation == InitStation::Unload && task && task->id == loadNodeID)
        initStation = InitStation::Creat;
    if (initStation == InitStation::Creat || initStation == InitStation::Born) LoadModel();
}

void MonsterCreator::CreatMonster(const MonsterEditorData& data, const Ref<Transform>& parent,
                                  Answer callback) {
    const std::string& name = data.modeName.name;
    AssetLoad::Instantiate("Monster/" + name + "/" + name + ".prefab", parent,
                           [=](const Ref<SceneObject>& object) {
                               auto monster = object ? object->GetComponent<Monster>() : Ref<Monster>();
                               if (object && !monster)
                                   GameDebug::LogError("Monster/", name, " has no Monster");
                               if (monster) monster->OnCreat(data);
                               callback(monster);
                           });
}

void MonsterCreator::LoadModel() {
    LoadModel([self = Ref<MonsterCreator>(this)](const Ref<Monster>& loaded) {
        if (self && self->loadHide)
            loaded->sceneObject().SetActive(false);
        else
            loaded->Born();
    });
}

// Whoever asks while it is on its way is answered, too, in order: a monster that was to be hidden and is then
// shown stands there.
void MonsterCreator::LoadModel(Answer callback) {
    if (monster) return;
    waiting.push_back(std::move(callback));
    if (waiting.size() > 1) return;
    CreatMonster(MonsterEditorData(*this), transform(), [self = Ref<MonsterCreator>(this)](auto& loaded) {
        if (!self) return;
        auto answers = std::exchange(self->waiting, {});
        self->monster = loaded;
        for (auto& answer : answers)
            if (self->monster) answer(self->monster);
    });
}

void MonsterCreator::DestroyMonster() {
    if (auto gone = std::exchange(monster, nullptr)) AssetLoad::Destroy(gone->sceneObject());
}

void MonsterCreator::SetMonsterActive(bool active, std::function<void()> callback) {
    auto set = [active, callback = std::move(callback)](const Ref<Monster>& shown) {
        shown->sceneObject().SetActive(active);
        if (callback) callback();
    };
    if (monster)
        set(monster);
    else
        LoadModel(set);
}

// Who comes on is seen first: its strikes wait as if it had just used them, unless it is hurt.
static void HoldBack(Monster& monster) {
    if (!monster.skillCtrl()) return;
    for (auto& skill : monster.skillCtrl()->allSkill()) {
        auto strike = skill.As<IMonsterActiveSkill>();
        if (!strike || strike->isRunUp() || skill->cdTotalTime() <= 0) continue;
        skill->station(SkillStation::CD);
        skill->cd()->OnStart();
    }
}

// It waits for the end of a story, which would otherwise have a guest. Who was beaten stays away.
Method MonsterCreator::Show() {
    if (initStation > InitStation::Born) co_return;
    if (monster && monster->sceneObject().activeInHierarchy()) {  // called again, it comes
        auto fighter = monster.As<AttackMonster>();
        if (fighter && fighter->fightState() != FightState::Fight) SwitchBehavior("Chase");
        co_return;
    }
    if (std::exchange(comesOn, true)) co_return;
    co_await Async::WaitforSeconds(0.2f, this);  // of game time, which stands still behind a screen
    auto inStory = [] { return Player::player && Player::player->ContainStation(PlayerStation::Story); };
    if (inStory()) co_await Async::WaitUntil([inStory] { return !inStory(); }, this);
    auto timelines = BattleController::GetCtrl<TimelineCtrl>();
    auto fighter = monster.As<IMonster>();
    if (timelines && fighter) {
        Answered over;
        timelines->GetMonsterShowTimeline(*fighter, [=](auto& introduction) {
            auto alone = [over] {  // before the curtain rises
                if (auto all = BattleController::GetCtrl<MonsterCtrl>()) all->ClearStage();
                over();
            };
            introduction ? introduction->Play({}, fighter, alone) : over();
        });
        if (!over) co_await over.Wait(this);
    }
    SetMonsterActive(true, [self = Ref<MonsterCreator>(this)] {
        if (!self || !self->monster) return;
        self->monster->Born();
        HoldBack(*self->monster);
        self->monster->idleStatus(self->monster->idleStatus());
        // Who comes for the player knows where he is, also the second time. Who is let down onto the stage
        // isn't seen on it before.
        auto fighter = self->monster.As<AttackMonster>();
        if (fighter && fighter->isLetDown())
            fighter->Chase(false);
        else if (self->bornStation.behavior == BehaviorType::Chase)
            self->SwitchBehavior("Chase");
        self->comesOn = false;
    });
}

void MonsterCreator::BackToBornState() {
    if (auto fighter = monster.As<AttackMonster>()) fighter->BackToBornState();
}

// Each frame

float MonsterCreator::GetToPlayerDistance() const {
    if (!Player::player) return 0;
    Vector3 at = Player::player->chasePoint();
    float distance = (transform().position() - at).Length();
    return monster ? std::min(distance, (monster->transform().position() - at).Length()) : distance;
}

// Those far away that know nothing of the player only stand there; who is struck dead from there falls.
void MonsterCreator::OnFrame() {
    if (initStation < InitStation::Creat || initStation > InitStation::PreDead || !Player::player) return;
    auto fighter = monster.As<AttackMonster>();
    if (!fighter || !fighter->sceneObject().activeInHierarchy()) return;
    toPlayerDistance = GetToPlayerDistance();
    bool awake = fighter->idleStatus() == MonsterIdleStatus::Normal;
    Animator& body = fighter->animator();
    if (toPlayerDistance > 30 && fighter->isAlive() && fighter->fightState() == FightState::Normal &&
        !fighter->behavior<CheckTarget>()) {
        fighter->MeasurePlayer();  // whoever died beside it has woken elsewhere
        fighter->takedowns->Look();
        return body.layerWeight(2, awake ? 1 : 0);
    }
    if (body.layerWeight(2) == 1 && awake &&
        !fighter->AnyStation(MonsterStation::TimeLine | MonsterStation::TransformBody))
        body.layerWeight(2, 0);
    fighter->OnUpdate();
}

// Events

// Its story waits for the player, whom an execution or another scene may still have when it dies.
static Method PlayStory(LevelAction story, Ref<MonsterCreator> owner) {
    std::function<bool()> isFree = [] { return !Player::player || !Player::player->inTimeline; };
    if (!isFree()) co_await Async::WaitUntil(isFree, owner);
    if (Player::player && Player::player->IsAlive()) CommonTools::CommonLogical(story);
}

void MonsterCreator::RunLogical(const LevelAction& action) {
    bool shows = action.logical == RunLogicalName::Show || action.logical == RunLogicalName::Hide;
    if (!monster && !(shows && !waiting.empty())) return;
    bool isWord = action.logical == RunLogicalName::flyFont || action.logical == RunLogicalName::flyFont1;
    if (isWord && monster && !monster->isAlive()) return;  // it told of somebody who comes
    if (action.logical == RunLogicalName::TimeLine) return void(PlayStory(action, this));
    if (CommonTools::CommonLogical(action)) return;
    auto fighter = monster.As<AttackMonster>();
    switch (action.logical) {
        case RunLogicalName::Reset:
            for (auto& receiver : _receiver) receiver->ResetValue();
            return monster->BackToBornState();
        case RunLogicalName::Show:
            Show();
            return;
        case RunLogicalName::Hide:
            return SetMonsterActive(false);
        case RunLogicalName::Destroy:
        case RunLogicalName::ForceDestroy:
            if (fighter) fighter->LieDead();  // what it leaves stays
            initStation = InitStation::Gone;
            return DestroyMonster();
        case RunLogicalName::SwitchBt:
            if (fighter && !action.args.empty()) SwitchBehavior(action.args[0]);
            return;
        case RunLogicalName::StopAttack:
            return monster->StopAttack();
        case RunLogicalName::Dead:
            if (fighter && !fighter->monsterParts.empty()) {
                fighter->SwitchStation({});
                Damage fatal;
                fatal.damage = 2147483648.0f;
                fatal.weapon = WeaponType::Knife;
                fighter->monsterParts[0]->OnHurt({}, fatal);
            }
            return;
        default:
            return;
    }
}

Method MonsterCreator::SwitchBehavior(std::string name) {
    if (name == "Chase") {
        co_await Async::WaitforSeconds(0.5f, this);
        auto fighter = monster.As<AttackMonster>();
        if (!fighter) co_return;
        if (fighter->idleStatus() == MonsterIdleStatus::Normal && Player::player)
            fighter->LookAtPoint(Player::player->chasePoint());
        fighter->Chase(true);
    } else if (name == "Parallel") {
        monster->SwitchBehaviorTree(New<Parallel>());
    } else if (auto fighter = monster.As<AttackMonster>();
               name == "Kneel" && fighter && fighter->canAddRip()) {
        fighter->GetAgentCtrl<RipCtrl>()->OnValueFull({});  // as if its guard were broken
    }
}

void MonsterCreator::TrySendEvent(SendEventCondition condition, const Texts& args) {
    CommonTools::TrySendEvent(_sender, condition, args);
}

// "1" at the head of a list marks silent kills and executions: who asks for it hears of those only, and who
// doesn't of all others. The ids that follow are the monsters that have to be dead; without any it is this
// one.
bool MonsterCreator::TryPredicate(SendEventCondition predicate, const Texts& sendArg,
                                  const Texts& predicateArgs) {
    if (predicate == SendEventCondition::None) return true;
    if (predicate == SendEventCondition::AddStation || predicate == SendEventCondition::RemoveStation)
        return CommonTools::IsSameStation(sendArg, predicateArgs);
    if (predicate != SendEventCondition::Dead || !monster) return false;
    auto marked = [](const Texts& args) { return !args.empty() && args[0] == "1"; };
    if (marked(predicateArgs) != marked(sendArg)) return false;
    std::vector<int> ids;
    for (auto& arg : predicateArgs)
        if (arg != "1") ids.push_back(ExtendUtil::ToInt(arg));
    if (ids.empty()) ids.push_back(id);
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    auto isDead = [&](int wanted) {
        if (wanted == id) return initStation >= InitStation::PreDead;
        return ctrl && std::any_of(ctrl->exitMonster.begin(), ctrl->exitMonster.end(), [&](auto& other) {
                   return other && other->id == wanted && other->initStation >= InitStation::PreDead;
               });
    };
    return std::all_of(ids.begin(), ids.end(), isDead);
}

Ref<MonsterCreator> MonsterParent::Find(int id) const {
    for (auto& creator : sceneObject().GetComponentsInChildren<MonsterCreator>(true))
        if (creator->id == id) return creator;
    return {};
}
