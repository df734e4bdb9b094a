/*
 * Checks that calls into the phone's SDKs are answered in later frames, and that game events reach
 * the analytics object in the right order and number. The fixture puts recording functions in
 * place of that object's methods, so a report ends up as a line of text in told. A test sets up a
 * static table or a clock, acts, runs frames where an answer is due, and compares. Tables and
 * clocks are static and outlive a test, which is why they are put back before it ends.
 */
#include <gtest/gtest.h>

#include "../../TestFolder.h"
#include "Saver.h"
#include "engine/object/World.h"
#include "engine/platform/Network.h"
#include "framework/data/Analytics.h"
#include "framework/data/DataClasses.h"
#include "framework/data/SDKManager.h"
#include "framework/data/phone/Phone.h"
#include "framework/data/phone/PhoneObject.h"
#include "game/data/AnalyticsCustom.h"
#include "game/data/AnalyticsEvent.h"

using namespace SDK;

class PhoneServices : public testing::Test {
protected:
    PhoneServices() {
        Engine::Log::Quiet(true);
        Storage::SetFolder(folder);
        AddDataClasses();
        manager.InitALLSDK();
        PhoneObject::Instance("vostrane.sdk.analytics.AnalyticsManager").methods = {
            {"OnEvent", Heard("event")},
            {"OnTrackUserSetOnceEvent", Heard("once")},
            {"OnTrackUserSetEvent", Heard("set")},
            {"OnTrackUserAdd", Heard("add")}};
    }
    // Waiting callbacks and scene objects are dropped here, while the members they may refer to
    // still exist. The save thread has to finish in this body too, because folder is destroyed
    // right after it.
    ~PhoneServices() override {
        Phone::advertisement = Advertisement::Watched;
        Async::Clear();
        World::Clear();
        Phone::Open();
        SaveThread::Finish();
        Engine::Log::Quiet(false);
    }
    // Joins what and the arguments with spaces, so OnEvent called with a, {} and GA gives "event a
    // {} GA". The function keeps this and the bare pointer what, so it must not run after the
    // fixture is gone, and what should be a literal.
    std::function<Value(const Args&)> Heard(const char* what) {
        return [this, what](const Args& arguments) {
            std::string line = what;
            for (auto& argument : arguments) line += " " + argument.ToString();
            told.push_back(line);
            return Value();
        };
    }
    // Runs whole frames of 0.02 seconds, so Wait(1) takes about 50 of them without any real
    // waiting.
    void Wait(float seconds) {
        for (; seconds > 0; seconds -= 0.02f) GameRun::Frame();
    }
    const TestFolder folder;
    SDKManager& manager = SDKManager::GetInstance();
    std::vector<std::string> told;
};

TEST_F(PhoneServices, AdvertisementsReportTheirStatesLater) {
    using enum E_AdCallBackState;
    std::vector<E_AdCallBackState> states;
    auto hear = [&](E_AdCallBackState state) {
        states.push_back(state);
        if (state == Start) throw std::runtime_error("the next states come all the same");
    };
    struct Case {
        Advertisement ends;
        std::vector<E_AdCallBackState> states;
    };
    for (auto& [ends, expected] :
         {Case{Advertisement::Watched, {CallShow, Start, Display, Completed, Rewarded, Close}},
          Case{Advertisement::ClosedEarly, {CallShow, Start, Display, Close}},
          Case{Advertisement::Failed, {CallShow, DisplayFailed}}, Case{Advertisement::Silent, {}}}) {
        Phone::advertisement = ends;
        states.clear();
        // states was cleared just above, so the condition comes down to the kind of ending: only
        // the Watched case hands over hear. The later cases pass nullptr and still expect their
        // states, so they rely on the callback of the first case being kept.
        manager.MyAdSDK->ShowRewardVideoAd(
            "shop", states.empty() && ends != Advertisement::Watched ? nullptr : AdSDKBase::CallBack(hear));
        EXPECT_TRUE(states.empty());
        World::RemoveScene(World::activeScene().name);  // the answer outlives the scene
        Wait(4);
        EXPECT_EQ(states, expected);
    }
    // The Silent case ran last and left states empty, so the vector holds just this one state.
    // Blanks around the number are accepted, while a word throws.
    manager.MyAdSDK->OnRewardVideoAdCallBackState(" 8 ");
    EXPECT_EQ(states, std::vector{Rewarded});
    EXPECT_THROW(manager.MyAdSDK->OnRewardVideoAdCallBackState("eight"), std::invalid_argument);
}

