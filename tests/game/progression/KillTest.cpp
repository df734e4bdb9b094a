#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <thread>

#include "Checkout.h"
#include "engine/math/Random.h"
#include "engine/object/Json.h"

using namespace Engine;
namespace fs = std::filesystem;

// Of each place where progress lies one: the run's save file, the lasting one, the database.
static const char* const things[] = {"20032", "20101", "Soul"};

// A life of the game: it tells what it finds at its start, goes on with its level, and gets and saves one of
// each thing after the other, until it is killed.
static void WriteScript(const fs::path& file, bool hasRun) {
    std::ofstream script(file);
    script << "until screen == MainUI 60\nuntil loading == false 5\nstate\nwait 1\n"
           << (hasRun ? "tap continueBtn\n" : "do EnterMission 17001\n")
           << "until screen == GameUI 60\nwait 0.5\n";
    for (int i = 0; i < 500; i++) {
        for (auto* thing : {"20032", "20101", "20002"}) script << "do Grant " << thing << " 1\n";
        script << "wait 0.1\ndo FinishSaving\nstate\n";
    }
}

static pid_t StartGame(const fs::path& folder, const fs::path& script, int output) {
    auto program = InBuild("app/lamplit");
    pid_t game = fork();
    if (game) return game;
    dup2(output, STDOUT_FILENO);
    execl(program.c_str(), "lamplit", "--headless", "--developer", "--seed", "1", "--script", script.c_str(),
          "--data", folder.c_str(), nullptr);
    _exit(127);
}

TEST(Killed, WhileItSavesTheGameLosesNothingThatWasSaved) {
    auto folder = fs::temp_directory_path() / ("lamplit-killed-game-" + std::to_string(getpid()));
    auto script = folder.string() + ".play";
    fs::remove_all(folder);
    Random::Seed(5);
    std::map<std::string, int> saved;
    for (int life = 0; life < 4; life++) {
        WriteScript(script, life > 0);
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t game = StartGame(folder, script, ends[1]);
        close(ends[1]);
        FILE* told = fdopen(ends[0], "r");
        char line[1 << 16];
        int lines = 0, last = Random::Range(2, 8);
        while (std::fgets(line, sizeof line, told) &&
               std::strchr(line, '\n')) {  // the last one may be half told
            auto bag = Json::parse(line)["bag"];
            for (std::string thing : things) {
                int count = bag.value(thing, 0), before = std::exchange(saved[thing], count);
                EXPECT_TRUE(count == before || count == before + 1)
                    << thing << ": saved " << before << ", " << (lines ? "then " : "found ") << count;
            }
            if (lines++ != last) continue;
            std::this_thread::sleep_for(std::chrono::microseconds(Random::Range(0, 30000)));
            kill(game, SIGKILL);
        }
        std::fclose(told);
        int how = 0;
        waitpid(game, &how, 0);
        ASSERT_TRUE(WIFSIGNALED(how) && WTERMSIG(how) == SIGKILL) << "life " << life << " ended by itself";
    }
    for (auto& [thing, count] : saved) EXPECT_GT(count, 5) << thing;
    for (auto& entry : fs::directory_iterator(folder))
        EXPECT_EQ(entry.path().string().find(".damaged"), std::string::npos) << entry.path();
    fs::remove_all(folder);
    fs::remove(script);
}
