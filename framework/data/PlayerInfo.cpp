#include "framework/data/PlayerInfo.h"

#include "BuildSettings.h"
#include "engine/platform/Device.h"
#include "framework/core/TimeHelper.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SqlData.h"

namespace Module {

void PlayerInfo::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    auto& table = SqlData::GetSqlService<PlayerInfoSaveData>();
    if (table.tableList().empty()) table.Insert({.creatDataTime = TimeHelper::now().ToString()});
    process->SetComplete();
}

const std::string& PlayerInfo::pid() {
    if (!_tempid.empty()) return _tempid;
    if (deviceUniqueIdentifier().empty())
        deviceUniqueIdentifier(EncryptionHelper::MD5Encrypt(
            Device::uniqueIdentifier() + Device::applicationIdentifier() + BuildSettings::deviceSalt));
    auto rows = SqlData::GetSqlService<PlayerInfoSaveData>().tableList();
    if (rows.empty()) throw std::logic_error("the player is not known before PlayerInfo::Init");
    return _tempid = EncryptionHelper::MD5Encrypt(deviceUniqueIdentifier() + rows.front().creatDataTime);
}

std::string PlayerInfo::deviceUniqueIdentifier() {
    return LocalFileMgr::GetString("deviceUniqueIdentifier");
}
void PlayerInfo::deviceUniqueIdentifier(const std::string& value) {
    LocalFileMgr::SetString("deviceUniqueIdentifier", value);
}

void PlayerInfo::Forget() {
    _tempid.clear();
}

}  // namespace Module
