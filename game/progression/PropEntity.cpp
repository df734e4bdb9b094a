/*
 * Builds one entity for each row of PropData and carries out what items have in common: texts,
 * icons, grade colours, granting and the collection station. Init chooses the class of each entity
 * by the name in its row and then lays the saved stations over them. A grant goes through
 * GetReward, which fills the bag first and then tells the collection and the listeners. The
 * station lives twice, in the entity and in PropSaveData, and SetStation writes both.
 */
#include "game/progression/PropEntity.h"

#include <cstdio>
#include <set>

#include "framework/core/events/Announce.h"
#include "framework/core/loading/SpriteLoader.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/progression/BagManager.h"
#include "game/progression/MoneyInfo.h"

using Project::Data::PropData;
using Project::Data::PropSaveData;

// The map is made at the first call, so Add works however early it runs. The entry for the empty
// name serves rows that name no class.
std::map<std::string, PropEntity::Create>& PropEntity::classes() {
    static std::map<std::string, Create> known{
        {"", [](const PropData& row) { return New<PropEntity>(row); }}};
    return known;
}

void PropEntity::Init(Pin<AsyncLoadProcess>) {
    EndOfRun::Add([] {
        entityList.clear();
        MoneyInfo::onMoneyChanged.Clear();
    });
    // Init may run again in the same process, so the list and the count start afresh.
    entityList.clear();
    putBagCount = 0;
    std::set<std::string> missing;
    for (auto& row : DataMgr::Instance().GetSqlService<PropData>().tableList()) {
        auto known = classes().find(row.field);
        // The insert succeeds once for each name, so a missing class is logged once and not for
        // each of its rows.
        if (known == classes().end() && missing.insert(row.field).second)
            Log::Info("PropData.table, row ", row.ID, ": nobody has added the class ", row.field,
                      ", so its items are plain ones");
        entityList.push_back(known == classes().end() ? New<PropEntity>(row) : known->second(row));
        if (row.putBag == 1) putBagCount++;
    }
    auto saved = DataMgr::Instance().GetSqlService<PropSaveData>().tableList();
    // Walking backwards lets the first row write last: with stations 2 and then 1 saved for one
    // item, 1 is set first and 2 stays. Rows of items that are no longer in the table are passed
    // over.
    for (auto row = saved.rbegin(); row != saved.rend(); ++row)  // of several rows the first one counts
        if (auto entity = GetEntity(row->targetID)) entity->station = CollectionStation(row->station);
}

Ref<PropEntity> PropEntity::GetEntity(int id) {
    for (auto& entity : entityList)
        if (entity->dbData.ID == id) return entity;
    return {};
}

PropEntity::PropEntity(PropData row) : dbData(std::move(row)), dropType(::DropType(dbData.DropType)) {}

void PropEntity::GetIcon(const std::string& type, SpriteAnswer callback) {
    // "High.lit" splits into the kind "High" and the ending ".lit", which is put back behind the
    // icon's name. For a kind that isn't listed the callback is never called.
    std::string lit = LitEnding(type), kind = type.substr(0, type.size() - lit.size()), key = dbData.icon;
    if (kind == "High")
        key = dbData.highIcon;
    else if (kind == "MiniIcon")
        key = dbData.miniIcon.empty() ? key : dbData.miniIcon;
    else if (kind != "Normal" && kind != "Achievement" && kind != "Collection")
        return;
    SpriteLoader::LoadIcon(key + lit, std::move(callback), true);
}

void PropEntity::GetIcon(CollectionStation value, SpriteAnswer callback) {
    GetIcon(value == CollectionStation::locked ? "Lock" : "Collection", std::move(callback));
}

std::string PropEntity::GetText(const std::string& type) {
    if (type == "Title") return Language::GetContent(dbData.title);
    if (type == "Des") return Language::GetContent(dbData.des);
    if (type == "BagDes") return Language::GetContent(dbData.bagDes);
    if (type == "GetDes") return Language::GetContent(dbData.getDes);
    if (type == "Where") {  // to look for what nobody has found yet
        // Item 20032 has its own hint under the key "200328"; without one the common text is
        // shown.
        std::string own = std::to_string(dbData.ID) + "8";
        return Language::GetContent(Language::HasContent(own) ? own : "3399");
    }
    return "";
}

const std::string& PropEntity::GetPropArg(int index) const {
    // Whatever isn't 1 or 2 gives the third argument.
    return index == 1 ? dbData.propArg1 : index == 2 ? dbData.propArg2 : dbData.propArg3;
}

float PropEntity::Granted(float count, int editorId) const {
    // Doubling is for things that come from the level, whose editorId is 1 or more: 3 become 6
    // there and stay 3 from a shop.
    return editorId >= 1 && isDoubled() ? count * 2 : count;
}

