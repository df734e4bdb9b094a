/*
 * Describes one pill: its recipe, what it changes in the player's figures, how it is made and how
 * it is used from the bag. The recipe row and the change are worked out once, in the constructor.
 * Making goes from AlchemyCtrl::Make through OwnAlchemy to GetReward, which respects the room in
 * the bag. Using goes from OnButtonInBag to OnUse, directly or after a confirmation through
 * EffectCover, and ends in the slot that AlchemyCtrl keeps for this type.
 */
#include "game/growth/alchemy/AlchemyEntity.h"

#include <cmath>

#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/growth/alchemy/AlchemyCtrl.h"
#include "game/progression/BagManager.h"

using Project::Data::AdsData;
using Project::Data::AlchemyData;

// A prop without a recipe gets a default row, so alchemyData can be read without asking whether
// one was found.
static AlchemyData RecipeOf(int propId) {
    auto row = DataMgr::Instance().GetSqlService<AlchemyData>().Where(
        [=](auto& one) { return one.propId == propId; });
    return row.value_or(AlchemyData());
}

// Which numbers its one value belongs to, says the slot.
static PlayerFigures::Change ChangeOf(const AlchemyData& row) {
    // Only the fields of the one type are filled before the conversion. FH and CS have no case
    // here, so they change no figures.
    Project::Data::IAttribute record;
    switch (row.BuffType) {
        case AlchemyCtrl::HX:
            record.MpRecoverRate = row.Arg1;
            break;
        case AlchemyCtrl::ZS:
            record.gunAtt = record.meleeAtt = row.Arg1;
            break;
        case AlchemyCtrl::JS:
            record.PlayerHurtK = row.Arg1;
            break;
        case AlchemyCtrl::QX:
            record.hp = row.Arg1;
            break;
        case AlchemyCtrl::NL:
            record.energy = row.Arg1;
            break;
        case AlchemyCtrl::TL:
            record.strength = row.Arg1;
            break;
    }
    PlayerFigures::Change change{AttributeHelper::GetAttributeByType(record), {}};
    // For ZS the growth part is also copied to blows and throws; AlchemyCtrl::GetGrowAtt hands out
    // the blows.
    if (row.BuffType == AlchemyCtrl::ZS) change.blows = change.throws = change.attributes.growth;
    return change;
}

// The row is moved into the base, so the ID is read from dbData. ChangeOf needs a finished
// alchemyData, which must therefore stay declared before change: members are built in the order of
// declaration.
AlchemyEntity::AlchemyEntity(Project::Data::PropData row)
    : PermanentEntity(std::move(row)), alchemyData(RecipeOf(dbData.ID)), change(ChangeOf(alchemyData)) {}

int AlchemyEntity::Material::have() const {
    return BagManager::GetBagItemNum(item);
}

// The two lists belong together by position: "20001_20002" with "2_1" means two of 20001 and one
// of 20002. The shortest list sets the end, three at most. An unknown ID is skipped without
// shifting the counts and places of the others.
std::vector<AlchemyEntity::Material> AlchemyEntity::Materials() const {
    auto ids = ExtendUtil::Split(alchemyData.rewardID, '_'),
         counts = ExtendUtil::Split(alchemyData.rewardCount, '_');
    const std::string* places[] = {&alchemyData.Material1From, &alchemyData.Material2From,
                                   &alchemyData.Material3From};
    std::vector<Material> materials;
    for (size_t i = 0; i < std::min({ids.size(), counts.size(), std::size(places)}); i++)
        if (auto item = GetEntity(ExtendUtil::ToInt(ids[i])))
            materials.push_back({item, ExtendUtil::ToInt(counts[i]), *places[i]});
    return materials;
}

// No materials means it can't be made; all_of alone would say yes to an empty list.
bool AlchemyEntity::GetFormulaCanCreat() const {
    auto materials = Materials();
    return !materials.empty() &&
           std::all_of(materials.begin(), materials.end(), [](auto& one) { return one.have() >= one.need; });
}

bool AlchemyEntity::isKnown() const {
    auto scroll = GetEntity(alchemyData.FormulaID);
    return scroll && scroll->isGet();
}

// Gives the first pill in the list whose recipe names this scroll, or none. The scroll must not be
// null.
Ref<AlchemyEntity> AlchemyEntity::TaughtBy(const Ref<PropEntity>& scroll) {
    for (auto& item : entityList)
        if (auto pill = item.As<AlchemyEntity>(); pill && pill->alchemyData.FormulaID == scroll->dbData.ID)
            return pill;
    return {};
}

int AlchemyEntity::bagCount() const {
    return BagManager::GetBagItemNum(dbData.ID);
}

