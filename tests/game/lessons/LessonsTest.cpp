#include "../monsters/MonsterTest.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Canvases.h"
#include "framework/core/events/EventKeys.h"
#include "framework/ui/ScreenTemplates.h"
#include "game/data/SaveStore.h"
#include "game/flow/AboveFlow.h"
#include "game/growth/GrowthClasses.h"
#include "game/lessons/LessonsClasses.h"
#include "game/lessons/TeachingManager.h"
#include "game/lessons/TeachingMaskUI.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/screens/battle/GameUI.h"

using enum TeachingName;

// Lessons over a real fight in the arena.
struct LessonsTest : MonsterTest {
    void SetUp() override {
        MonsterTest::SetUp();
        ASSERT_TRUE(Within(5, [] { return Top() == "GameUI" && !UIController::isBusy(); }));
        AddLessonsClasses();
        Begin();
    }
    void TearDown() override {
        MonsterTest::TearDown();
        TeachingManager::teachingDic.clear();  // then all is known
    }
    static void Begin() {
        auto process = New<AsyncLoadProcess>();
        TeachingManager::Init(process);
        ASSERT_TRUE(Within(5, [&] { return process->IsDone(); }));
    }
    static Teaching& Lesson(TeachingName name) { return *TeachingManager::teachingDic.at(name); }
    static GameUI& Hud() { return *UIController::Get("GameUI")->viewBase().As<GameUI>(); }
    static std::string Current() {
        auto lesson = TeachingManager::CurTeaching;
        return lesson ? EnumName(lesson->teachingName) : "";
    }
    // What keeps the player from playing on.
    static std::string Holds() {
        std::string what;
        auto& mask = *TeachingMaskUI::Instance;
        if (mask.sceneObject().activeSelf() && mask.maskImage->touchable) what += "the mask ";
        if (!UIController::canPhysiceback()) what += "the back key ";
        for (auto& key : BattleController::pauseList())
            if (key != "BattleSettingUI") what += "the pause of " + key + " ";  // the test opens it
        for (auto* canvas : Canvas::all())
            if (canvas->order == TeachingMaskUI::liftedOrder) what += canvas->sceneObject().name + " ";
        return what;
    }
    static void Finger(Vector2 place, bool down) {
        Input::SetFinger(1, place, down);
        Wait(0.1f);
    }
    static void Tap(const Component& control) {
        Vector2 place = Canvases::CenterOf(control.sceneObject());
        Finger(place, true);
        Finger(place, false);
    }
    static constexpr int drawnSword = 23003;
    static void Walk() {
        Me().StartMove(EInputType::UI), Me().Movement({0, 1}, EInputType::UI);
        Wait(1.5f);
        Me().StopMove();
    }
    static void Raise(const char* word) { EventCenter::Dispatch(Events::TeachEvent, word); }
};

TEST_F(LessonsTest, NobodyIsCaughtInOne) {
    struct Way {
        const char* name;
        float patience;
        std::function<void()> begin, end;
    };
    auto press = [](bool down) { return [down] { Input::SetKey("Escape", down); }; };
    const Way ways[] = {
        {"the back key leaves it", 2, press(true), press(false)},
        {"its control never comes, or goes", 15,
         [] { UIController::Open("BattleSettingUI", UITweenType::None, {2}); },
         [] { UIController::Close("BattleSettingUI", UITweenType::None); }},
        {"the player dies", 2, [] { Me().hp = 0; }, [] { Me().hp = Me().maxHp; }},
    };
    TeachingManager::EditorCompleteAllTeaching();
    Wait(2.5f);
    for (auto& way : ways)
        for (auto& [name, lesson] : TeachingManager::teachingDic) {
            lesson->teachState = Teaching::TeachState::None;
            lesson->StartTeaching();
            Wait(1.2f);
            if (Holds().empty()) {  // the player can do all else meanwhile
                lesson->EndTeaching();
                Wait(2.5f);  // until it has told so
                continue;
            }
            way.begin();
            if (!Within(way.patience, [] { return Holds().empty(); }))
                Finger({640, 360}, true), Finger({640, 360}, false);  // what is only to be read
            EXPECT_TRUE(Within(1, [] { return Holds().empty(); }))
                << EnumName(name) << ", " << way.name << ": it still holds " << Holds();
            way.end();
            ASSERT_TRUE(Within(3, [] { return Top() == "GameUI" && !UIController::isBusy(); }));
            EXPECT_EQ(Holds(), "") << EnumName(name);
        }
}

