#include "game/props/finds/InteractiveToBag.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/flow/IMonster.h"
#include "game/player/Player.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/props/PropsCtrl.h"

std::string ShownProp::GetText(const std::string& type) {
    return entity ? entity->GetText(type) : "";
}
std::string ShownProp::deed() const {
    return entity ? entity->GetText("Title") : PropsBase::deed();
}
std::string ShownProp::modelName() const {
    return entity ? entity->modelName() : "";
}
void ShownProp::GetModel(std::function<void(const Ref<SceneObject>&)> callback) {
    entity ? entity->GetModel(std::move(callback)) : callback({});
}

InterActiveStyle InteractiveToBag::interactiveStyle() const {
    return isFull() ? InterActiveStyle::noPickUp : ShownProp::interactiveStyle();
}
std::string InteractiveToBag::interactiveTips() const {
    return isFull() ? Language::GetContent("704") : ShownProp::interactiveTips();
}

std::string InteractiveToBag::card() const {
    auto props = BattleController::GetCtrl<PropsCtrl>();
    bool isKnown = entity->dropType != DropType::AlwaysShow && props && props->IsPopuped(entity->dbData.ID);
    return entity->dropType == DropType::None || isKnown ? "" : "BagInteractiveUI";
}

bool InteractiveToBag::ShowCard() {
    auto screen = !entity || entity->isSpare() || isFull() ? "" : card();
    if (screen.empty()) return false;
    UIController::Open(screen, UITweenType::None, {Ref<PropsBase>(this)});
    return true;
}

void InteractiveToBag::OnInteractive() {
    PropsBase::OnInteractive();
    if (!entity)
        return Log::Error("prop ", creator->id, " holds no item: none has the model ",
                          creator->modelName.name);
    AudioManager::Play("Pick_up", transform().position());
    RunLogicalOnSelf(RunLogicalName::Destroy);
    entity->GetReward(float(count()), creator->id, creator->matchInfo, RewardFlag::None);
    EventCenter::Dispatch(Events::OnPickUpProp, Ref<InteractiveToBag>(this));
}

void InteractiveToBag::OnButtonPutToBag() {
    BackToHud();
    if (!isInit) return;  // a second tap, before the popup is gone
    auto props = BattleController::GetCtrl<PropsCtrl>();
    if (props && entity->dropType != DropType::AlwaysShow) props->PopupedMark(entity->dbData.ID);
    Use(false);
    BattleController::Save();
    Explain(entity);
}

OptionalText MonsterDropProp::writeData() const {
    return Culture::Text(showPos.x) + "," + Culture::Text(showPos.y) + "," + Culture::Text(showPos.z);
}

void MonsterDropProp::Init(const PropsInitLogical& logical, const Ref<PropEntity>& item,
                           const std::string& customData, EnterNodeType enterType) {
    if (enterType == EnterNodeType::FromSave && !customData.empty()) {
        auto place = ExtendUtil::ToVector(customData, ',');
        showPos = {place.x, place.y, place.z};
    }
    InteractiveToBag::Init(logical, item, customData, enterType);
}

void MonsterDropProp::OnInitLogical(const LevelAction& action) {
    InteractiveToBag::OnInitLogical(action);
    if (action.logical == RunLogicalName::MonsterDrop) Settle();
}

void MonsterDropProp::OnRunPerformance(const LevelAction& action) {
    InteractiveToBag::OnRunPerformance(action);
    if (action.logical != RunLogicalName::MonsterDrop) return;
    showPos = DropPoint(action.sender, action.args) + offset;
    Settle();
    SaveLevel();
}

// The monster knows by which spawner it was placed; that one has sent the action.
Vector3 MonsterDropProp::DropPoint(const Ref<IEventCallback>& sender, const Texts& args) const {
    if (manual) return manualPos;
    if (!args.empty() && Player::player) return Player::player->transform().position();
    auto spawner = sender.As<IEventReceiver>();
    if (auto monsters = BattleController::GetCtrl<IMonsterCtrl>(); monsters && spawner)
        for (auto& monster : monsters->monsters())
            if (monster && monster->creatorId() == spawner->key()) return monster->transform().position();
    return transform().position();
}

// Its light has the colour of its grade.
void MonsterDropProp::Settle() {
    transform().position(showPos);
    static constexpr const char* lights[] = {"bai", "lan", "zi", "cheng", "hong"};
    int grade = entity ? entity->dbData.Grade : -1;
    if (grade < 0 || grade >= int(std::size(lights))) return;
    AssetLoad::Instantiate(std::string("Effect/Prefabs/wupindiaoluo_") + lights[grade] + ".prefab",
                           transform(), [self = Ref<MonsterDropProp>(this)](const Ref<SceneObject>& light) {
                               if (!self || !light) return;
                               light->transform().position(self->showPos);
                               ExtendUtil::SetLayer(light->transform(), "Props", true);
                           });
}

Method MonsterDropProp::SaveLevel() {
    co_await Async::WaitForEndOfFrame(this);
    BattleController::Save();
}

void FaqiBase::OnButtonPutToBag() {
    BackToHud();
    if (!isInit) return;
    Use(false);
    BattleController::Save();
}

void FaqiBase::OnInteractive() {
    RunLogicalOnSelf(RunLogicalName::Destroy);
    auto artifacts = FaqiCtrl::Get();
    if (auto artifact = entity.As<FaqiEntity>(); artifact && artifacts)
        artifacts->GetNewFaqi(artifact);
    else
        entity->GetReward(1, creator->id, {}, RewardFlag::None);
}
