/*
 * Runs the tables tool on the game's own tables with one of them replaced, and looks for the
 * complaint that this must bring. Check prepares the folder and returns what the tool says. The
 * first test works out line and column from where the wrong word stands; the second feeds the tool
 * byte order marks, carriage returns and foreign encodings.
 */
#include <filesystem>
#include <fstream>

#include "../TestFolder.h"
#include "Tool.h"

namespace fs = std::filesystem;

// What the tool says about the game's tables when one of them is another.
static std::string Check(const std::string& table, const std::string& content) {
    const TestFolder folder;
    // A copy, since one table is overwritten below; art and bundles are only read through links.
    // Without options fs::copy takes just the files directly in the folder, none from folders
    // within.
    fs::copy(InCheckout("content/tables"), folder / "tables");
    for (std::string part : {"art", "bundles"})
        fs::create_directory_symlink(InCheckout("content/" + part), folder / part);
    std::ofstream(folder / "tables" / (table + ".table")) << content;
    std::string said = SaidBy("tables", {folder, folder / "made"});
    // When a table is wrong, nothing may be written at all.
    EXPECT_FALSE(fs::exists(folder / "made"));
    return said;
}

TEST(Tables, TellWhereTheyAreWrong) {
    struct Case {
        // The complaint must point at the first place where "wrong" occurs. It is looked for in
        // the columns first, so a wrong cell mustn't also be part of a column's name.
        std::string table, columns, row, wrong, why;
    };
    for (auto& [table, columns, row, wrong, why] : std::vector<Case>{
             {"WeaponData", "ID | Quality", "23001 | one", "one", "Quality is a whole number, not \"one\""},
             {"WeaponData", "ID | meleAtt", "23001 | 12", "meleAtt", "WeaponData has no column \"meleAtt\""},
             {"WeaponData", "ID | meleeAtt", "23001 | 1,2", "1,2", "meleeAtt needs numbers, not \"1,2\""},
             {"WeaponData", "ID | propId", "23001 | 20099", "20099", "PropData has no row 20099"},
             {"WeaponData", "ID | propId", "23001 | 20004 | 5", "5", "more cells than there are columns"},
             {"WeaponData", "ID | like | name", "23001 | 23002", "23002", "there is no row 23002 above"},
             {"DropData", "ID | rewardID | min", "2 | 20002 | 1_3", "1_3",
              "min has 2 elements, rewardID has 1"},
             {"DropData", "ID | rewardID", "2 | 20002_lamp", "20002_lamp", "\"lamp\" is no id of anything"},
             {"SkinData", "ID | title", "22001 | 9", "9", "Texts.table has no text 9"},
             {"SkinData", "ID | icon", "22001 | sward", "sward", "there is no icon sward"},
             {"PropData", "ID | prefab", "20004 | Sward", "Sward", "there is no Props/Watch/Sward.prefab"},
             {"AtlasData", "ID | MosterModel", "29001 | Nobody", "Nobody",
              "there is no 3dMonster/Nobody.prefab"},
             {"PropData", "DropType | bagShowCount | field | ID", "2 | 1 | HerbsEntity | 20102", "2",
              "it is found again and again: tell of it once, with 1"},
             {"AdsData", "type | ID", "4 | 30101", "4", "StoreUIChinese has no page 4"},
             {"AdsData", "adsArg2 | ID", "9 | 30101", "9", "StoreUI has no page 9"},
             {"EntryData", "ID | clasType", "25001 | SlowHeal", "clasType",
              "EntryData has no column \"clasType\""},
             {"SkinData", "title | ID", "220010 | ", "220010", "a row needs an ID"}}) {
        bool header = columns.find(wrong) != columns.npos;
        size_t place = (header ? columns : row).find(wrong) + 1;
        std::string expected =
            table + ".table:" + (header ? "2:" : "3:") + std::to_string(place) + ": " + why;
        std::string said = Check(table, "# remark\n" + columns + "\n" + row + "\n");
        EXPECT_NE(said.find(expected), said.npos) << "expected " << expected << ", not\n" << said;
    }
}

// Of what editors write, a mark before the text doesn't matter; another encoding is told once, by its line.
TEST(Tables, AreReadAsEditorsSaveThem) {
    for (std::string mark : {"", "\xEF\xBB\xBF"}) {
        std::string said = Check("WeaponData", mark + "ID | propId\r\n23001 | 20099\r\n");
        EXPECT_NE(said.find("WeaponData.table:2:9: PropData has no row 20099"), said.npos) << said;
        // Had the mark or the carriage return been taken into a column's name, that name would be
        // unknown.
        EXPECT_EQ(said.find("no column"), said.npos) << said;
    }
    for (std::string chinese : {"\xBD\xA3", "\xFF\xFEI"}) {  // GBK, UTF-16
        std::string said = Check("WeaponData", "# remark\nID | name\n23001 | " + chinese + "\n");
        EXPECT_NE(said.find("WeaponData.table:3: this is in another encoding"), said.npos) << said;
        // One line end means one complaint: the unreadable text must not bring others after it.
        EXPECT_EQ(std::count(said.begin(), said.end(), '\n'), 1) << said;
    }
}
