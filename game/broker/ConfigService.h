#pragma once

#include "game/broker/Service.h"

namespace Service {

enum class E_ConfigType { RedeemEnable = 1 };

// Which activities are on.
class ConfigService : public Service<ConfigService> {
public:
    ConfigService() : Service("ActivityConfigNimbra2") {}

    using CallBack = std::function<void(bool isOpen, const Json& param)>;
    // Asks once for each; later calls are answered at once.
    void GetConfig(E_ConfigType configId, CallBack cb, std::function<void()> cbFail);

private:
    struct ConfigClass {
        bool IsOpen = false;
        Json param;
    };
    std::map<E_ConfigType, ConfigClass> mConfigs;
};

}  // namespace Service
