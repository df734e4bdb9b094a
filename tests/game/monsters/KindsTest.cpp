// The kinds of monsters, and the fights that elites have.
#include <fstream>

#include "Checkout.h"
#include "MonsterTest.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "framework/core/events/EventKeys.h"
#include "game/monsters/FaceRoomCtrl.h"
#include "game/monsters/skills/RemoteAttack.h"
#include "game/monsters/skills/SkillList.h"
#include "game/monsters/skills/TransfromPassive.h"
#include "game/monsters/types/Kinds.h"

namespace {

using Part = MonsterPartType;

struct KindsTest : MonsterTest {
    struct Told : Object {
        int flawless = 0, begun = 0;
        void OnKill(const Ref<MT::EliteMonster>&) { flawless++; }
        void OnBegin(const Ref<MT::EliteMonster>&) { begun++; }
    };
    static void Kill(AttackMonster& monster) {
        Damage blow;
        blow.damage = 1e6f;
        monster.FindPart(Part::Body)->OnHurt(Ref<ITarget>(Player::player), blow);
    }
};

TEST_F(KindsTest, EveryFolderIsAKind) {
    Stand({0, 0, -11});
    faults.clear();
    for (auto& name : Kinds()) {
        auto& monster = Call(name + " 0 12");
        EXPECT_EQ(monster.modelName().name, name);
        bool isElite = dynamic_cast<MT::EliteMonster*>(&monster), isBoss = dynamic_cast<MT::Boss*>(&monster);
        EXPECT_EQ(monster.monsterType(), isBoss    ? MonsterType::Boss
                                         : isElite ? MonsterType::Elite
                                                   : MonsterType::Normal);
        EXPECT_TRUE(monster.FindPart(Part::Body)) << name;
        EXPECT_GT(monster.hp(), 0) << name;
        World::Destroy(monster.editorData.creator->sceneObject());
        Wait(0.05f);
    }
    EXPECT_EQ(faults, std::vector<std::string>());
}

// As itself, or as what somebody becomes in the middle of the fight.
TEST_F(KindsTest, EveryKindIsMetInSomeLevel) {
    std::set<std::string> met;
    for (auto& resident : Residents()) {
        met.insert(resident.kind);
        for (auto& skill : SkillList::Of({resident.kind}))
            if (auto change = skill.As<TransfromPassive>())
                for (auto& form : change->transModelName) met.insert(form.model.name);
    }
    for (auto& name : Kinds()) EXPECT_TRUE(met.contains(name)) << name << " stands nowhere";
}

// From the ground to the top, a little beside the seams: what one sees there also takes the blow.
TEST_F(KindsTest, WhoAimsAtTheirMiddleHits) {
    Stand({0, 0, -11});
    for (auto& name : Kinds()) {
        auto& monster = Call(name + " 0 6");
        auto& place = monster.transform();
        std::vector<Vector3> seen;  // three corners for each triangle
        for (auto& shape : monster.sceneObject().GetComponentsInChildren<MeshRenderer>())
            if (shape->mesh && shape->castsShadow)
                for (auto& section : shape->mesh->sections)
                    for (auto corner : section.indices)
                        seen.push_back(place.InverseTransformPoint(
                            shape->transform().TransformPoint(section.vertices[corner].position)));
        int heights = 0, struck = 0;
        for (Vector3 at{0.04f, 0.05f, 4}; at.y < 3; at.y += 0.05f) {
            bool isSeen = false;
            for (size_t i = 0; i < seen.size() && !isSeen; i += 3) {
                auto turn = [&](size_t from, size_t to) {
                    return Vector3::Cross(seen[i + to] - seen[i + from], at - seen[i + from]).z;
                };
                auto [least, most] = std::minmax({turn(0, 1), turn(1, 2), turn(2, 0)});
                isSeen = least > 0 || most < 0;
            }
            RaycastHit hit;
            heights += isSeen;
            struck += isSeen &&
                      Physics::Raycast({place.TransformPoint(at), -place.forward()}, 5, hit,
                                       MaskLayer::PlayerShot) &&
                      hit.collider->sceneObject().GetComponent<IHurtObject>();
        }
        EXPECT_GT(struck, heights * 0.6f) << name << ", of " << heights;
        World::Destroy(monster.editorData.creator->sceneObject());
        Wait(0.05f);
    }
}

// The files that the documentation shows for a new kind, each with its address in the first line.
void WriteToad(const std::filesystem::path& root) {
    std::ifstream page(InCheckout("docs/content.md"));
    std::ofstream file;
    for (std::string line; std::getline(page, line);) {
        if (line.starts_with("    // Monster/Toad/")) {
            auto path = root / line.substr(7);
            std::filesystem::create_directories(path.parent_path());
            file = std::ofstream(path);
        } else if (!line.starts_with("    ")) {
            file = {};
        } else if (file) {
            file << line << '\n';
        }
    }
}

TEST_F(KindsTest, ANewKindNeedsNoCode) {
    auto root = folder / "content";
    WriteToad(root);
    Assets::AddRoot(root);
    Stand({0, 0, 2});
    auto& toad = Call("Toad 0 9 Chase");
    EXPECT_TRUE(Within(8, [&] { return bool(toad.activeSkill<ThrowAttack>()); }));
    EXPECT_EQ(toad.activeSkill<ThrowAttack>()->name(), "ToadSpit");
    float health = Me().hp;
    EXPECT_TRUE(Within(6, [&] { return Me().hp < health; }));
    int kills = AttackMonster::GetMonsterDeadCount({"Toad"});
    Kill(toad);
    EXPECT_EQ(AttackMonster::GetMonsterDeadCount({"Toad"}), kills + 1);
    EXPECT_EQ(faults, std::vector<std::string>());
}

TEST_F(KindsTest, KillingAnEliteWithoutAScratchIsTold) {
    auto told = New<Told>();
    EventCenter::Register(Events::KillBoss, {told.Get(), &Told::OnKill});
    Stand({0, 0, 4});
    Kill(Call("EliteWaterMonkey 0 8"));
    EXPECT_EQ(told->flawless, 1);
    EXPECT_EQ(MT::EliteMonster::KillEliteCount(BattleController::missionId()), 1);
    EXPECT_EQ(BossBattle::MinKillBossAttackCount(BattleController::missionId()), 1);

    auto& second = Call("WhiteNoCommon 0 8");
    Me().OnHurt(0.01f, 0);
    EventCenter::Dispatch(Events::OnPlayerHurt, 1, PlayerDamage{});
    Kill(second);
    EXPECT_EQ(told->flawless, 1);
    EXPECT_EQ(MT::EliteMonster::KillEliteCount(BattleController::missionId()), 2);

    Kill(Call("GhostLiu4 3 8"));
    EXPECT_EQ(told->flawless, 2) << "the general in his own body is himself to the end";

    auto& third = Call("BlackNoCommon 0 8");
    EventCenter::Dispatch(Events::OnPlayerHurt, 1, PlayerDamage{});
    third.BackToBornState();
    Kill(third);
    EXPECT_EQ(told->flawless, 3) << "who comes back after his death has another try";
}

TEST_F(KindsTest, AnEliteFightsAlone) {
    for (std::string kind : {"EliteWaterMonkey", "PaperSelf"}) {
        SCOPED_TRACE(kind);
        Stand({0, 0, 4});
        auto& man = Call("ManBody 2 11");
        man.Chase(false);
        ASSERT_TRUE(Within(3, [&] { return man.fightState() == FightState::Fight; }));
        auto told = New<Told>();
        EventCenter::Register(Events::BossBattle, {told.Get(), &Told::OnBegin});
        auto& elite = Call(kind + " 0 10");
        EXPECT_EQ(told->begun, 0) << "nobody fights it yet";
        EXPECT_FALSE(IMonsterCtrl::isGreatFight());
        elite.Chase(false);
        EXPECT_EQ(told->begun, 1);
        EXPECT_TRUE(IMonsterCtrl::isGreatFight()) << "or one could rest now";
        EXPECT_TRUE(Within(5, [&] { return man.fightState() != FightState::Fight; }));
        EXPECT_EQ(elite.fightState(), FightState::Fight);
        man.editorData.creator->DestroyMonster();
        elite.editorData.creator->DestroyMonster();
    }
}

// Helpless as he hangs there, he is also out of everybody's reach. Who stands on the stage isn't lifted off
// it.
TEST_F(KindsTest, WhoIsCalledIsLetDownOnce) {
    for (std::string kind : {"EliteWaterMonkey", "BlackNoCommon"}) {
        SCOPED_TRACE(kind);
        Stand({0, 0, 4});
        auto& elite = Call(kind + " 0 11 Idle");
        elite.Chase(false);
        EXPECT_FALSE(elite.ContainStation(MonsterStation::Born)) << "he stood there";
        elite.BackToBornState();
        elite.sceneObject().SetActive(false);
        elite.editorData.creator->RunLogical({RunLogicalName::Show});
        ASSERT_TRUE(Within(15, [&] { return elite.sceneObject().activeInHierarchy(); }));
        EXPECT_TRUE(elite.ContainStation(MonsterStation::Born) && elite.isFighting());
        Damage blow;
        blow.fireValue = blow.ripDamage = blow.lagDamage = 10000;
        blow.fireTime = 3;
        elite.FindPart(MonsterPartType::Body)->OnHurt(Player::player, blow);
        Wait(1);
        EXPECT_TRUE(elite.ContainStation(MonsterStation::Born) && !elite.isParalysis() &&
                    elite.buffCtrl()->buffList().empty());
        EXPECT_TRUE(Within(3, [&] { return bool(elite.behavior<Chase>()); }));
        EXPECT_FALSE(elite.ContainStation(MonsterStation::Born));
        elite.StopAttack();
        elite.Chase(false);
        EXPECT_FALSE(elite.ContainStation(MonsterStation::Born));
        elite.editorData.creator->DestroyMonster();
    }
}

// One noise wakes both. Whom only an event calls is away by then, and would fight unseen for good.
TEST_F(KindsTest, WhomAnEliteSendsAwayHearsNoMore) {
    Stand({0, 0, -10});
    auto& elite = Call("EliteWaterMonkey 0 9 Idle");
    auto& man = Call("ManBody 2 9 Idle");
    man.editorData.loadHide = true;
    Ctrl().TrySensorMonster(SensorMonsterType::Shot, {1, 1, 8}, 10);
    EXPECT_TRUE(elite.isFighting());
    EXPECT_FALSE(man.sceneObject().activeInHierarchy());
    EXPECT_FALSE(man.isFighting());
}

TEST_F(KindsTest, ABossComesNearerAndNobodyJoinsIt) {
    Stand({0, 0, -10});
    auto& boss = Call("GhostLiu2 0 11");
    boss.Chase(false);
    ASSERT_TRUE(Within(5, [&] { return boss.fightState() == FightState::Fight; }));
    auto& man = Call("ManBody 2 -6");
    man.transform().LookAt(Me().transform().position());
    EXPECT_TRUE(Within(25, [&] {
        Me().FillUp();
        return boss.toPlayerDistance() < 4;
    }));
    EXPECT_EQ(man.fightState(), FightState::Normal);
}

// He leans against something, where its own feet can't stand.
TEST_F(KindsTest, ABossWithoutAStrikeComesToWhoeverItCanReach) {
    Stand({0, 0, 5.3f});  // a brazier
    auto& boss = Call("GhostLiu2 0 13");
    boss.skillCtrl()->ClearSkill();
    boss.Chase(false);
    EXPECT_TRUE(Within(15, [&] { return boss.toPlayerDistance() < 2.7f; }));
}

TEST_F(KindsTest, ABossGoesAroundAScreenBehindWhichItCanDoNothing) {
    auto& screen = SceneObject::Create("Screen");
    screen.transform().position({-5, 1.25f, 6});
    screen.AddComponent<NavObstacle>().size = {3, 2.5f, 0.3f};
    screen.AddComponent<BoxCollider>().size = {3, 2.5f, 0.3f};
    Wait(1);
    Stand({-5, 0, 5});
    auto& boss = Call("GhostLiu2 -5 7");
    boss.Chase(false);
    EXPECT_TRUE(Within(12, [&] { return bool(boss.activeSkill<IMonsterActiveSkill>()); }));
}

TEST_F(KindsTest, MadamLiuTakesOtherBodiesAndComesBack) {
    Stand({0, 0, 4});
    Ref<MonsterCreator> creator = Call("GhostLiu2 0 9").editorData.creator;
    auto now = [&] { return creator->monster.As<AttackMonster>(); };
    now()->Chase(false);
    auto told = New<Told>();
    EventCenter::Register(Events::KillBoss, {told.Get(), &Told::OnKill});
    std::vector<std::string> forms;
    for (int blows = 0; blows < 300 && now() && now()->isAlive(); blows++) {
        auto& fight = now().As<MT::EliteMonster>()->bossBattle;
        ASSERT_TRUE(fight) << "it goes on in every body";
        fight->hurtCount = 0;
        std::string form = now()->modelName().name;
        if (forms.empty() || forms.back() != form) forms.push_back(form);
        Me().FillUp();
        Damage blow;
        blow.damage = 40;
        now()->FindPart(Part::Body)->OnHurt(Ref<ITarget>(Player::player), blow);
        Wait(0.3f);
    }
    EXPECT_EQ(forms,
              (std::vector<std::string>{"GhostLiu2", "GhostLiu3", "GhostLiu2", "GhostLiu4", "GhostLiu2"}));
    EXPECT_FALSE(now() && now()->isAlive());
    EXPECT_EQ(told->flawless, 1);
    EXPECT_EQ(AttackMonster::GetMonsterDeadCount({"GhostLiu2"}), 1);
    EXPECT_EQ(AttackMonster::GetMonsterDeadCount({"GhostLiu"}), 1) << "on whose page it counts";
}

// Her threads wind her up, and she is there again. Whoever fell meets her in her first act.
TEST_F(KindsTest, WhoComesBackAsItselfGoesThroughItsActs) {
    Stand({0, 0, 4});
    Ref<MonsterCreator> creator = Call("GhostLiu 0 9").editorData.creator;
    for (bool dies : {false, true}) {
        std::vector<Ref<Monster>> acts;
        bool isLast = false;
        for (int blows = 0; blows < 300 && creator->monster->isAlive() && !(isLast && !dies); blows++) {
            auto now = creator->monster.As<AttackMonster>();
            if (!now->isFighting()) now->Chase(false);
            if (acts.empty() || acts.back() != now) acts.emplace_back(now);
            Me().FillUp();
            Damage blow;
            blow.damage = 60;
            now->FindPart(Part::Body)->OnHurt(Ref<ITarget>(Player::player), blow);
            isLast = now->hp() < now->maxHp() * 0.1f;
            Wait(0.3f);
        }
        EXPECT_EQ(acts.size(), 3u);
        if (!dies) creator->BackToBornState();
    }
    EXPECT_EQ(AttackMonster::GetMonsterDeadCount({"GhostLiu"}), 1);
}

// On its way to the ring it only faces him as long as it circles.
TEST_F(KindsTest, WhoIsStruckWhileItCirclesDoesntTurnItsBack) {
    Stand({0, 0, 4});
    for (std::string kind :
         {"EliteQingBody", "EliteWaterMonkey", "WhiteNoCommon", "BlackNoCommon", "ManBody"}) {
        auto& fighter = Call(kind + " 0 5.6");
        auto isAverted = [&] {
            Vector3 way = Me().chasePoint() - fighter.transform().position();
            return Vector3::Angle(Flat(way), fighter.transform().forward()) > 90;
        };
        fighter.Chase(false);
        ASSERT_TRUE(Within(5, [&] { return fighter.isFighting() && !isAverted(); }));
        for (int strikes = 0; strikes < 4; strikes++) {
            Me().FillUp();
            fighter.BreakAction();
            fighter.SwitchBehaviorTree(New<Confrontation>());
            Wait(0.4f);
            Damage blow;
            blow.damage = 1;
            fighter.FindPart(Part::Body)->OnHurt(Player::player, blow);
            for (int i = 0; i < 20; i++, Wait(0.05f)) EXPECT_FALSE(isAverted()) << kind;
        }
        fighter.editorData.creator->DestroyMonster();
    }
}

// Whoever crept after it on its round hasn't driven it back.
TEST_F(KindsTest, WhoWasFollowedStillGivesGround) {
    Stand({0, 0, 2});
    Me().StandOrSquat();
    auto& fighter = Call("ManBody 0 5");
    fighter.transform().rotation({});
    Me().StartMove(EInputType::UI);
    for (int i = 0; i < 60; i++) {
        Me().Movement({0, 1}, EInputType::UI);
        fighter.FlashToPoint(fighter.transform().position() + Vector3{0, 0, 0.05f});
        Wait(1 / 30.0f);
    }
    Me().StopMove();
    EXPECT_FALSE(fighter.isFighting());
    EXPECT_FALSE(fighter.room->standsFirm());
}

// It gives some ground, and then stands.
TEST_F(KindsTest, WhoRunsAtItDoesntDriveItBeforeHim) {
    for (std::string kind : {"EliteWaterMonkey", "LiuSon", "KillFishMan", "EliteQingBody"}) {
        Stand({-5.5f, 0, 2});
        auto& fighter = Call(kind + " -5.5 4");
        fighter.Chase(false);
        ASSERT_TRUE(Within(5, [&] { return fighter.isFighting(); }));
        Vector3 from = fighter.transform().position();
        float strayed = 0;
        Me().StartMove(EInputType::UI);
        for (int i = 0; i < 13 * 30; i++) {
            Me().FillUp();
            Vector3 way = fighter.transform().position() - Me().chasePoint();
            Me().transform().rotation(Quaternion::LookRotation(Flat(way)));
            Me().Movement({0, 1}, EInputType::UI);
            Wait(1 / 30.0f);
            strayed = std::max(strayed, (fighter.transform().position() - from).Length());
        }
        Me().StopMove();
        EXPECT_LT(strayed, 5) << kind;
        fighter.editorData.creator->DestroyMonster();
    }
}

// A great enemy has the player to himself. The others leave, and nobody vanishes before his eyes.
TEST_F(KindsTest, WhoIsSeenLeavesAGreatFightOnFoot) {
    struct Way {
        const char* name;
        bool isLeaving, isHeldUp;
    };
    Stand({0, 0, 4});
    for (auto& [name, isLeaving, isHeldUp] : {Way{"fights", false, false},
                                              {"leaves already", true, false},
                                              {"held up by a crowd", false, true}}) {
        SCOPED_TRACE(name);
        auto& convict = Call("ManBody 0 12");
        convict.Chase(false);
        ASSERT_TRUE(Within(5, [&] { return convict.transform().position().z < 9; }));
        Damage blow;
        blow.damage = 5;
        convict.FindPart(Part::Body)->OnHurt(Player::player, blow);
        if (isLeaving) convict.StopAttack();
        auto& ape = Call("EliteWaterMonkey 3 12");
        Vector3 held = convict.transform().position(), last = held;
        ape.Chase(false);
        EXPECT_TRUE(Within(15, [&] {
            Me().FillUp();
            Vector3 now = convict.transform().position();
            EXPECT_LT((now - std::exchange(last, now)).Length(), 0.5f);
            bool isWell = convict.hp() == convict.maxHp();
            if (isHeldUp && !isWell) convict.navmesh().Warp(held);
            return isWell;
        }));
        Wait(0.1f);
        EXPECT_NEAR(convict.transform().position().z, isHeldUp ? held.z : 12, 1);
        for (auto* gone : {&convict, &ape}) gone->editorData.creator->DestroyMonster();
    }
}

// Wherever the player has got to meanwhile, and also when a silent blow ended the act.
TEST_F(KindsTest, WhoChangesHisActGoesOnFighting) {
    Stand({0, 0, 4});
    Ref<MonsterCreator> creator = Call("EliteWaterMonkey:18053:Acts 0 9").editorData.creator;
    auto now = [&] { return creator->monster.As<AttackMonster>(); };
    now()->Chase(false);
    Damage blow;
    blow.damage = now()->maxHp() * 0.6f;
    now()->FindPart(Part::Body)->OnHurt(Player::player, blow);
    for (int act = 1; act < 3; act++) {
        auto last = now();
        Vector3 behind = last->transform().position() - last->transform().forward() * 3;
        Stand(behind);
        bool goesOn = true;
        ASSERT_TRUE(Within(6, [&] {
            goesOn = goesOn && IMonsterCtrl::isGreatFight();
            return now() && now() != last && now()->canHurt();
        }));
        EXPECT_TRUE(goesOn) << "act " << act;
        EXPECT_LT(Vector3::Angle(now()->transform().forward(), behind - now()->transform().position()), 45);
        EXPECT_EQ(now().As<MT::EliteMonster>()->hurtCount, act) << "blows that he took";
        now()->SwitchFightState(FightState::Normal, false);
        now()->AssEnd(blow, 0);
        EXPECT_TRUE(now()->isFighting()) << "he has felt that";
    }
}

// An execution there would take next to nothing. In his next act he kneels at a touch.
TEST_F(KindsTest, NobodyKneelsAtTheEndOfAnAct) {
    Stand({0, 0, 4});
    for (std::string kind : {"GhostLiu", "GhostLiu2", "LiuSon"}) {
        auto& first = Call(kind + " 0 9");
        Ref<MonsterCreator> creator = first.editorData.creator;
        first.Chase(false);
        ASSERT_TRUE(Within(2, [&] { return first.isFighting(); }));
        Damage blow;
        blow.damage = first.maxHp() * (kind == "GhostLiu2" ? 0.21f : 0.51f);
        blow.ripDamage = first.data().Flaw;
        first.FindPart(Part::Body)->OnHurt(Player::player, blow);
        EXPECT_FALSE(first.ContainStation(MonsterStation::Rip)) << kind;
        ASSERT_TRUE(Within(6, [&] { return creator->monster && creator->monster.Get() != &first; })) << kind;
        auto& next = dynamic_cast<AttackMonster&>(*creator->monster);
        ASSERT_TRUE(Within(6, [&] { return next.canHurt(); })) << kind;
        blow = {};
        blow.damage = 1, blow.ripDamage = 10;
        next.FindPart(Part::Body)->OnHurt(Player::player, blow);
        EXPECT_TRUE(next.ContainStation(MonsterStation::Rip)) << kind;
        creator->DestroyMonster();
    }
}

// Whoever has had her on her knees fights each further body of hers anew.
TEST_F(KindsTest, OnlyOneBrokenGuardIsWornInTheNextBody) {
    Stand({0, 0, 4});
    Ref<MonsterCreator> creator = Call("GhostLiu2 0 9").editorData.creator;
    creator->monster.As<AttackMonster>()->Chase(false);
    std::vector<bool> kneels;
    for (int act = 0; act < 5; act++) {
        auto now = creator->monster.As<AttackMonster>();
        ASSERT_TRUE(Within(6, [&] { return now->canHurt() && now->isFighting(); }));
        Damage blow;
        blow.damage = 1, blow.ripDamage = 10;
        now->FindPart(Part::Body)->OnHurt(Player::player, blow);
        kneels.push_back(now->ContainStation(MonsterStation::Rip));
        Wait(0.1f);
        blow.damage = now->maxHp() * 0.4f, blow.ripDamage = now->data().Flaw;
        now->FindPart(Part::Body)->OnHurt(Player::player, blow);
        Within(6, [&] { return !now || !now->isAlive(); });
    }
    EXPECT_EQ(kneels, (std::vector{false, true, false, false, false}));
}

TEST_F(KindsTest, SomeAreOutOfReach) {
    Stand({0, 0, 4});
    auto& governor = Call("EliteQingBody 0 9 Idle 1");
    ASSERT_TRUE(Within(2, [&] { return governor.idleStatus() == MonsterIdleStatus::Sleep; }));
    EXPECT_FALSE(governor.canHurt());
    EXPECT_NE(governor.FindPart(Part::Body)->hurtMaterial(), Hurtmaterial::Meat);

    auto& black = Call("BlackNoCommon 3 9");
    ASSERT_TRUE(black.canHurt());
    black.transform().Find("Puppet")->sceneObject().SetActive(false);  // he is fog
    EXPECT_FALSE(black.canHurt());

    auto& pot = Call("WalkTeapot -3 9 Idle 1");
    auto leg = pot.FindPart(Part::Leg);
    ASSERT_TRUE(Within(2, [&] { return pot.idleStatus() == MonsterIdleStatus::Sleep; }));
    EXPECT_FALSE(leg->sceneObject().activeSelf());
    pot.WakeUpFromSleep(nullptr);
    EXPECT_TRUE(leg->sceneObject().activeSelf());
    Kill(pot);
    EXPECT_TRUE(pot.transform().Find("Puppet/Body/Broken")->sceneObject().activeSelf());
}

// He has gone behind it when it raised its arms, and stays there.
TEST_F(KindsTest, WhoeverStrikesFromBehindAPillarStepsOut) {
    Vector3 middle{5, 1.5f, 6}, at{5, 0, 5};
    auto& pillar = SceneObject::Create("Pillar");
    pillar.transform().position(middle);
    pillar.AddComponent<BoxCollider>().size = {0.6f, 3, 0.6f};
    pillar.AddComponent<NavObstacle>().size = {0.6f, 3, 0.6f};
    Wait(1);
    for (std::string kind : {"BlackNoCommon", "GhostLiu"}) {
        Stand(at);
        auto& fighter = Call(kind + " 5 9");
        fighter.Chase(false);
        bool raises = false;
        EXPECT_TRUE(Within(30, [&] {
            bool hides = std::exchange(raises, fighter.ContainStation(MonsterStation::Attack));
            Vector3 behind = Flat(middle - fighter.transform().position()).Normalized();
            if (!raises)
                at = middle + behind * 0.85f + Vector3{behind.z, 0, -behind.x} * 0.7f;
            else if (!hides)
                at = middle + behind * 0.85f;
            Stand({at.x, 0, at.z});
            return Me().hp < Me().maxHp;
        })) << kind;
        fighter.editorData.creator->DestroyMonster();
        Me().FillUp();
    }
}

}  // namespace
