// What blows bring on: broken guards, staggering, fire, frost, thunder, and what ends a monster at once.
#include "MonsterTest.h"
#include "engine/physics/Physics.h"
#include "framework/core/events/EventKeys.h"
#include "game/monsters/status/Buffs.h"
#include "game/monsters/types/Kinds.h"
#include "game/player/scenes/PlayerScenes.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/finds/Drop.h"

namespace {

using Flag = MonsterStation;
using Part = MonsterPartType;

struct StatesTest : MonsterTest {
    // Somewhat ahead of it, face to face.
    static AttackMonster& Meet(const std::string& kind) {
        Stand({-1, 0, 7}, 0);
        auto& monster = Call(kind + " -1 10");
        Wait(0.6f);  // it turns to where its spawner looks
        monster.transform().eulerAngles({0, 180, 0});
        return monster;
    }
    static void Hit(AttackMonster& monster, Part part, Damage blow) {
        blow.weapon = WeaponType::MeleeWeapon;
        monster.FindPart(part)->OnHurt(Ref<ITarget>(Player::player), blow);
    }
    static void Rip(AttackMonster& monster, float value) {
        Damage blow;
        blow.ripDamage = value;
        Hit(monster, Part::Body, blow);
    }
    // Blow after blow with the player's sword, through all its acts. False when it dies before its guard
    // breaks; whoever changes in the same moment is up again before anybody could make use of it.
    static bool PressOn(MonsterCreator& creator, Part where) {
        Me().currentWeapon->weaponAttribute.violentAttP = Me().playerAtt.violentAttP =
            FloatField();  // no luck
        bool kneels = false;
        Within(60, [&] {
            auto monster = creator.monster.As<AttackMonster>();
            if (!monster || !monster->isAlive()) return true;
            kneels = monster->ContainStation(Flag::Rip) && !monster->ContainStation(Flag::TransformBody);
            if (kneels) return true;
            if (!monster->isFighting()) monster->Chase(false);
            for (auto& skill : std::vector(monster->skillCtrl()->allSkill()))
                if (skill.As<IActiveSkill>()) monster->skillCtrl()->RemoveSkill(skill->name());
            auto part = monster->FindPart(where);
            Vector3 at = part->transform().position();
            if (monster->canAddRip())
                Me().currentWeapon->Strike(part.As<IHurtObject>(), at, at - Vector3{0, 0, 1}, 0);
            return false;
        });
        return kneels;
    }
    static float Guard(AttackMonster& monster) { return monster.GetAgentCtrl<RipCtrl>()->currValue; }
    // It has nothing left of any state.
    static bool IsWell(AttackMonster& monster) {
        return !monster.isParalysis() && monster.buffCtrl()->buffList().empty() &&
               !monster.fire->activeSelf() && monster.animator().speed == 1 &&
               !monster.AnyStation(Flag::WakeUp | Flag::Rip | Flag::HitParalysis);
    }
};

TEST_F(StatesTest, GuardHoldsAndRecovers) {
    auto& monster = Meet("ManBody");
    const float most = monster.data().Flaw, recovers = monster.data().FlawDown;
    for (int i = 0; i < 3; i++) {
        Rip(monster, most * 0.2f);
        Wait(1.7f);
    }
    EXPECT_NEAR(Guard(monster), most * 0.6f, 0.1f);  // between blows that come soon nothing is won back
    Wait(1.3f);
    EXPECT_NEAR(Guard(monster), most * 0.6f - recovers, recovers * 0.15f);

    monster.AddBuff<ElecticBuff>({3});
    float before = Guard(monster);
    Rip(monster, 4);
    EXPECT_NEAR(Guard(monster) - before, 6, 0.01f);
    monster.AddBuff<FreezeBuff>({3.5f});
    before = Guard(monster);
    Wait(3.2f);
    EXPECT_EQ(Guard(monster), before);
    EXPECT_TRUE(Within(3, [&] { return IsWell(monster); }));
}

TEST_F(StatesTest, BrokenGuardInvitesTheExecution) {
    auto& monster = Meet("EliteWaterMonkey");
    Damage wound;
    wound.damage = 1;
    Hit(monster, Part::Body, wound);  // now it fights
    ASSERT_TRUE(Within(5, [&] { return monster.canAddRip(); }));
    float health = monster.hp();
    Rip(monster, 5 * monster.data().Flaw);
    EXPECT_TRUE(monster.ContainStation(Flag::Rip));
    EXPECT_EQ(Guard(monster), 0);
    auto threads = monster.transform().Find("Puppet/Body/Threads"),
         slack = monster.transform().Find("Puppet/Body/Slack");
    ASSERT_TRUE(
        Within(1, [&] { return slack->sceneObject().activeSelf() && !threads->sceneObject().activeSelf(); }));

    Vector3 at = monster.transform().position(), ahead = monster.transform().forward();
    auto face = [&](float side) {
        Stand(at + ahead * 2 * side, Quaternion::LookRotation(ahead * -side).EulerAngles().y);
        Wait(0.8f);
    };
    face(-1);
    EXPECT_FALSE(monster.canExc());  // behind its back
    face(1);
    EXPECT_TRUE(monster.canExc());

    Damage blow;
    blow.damage = 10;
    EXPECT_FALSE(monster.Exc(blow));
    EXPECT_FALSE(monster.ContainStation(Flag::Rip));
    monster.ExcEnd(blow);
    EXPECT_EQ(monster.hp(), health - 10);
    EXPECT_TRUE(monster.ContainStation(Flag::WakeUp));
    Wait(0.2f);
    EXPECT_FALSE(monster.canExc());
    EXPECT_TRUE(Within(6, [&] { return monster.ContainStation(Flag::Roar); }));
    EXPECT_TRUE(Within(8, [&] { return IsWell(monster) && threads->sceneObject().activeSelf(); }));

    // Nobody came: it gets up by itself. The next time somebody does.
    Rip(monster, 5 * monster.data().Flaw);
    ASSERT_TRUE(monster.ContainStation(Flag::Rip));
    EXPECT_TRUE(Within(10, [&] { return IsWell(monster); }));
    Rip(monster, 5 * monster.data().Flaw);
    blow.damage = 100000;
    EXPECT_TRUE(monster.Exc(blow));
    monster.ExcEnd(blow);
    EXPECT_FALSE(monster.isAlive());
}

TEST_F(StatesTest, StaggersWhereItHasBorneEnough) {
    auto& monster = Meet("ManBody");  // a head bears 3, a body 4
    auto lag = [&](Part part, float value, Vector3 way = {}) {
        Damage blow;
        blow.lagDamage = value;
        blow.dir = way;
        Hit(monster, part, blow);
        return monster.ContainStation(Flag::HitParalysis);
    };
    EXPECT_FALSE(lag(Part::Head, 2.9f));  // counts as 2
    EXPECT_FALSE(lag(Part::Body, 3));
    EXPECT_TRUE(lag(Part::Arm, 4, {0, 0, 3}));
    // It faces the player, so the blow went to its back.
    EXPECT_NEAR(monster.animator().GetFloat("HitFoward"), -1, 0.01f);
    EXPECT_TRUE(Within(3, [&] { return IsWell(monster); }));
    EXPECT_FALSE(lag(Part::Head, 2));  // what the others had borne is forgotten
    EXPECT_TRUE(lag(Part::Head, 1));
}

TEST_F(StatesTest, FireFrostAndThunderEnd) {
    auto& monster = Meet("EliteWaterMonkey");
    int frozen = 0;
    struct Ear : Object {
        int* told;
        void Hear(int count) { *told = count; }
    };
    auto ear = New<Ear>();
    ear->told = &frozen;
    EventCenter::Register(Events::FreezeMonster, {ear.Get(), &Ear::Hear});

    float health = monster.hp();
    Damage blow;
    blow.fireValue = 10000;
    blow.fireTime = 2.2f;
    blow.fireDamage = 3;
    Hit(monster, Part::Body, blow);
    EXPECT_TRUE(monster.ContainBuff<FireBuff>() && monster.fire->activeSelf());
    EXPECT_FALSE(monster.canAddFire());
    EXPECT_TRUE(Within(3, [&] { return IsWell(monster); }));
    EXPECT_EQ(monster.hp(), health - 4 * 3);  // each half second

    blow = {};
    blow.iceValue = blow.electicValue = 10000;
    blow.iceTime = blow.electicTime = 1.5f;
    ASSERT_TRUE(Within(5, [&] { return monster.canAddFreeze() && monster.canAddElect(); }));
    Hit(monster, Part::Body, blow);
    EXPECT_EQ(frozen, 1);
    EXPECT_TRUE(monster.isFrozen() && monster.ContainBuff<ElecticBuff>());
    EXPECT_EQ(monster.GetDelatime(), 0);
    Vector3 there = monster.transform().position();
    Wait(1);
    EXPECT_LT((monster.transform().position() - there).Length(), 0.01f);
    EXPECT_TRUE(Within(2, [&] { return IsWell(monster); }));

    // Death puts everything out.
    blow.damage = 100000;
    blow.fireValue = 10000;
    blow.fireTime = 30;
    Hit(monster, Part::Head, blow);
    EXPECT_FALSE(monster.isAlive());
    EXPECT_TRUE(monster.buffCtrl()->buffList().empty() && !monster.fire->activeSelf());
    EXPECT_EQ(monster.animator().speed, 1);
}

TEST_F(StatesTest, WhoBurnsToDeathFellByWhatLitIt) {
    auto& monster = Meet("ManBody");
    auto killer = WeaponType::Knife;
    Callback<const Ref<Monster>&, const Ref<MonsterPart>&, DeadType, const Damage&> hear =
        [&](auto&, auto&, DeadType, auto& damage) { killer = damage.weapon; };
    Monster::OnMonsterDead.Add(hear);
    Damage blow;
    blow.fireValue = 10000;
    blow.fireTime = 3;
    blow.fireDamage = 10000;
    Hit(monster, Part::Body, blow);
    EXPECT_TRUE(Within(3, [&] { return !monster.isAlive(); }));
    Monster::OnMonsterDead.Remove(hear);
    EXPECT_EQ(killer, WeaponType::MeleeWeapon);
}

// Everything at once, in any order, in the middle of a fight.
TEST_F(StatesTest, NoStateOutlivesItsTime) {
    Stand({0, 0, 4});
    faults.clear();
    std::vector<Ref<AttackMonster>> all;
    for (const char* kind :
         {"ManBody -3 9", "FlyHead 3 9", "QingBody -5 7", "WaterMonkey 5 7", "EliteWaterMonkey 0 11",
          "WhiteNoCommon -2 12", "BlackNoCommon 2 12", "KillFishMan 5 12"})
        all.push_back(Call(kind));
    for (auto& one : all) one->Chase(false);
    for (int i = 0; i < 400; i++) {
        Me().FillUp();
        auto& monster = *all[size_t(Random::Range(0, int(all.size())))];
        Damage blow;
        (&blow.lagDamage)[Random::Range(0, 5)] = 10000;  // stagger, guard, fire, thunder, frost
        blow.fireTime = blow.iceTime = blow.electicTime = Random::Range(0.2f, 3.0f);
        blow.damage = 0.01f;
        Hit(monster, Part(Random::Range(0, 2)), blow);
        Wait(0.1f);
    }
    for (auto& one : all) {
        Me().FillUp();
        EXPECT_TRUE(Within(9, [&] { return IsWell(*one); }))
            << one->logName() << " " << int(one->station()) << " " << one->buffCtrl()->buffList().size();
    }
    EXPECT_EQ(faults, std::vector<std::string>());
}

// Who presses on gets to see an execution of each that stands in a level, wherever he strikes it, with the
// sword that he has there: as he found it, or forged as far as the souls of that night go.
TEST_F(StatesTest, GuardsBreakBeforeDeathComes) {
    int tried = 0;
    for (auto& [kind, row, mission, skills] : Residents())
        for (int forged = 0; forged <= (mission == 17001 ? 1 : 2); forged++)
            for (auto where : {Part::Head, Part::Body}) {
                Stand({-1, 0, 7}, 0);
                auto creator = Call(kind + " -1 10", row, skills).editorData.creator;
                auto& sword = *Me().currentWeapon;
                sword.Upgrade(forged - sword.level);
                EXPECT_TRUE(PressOn(*creator, where))
                    << kind << " " << row << ", its " << EnumName(where) << ", forged " << forged;
                creator->DestroyMonster();
                tried++;
            }
    EXPECT_GT(tried, 100);
}

// The same blow only shakes it between its strikes.
TEST_F(StatesTest, ABlowWhileItDrawsBackThrowsItOutOfItsStrike) {
    auto& monster = Meet("ManBody");
    monster.SwitchFightState(FightState::Fight, false);
    monster.SwitchBehaviorTree("Idle");
    monster.SwitchStation({});
    Damage blow;
    blow.damage = 1;
    blow.lagDamage = 2;
    Hit(monster, Part::Body, blow);
    EXPECT_FALSE(monster.ContainStation(Flag::HitParalysis));
    monster.GetAgentCtrl<ParalysisCtrl>()->ClearPara();
    monster.SwitchStation({});
    monster.SwitchBehaviorTree("Idle");
    State::Do("LetStrike", std::to_string(monster.creatorId()) + " MBSlash 1.6");
    ASSERT_TRUE(Within(4, [&] { return monster.ContainStation(Flag::Attack); }));
    Wait(0.3f);
    float health = Me().hp;
    Hit(monster, Part::Body, blow);
    EXPECT_TRUE(monster.ContainStation(Flag::HitParalysis));
    EXPECT_FALSE(monster.ContainStation(Flag::Attack));
    Wait(1);
    EXPECT_EQ(Me().hp, health);
}

TEST_F(StatesTest, StrongOnesSurviveTakedowns) {
    for (std::string kind : {"EliteQingBody", "KillFishMan", "WhiteNoCommon"}) {
        Me().FillUp();
        auto& monster = Meet(kind);
        float most = monster.maxHp();
        Damage silent, execution;
        silent.damage = 1000;
        execution.damage = most * Me().scenes->excDamageK + float(Me().playerAtt.assDamage);
        EXPECT_FALSE(monster.Ass(silent)) << kind;
        monster.AssEnd(silent, 0);
        EXPECT_NEAR(monster.hp(), most / 2, 1) << kind;
        Wait(1);
        Me().FillUp();
        EXPECT_FALSE(monster.Exc(execution)) << kind;
        monster.ExcEnd(execution);
        EXPECT_GT(monster.hp(), 0) << kind;
        EXPECT_LT(monster.hp(), most / 2) << kind;
        EXPECT_TRUE(Within(6, [&] { return monster.ContainStation(Flag::Roar); })) << kind;
        monster.editorData.creator->DestroyMonster();
    }
}

// Whatever becomes of who is executed, and however soon the key is pressed again, the player is free
// afterwards.
TEST_F(StatesTest, AnExecutionIsOverOnce) {
    auto lives = [](AttackMonster&) {};
    auto changes = [](AttackMonster& monster) {
        auto change = monster.skillCtrl()->TriggerPassive(
            [](IPassiveSkill& skill) { return dynamic_cast<IHurtPassive*>(&skill) != nullptr; });
        ASSERT_TRUE(change);
        change->Break(BreakSkillFlag::BreakAction);  // which finishes it at once
    };
    const struct {
        const char* kind;
        std::string what;
        float health;
        void (*happens)(AttackMonster&);
        std::string becomes;
    } cases[] = {
        {"EliteQingBody", "lives on", 1, lives, "EliteQingBody"},
        {"GhostLiu2", "changes afterwards", 0.75f, lives, "GhostLiu3"},
        {"LiuSon", "changes afterwards", 0.45f, lives, "GhostLiu4"},
        {"GhostLiu2", "changes meanwhile", 0.75f, changes, "GhostLiu3"},
        {"GhostLiu2", "dies meanwhile", 1, [](auto& monster) { monster.OnDead({}, DeadType::Shot, {}); }, ""},
        {"GhostLiu2", "is gone", 1, [](auto& monster) { monster.editorData.creator->DestroyMonster(); }, ""}};
    for (auto& [kind, what, health, happens, becomes] : cases) {
        SCOPED_TRACE(kind + (" " + what));
        Me().FillUp();
        auto& monster = Meet(kind);
        Ref<MonsterCreator> creator = monster.editorData.creator;
        monster.Chase(false);
        ASSERT_TRUE(Within(5, [&] { return monster.canAddRip(); }));
        if (health < 1) {
            Damage wound;
            wound.damage = monster.maxHp() * (1 - health);
            Hit(monster, Part::Body, wound);
        }
        Rip(monster, 5 * monster.data().Flaw);
        Stand(monster.transform().position() + monster.transform().forward() * 1.5f,
              monster.transform().eulerAngles().y + 180);
        ASSERT_TRUE(Within(1, [&] { return monster.canExc(); }));
        int executions = 0;
        for (int frame = 0; frame < 150; frame++) {
            auto victim = creator->monster.As<AttackMonster>();
            if (!Me().inTimeline && victim && victim->canExc()) {
                Me().ExcuteMonster(victim);
                executions++;
            }
            Wait(1 / 30.0f);
            if (frame == 15) happens(monster);
        }
        EXPECT_EQ(executions, 1);
        EXPECT_FALSE(Me().inTimeline);
        EXPECT_TRUE(Me().characterController->enabled());
        if (!becomes.empty()) {
            EXPECT_TRUE(
                Within(4, [&] { return creator->monster && creator->monster->modelName().name == becomes; }));
        }
        creator->DestroyMonster();
    }
}

TEST_F(StatesTest, NobodyIsExecutedInAWall) {
    Stand({-1, 0, 7});
    auto& monster = Call("BlackNoCommon 1.2 -0.8");
    Stand({0.6f, 0, -1.5f}, 40);
    Me().ExcuteMonster(Ref<IMonster>(monster));
    Wait(0.5f);
    ASSERT_TRUE(Me().inTimeline);
    Vector3 chest = monster.transform().position() + Vector3{0, 1.2f, 0};
    EXPECT_TRUE(Physics::OverlapSphere(chest, 0.3f, MaskLayer::obstacal, Triggers::Pass).empty());
}

// It would seem to invite an execution that can't begin any more.
TEST_F(StatesTest, WhoChangesItsBodyDoesNotKneel) {
    auto& monster = Meet("GhostLiu2");
    monster.Chase(false);
    ASSERT_TRUE(Within(5, [&] { return monster.canAddRip(); }));
    Damage blow;
    blow.damage = monster.maxHp() * 0.25f;
    Hit(monster, Part::Body, blow);
    blow.damage = 1;
    blow.ripDamage = 10000;
    Hit(monster, Part::Body, blow);
    EXPECT_TRUE(monster.ContainStation(Flag::TransformBody));
    EXPECT_FALSE(monster.ContainStation(Flag::Rip));
}

// Blows that do nothing look as if it couldn't be hurt.
TEST_F(StatesTest, TheBlowThatEndsAnActAlsoBeginsTheNext) {
    auto& monster = Meet("GhostLiu2");
    monster.Chase(false);
    Damage blow;
    blow.damage = monster.maxHp() * 0.5f;
    Hit(monster, Part::Body, blow);
    EXPECT_TRUE(monster.ContainStation(Flag::TransformBody));
    EXPECT_FLOAT_EQ(monster.hp(), monster.maxHp() * 0.7f);
}

// In the villages nobody dies before he has struck: who only swings his first sword is hit.
TEST_F(StatesTest, WhoOnlyStrikesIsStruck) {
    for (auto [kind, row] : {std::pair{"ManBody", 18072}, {"QingBody", 18074}, {"ManBodyRed", 18060}}) {
        Stand({-1, 0, 7}, 0);
        auto& monster = Call(std::string(kind) + " -1 10", row);
        auto creator = monster.editorData.creator;
        ASSERT_EQ(monster.data().ID, row);
        monster.Chase(false);
        ASSERT_TRUE(Within(9, [&] { return monster.toPlayerDistance() < 2; }));
        Me().FillUp();
        float health = Me().hp;
        while (monster.isAlive() && Me().hp == health) {
            auto part = monster.FindPart(Part::Body);
            Vector3 at = part->transform().position();
            Me().currentWeapon->Strike(part.As<IHurtObject>(), at, at - Vector3{0, 0, 1}, 0);
            Wait(0.4f);
        }
        EXPECT_LT(Me().hp, health) << kind;
        creator->DestroyMonster();
    }
}

TEST_F(StatesTest, WhoStandsHisGroundFindsMoreSouls) {
    auto souls = [] { return MoneyInfo::GetMoneyEntity(MoneyType::Soul)->count(); };
    struct Case {
        DeadType end;
        bool another;  // hunts him meanwhile
        float times;   // as many as there are
    };
    for (auto [end, another, times] : {Case{DeadType::AssDead, true, 1},
                                       {DeadType::Shot, false, 1},
                                       {DeadType::Shot, true, 1.5f},
                                       {DeadType::ExcDead, true, 2.5f}}) {
        auto& monster = Meet("ManBodyRed");  // always leaves some
        auto& other = Call("ManBody 4 10");
        if (another) other.SwitchFightState(FightState::Fight, false);
        Wait(0.1f);
        int before = souls();
        monster.OnDead(monster.FindPart(Part::Head), end, {});
        float count = float(monster.drop->count);
        ASSERT_TRUE(Within(6, [&] { return souls() > before; }));
        Wait(0.1f);
        EXPECT_NEAR(float(souls() - before), count * times, 1) << EnumName(end);
        other.editorData.creator->DestroyMonster();
    }
}

TEST_F(StatesTest, SilentKillsNeedItsBack) {
    Stand({0, 0, -9}, 0);
    auto& monster = Call("ManBody 0 8");
    monster.transform().eulerAngles({0, 0, 0});
    monster.ear->sceneObject().SetActive(false);  // the player comes out of nowhere
    struct Case {
        const char* what;
        Vector3 place;
        float heading;
        bool can;
    } cases[] = {{"behind it", {0, 0, 6.2f}, 0, true},
                 {"too far", {0, 0, 2}, 0, false},
                 {"looking away", {0, 0, 6.2f}, 180, false},
                 {"ahead of it", {0, 0, 9.6f}, 0, false}};
    for (auto& [what, place, heading, can] : cases) {
        Stand(place, heading);
        Wait(0.15f);
        EXPECT_EQ(monster.canAss(), can) << what;
    }
    for (float behind : {0.15f, 0.25f, 0.35f, 0.45f, 0.6f}) {  // it leans against a door
        auto& door = SceneObject::Create("Door");
        door.transform().position({0, 1, monster.transform().position().z - behind});
        door.AddComponent<BoxCollider>().size = {3, 2.4f, 0.08f};
        Stand({0, 0, monster.transform().position().z - behind - 0.4f});
        Wait(0.15f);
        EXPECT_FALSE(monster.canAss()) << behind;
        World::Destroy(door);
    }
    Damage blow;
    blow.damage = 1;
    EXPECT_TRUE(monster.Ass(blow));  // of its kind each dies of it
    monster.AssEnd(blow, 0);
    EXPECT_FALSE(monster.isAlive());

    auto& elite = Call("EliteWaterMonkey 3 10");
    float health = elite.hp();
    EXPECT_FALSE(elite.Ass(blow));
    elite.AssEnd(blow, 0);
    EXPECT_EQ(elite.hp(), health - 1);
}

}  // namespace
