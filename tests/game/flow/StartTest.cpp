#include "FlowTest.h"
#include "framework/data/phone/Phone.h"
#include "framework/ui/CommonPopup.h"

using SDK::Phone;

TEST_F(FlowTest, ThePhonesChecksComeBeforeTheFirstPage) {
    struct Case {
        bool isRegistered, isVerified;
        int userType;
        std::string screen;
        bool isTold;  // that there is no time left to play
    };
    int player = 0;
    for (auto& [isRegistered, isVerified, userType, screen, isTold] : std::vector<Case>{
             {false, true, 0, "OpenAppUI", false}, {false, false, 0, "", false}, {true, true, 2, "", true}}) {
        Quit();
        Phone::isRegistered = isRegistered;
        Phone::isVerified = isVerified;
        Phone::userType = userType;
        Run("player" + std::to_string(player++));
        Frames(100);
        EXPECT_EQ(Top(), screen);
        EXPECT_EQ(CommonPopup::isPopup, isTold);
        EXPECT_EQ(Loading::isOpen(UILoading::uiLoading), !isTold);  // the pages close it
    }
    Quit();
    Phone::isRegistered = Phone::isVerified = true;
    Run("player0");  // was asked once and may play since
    Frames(100);
    EXPECT_EQ(Top(), "OpenAppUI");
    Phone::userType = 0;
}

TEST_F(FlowTest, TheStartGoesOnWithoutAStepThatFails) {
    Quit();
    GamePlay::AddStep("InputSystem", [](auto&) { throw std::runtime_error("no input"); });
    GamePlay::AddStep("Collection", [](auto& process) { process->Reset(); });  // never ends
    Run();
    ToMenu();
    for (auto* name : {"InputSystem", "Collection"}) GamePlay::AddStep(name, nullptr);
}
