// Makes what the game reads of all texts from the tables that people edit:
//   texts <content> <folder of the bundles> <list of what was read>
// Faults are told by file, line and column, and nothing is made then.

#include <cstdio>
#include <fstream>

#include "BuildSettings.h"
#include "Sources.h"
#include "engine/asset/Assets.h"
#include "engine/object/Json.h"
#include "engine/object/Utf8.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/ui/Language.h"

using namespace Engine;
using namespace Module;
namespace fs = std::filesystem;

static std::string WithLines(std::string text) {
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    return text;
}

static Json Written(Sources& sources) {
    Json keys = Json::object();
    for (auto& text : sources.texts())
        keys[text.key] = {{{"l", Language::Chinese}, {"c", WithLines(sources.Fill(text, 0))}},
                          {{"l", Language::English}, {"c", WithLines(sources.Fill(text, 1))}}};
    return keys;
}

// Which atlas holds the picture of a key.
static Json IconIndex(const fs::path& bundles) {
    Json icons = Json::array();
    for (auto& file : fs::directory_iterator(bundles / ConstKey::GetFolder(AssetFolderType::Altas))) {
        Json atlas = Json::parse(std::ifstream(file.path()));
        for (auto& [key, place] : atlas.at("sprites").items())
            icons.push_back({{"k", key}, {"a", file.path().stem()}});
    }
    return icons;
}

static std::string BannedWords(const fs::path& file) {
    std::string words = Assets::ReadText(file);
    if (words.starts_with("\xEF\xBB\xBF")) words.erase(0, 3);  // some editors' mark
    if (!Utf8::isRight(words))
        throw std::runtime_error(file.string() + " is in another encoding; save it as UTF-8");
    return words;
}

int main(int count, char** words) {
    if (count != 4) {
        std::fprintf(stderr, "texts <content> <folder of the bundles> <list of what was read>\n");
        return 2;
    }
    fs::path content = words[1], bundles = words[2], list = words[3];
    try {
        Sources sources(content);
        Json keys = Written(sources);
        if (sources.faults()) return 1;

        std::string banned = BannedWords(content / "texts/banned-words.txt");
        std::string index = EncryptionHelper::Xor(IconIndex(bundles).dump(), BuildSettings::iconKey);
        std::string scrambled = EncryptionHelper::Xor(keys.dump(), BuildSettings::textKey);
        for (auto& channel : ValuesOf(ChannelType())) {
            fs::path folder = bundles / ConstKey::GetChannelConfig(std::string(channel.name));
            fs::create_directories(folder);
            std::ofstream(folder / "lang.txt", std::ios::binary) << scrambled;
            std::ofstream(folder / "Icon.txt", std::ios::binary) << index;
            std::ofstream(folder / "chinese_dictionary.txt", std::ios::binary) << banned;
        }
        std::ofstream depends(list);  // from here on, as the checkout's own path may hold blanks
        depends << fs::relative(list).replace_extension().string() << ":";
        for (auto& file : sources.read) depends << " " << fs::relative(file).string();
        depends << "\n";
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "texts: %s\n", fault.what());
        return 1;
    }
    return 0;
}