TEST_F(LessonsTest, EachComesOnceAndAlone) {
    Raise("106");
    Raise("109");
    ASSERT_TRUE(Within(1, [] { return Current() == "CrouchTeaching"; }));
    EXPECT_TRUE(Hud().crouchBtn->sceneObject().activeSelf());
    EXPECT_FALSE(AboveFlow::completeTeaching(CrouchTeaching));
    Lesson(DodgeTeaching).StartTeaching();
    EXPECT_EQ(Current(), "CrouchTeaching");

    Wait(1.2f);
    Tap(*Hud().dodgeBtn);  // lies under the ink
    EXPECT_EQ(Current(), "CrouchTeaching");
    Tap(*Hud().crouchBtn);
    EXPECT_TRUE(Me().isSquat);
    EXPECT_TRUE(AboveFlow::completeTeaching(CrouchTeaching));
    // What the level told meanwhile is not lost.
    EXPECT_EQ(Current(), "") << "one has time to crouch";
    ASSERT_TRUE(Within(4, [] { return Current() == "RunTeaching"; }));
    Lesson(RunTeaching).EndTeaching();

    // After a restart both are known, and the others are not.
    Begin();
    for (auto name : {CrouchTeaching, RunTeaching}) EXPECT_TRUE(Lesson(name).IsComplete());
    EXPECT_FALSE(Lesson(DodgeTeaching).IsComplete());
    Raise("106");
    Wait(0.5f);
    EXPECT_EQ(Current(), "");
}

TEST_F(LessonsTest, WhoHasFoundOutIsNotTaught) {
    Hud().Know("runRoot");
    EXPECT_FALSE(Lesson(RunTeaching).IsDue()) << "to walk comes first";
    Lesson(MoveTeaching).Remember();
    Hud().Know("runRoot");
    EXPECT_TRUE(Lesson(RunTeaching).IsComplete()) << "he has pressed its key";

    const struct {
        TeachingName name;
        const char* word;
        std::function<void()> deed;
    } ways[] = {
        {DodgeTeaching, "MoveTeachEnd", [] { Me().Dodge(); }},
        {CrouchTeaching, "106", [] { Me().StandOrSquat(); }},
        {RangedAttackTeaching, "105", [] { Me().energy -= 2; }},
        {WeakExecutionTeaching, "104",
         [] { EventCenter::Dispatch(Events::MonsterTimeLine, Ref<IMonster>(), TimeLineType::Exc); }},
        {WeaponEquipTeaching, "WeaponEquip", [] { WeaponManager::EquipWeapon(drawnSword); }},
        {ChangeWeaponTeaching, "EquipWeaponEnd", [] { State::Do("Take", std::to_string(drawnSword)); }}};
    for (auto& way : ways) {
        TeachingManager::lastEnd = Time::sinceStart();  // it waits for its moment
        Raise(way.word);
        Wait(0.2f);
        EXPECT_FALSE(Lesson(way.name).IsComplete()) << way.word;
        way.deed();
        EXPECT_TRUE(Within(0.5f, [&] { return Lesson(way.name).IsComplete(); })) << way.word;
        Wait(2.5f);
        EXPECT_EQ(Current(), "") << way.word;
    }
}

TEST_F(LessonsTest, BetweenLessonsAboutTheNewSwordOnePlays) {
    auto comes = [](TeachingName name) {
        Wait(15);
        EXPECT_EQ(Current(), "");
        EXPECT_TRUE(Within(8, [=] { return Current() == EnumName(name); })) << EnumName(name);
        Lesson(name).EndTeaching();
    };
    auto sword = WeaponManager::Find(drawnSword);
    sword->GetReward(1, RewardFlag::None);
    EXPECT_TRUE(sword->isEquip) << "there is room for it";
    Lesson(WeaponRandomTeaching).EndTeaching();
    EventCenter::Dispatch(Events::Event_OpenUI, std::string("GameUI"));
    comes(ChangeWeaponTeaching);
    EXPECT_TRUE(Lesson(WeaponEquipTeaching).IsComplete()) << "he carries it already";

    // Who has left one in the bag is taught to carry it first.
    for (auto name : {WeaponEquipTeaching, ChangeWeaponTeaching})
        Lesson(name).teachState = Teaching::TeachState::None;
    WeaponManager::weaponEquipSlots[size_t(sword->equipIndex)].weaponID = 0;
    sword->UnEquipWeapon();
    EventCenter::Dispatch(Events::Event_OpenUI, std::string("GameUI"));
    comes(WeaponEquipTeaching);
    WeaponManager::EquipWeapon(drawnSword);
    comes(ChangeWeaponTeaching);

    // Who went to bed in between is taught the next day.
    Lesson(ChangeWeaponTeaching).teachState = Teaching::TeachState::None;
    EventCenter::Dispatch(Events::Event_OpenUI, std::string("GameUI"));
    comes(ChangeWeaponTeaching);
}

