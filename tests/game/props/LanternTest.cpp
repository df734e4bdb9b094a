#include "PropsTest.h"

#include "framework/core/loading/AssetLoad.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/Language.h"
#include "framework/ui/UICommpont.h"
#include "game/data/SaveStore.h"
#include "game/player/body/PlayerDeath.h"
#include "game/props/SpecialPropMark.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/map/MapLabels.h"
#include "game/props/things/Lantern.h"

struct LanternTest : PropsTest {
    static Vector3 WakesAt() {
        Vector3 place{-1, -1, -1};
        FuHuoDengLongProp::Revive([&](auto& point) {
            if (point) place = point->position();
        });
        return place;
    }
    static float Away(const Vector3& place) {
        Vector3 way = Player::player->transform().position() - place;
        return Vector2{way.x, way.z}.Length();
    }
    static Pin<MapCtrl> StartMap(EnterNodeType type) {
        auto map = New<MapCtrl>();
        BattleController::ctrlProcedure()->AppendCtrl(map);
        map->BattlePrepare(type);
        map->OnRestart(type);
        map->loadMainSignEvent->BeginAction();
        EXPECT_TRUE(Until([&] { return map->Obj_SignEffectGroup[4] && map->currentShowMainSignNode(); }, 5));
        return map;
    }
    static void EndMap(const Pin<MapCtrl>& map) {
        map->ExitBattle(OutGameStation::Break);
        std::erase(BattleController::ctrlProcedure()->battleCtrl, map);
    }
};

TEST_F(LanternTest, OneWakesAtTheLanternUsedLastAndItStaysLit) {
    auto& first = Enter<FuHuoDengLongProp>(Place(60, "FuHuoDengLong", {10, 0, 10}));
    auto& second = Enter<FuHuoDengLongProp>(Place(61, "FuHuoDengLong", {-10, 0, 10}));
    EXPECT_FALSE(first.IsOpen());
    EXPECT_EQ(WakesAt(), (Vector3{-1, -1, -1})) << "no lantern was lit yet";

    Player::player->ChangeHp(-30);
    EXPECT_TRUE(first.Interactive(false));
    ASSERT_TRUE(Until([&] { return first.IsOpen() && !UICommpont::isFreezed(); }, 10));
    EXPECT_EQ(WakesAt(), first.playerRevivePoint->position());
    second.RunLogicalOnSelfWithNoSender(RunLogicalName::On);
    EXPECT_TRUE(second.IsOpen()) << "an event lights it at once";
    EXPECT_EQ(WakesAt(), second.playerRevivePoint->position());
    first.Interactive(false);
    EXPECT_EQ(WakesAt(), first.playerRevivePoint->position());

    auto& again = Continue<FuHuoDengLongProp>(*first.creator);
    EXPECT_TRUE(again.IsOpen());
    EXPECT_EQ(again.interactiveCount, 2);
}

TEST_F(LanternTest, NobodyRestsWhileAGreatOneFights) {
    auto monsters = New<StandInMonsterCtrl>();
    BattleController::ctrlProcedure()->AppendCtrl(monsters);
    auto& enemy = SceneObject::Create("Enemy").AddComponent<StandInMonster>();
    monsters->all = {Ref<IMonster>(enemy)};
    int id = 60;
    for (auto model : {"FuHuoDengLong", "Rest", "EarthGod"}) {
        SCOPED_TRACE(model);
        Player::player->ChangeHp(-30);
        auto& place = Enter(Place(++id, model, {10, 0, 10}));
        std::string calm = place.tips();
        enemy.knows = FightState::Fight;
        enemy.type = MonsterType::Boss;
        EXPECT_FALSE(place.Interactive(false));
        EXPECT_NE(place.tips(), calm);
        EXPECT_NE(place.interactiveTips(), "") << "it says why";
        EXPECT_EQ(place.interactiveCount, 0);
        enemy.type = MonsterType::Normal;
        EXPECT_EQ(place.interactiveTips(), "");
        EXPECT_EQ(place.tips(), calm);
        enemy.type = MonsterType::Boss, enemy.knows = FightState::Alert;
        EXPECT_TRUE(place.Interactive(false)) << "he has given up";
        ASSERT_TRUE(Until(
            [] { return Top() != "GameUI" && !UICommpont::isFreezed() && !UIController::isBusy(); }, 10));
        UIController::PhysicalBack();
        ASSERT_TRUE(Until([] { return Top() == "GameUI"; }, 10));
    }
    enemy.knows = FightState::Fight;
    EXPECT_TRUE(Enter(Place(++id, "FShenXingLing", {10, 0, 10})).CanInteractiveDeep(false))
        << "a recipe is no place to rest";
}

