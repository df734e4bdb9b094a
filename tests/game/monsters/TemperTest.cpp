/*
 * Plays whole fights on the stage and judges monsters by what they do over time, not by their
 * settings. Listen and Idles step the game at 30 frames a second, fill the player up every frame
 * so that the fight goes on, and boil it down to a few numbers. The tests then compare such
 * numbers between kinds, with a limit, or between two ways in which the player behaves. All fights
 * share one player, so a monster is destroyed before the next is called.
 */
#include <algorithm>

#include "MonsterTest.h"
#include "game/monsters/skills/MoveSkills.h"

namespace {

// How a fight with somebody goes for who only stands there and listens.
struct Rhythm {
    float pause = 0;  // seconds from one strike to the next
    float pace = 0;   // metres a second of its feet between strikes
    float turns = 0;  // changes of side a minute

    // Near means that the larger is less than 1.35 times the smaller: 2.0 and 2.6 are near, 2.0
    // and 2.8 are not. Two zeros fail this strict test, so turns also pass with a gap below 4.
    bool IsLike(const Rhythm& other) const {
        auto near = [](float a, float b) { return std::max(a, b) < std::min(a, b) * 1.35f; };
        return near(pause, other.pause) && near(pace, other.pace) &&
               (near(turns, other.turns) || std::abs(turns - other.turns) < 4);
    }
};

Rhythm Listen(const std::string& kind) {
    constexpr int seconds = 90;
    auto& monster = MonsterTest::Call(kind + " 0 12 Chase");
    Rhythm heard;
    int strikes = 0, waits = 0, side = 0;
    bool struck = false;
    Vector3 was = monster.transform().position();
    for (int frame = 0; frame < seconds * 30; frame++) {
        MonsterTest::Me().FillUp();
        MonsterTest::Wait(1 / 30.0f);
        bool strikes_now = monster.ContainStation(MonsterStation::Attack);
        // Only the frame in which an attack begins counts, so one that lasts 20 frames is still
        // one strike.
        strikes += strikes_now && !struck;
        struck = strikes_now;
        Vector3 now = monster.transform().position();
        // Steps are summed only while it circles, which keeps its charges out of the pace.
        if (auto circles = monster.behavior<Confrontation>()) {
            heard.pace += (now - was).Length();
            waits++;
            // A stop (0) leaves the old side remembered, so going 1, 0, -1 is one turn. The first
            // side taken is none.
            if (int dir = circles->moveDir(); dir != 0 && dir != side) {
                heard.turns += side != 0;
                side = dir;
            }
        }
        // Must follow every frame, circling or not, or the first step of the next circling would
        // hold the whole way of the charge.
        was = now;
    }
    // 18 strikes in 90 seconds make a pause of 5. Without a single strike it is 90, which fails
    // the limit of 20 below.
    heard.pause = seconds / float(std::max(strikes, 1));
    // Metres per circling frame become metres a second: 6 m in 180 frames are 1 m/s.
    heard.pace *= 30.0f / float(std::max(waits, 1));
    heard.turns *= 60.0f / seconds;
    monster.editorData.creator->DestroyMonster();
    return heard;
}

// The longest time for which it neither strikes nor comes nearer.
float Idles(const AttackMonster& monster) {
    const auto acts = MonsterStation::Attack | MonsterStation::Roar | MonsterStation::Alarm;
    float seconds = 0, longest = 0;
    for (int halves = 0; halves < 120; halves++) {
        float was = monster.toPlayerDistance();
        // The half second is added in advance, so an act within it wipes it out too, and counting
        // restarts at its end.
        seconds += 0.5f;
        for (int frame = 0; frame < 15; frame++) {
            MonsterTest::Me().FillUp();
            MonsterTest::Wait(1 / 30.0f);
            if (monster.AnyStation(acts)) seconds = 0;
        }
        // Only the gain over the whole half second counts; creeping up at less than 0.4 m/s is
        // still idling.
        if (monster.toPlayerDistance() < was - 0.2f) seconds = 0;
        longest = std::max(longest, seconds);
    }
    return longest;
}

}  // namespace