TEST_F(LessonsTest, NobodyIsToldToTakeAWeakerSword) {
    for (auto name : {WeaponRandomTeaching, WeaponEquipTeaching}) Lesson(name).EndTeaching();
    WeaponManager::Find(drawnSword)->GetReward(1, RewardFlag::None);
    Me().WeaponUpgrade(Me().currentWeapon->weaponID, 1);
    EventCenter::Dispatch(Events::Event_OpenUI, std::string("GameUI"));
    Wait(25);
    EXPECT_EQ(Current(), "");
    Me().WeaponUpgrade(drawnSword, 1);
    EXPECT_TRUE(Within(1, [] { return Current() == "ChangeWeaponTeaching"; }));
}

TEST_F(LessonsTest, NobodyIsToldToThrowAtACorner) {
    // Past the post of the gap one sees him, but the hand that throws is beside the eyes.
    Stand({-1.1f, 0, -5});
    auto& monster = Call("ManBody -1.1 6");
    monster.transform().rotation(Quaternion());  // looks away
    Raise("105");
    Wait(4);
    EXPECT_EQ(Current(), "");
    Stand({0, 0, -5});
    EXPECT_TRUE(Within(4, [] { return Current() == "RangedAttackTeaching"; }));
}

TEST_F(LessonsTest, TheFirstOneWaitsForTheRealDeeds) {
    EventCenter::Dispatch(Events::OnPlayerComplete);
    ASSERT_TRUE(Within(1, [] { return Current() == "MoveTeaching"; }));
    Wait(0.5f);
    EXPECT_FALSE(AboveFlow::teachingIsStart(RunTeaching));
    EXPECT_TRUE(Me().condition().notRun);

    // To look, there and back is nothing.
    auto look = [](float degrees) {
        Me().Turn({degrees, 0});
        Wait(0.1f);
    };
    look(5), look(-5);
    Walk();
    auto steps = [] {
        return Canvases::FindVisible("card") ? TeachingManager::CurTeaching->labelPre->children()
                                             : std::vector<Pin<SceneObject>>();
    };
    ASSERT_EQ(steps().size(), 3u);
    EXPECT_TRUE(steps()[0]->activeSelf()) << "to walk is not to look";
    look(30);
    EXPECT_TRUE(steps()[1]->activeSelf());
    Walk();
    Wait(0.5f);
    EXPECT_TRUE(steps()[2]->activeSelf());
    Tap(*Hud().attackBtn);
    EXPECT_EQ(Current(), "");
    ASSERT_TRUE(Within(3, [] { return Current() == "DodgeTeaching"; }));
    EXPECT_EQ(BattleController::pauseList(), std::vector<std::string>{"DodgeTeaching"});
    Wait(1.2f);
    Vector3 from = Me().transform().position();
    Tap(*Hud().dodgeBtn);
    Wait(0.5f);
    EXPECT_GT((Me().transform().position() - from).Length(), 1) << "the tap also dodges";
    EXPECT_EQ(Holds(), "");
}

TEST_F(LessonsTest, GaugesSpeakOnceInAFightWhichStandsStill) {
    auto tap = [] {
        Wait(1.2f);
        Finger({640, 360}, true), Finger({640, 360}, false);
    };
    auto& heal = Lesson(HealTeaching);
    Lesson(MoveTeaching).Remember();
    EventCenter::Dispatch(Events::OnPlayerComplete);
    Me().inPrisonFog = true;  // fights without anybody who strikes
    Wait(0.2f);
    TeachingManager::peaceUntil = Time::sinceStart() + 0.3;
    Me().ChangeStrength(-Me().maxStrength);
    Me().ChangeStrength(Me().maxStrength);
    Me().ChangeStrength(Me().maxStrength * -0.9f);
    Wait(1);
    EXPECT_EQ(Current(), "") << "he has had his breath back since";
    Me().ChangeStrength(-Me().maxStrength);
    ASSERT_TRUE(Within(1, [] { return Current() == "StrengthTeaching"; }));
    EXPECT_EQ(BattleController::pauseList(), std::vector<std::string>{"StrengthTeaching"});
    tap();
    EXPECT_TRUE(Lesson(StrengthTeaching).IsComplete());
    EXPECT_EQ(Holds(), "");

    EventCenter::Dispatch(Events::OnPlayerHurt, 0, PlayerDamage{{}, 30, 0, false, false, false, "", ""});
    Me().hp = Me().maxHp * 0.6f;
    Wait(14);
    EXPECT_EQ(Current(), "") << "one is enough";
    EXPECT_TRUE(heal.IsDue()) << "but he can drink already";
    Me().inPrisonFog = false;
    Wait(1);
    EXPECT_EQ(Current(), "") << "the last blow is seen to its end";
    Me().hp = Me().maxHp;
    Wait(4);
    EXPECT_EQ(Current(), "") << "he is well";
    Me().hp = Me().maxHp * 0.8f;
    Wait(1);
    EXPECT_EQ(Current(), "") << "most of a draught would be wasted";
    Me().hp = Me().maxHp / 2;
    ASSERT_TRUE(Within(1, [] { return Current() == "HealTeaching"; }));
    tap();
    EXPECT_EQ(Current(), "HealTeaching") << "after the wound comes the gourd";
    Tap(*Hud().pillBtn);
    EXPECT_TRUE(Me().ContainStation(PlayerStation::UsePill));
    EXPECT_TRUE(heal.IsComplete());
    EXPECT_EQ(Holds(), "");
}

