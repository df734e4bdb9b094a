/*
 * Fights real monsters in the arena and reads the outcome from the live widgets of the battle
 * screen: alpha, fill amounts, texts and active flags. Damage arrives either through a monster's
 * OnHurt or as an event dispatched directly, and the fixture looks widgets up in World by type on
 * each use. Much of what is checked is timing, so Wait lets fades and queues run, while Within
 * polls a condition up to a limit; a check with no wait before it demands an effect at once. Input
 * mode and teaching hooks are static, so the tests that change them put them back at their end.
 */
#include "../../monsters/MonsterTest.h"
#include "framework/core/events/EventKeys.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/Language.h"
#include "framework/ui/ScreenTemplates.h"
#include "framework/ui/UIController.h"
#include "game/autoplay/Witness.h"
#include "game/flow/AboveFlow.h"
#include "game/player/PlayerDamage.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/finds/DropBag.h"
#include "game/screens/battle/AssMonsterTips.h"
#include "game/screens/battle/GameBuff.h"
#include "game/screens/battle/GameUI.h"
#include "game/screens/battle/GameUIHurtEffect.h"
#include "game/screens/battle/GameUITips.h"
#include "game/screens/battle/MonsterBlood.h"
#include "game/screens/battle/MonsterMark.h"

// The battle screen over a real fight in the arena.
struct BattleTest : MonsterTest {
    // Widgets are looked up in World, so a current UI that is no longer busy has to exist before a
    // test body runs. If the ASSERT fails, gtest skips the body.
    void SetUp() override {
        MonsterTest::SetUp();
        ASSERT_TRUE(Within(5, [] { return UIController::currentUI() && !UIController::isBusy(); }));
        Stand({0, 0, 6});
    }
    // The result is dereferenced unchecked: ask only for a component that exists in World at that
    // moment.
    template <class T>
    static T& The() {
        return *World::FindComponent<T>();
    }
    // Index 1 is the bar of the monster being fought. Index 0 carries the previous one away,
    // rising and fading, when the fight moves to somebody else.
    static MonsterBloodConfig& Bar(size_t i = 1) { return *The<MonsterBlood>().monsterBloodConfigs[i]; }
    static MonsterBloodConfig& BossBar() { return *The<MonsterBlood>().bossBloodObj; }
    static bool Shows(const Component& one) { return one.sceneObject().activeInHierarchy(); }
    // A hidden bar counts as 0 whatever alpha its canvas group has kept, so one number answers for
    // both fading and hiding.
    static float Alpha(const MonsterBloodConfig& bar) {
        return Shows(bar) ? bar.monsterBloodCanvasGroup->alpha : 0;
    }
    // The part is a share of full life, not of what is left: with 200 maxHp, 0.25 takes 50, and 1
    // kills at any hp. The blow lands on the body and names no attacker.
    static void Hit(AttackMonster& monster, float part, bool isHead = false, bool isCrit = false) {
        Damage damage;
        damage.damage = part * monster.maxHp();
        damage.isHead = isHead, damage.isCrit = isCrit;
        damage.hitPoint = monster.targetPoint();
        monster.OnHurt(monster.FindPart(MonsterPartType::Body), damage);
    }
    static std::vector<Ref<DamageTip>> Numbers() {
        return The<MonsterBlood>().damageTipParent->sceneObject().GetComponentsInChildren<DamageTip>();
    }
};

TEST_F(BattleTest, ItsTemplatesFitTheirClasses) {
    // Each fault becomes a failure of its own and the loop goes on, so one run lists the faults of
    // all these templates.
    for (auto name : {"MonsterBlood", "MonsterBar", "MonsterState", "DamageTip_2", "GameBuff", "Buff",
                      "GameUITips", "GameUIHurtEffect", "AssMonsterTips", "WeaponGiftSlot", "WeaponPlace"})
        for (auto& fault : ScreenTemplates::Check("UI/GameUI/" + std::string(name) + ".prefab"))
            ADD_FAILURE() << fault;
    for (auto& fault : ScreenTemplates::Check("UI/BlackGameUI/BlackGameUI.prefab")) ADD_FAILURE() << fault;
}

