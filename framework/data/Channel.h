#pragma once

#include "framework/core/settings/Config.h"

namespace Module {

// The shop that this build is made for.
class Channel {
public:
    static ChannelType channel() { return Config::globleConfig().channel; }
    static bool isIOS() { return HasChannel(int(ChannelType::AppStore) | int(ChannelType::AppStoreCN)); }
    static bool isChina() { return !HasChannel(int(ChannelType::AppStore) | int(ChannelType::googlePlay)); }
    static bool HasChannel(int flags) { return flags & int(channel()); }
    static bool HasChannel(ChannelType flags) { return HasChannel(int(flags)); }
};

}  // namespace Module