TEST_F(MonsterTest, KindsAreToldApartByTheirRhythmAlone) {
    Stand({0, 0, 8});
    std::map<std::string, Rhythm> all;
    for (std::string kind : {"WaterMonkey", "ManBody", "WomanBody", "QingBody", "FlyHead", "WalkTeapot"}) {
        auto& heard = all[kind] = Listen(kind);
        std::printf("%12s strikes every %4.1f s, walks %3.1f m/s and turns %4.1f times a minute\n",
                    kind.c_str(), heard.pause, heard.pace, heard.turns);
        EXPECT_LT(heard.pause, 20) << kind << " forgets to fight";
        // Compares with the kinds heard so far, itself skipped, so each pair is checked once.
        for (auto& [other, its] : all)
            if (other != kind) {
                EXPECT_FALSE(heard.IsLike(its)) << kind << " and " << other;
            }
    }
}

TEST_F(MonsterTest, NobodyGreatLeavesWhoStandsThereInPeace) {
    auto all = Residents();
    for (auto [kind, row] : {std::pair{"GhostLiu3", 18052}, {"GhostLiu4", 18052}, {"GhostLiu4", 18054}})
        all.insert({kind, row, 0, {}});  // whom others become
    int great = 0;
    for (auto& [kind, row, mission, skills] : all) {
        Stand({0, 0, -3}, 180);
        auto& monster = Call(kind + " 0 -6 Chase", row, skills);
        if (monster.monsterType() != MonsterType::Normal) {
            EXPECT_LT(Idles(monster), 5) << kind << " " << row;
            great++;
        }
        monster.editorData.creator->DestroyMonster();
    }
    // Without this the test would also pass if no great monster had turned up.
    EXPECT_GT(great, 12);
}

// Who looks away from them, or drinks before their eyes, is struck sooner.
TEST_F(MonsterTest, TheyUseWhatThePlayerDoesWrong) {
    enum Player { Looks, LooksAway, Drinks };
    // Seconds from the start of a confrontation to its end, cut off at 30 (900 frames).
    auto waits = [](const std::string& kind, Player does) {
        Stand({0, 0, 8});
        auto& monster = Call(kind + " 0 12 Chase");
        EXPECT_TRUE(Within(60, [&] { return Me().FillUp(), bool(monster.behavior<Confrontation>()); }));
        // Stays set for the whole wait and is removed afterwards, or the next monster would meet a
        // player who still drinks.
        if (does == Drinks) Me().AddStation(PlayerStation::UsePill);
        int frames = 0;
        for (; monster.behavior<Confrontation>() && frames < 900; frames++) {
            // Worked out anew each frame, because the monster walks around the player meanwhile.
            Vector3 way = (monster.transform().position() - Me().transform().position()) *
                          (does == LooksAway ? -1.0f : 1.0f);
            Me().transform().rotation(Quaternion::LookRotation(Flat(way)));
            Wait(1 / 30.0f);
        }
        Me().RemoveStation(PlayerStation::UsePill);
        monster.editorData.creator->DestroyMonster();
        return float(frames) / 30;
    };
    for (std::string kind : {"WomanBody", "ManBody"}) {
        float patience = waits(kind, Looks);
        // If WomanBody waits 6 s when watched, she must come in under 2 s behind the player's
        // back; ManBody in under 4.
        EXPECT_GT(patience, (kind == "WomanBody" ? 3 : 1.5f) * waits(kind, LooksAway)) << kind;
        EXPECT_GT(patience, 3 * waits(kind, Drinks)) << kind;
    }
}

// Also who has only just run. A bride spits instead.
TEST_F(MonsterTest, WhoeverIsBurntFromAfarComesRunning) {
    Damage burn;
    burn.damage = 1;
    for (std::string kind : {"WaterMonkey", "ManBody", "QingBody", "FlyHead", "WalkTeapot"}) {
        auto& monster = Call(kind + " 0 15 Chase");
        auto runs = [&] { return monster.activeSkill<MonsterRun>() != nullptr; };
        for (int time = 0; time < 2; time++) {
            // The last run has changed the distance, so the player is set 8 m off again before
            // each burn.
            Stand({0, 0, monster.transform().position().z - 8});
            Me().FillUp();
            Wait(0.5f);
            monster.OnHurt(burn);
            EXPECT_TRUE(Within(3, runs)) << kind << ", " << time;
            // The first run has to end here, or the second burn would be credited with it.
            EXPECT_TRUE(Within(5, [&] { return !runs(); })) << kind;
        }
        monster.editorData.creator->DestroyMonster();
    }
}
