#include "PropsTest.h"

#include "engine/asset/Template.h"
#include "engine/physics/Collider.h"
#include "framework/core/waits/Async.h"
#include "framework/ui/Language.h"
#include "game/data/SaveStore.h"
#include "game/growth/GrowthClasses.h"
#include "game/growth/bag/BagUI.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/things/Breakables.h"
#include "game/props/things/Creatures.h"
#include "game/props/things/Mechanisms.h"
#include "game/props/things/PaperPeople.h"
#include "game/props/things/Remark.h"
#include "game/props/things/WayProp.h"
#include "game/screens/PlayerInputCtrl.h"
#include "game/screens/battle/UIInteractionNode.h"

using enum RunLogicalName;

TEST_F(PropsTest, AChangeOfStateIsToldOnceAndInOrder) {
    auto& creator = Place(5, "TouMingQiang");
    for (auto& [station, event] : {std::pair{"LOCKED", 501}, {"off", 502}, {"Hide", 503}})
        creator.eventSenders.push_back(
            {{PropEventType::Normal, SendEventCondition::AddStation, {station}}, {{event, ""}}});
    std::string told;
    for (int event : {501, 502, 503})
        EventTools::ReceiveEvent(event,
                                 [&told, event](auto&, auto&) { told += std::to_string(event) + " "; });
    auto& prop = Enter(creator);
    int switched = 0;
    prop.onSwitchStation.Add([&] { switched++; });

    struct Case {
        RunLogicalName action;
        std::string events;
        PropsStation then;
    };
    using enum PropsStation;
    for (auto& [action, events, then] : std::vector<Case>{{Lock, "501 502 ", Locked | PropsStation::Off},
                                                          {Lock, "", Locked | PropsStation::Off},
                                                          {On, "", Locked | PropsStation::Off},
                                                          {RemoveLock, "", PropsStation::Off},
                                                          {On, "", {}},
                                                          {RunLogicalName::Hide, "503 ", PropsStation::Hide},
                                                          {None, "", {}}}) {
        prop.RunLogicalOnSelf(action);
        EXPECT_EQ(std::exchange(told, ""), events) << EnumName(action);
        EXPECT_EQ(prop.station(), then) << EnumName(action);
    }
    EXPECT_EQ(switched, 6);
    EXPECT_FALSE(prop.RemoveStation(Locked | PropsStation::Off));
}

TEST_F(PropsTest, AThingIsUsedAsOftenAsItsCreatorAllowsAndResetBeginsAnew) {
    auto& creator = Place(6, "Boat");
    creator.remainInteractiveCount = 2;
    auto& boat = Enter(creator);
    for (bool happens : {true, true, false}) EXPECT_EQ(boat.Interactive(false), happens);
    EXPECT_FALSE(boat.isActive());
    boat.RunLogicalOnSelf(Reset);
    EXPECT_TRUE(boat.Interactive(false));
}

TEST_F(PropsTest, WhatEventsBringInStaysAfterARestartAndAnswersOnce) {
    auto& creator = Place(7, "Door");
    creator.initLogical.runLogical = Lock;
    creator.eventRecivers = {{PropEventType::LoadUnload, 510, 0, {{false, Active, {}}}},
                             {PropEventType::Normal, 511, -1, {{true, RunLogicalName::Reset, {}}}}};
    auto& door = Enter(creator);
    EXPECT_FALSE(door.sceneObject().activeSelf()) << "nobody has brought it yet";
    EventTools::SendEvent(510, "", {});
    EXPECT_TRUE(door.sceneObject().activeSelf());

    auto& again = Continue(creator);
    EXPECT_TRUE(again.sceneObject().activeSelf());
    EXPECT_TRUE(again.ContainStation(PropsStation::Locked)) << "being there is not its last action";
    again.creator->ManualLoadUnloadProps(false);
    EventTools::SendEvent(510, "", {});
    EXPECT_FALSE(again.sceneObject().activeSelf()) << "it has answered before the restart";

    for (int i = 0; i < 3; i++) Enter(*again.creator, EnterNodeType::NextNode);
    int answers = 0;
    again.onSwitchStation.Add([&] { answers++; });
    again.RunLogicalOnSelf(None);
    answers = 0;
    EventTools::SendEvent(511, "", {});
    EXPECT_EQ(answers, 2) << "locked and off, by one receiver";
}

