/*
 * Checks what rows must agree on with other rows, with the texts and with the files under the
 * content folder. CheckRules is the way in: it first gathers the IDs of each table and then runs
 * the checks one after another, most of them led by the lists of table and column names below. A
 * broken rule goes to TableFile::Fault, which prints and counts it without stopping, so one run
 * can tell of many. The caller adds up the counts afterwards.
 */
#include "Rules.h"

#include <charconv>
#include <fstream>

#include "engine/asset/Authored.h"
#include "engine/object/Json.h"
#include "framework/core/values/ExtendUtil.h"
#include "game/data/DataMgr.h"
#include "game/data/IAttribute.h"

using Module::ExtendUtil::Split;
using Module::ExtendUtil::ToInt;

// Cells that name rows of another table; an empty cell and 0 name none.
struct Reference {
    // The table and the target must be among the tables that CheckRules gets, or at() throws and
    // ends the run. A column that the table doesn't have is passed over without a word, so a
    // misspelt one turns its rule off.
    const char *table, *column, *target;
    char separator = '\0';  // of a list
};
// CheckReferences compares this pointer by its address, not by its characters. A rule for rewards
// of several kinds must therefore name this constant and not write a literal of its own.
static const char* const anyReward = "";  // the id itself tells its table
static const Reference references[] = {
    {"WeaponData", "propId", "PropData"},
    {"WeaponPartData", "weaponID", "WeaponData"},
    {"SkinData", "weaponID", "WeaponData"},
    {"FaqiData", "propId", "PropData"},
    {"FaqiData", "function", "EntryData"},
    {"AlchemyData", "propId", "PropData"},
    {"AlchemyData", "FormulaID", "PropData"},
    {"AlchemyData", "rewardID", "PropData", '_'},
    {"BulletData", "propId", "PropData"},
    {"DropData", "rewardID", anyReward, '_'},
    {"MonsterData", "dropId", "DropData"},
    {"AtlasData", "MosterID1", "MonsterData", '|'},
    {"MissionData", "unlockMission", "MissionData"},
    {"MissionData", "unlockIap", anyReward},
    {"AchievementData", "reward", anyReward, '_'},
    {"AchievementData", "lastid", "AchievementData"},
    {"DailyTaskData", "reward", anyReward, '_'},
    {"IapData", "rewardID", anyReward, '_'},
    {"AdsData", "rewardID", anyReward, '_'},
    {"LuckyDrawData", "RewardID", "WeaponData"},
    {"TongYong", "lockID", anyReward, '_'},
};

// Lists of one row whose elements belong together.
static const std::vector<std::pair<const char*, std::vector<const char*>>> parallel = {
    {"DropData", {"rewardID", "min", "max", "weight"}},
    {"AlchemyData", {"rewardID", "rewardCount"}},
    {"AchievementData", {"reward", "rewardCount"}},
    {"IapData", {"rewardID", "rewardCount"}},
    {"AdsData", {"rewardID", "rewardCount"}},
    {"DailyTaskData", {"rate", "taskComplete", "rewardCount"}},
    {"DailyTaskData", {"reward", "rewardRate", "getDes"}},
};

// Columns that hold keys of texts.
static const std::set<std::string> textColumns = {
    "title",         "des",           "bagDes",      "getDes",     "getdes",    "UseDes",
    "describe",      "lockDes",       "unlockDes",   "Des",        "RewardDes", "Material1From",
    "Material2From", "Material3From", "MonsterName", "AtlasTitle", "AtlasText", "CharacteristicText",
    "ResistantText", "StyleText",     "taskName",    "taskContent"};
// These come from the screens' texts.
static const std::set<std::string> screenTexts = {"2325"};

// Columns of texts that the game reads as a number or a list of them, beside the attributes.
static const std::set<std::string> numberColumns = {
    "min",     "max",      "weight",   "rewardCount", "rewardCount2", "costCount", "Arg1",
    "damage",  "propArg1", "propArg2", "propArg3",    "probability",  "offset",    "adsArg1",
    "adsArg2", "adsArg3",  "rate",     "rewardRate",  "taskComplete"};

