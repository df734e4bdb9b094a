/*
 * Runs the build script in bash on a throwaway CMake project and judges it by what it prints and
 * by the game it leaves. The game is the output of pwd, run in the build folder, so its first line
 * tells where it was built. SetUp makes the project, Build runs the script, and between builds a
 * test moves the folder, swaps the game or locks the build log. The helpers all start from the
 * checkout field, so it has to follow the folder on disk.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

#include "../TestFolder.h"
#include "Tool.h"

namespace fs = std::filesystem;

namespace {

// A small checkout, whose game is a file that names the place it was built for.
struct BuildTest : testing::Test {
    const TestFolder folder;
    fs::path checkout = folder / "first place";

    void SetUp() override {
        for (std::string part : {"app", "content", "engine", "framework", "game", "tools"})
            fs::create_directories(checkout / part);
        // Copied into the small checkout, the real script is sourced from there and not from this
        // one. The tools folder must exist by now, or the copy would become a file of that name.
        fs::copy(InCheckout("tools/build.sh"), checkout / "tools");
        std::ofstream(checkout / "CMakeLists.txt")
            << "cmake_minimum_required(VERSION 3.25)\nproject(Small NONE)\n"
               "add_custom_command(OUTPUT part COMMAND pwd > part VERBATIM)\n"
               "add_custom_command(OUTPUT app/lamplit COMMAND mkdir -p app && cp part app/lamplit DEPENDS "
               "part VERBATIM)\n"
               "add_custom_target(lamplit DEPENDS ${PROJECT_BINARY_DIR}/app/lamplit)\n";
    }
    // Moves whatever checkout names: once that is a symlink, the link gets the new name and the
    // folder behind it stays where it is.
    void MoveTo(const std::string& name) {
        fs::rename(checkout, folder / name);
        checkout = folder / name;
    }
    // What it says; "failed" comes last when it does.
    std::string Build(const std::string& target = "lamplit") const {
        // The checkout goes in as $0, a word of its own, so blanks, quotes and dollars in its name
        // never become part of the script. The target is pasted in as it is and has to be a plain
        // word.
        auto [said, end] =
            Said("bash -c 'source \"$0/tools/build.sh\"; build build " + target + "'" + Word(checkout));
        return end ? said + "failed" : said;
    }
    std::string Game() const {
        std::string place;
        // Without a game there is nothing to read and the place stays empty, which equals no build
        // folder.
        std::getline(std::ifstream(checkout / "build/app/lamplit"), place);
        return place;
    }
    // Nobody can write there any more, not even root.
    void Close() const {
        fs::path log = checkout / "build/.ninja_log";
        auto built = fs::last_write_time(log);
        // A folder in place of the log can't be opened for writing by anyone, whereas permissions
        // wouldn't hold root back.
        fs::remove(log);
        fs::create_directories(log);
        // The old date is put back, or the swap itself would make the log look newer than the last
        // build.
        fs::last_write_time(log, built);
    }
};

}  // namespace

TEST_F(BuildTest, AMovedCheckoutIsBuiltAnewOnce) {
    Build();
    EXPECT_EQ(Game(), checkout / "build");
    std::ofstream(checkout / "build/kept") << "a player's";
    // Quote, blanks, brackets, ampersand, dollar and letters beyond ASCII: each means something to
    // a shell or to CMake, or is easily mangled.
    MoveTo("Dad's 第二 place (1) & $5 ");
    EXPECT_NE(Build().find("moved or copied"), std::string::npos);
    EXPECT_EQ(Game(), checkout / "build");
    EXPECT_TRUE(fs::exists(checkout / "build/kept"));

    fs::create_directory_symlink(checkout, folder / "another name");
    checkout = folder / "another name";
    EXPECT_EQ(Build().find("Preparing"), std::string::npos) << "it is the same folder";

    MoveTo("[new]");
    EXPECT_NE(Build().find("rename"), std::string::npos) << "CMake takes it for a pattern";
}

// Ninja takes all for done: packages keep the dates of their files, which are older than the game.
TEST_F(BuildTest, AllIsBuiltAnewWhenALibraryIsGone) {
    Build();
    // If the rebuild kept this part and only copied it again, the game would hold this line and
    // not the build folder.
    std::ofstream(checkout / "build/part") << "for the old library";
    // Makes a real program that can't find its library. It uses nothing of the library, so
    // --no-as-needed keeps the dependency, and "-x none" lets the .so be linked instead of
    // compiled as C++. Written last, the game is newer than its part.
    Said("cd" + Word(checkout / "build") +
         " && g++ -shared -x c++ /dev/null -Wl,-soname,libold.so -o libold.so && echo 'int main() {}' |"
         " g++ -Wl,--no-as-needed -x c++ - -x none ./libold.so -o app/lamplit && rm libold.so");
    std::string said = Build();
    EXPECT_NE(said.find("other libraries"), said.npos) << said;
    EXPECT_EQ(Game(), checkout / "build");
    EXPECT_EQ(Build().find("other libraries"), said.npos);
}

TEST_F(BuildTest, WhatSomebodyElseHasBuiltIsPlayedWhenItIsWhole) {
    Build();
    std::ofstream(checkout / "content/Street.prefab") << "{}";  // which the game reads as it is
    Build();
    Close();
    EXPECT_EQ(Build(), "");
    EXPECT_NE(Build("all").find("failed"), std::string::npos);

    // An hour ahead is newer than the build, however coarse the dates of the file system are.
    fs::last_write_time(checkout / "game", fs::file_time_type::clock::now() + std::chrono::hours(1));
    std::string said = Build();
    EXPECT_NE(said.find("has changed since it was built"), said.npos) << said;
    EXPECT_NE(said.find("sudo chown"), said.npos) << "it is his own folder, and he isn't told to wait\n"
                                                  << said;
    EXPECT_EQ(said.find("failed"), said.npos) << said;

    MoveTo("second place");  // the game would look for its content in the first one
    said = Build();
    EXPECT_NE(said.find("can't write"), said.npos) << said;
    EXPECT_NE(said.find("failed"), said.npos) << said;
}