TEST_F(PhoneServices, OthersAnswerByMessages) {
    std::vector<std::string> answers;
    auto hear = [&](const std::string& text) { answers.push_back(text); };
    manager.MyIAPSDK->QueryGoodsDetailsAsync(E_SkuType::subs, hear);
    manager.MyAntiAddictionSDK->ShowRealNameDialog(hear);
    EXPECT_TRUE(answers.empty());
    Wait(1);
    EXPECT_EQ(answers, (std::vector<std::string>{"", "0"}));
    for (bool isThere : {false, true}) {
        PretendNetwork(isThere);
        EXPECT_EQ(manager.MyCommonSDK->IsNetwork(), isThere);
    }
    manager.MyCommonSDK->HideSplash();
}

TEST_F(PhoneServices, TheGamesReportsBecomeWhatTheTableSays) {
    AnalyticsEvent::channelAsset = New<AnalyticsAsset>();
    auto entry = [](AnalyticsType type, const char* target, int mission, const char* id) {
        return AnalysticEvent{E_AnalyticsType::QxDataAgent, type, target, mission, id, "{}"};
    };
    // With true, the GameStart event sends both rows of mission 17001 in table order and leaves
    // out the row of mission 0. With false, the AdsShow row of mission 0 goes out, but only for
    // its own target: 30202 matches nothing.
    AnalyticsEvent::channelAsset->analystic = {
        entry(AnalyticsType::GameStart, "", 17001, "a"), entry(AnalyticsType::GameStart, "", 17001, "b"),
        entry(AnalyticsType::GameStart, "", 0, "c"), entry(AnalyticsType::AdsShow, "30201", 0, "d")};
    AnalyticsEvent::currentMission = [] { return 17001; };
    AnalyticsEvent::SendEvent(AnalyticsType::GameStart, "", true);
    AnalyticsEvent::SendEvent(AnalyticsType::AdsShow, "30201", false);
    AnalyticsEvent::SendEvent(AnalyticsType::AdsShow, "30202", false);
    AnalyticsEvent::channelAsset = nullptr;
    EXPECT_EQ(told, (std::vector<std::string>{"event a {} QxDataAgent", "event b {} QxDataAgent",
                                              "event d {} QxDataAgent"}));

    auto& keys = AnalysticKeyAttribute::Of(AnalyticsType::GameEnd).key;
    ASSERT_EQ(keys.size(), 2u);
    // A key given twice keeps its first place and takes its last value, so "lost" replaces "won"
    // and still stands before the id.
    EXPECT_EQ(AnalysticEvent::Convert({{keys[1], "won"}, {keys[0], "1"}, {keys[1], "lost"}}),
              R"({"ectype_result":"lost","ectype_id":"1"})");
}

TEST_F(PhoneServices, ClicksAreToldAsOftenAsTheTableAllows) {
    // The last number is how often a row may be told: -1 sets no limit and 0 forbids it. A click
    // is told by one row only: clicks one and two use up "twice", three and four fall through to
    // "ever".
    Analytics::plantForms = {
        {E_AnalyticsType::GA,
         {{"twice", 1, 0, "OkBtn", 2}, {"ever", 1, 0, "OkBtn", -1}, {"never", 1, 0, "Back", 0}}}};
    for (int i = 0; i < 4; i++) Analytics::SendEvent(1, "OkBtn", 0);
    Analytics::SendEvent(1, "Back", 0);
    Analytics::plantForms.clear();
    EXPECT_EQ(told, (std::vector<std::string>{"event twice GA", "event twice GA", "event ever GA",
                                              "event ever GA"}));
}

TEST_F(PhoneServices, FirstTimesAreToldOnce) {
    Time::SetWallClock([] { return std::chrono::system_clock::from_time_t(1741381501); });
    auto& custom = SceneObject::Create("Custom").AddComponent<AnalyticsCustom>();
    LocalFileMgr::RemoveAllKey();
    custom.GameSart();
    custom.OnWatchAD();
    custom.OnWatchAD();
    custom.GameSart();
    Time::SetWallClock(nullptr);
    std::vector<std::string> kinds;
    for (auto& line : told) kinds.push_back(line.substr(0, line.find(':')));
    // The first advertisement sends the once and the add, the second the add and the set. The
    // second start sends only the set.
    EXPECT_EQ(kinds, (std::vector<std::string>{"once {\"first_start_time\"", "set {\"last_start_time\"",
                                               "once {\"first_ad_time\"", "add {\"cum_ad_times\"",
                                               "add {\"cum_ad_times\"", "set {\"last_ad_time\"",
                                               "set {\"last_start_time\""}));
    // Only the length of 19 characters is compared, so the time zone of the machine doesn't
    // matter.
    EXPECT_EQ(LocalFileMgr::GetString(AnalyticsCustom::lastAdTime).size(),
              std::string("2025-03-07 21:05:01").size());
}
