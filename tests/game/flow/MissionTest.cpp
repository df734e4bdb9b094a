#include "FlowTest.h"
#include "framework/core/events/GlobleTrigger.h"
#include "framework/data/LocalFileMgr.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/GameInfo.h"

static std::string Row(int mission) {
    auto row = DataMgr::Instance().GetSqlService<Project::Data::MissionSaveData>().Where(
        [=](auto& r) { return r.missionID == mission; });
    return row ? EnumName(CommonStation(row->station)) + " " + std::to_string(int(row->crossTime)) : "";
}
static std::string State(int mission) {
    return EnumName(Mission::Find(mission)->station());
}

TEST_F(FlowTest, MissionsOpenOneAnother) {
    auto first = Mission::Find(17001);
    EXPECT_EQ(State(17001) + "," + State(17002) + "," + Row(17001) + "," + Row(17002),
              "Playing,Locked,Playing 0,");
    int changes = 0;
    first->onSwitchStation.Add([&] { changes++; });
    for (auto& [time, state, row] :
         std::vector<std::tuple<float, std::string, std::string>>{{100, "NewComplete", "NewComplete 100"},
                                                                  {120, "Complete", "NewComplete 100"},
                                                                  {80, "Complete", "Complete 80"}}) {
        first->Complete(time);
        EXPECT_EQ(State(17001), state);
        EXPECT_EQ(Row(17001), row);
    }
    EXPECT_EQ(changes, 3);
    EXPECT_EQ(State(17002) + "," + Row(17002) + "," + State(17003), "Unlocked,Unlocked 0,Locked");
    bool told = false;
    GlobleTrigger::Trigger("MissionComplete", [&](const Args& args) {
        told = args[0].As<Ref<Mission>>() == Mission::Find(17002);
    });
    EXPECT_TRUE(told);

    Mission::Find(17003)->Complete(5);  // not opened: nothing
    EXPECT_EQ(State(17003), "Locked");
    // Granted again, then won, but slower: the state is kept all the same.
    first->GetReward(1, RewardFlag::None);
    first->Complete(200);
    EXPECT_EQ(Row(17001), "NewComplete 80");

    // It was won, and nothing had opened the next one.
    DataMgr::Instance().GetSqlService<Project::Data::MissionSaveData>().Delete(Column("missionID") == 17002);
    Mission::Init(New<AsyncLoadProcess>());
    EXPECT_EQ(State(17001) + "," + State(17002) + "," + State(17003), "NewComplete,Unlocked,Locked");
}

TEST_F(FlowTest, LoginsAreCountedByDays) {
    EXPECT_EQ(GameInfo::enterGameCount(), 1);
    EXPECT_EQ(GameInfo::LoginDay(), 1);
    EXPECT_EQ(GameInfo::ContinueLoginDay(), 1);
    struct Case {
        DateTime last, now;
        int days, row;
    };
    auto at = [](int day, int hour) { return DateTime(2031, 5, day, hour); };
    LocalFileMgr::SetInt("ContinueLoginDay", 4);
    for (auto& [last, now, days, row] : std::vector<Case>{
             {at(3, 8), at(3, 23), 1, 4}, {at(3, 20), at(4, 16), 2, 5}, {at(3, 8), at(4, 14), 3, 1}}) {
        LocalFileMgr::SetDateTime("LoginTime", last);
        std::tm time{};
        time.tm_year = now.year() - 1900, time.tm_mon = now.month() - 1, time.tm_mday = now.day(),
        time.tm_hour = now.hour(), time.tm_isdst = -1;
        auto moment = Time::WallClock::from_time_t(std::mktime(&time));
        Time::SetWallClock([=] { return moment; });
        GameInfo::RecordLogin();
        EXPECT_EQ(GameInfo::LoginDay(), days);
        EXPECT_EQ(GameInfo::ContinueLoginDay(), row);
    }
    EXPECT_EQ(GameInfo::LoginCount(), 4);
    Time::SetWallClock(nullptr);
}