TEST_F(LanternTest, TheEarthGodOffersNothingToTheUnhurt) {
    auto& god = Enter(Place(60, "EarthGod", {10, 0, 10}));
    EXPECT_FALSE(god.Interactive(false));
    EXPECT_EQ(god.interactiveTips(), Language::GetContent("3257"));
    Player::player->ChangeHp(-1);
    EXPECT_EQ(god.interactiveTips(), "");
    EXPECT_TRUE(god.Interactive(false));
}

TEST_F(LanternTest, ALanternThatGotAnotherNumberIsStillHome) {
    auto& former = Place(60, "FuHuoDengLong", {10, 0, 10});
    Enter<FuHuoDengLongProp>(former).RunLogicalOnSelfWithNoSender(RunLogicalName::On);
    former.Save();
    World::DestroyNow(former.sceneObject());

    auto& beside = Enter<FuHuoDengLongProp>(Place(60, "FuHuoDengLong"), EnterNodeType::FromSave);
    auto& renamed = Place(61, "FuHuoDengLong", {10, 0, 10});
    renamed.formerId = 60;
    auto& home = Enter<FuHuoDengLongProp>(renamed, EnterNodeType::FromSave);
    EXPECT_TRUE(home.IsOpen());
    EXPECT_EQ(WakesAt(), home.playerRevivePoint->position());

    beside.Interactive(false);
    EXPECT_EQ(WakesAt(), beside.playerRevivePoint->position());
    Continue<FuHuoDengLongProp>(*home.creator);
    EXPECT_EQ(WakesAt(), beside.playerRevivePoint->position()) << "it was renamed only once";
}

TEST_F(LanternTest, ItIsSeenAsSoonAtFewPicturesASecond) {
    Vector3 ahead = Player::player->transform().position() + Player::player->transform().forward() * 9;
    auto& lantern = Enter(Place(64, "FuHuoDengLong", ahead));
    lantern.creator->ManualLoadUnloadProps(true);
    auto mark = lantern.sceneObject().GetComponentInChildren<SpecialPropMarkDenglong>(true);
    for (int turn = 0; turn < 8; turn++) {
        Frames(2, 1 / 15.0f);
        EXPECT_EQ(mark->isVisiable, turn % 2 == 0) << turn;
        Player::player->Turn({180, 0});
    }
}

TEST_F(LanternTest, ATeleportPutsThePlayerBeforeTheLanternAndRemembersIt) {
    auto& lantern = Enter<FuHuoDengLongProp>(Place(62, "FuHuoDengLong", {6, 0, 6}));
    FuHuoDengLongProp::Teleport(99);  // there is none
    Frames(10);
    EXPECT_EQ(FuHuoDengLongProp::GetLastReviveDenglong(), 0);
    Player::player->death->Shield();
    FuHuoDengLongProp::Teleport(62);
    EXPECT_EQ(FuHuoDengLongProp::GetLastReviveDenglong(), 62) << "also for who leaves on the way";
    Player::player->death->EndShield();
    EXPECT_TRUE(Player::player->ContainStation(PlayerStation::GodState)) << "the end of a blessing leaves it";
    ASSERT_TRUE(Until([&] { return Away(lantern.playerRevivePoint->position()) < 0.3f; }, 10));
    EXPECT_FALSE(Player::player->ContainStation(PlayerStation::GodState));
}

