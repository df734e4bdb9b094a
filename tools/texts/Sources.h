#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "tools/tables/TableFile.h"

// All texts as people write them, and what they take from elsewhere, so that it stays true:
//   {17001/Pond}                                          the text with this key, in the same language
//   {AdsData/30501/rewardCount}                           a table's row and column
//   {Props/Scene/RoadMoney.prefab/OfferingProp/souls}     a template's or an asset's field
// {0} to {9} are filled in by the game.
class Sources {
public:
    explicit Sources(const std::filesystem::path& content);

    struct Text {
        TableFile* table;
        std::string key;
        TableFile::Cell languages[2];
    };
    const std::vector<Text>& texts() const { return all; }
    std::string Fill(const Text& text, size_t language, int depth = 0);
    int faults() const;

    std::set<std::filesystem::path> read;  // all files that texts depend on

private:
    void ReadTexts();
    void AddFinds();
    void AddFind(const std::string& item, const std::string& place);
    std::string Resolve(const std::string& source, size_t language, int depth);
    std::string Cell(const std::string& table, const std::string& row, const std::string& column);
    std::string Field(const std::string& path);
    TableFile& Table(const std::filesystem::path& file);

    std::filesystem::path content;
    std::map<std::filesystem::path, TableFile> tables;
    std::vector<Text> all;
    std::map<std::string, size_t> keys;
};
