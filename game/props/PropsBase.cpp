#include "game/props/PropsBase.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/progression/BagManager.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/LookPoint.h"

static constexpr RunLogicalFlag shown = RunLogicalFlag::WithPerformance,
                                shownAndSaved = RunLogicalFlag::WithPerformance | RunLogicalFlag::Save;

static bool HasResult() {
    auto& level = BattleController::ctrlProcedure();
    return level && level->isResult;
}

// Not those of another prop below it, nor of who stands there and speaks for himself.
static std::vector<Ref<LookPoint>> PointsOf(PropsBase& prop) {
    auto points = prop.sceneObject().GetComponentsInChildren<LookPoint>(true);
    const Ref<InteractiveObject> self(prop);
    std::erase_if(points, [&](auto& point) {
        return point->sceneObject().template GetComponentInParent<PropsBase>().Get() != &prop ||
               (point->target && point->target != self);
    });
    return points;
}

void PropsBase::Init(const PropsInitLogical& logical, const Ref<PropEntity>& item, const std::string&,
                     EnterNodeType) {
    if (!creator) {
        Log::Error("the prop ", item ? item->modelName() : sceneObject().name,
                   " has no creator: look at its configuration");
        return;
    }
    if (creator->initLocalCount != -1 && localInitCount() >= creator->initLocalCount) return;
    if (creator->initLocalCount > 0)
        LocalFileMgr::SetInt(std::to_string(creator->id) + "LocalInit", localInitCount() + 1);
    entity = item;
    creator->RunLogical({logical.runLogical, logical.args, creator->asSender(), RunLogicalFlag::Save});
    creator->InitEvent();
    if (logical.runLogical != RunLogicalName::Destroy) {
        JoinMatches();
        lookPoints = PointsOf(*this);
        for (auto& point : lookPoints) point->Init(Ref<InteractiveObject>(this));
    }
    isInit = !ContainStation(PropsStation::Destroyed);  // what is left of it may still be seen
}

void PropsBase::JoinMatches() {
    for (auto& key : creator->matchInfo) {
        matchObject.push_back(Match::GetMatch(key, "Battle"));
        matchObject.back()->TryAddToStore(Ref<IMatch>(this));
    }
}

void PropsBase::LeaveMatches() {
    for (auto& match : std::exchange(matchObject, {})) match->RemoveMatch(Ref<IMatch>(this));
}

void PropsBase::OnDestroyed() {
    LeaveMatches();
    Async::StopAsync(this);
}

int PropsBase::localInitCount() const {
    return LocalFileMgr::GetInt(std::to_string(creator->id) + "LocalInit");
}

InterActiveStyle PropsBase::interactiveStyle() const {
    if (!canInteractive()) return InterActiveStyle::None;
    return entity && entity->dbData.putBag == 0 ? InterActiveStyle::Watch : InterActiveStyle::Handle;
}

std::string PropsBase::TextOf(const std::string& key) const {
    return key.empty() || !isActive() ? "" : Language::GetContent(key);
}
std::string PropsBase::tips() const {
    return creator ? TextOf(creator->uiShowTips) : "";
}
std::string PropsBase::interactiveTips() const {
    return creator ? TextOf(creator->interactiveTips) : "";
}
std::string PropsBase::question() const {
    return creator ? TextOf(creator->asks) : "";
}

// The node's conditions are asked first: what follows may belong to the next one.
bool PropsBase::AddStation(PropsStation flags) {
    if (ContainStation(flags)) return false;
    auto name = EnumName(flags);
    BattleController::TryNextNode(PredicateType::AddStation, {std::to_string(creator->id), name});
    _station = _station | flags;
    OnAddStation(flags);
    creator->TrySendEvent(SendEventCondition::AddStation, {name});
    onSwitchStation();
    return true;
}

bool PropsBase::RemoveStation(PropsStation flags) {
    if (!ContainStation(flags)) return false;
    auto name = EnumName(flags);
    BattleController::TryNextNode(PredicateType::RemoveStation, {std::to_string(creator->id), name});
    _station = _station & ~flags;
    OnRemoveStation(flags);
    creator->TrySendEvent(SendEventCondition::RemoveStation, {name});
    onSwitchStation();
    return true;
}

bool PropsBase::SwitchStation(PropsStation flags) {
    if (std::exchange(_station, flags) == flags) return false;
    onSwitchStation();
    return true;
}

void PropsBase::RunLogical(const LevelAction& action) {
    using enum RunLogicalName;
    switch (action.logical) {
        case None:
            SwitchStation({});
            break;
        case Show:
            RemoveStation(PropsStation::Hide);
            break;
        case Hide:
            AddStation(PropsStation::Hide);
            break;
        case UnActive:
            AddStation(PropsStation::UnActive);
            creator->ManualLoadUnloadProps(false);
            break;
        case Active:
            RemoveStation(PropsStation::UnActive);
            creator->ManualLoadUnloadProps(true);
            break;
        case RemoveUnActive:
            RemoveStation(PropsStation::UnActive);
            break;
        case Destroy:
        case ForceDestroy:
            AddStation(PropsStation::Destroyed);
            break;
        case On:
            if (!ContainStation(PropsStation::Locked)) RemoveStation(PropsStation::Off);
            break;
        case Off:
            AddStation(PropsStation::Off);
            break;
        case Lock:
            AddStation(PropsStation::Locked);
            AddStation(PropsStation::Off);
            break;
        case RemoveLock:
            RemoveStation(PropsStation::Locked);
            break;
        default:
            break;
    }
    OnPerfomance(action);
}