TEST_F(PropsTest, WhatBecameOfAThingHoldsInTheNextStretch) {
    auto& way = Place(13, "Door", {0, 0, 20});
    way.initLogical.runLogical = RunLogicalName::Off;
    auto& door = Enter<DoorRotate>(way);
    auto& coins = Enter(Place(14, "Chakras"));
    auto& bar = Enter(Place(15, "TouMingQiang"));
    for (auto* thing : {static_cast<PropsBase*>(&door), &coins, &bar})
        thing->creator->ManualLoadUnloadProps(true);
    door.RunLogicalOnSelf(On);
    coins.RunLogicalOnSelf(Destroy);
    bar.RunLogicalOnSelf(RunLogicalName::Hide);
    node->id = 2;
    for (auto* thing : {static_cast<PropsBase*>(&door), &coins, &bar}) {
        Enter(*thing->creator, EnterNodeType::NextNode);
        thing->creator->ManualLoadUnloadProps(true);
    }
    EXPECT_FALSE(coins.sceneObject().activeSelf()) << "taken";
    EXPECT_FALSE(bar.sceneObject().activeSelf()) << "hidden, whatever brings it in";
    EXPECT_TRUE(Until([&] { return !door.IsAnimating; }, 5));
    EXPECT_FALSE(door.ContainStation(PropsStation::Off));
    EXPECT_TRUE(door.Interactive(false)) << "it can be shut and opened as before";
    EXPECT_TRUE(Until([&] { return !door.IsAnimating; }, 5));
    EXPECT_TRUE(door.Interactive(false));
}

TEST_F(PropsTest, AWayBeginsTheNextStretchWhenNothingStandsBeforeIt) {
    auto next = New<TaskNode>();
    next->successPredicate.enterPredicate = {{PredicateType::Intaractive, {"5"}}};
    node->nextNode.push_back(Ref<NodeBase>(*next));
    BattleController::ctrlProcedure()->currentNode = node;
    auto& stretch = SceneObject::Create("Stretch");
    stretch.AddComponent<NodeParent>().node = node;
    auto& eye = Player::player->evCamera->transform();
    auto& place = SceneObject::Create("Way", &stretch);
    place.transform().position(eye.position() + eye.forward() * 2);
    auto& wall = SceneObject::Create("Wall");
    wall.transform().position(eye.position() + eye.forward());
    wall.transform().rotation(eye.rotation());
    wall.AddComponent<BoxCollider>().size = {2, 2, 0.1f};
    Frames(1);
    place.AddComponent<WayProp>().creatorId = 5;
    Frames(5);
    EXPECT_EQ(node->station, NodeStation::Locked);
    World::DestroyNow(wall);
    Frames(2);
    EXPECT_EQ(node->station, NodeStation::Complete);
}

TEST_F(PropsTest, ANodeCanBeDoneWithAThing) {
    for (bool leavesIt : {false, true}) {
        auto& creator = Place(8 + leavesIt, "Door");
        creator.initLogical.runLogical = RunLogicalName::Off;
        creator._unloadNodes = 2;
        creator.unloadUnDestroy = leavesIt;
        auto& door = Enter<DoorRotate>(creator);
        creator.ManualLoadUnloadProps(true);
        door.RunLogicalOnSelf(On);
        node->id = 2;
        Enter(creator, EnterNodeType::NextNode);
        EXPECT_EQ(door.sceneObject().activeSelf(), leavesIt);
        EXPECT_FALSE(door.canInteractive());
        if (leavesIt) {
            auto& left = Continue<DoorRotate>(creator);
            EXPECT_TRUE(left.sceneObject().activeInHierarchy()) << "also after a restart";
            EXPECT_GT(left.animDoorGo->transform().localEulerAngles().y, 90);
            EXPECT_FALSE(left.canInteractive() || left.showBiling());
        }
        node->id = 1;
    }
}

