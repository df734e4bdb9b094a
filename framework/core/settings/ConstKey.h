/*
 * Names the channels of a build and the kinds of folders, and gathers keys that are needed in
 * several places. GetFolder turns a kind into a path, and for Config it goes on to
 * GetChannelConfig with the current channel.
 */
#pragma once

#include "engine/object/Describe.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/values/Flags.h"

namespace Module {

// The shops that a build can be made for.
LAMPLIT_DEFINE_FLAGS(ChannelType, googlePlay, AppStore, AppStoreCN, Huawei, TapTap, TikTok)

enum class AssetFolderType {
    // A new kind also needs its case in GetFolder, or its path is empty.
    Scenes,
    Config,
    UI,
    Effect,
    DB,
    Bundle,
    Altas,
    WordsCheck,
    Analytics,
    Material,
    Video
};

// Folders and keys that several rooms share.
class ConstKey {
public:
    static std::string GetFolder(AssetFolderType type);  // empty for others
    // Hands the name on to the overload below, so the shape of the path is set in one place.
    static std::string GetChannelConfig(ChannelType channel) { return GetChannelConfig(EnumName(channel)); }
    static std::string GetChannelConfig(const std::string& channel) { return "Config/" + channel; }

    // References, not copies: dispatching through these names or through Events reaches the same
    // key object.
    static constexpr auto& OpenUI = Events::Event_OpenUI;
    static constexpr auto& CloseUI = Events::Event_CloseUI;
    static constexpr auto& UIOpenStart = Events::UIOpenStart;
    static constexpr auto& UIOpenComplete = Events::UIOpenComplete;
    static constexpr auto& UICloseStart = Events::UICloseStart;

    static constexpr const char* languageLocalKey = "LanguageSetting";
    static constexpr const char* Config_data = "Config.db";
    static constexpr const char* Player_data = "Data.db";
};

}  // namespace Module
