#include "framework/data/DataClasses.h"

#include "BuildSettings.h"
#include "engine/loop/State.h"
#include "engine/object/Classes.h"
#include "engine/platform/Network.h"
#include "framework/core/run/Above.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/NetWorkSocket.h"
#include "framework/data/UACommunication.h"
#include "framework/data/phone/Phone.h"

namespace Module {

static void FillHooks() {
    Above::getPreferenceDate = LocalFileMgr::GetDateTime;
    Above::setPreferenceDate = LocalFileMgr::SetDateTime;
    Above::clearPreferences = LocalFileMgr::RemoveAllKey;
    Above::hashMD5 = EncryptionHelper::MD5Encrypt;
    Above::readIconIndex = [](const std::string& text) {
        return EncryptionHelper::Xor(text, std::string(BuildSettings::iconKey));
    };
}

void AddDataClasses() {
    Classes::Add<NetWorkSocket, SDK::AdUACommunication, SDK::IAPUACommunication, SDK::InputUACommunication,
                 SDK::AntiAddictionUACommunication>();
    State::AddAction("Advertisement", [](const std::string& ends) {
        if (!EnumFromName(ends, SDK::Phone::advertisement))
            throw std::invalid_argument("advertisements don't end so");
    });
    State::AddAction("Payment", [](const std::string& ends) {
        if (!EnumFromName(ends, SDK::Phone::payment)) throw std::invalid_argument("payments don't end so");
        PretendNetwork(true);  // without which nobody can pay
    });
    FillHooks();
}

}  // namespace Module
