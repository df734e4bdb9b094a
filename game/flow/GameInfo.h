#pragma once

#include <chrono>

#include "engine/object/Callback.h"
#include "framework/core/time/DateTime.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "game/flow/BattleTypes.h"

// Starts and logins on this device, and the player's account.
class GameInfo {
public:
    static void Init(Pin<AsyncLoadProcess> process);  // start-up step
    static void RecordLogin();

    static int LoginDay();          // days on which the game was started
    static int ContinueLoginDay();  // of them, one after another up to now
    static int LoginCount();
    static DateTime LoginTime();  // the latest
    static int enterGameCount();

    static std::string PlayerName();
    static void PlayerName(const std::string& name);
    static std::string serverUid();  // given by the game server
    static std::string token();      // for it alone: never into a log

    // Whether the day is a new one, and the time since the login before.
    static inline Event<bool, std::chrono::milliseconds> onLogin;
};

// The service that takes gift codes.
struct GameConfig {
    static inline std::string cdKeyUrl, cdKeyPort = "3563";
};