// Rounded up, so 61 seconds show as 2 minutes and the last second still as 1. It is 0 while
// another pill works in the slot.
int AlchemyEntity::minutesLeft() const {
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    if (!furnace) return 0;
    auto& slot = furnace->SlotOf(*this);
    return slot.isActive && slot.alchemyEntity.Get() == this ? int(std::ceil(slot.time / 60)) : 0;
}

// Shows the gain over the pill now at work in the slot: 30 against 20 shows as 10. Empty without a
// furnace, or for a pill that has no duration.
std::string AlchemyEntity::Figures() const {
    PlayerFigures::Change after = change;
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    if (!furnace || alchemyData.Times <= 0) return "";
    if (auto& slot = furnace->SlotOf(*this); slot.isActive && slot.alchemyEntity)
        after = after - slot.alchemyEntity->change;
    return PlayerFigures::Lines({}, after);
}

std::string AlchemyEntity::GetText(const std::string& type) {
    return type == "connotGet" ? "道具已达最大上限" : PermanentEntity::GetText(type);
}

// What doesn't fit stays where it was.
float AlchemyEntity::GetReward(float count, int editorId, const std::vector<std::string>& match,
                               RewardFlag flag) {
    // Never below 0, even if the bag holds more than the maximum. With a maximum of 10 and 9 in
    // the bag, a reward of 3 becomes 1.
    float room = float(std::max(maxCount() - bagCount(), 0));
    float granted = PermanentEntity::GetReward(std::min(count, room), editorId, match, flag);
    auto& level = BattleController::ctrlProcedure();
    // The count is a float, so "not even one" is tested with a margin. The save is written only
    // once the fight has started.
    if (granted < 0.9f)
        CommonPopup::Ask("1534");
    else if (level && level->isStartFight)
        BattleController::Save();
    return granted;
}

int AlchemyEntity::twinFurnace() {
    auto offer =
        DataMgr::Instance().GetSqlService<AdsData>().Where([](auto& row) { return row.showPosition == 6; });
    return offer ? offer->ID : 0;
}

// Group multiplies by the rewardCount of the advertisement's row: 1 with a rewardCount of 2 asks
// for 2. If no row is found, the count stays. The result is what was really granted.
int AlchemyEntity::OwnAlchemy(AlchemyCreatType type, int count) {
    if (type == AlchemyCreatType::Group)
        if (auto row = DataMgr::Instance().GetSqlService<AdsData>().WhereID(twinFurnace()))
            count *= ExtendUtil::ToInt(row->rewardCount);
    return int(GetReward(float(count), RewardFlag::NoAudio));
}

// Pills for FH and CS get no button in the bag, and neither does one shown for a prop or while
// there is no furnace.
bool AlchemyEntity::IsShowButton(const Ref<IMatch>& prop, const Ref<BagItem>&) {
    int slot = alchemyData.BuffType;
    return !prop && slot != AlchemyCtrl::FH && slot != AlchemyCtrl::CS && dbData.bagShowUse == 1 &&
           BattleController::GetCtrl<AlchemyCtrl>();
}

void AlchemyEntity::OnButtonInBag(const Ref<BagItem>&) {
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    if (!furnace) return;
    // An empty slot is filled at once. A pill with a higher ID at work there is not replaced; a
    // lower or equal one is, after the player confirms, so the same pill can start its time again.
    auto& slot = furnace->SlotOf(*this);
    if (!slot.isActive) return OnUse();
    if (slot.alchemyEntity && slot.alchemyEntity->dbData.ID > dbData.ID) return CommonPopup::Ask("1536");
    // The answer comes later, so the reference is tested again before use.
    CommonPopup::Confirm("1535", [self = Ref<AlchemyEntity>(this)] {
        if (self) self->EffectCover();
    });
}

// Frees the slot before OnUse fills it. AlchemyOverlayEffect comes last, after the slot's own
// change events.
void AlchemyEntity::EffectCover() {
    if (auto furnace = BattleController::GetCtrl<AlchemyCtrl>()) furnace->Stop(furnace->SlotOf(*this));
    OnUse();
    EventCenter::Dispatch(Events::AlchemyOverlayEffect);
}

// The save has both: that it works, and that it is gone from the bag.
void AlchemyEntity::OnUse() {
    auto furnace = BattleController::GetCtrl<AlchemyCtrl>();
    // The furnace is tested first, so no pill leaves the bag without one; a result of 0 means that
    // none was taken.
    if (!furnace || BagManager::ConsumeItem(dbData.ID, 1) == 0) return;
    furnace->UseAlchemyDrug(this);
    if (alchemyData.BuffType != AlchemyCtrl::CS) AudioManager::PlayUI("UI_usepill");
    BattleController::Save();
}
