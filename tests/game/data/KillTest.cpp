#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <future>
#include <thread>

#include "Saver.h"
#include "engine/math/Random.h"

static void Tell(const char* what, int number) {
    dprintf(STDOUT_FILENO, "%s %d\n", what, number);
}

// The game that is killed: this program again, started by the test below.
TEST(Killed, DISABLED_Game) {
    const char* folder = std::getenv("LAMPLIT_KILLED");
    ASSERT_TRUE(folder);
    GameRun run(folder);
    int number = GameRun::Read();
    Tell("#column", GameRun::Column());
    Tell("#found", number);
    while (true) {
        GameRun::Write(++number);
        Tell("#saved", number);
    }
}

// The same progress goes through so many starts, each ended at another moment of one of its first
// saves. Gives the last save.
static int KillOften(const fs::path& folder, int times) {
    using Clock = std::chrono::steady_clock;
    Dice dice(times);
    int saved = 0, column = 0;
    // Ready before the fork: the child would never get the memory's lock if another thread held it.
    std::string place = "LAMPLIT_KILLED=" + folder.string();
    std::vector<char*> settings{place.data()};
    for (char** one = environ; *one; one++) settings.push_back(*one);
    settings.push_back(nullptr);
    Clock::duration save = std::chrono::milliseconds(10);
    for (int time = 0; time < times; time++) {
        int ends[2];
        if (pipe2(ends, O_CLOEXEC) != 0) return ADD_FAILURE() << "no pipe", 0;
        pid_t game = fork();
        if (game == 0) {
            dup2(ends[1], STDOUT_FILENO);
            execle("/proc/self/exe", "game", "--gtest_also_run_disabled_tests",
                   "--gtest_filter=Killed.DISABLED_Game", nullptr, settings.data());
            _exit(1);
        }
        close(ends[1]);
        FILE* told = fdopen(ends[0], "r");
        char line[200];
        int number = 0;
        bool started = false;
        int left = time % 3;
        Clock::time_point since;
        auto kill_in_time = [&] {
            if (left-- > 0) return;
            std::this_thread::sleep_for(dice.Roll(0, 1) * save);
            kill(game, SIGKILL);
        };
        while (std::fgets(line, sizeof line, told)) {
            if (std::sscanf(line, "#column %d", &number) == 1) {
                EXPECT_GE(number, column);
                column = number;
            }
            if (std::sscanf(line, "#found %d", &number) == 1) {
                started = true;
                EXPECT_TRUE(number == saved || number == saved + 1)
                    << "saved " << saved << ", found " << number;
                saved = number;
                since = Clock::now();
                kill_in_time();
            }
            if (std::sscanf(line, "#saved %d", &number) == 1) {
                saved = column = number;
                save = Clock::now() - std::exchange(since, Clock::now());
                kill_in_time();
            }
        }
        std::fclose(told);
        waitpid(game, nullptr, 0);
        EXPECT_TRUE(started) << "start " << time;
    }
    for (auto& entry : fs::directory_iterator(folder))
        EXPECT_EQ(entry.path().string().find(".damaged"), std::string::npos) << entry.path();
    return saved;
}

TEST(Killed, AtAnyMomentTheGameKeepsTheLastCompleteSave) {
    fs::path folder = fs::temp_directory_path() / "lamplit-killed";
    fs::remove_all(folder);
    std::vector<std::future<int>> games;  // at the same time: each start takes its while
    for (int times : {13, 14, 16, 17})
        games.push_back(
            std::async(std::launch::async, KillOften, folder / std::to_string(games.size()), times));
    int saves = 0;
    for (auto& game : games) saves += game.get();
    EXPECT_GT(saves, 20);  // they were killed while they saved, not before
}
