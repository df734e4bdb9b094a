/*
 * Fills in the fixed device values and takes the broker's address from the build settings; the
 * client's DoConnect reads it from here when it has none of its own, so Init has to run before the
 * first connection.
 */
#include "game/broker/Platform.h"

#include "BuildSettings.h"
#include "engine/platform/Device.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/PlayerInfo.h"

namespace SDK {

Platform& Platform::Instance() {
    static Platform platform;
    return platform;
}

// Nothing here is waited for: the process comes back as it was given.
Module::Pin<Module::AsyncLoadProcess> Platform::Init(const Module::Pin<Module::AsyncLoadProcess>& process) {
    InitDeviceInofo();
    InitServerInfo();
    return process;
}

void Platform::InitDeviceInofo() {
    Model = "huawei p30";
    Os = "android";
    OsVersion = "10";
    Region = "CN";
    Imei = "Imei";
    Manufacturer = "Iphone";
    GameID = 103;
    ChannelID = 3;
    Version = Engine::Device::applicationVersion();
    UserID = Module::EncryptionHelper::MD5Encrypt(Module::PlayerInfo::pid());
}

void Platform::InitServerInfo() {
    Server_Ip = BuildSettings::brokerHost;
    Server_Port = BuildSettings::brokerPort;
    CDN_Url = BuildSettings::contentServer;
}

}  // namespace SDK