float PropEntity::GetReward(float count, int editorId, const std::vector<std::string>& match,
                            RewardFlag flag) {
    // Amounts under 0.9 count as nothing: no bag, no collection, no announcement.
    if (count < 0.9f) return 0;
    count = Granted(count, editorId);
    // The bound keeps the float within what an int can hold. The fraction is cut off for the bag,
    // while the caller gets the uncut count back: 2.7 puts in 2 and returns 2.7.
    int units = int(std::min(count, 2e9f));
    auto bagFlag = (Has(flag, RewardFlag::NoAudio) ? PutBagFlag::NotAudio : PutBagFlag::None) |
                   (Has(flag, RewardFlag::NoPiaoZi) ? PutBagFlag::NotPizoZi : PutBagFlag::None);
    BagManager::PutToBag(*this, units, editorId, match, bagFlag);
    // What is known already counts no more.
    DataMgr::Instance().Together([&] {
        // The collection hears of the item before the listeners of OnGetProp do. NoRecord silences
        // the listeners alone.
        onGetCollection(Ref<ICollection>(this));
        if (!Has(flag, RewardFlag::NoRecord)) Announce(Events::OnGetProp, Ref<PropEntity>(this), units);
    });
    return count;
}

bool PropEntity::OnInteractive() {
    onGetCollection(Ref<ICollection>(this));
    return true;
}

void PropEntity::Unlock() {
    onGetCollection(Ref<ICollection>(this));
}

bool PropEntity::isSpare() const {
    // An item that goes into the bag is spare only while one lies there, so one that was used up
    // can be given again.
    return dbData.isCollection == 1 && isGet() &&
           (dbData.putBag == 0 || BagManager::GetBagItemNum(dbData.ID) > 0);
}

bool PropEntity::IsShowButton(const Ref<IMatch>& prop, const Ref<BagItem>& item) {
    // The button shows only on the entry that the bag itself picks for this prop, not on others of
    // the same item.
    return dbData.bagShowUse == 1 && item->entity == Ref(this) && BagManager::Match(prop) == item;
}

void PropEntity::OnButtonInBag(const Ref<BagItem>& item) {
    BagManager::ConsumeItem(item, 1);
}

bool PropEntity::SetStation(CollectionStation value) {
    auto& saves = DataMgr::Instance().GetSqlService<PropSaveData>();
    // One row is kept for each item: it is changed if it exists and added otherwise.
    if (auto row = saves.Where([this](auto& one) { return one.targetID == dbData.ID; })) {
        row->station = int(value);
        saves.Update(*row);
    } else {
        saves.Insert({0, dbData.ID, int(value)});
    }
    auto old = std::exchange(station, value);
    // True when the item becomes new or stops being new. Going from UnGet straight to Get gives
    // false.
    return value == CollectionStation::NewGet ||
           (value == CollectionStation::Get && old == CollectionStation::NewGet);
}

void PropEntity::GetModel(std::function<void(const Ref<SceneObject>&)> callback) {
    // An item without a prefab still answers, at once and with no model.
    if (dbData.prefab.empty()) return callback({});
    model.Get("Props/Watch/" + dbData.prefab + ".prefab", Pin<Object>(this), std::move(callback));
}

namespace {
struct QualityLook {
    const char* name;
    unsigned title, ink;  // on lacquer, on paper
    const char *color, *frame;
};
}  // namespace

static const QualityLook& LookOf(PropQuality quality) {
    static const QualityLook looks[] = {
        {"513", 0xB9AC94, 0x5E4B38, "#4f4f4f", "PJ_hui"},  {"514", 0x86B89A, 0x35603F, "#33394b", "PJ_lan"},
        {"515", 0x6E9CC2, 0x2F5F88, "#45375c", "PJ_zi"},   {"516", 0xA88BC4, 0x6B4A94, "#eda242", "PJ_cheng"},
        {"517", 0xF2B44B, 0x8F5A0C, "#9e0f00", "PJ_hong"}, {"", 0xB9AC94, 0x5E4B38, "#4f4f4f", "PJ_hui"},
    };
    // A grade outside the table gets the last row: 9 becomes 5, and -1 turns into a huge size_t
    // and becomes 5 too. A new grade needs its row before that last one.
    return looks[std::min(size_t(quality), std::size(looks) - 1)];
}

std::string PropEntity::GetPropQualityStringText(PropQuality quality) {
    return LookOf(quality).name;
}
static std::string ColorText(unsigned color) {
    // Room for the sign, six digits and the closing zero. Leading zeros are kept, so the text
    // always has six digits.
    char text[8];
    std::snprintf(text, sizeof text, "#%06X", color);
    return text;
}
std::string PropEntity::GetPropQualitySetTitleColor(PropQuality quality) {
    return ColorText(LookOf(quality).title);
}
std::string PropEntity::Tint(const std::string& text) const {
    return "<color=" + GetPropQualitySetTitleColor(PropQuality(dbData.Grade)) + ">" + text + "</color>";
}
std::string PropEntity::TintOnPaper(PropQuality quality, const std::string& text) {
    // Takes the ink, where Tint takes the title colour of the same grade.
    return "<color=" + ColorText(LookOf(quality).ink) + ">" + text + "</color>";
}
Color PropEntity::GetGradeColor(PropQuality quality) {
    return Color::Hex(LookOf(quality).title);
}
Color PropEntity::GetGradeInk(PropQuality quality) {
    return Color::Hex(LookOf(quality).ink);
}
std::string PropEntity::GetPropQualityColorHex(PropQuality quality) {
    // A third set of colours, independent of title and ink.
    return LookOf(quality).color;
}
void PropEntity::GetPropGradeIamg(PropQuality quality, SpriteAnswer callback) {
    SpriteLoader::LoadIcon(LookOf(quality).frame, std::move(callback));
}