TEST_F(PropsTest, WhoCannotBeReadOrFoundHoldsUpNobody) {
    auto& creator = Place(9, "NoSuchThing");
    creator.sceneObject().SetActive(true);
    SaveStore::Write(SaveStore::savePath, "Props_9", "{\"saveStation\": \"x\"", "Props");
    creator.OnEnterBattle(EnterNodeType::FromSave);
    int answers = 0;
    creator.OnNodeEnter(
        Ref<TaskNode>(node), [&](const Ref<PropsBase>& prop) { answers += prop ? 100 : 1; },
        EnterNodeType::FromSave);
    EXPECT_TRUE(Until([&] { return answers == 1; }, 3));
}

TEST_F(PropsTest, ADoorWantsItsKeyOpensAndIsStillOpenAfterARestart) {
    auto& creator = Place(11, "DoorKey", {0, 0, 20});
    creator.initLogical.runLogical = Lock;
    creator.matchInfo = {"test"};
    creator.uiShowTips = "3145";
    std::string told;
    EventCenter::Register(Events::OnOpenCloseRoomPortal, [&](int id, bool open) {
        told += std::to_string(id) + (open ? " opens " : " closes ");
    });
    auto& door = Enter<DoorRotate>(creator);
    creator.ManualLoadUnloadProps(true);
    EXPECT_EQ(std::exchange(told, ""), "11 closes ");
    EXPECT_TRUE(door.navObstacle->enabled());
    EXPECT_FALSE(door.Interactive(true)) << "monsters have no keys";
    EXPECT_TRUE(door.canInteractive());
    EXPECT_EQ(door.tips(), Language::GetContent("3145"));

    auto key = PropEntity::GetEntity(20402);
    key->GetReward(1, 0, {"test"}, RewardFlag::None);
    EXPECT_EQ(door.tips(), Language::GetContent("3266")) << "he has it";
    EXPECT_EQ(BagManager::Match(Ref<IMatch>(&door)), BagManager::FindItem(key));
    door.Interactive(false);
    EXPECT_EQ(Top(), "GameUI") << "there is nothing to choose";
    EXPECT_EQ(BagManager::GetBagItemNum(key), 1) << "a key is no offering";
    EXPECT_EQ(std::exchange(told, ""), "11 opens ");
    EXPECT_TRUE(door.IsAnimating);
    EXPECT_FALSE(door.navObstacle->enabled());
    EXPECT_TRUE(Until([&] { return !door.IsAnimating; }, door.openDoorTime + 0.6f)) << "the key turns first";
    auto isOpen = [](DoorRotate& one) {
        return one.animDoorGo->transform().localRotation() == Quaternion::Euler(0, one.OpenAngle, 0);
    };
    EXPECT_TRUE(isOpen(door));
    EXPECT_FALSE(door.canInteractive()) << "it is done with";

    auto& again = Continue<DoorRotate>(creator);
    EXPECT_TRUE(isOpen(again));
    EXPECT_FALSE(again.IsAnimating);
    EXPECT_FALSE(again.navObstacle->enabled());
    EXPECT_FALSE(again.ContainStation(PropsStation::Locked));
}

TEST_F(PropsTest, WhereSeveralThingsFitTheBagShowsWhichOneIsUsed) {
    AddGrowthClasses();
    auto& creator = Place(11, "DoorKey");
    creator.initLogical.runLogical = Lock;
    creator.matchInfo = {"test"};
    auto& door = Enter<DoorRotate>(creator);
    for (int key : {20402, 20403}) PropEntity::GetEntity(key)->GetReward(1, 0, {"test"}, RewardFlag::None);
    door.Interactive(false);
    ASSERT_TRUE(Until([] { return Top() == "BagUI" && !UIController::isBusy(); }, 3));
    EXPECT_TRUE(door.ContainStation(PropsStation::Locked));
    auto& use = *dynamic_cast<BagUI&>(*UIController::currentUI()->viewBase()).use;
    ASSERT_TRUE(use.sceneObject().activeSelf());
    use.OnClickAction();
    EXPECT_FALSE(door.ContainStation(PropsStation::Locked));
    EXPECT_TRUE(Until([] { return Top() == "GameUI"; }, 3));
}