// Gives the table in which a reward's ID must stand, or nullptr for a kind that isn't listed here,
// which CheckReferences tells as a fault. A name returned here must be a key of ids there, since
// it is looked up with at().
static const char* TableOfReward(const std::string& id) {
    switch (DataMgr::GetDbType(std::atoi(id.c_str()))) {
        case 16:
            return "IapData";
        case 17:
            return "MissionData";
        case 20:
            return "PropData";
        case 21:
            return "ServiceData";
        case 22:
            return "SkinData";
        case 23:
            return "WeaponData";
        case 30:
            return "AdsData";
    }
    return nullptr;
}

using Ids = std::map<std::string, std::set<std::string>>;

static void CheckReferences(Tables& tables, const Ids& ids) {
    for (auto& rule : references) {
        auto& table = tables.at(rule.table);
        for (auto& row : table.rows()) {
            auto* cell = table.Find(row, rule.column);
            // This looks at the whole cell; a 0 within a list comes as far as the test below.
            if (!cell || cell->text.empty() || cell->text == "0") continue;
            for (auto& id : Split(cell->text, rule.separator)) {
                // A list may mix rewards of several kinds, so the table is chosen anew for each
                // id.
                const char* target = rule.target == anyReward ? TableOfReward(id) : rule.target;
                if (!target)
                    table.Fault(*cell, "\"" + id + "\" is no id of anything that can be given");
                else if (!ids.at(target).contains(id) &&
                         !(rule.target != anyReward && (id == "0" || id == "1")))
                    table.Fault(*cell, std::string(target) + " has no row " + id);
            }
        }
    }
}

// The first column that is there sets the length, and the others are measured against it. With
// rewardID "a_b" and min "1_2_3" the fault stands at min: 3 elements against 2.
static void CheckParallel(Tables& tables) {
    for (auto& [name, columns] : parallel) {
        auto& table = tables.at(name);
        for (auto& row : table.rows()) {
            // In a table without this column kind is null, and all of its rows are compared.
            auto* kind = table.Find(row, "adsArg3");
            if (kind && kind->text == "2") continue;  // its counts are steps of one reward
            size_t length = 0;
            for (const char* column : columns) {
                auto* cell = table.Find(row, column);
                if (!cell) continue;
                size_t elements = Split(cell->text, '_').size();
                if (!length)
                    length = elements;
                else if (elements != length)
                    table.Fault(*cell, std::string(column) + " has " + std::to_string(elements) +
                                           " elements, " + columns[0] + " has " + std::to_string(length));
            }
        }
    }
}

// "12", "0.5", or growth: "%0.1". What is none would count as 0 in the game, and "1,5" as 15.
static bool IsNumber(const std::string& text) {
    // The comparison counts as 1 when there is a %, which moves the start past it. Only one is
    // skipped, so "%%1" is no number.
    const char *begin = text.data() + text.starts_with('%'), *end = text.data() + text.size();
    double value;
    auto [stop, fault] = std::from_chars(begin, end, value);
    // Both tests are needed: from_chars is content with a beginning that fits, and reads 1 from
    // "1,5" without a fault, but stops at the comma. Nothing at all, as in "" or a lone "%", is a
    // fault of its own, and so is a leading plus.
    return fault == std::errc() && stop == end;
}

static void CheckNumbers(Tables& tables) {
    std::set<std::string> attributes;
    // The names come from the fields of IAttribute themselves, so a new attribute is known here,
    // as a column and as a value of attrType, without a change to this file.
    Engine::ForEachField<Project::Data::IAttribute>([&](const char* name, auto) { attributes.insert(name); });
    for (auto& [name, table] : tables)
        for (auto& row : table.rows())
            for (size_t i = 0; i < row.size(); i++) {
                // The same index serves the row and the column names because TableFile brings each
                // row to the header's length.
                const std::string &text = row[i].text, &column = table.columns()[i].text;
                if (text.empty()) continue;
                if (column == "attrType" && !attributes.contains(text))
                    table.Fault(row[i], "there is no attribute " + text);
                if (!attributes.contains(column) && !numberColumns.contains(column)) continue;
                // Slots are parted by | and the numbers in a slot by _, so "1_2|%0.1" is checked
                // as 1, 2 and %0.1. A single number is a list of one.
                for (auto& slot : Split(text, '|'))
                    for (auto& number : Split(slot, '_'))
                        if (!IsNumber(number))
                            table.Fault(row[i], column + " needs numbers, not \"" + number + "\"");
            }
}

