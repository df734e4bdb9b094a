/*
 * Turns a folder type into its path text. The answers are constants except for Config, which
 * follows the channel of the configuration in force.
 */
#include "framework/core/settings/ConstKey.h"

#include "framework/core/settings/Config.h"

namespace Module {

std::string ConstKey::GetFolder(AssetFolderType type) {
    switch (type) {
        case AssetFolderType::Scenes:
            return "Scenes";
        case AssetFolderType::Config:
            // Until the entry object can be found this uses the default channel, so a result kept
            // from an early call may differ from a later one.
            return GetChannelConfig(Config::globleConfig().channel);
        case AssetFolderType::UI:
            return "UI";
        case AssetFolderType::Effect:
            return "Effect/Prefabs";
        case AssetFolderType::DB:
            // The only path here that ends with a slash; for the others the caller has to add the
            // separator.
            return "DbData/";
        case AssetFolderType::Bundle:
            return "Bundles";
        case AssetFolderType::Altas:
            return "Altas";
        case AssetFolderType::WordsCheck:
            // A file name, not a folder.
            return "chinese_dictionary.txt";
        case AssetFolderType::Analytics:
            return "Analytics";
        case AssetFolderType::Material:
            return "Mat";
        case AssetFolderType::Video:
            return "Video";
    }
    // Reached only by a number outside the enum, since the switch names each enumerator.
    return "";
}

}  // namespace Module