TEST_F(PropsTest, OnlyWhatIsGivenIsGone) {
    auto& creator = Place(12, "YinYangJiGuan");
    creator.initLogical.runLogical = RunLogicalName::Off;
    creator.matchInfo = {"test"};
    auto& disc = Enter<YinYangJiGuanProp>(creator);
    auto half = PropEntity::GetEntity(20404), key = PropEntity::GetEntity(20402);
    half->GetReward(2, 0, {"test"}, RewardFlag::None);
    key->GetReward(1, 0, {"other"}, RewardFlag::None);
    disc.Interactive(false);
    EXPECT_FALSE(disc.ContainStation(PropsStation::Off));
    EXPECT_EQ(BagManager::GetBagItemNum(half), 1);
    EXPECT_EQ(BagManager::GetBagItemNum(key), 1);
}

TEST_F(PropsTest, WhatEventsHaveLitStillShinesAfterARestart) {
    auto& creator = Place(12, "YinYangJiGuan2", {0, 0, 20});
    creator.initLogical.runLogical = RunLogicalName::Off;
    auto* seal = &Enter<YinYangJiGuan2Prop>(creator);
    for (auto told : {RunLogicalName::Off, On}) {
        seal->RunLogicalOnSelf(told);
        seal = &Continue<YinYangJiGuan2Prop>(*seal->creator);
        EXPECT_EQ(seal->effect->activeSelf(), told == On);
    }
}

// Who wakes in the middle of a place is there before anybody who could tell him of it.
TEST_F(PropsTest, ATriggerFeelsWhoWakesInItOnceTheLevelStands) {
    auto& level = *BattleController::ctrlProcedure();
    Vector3 home = Player::player->transform().position(), away = home + Vector3{0, 0, 6};
    int id = 60;
    for (bool stays : {true, false}) {
        level.isStartFight = false;
        auto& creator = Place(id++, "", home);
        creator.isTrigger = true;
        creator.bounds = {{0, 1, 0}, {2, 2, 2}};
        auto& trigger = Enter<NormalTrigger>(creator);
        creator.ManualLoadUnloadProps(true);
        Frames(5);
        if (!stays) Player::player->transform().position(away);
        Frames(5);
        EXPECT_EQ(trigger.interactiveCount, 0);
        level.isStartFight = true;
        Frames(10);
        EXPECT_EQ(trigger.interactiveCount, int(stays));
        Player::player->transform().position(home);
    }
}

TEST_F(PropsTest, ALockHoldsAfterARestartAndWhatWasFreedIsNoWall) {
    struct Case {
        const char *what, *model;
        std::vector<RunLogicalName> told;
        bool isLocked, isWall;
    };
    int id = 40;
    for (auto& [what, model, told, isLocked, isWall] :
         std::vector<Case>{{"refused", "DoorKey", {Lock, On}, true, true},
                           {"shut already", "DoorKey", {Lock, RunLogicalName::Off}, true, true},
                           {"held by the level", "Door", {ForceLock}, true, true},
                           {"let go by the level", "DoorOneWay", {ForceLock, RemoveForceLock}, false, false},
                           {"unbolted", "DoorOneWay", {Lock, RemoveLock}, false, false}}) {
        auto& creator = Place(id++, model, {0, 0, 20});
        auto& door = Enter<DoorRotate>(creator);
        creator.ManualLoadUnloadProps(true);
        for (auto action : told) door.RunLogicalOnSelf(action);
        EXPECT_EQ(door.ContainStation(PropsStation::Locked), isLocked) << what;
        EXPECT_EQ(door.navObstacle->enabled(), isWall) << what;

        auto& again = Continue<DoorRotate>(creator);
        EXPECT_EQ(again.ContainStation(PropsStation::Locked), isLocked) << what;
        EXPECT_EQ(again.navObstacle->enabled(), isWall) << what;
        Frames(1);
        EXPECT_EQ(again.Interactive(true), !isLocked) << what;
        World::DestroyNow(again.creator->sceneObject());
    }
}

