#include <cstdlib>
#include <map>

#include "MonsterTest.h"

namespace {

// What a monster must be done with after a while, whatever happened to it meanwhile.
constexpr MonsterStation passing[] = {
    MonsterStation::Alarm,         MonsterStation::Attack,     MonsterStation::Wait,
    MonsterStation::Rip,           MonsterStation::TimeLine,   MonsterStation::Roar,
    MonsterStation::CheckLook,     MonsterStation::WakeUp,     MonsterStation::HitParalysis,
    MonsterStation::Dodge,         MonsterStation::Born,       MonsterStation::Vertigo,
    MonsterStation::TransformBody, MonsterStation::ResetToBorn};

Damage Wound(int number) {
    Damage blow;
    blow.damage = 4;
    switch (number % 5) {
        case 0:
            blow.lagDamage = 1000;
            break;
        case 1:
            blow.ripDamage = 10000;
            break;
        case 2:
            blow.fireValue = 10000, blow.fireTime = 4, blow.fireDamage = 1;
            break;
        case 3:
            blow.iceValue = 10000, blow.iceTime = 4;
            break;
        case 4:
            blow.electicValue = 10000, blow.electicTime = 4;
    }
    return blow;
}

// What it is in the middle of, for who has to find out why.
std::string Tell(const Monster& monster) {
    Vector3 at = monster.transform().position();
    std::string told = "at " + std::to_string(at.x) + " " + std::to_string(at.y) + " " +
                       std::to_string(at.z) + (monster.isOnMesh() ? "" : ", off the ground it can walk") +
                       ", animator at " + std::to_string(monster.animator().speed) + ", skill ";
    auto skill = monster.activeSkill<IMonsterActiveSkill>();
    told += skill ? skill->name() : "none";
    auto ctrl = monster.simpleBtCtrl();
    if (ctrl && ctrl->currBehavior()) told += std::string(", about ") + ctrl->currBehavior()->ClassName();
    for (int layer = 0; layer < monster.animator().layerCount(); layer++) {
        auto state = monster.animator().currentState(layer);
        told += ", layer " + std::to_string(layer) + " at " + std::to_string(state.normalizedTime) + " of " +
                std::to_string(state.length) + " s";
    }
    return told;
}

// Seconds for which each has stood on one spot. Whose way it is to rest does so at home, or where a crowd
// keeps it from there.
struct Standing {
    std::map<int, std::pair<Vector3, int>> since;

    int Second(const Monster& monster) {
        auto& [place, seconds] = since[monster.creatorId()];
        Vector3 now = monster.transform().position();
        auto& home = *monster.editorData.creator;
        bool rests = home.resetStation.behavior == BehaviorType::Idle && monster.behavior<Idle>();
        bool stands = monster.isAlive() && monster.fightState() != FightState::Fight && !rests &&
                      (now - place).Length() < 0.1f;
        if (!stands) place = now;
        return seconds = stands ? seconds + 1 : 0;
    }
};

// Somebody who is now here, now gone, cannot die, and now and then wounds one of them or kills it, if he
// does.
struct Haunter {
    bool isPeaceful = false;
    int wounds = 0;

    void Second(int second) {
        static const Vector3 places[] = {{0, 0, -9}, {0, 0, 2.4f}, {5, 0, 3},  {6, 0, -11},  {-6, 0, 9},
                                         {6, 0, -9}, {0, 0, 9},    {-6, 0, 3}, {-7, 0, -11}, {5, 0, 14}};
        auto stand = [&](int visit) {
            MonsterTest::Stand(places[size_t(visit) % std::size(places)], float(second * 37 % 360));
        };
        if (second % 11 == 0) stand(second / 11);
        if (second % 11 == 8) {  // only a glimpse, for who is already looking for him
            stand(second / 11 + 3);
            MonsterTest::Wait(0.4f + 0.1f * float(second % 5));
            stand(second / 11);
        }
        if (isPeaceful) return;
        if (second % 7 == 3) Strike(second / 7, Wound(wounds++));
        if (second % 61 == 60) Strike(second / 61, Fatal());
        if (second % 300 == 299) MonsterTest::Ctrl().ResetMonster();  // as when the player dies
    }

private:
    static Damage Fatal() {
        Damage blow;
        blow.damage = 1e6f;
        return blow;
    }
    static void Strike(int whom, const Damage& blow) {
        auto& all = MonsterCreator::creatList;
        auto fighter = all[size_t(whom) % all.size()]->monster.As<AttackMonster>();
        if (!fighter || !fighter->isAlive()) return;
        Damage own = blow;
        fighter->FindPart(MonsterPartType::Body)->OnHurt(Player::player, own);
    }
};

// Nobody gets stuck, falls through the ground, waits for what is gone, or raises a fault. LAMPLIT_NIGHT=60
// makes it an hour.
struct NightTest : MonsterTest {
    void Live(Haunter haunter, int minutes) {
        if (const char* wanted = std::getenv("LAMPLIT_NIGHT")) minutes = std::atoi(wanted);
        int seconds = 60 * minutes;
        std::map<std::pair<int, MonsterStation>, int> held;
        Standing standing;
        for (int second = 0; second < seconds; second++) {
            haunter.Second(second);
            for (int frame = 0; frame < 30; frame++) {
                Me().FillUp();
                Wait(1 / 30.0f);
            }
            ASSERT_TRUE(Me().IsAlive()) << "with him the night would stand still";
            for (auto& creator : std::vector(MonsterCreator::creatList)) {
                auto& monster = creator->monster;
                if (!monster) continue;
                std::string who = monster->logName() + " after " + std::to_string(second) + " s";
                ASSERT_GT(monster->transform().position().y, -0.5f) << who;
                EXPECT_NE(standing.Second(*monster), 60) << who << " stands about\n" << Tell(*monster);
                for (auto flag : passing) {
                    int& since = held[{creator->id, flag}];
                    since = monster->isAlive() && monster->ContainStation(flag) ? since + 1 : 0;
                    EXPECT_NE(since, 60) << who << ": " << EnumName(flag) << "\n" << Tell(*monster);
                }
            }
            ASSERT_EQ(faults, std::vector<std::string>()) << "after " << second << " s";
        }
    }
};

}  // namespace

TEST_F(NightTest, AllKindsLiveInOneCourt) {
    Stand({0, 0, -11});
    int number = 0;
    for (auto& kind : Kinds()) {
        static const char* abouts[] = {"Parallel", "Idle", "Idle 1", "Idle 2"};
        State::Do("Monster", kind + " " + std::to_string(number % 6 * 2.6f - 6.5f) + " " +
                                 std::to_string(number / 6 * 2.6f + 3) + " " + abouts[number % 4]);
        number++;
    }
    Live({}, 3);
}

// Each time it has lost him it looks for him, and goes back to its round.
TEST_F(NightTest, OneAloneAlwaysGoesOn) {
    for (std::string kind : {"ManBody", "WomanBody", "WaterMonkey", "QingBody"}) {
        Stand({0, 0, -11});
        auto& monster = Call(kind + " -6.5 3 Parallel");
        Live({.isPeaceful = true}, 20);
        Ref<MonsterCreator>(monster.editorData.creator)->DestroyMonster();
    }
}