// The texts themselves are checked where they are made, by tools/texts.
static void CheckTexts(Tables& tables, const TableFile& texts) {
    std::set<std::string> keys;
    // The key of a text is its first cell, whatever that column is called.
    for (auto& row : texts.rows()) keys.insert(row[0].text);
    for (auto& [name, table] : tables)
        for (auto& row : table.rows())
            for (size_t i = 0; i < row.size(); i++) {
                if (!textColumns.contains(table.columns()[i].text)) continue;
                // A cell may list several keys. Empty elements and 0 stand for no text and pass.
                for (auto& key : Split(row[i].text, '_'))
                    if (!key.empty() && key != "0" && !keys.contains(key) && !screenTexts.contains(key))
                        table.Fault(row[i], "Texts.table has no text " + key);
            }
}

// Pictures are called by the names that the drawings give them.
static void CheckIcons(Tables& tables, const std::filesystem::path& drawings) {
    std::set<std::string> icons;
    for (auto& file : std::filesystem::directory_iterator(drawings)) {
        auto drawing = Engine::ReadAuthored(file.path());
        // A drawing without "keys" gives no names at all, not even those in its "icons".
        if (!drawing.contains("keys")) continue;
        for (auto& [name, _] : drawing["icons"].items()) icons.insert(name);
        for (auto& [name, _] : drawing["keys"].items()) icons.insert(name);
    }
    // Each table is searched for all of these columns; where one is missing, Find gives nullptr
    // and the cell is passed over.
    for (auto& [name, table] : tables)
        for (auto& row : table.rows())
            for (const char* column : {"icon", "highIcon", "miniIcon", "LuckyIcon", "WarehouseIcon",
                                       "AchievementIcon", "MosterPicture", "giftPic"})
                if (auto* cell = table.Find(row, column);
                    cell && !cell->text.empty() && !icons.contains(cell->text))
                    table.Fault(*cell, "there is no icon " + cell->text);
}

// What a screen shows of a thing as the player turns it.
static void CheckModels(Tables& tables, const std::filesystem::path& bundles) {
    // The cell holds the name without folder and extension: "Lamp" in PropData's prefab asks for
    // Props/Watch/Lamp.prefab under the bundles. An empty cell asks for nothing.
    for (auto& [name, column, folder] :
         {std::tuple("PropData", "prefab", "Props/Watch/"), std::tuple("FaqiData", "model", "Props/Watch/"),
          std::tuple("AtlasData", "MosterModel", "3dMonster/")}) {
        auto& table = tables.at(name);
        for (auto& row : table.rows())
            if (auto* cell = table.Find(row, column); cell && !cell->text.empty())
                if (auto model = folder + cell->text + ".prefab"; !std::filesystem::exists(bundles / model))
                    table.Fault(*cell, "there is no " + model);
    }
}

// What one finds again and again needs no page each time, least of all in a fight.
static void CheckFinds(TableFile& items) {
    for (auto& row : items.rows()) {
        // A missing column reads like an empty cell, so the conditions below need no tests for
        // null.
        auto text = [&](const char* column) {
            auto* cell = items.Find(row, column);
            return cell ? cell->text : "";
        };
        auto kind = text("field");
        // Used up is what shows its count in the bag, isn't part of the collection and has a field
        // other than DontConsumeEntity. All of it must hold before DropType matters.
        bool isUsedUp = text("bagShowCount") == "1" && text("isCollection") != "1" && !kind.empty() &&
                        kind != "DontConsumeEntity";
        // Find can't give nullptr in the next line, as a DropType of "2" was just read from that
        // very cell.
        if (isUsedUp && text("DropType") == "2")
            items.Fault(*items.Find(row, "DropType"), "it is found again and again: tell of it once, with 1");
    }
}

