#pragma once

#include <string>

#include "engine/object/Describe.h"
#include "framework/core/waits/AsyncLoadProcess.h"

namespace Module {

// Its first row is the moment at which this player began.
struct PlayerInfoSaveData {
    int ID = 0;
    std::string creatDataTime;
    LAMPLIT_DESCRIBE(PlayerInfoSaveData, (), ID, creatDataTime)
};

// Who plays: a text of 32 characters, made from the device and the first start, that other players cannot
// guess. It is the key of everything enciphered, so it never goes into a log or out of the device.
class PlayerInfo {
public:
    // Start-up step, after the databases.
    static void Init(Pin<AsyncLoadProcess> process);

    static const std::string& pid();
    static std::string deviceUniqueIdentifier();
    static void deviceUniqueIdentifier(const std::string& value);
    static void Forget();  // the next run may be another player's

private:
    static inline std::string _tempid;
};

}  // namespace Module
