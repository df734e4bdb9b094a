#include "FrontTest.h"
#include "framework/core/events/EventKeys.h"
#include "game/screens/OpenAppUI.h"

struct OpeningTest : FrontTest {
    Ref<OpenAppUI> pages;
    int menus = 0;

    void SetUp() override {
        FrontTest::SetUp();
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI" && View<OpenAppUI>(); }));
        EventCenter::Register(Events::UIOpenStart,
                              [this](const std::string& name) { menus += name == "MainUI"; });
        pages = View<OpenAppUI>();
        ASSERT_TRUE(Until([this] { return pages->jingGao->alpha == 1; }));
        Frames(2);  // the logo's last marker
    }
    // Which pages are seen; ? for one that fades.
    std::string Now() const {
        std::string seen;
        for (auto& page : {pages->jingGao, pages->tipsCanvas, pages->headset})
            seen += page->alpha > 0.99f ? "1" : page->alpha < 0.01f ? "0" : "?";
        return seen;
    }
};

TEST_F(OpeningTest, PagesFollowTheLogoAndThenTheMenu) {
    EXPECT_TRUE(pages->logo->activeSelf());
    EXPECT_FALSE(pages->logoChina->activeSelf());
    EXPECT_FALSE(Loading::isOpen(UILoading::uiLoading));
    std::string seen;
    Frames(23);  // each page is looked at when its fade is over
    for (int i = 0; i < 6; i++) {
        seen += Now() + " ";
        Frames(30);
    }
    EXPECT_EQ(seen, "100 000 010 000 001 000 ");
    EXPECT_TRUE(Until([] { return Top() == "MainUI"; }, 2));
    if (pages) pages->TimelineComplete();  // a second end changes nothing
    Frames(20);
    EXPECT_EQ(menus, 1);
}

TEST_F(OpeningTest, TheAgeNoticeHoldsThePagesHoweverItIsClosed) {
    for (bool withBackKey : {true, false}) {
        pages->tipBtn->Click();
        ASSERT_TRUE(Until([] { return Top() == "AgeTipPopup" && !UIController::isBusy(); }));
        EXPECT_TRUE(TimeHelper::isPause());
        Frames(20);
        std::string before = Now();
        Frames(100);
        EXPECT_EQ(Now(), before);
        if (withBackKey)
            PressBack();
        else
            UIController::currentUI()->viewBase()->sceneObject().GetComponentInChildren<UIBtnBase>()->Click();
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI" && !UIController::isBusy(); }));
        EXPECT_FALSE(TimeHelper::isPause());
    }
    EXPECT_TRUE(Until([] { return Top() == "MainUI"; }, 10));
}

TEST_F(OpeningTest, WhoPressesHasSeenThePage) {
    auto press = [this] {
        pages->transform().Find("Dark")->sceneObject().GetComponent<UIBtnBase>()->Click();
    };
    press();
    press();
    EXPECT_TRUE(Until([this] { return Now() == "010"; }, 1.2f));
    press();
    Frames(2);
    press();  // the last one only begins to be seen
    EXPECT_TRUE(Until([] { return Top() == "MainUI"; }, 0.5f));
    EXPECT_EQ(menus, 1);
}
