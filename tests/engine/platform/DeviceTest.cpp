#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "../../TestFolder.h"
#include "engine/object/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Storage.h"

using namespace Engine;

namespace {

struct DeviceTest : testing::Test {
    const TestFolder folder;
    void SetUp() override {
        Storage::SetFolder(folder);
        Log::Quiet(true);
    }
    void TearDown() override { Log::Quiet(false); }
};

}  // namespace

TEST_F(DeviceTest, KeepsItsIdentifier) {
    std::string first = Device::uniqueIdentifier();
    EXPECT_EQ(first.size(), 32u);
    EXPECT_EQ(Device::uniqueIdentifier(), first);
    Storage::SetFolder(folder / "other");
    EXPECT_NE(Device::uniqueIdentifier(), first);
    Storage::SetFolder(folder);
    EXPECT_EQ(Device::uniqueIdentifier(), first);
    std::ofstream(folder / "device") << "half a li";  // a damaged one is made anew, and kept again
    std::string second = Device::uniqueIdentifier();
    EXPECT_EQ(second.size(), 32u);
    EXPECT_EQ(Device::uniqueIdentifier(), second);
}

TEST_F(DeviceTest, LetsOneGameAtATimeUseAFolder) {
    EXPECT_TRUE(Storage::Claim(folder));
    EXPECT_FALSE(Storage::Claim(folder));
    EXPECT_TRUE(Storage::Claim(folder / "other"));
}

TEST_F(DeviceTest, KnowsTheMachine) {
    EXPECT_GT(Device::systemMemory(), 100);
    EXPECT_NE(Device::system().find("Linux"), std::string::npos);
    Device::gyroscopeEnabled(false);
    Device::SetGyroscopeRate({0, 0.5f, 0});
    EXPECT_EQ(Device::gyroscopeRate(), Vector3());
    Device::gyroscopeEnabled(true);
    EXPECT_EQ(Device::gyroscopeRate(), Vector3(0, 0.5f, 0));
}

TEST_F(DeviceTest, OpensOnlyWebAddresses) {
    // A browser of our own, which writes down each word it is given.
    auto browser = folder / "xdg-open", seen = folder / "seen";
    std::ofstream(browser) << "#!/bin/sh\nprintf '[%s]' \"$@\" > '" << seen.string() << ".part'\nmv '"
                           << seen.string() << ".part' '" << seen.string() << "'\n";
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    std::string path = std::getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    for (const char* refused :
         {"", "http://", "file:///etc/passwd", "--version", "javascript:alert(1)", "httpx://a.b", "/bin/sh"})
        EXPECT_FALSE(Device::OpenAddress(refused)) << refused;
    EXPECT_TRUE(Device::OpenAddress("HTTPS://example.org/a b?q=$(touch x);`id`&r=\"é\""));
    for (int i = 0; i < 200 && !std::filesystem::exists(seen); i++)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    std::string words;
    std::getline(std::ifstream(seen), words);
    EXPECT_EQ(words, "[HTTPS://example.org/a%20b?q=$(touch%20x);%60id%60&r=%22%C3%A9%22]");
    setenv("PATH", path.c_str(), 1);
}