TEST_F(PropsTest, ADoorMovesOnlyWhenItWasOtherwise) {
    auto& creator = Place(12, "Door", {0, 0, 20});
    creator.initLogical.runLogical = RunLogicalName::Off;
    int moves = 0;
    EventCenter::Register(Events::OnOpenCloseRoomPortal, [&](int, bool) { moves++; });
    auto& door = Enter<DoorRotate>(creator);
    creator.ManualLoadUnloadProps(true);
    moves = 0;
    for (auto& [action, then] : {std::pair{On, 1},
                                 {On, 1},
                                 {RunLogicalName::Off, 2},
                                 {ForceLock, 3},
                                 {On, 3},
                                 {RemoveForceLock, 4}}) {
        door.RunLogicalOnSelf(action);
        EXPECT_EQ(moves, then) << EnumName(action);
    }
    EXPECT_TRUE(Until([&] { return !door.IsAnimating; }, 3));
    EXPECT_TRUE(door.Interactive(true)) << "monsters open and close what nobody locks";
    EXPECT_TRUE(door.ContainStation(PropsStation::Off));
}

TEST_F(PropsTest, TheFirstBlowBreaksAJarAndItStaysBroken) {
    auto& creator = Place(20, "TaoGang", {0, 0, 20});
    auto& jar = Enter<TaoGangProp>(creator);
    creator.ManualLoadUnloadProps(true);
    jar.dropId = 9;  // a herb for sure
    int broken = 0;
    EventCenter::Register(Events::OnTaoGangBroken, [&] { broken++; });
    Damage nothing, blow;
    blow.damage = 5;
    jar.OnHurt({}, nothing);
    EXPECT_EQ(broken, 0);
    jar.OnHurt({}, blow);
    jar.OnHurt({}, blow);
    EXPECT_EQ(broken, 1);
    EXPECT_FALSE(jar.rigPieces.back()->sceneObject().activeSelf());
    EXPECT_TRUE(Until([&] { return drops->drops.size() == 1; }, 2));
    Frames(20);
    EXPECT_GT(Vector3::Distance(jar.rigPieces[0]->transform().position(), jar.transform().position()), 0.4f);
    EXPECT_TRUE(Until([&] { return !jar.rigPieces[0]->sceneObject().activeSelf(); }, 6));

    auto& again = Continue<TaoGangProp>(creator);
    EXPECT_EQ(broken, 1);
    for (auto& piece : again.rigPieces) EXPECT_FALSE(piece->sceneObject().activeSelf());
    EXPECT_FALSE(again.sceneObject().GetComponent<Collider>()->enabled());
}

TEST_F(PropsTest, AnItemIsShownTheFirstTimeAndTakenOnce) {
    auto first = Ref<PropsCreator>(Place(30, "LingPai")), second = Ref<PropsCreator>(Place(31, "LingPai"));
    first->remainInteractiveCount = 1;
    first->eventSenders = {{{PropEventType::Normal, SendEventCondition::Interactive, {}}, {{42, ""}}}};
    auto& token = Enter<InteractiveToBag>(*first);
    auto& other = Enter<InteractiveToBag>(*second);
    for (int look : {1, 2}) {  // it can be left there
        EXPECT_TRUE(token.Interactive(false)) << look;
        ASSERT_TRUE(Until([] { return Top() == "BagInteractiveUI" && !UIController::isBusy(); }, 3)) << look;
        EXPECT_EQ(BagManager::GetBagItemNum(20080), 0);
        if (look == 1) {
            UIController::Back();
            ASSERT_TRUE(Until([] { return Top() == "GameUI" && !UIController::isBusy(); }, 3));
        }
        EXPECT_TRUE(token.canInteractive());
        EXPECT_FALSE(first->isGet() || first->HasSent(42) || token.entity->isGet());
    }
    token.OnButtonPutToBag();
    EXPECT_TRUE(first->HasSent(42));
    token.OnButtonPutToBag();
    EXPECT_EQ(BagManager::GetBagItemNum(20080), 1);
    EXPECT_TRUE(Until([] { return Top() == "GameUI"; }, 3));
    EXPECT_TRUE(other.Interactive(false));
    EXPECT_EQ(BagManager::GetBagItemNum(20080), 2) << "known by now";
}

