/*
 * Asks whether gift codes are enabled, keeps that in a flag, and redeems them.
 */
#pragma once

#include "game/broker/Service.h"

namespace Service {

// Gift codes by way of the broker.
class RedeemService : public Service<RedeemService> {
public:
    RedeemService() : Service("RedeemCodeNimbra2") {}

    bool CanShowCDK = true;
    // Without a callback only the flag is brought up to date.
    void InitCDKEnable() { IsRedeemEnable(nullptr); }
    void IsRedeemEnable(std::function<void(bool)> cb);
    void Redeem(const Json& param, std::function<void(const std::string&)> OnSuccess,
                std::function<void(const std::string&)> OnFailed);
};

}  // namespace Service
