/*
 * Builds the table that gives each achievement name its rules. A rule is a function that gets the
 * goal and ties it to game events; the handlers work out how much an event is worth, and the goal
 * adds it through TryAddCount or starts its shown count anew through TryQuantityReset.
 * AchievementManager::Init looks a name up here and runs its rules on the new goal before the
 * saved counts are loaded. A rule must therefore only set up its handlers: a count added at once
 * would be refused, as there is no present tier yet.
 */
#include "framework/core/events/EventKeys.h"
#include "game/flow/BattleController.h"
#include "game/growth/atlas/MaterialScienceCtrl.h"
#include "game/growth/atlas/MonsterAtlasCtrl.h"
#include "game/growth/forge/Forge.h"
#include "game/growth/tasks/Achievements.h"
#include "game/growth/tasks/Deeds.h"
#include "game/monsters/types/Kinds.h"
#include "game/player/artifacts/FaqiEntity.h"
#include "game/player/gifts/GiftCtrl.h"
#include "game/progression/RewardBag.h"

using GameGift::GiftBranchType;
using GameGift::GiftStation;
using Rules = std::vector<AchievementBase::Rule>;

// Takes whatever arguments an event carries, so that events of different shapes can share it, and
// makes each worth 1.
static auto once = [](auto&&...) { return 1; };

// Every talent of a branch, or of all.
static auto Branch(std::optional<GiftBranchType> branch) {
    // Each learned talent leads to a look through the whole list, so the talent that completes the
    // branch is the one that counts.
    return Each(Events::OnStudyGift, [branch](const Ref<GameGift::Gift>& learned) {
        auto talents = BattleController::GetCtrl<GiftCtrl>();
        auto isMissing = [&](auto& one) {
            // The talent just learned must already be Owned when the event comes, or it would
            // itself be found missing here.
            return (!branch || one->branchType == *branch) && one->station != GiftStation::Owned;
        };
        // Without the test of the learned talent's branch, a full branch would count again
        // whenever a talent of another branch is learned.
        return talents && (!branch || learned->branchType == *branch) &&
               std::none_of(talents->gift.begin(), talents->gift.end(), isMissing);
    });
}

// Forged to the top means that Forge::Next has no further step to offer. An unknown id is not
// forged.
static bool IsForged(int weapon) {
    auto entity = WeaponManager::Find(weapon);
    return entity && !Forge::Next(*entity);
}
static auto Forged(int weapon) {
    // Comparing the id first keeps upgrades of other weapons from counting once this one stands at
    // the top.
    return Each(Events::OnWeaponUpgrade, [weapon](int id, int) { return id == weapon && IsForged(id); });
}

// How many talismans are forged to the top now.
static void CountTalismans(AchievementBase& goal) {
    // Counts afresh from zero, since a talisman can also lose its levels. Only the shown count
    // drops: with disCount and currentCount both at 3 and two talismans left at the top, disCount
    // ends at 2 and currentCount stays 3.
    goal.TryQuantityReset(0);
    for (auto& [id, weapon] : WeaponManager::weaponAllEntitys)
        if (weapon->isTalisman() && IsForged(id)) goal.TryAddCount(1);
}
static void FollowTalismans(AchievementBase& goal) {
    goal.Follow(Events::OnWeaponUpgrade, [&goal](int id, int) {
        // An upgraded sword cannot change the number, so it is spared the recount.
        if (auto weapon = WeaponManager::Find(id); weapon && weapon->isTalisman()) CountTalismans(goal);
    });
    // A reset takes talismans down from the top without an upgrade event, so it needs its own
    // recount.
    goal.Follow(Events::WeaponResetTypeSymbol, [&goal] { CountTalismans(goal); });
}

static auto Gather(int item) {
    // Worth the number picked up, not the number of pickups: a find of 3 adds 3, and another item
    // adds 0.
    return Each(Events::OnGetProp,
                [item](const Ref<PropEntity>& got, int count) { return got->dbData.ID == item ? count : 0; });
}