// A game that is killed takes back what came after its last save: the sign must not be ahead of it.
TEST_F(LanternTest, AnErrandThatWasntSavedIsToBeDoneAgain) {
    auto next = [](const MapCtrl& map) { return map.currentShowMainSignNode()->boosNameKey; };
    auto map = StartMap(EnterNodeType::Restart);
    std::string first = next(*map);
    EventTools::SendEvent(map->currentShowMainSignNode()->eventID, "", {});
    std::string second = next(*map);
    EXPECT_NE(second, first);
    map->Save();
    EventTools::SendEvent(map->currentShowMainSignNode()->eventID, "", {});
    EXPECT_NE(next(*map), second);
    EndMap(map);
    map = StartMap(EnterNodeType::FromSave);
    EXPECT_EQ(next(*map), second);
    EndMap(map);
}

// Saves of earlier versions know nothing of errands, or of others.
TEST_F(LanternTest, ThingsTellWhichErrandsAreDone) {
    struct Case {
        const char *what, *model;
        RunLogicalName begin;
        SendEventCondition when;
        std::vector<std::string> station;
        std::function<void(PropsBase&)> end;
    };
    auto take = [](auto& key) { dynamic_cast<InteractiveToBag&>(key).OnButtonPutToBag(); };
    const Case cases[] = {{"taken", "Key", {}, SendEventCondition::Interactive, {}, take},
                          {"unlocked",
                           "DoorKey",
                           RunLogicalName::Lock,
                           SendEventCondition::RemoveStation,
                           {"Locked"},
                           [](auto& door) { door.RunLogicalOnSelf(RunLogicalName::RemoveLock); }}};
    int id = 70;
    for (auto& one : cases) {
        SCOPED_TRACE(one.what);
        auto map = StartMap(EnterNodeType::Restart);
        auto first = *map->currentShowMainSignNode();
        EndMap(map);
        auto next = [&] {
            LocalFileMgr::SetInt(first.boosNameKey, 0);
            auto again = StartMap(EnterNodeType::FromSave);
            EndMap(again);
            return again->currentShowMainSignNode()->boosNameKey;
        };
        auto& creator = Place(++id, one.model, {3, 0, 3});
        creator.initLogical.runLogical = one.begin;
        creator.eventSenders = {{{PropEventType::Normal, one.when, one.station}, {{first.eventID, ""}}}};
        auto& thing = Enter(creator);
        EXPECT_EQ(next(), first.boosNameKey);
        one.end(thing);
        EXPECT_NE(next(), first.boosNameKey);
        World::DestroyNow(creator.sceneObject());
    }
}

TEST_F(LanternTest, SignsComeBackWhereTheyWereAndGoWhenOneWalksIntoThem) {
    auto map = StartMap(EnterNodeType::Restart);
    map->SetSign(0, {4, 0, -3});
    map->SetSign(3, {-2.5f, 0, 1});
    EXPECT_EQ(map->FiltrateSpaceSign(), 1);
    map->RefreshMainLineSignIsAffirm(false);
    std::string saved = map->GetWriteDate();
    EXPECT_EQ(saved.rfind("False[_0=(4.0, ", 0), 0u) << saved;

    // What a broken save names beyond the fifth is left out.
    SaveStore::Write(*map->localUid(), saved + "_7=(1.0, 0.0, 1.0)_x", map->localGroup());
    EndMap(map);
    auto again = StartMap(EnterNodeType::FromSave);
    EXPECT_FALSE(again->mainLineSignIsAffirm);
    ASSERT_TRUE(again->SignPlace(0) && again->SignPlace(3));
    EXPECT_FALSE(again->SignPlace(1));
    EXPECT_NEAR(again->SignPlace(3)->x, -2.5f, 0.01f);

    auto& mark = SceneObject::Create("There");
    mark.transform().position(*again->SignPlace(0));
    Player::player->Place(mark.transform());
    EXPECT_TRUE(Until([&] { return !again->SignPlace(0); }, 3));
    EXPECT_TRUE(again->SignPlace(3));
    again->ExitBattle(OutGameStation::Break);
}