TEST_F(LessonsTest, WhoIsToldToDrinkIsLeftTheTimeForIt) {
    TeachingManager::EditorCompleteAllTeaching();
    Lesson(HealTeaching).teachState = Teaching::TeachState::None;
    Me().hp = Me().maxHp * 0.7f;
    Call("ManBody 0 10").Chase(true);
    ASSERT_TRUE(Within(20, [] { return Me().hp < Me().maxHp * 0.7f; }));
    TeachingManager::peaceUntil = Time::sinceStart() + 4;  // its arm is raised again
    ASSERT_TRUE(Within(20, [] { return Current() == "HealTeaching"; }));
    Wait(1.2f);
    Finger({640, 360}, true), Finger({640, 360}, false);
    Wait(0.2f);
    Tap(*Hud().pillBtn);
    float hp = Me().hp;
    EXPECT_FALSE(Within(1.5f, [=] { return Me().hp < hp; }));
    EXPECT_TRUE(Within(0.5f, [=] { return Me().hp > hp; }));
}

TEST_F(LessonsTest, WhoeverHasATalismanOfHisOwnMayThrowItAtOnce) {
    Hud().TeachBtnInit();
    EXPECT_FALSE(Hud().changeBtn->sceneObject().activeSelf());
    WeaponManager::Find(23015)->GetReward(1, RewardFlag::None);
    EXPECT_TRUE(Hud().changeBtn->sceneObject().activeSelf());
    EXPECT_TRUE(Within(4, [] { return Current() == "RangedAttackTeaching"; })) << "nobody has to be near";
    Wait(1.2f);
    Tap(*Hud().changeBtn);
    EXPECT_EQ(Me().currentWeapon->weaponID, 23015) << "he tries the new one";
}

TEST_F(LessonsTest, WhoHoldsTheOldTalismanTriesTheNewOne) {
    Me().WeaponQuickChange();
    WeaponManager::Find(23015)->GetReward(1, RewardFlag::None);
    ASSERT_TRUE(Within(4, [] { return Current() == "RangedAttackTeaching"; }));
    EXPECT_EQ(Me().currentWeapon->weaponID, 23015);
}

TEST_F(LessonsTest, ABlowUnderAnotherCardEndsTheFirstOne) {
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Keys;  // whose cards wait for their deeds
    EventCenter::Dispatch(Events::OnPlayerComplete);
    ASSERT_TRUE(Within(1, [] { return Current() == "MoveTeaching"; }));
    Wait(0.5f);
    Me().Turn({30, 0});
    Wait(0.1f);
    Walk();
    Raise("109");
    ASSERT_TRUE(Within(4, [] { return Current() == "RunTeaching"; }));
    EXPECT_FALSE(Lesson(MoveTeaching).IsComplete());
    Hud().AttackBtnDown(ButtonTriggerType::Point);
    EXPECT_TRUE(Within(1, [] { return Lesson(MoveTeaching).IsComplete(); }));
    Hud().AttackBtnUp(ButtonTriggerType::Point);
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Touch;
}