// Different ones: what is found again in another run counts no second time.
template <class Fits>
static auto Collect(Fits fits) {
    return [fits](AchievementBase& goal) {
        // The goal is held by reference and has to outlive its handler, while the filter is copied
        // because the one passed in is gone by then.
        goal.Follow(Events::OnGetProp, [&goal, fits](const Ref<PropEntity>& got, int) {
            if (!fits(got)) return;
            // The item just found is counted even if its isGet() does not say so yet. Being one
            // entry of the list, it still counts once.
            auto isOwned = [&](auto& one) { return fits(one) && (one == got || one->isGet()); };
            auto& all = PropEntity::entityList;
            int owned = int(std::count_if(all.begin(), all.end(), isOwned));
            // Adds only what exceeds the count so far. With currentCount 4, owning 5 adds 1;
            // owning 2 later adds nothing, and the count moves again at 6.
            if (owned > goal.currentCount) goal.TryAddCount(owned - goal.currentCount);
        });
    };
}

static bool IsSword(const Ref<PropEntity>& item) {
    auto weapon = item.As<WeaponEntity>();
    // The cast gives nothing for an item that is no weapon, so any item may be passed in.
    return weapon && weapon->isSword();
}

// A scroll, also the torn one that teaches nothing.
static bool IsRecipe(const Ref<PropEntity>& item) {
    return item->dbData.isCollection == 1 && item->collectionType() == CollectionType::Resources;
}

static bool IsOnSecond() {
    return BattleController::missionId() == Mission::secondNight;
}
template <class Boss>
static auto Unharmed() {
    // The cast to Boss fails for other bosses, so one handler type serves several achievements,
    // each with its own boss.
    return Each(Events::KillBoss,
                [](const Ref<MT::EliteMonster>& boss) { return boss.As<Boss>() && IsOnSecond(); });
}

// Lady Liu in both of her forms, in one attempt.
static void FollowLadyLiu(AchievementBase& goal) {
    // Three handlers use this tally after the function has returned, so they share ownership of
    // it.
    auto killBoosCount = std::make_shared<int>(0);
    goal.Follow(Events::KillBoss, [&goal, killBoosCount](const Ref<MT::EliteMonster>& boss) {
        // The increment stands last, so a kill of another boss or on another mission leaves the
        // tally alone. Testing for exactly 2 lets the pair count once: a third kill makes 3 and
        // adds nothing.
        if ((boss.As<MT::GhostLiu>() || boss.As<MT::GhostLiu2>()) && IsOnSecond() && ++*killBoosCount == 2)
            goal.TryAddCount(1);
    });
    // A death or a new battle ends the attempt, so one form killed before it cannot be paired with
    // the other after it.
    goal.Follow(Events::OnPlayerDeath, [killBoosCount] { *killBoosCount = 0; });
    goal.Follow(Events::EnterBattle, [killBoosCount] { *killBoosCount = 0; });
}

// Draws since the last sword of the highest quality.
static void FollowDraws(AchievementBase& goal) {
    // Starts only the shown row of draws anew. After 30 draws and a reset disCount is 0 but
    // currentCount still 30, so a tier that was reached stays reached.
    goal.Follow(Events::LotteryGetGodQuality, [&goal] { goal.TryQuantityReset(0); });
    goal.Follow(Events::LotteryRecordTimes, [&goal](int draws) { goal.TryAddCount(draws); });
}

// Outside the main mode the ID is replaced by 0, so an equal ID there is not taken for one of the
// nights. Repeats add up: the first night twice and the second once make 1 + 1 + 2 = 4.
static int WorthOf(const Ref<Mission>& mission) {
    bool isMain = mission->gameMode() == GameMode::Main;
    int id = isMain ? mission->dbData.ID : 0;
    return id == Mission::firstNight ? 1 : id == Mission::secondNight ? 2 : 0;
}

// Holds for whichever weapon of Quality 3 reaches its last forging step. The unnamed second
// parameter is there to match the arguments of the upgrade event.
static bool IsBestSword(int id, int) {
    auto entity = WeaponManager::Find(id);
    return entity && entity->weaponData.Quality == 3 && IsForged(id);
}

// Has to stand above the table: statics of one source file are set up from top to bottom, and the
// table copies this one while it is being built.
static const auto anyShot = Kills([](const Kill& kill) { return kill.type == DeadType::Shot; });

