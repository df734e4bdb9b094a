#pragma once

#include <string>

#include "framework/core/waits/AsyncLoadProcess.h"

namespace SDK {

// What requests to the broker tell about the device and the game.
class Platform {
public:
    static Platform& Instance();
    virtual ~Platform() = default;

    std::string Model, Os, OsVersion, Region, Imei, Manufacturer;
    int GameID = 0, ChannelID = 0;
    std::string Version;
    std::string UserID;  // made from the player's id, which itself stays on the device
    std::string Server_Ip, Server_Port, CDN_Url;

    virtual Module::Pin<Module::AsyncLoadProcess> Init(const Module::Pin<Module::AsyncLoadProcess>& process);
    virtual void InitDeviceInofo();
    virtual void InitServerInfo();
};

}  // namespace SDK