TEST_F(PropsTest, ASwordThatIsFoundAgainBecomesSouls) {
    auto souls = MoneyInfo::GetMoneyEntity(MoneyType::Soul);
    int before = souls->count();
    auto& sword = Enter<WeaponBase>(Place(30, "WillowSword"));
    EXPECT_TRUE(sword.Interactive(false));
    int commits = Commits();
    sword.OnButtonPutToBag();
    EXPECT_EQ(Commits(), commits + 1) << "known, granted and carried";
    int id = sword.entity->dbData.ID;
    EXPECT_EQ(BagManager::GetBagItemNum(id), 1);
    EXPECT_EQ(souls->count(), before);

    auto again = Ref<PropsCreator>(Place(31, "WillowSword"));
    EXPECT_TRUE(Enter<WeaponBase>(*again).Interactive(false));
    EXPECT_EQ(BagManager::GetBagItemNum(id), 1);
    EXPECT_GT(souls->count(), before);
    Frames(2);
    EXPECT_FALSE(again->props && again->props->isActive());
}

TEST_F(PropsTest, LootIsRolledKeptAndTakenOnce) {
    int herbs = 0;
    for (int i = 0; i < 60; i++) {
        auto drop = New<Drop>(8);  // weights 5, 2, 1
        ASSERT_TRUE(drop->reward);
        herbs += drop->reward.As<PropEntity>()->dbData.ID == 20001;
        EXPECT_GE(drop->count, 1);
        EXPECT_LE(drop->count, 60);
    }
    EXPECT_GT(herbs, 25);
    EXPECT_LT(herbs, 50);
    for (int none : {0, 1, 12345}) New<Drop>(none)->GetDropBag({}, {}, [](auto&) { FAIL(); });

    Ref<DropBag> bag;
    Player::player->playerAtt.SoulDropRate = FloatField(0.5f);
    New<Drop>(9)->GetDropBag({1.5f, 0, -2}, {"a", "b"}, [&](auto& made) { bag = made; });
    ASSERT_TRUE(Until([&] { return bool(bag); }, 3));
    drops->Save();
    EXPECT_EQ(SaveStore::Read("DropData"), "9|1.5^0^-2|a^b");
    int count = bag->drop->count;
    for (Pin<DropBag> twice = bag; int tap : {1, 2}) EXPECT_TRUE(twice->Interactive(false)) << tap;
    EXPECT_EQ(BagManager::GetBagItemNum(20105), count * 3 / 2);
    Frames(2);
    EXPECT_TRUE(drops->drops.empty());
    drops->OnRestart(EnterNodeType::FromSave);
    drops->OnStartFight(*New<TaskNode>());
    drops->Save();
    EXPECT_EQ(SaveStore::Read("DropData"), "9|1.5^0^-2|a^b") << "also while it is being made";
    EXPECT_TRUE(Until([&] { return drops->drops.size() == 1; }, 3));
    EXPECT_EQ(drops->drops[0]->transform().position(), (Vector3{1.5f, 0, -2}));

    // What still lies there when the level is won comes by itself.
    int before = BagManager::GetBagItemNum(20105);
    BattleController::ctrlProcedure()->isResult = true;
    EXPECT_TRUE(Until([&] { return drops->drops.empty(); }, 1));
    EXPECT_GT(BagManager::GetBagItemNum(20105), before);
    BattleController::ctrlProcedure()->isResult = false;
}

struct Bell : Component, InteractiveObject {
    std::string answer;
    bool isActive() const override { return true; }
    bool canInteractive() const override { return true; }
    InterActiveStyle interactiveStyle() const override { return InterActiveStyle::Handle; }
    bool isButtonActive() const override { return true; }
    std::string tips() const override { return ""; }
    std::string interactiveTips() const override { return answer; }
    SceneObject& gameObject() const override { return sceneObject(); }
    bool Interactive(bool) override { return true; }
};

TEST_F(PropsTest, WhatAThingAnswersEndsWithTheLevel) {
    auto& bell = SceneObject::Create("Bell").AddComponent<Bell>();
    auto& point = bell.sceneObject().AddComponent<LookPoint>();
    point.Init(Ref<InteractiveObject>(bell));
    bell.answer = "Nobody comes.";
    point.inCamera = point.isForward = true;
    Ref<UIInteractionNode> prompt;
    AssetLoad::Instantiate("UI/GameUI/UIInteractionNode.prefab",
                           UIController::currentUI()->viewBase()->transform(),
                           [&](auto& made) { prompt = made->template GetComponent<UIInteractionNode>(); });
    ASSERT_TRUE(Until([&] { return bool(prompt); }, 3));
    int waits = Async::waiting();
    prompt->Show(Ref<LookPoint>(point));
    prompt->Click();
    EXPECT_GT(Async::waiting(), waits) << "it is read for a while";
    World::DestroyNow(prompt->sceneObject());
    EXPECT_EQ(Async::waiting(), waits);
}