TEST_F(BattleTest, TheBarFollowsWhomThePlayerFights) {
    auto& first = Call("ManBody 0 10");
    auto& second = Call("WomanBody 2 10");
    Hit(first, 0.25f);
    EXPECT_LT(Alpha(Bar()), 0.5f) << "it fades in";
    // The front fill drops with the blow, to 0.75, while the fill behind it still stands at 1 and
    // marks what was just lost.
    EXPECT_NEAR(Bar().monsterBlood->fillAmount, 0.75f, 0.01f);
    EXPECT_NEAR(Bar().attackBlood->fillAmount, 1, 0.01f);
    // Long enough for the fade to finish, yet short enough to catch the back fill on its way from
    // 1 down to 0.75.
    Wait(1.1f);
    EXPECT_EQ(Alpha(Bar()), 1);
    EXPECT_LT(Bar().attackBlood->fillAmount, 0.95f) << "what was lost drains";
    EXPECT_GT(Bar().attackBlood->fillAmount, 0.75f);

    Hit(first, 0.25f);
    EXPECT_FALSE(Shows(Bar(0))) << "the same monster: nothing rises";
    // The back fill starts again from the life before this blow: life falls from 0.75 to 0.5, and
    // the back fill is set to 0.75 wherever its drain had got to.
    EXPECT_NEAR(Bar().attackBlood->fillAmount, 0.75f, 0.01f);

    // Taken before the fight changes hands, since the rise of the old bar is measured against it.
    float place = Bar(0).transform().localPosition().y;
    Hit(second, 0.5f);
    EXPECT_EQ(Bar().monsterName->text, Bar(0).monsterName->text);
    // A change of monster doesn't fade the current bar in again; it is at full alpha in the same
    // frame, and only the old one fades.
    EXPECT_EQ(Alpha(Bar()), 1);
    Wait(0.15f);
    EXPECT_GT(Bar(0).transform().localPosition().y, place + 10);
    EXPECT_LT(Alpha(Bar(0)), 0.9f);
    Wait(0.3f);
    EXPECT_FALSE(Shows(Bar(0)));

    // Half his life is left and a whole one is taken, so the fill has to stop at 0 and not go
    // below.
    Hit(second, 1);
    EXPECT_EQ(Bar().monsterBlood->fillAmount, 0);
    Wait(1.3f);
    EXPECT_EQ(Alpha(Bar()), 1) << "the dead are shown for a while";
    Wait(1.5f);
    EXPECT_FALSE(Shows(Bar()));

    Hit(first, 0.1f);
    Wait(0.1f);
    EXPECT_FALSE(Numbers().empty());
    // No frame passes between adding and removing the station, nor before the checks, so the
    // change of station itself has to clear the bar and the numbers.
    Me().AddStation(PlayerStation::Story);
    Me().RemoveStation(PlayerStation::Story);
    EXPECT_FALSE(Shows(Bar())) << "after a scene nobody asks for the last fight";
    EXPECT_TRUE(Numbers().empty());

    Hit(first, 0.1f);
    Me().inTimeline = true;  // he strikes him down from behind
    // He has 0.3 of his life left, so this kills. With inTimeline set the bar goes at once,
    // without the time the dead are otherwise shown.
    Hit(first, 1);
    Me().inTimeline = false;
    EXPECT_FALSE(Shows(Bar())) << "that was seen";

    Hit(Call("ManBody 0 10"), 0.1f);
    EventCenter::Dispatch(Events::OnPlayerDeath);
    EXPECT_FALSE(Shows(Bar()));
    // Comparing with an empty list, and not asking empty(), makes gtest print the entries when
    // there are some.
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(BattleTest, AScreenOverTheFightLeavesAllInItsPlace) {
    Hit(Call("ManBody 0 10"), 0.25f);
    Wait(1.1f);
    float place = Bar().transform().localPosition().y;
    // The second round catches a shift that adds up with each opening or shows only from the
    // second one on.
    for (int twice = 0; twice < 2; twice++) {
        UIController::Open("BattleSettingUI", UITweenType::None, {2});
        Wait(0.5f);
        UIController::PhysicalBack();
        Wait(0.5f);
    }
    ASSERT_TRUE(Shows(The<MonsterBlood>()));
    // Compared exactly: a bar that comes back even slightly off its old height fails.
    EXPECT_EQ(Bar().transform().localPosition().y, place);
    EXPECT_FALSE(Shows(*The<AssMonsterTips>().tipObj)) << "nobody asked for the hint";
}

TEST_F(BattleTest, ADeathThatEndsABlessingSaysSo) {
    SpecialBuffCtrl::buffDatas = {{1}, {2}, {3}, {4}};
    SpecialBuffCtrl::Give(1, 60);
    Wait(0.1f);
    EventCenter::Dispatch(Events::OnPlayerDeath);
    Wait(0.1f);
    EXPECT_FALSE(SpecialBuffCtrl::IsDoubleGetBySoul());
    // The expected text is looked up by the same key, so the check doesn't depend on the language
    // in use.
    EXPECT_EQ(The<GameUITips>().propText->text, Language::GetContent("2373"));
}

TEST_F(BattleTest, AnElitesBarTakesThePlaceOfOthers) {
    auto& plain = Call("ManBody 2 10");
    auto& elite = Call("EliteWaterMonkey 0 11");
    Hit(plain, 0.25f);
    EXPECT_FALSE(Shows(BossBar())) << "it knows of nobody yet";
    // Entering the fight is enough for an elite to claim the screen: no blow is needed, and the
    // ordinary bar goes at once.
    elite.SwitchFightState(FightState::Fight, false);
    EXPECT_FALSE(Shows(Bar()));
    Wait(1.1f);
    EXPECT_EQ(Alpha(BossBar()), 1);
    // He hasn't been hurt yet, so nothing is left to drain and both fills agree.
    EXPECT_EQ(BossBar().attackBlood->fillAmount, BossBar().monsterBlood->fillAmount);

    // Whoever was struck last gets the screen. The blow at the plain one hides the boss bar at
    // once, and the next one at the elite brings it back.
    Hit(plain, 0.25f);
    EXPECT_FALSE(Shows(BossBar()));
    EXPECT_TRUE(Shows(Bar()));
    Hit(elite, 0.25f);
    EXPECT_TRUE(Shows(BossBar()));
    // Right after the blow the gap is about 0.25, the share just lost; 0.1 leaves room for the
    // drain.
    EXPECT_GT(BossBar().attackBlood->fillAmount, BossBar().monsterBlood->fillAmount + 0.1f);
    elite.AddStation(MonsterStation::Rip);
    // The station alone isn't what is checked here: a tiny blow follows it, and then the block
    // effects are lit at once, while PoZhanEffect gets 0.1 s to appear.
    Hit(elite, 0.01f);
    EXPECT_TRUE(BossBar().blockEffects->activeInHierarchy());
    Wait(0.1f);
    EXPECT_TRUE(World::FindComponent<PoZhanEffect>());
    elite.RemoveStation(MonsterStation::Rip);
    Wait(0.1f);
    EXPECT_FALSE(BossBar().blockEffects->activeInHierarchy());
    // Gives the elite's PoZhanEffect time to go. Otherwise the search below could find that one
    // and say nothing about the plain monster.
    Wait(1.5f);
    plain.AddStation(MonsterStation::Rip);
    Hit(plain, 1);
    Wait(0.1f);
    EXPECT_FALSE(World::FindComponent<PoZhanEffect>()) << "nothing is left to be ended";
    // The small blow takes the screen back from the plain one, so that the killing blow has a bar
    // to hide. A dead elite's bar goes at once, while an ordinary bar stays for over a second.
    Hit(elite, 0.01f);
    Hit(elite, 1);
    EXPECT_FALSE(Shows(BossBar()));
}

TEST_F(BattleTest, WhoHuntsKeepsHisBar) {
    auto& plain = Call("ManBody 2 10");
    auto& elite = Call("EliteWaterMonkey 0 14");
    elite.SwitchFightState(FightState::Fight, false);
    Wait(0.1f);
    // Loading a scene doesn't take the bar from an elite who is still fighting.
    EventCenter::Dispatch(Events::LoadSceneEvent);  // he follows into another place
    Wait(0.1f);
    EXPECT_TRUE(Shows(BossBar()));
    elite.BackToBornState();
    EXPECT_TRUE(Within(1.5f, [] { return !Shows(BossBar()); })) << "he is back where he began";
    elite.SwitchFightState(FightState::Fight, false);
    // The plain one dies from this and holds the screen for as long as the dead are shown. The
    // elite is still fighting, so his bar has to return by itself afterwards, hence the 4 s.
    Hit(plain, 1);
    EXPECT_FALSE(Shows(BossBar()));
    EXPECT_TRUE(Within(4, [] { return Shows(BossBar()); })) << "the other one is dead";
    EventCenter::Dispatch(Events::OnPlayerDeath);
    EXPECT_FALSE(Shows(BossBar()));
    // The same event kept the bar of a living hunter above. With the monster destroyed it mustn't
    // bring up a bar for somebody who is gone.
    World::DestroyNow(elite.sceneObject());
    EventCenter::Dispatch(Events::LoadSceneEvent);
    Wait(0.1f);
    EXPECT_FALSE(Shows(BossBar()));
}

TEST_F(BattleTest, WhoeverDiesWithHimLeavesHimHisBar) {
    auto& mourner = Call("WomanBody 2 10");
    auto& fought = Call("ManBody 0 10");
    // Runs the creator's Dead logic, so the monster dies without passing through Hit.
    auto dies = [](AttackMonster& one) { one.editorData.creator->RunLogical({RunLogicalName::Dead}); };
    Hit(fought, 0.5f);
    // Lets the number of the blow at the other one vanish, so that an empty list below speaks of
    // the mourner's death alone.
    Wait(1);
    dies(mourner);
    Wait(0.1f);
    EXPECT_EQ(Bar().attackMonster, Ref(fought));
    EXPECT_TRUE(Numbers().empty()) << "nobody has struck her";
    // The same kind of death does empty the bar when it is the bar's own monster that dies.
    dies(fought);
    EXPECT_EQ(Bar().monsterBlood->fillAmount, 0);
    EXPECT_TRUE(Within(4, [] { return !Shows(Bar()); }));
}

TEST_F(BattleTest, WhoBurnsTakesTheBarFromNobody) {
    auto& burning = Call("WomanBody 2 10");
    auto& fought = Call("ManBody 0 10");
    // He can't be set on fire from the first moment, so the blow waits until he can.
    ASSERT_TRUE(Within(5, [&] { return burning.canAddFire(); }));
    Damage fire;
    fire.damage = 1;
    fire.fireValue = 10000, fire.fireTime = 5, fire.fireDamage = 2;
    fire.weapon = WeaponType::MeleeWeapon;
    // Goes through the part and names the player as attacker, which Hit doesn't do.
    burning.FindPart(MonsterPartType::Body)->OnHurt(Ref<ITarget>(Player::player), fire);
    EXPECT_TRUE(Within(2, [&] { return Shows(Bar()); })) << "nobody else is fought";
    EXPECT_EQ(Bar().attackMonster, Ref(burning));
    Hit(fought, 0.2f);
    float life = burning.hp();
    // The wait sits in the loop's step, so the first check follows the blow directly and the
    // others come 0.1 s apart, for 1.5 s in all.
    for (int i = 0; i < 15; i++, Wait(0.1f)) EXPECT_EQ(Bar().attackMonster, Ref(fought));
    // Proves that the fire went on hurting him during the loop; without that, the unchanged bar
    // would mean nothing.
    EXPECT_LT(burning.hp(), life);
}

TEST_F(BattleTest, WhoeverKneelsIsEndedFromBeforeHim) {
    auto& kneeling = Call("ManBody 0 9");
    kneeling.SwitchFightState(FightState::Fight, false);
    ASSERT_TRUE(Within(5, [&] { return kneeling.canAddRip(); }));
    Vector3 at = kneeling.transform().position(), ahead = kneeling.transform().forward();
    // Puts the player 1.6 from the monster along the given direction and turns him back towards
    // it. Position and facing are captured by reference, so when they are read anew below, later
    // calls use the new values.
    auto stand = [&](const Vector3& way) {
        Stand(at + way * 1.6f, Quaternion::LookRotation(way * -1).EulerAngles().y);
        Wait(0.4f);
    };
    auto& hud = The<GameUI>();
    stand(ahead);
    State::Do("HurtMonster", "1 1 Body Guard");
    ASSERT_TRUE(kneeling.ContainStation(MonsterStation::Rip));
    EXPECT_FALSE(hud.WithinReach());
    // Out of reach with an empty reason means not yet, as opposed to the refusals below, which do
    // give one.
    EXPECT_EQ(hud.WhyNot("UIInteractionNode"), "") << "his mark comes in a moment";
    // The blow may have moved or turned him, so where his front is has to be asked again.
    at = kneeling.transform().position(), ahead = kneeling.transform().forward();
    // Swapping x and z and negating one turns the direction by a quarter: (0, 0, 1) becomes (1, 0,
    // 0), which is his side.
    stand({ahead.z, 0, -ahead.x});
    EXPECT_FALSE(hud.WithinReach());
    EXPECT_EQ(hud.WhyNot("UIInteractionNode"), "3267");
    // Added for this one question and taken off again, since the last part needs him to be one who
    // can be ended.
    kneeling.AddStation(MonsterStation::TransformBody);
    EXPECT_EQ(hud.WhyNot("UIInteractionNode"), "3275") << "it goes on as something else";
    kneeling.RemoveStation(MonsterStation::TransformBody);

    // What lies beside him has to wait, and its prompt says so.
    New<Drop>(9)->GetDropBag(at + ahead * 0.3f, {});
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Keys;
    stand(ahead);
    EXPECT_TRUE(hud.WithinReach());
    EXPECT_EQ(Witness::KeysForThings(), 1);
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Touch;
}

TEST_F(BattleTest, NoPromptLiesOverWhomOneFights) {
    auto& fought = Call("ManBody 0 9");
    fought.SwitchFightState(FightState::Fight, false);
    ASSERT_TRUE(Within(5, [&] { return fought.canAddRip(); }));
    Vector3 at = fought.transform().position(), ahead = fought.transform().forward();
    Stand(at + ahead * 2, Quaternion::LookRotation(ahead * -1).EulerAngles().y);
    // One bag lies 0.6 before him, on the line between the two. The other lies 1.6 to the side of
    // the player, out of the way until he turns.
    New<Drop>(9)->GetDropBag(at + ahead * 0.6f, {});
    New<Drop>(9)->GetDropBag(at + ahead * 2 + Vector3{ahead.z, 0, -ahead.x} * 1.6f, {});
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Keys;
    Wait(0.5f);
    // Without a fight going on, a missing prompt would prove nothing.
    ASSERT_TRUE(Player::player->condition().isFighting);
    EXPECT_FALSE(The<GameUI>().WithinReach()) << "the key is for him";
    EXPECT_EQ(Witness::KeysForThings(), 0);
    auto& door = SceneObject::Create("Door");
    // At 0.35 the door stands between the monster and the first bag at 0.6, so it hides him from
    // the player but not the bag.
    door.transform().position(at + ahead * 0.35f);
    door.transform().rotation(Quaternion::LookRotation(ahead));
    door.AddComponent<BoxCollider>().size = {3, 5, 0.1f};
    EXPECT_TRUE(Within(1.5f, [] { return bool(The<GameUI>().WithinReach()); }))
        << "he is behind it: who wants to get to him opens it";
    World::Destroy(door);
    EXPECT_TRUE(Within(1.5f, [] { return !The<GameUI>().WithinReach(); }));
    // Turns towards the second bag. If he faces (0, 0, -1), the player looks along +z, the bag
    // lies towards -x, and a turn by -90 looks exactly there.
    State::Look(-90, 0);
    EXPECT_TRUE(Within(1.5f, [] { return bool(The<GameUI>().WithinReach()); }))
        << "beside the fight it is there";
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Touch;
}

TEST_F(BattleTest, TheKeyPressedJustBeforeHeKneelsIsForThat) {
    auto& fought = Call("ManBody 0 9");
    fought.SwitchFightState(FightState::Fight, false);
    ASSERT_TRUE(Within(5, [&] { return fought.canAddRip(); }));
    Vector3 at = fought.transform().position(), ahead = fought.transform().forward();
    Stand(at + ahead * 1.6f, Quaternion::LookRotation(ahead * -1).EulerAngles().y);
    Wait(0.4f);
    // Pressed while there is nobody to end yet. There is no second press below, so this one has to
    // be remembered until he kneels.
    The<GameUI>().InterfaceBtn();
    EXPECT_FALSE(Shows(*The<GameUI>().answer)) << "over his face";
    State::Do("HurtMonster", "1 1 Body Guard");
    EXPECT_TRUE(Within(0.5f, [] { return Player::player->ContainStation(PlayerStation::Excute); }));
}

TEST_F(BattleTest, WhatIsSaidInAFightLiesOverNoFace) {
    auto& fought = Call("ManBody 0 8.4");
    fought.SwitchFightState(FightState::Fight, false);
    auto& tips = The<GameUITips>();
    EventCenter::Dispatch(Events::piao1, std::string("3729"), std::string());
    std::set<float> heights;
    // Starts 20 above and goes down by 2 in each of 20 steps, one frame apiece, so his face
    // wanders across the height of the line.
    State::Look(0, -20);
    for (int down = 0; down < 20; down++) {
        State::Look(0, 2);
        Wait(1 / 30.0f);
        ASSERT_TRUE(Shows(*tips.chapterTip));
        float line = RectTransform::Get(tips.chapterTip->transform()).anchoredPosition().y;
        Vector3 face = fought.FindPart(MonsterPartType::Head)->targetPoint();
        // The face is projected into the coordinates of the UI, where the line's own height is
        // measured, and the two have to stay more than 100 apart at each step.
        EXPECT_GT(std::abs(UIController::Convert3DToUI(Me().evCamera, face).y - line), 100) << down;
        heights.insert(line);
    }
    // The line knows two places and jumps between them. A slide would leave more heights in the
    // set, and a line that never moved only one.
    EXPECT_EQ(heights.size(), 2u);
}

TEST_F(BattleTest, EyesAreSeenThroughTheBar) {
    auto& fought = Call("LiuSon 0 7.3");
    fought.SwitchFightState(FightState::Fight, false);
    ASSERT_TRUE(Within(3, [] { return Alpha(BossBar()) == 1; }));
    auto& bars = *The<MonsterBlood>().bars;
    EXPECT_EQ(bars.alpha, 1) << "he looks ahead";
    Vector3 eyes = fought.eye->transform().position();
    float bar = BossBar().monsterBlood->transform().position().y;
    // The condition does work of its own: each poll lowers the view by half a degree, which lifts
    // the eyes on the screen until they are above the bar.
    EXPECT_TRUE(Within(2, [&] {
        State::Look(0, 0.5f);
        return Me().evCamera->WorldToScreen(eyes).y > bar;
    }));
    Wait(0.3f);
    EXPECT_LT(bars.alpha, 0.5f) << "he looks at his chest";
    State::Look(0, -10);
    EXPECT_TRUE(Within(1, [&] { return bars.alpha == 1; }));
}

TEST_F(BattleTest, NumbersSayWhatAHitTook) {
    auto& monster = Call("ManBody 0 10");
    struct Case {
        bool isHead, isCrit;
        size_t style;
    };
    Damage damage;
    damage.damage = 12.5f;
    auto part = monster.FindPart(MonsterPartType::Body);
    // A critical hit counts 1 and a head hit 2, so both together make style 3. Exactly one of the
    // four texts may be shown.
    for (auto& [isHead, isCrit, style] :
         {Case{false, false, 0}, Case{false, true, 1}, Case{true, false, 2}, Case{true, true, 3}}) {
        damage.isHead = isHead, damage.isCrit = isCrit;
        // The event is sent without a blow, so the number shown comes from the damage handed over
        // here.
        EventCenter::Dispatch(Events::OnMonsterDamage, Ref(monster), part, damage);
        ASSERT_TRUE(Within(0.3f, [] { return Numbers().size() == 1; }));
        for (size_t i = 0; i < 4; i++) EXPECT_EQ(Shows(*Numbers()[0]->valueText[i]), i == style);
        EXPECT_EQ(Numbers()[0]->valueText[style]->text, "-12.5");
        // The number has to be gone before the next case, which expects to find exactly one.
        Wait(0.8f);
        EXPECT_TRUE(Numbers().empty());
    }
    damage.damage = 0.5f;
    EventCenter::Dispatch(Events::OnMonsterDamage, Ref(monster), part, damage);
    Wait(0.1f);
    EXPECT_TRUE(Numbers().empty()) << "hardly a scratch";

    damage.damage = 3;
    // All in one frame: equal numbers are neither merged nor dropped.
    for (int i = 0; i < 20; i++) EventCenter::Dispatch(Events::OnMonsterDamage, Ref(monster), part, damage);
    ASSERT_TRUE(Within(0.5f, [] { return Numbers().size() == 20; }));
    // Turned away, the numbers go within 0.1 s, well before they would have run out by themselves.
    Stand({0, 0, 6}, 180);
    Wait(0.1f);
    EXPECT_TRUE(Numbers().empty()) << "nobody looks there any more";
}

TEST_F(BattleTest, WhatWasGotIsToldInTurn) {
    auto& tips = The<GameUITips>();
    // All three arrive at once and have to queue in this order. The sprite is null, which hides
    // the icon's parent further down.
    for (auto thing : {"Herb", "Ore", "Rope"})
        EventCenter::Dispatch(Events::DropProps, Pin<Sprite>(), 2.5f, std::string(thing));
    for (auto line : {"Herb  +2.5", "Ore  +2.5", "Rope  +2.5"}) {
        ASSERT_TRUE(Within(0.2f, [&] { return tips.propTip->activeSelf() && tips.propText->text == line; }))
            << line;
        EXPECT_FALSE(tips.propIcon->sceneObject().parent()->activeSelf());
        Wait(tips.porpTipTime);
    }
    Wait(0.1f);
    EXPECT_FALSE(tips.propTip->activeSelf());

    auto& lack = *tips.textTips[size_t(TextTipType::Energy)];
    // Eight times 0.2 s is 1.6 s at full alpha, because each event starts the tip's time anew.
    // Once they stop, it is gone after 1.9 s at the latest.
    for (int i = 0; i < 8; i++) {  // it stays as long as it is true
        EventCenter::Dispatch(Events::ShowTextTip, TextTipType::Energy);
        Wait(0.2f);
        EXPECT_EQ(lack.sceneObject().GetComponent<CanvasGroup>()->alpha, 1);
    }
    Wait(1.7f);
    EXPECT_FALSE(Shows(lack));

    // Only announces the souls; the money itself is added below. The total keeps its old value for
    // 0.9 s and has the new one by 1.7 s.
    EventCenter::Dispatch(Events::DropSoul, Pin<Sprite>(), 12.0f);
    std::string before = tips.soulText->text;
    EXPECT_EQ(tips.soulAddText->text, "+12");
    MoneyInfo::OwnMoney(MoneyType::Soul, 12, RewardFlag::NoPiaoZi);
    Wait(0.9f);
    EXPECT_EQ(tips.soulText->text, before);
    Wait(0.8f);
    EXPECT_EQ(tips.soulText->text, std::to_string(std::stoi(before) + 12));
    // Spending shows without that delay: from 100 the total went to 112 and is now 107.
    MoneyInfo::Spend(MoneySpendFlag::NotToShop, {{MoneyType::Soul, 5}});  // as a death does
    Wait(0.1f);
    EXPECT_EQ(tips.soulText->text, std::to_string(std::stoi(before) + 7));
}

TEST_F(BattleTest, ThePictureTellsOfTheBody) {
    auto& picture = The<GameUIHurtEffect>();
    Me().hp = Me().maxHp * 0.3f;
    Wait(0.1f);
    EXPECT_TRUE(picture.hpLowEffect->activeSelf());
    // The limit for low life lies between 0.3 and 0.34. Rising past it also sets off the effect
    // for regained life.
    Me().hp = Me().maxHp * 0.34f;
    Wait(0.1f);
    EXPECT_FALSE(picture.hpLowEffect->activeSelf());
    EXPECT_TRUE(Shows(*picture.hpUpEffect));

    for (int i = 0; i < 2; i++) EventCenter::Dispatch(Events::OnPlayerHurt, 1, PlayerDamage());
    Wait(0.1f);
    auto wounds = [&] { return picture.sceneObject().GetComponentsInChildren<GameUIEffect>().size(); };
    // The effect for regained life is a GameUIEffect too and may still be running, so it is
    // counted as 0 or 1 on top of the two wounds.
    EXPECT_EQ(wounds(), 2u + Shows(*picture.hpUpEffect));
    EventCenter::Dispatch(Events::OnPlayerHurt, 99, PlayerDamage());
    Wait(1.2f);
    EXPECT_EQ(wounds(), 0u);

    // One call toggles: the first makes him squat, the second stand up again.
    Me().StandOrSquat();
    Wait(0.8f);
    EXPECT_EQ(picture.crouchEffectImage->color.a, 1) << "nobody knows";
    Me().StandOrSquat();
    Wait(0.8f);
    EXPECT_EQ(picture.crouchEffectImage->color.a, 0);
}

TEST_F(BattleTest, TheSelectorPutsAWeaponIntoTheHand) {
    auto& hud = The<GameUI>();
    hud.WeaponBtnDown();
    auto& selector = *hud.weaponGiftSlot;
    ASSERT_TRUE(Within(2, [&] { return selector.canvasGroup->alpha == 1; }));
    Ref<GameUIWeaponSlot> other;
    // Empty slots are passed over and the loop has no break, so the last slot that holds a weapon
    // is taken.
    for (auto& slot : selector.paperSlits)
        if (slot->weapon) other = slot;
    ASSERT_TRUE(other);
    EXPECT_EQ(other->selectImg->activeSelf(), other->weapon == Me().weaponManager->cPaperWeapon);
    // The selector closes with the click itself, while the weapon may take up to 3 s to reach the
    // hand.
    other->btn->OnClickAction();
    EXPECT_FALSE(Shows(selector));
    EXPECT_TRUE(Within(3, [&] { return Me().currentWeapon == other->weapon; }));
}

TEST_F(BattleTest, NobodyHasToCloseTheHintAboutSilentBlows) {
    auto& hint = The<AssMonsterTips>();
    // Switches the hint on; before the lesson is complete there would be nothing to wait for.
    hint.OnTeachingComplete(TeachingName::AssTeaching);
    Stand({0, 0, -10});
    auto& unaware = Call("ManBody 0 -5");
    unaware.transform().eulerAngles({});  // he looks away
    EXPECT_TRUE(Within(3, [&] { return hint.isShow; }));
    AboveFlow::isTeaching = [] { return true; };
    EXPECT_TRUE(Within(1, [&] { return !hint.isShow; })) << "one advice at a time";
    AboveFlow::isTeaching = [] { return false; };
    EXPECT_TRUE(Within(1, [&] { return hint.isShow; }));
    Me().AddStation(PlayerStation::Story);
    EXPECT_TRUE(Within(1, [&] { return !hint.isShow; }));
    Me().RemoveStation(PlayerStation::Story);
    // After a scene the hint holds back for at least 0.4 s, then returns by itself.
    EXPECT_FALSE(Within(0.4f, [&] { return hint.isShow; })) << "whom the scene brought may be about to fight";
    EXPECT_TRUE(Within(1, [&] { return hint.isShow; }));
    Wait(hint.longest + 1);
    // He still hasn't noticed anybody, so the hint went because its longest time was over and not
    // because the chance was gone.
    ASSERT_EQ(unaware.fightState(), FightState::Normal);
    EXPECT_FALSE(hint.isShow) << "for who doesn't want to";

    // Three silent blows count as having learnt it: the call that switched the hint on at the
    // start now leaves it off.
    for (int blow = 0; blow < 3; blow++) EventCenter::Dispatch(Events::AssMonster);
    hint.OnTeachingComplete(TeachingName::AssTeaching);  // as in the next level
    EXPECT_FALSE(hint.showTip) << "for who knows how";
}

TEST_F(BattleTest, WhoIsLateForABlowOpensNoLetter) {
    // With a fixed Aside and an empty OnFrame the letter changes nothing by itself, so the test
    // alone decides that it is within reach.
    struct Letter : LookPoint {
        float Aside() const override { return 0; }
        void OnFrame() override {}
    };
    auto& hud = The<GameUI>();
    auto& letter = SceneObject::Create("Letter").AddComponent<Letter>();
    letter.isCircle = false;  // within reach
    letter.OpenInteractionNode();
    // The qualified call asks the base class, which knows of things only. If both answers agree,
    // the key is for the letter and not for a blow.
    auto opens = [&] { return hud.WithinReach() && hud.WithinReach() == hud.BattleScreen::WithinReach(); };
    Stand({0, 0, 6.2f});
    letter.transform().position(Me().evCamera->transform().position() + Me().transform().forward());
    EXPECT_TRUE(Within(2, opens));
    auto& unaware = Call("ManBody 0 8");
    unaware.transform().eulerAngles({});
    // Keeps him from hearing the player behind him, so he stays unaware until the test says
    // otherwise.
    unaware.ear->sceneObject().SetActive(false);
    ASSERT_TRUE(Within(1, [&] { return unaware.canAss() && hud.WithinReach() && !opens(); }));
    unaware.SwitchFightState(FightState::Fight, false);
    EXPECT_TRUE(Within(1, [&] { return !hud.WithinReach(); })) << "he has just turned round";
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Keys;
    auto namesKey = [&] { return hud.handNode->interNodes[0]->btn->sceneObject().activeSelf(); };
    Wait(0.1f);
    // Neither the blow nor the letter may have the key now: a press meant for the blow would
    // otherwise open the letter.
    EXPECT_FALSE(opens() || namesKey());
    Hit(unaware, 1);
    EXPECT_TRUE(Within(2, opens));
    Wait(0.1f);
    EXPECT_TRUE(namesKey());
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Touch;
}
