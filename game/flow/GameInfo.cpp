#include "game/flow/GameInfo.h"

#include "framework/core/time/TimeHelper.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/data/LocalFileMgr.h"
#include "game/data/DataMgr.h"
#include "game/data/ServerLogin.h"

using Project::Data::PlayerSaveData;
using Project::Data::PlayerSaveDataAdd;

static const char enterCount[] = "EnterGameCount", loginCount[] = "LoginCountInfo", loginTime[] = "LoginTime",
                  loginDay[] = "LoginDay", continueDay[] = "ContinueLoginDay";

template <class T>
static void InsertFirst() {
    auto& rows = DataMgr::Instance().GetSqlService<T>();
    if (rows.tableList().empty()) rows.Insert(T());
}

void GameInfo::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    LocalFileMgr::SetInt(enterCount, enterGameCount() + 1);
    InsertFirst<PlayerSaveData>();
    InsertFirst<PlayerSaveDataAdd>();
    RecordLogin();
    process->SetComplete();
}

void GameInfo::RecordLogin() {
    LocalFileMgr::SetInt(loginCount, LoginCount() + 1);
    DateTime last = LoginTime(), now = TimeHelper::now();
    LocalFileMgr::SetDateTime(loginTime, now);
    bool isNewDay = ExtendUtil::IsNewDay(now, last);
    auto span = now - last;
    if (isNewDay) {
        LocalFileMgr::SetInt(continueDay, span <= std::chrono::hours(24) ? ContinueLoginDay() + 1 : 1);
        LocalFileMgr::SetInt(loginDay, LoginDay() + 1);
    }
    onLogin(isNewDay, span);
}

int GameInfo::LoginDay() {
    return LocalFileMgr::GetInt(loginDay);
}
int GameInfo::ContinueLoginDay() {
    return LocalFileMgr::GetInt(continueDay);
}
int GameInfo::LoginCount() {
    return LocalFileMgr::GetInt(loginCount);
}
DateTime GameInfo::LoginTime() {
    return LocalFileMgr::GetDateTime(loginTime);
}
int GameInfo::enterGameCount() {
    return LocalFileMgr::GetInt(enterCount);
}

std::string GameInfo::PlayerName() {
    auto account = ServerLogin::Account();
    return account ? account->playerName : "";
}
void GameInfo::PlayerName(const std::string& name) {
    DataMgr::Instance().GetSqlService<PlayerSaveData>().Update([](auto&) { return true; }, "playerName",
                                                               name);
}
std::string GameInfo::serverUid() {
    auto account = ServerLogin::Account();
    return account ? account->playerId : "";
}
std::string GameInfo::token() {
    auto account = ServerLogin::Account();
    return account ? account->token : "";
}