TEST_F(LessonsTest, WhatTheFirstConvictHasTaughtIsNotTaughtAgain) {
    EventCenter::Dispatch(Events::OnPlayerComplete);
    ASSERT_TRUE(Within(1, [] { return Current() == "MoveTeaching"; }));
    Wait(0.5f);
    Me().Turn({30, 0});
    EventCenter::Dispatch(Events::StoryTimelineEnd, std::string("FirstMonster"));
    EXPECT_TRUE(Hud().dodgeBtn->sceneObject().activeSelf());
    Wait(0.5f);
    EXPECT_EQ(Current(), "MoveTeaching") << "he hasn't walked";
    Walk();
    EXPECT_TRUE(Within(1, [] { return Lesson(MoveTeaching).IsComplete(); })) << "he has struck";
    Wait(5);
    EXPECT_EQ(Current(), "") << "he has dodged";
}

TEST_F(LessonsTest, WhoRestsWithoutABlowIsThroughWithTheFirstOne) {
    EventCenter::Dispatch(Events::OnPlayerComplete);
    ASSERT_TRUE(Within(1, [] { return Current() == "MoveTeaching"; }));
    UIController::Open("LanternUI", UITweenType::None);
    EXPECT_TRUE(Within(1, [] { return Lesson(MoveTeaching).IsComplete(); }));
}

TEST_F(LessonsTest, ALevelCanOpenTheGraveOfSwordsAtOnce) {
    State::Do("Grant", "20003 1");
    UIController::Open("LanternUI", UITweenType::None);
    Wait(1);
    EXPECT_EQ(Current(), "") << "the lantern tells of itself first";
    Raise("DengLongOver");
    EXPECT_TRUE(Within(1, [] { return Current() == "WeaponRandomTeaching"; }));
    Input::SetKey("Escape", true), Wait(0.2f), Input::SetKey("Escape", false);
    EXPECT_EQ(Current(), "WeaponRandomTeaching") << "nothing can be pressed in its first second";
}

TEST_F(LessonsTest, WhatCouldBeUsedBeforeALessonCanBeUsedTheNextDay) {
    TeachingManager::lastEnd = Time::sinceStart();  // they wait for their moment
    Raise("105");
    EventCenter::Dispatch(Events::OnPlayerHurt, 0, PlayerDamage{{}, 30, 0, false, false, false, "", ""});
    Begin();
    Hud().TeachBtnInit();
    EXPECT_TRUE(Hud().changeBtn->sceneObject().activeSelf());
    EXPECT_TRUE(Hud().pillBtn->sceneObject().activeSelf());
    EXPECT_FALSE(Hud().crouchBtn->sceneObject().activeSelf()) << "nobody has spoken of it";
    for (auto name : {RangedAttackTeaching, HealTeaching}) {
        EXPECT_FALSE(Lesson(name).IsComplete()) << "it still comes";
        Lesson(name).EndTeaching();
    }
    Begin();
    for (auto name : {RangedAttackTeaching, HealTeaching}) EXPECT_TRUE(Lesson(name).IsComplete());
}

TEST_F(LessonsTest, WhoWearsAnArtifactLearnsTheRestWhereHeLooksAtIt) {
    AddGrowthClasses();
    State::Do("WearFaqi", "20301");
    Raise("faqiTeaching");
    Wait(4);
    EXPECT_EQ(Current(), "");
    UIController::Open("FaqiUI", UITweenType::None);
    ASSERT_TRUE(Within(3, [] { return Current() == "FaqiTeaching"; }));
    EXPECT_TRUE(Within(3, [] {
        auto lesson = TeachingManager::CurTeaching;
        return lesson && lesson->lit && lesson->lit->name == "xilianBtn";
    }));
}

TEST_F(LessonsTest, NobodyIsLedToWearWhatLeavesHimNoHealth) {
    auto find = [](int item) { PropEntity::GetEntity(item)->GetReward(1, RewardFlag::None); };
    find(20305);
    Wait(4);
    EXPECT_EQ(Current(), "") << "only the bowl";
    find(20306);
    EXPECT_TRUE(Within(3, [] { return Current() == "FaqiTeaching"; }));
}

TEST_F(LessonsTest, ToRunIsLearntOnTheWay) {
    Lesson(MoveTeaching).EndTeaching();
    Me().StandOrSquat();
    Raise("109");
    ASSERT_TRUE(Within(4, [] { return Current() == "RunTeaching"; }));
    EXPECT_FALSE(Me().isSquat);
    EXPECT_EQ(Holds(), "");
    Finger({300, 300}, true);
    Finger({300, 330}, true);
    EXPECT_EQ(Current(), "RunTeaching");
    Finger(Canvases::CenterOf(*Hud().runRoot), true);
    Wait(0.3f);
    EXPECT_TRUE(Me().IsRun);
    EXPECT_EQ(Current(), "");
}