void PropsBase::OnPerfomance(const LevelAction& action) {
    if (Has(action.flag, RunLogicalFlag::WithPerformance))
        OnRunPerformance(action);
    else
        OnInitLogical(action);
}

void PropsBase::OnInitLogical(const LevelAction& action) {
    if (action.logical == RunLogicalName::None) sceneObject().SetActive(true);
    HideOrEnd(action.logical);
}

void PropsBase::OnRunPerformance(const LevelAction& action) {
    if (action.logical == RunLogicalName::Show) sceneObject().SetActive(true);
    HideOrEnd(action.logical);
}

void PropsBase::HideOrEnd(RunLogicalName logical) {
    if (logical == RunLogicalName::Hide) sceneObject().SetActive(false);
    if (logical == RunLogicalName::Destroy) DestroyThis(false);
    if (logical == RunLogicalName::ForceDestroy) DestroyThis(true);
}

void PropsBase::DestroyThis(bool force) {
    isInit = false;
    if (force) {
        creator->props = {};
        AssetLoad::Destroy(sceneObject());
    } else if (!creator->unloadUnDestroy) {
        sceneObject().SetActive(false);
    }
}

bool PropsBase::Interactive(bool fromMonster) {
    if (HasResult() || !hasEnoughInteractiveCount()) return false;
    return ShowCard() || Use(fromMonster);
}

bool PropsBase::Use(bool fromMonster) {
    bool isSpare = entity && entity->isSpare();  // from now on all of its kind count as found
    bool isUsed = false;
    DataMgr::Instance().Together([&] {  // it is known before it is granted
        isUsed = (!entity || entity->OnInteractive()) && CanInteractiveDeep(fromMonster);
        if (!isUsed) return;
        creator->_isGet = true;
        interactiveCount++;
        creator->SetDirty();
        isSpare ? BecomeSouls() : OnInteractive();
    });
    if (!isUsed) return false;
    ClearInteractionTip();
    EventCenter::Dispatch(Events::MapInteractionEvent, Ref<IMapInfo>(*creator));
    creator->TrySendEvent(SendEventCondition::Interactive, {});
    auto name = std::to_string(creator->id);
    BattleController::TryNextNode(PredicateType::Intaractive, {name});
    AnalyticsEvent::SendEvent(AnalyticsType::InterProps, name, true);
    return true;
}

float PropsBase::WorthOfSpare() {
    return DataMgr::CommonData2(33055).value;
}

void PropsBase::BecomeSouls() {
    float souls = WorthOfSpare();
    AudioManager::Play("Souls", transform().position());
    entity->GetIcon("Normal", [item = entity, souls](const Pin<Sprite>& icon) {
        EventCenter::Dispatch(
            Events::DropProps, icon, souls,
            ExtendUtil::Format(Language::GetContent("3147"), {item->Tint(item->GetText("Title"))}));
    });
    RunLogicalOnSelf(RunLogicalName::Destroy);
    MoneyInfo::OwnMoney(MoneyType::Soul, souls, RewardFlag::NoPiaoZi);  // saves the level, too
}

void PropsBase::RunLogicalOnSelf(RunLogicalName logical, const Texts& args) {
    creator->RunLogical({logical, args, creator->asSender(), shownAndSaved});
}
void PropsBase::RunLogicalOnSelfWithNoSender(RunLogicalName logical, const Texts& args) {
    creator->RunLogical({logical, args, {}, shownAndSaved});
}
void PropsBase::RunLogicalOnSelfNoSave(RunLogicalName logical, const Texts& args) {
    creator->RunLogical({logical, args, creator->asSender(), shown});
}

Method PropsBase::RunLogicalDelayFrame(RunLogicalName logical, Texts args) {
    co_await Async::WaitForEndOfFrame(this);
    RunLogicalOnSelf(logical, args);
}

void PropsBase::DestroyWhileUnActive() {
    if (!isActive()) RunLogicalOnSelf(RunLogicalName::Destroy);
}

// One kind of thing fits, and the bag would offer to use it here: there is nothing to ask.
static bool IsClear(const Ref<BagItem>& fitting, const Ref<IMatch>& prop) {
    auto& bag = BagManager::bagList;
    return fitting && fitting->entity->IsShowButton(prop, fitting) &&
           std::none_of(bag.begin(), bag.end(), [&](auto& other) {
               return other->entity != fitting->entity && other->CanMatch(prop);
           });
}

void PropsBase::AskBag() {
    Ref<PropsBase> self(this);
    auto fitting = BagManager::Match(self);
    if (!IsClear(fitting, self) && UIController::Get("BagUI")->exists()) {
        UIController::Open("BagUI", UITweenType::None, {self});
        return;
    }
    if (!fitting) return;
    auto item = fitting->entity;
    BagManager::Use(fitting);
    item->GetIcon("Normal", [item](const Pin<Sprite>& icon) {
        auto name = item->Tint(item->GetText("Title"));
        EventCenter::Dispatch(Events::DropProps, icon, 0.0f,
                              ExtendUtil::Format(Language::GetContent("3271"), {name}));
    });
    MatchSuccess();
}

std::string PropsBase::BagTips() const {
    auto fitting = BagManager::Match(sceneObject().GetComponent<PropsBase>());
    return fitting ? fitting->entity->GetText("Title") : PropsBase::tips();
}

void PropsBase::ClearInteractionTip() {
    for (auto& point : lookPoints)
        if (point) point->HideFailTips();
}

bool PropsBase::CanMatch(const Ref<IMatch>& target) {
    return std::any_of(matchObject.begin(), matchObject.end(),
                       [&](auto& match) { return match->CanMatch({target}); });
}