TEST_F(PropsTest, APromptComesWithinReachInSightAndFromTheRightSide) {
    auto& object = SceneObject::Create("Bell");
    auto& bell = object.AddComponent<Bell>();
    auto& point = object.AddComponent<LookPoint>();
    point.Init(Ref<InteractiveObject>(bell));
    auto& eye = Player::player->evCamera->transform();
    enum Then { Nothing, Spark, Button };
    struct Case {
        const char* what;
        Vector3 from;  // the eye
        float times;
        bool oneSide, walled;
        Then then;
    };
    for (auto& [what, from, times, oneSide, walled, then] :
         std::vector<Case>{{"beyond", {0, 0, 3.6f}, 1, false, false, Nothing},
                           {"near", {0, 0, 3.4f}, 1, false, false, Spark},
                           {"twice as far", {0, 0, 6.8f}, 2, false, false, Spark},
                           {"where one stops before it", {0, 0, 3}, 1, false, false, Button},
                           {"within reach", {0, 0, 1.5f}, 1, false, false, Button},
                           {"at one's feet", {0, -1.4f, 0.4f}, 1, false, false, Button},
                           {"just stepped over", {0, -1.4f, -0.4f}, 1, false, false, Button},
                           {"behind", {0, 0, -1}, 1, false, false, Nothing},
                           {"from its back", {0, 0, 1.5f}, 1, true, false, Nothing},
                           {"behind a wall", {0, 0, 1.8f}, 1, false, true, Nothing}}) {
        object.transform().position(eye.position() + eye.rotation() * from);
        object.transform().rotation(eye.rotation());
        point.distanceFix = times;
        point.forwardShow = oneSide;
        Ref<SceneObject> wall;
        if (walled) {
            wall = SceneObject::Create("Wall");
            wall->transform().position(eye.position() + eye.rotation() * (from * 0.5f));
            wall->transform().rotation(eye.rotation());
            wall->AddComponent<BoxCollider>().size = {2, 2, 0.1f};
        }
        Frames(6);
        EXPECT_EQ(point.uiNode ? (point.onCircle() ? Spark : Button) : Nothing, then) << what;
        if (wall) World::DestroyNow(*wall);
        point.CloseInteractionNode();
    }

    point.forwardShow = false;
    auto monsters = New<StandInMonsterCtrl>();
    BattleController::ctrlProcedure()->AppendCtrl(monsters);
    auto& enemy = SceneObject::Create("Enemy").AddComponent<StandInMonster>();
    monsters->all = {Ref<IMonster>(enemy)};
    object.transform().position(eye.position() + eye.rotation() * Vector3{0, -1.4f, -0.4f});
    for (auto knows : {FightState::Normal, FightState::Fight}) {
        enemy.knows = knows;
        Frames(6);
        EXPECT_EQ(bool(point.uiNode), knows == FightState::Normal) << "a fighter takes nothing from his feet";
    }

    object.transform().position(eye.position() + eye.forward());
    for (float hp : {100, 0}) {
        Player::player->hp = hp;
        Frames(6);
        EXPECT_EQ(bool(point.uiNode), hp > 0) << "the dead use nothing";
    }
}

TEST_F(PropsTest, OfSeveralThingsTheKeyNamesTheOneItUses) {
    auto& eye = Player::player->evCamera->transform();
    std::vector<Ref<LookPoint>> points;
    for (float side : {-0.4f, 0.1f}) {
        auto& object = SceneObject::Create("Bell");
        object.transform().position(eye.position() + eye.rotation() * Vector3{side, 0, 1.5f});
        points.push_back(Ref<LookPoint>(object.AddComponent<LookPoint>()));
        points.back()->Init(Ref<InteractiveObject>(object.AddComponent<Bell>()));
    }
    auto isButton = [&](size_t i) {
        auto node = points[i]->uiNode.As<UIInteractionNode>();
        return node && node->btn->sceneObject().activeInHierarchy();
    };
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Touch;
    Frames(6);
    EXPECT_TRUE(isButton(0) && isButton(1)) << "a finger taps either";
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Keys;
    Frames(2);
    EXPECT_TRUE(!isButton(0) && isButton(1));
    EXPECT_FALSE(points[1]->uiNode.As<UIInteractionNode>()->showTips->text.empty()) << "a key needs a word";
    PlayerInputCtrl::hands = PlayerInputCtrl::Hands::Touch;
}

