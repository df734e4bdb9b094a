#include "Checkout.h"
#include "PropsTest.h"
#include "framework/ui/CommonPopup.h"
#include "game/data/SaveStore.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/games/Cups.h"
#include "game/props/games/Turntable.h"

struct GamesTest : PropsTest {
    template <class Screen>
    Ref<Screen> Play(PropsBase& prop) {
        prop.Interactive(false);
        EXPECT_TRUE(Until([] { return Top() == Screen::className && !UIController::isBusy(); }, 5));
        Frames(10);
        return UIController::Get(Screen::className)->viewBase().template As<Screen>();
    }
    static float Souls() { return float(MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count()); }
};

TEST_F(GamesTest, APrizeThatWasWonIsKeptHoweverThePlayerLeaves) {
    auto& creator = Place(700, "BeiZi");
    creator.initLogical.runLogical = RunLogicalName::Off;
    auto& table = Enter<BeiziProp>(creator);
    EXPECT_TRUE(table.beiziGuang_lan->activeSelf());
    SpecialBuffCtrl::buffDatas = {{1, 600, true}};  // incense: souls count twice
    auto cups = Play<CupUI>(table);
    float before = Souls();
    cups->startBtn->OnClickAction();
    ASSERT_TRUE(Until([&] { return cups->bingoCup()->button->interactable; }, 20));
    std::set<int> places;
    for (auto& item : cups->cupItemList) places.insert(item->transform().siblingIndex());
    EXPECT_EQ(places.size(), 3u);

    float won = 2 * float(Assets::Get<CupSO>("TinyGame/Cup/1.asset")->rewardNum);
    cups->bingoCup()->OnClick();
    EXPECT_EQ(Souls(), before + won) << "the window may be closed now";
    ASSERT_TRUE(Until([&] { return cups->successPanel->sceneObject().activeSelf(); }, 2));
    UIController::Back();
    ASSERT_TRUE(Until([] { return Top() == "GameUI"; }, 3));
    SpecialBuffCtrl::ClearBuffData();
    EXPECT_EQ(Souls(), before + won) << "once";
    EXPECT_EQ(cups->itemNumText->text, "×" + Value(won).ToString()) << "as it was promised";
    EXPECT_FALSE(table.canInteractive());
    EXPECT_FALSE(table.beiziGuang_lan->activeSelf() || table.beiziGuang->activeSelf());
}

TEST_F(GamesTest, APageIsThereBeforeItsThingIsUsed) {
    auto& player = Player::player->transform();
    auto& creator = Place(710, "BeiZi", player.position() + player.forward() * 2);
    creator.initLogical.runLogical = RunLogicalName::Off;
    Enter<BeiziProp>(creator).sceneObject().SetActive(true);
    EXPECT_TRUE(Until([] { return UIController::Get("CupUI")->isActive(); }, 3)) << "its prompt is seen";
    EXPECT_EQ(Top(), "GameUI");
}

TEST_F(GamesTest, WhoHasThePrizePlaysForSouls) {
    auto& creator = Place(702, "BeiZiHard");
    creator.initLogical.runLogical = RunLogicalName::Off;
    auto& table = Enter<BeiziProp>(creator);
    int prize = Assets::Get<CupSO>("TinyGame/Cup/" + std::to_string(table.settingId) + ".asset")->rewardId;
    PropEntity::GetEntity(prize)->GetReward(1, RewardFlag::None);
    auto cups = Play<CupUI>(table);
    EXPECT_EQ(cups->itemNumText->text, "×" + Value(PropsBase::WorthOfSpare()).ToString());
    float before = Souls();
    cups->startBtn->OnClickAction();
    ASSERT_TRUE(Until([&] { return cups->bingoCup()->button->interactable; }, 30));
    cups->bingoCup()->OnClick();
    ASSERT_TRUE(Until([&] { return cups->successPanel->sceneObject().activeSelf(); }, 2));
    cups->successPanel->OnClickAction();
    EXPECT_EQ(Souls(), before + PropsBase::WorthOfSpare());
    EXPECT_EQ(BagManager::GetBagItemNum(prize), 1);
}

TEST_F(GamesTest, WhatWasWatchedForAndNotTakenWaitsInTheSave) {
    auto& creator = Place(701, "BeiZi");
    creator.initLogical.runLogical = RunLogicalName::Off;
    SaveStore::Write("1_CupNeedAd", "True|3", "");
    auto& table = Enter<BeiziProp>(creator);
    EXPECT_TRUE(table.beiziGuang->activeSelf()) << "it is locked";
    EXPECT_FALSE(table.beiziGuang_lan->activeSelf());

    SaveStore::Write("1_CupNeedAd", "False|4", "");  // the game ended before the prize was taken
    auto cups = Play<CupUI>(table);
    EXPECT_TRUE(Until([&] { return cups->successPanel->sceneObject().activeSelf(); }, 3));
}

TEST_F(GamesTest, AWheelLocksAfterThreeMissesAndGrowsItsSector) {
    auto& creator = Place(702, "DoorZhuanPan");
    creator.initLogical.runLogical = RunLogicalName::Lock;
    auto& door = Enter<DoorZhuanPanProp>(creator);
    auto wheel = Play<TurntableUI>(door);
    float first = wheel->sectorArea->fillAmount;
    EXPECT_EQ(SaveStore::Read("1_TurntableWrongTimes"), "0");
    for (int misses = 1; misses <= 3; misses++) {
        wheel->startBtn->OnClickAction();
        ASSERT_TRUE(Until([&] { return !wheel->IsOverSector(wheel->StopsAt() + 5); }, 5));
        wheel->OnClickPause();
        ASSERT_TRUE(Until([&] { return wheel->status() != TurntableStatus::Pause; }, 5));
        for (int i = 0; i < 3; i++) EXPECT_EQ(wheel->redList[size_t(i)]->activeSelf(), i < misses);
    }
    EXPECT_EQ(SaveStore::Read("1_TurntableWrongTimes"), "1");
    EXPECT_EQ(SaveStore::Read("1_TurntableNeedAd"), "True");
    EXPECT_TRUE(CommonPopup::isPopup);
    Frames(2);
    EXPECT_FALSE(wheel->startBtn->sceneObject().activeSelf()) << "nobody plays while it is locked";

    CommonPopup::Close();
    SaveStore::Write("1_TurntableNeedAd", "False", "");  // an advertisement was watched
    wheel->Refresh({Ref<PropsBase>(door)});
    Frames(3);
    EXPECT_GT(wheel->sectorArea->fillAmount, first);
    EXPECT_TRUE(wheel->startBtn->sceneObject().activeSelf());
}

// Its page says so of every wheel (3173, 3179).
TEST_F(GamesTest, AWheelRunsOnForAlmostAThirdOfATurn) {
    for (auto& file : std::filesystem::directory_iterator(InCheckout("content/bundles/TinyGame/Turntable"))) {
        auto wheel = Assets::Get<TurntableSO>("TinyGame/Turntable/" + file.path().filename().string());
        float turn = wheel->speed * wheel->stopTime / 3 / 360;
        EXPECT_TRUE(turn > 0.28f && turn < 0.33f) << file.path() << ": " << turn;
    }
}

TEST(Turntable, TheSectorGrowsWithEachLostSeries) {
    auto settings = New<TurntableSO>();
    settings->initAngle = 30, settings->addAngle = 10, settings->addRate = 1.5f;
    const float expected[] = {30, 60, 105, 172.5f, 273.75f, 360};
    for (int lost = 0; lost < 6; lost++) EXPECT_FLOAT_EQ(settings->SectorAfter(lost), expected[lost]);
}
