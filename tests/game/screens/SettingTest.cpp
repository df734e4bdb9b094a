#include <atomic>
#include <thread>

#include "FrontTest.h"
#include "GameServer.h"
#include "engine/platform/Device.h"
#include "engine/platform/Network.h"
#include "engine/ui/Canvases.h"
#include "framework/ui/ScreenTemplates.h"
#include "framework/ui/Setting.h"
#include "game/data/HttpCache.h"
#include "game/flow/AboveFlow.h"
#include "game/screens/SettingUI.h"

struct SettingTest : FrontTest {
    void SetUp() override {
        FrontTest::SetUp();
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI"; }));
    }
    static SettingUI& Opened() {
        UIController::Open("SettingUI", UITweenType::None);
        EXPECT_TRUE(Until([] { return Top() == "SettingUI" && !UIController::isBusy(); }));
        Frames(2);
        return *View<SettingUI>();
    }
    static void Tap(const char* control) {
        Vector2 place = Canvases::CenterOf(*Canvases::FindVisible(control));
        for (bool down : {true, false}) Input::SetFinger(0, place, down), Frames(2);
    }
    static bool Shows(const Component& control) { return control.sceneObject().activeSelf(); }
};

TEST_F(SettingTest, ItsTemplatesFitTheirClasses) {
    for (std::string name : {"SettingUI", "BattleSettingUI"})
        for (auto& fault : ScreenTemplates::Check("UI/" + name + "/" + name + ".prefab"))
            ADD_FAILURE() << fault;
}

TEST_F(SettingTest, WhatIsSetIsThereAfterARestart) {
    int drawnAnew = 0;
    {
        auto& screen = Opened();
        EXPECT_EQ(screen.qulityToggle[size_t(Setting::graphicSetting.quality.value())]->isOn(), true);
        EXPECT_FALSE(LocalFileMgr::ContainKey("QualitySetting")) << "looking changes nothing";
        EXPECT_TRUE(screen.sensitivityTip->activeSelf());
        EventCenter::Register(Events::OnQualityChange, [&] { drawnAnew++; });
        screen.qulityToggle[2]->isOn(true);
        screen.languageToggle[1]->isOn(true);
        screen.musicSlider->value(0.3f);
        screen.volumeSlider->value(0);
        screen.senestivitySlider->value(1.5f);
        EXPECT_FALSE(screen.sensitivityTip->activeSelf());
        EXPECT_EQ(LocalFileMgr::GetInt("MoveCompleteOpen"), 1);
        EXPECT_EQ(screen.musicSlider->percent->text, "30");
    }
    EXPECT_EQ(drawnAnew, 1);
    Quit();
    Run();
    ASSERT_TRUE(Until([] { return Top() == "OpenAppUI"; }));
    auto& screen = Opened();
    EXPECT_EQ(Setting::graphicSetting.quality.value(), QualityType::High);
    EXPECT_EQ(Language::currentLanguage(), Language::English);
    EXPECT_TRUE(screen.qulityToggle[2]->isOn());
    EXPECT_TRUE(screen.languageToggle[1]->isOn());
    EXPECT_FLOAT_EQ(screen.musicSlider->value(), 0.3f);
    EXPECT_EQ(screen.volumeSlider->value(), 0);
    EXPECT_EQ(Setting::controllerSetting.sensitivity.value(), 1.5f);
    EXPECT_FALSE(screen.sensitivityTip->activeSelf());
}

TEST_F(SettingTest, AGyroscopeCanBeUsedWhereThereIsOne) {
    EXPECT_EQ(Opened().gyroSwitch->sceneObject().parent()->activeSelf(), Device::hasGyroscope());
    Device::SetGyroscopeRate({});
    auto& screen = Opened();
    Tap("touchTab");
    for (bool on : {true, false}) {
        Tap("gyroSwitch");
        EXPECT_EQ(Setting::controllerSetting.gyro.isOpen, on);
        EXPECT_EQ(screen.gyroSlider->interactable, on);
        EXPECT_EQ(screen.openLabel->Key, on ? "726" : "727");
    }
}

TEST_F(SettingTest, ControlsCanBeMovedOnceTheyAreKnown) {
    for (bool known : {false, true}) {
        AboveFlow::completeTeaching = [known](TeachingName) { return known; };
        auto& screen = Opened();
        EXPECT_EQ(screen.uiSetBtn->sceneObject().parent()->activeSelf(), known);
        EXPECT_EQ(Shows(*screen.touchTab), known || Device::hasGyroscope()) << "no page is empty";
    }
    AboveFlow::completeTeaching = [](TeachingName) { return true; };
}

TEST_F(SettingTest, ShopsDecideAboutGiftCodes) {
    GameServer server;
    HttpCache::Instance().url = server.url();
    PretendNetwork(true);
    struct Case {
        ChannelType shop;
        const char *answer, *asks;  // nothing: the server isn't asked
        bool shown;
    };
    for (auto& [shop, answer, asks, shown] : {
             Case{ChannelType::googlePlay, "", "", true},
             Case{ChannelType::AppStore, R"({"code": 200, "data": {"open": true}})", "2", true},
             Case{ChannelType::AppStoreCN, R"({"code": "200", "data": {"open": false}})", "102", false},
             Case{ChannelType::AppStore, R"({"code": 500, "data": {"open": true}})", "2", false},
             Case{ChannelType::AppStore, R"({"code": 200})", "2", false},
             Case{ChannelType::AppStore, "no JSON", "2", false},
         }) {
        GamePlay::Instance()->config()->channel = shop;
        std::string asked;
        server.answer = [&](auto& request) { return asked = request.fields.at("channel"), answer; };
        UIController::Get("SettingUI")->Destroy();
        auto& screen = Opened();
        EXPECT_EQ(Shows(*screen.cdkeyBtn), !*asks) << "before there is an answer";
        std::atomic<bool> over = false;
        std::thread serving([&] { server.Serve(*asks ? 5000 : 50), over = true; });
        for (int after = 0; after < 30; after += over)
            Frames(1), std::this_thread::sleep_for(std::chrono::milliseconds(1));
        serving.join();
        EXPECT_EQ(asked, asks);
        EXPECT_EQ(Shows(*screen.cdkeyBtn), shown) << answer;
    }
    GamePlay::Instance()->config()->channel = ChannelType::googlePlay;
}