TEST(MapSheet, TheWorldAndThePaperAgreeAndNothingLiesBeyondThePaper) {
    MapSheet sheet;
    sheet.Include({-10, 0, -20}, {});
    sheet.Include({30, 3, 60}, {});
    for (Vector3 place : {Vector3{-10, 0, -20}, Vector3{30, 0, 60}, Vector3{3.5f, 0, 12}})
        EXPECT_EQ(sheet.ToWorld(sheet.ToPaper(place)), place);
    EXPECT_EQ(sheet.ToWorld({}), (Vector3{10, 0, 20}));
    EXPECT_GT(sheet.ToPaper({5, 0, 30}).y, sheet.ToPaper({5, 0, 0}).y) << "north is up";
    EXPECT_EQ(sheet.ToWorld(sheet.ToPaper({500, 0, 0})).x, 30) << "at the edge, not off the map";
    EXPECT_FALSE(sheet.Holds(sheet.ToPaper({30, 0, 60}) + Vector2{1, 1}));

    struct Case {
        Vector2 position, paper, expected;
    };
    for (auto& [position, paper, expected] : std::vector<Case>{{{900, -900}, {3000, 2000}, {540, -460}},
                                                               {{-100, 20}, {3000, 2000}, {-100, 20}},
                                                               {{300, 300}, {1000, 1000}, {0, 0}}}) {
        Vector2 clamped = MapSheet::Clamp(position, paper, {1920, 1080});
        EXPECT_EQ(clamped.x, expected.x);
        EXPECT_EQ(clamped.y, expected.y);
    }
}

// Each in its turn by the shortest way; off a picture that way may be longer.
TEST(MapLabels, WhoWouldLieOverSomethingMovesAside) {
    const Rect star{0, 0, 80, 80}, below{-60, -60, 200, 40}, name{-60, 50, 200, 50};
    auto ways = MapLabels::Aside({star}, {below, name, name});
    EXPECT_EQ(ways[0].Length(), 0);
    EXPECT_EQ(ways[1].x, 0);
    EXPECT_GE(name.y + ways[1].y, star.Max().y);
    EXPECT_GE(name.y + ways[2].y, name.Max().y + ways[1].y);
    const Rect house{-200, 80, 500, 50};
    EXPECT_LE(name.Max().y + MapLabels::Aside({star}, {name}, {house})[0].y, star.y);
}

TEST_F(LanternTest, TheStorysLanternIsDrawnUpWhileAGreatOneFights) {
    Ref<MapSceneSignTriggerHide> sign;
    AssetLoad::LoadSceneObject<MapSceneSignTriggerHide>("SceneSignEffect/biaoji_zhuxian.prefab",
                                                        BattleController::root(),
                                                        [&](auto& loaded) { sign = loaded; });
    ASSERT_TRUE(Until([&] { return bool(sign); }, 5));
    auto monsters = New<StandInMonsterCtrl>();
    BattleController::ctrlProcedure()->AppendCtrl(monsters);
    auto& enemy = SceneObject::Create("Enemy").AddComponent<StandInMonster>();
    monsters->all = {Ref<IMonster>(enemy)};
    auto hangs = [&](MonsterType type, FightState knows) {
        enemy.type = type, enemy.knows = knows;
        Until([] { return false; }, 2);
        return sign->Obj_Effect->transform().localPosition().y == 0;
    };
    EXPECT_TRUE(hangs(MonsterType::Normal, FightState::Fight));
    EXPECT_TRUE(hangs(MonsterType::Boss, FightState::Normal));
    EXPECT_FALSE(hangs(MonsterType::Boss, FightState::Fight));
    enemy.life = InitStation::Dead;
    EXPECT_TRUE(hangs(MonsterType::Boss, FightState::Fight)) << "he has fallen";
}
