// Makes what the game reads of all texts from the tables that people edit:  texts <bundles> <banned words>
// <table>... Faults are told by file, line and column, and nothing is made then.

#include <cstdio>
#include <fstream>
#include <set>

#include "BuildSettings.h"
#include "engine/object/Json.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/ui/Language.h"
#include "tools/tables/TableFile.h"

using namespace Engine;
using namespace Module;
namespace fs = std::filesystem;

static std::string WithLines(std::string text) {
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    return text;
}

int main(int count, char** words) {
    if (count < 4) {
        std::fprintf(stderr, "texts <folder of the bundles> <banned words> <table>...\n");
        return 2;
    }
    try {
        Json keys = Json::object();
        int faults = 0;
        for (int i = 3; i < count; i++) {
            TableFile table(words[i]);
            for (auto& row : table.rows()) {
                if (keys.contains(row[0].text))
                    table.Fault(row[0], "the key " + row[0].text + " is there already");
                for (auto& cell : row)
                    if (cell.text.empty()) table.Fault(cell, "a text in this language is missing");
                keys[row[0].text] = {{{"l", Language::Chinese}, {"c", WithLines(row[1].text)}},
                                     {{"l", Language::English}, {"c", WithLines(row[2].text)}}};
            }
            faults += table.faults();
        }
        if (faults) return 1;

        // Which atlas holds the picture of a key.
        Json icons = Json::array();
        for (auto& file :
             fs::directory_iterator(fs::path(words[1]) / ConstKey::GetFolder(AssetFolderType::Altas))) {
            Json atlas = Json::parse(std::ifstream(file.path()));
            for (auto& [key, place] : atlas.at("sprites").items())
                icons.push_back({{"k", key}, {"a", file.path().stem()}});
        }

        std::string index = EncryptionHelper::Xor(icons.dump(), BuildSettings::iconKey);
        std::string scrambled = EncryptionHelper::Xor(keys.dump(), BuildSettings::textKey);
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<ChannelType>>([&](auto channel) {
            fs::path folder = fs::path(words[1]) / ConstKey::GetChannelConfig(channel.value);
            fs::create_directories(folder);
            std::ofstream(folder / "lang.txt", std::ios::binary) << scrambled;
            std::ofstream(folder / "Icon.txt", std::ios::binary) << index;
            fs::copy_file(words[2], folder / "chinese_dictionary.txt", fs::copy_options::overwrite_existing);
        });
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "texts: %s\n", fault.what());
        return 1;
    }
    return 0;
}