TEST_F(PropsTest, WhatCannotBeUsedHasAWordForWhoStandsBeforeIt) {
    auto& door = SceneObject::Create("Door");
    door.AddComponent<Remark>().line = "3264";
    auto& eye = SceneObject::Create("Eye").transform();
    const struct {
        const char* what;
        Vector3 from;
        float yaw;
        bool speaks;
    } places[] = {{"before it", {0, 1.6f, 1}, 180, true},
                  {"too far", {0, 1.6f, 2.5f}, 180, false},
                  {"looking away", {0, 1.6f, 1}, 60, false},
                  {"behind it", {0, 1.6f, -1}, 0, false}};
    for (auto& place : places) {
        eye.position(place.from);
        eye.rotation(Quaternion::Euler({0, place.yaw, 0}));
        EXPECT_EQ(Remark::Before(eye), place.speaks ? "3264" : "") << place.what;
    }
    door.SetActive(false);
    eye.position(places[0].from), eye.rotation(Quaternion::Euler({0, 180, 0}));
    EXPECT_EQ(Remark::Before(eye), "") << "it is gone";
}

TEST_F(PropsTest, WhoPressesTwiceLosesNoLine) {
    auto cat = Assets::Get<Template>("Kit/Cat.prefab")->Instantiate().GetComponent<Bystander>();
    ASSERT_TRUE(cat);
    cat->lines = {"4080", "4081", "4082"};
    for (auto* line : {"4080", "4081", "4082", "4082"}) {  // a cat has had enough
        for (int press = 0; press < 2; press++) cat->Interactive(false), Frames(4);
        EXPECT_EQ(cat->interactiveTips(), Language::GetContent(line));
        Frames(20);
    }
}

TEST_F(PropsTest, PaperSwaysWhenStruckAndHangsStillAgain) {
    auto made = Assets::Get<Template>("Kit/Villager.prefab");
    auto paper = made->Instantiate().GetComponent<PaperBody>();
    ASSERT_TRUE(paper && paper->body);
    Frames(1);
    Quaternion still = paper->body->localRotation();
    auto leans = [&] { return Quaternion::Angle(still, paper->body->localRotation()); };
    Damage damage;
    for (int blow = 0; blow < 3; blow++) {
        paper->OnHurt({}, damage);
        Frames(4);
        EXPECT_GT(leans(), 3);
    }
    Frames(60);
    EXPECT_LT(leans(), 0.1f) << "however often";
}

TEST_F(PropsTest, ACrabPaysForItsFirstDeathOnly) {
    auto made = Assets::Get<Template>("Props/Crab.prefab");
    auto crab = made->Instantiate().GetComponent<Crab>();
    crab->moveBounds = crab->sceneObject().AddComponent<CrabBounds>();
    int before = MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count();
    Damage blow;
    blow.damage = 1;
    crab->OnHurt({}, blow);
    crab->OnHurt({}, blow);
    EXPECT_EQ(MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count(), before + 10);
    Frames(70);
    EXPECT_FALSE(crab);
}

// On its page, a thing is moved to its place and turned.
TEST_F(PropsTest, NothingThatIsLookedAtIsFixed) {
    int figures = 0;
    for (auto& address : Assets::List()) {
        if (!address.starts_with("Props/Watch/") || !address.ends_with(".prefab")) continue;
        auto& figure = Assets::Get<Template>(address)->Instantiate();
        for (auto& part : figure.GetComponentsInChildren<Transform>(true))
            EXPECT_FALSE(part->sceneObject().isStatic) << address << " " << part->sceneObject().name;
        World::DestroyNow(figure);
        figures++;
    }
    EXPECT_GT(figures, 50);
}
