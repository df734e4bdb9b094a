#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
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

TEST(Killed, AtAnyMomentTheGameKeepsTheLastCompleteSave) {
    fs::path folder = fs::temp_directory_path() / "lamplit-killed";
    fs::remove_all(folder);
    setenv("LAMPLIT_KILLED", folder.c_str(), 1);
    Random::Seed(11);
    int saved = 0, column = 0, highest = 0;
    for (int time = 0; time < 60; time++) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t game = fork();
        if (game == 0) {
            dup2(ends[1], STDOUT_FILENO);
            execl("/proc/self/exe", "game", "--gtest_also_run_disabled_tests",
                  "--gtest_filter=Killed.DISABLED_Game", nullptr);
            _exit(1);
        }
        close(ends[1]);
        FILE* told = fdopen(ends[0], "r");
        char line[200];
        int number = 0;
        bool started = false;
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
                std::this_thread::sleep_for(std::chrono::microseconds(Random::Range(0, 40000)));
                kill(game, SIGKILL);
            }
            if (std::sscanf(line, "#saved %d", &number) == 1) saved = column = number;
        }
        std::fclose(told);
        waitpid(game, nullptr, 0);
        ASSERT_TRUE(started) << "start " << time;
        highest = std::max(highest, saved);
    }
    EXPECT_GT(highest, 20);  // they were killed while they saved, not before
    for (auto& entry : fs::directory_iterator(folder))
        EXPECT_EQ(entry.path().string().find(".damaged"), std::string::npos) << entry.path();
}