// A key must equal the `field` of its rows in AchievementData, or the achievement is logged as
// missing and not made. Several rules under one name feed the same count, as a broken jar and a
// kill do for TaoGuan. CompleteAch counts claimed tiers rather than whole achievements; claims
// restored from the save raise no event and so are not counted twice.
const std::map<std::string, Rules> AchievementBase::family{
    // kills
    {"AssKiller", {Kills([](const Kill& kill) { return kill.isSilent(); })}},
    {"ChujueKiller", {Kills([](const Kill& kill) { return kill.type == DeadType::ExcDead; })}},
    {"JianKiller", {Kills([](const Kill& kill) { return kill.isBy(WeaponType::MeleeWeapon); })}},
    {"FuKiller", {Kills([](const Kill& kill) { return kill.isBy(WeaponType::Thrown); })}},
    {"HeadKiller", {Kills([](const Kill& kill) { return kill.isHeadShot(); })}},
    {"PistorlKiller", {anyShot}},
    {"ShotGunKiller", {anyShot}},
    {"PerfectKillBoss1", {Unharmed<MT::KillFishMan>()}},
    {"PerfectKillBoss2", {Unharmed<MT::LiuSon>()}},
    {"PerfectKillBoss3", {FollowLadyLiu}},
    {"IceMonster", {Each(Events::FreezeMonster, [](int frozen) { return frozen > 2; })}},
    // the way
    {"Death", {Each(Events::OnPlayerDeath, once)}},
    {"MissionComplete", {Each(Events::CompleteMission, WorthOf)}},
    {"TaoGuan",
     {Each(Events::OnTaoGangBroken, once),  // and the one that walks
      Kills([](const Kill& kill) { return kill.monster.data().MonsterName == "2325"; })}},
    // what is found
    {"GetMaiLun", {Gather(20001)}},
    {"FindZFJ", {Gather(20201)}},
    {"FindXRK", {Gather(20202)}},
    {"CaiJi", {Each(MaterialScienceCtrl::onUnlock, once)}},
    {"RelockAtlas", {Each(MonsterAtlasCtrl::onUnlock, once)}},
    {"PeiFangQuan", {Collect(IsRecipe)}},
    {"WuQiQuan", {Collect(IsSword)}},
    {"FaQiQuan", {Collect([](const Ref<PropEntity>& item) { return bool(item.As<FaqiEntity>()); })}},
    // what is made and drawn
    {"LianJin", {Each(Events::AchievementMakeAlchemy, once)}},
    {"XiLian", {Each(Events::OnGetLegendEntry, once)}},
    {"ChouJiang", {FollowDraws}},
    {"FirstCW", {Each(Events::LotteryGetGodQuality, once)}},
    // talents
    {"FirstTalent", {Each(Events::OnStudyGift, [](auto& talent) { return int(talent->isLearned); })}},
    {"AssFull", {Branch(GiftBranchType::Assassination)}},
    {"ExorcismFull", {Branch(GiftBranchType::Assassination)}},
    {"FightFull", {Branch(GiftBranchType::Fight)}},
    {"JingbuFull", {Branch(GiftBranchType::Fight)}},
    {"SneakFull", {Branch(GiftBranchType::Survival)}},
    {"ZhujiFull", {Branch(GiftBranchType::Survival)}},
    {"TecFull", {Branch(GiftBranchType::Technology)}},
    {"GiftFull", {Branch({})}},
    // the forge
    {"FirstWeaponUP", {Each(Events::OnWeaponUpgrade, once)}},
    {"HTMJianFull", {Forged(23001)}},
    {"ShotGunFull", {Forged(23003)}},
    {"NUFull", {Forged(23004)}},
    {"MP5Full", {Forged(23005)}},
    {"CTMJianFull", {Forged(23010)}},
    {"CLQJianFull", {Forged(23011)}},
    {"CTSJianFull", {Forged(23012)}},
    {"CCMJianFull", {Each(Events::OnWeaponUpgrade, IsBestSword)}},
    {"TianshiFuFull", {Forged(23014)}},
    {"FireFuFull", {Forged(23015)}},
    {"IceFuFull", {Forged(23016)}},
    {"ThunderFuFull", {Forged(23017)}},
    {"FuFull", {FollowTalismans}},
    // advertisements, and these
    {"WatchAds", {Each(RewardBag::OnGetRewardBag, [](const Ref<RewardBag>& bag) { return bag->isAds(); })}},
    {"CompleteAch",
     {Each(AchievementReward::onStationChanged,
           [](auto&, TaskStation station) { return station == TaskStation::Rewarded; })}},
};
