#include "../screens/FrontTest.h"
#include "framework/core/events/EventKeys.h"
#include "framework/kit/KitClasses.h"
#include "game/progression/MoneyInfo.h"
#include "game/progression/ProgressionClasses.h"
#include "game/store/StoreClasses.h"

struct NoticeTest : FrontTest {
    NoticeTest() {
        AddKitClasses();
        AddProgressionClasses();
        AddStoreClasses();
    }
    void SetUp() override {
        FrontTest::SetUp();
        ASSERT_TRUE(Until([] { return Top() == "OpenAppUI"; }));
    }
};

TEST_F(NoticeTest, WhoIsShortOfMoneyIsShownTheStore) {
    std::vector<Cost> price{{MoneyType::Soul, 0}, {MoneyType::Chakras, 50}};
    EXPECT_FALSE(MoneyInfo::Spend(MoneySpendFlag::NotToShop, price));
    EXPECT_EQ(Question(), "");
    EXPECT_FALSE(MoneyInfo::Spend(MoneySpendFlag::None, price));
    EXPECT_EQ(Question(), Language::GetContent("1439"));
    Answer(1);
    EXPECT_TRUE(Until([] { return Top().starts_with("StoreUI"); }));
}

TEST_F(NoticeTest, WhatGoesIntoTheBagIsShownByItsNameInTheColourOfItsGrade) {
    std::string shown;
    auto listener = [&](const Pin<Sprite>&, float count, const std::string& name) {
        shown = std::to_string(int(count)) + " " + name;
    };
    EventCenter::Register(Events::DropProps, listener);
    auto get = [&](int id, int editorId, bool isNoticed = true) {
        shown = "";
        PropEntity::GetEntity(id)->GetReward(2, editorId, {}, RewardFlag::None);
        // Its picture is loaded first, which takes the time that the disk needs.
        if (isNoticed)
            Until([&] { return !shown.empty(); });
        else
            Frames(10);
        return shown;
    };
    auto title = [](int id) { return PropEntity::GetEntity(id)->GetText("Title"); };
    EXPECT_EQ(get(20201, 0), "2 <color=#A88BC4>" + title(20201) + "</color>");
    EXPECT_EQ(get(20001, 0, false), "") << "currencies are only noticed when they lay in the level";
    EXPECT_EQ(get(20001, 5), "2 <color=#6E9CC2>" + title(20001) + "</color>");
    EXPECT_EQ(get(20002, 0), "2 <color=#6E9CC2>" + title(20002) + "</color>") << "and souls always";
}