// Unlike a model, a film is named with its extension, since the cell is joined to the folder as it
// stands.
static void CheckFilms(TableFile& talents, const std::filesystem::path& films) {
    for (auto& row : talents.rows())
        if (auto* cell = talents.Find(row, "giftVideo");
            cell && !cell->text.empty() && !std::filesystem::exists(films / cell->text))
            talents.Fault(*cell, "there is no Video/" + cell->text);
}

// A screen's tabs are its pages.
static size_t PagesOf(const std::filesystem::path& screen) {
    // A screen's prefab bears the name of its folder, as in StoreUI/StoreUI.prefab. The count is
    // of lines that mention TreeTab.prefab, so it relies on each tab having a line to itself. A
    // file that can't be opened gives 0 pages, and then each page above 0 is told as a fault.
    std::ifstream file(screen / (screen.filename().string() + ".prefab"));
    size_t pages = 0;
    for (std::string line; std::getline(file, line);) pages += line.find("TreeTab.prefab") != line.npos;
    return pages;
}

// What a store sells names its page there.
static void CheckPages(Tables& tables, const std::filesystem::path& screens) {
    const struct {
        const char *table, *column, *store;
    } places[] = {{"AdsData", "type", "StoreUIChinese"},
                  {"AdsData", "adsArg2", "StoreUI"},
                  {"IapData", "type", "StoreUI"}};
    for (auto& place : places) {
        auto& table = tables.at(place.table);
        size_t pages = PagesOf(screens / place.store);
        // Pages count from 1: with four tabs, 4 passes and 5 is a fault. A negative number becomes
        // a huge size_t and so is a fault too, while 0 passes.
        for (auto& row : table.rows())
            if (auto* cell = table.Find(row, place.column); cell && size_t(ToInt(cell->text)) > pages)
                table.Fault(*cell, std::string(place.store) + " has no page " + cell->text);
    }
}

void CheckRules(Tables& tables, const TableFile& texts, const std::filesystem::path& content) {
    Ids ids;
    for (auto& [name, table] : tables)
        for (auto& row : table.rows()) {
            auto* id = table.Find(row, "ID");
            // IDs are compared as text, so "7" and "07" are two different ones here. The fault is
            // told at the later row, and the first one keeps the ID.
            if (id && !ids[name].insert(id->text).second)
                table.Fault(*id, "the ID " + id->text + " is there already");
        }
    // A table without rows has no entry yet, and ids.at() in CheckReferences would throw for it.
    // Naming it here adds an empty set, so that a reference to it is told as a missing row
    // instead.
    for (auto& [name, table] : tables) ids[name];
    CheckReferences(tables, ids);
    CheckParallel(tables);
    CheckNumbers(tables);
    CheckTexts(tables, texts);
    CheckIcons(tables, content / "art");
    CheckModels(tables, content / "bundles");
    CheckPages(tables, content / "bundles/UI");
    CheckFinds(tables.at("PropData"));
    CheckFilms(tables.at("GiftData"), content / "bundles/Video");

    // Functions belong to certain artifacts, at least the first ten rows; chance draws what has a weight.
    auto& entries = tables.at("EntryData");
    // The index counts rows of data; remarks and blank lines in the file don't move it.
    for (size_t i = 0; i < entries.rows().size(); i++) {
        auto& row = entries.rows()[i];
        auto* kind = entries.Find(row, "classType");
        if (!kind) break;  // which was told
        auto* weight = entries.Find(row, "randomWeight");
        // From the eleventh row on just one of the two may be filled: a class and a weight
        // together are a fault, and so is neither. In the first ten rows only the class is asked
        // for.
        bool isFunction = !kind->text.empty(), isDrawn = weight && !weight->text.empty();
        if (i < 10 && !isFunction)
            entries.Fault(*kind, "the first ten rows are functions and need a class");
        else if (i >= 10 && isFunction == isDrawn)
            entries.Fault(*kind, "either it is a function, or chance draws it by its randomWeight");
    }
}
