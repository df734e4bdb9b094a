/*
 * Ties the items, the bag and the bundles to the rest of the game, which reaches them through
 * registered classes, start-up steps and function hooks. AddProgressionClasses does the
 * registering; the static functions before it are what it hands over for gift codes and for the
 * state and actions that tests use. It has to run before the start-up steps do, because
 * PropEntity::Init looks up by name the item classes that are added here.
 */
#include "game/progression/ProgressionClasses.h"

#include "engine/loop/State.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/SaveFileStore.h"
#include "framework/ui/Bindings.h"
#include "game/data/CDKey.h"
#include "game/flow/AboveFlow.h"
#include "game/flow/BattleSystems.h"
#include "game/flow/GamePlay.h"
#include "game/progression/AdsWait.h"
#include "game/progression/BagManager.h"
#include "game/progression/Borrowed.h"
#include "game/progression/Collection.h"
#include "game/progression/Commercialize.h"
#include "game/progression/FailTips.h"
#include "game/progression/GameService.h"
#include "game/progression/ItemEntities.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/Offer.h"
#include "game/progression/RewardLine.h"
#include "game/progression/RewardUI.h"
#include "game/progression/UIMoney.h"
#include "game/progression/UnfinishedGrant.h"

// False means that nothing was given: the reward doesn't exist, or its station code isn't 0.
static bool GrantLine(const CDKey::Reward& line) {
    auto content = Commercialize::GetRewardContent(line.id, float(line.count));
    if (!content->reward) Log::Error("the gift code grants ", line.id, ", which doesn't exist");
    if (!content->reward || content->stationCode() != 0) return false;
    // The line's count went into the content when it was made, so 1 is passed here and not the
    // count again.
    content->GetReward(1, RewardFlag::NoAudio | RewardFlag::NoRecord);
    if (auto item = content->reward.As<PropEntity>()) UnfinishedGrant::Note({item});
    return true;
}

static Value ShownLine(const CDKey::Reward& line) {
    auto content = Commercialize::GetRewardContent(line.id, float(line.count));
    // An empty Value stands for a reward that doesn't exist.
    return content->reward ? Value(content) : Value();
}

// "bag.Soul", "bag.20032"
static Json TellBag() {
    Json bag = Json::object();
    for (auto& entity : PropEntity::entityList)
        if (auto money = entity.As<MoneyInfo>()) bag[EnumName(money->moneyType())] = money->count();
    for (auto& item : BagManager::bagList) {
        auto& count = bag[std::to_string(item->entity->dbData.ID)];
        // An item may lie in several entries of the bag, which are summed: 2 and 3 of item 20032
        // are told as 5. A key that is new starts as null.
        count = (count.is_null() ? 0 : count.get<int>()) + item->count;
    }
    return bag;
}

static void Grant(const std::string& words) {
    std::istringstream read(words);
    int id = 0;
    float count = 1;
    // "20032" alone leaves the count at 1, "20032 3" makes it 3.
    read >> id >> count;
    auto reward = Commercialize::GetReward(id);
    if (!reward) throw std::runtime_error("there is no such reward");
    reward->GetReward(count, RewardFlag::None);
}

// As a screen does: the player watches or pays for it.
static void AskForBundle(const std::string& id) {
    auto bag = Commercialize::GetRewardBag(ExtendUtil::ToInt(id));
    if (!bag) throw std::runtime_error("there is no such bundle");
    Offer::Ask(bag, RewardUI::OpenRewardUI);
}

static void UseItem(const std::string& id) {
    auto item = BagManager::FindItem(ExtendUtil::ToInt(id));
    // Asked without a prop, so an item that is offered only for a certain prop is refused here.
    if (!item || !item->entity->IsShowButton({}, item)) throw std::runtime_error("it can't be used now");
    BagManager::Use(item);
}

void AddProgressionClasses() {
    PropEntity::Add<ChakrasInfo, DontConsumeEntity, HerbsEntity, HPEntity, OperatorsInfo, PermanentEntity,
                    SoulInfo>();
    GamePlay::AddStep("Commercialize", Commercialize::Init);
    GamePlay::AddStep("PropEntity", PropEntity::Init);
    GamePlay::AddStep("BagManager", BagManager::Init);
    GamePlay::AddStep("Collection", Collection::Init);
    GamePlay::AddStep("GameService", [](auto& process) {
        // Both calls share one step, which fixes their order.
        UnfinishedGrant::Finish();
        GameService::Init(process);
    });
    BattleSystems::Add<Borrowed>();
    AboveFlow::initBagMatch = BagManager::InitBagMatch;
    AboveFlow::saveBag = BagManager::Save;
    // The bundle is handed over as an IRewardObject, so the hook's callers needn't know RewardBag.
    AboveFlow::getRewardBag = [](int id) { return Pin<IRewardObject>(Commercialize::GetRewardBag(id)); };
    CDKey::grant = GrantLine;
    CDKey::getRewardContent = ShownLine;
    Bindings::Add<AdsFail, AdsWait, PayFailUI, RewardLine, RewardUI, UIMoney>();

    State::Add("bag", TellBag);
    State::AddAction("Grant", Grant);  // "do Grant 20032 3"
    State::AddAction("AskForBundle", AskForBundle);
    State::AddAction("UseItem", UseItem);
    State::AddAction("FinishSaving", [](auto&) { SaveFileStore::FinishFlush(); });
}
