/*
 * Runs the texts tool on a tiny world and looks for its complaint about one row. Check writes the
 * tables, a level and a jar, puts the given rows into Texts.table and returns what the tool says.
 * The rows name fields, keys or places that don't fit this world, so a change to the world can
 * change what a case means.
 */
#include "../TestFolder.h"
#include "Tool.h"

// What the tool says about a text, where a sword lies in the court of a level.
static std::string Check(const std::string& row) {
    const TestFolder folder;
    folder.Write("tables/MissionData.table", "ID\n17001\n");
    // Both rows share the prefab Sword, so the prefab alone can't tell which of them lies in the
    // level; the id 5 there belongs to 20005.
    folder.Write("tables/PropData.table",
                 "ID | prefab | isCollection\n20005 | Sword | 1\n20006 | Sword | 1\n");
    folder.Write("bundles/LevelEditor/17001/Court.prefab",
                 R"({"children": [{"with": {"id": 5, "model": "Sword"}}, {"with": {"model": "Jar"}}]})");
    folder.Write("bundles/Jar.prefab", R"({"Jar": {"souls": 60, "drop": [1, 2]}})");
    folder.Write("tables/Texts.table", "key | Chinese | English\n" + row + "\n");
    // The key 1 is taken here, in another file, which makes it a duplicate in Texts.table.
    folder.Write("texts/A.table", "key | Chinese | English\n1 | 一 | one\n");
    std::string said = SaidBy("texts", {folder, folder / "made", folder / "list"});
    EXPECT_FALSE(std::filesystem::exists(folder / "made"));
    return said;
}

TEST(Texts, SayWhereTheyTellWhatIsNotSo) {
    const std::string place = "17001/Court | 院 | the court\n";
    // Columns count bytes from 1: "4 | 四" has 4 + 3 of them, so the missing text is told at 8,
    // just behind the end.
    for (auto& [row, expected] : std::vector<std::pair<std::string, std::string>>{
             {place + "4 | {Jar.prefab/Jar/souls} | {Jar.prefab/Jar/soul}",
              "Texts.table:3:30: {Jar.prefab/Jar/soul}: there is no such field"},
             {place + "4 | {0} | {Jar.prefab/Jar/drop}", "Texts.table:3:11: {Jar.prefab/Jar/drop}: there is"},
             {place + "4 | {PropData/20005/prefab} | {PropData/20007/prefab}",
              "{PropData/20007/prefab}: there is no row 20007"},
             {place + "4 | {PropData/20005/prefab} | {PropData/20005/prefeb}", "no value in column prefeb"},
             {place + "4 | 四 | {17001/Cort}", "{17001/Cort}: there is no such text"},
             {place + "12 | {13} | {13}\n13 | {12} | {12}", "texts take each other in"},
             {place + "1 | 一 | one", "Texts.table:3:1: the key 1 is there already"},
             {place + "4 | 四", "Texts.table:3:8: a text in this language is missing"},
             {place + "200058 | 院 | the yard", "Texts.table:3:10: it lies in {17001/Court}"},
             {"4 | 四 | four", "there is no text 17001/Court that says where 20005 lies"}}) {
        std::string said = Check(row);
        EXPECT_NE(said.find(expected), said.npos) << "expected " << expected << ", not\n" << said;
    }
}
