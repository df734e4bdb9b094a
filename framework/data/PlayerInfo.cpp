#include "framework/data/PlayerInfo.h"

#include "BuildSettings.h"
#include "engine/platform/Device.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/data/SqlData.h"

namespace Module {

void PlayerInfo::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    auto& table = SqlData::GetSqlService<PlayerInfoSaveData>();
    // Without this moment nobody could decipher the save files again, so it also stands, enciphered, where
    // nothing else is lost together with it.
    const std::string began = "playerBegan",
                      key = EncryptionHelper::MD5Encrypt(BuildSettings::databasePassword);
    auto rows = table.tableList();
    if (rows.empty()) {
        std::string time;
        try {
            time = EncryptionHelper::AesDecrypt(LocalFileMgr::GetString(began), key).value_or("");
        } catch (const std::exception& fault) {
            Log::Error("preference ", began, " is of no use: ", fault.what());
        }
        if (time.empty()) time = TimeHelper::now().ToString();
        rows.push_back(table.Insert({.creatDataTime = time}));
        SqlData::KeepState(table.database());
    }
    if (!LocalFileMgr::ContainKey(began))
        LocalFileMgr::SetString(began,
                                EncryptionHelper::AesEncrypt(rows.front().creatDataTime, key).value_or(""));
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
