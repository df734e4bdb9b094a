/*
 * Checks that progress survives quitting, killing, damaged files, a locked database and a full
 * disk. Most tests start a GameRun on the fixture's folder inside a block, write numbered
 * progress, let the block end the run, change the files and start another run on them. Progress
 * lies in two encrypted entry files and a database, so a test compares the number found in each.
 * File writes go through a save thread, so SaveThread::Finish has to come before a look at the
 * disk while a run lives.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <fstream>
#include <future>
#include <mutex>

#include "../../TestFolder.h"
#include "BuildSettings.h"
#include "Saver.h"
#include "engine/math/Random.h"
#include "framework/data/EncryptionHelper.h"
#include "framework/data/LocalFileMgr.h"
#include "game/data/MissionTables.h"

class Saves : public testing::Test {
protected:
    // Works on the raw file, so the entry files come back encrypted.
    std::string Content(const std::string& name) { return Assets::ReadText(folder / name); }
    void Put(const std::string& name, const std::string& content) {
        std::ofstream(folder / name, std::ios::binary) << content;
    }
    const TestFolder folder;
};

namespace {
// A store without group and key: both are written as null, and the pair of nulls is enough to find
// the entry again.
struct Door : ISaveStore {
    std::string localFileName() const override { return "SaveData"; }
    OptionalText localGroup() const override { return {}; }
    OptionalText localUid() const override { return {}; }
    std::string GetWriteDate() override { return "open"; }
};
}  // namespace

TEST_F(Saves, EntriesKeepTheirPlacesAndGroups) {
    GameRun run(folder);
    EXPECT_FALSE(SaveStore::hasSave());
    EXPECT_FALSE(SaveStore::Read("a"));
    EXPECT_FALSE(SaveStore::ReadGroup("SaveData", "g"));
    for (auto [key, group] : {std::pair("a", "g"), {"b", "h"}, {"c", "g"}}) SaveStore::Write(key, key, group);
    // Writing an existing key changes its value and group but not its place, so group h reads
    // "new" before "b", although b joined the group first.
    SaveStore::Write("a", "new", "h");
    EXPECT_EQ(SaveStore::ReadGroup("SaveData", "h"), (std::vector<std::string>{"new", "b"}));
    // A group nobody uses gives an empty list once the file has entries; before the first write
    // the same question gave no value at all.
    EXPECT_EQ(SaveStore::ReadGroup("SaveData", "none"), std::vector<std::string>());
    SaveStore::DeleteGroup("SaveData", "h");
    EXPECT_EQ(SaveStore::Read("c"), "c");
    SaveStore::Write("d", "d", "g");
    SaveStore::Delete("SaveData", "c");
    EXPECT_EQ(SaveStore::ReadGroup("SaveData", "g"), std::vector<std::string>{"d"});
    // Writing to a file name the store doesn't know is ignored without an exception.
    SaveStore::Write("NoSuchFile", "x", "x", "x");
    EXPECT_FALSE(SaveStore::Read("NoSuchFile", "x"));
}

TEST_F(Saves, HaveTheirFormat) {
    std::string key;
    Door door;
    {
        GameRun run(folder);
        SaveStore::Write(door);
        SaveStore::Write("灯", "a\n\"\\/\x7F \xF0\x9F\x8F\xAE", "g");
        SaveFileStore::Flush();
        EXPECT_TRUE(SaveStore::hasSave());
        // The key depends on the player's pid, so it is taken while the run is still there.
        key = EncryptionHelper::MD5Encrypt(PlayerInfo::pid() + BuildSettings::saveKeySuffix);
    }  // quitting right after a save keeps it
    // Everything outside printable ASCII is escaped with upper-case hex digits, and a character
    // beyond U+FFFF becomes two surrogates: U+1F3EE turns into D83C and DFEE. The slash stays as
    // it is. Changing any of this changes the format of the files.
    EXPECT_EQ(EncryptionHelper::AesDecrypt(Content("SaveData"), key),
              R"([{"group":null,"key":null,"value":"open"},)"
              R"({"group":"g","key":"\u706F","value":"a\n\"\\/\u007F \uD83C\uDFEE"}])");
    // The second file is written as well, as an empty list, although no entry went into it.
    EXPECT_EQ(EncryptionHelper::AesDecrypt(Content("SaveData2"), key), "[]");
    GameRun run(folder);
    EXPECT_EQ(SaveStore::Read(door), "open");
    EXPECT_EQ(SaveStore::Read("灯"), "a\n\"\\/\x7F \xF0\x9F\x8F\xAE");
}

TEST_F(Saves, AreWrittenOnceAFrame) {
    GameRun run(folder);
    auto flush = [&](const char* value) {
        SaveStore::Write("k", value, "g");
        SaveFileStore::Flush();
    };
    flush("1");
    flush("2");
    GameRun::Frame();
    GameRun::Frame();
    SaveThread::Finish();
    EXPECT_TRUE(fs::exists(folder / "SaveData"));
    // A second write would have moved the first file to this name, so its absence shows that both
    // flushes ended in a single write.
    EXPECT_FALSE(fs::exists(folder / "SaveData.old"));
    // With false only the first file goes; the second one stays on the disk.
    SaveStore::DeleteFile(false);
    EXPECT_FALSE(SaveStore::hasSave());
    EXPECT_TRUE(fs::exists(folder / "SaveData2"));
    EXPECT_FALSE(SaveStore::Read("k"));

    flush("3");
    SaveStore::DeleteFile(false);
    flush("4");  // what comes after the deletion counts, also in the same frame
    GameRun::Frame();
    GameRun::Frame();
    EXPECT_TRUE(SaveStore::hasSave());
}

// The database's journal as a power cut leaves it.
static std::string syncedJournal;
// Guards syncedJournal, since fsync can be called from the save thread and the test's thread.
static std::mutex syncing;

// In place of the system's: whoever calls it comes here.
extern "C" int fsync(int file) {
    // The system call is made directly, because calling fsync by name would lead back into this
    // function.
    int failed = int(syscall(SYS_fsync, file));
    std::error_code ignored;
    // A descriptor carries no name, so the path is read from the link that Linux keeps for each
    // open file.
    auto path = fs::read_symlink("/proc/self/fd/" + std::to_string(file), ignored);
    std::lock_guard lock(syncing);
    // Only a sync that succeeded counts. The whole journal is copied at that moment, so whatever
    // is appended later is missing from the copy until the next sync.
    if (!failed && path.filename() == "Data.db-wal") syncedJournal = Assets::ReadText(path);
    return failed;
}

TEST_F(Saves, WhatIsGotBetweenLevelsOutlivesAPowerCut) {
    fs::path cut = folder.string() + "-cut";
    {
        GameRun run(folder);
        SaveThread::Finish();  // what the start has set
        GameRun::Column(7);
        SaveThread::Finish();
        fs::copy(folder, cut, fs::copy_options::recursive);
        // The copied folder holds all that was written, synced or not. Putting the last synced
        // journal over it takes away what a power cut would, so the 7 is found only if the update
        // was synced.
        std::ofstream(cut / "Data.db-wal", std::ios::binary) << syncedJournal;
    }
    {
        GameRun run(cut);
        EXPECT_EQ(GameRun::Column(), 7);
    }
    fs::remove_all(cut);
}

TEST_F(Saves, ClearingEverythingLeavesNothingAndMakesAnotherPlayer) {
    std::string before;
    {
        GameRun run(folder);
        before = PlayerInfo::pid();
        GameRun::Write(5);
        SaveFileStore::Flush();  // still waiting when everything goes
        DataMgr::Instance().DeleteData();
        LocalFileMgr::RemoveAllKey();
        SaveStore::DeleteFile(true);
    }
    // The check comes after the run has ended, so neither the waiting save nor the end of the run
    // may bring a file back.
    for (auto& entry : fs::directory_iterator(folder)) EXPECT_EQ(entry.path().filename(), "device");
    // The next run starts an hour later by the wall clock, which must give a new pid. The clock is
    // needed only during the start and is put back at once.
    Time::SetWallClock([] { return std::chrono::system_clock::now() + std::chrono::hours(1); });
    GameRun run(folder);
    Time::SetWallClock(nullptr);
    // Zero means that neither file has its group, which differs from the -1 for files that
    // disagree.
    EXPECT_EQ(GameRun::Read(), 0);
    EXPECT_EQ(PlayerInfo::pid().size(), 32u);
    EXPECT_NE(PlayerInfo::pid(), before);
}

TEST_F(Saves, ThePlayerStaysTheSameWithoutPreferences) {
    std::string before;
    {
        GameRun run(folder);
        before = PlayerInfo::pid();
        // The pid has to be found again from something other than the preferences.
        LocalFileMgr::RemoveAllKey();
    }
    GameRun run(folder);
    EXPECT_EQ(PlayerInfo::pid(), before);
}

TEST_F(Saves, TheDaysTasksHaveOneRowEach) {
    struct Content {
        float finalCount;
    } souls{20.7f};
    struct Task {
        DailyTaskData dbData;
        int index, station, currentCount;
        struct {
            int difficulte, completeCount;
            Content* rewardContent;
            std::string rewardId, getDes;
        } taskReward;
    } heads{{}, 0, 1, 3, {2, 3, &souls, "20002", "31000"}}, limbs = heads;
    // limbs is a copy of heads and has the same index 0, so the row's ID of 2 below can only come
    // from its place in the list, counted from 1. The 6 set here ends up in targetID.
    limbs.dbData.ID = 6;
    GameRun run(folder);
    auto& table = DataMgr::Instance().GetSqlService<DailyTaskSaveData>();
    auto rows = DailyTaskSaveData::GetSaveData(std::vector{&heads, &limbs});
    EXPECT_EQ(rows.at(1).ID, 2);
    table.InsertAll(rows);
    auto row = table.WhereID(2).value();
    EXPECT_EQ(row.targetID, 6);
    EXPECT_EQ(row.targetStation, 1);
    EXPECT_EQ(row.targetComleteCount, 3);
    // The reward of 20.7 is cut to 20, not rounded to 21.
    EXPECT_EQ(row.targetRewardCount, 20);
    EXPECT_EQ(row.targetRewardID, "20002");
}

// Each file is cut short, emptied, altered or replaced; the next start finds the last progress or the one
// before.
TEST_F(Saves, DamagedFilesAreSetAsideAndTheGameStarts) {
    Random::Seed(5);
    Log::Quiet(true);
    int number = 1;
    for (std::string name : {"SaveData", "SaveData2", "Data.db", "Preferences.json"}) {
        for (int damage = 0; damage < 5; damage++) {
            {
                GameRun run(folder);
                LocalFileMgr::SetInt("number", number);
                // Two saves are made so that an older state exists to fall back on. The first
                // round writes 1 and 2 and leaves number at 3: the entry files may then read 1 or
                // 2, that is at least number - 2, while the column must read 2.
                GameRun::Write(number++);
                GameRun::Write(number++);
            }
            std::string content = Content(name);
            ASSERT_GT(content.size(), 8u) << name;
            if (damage == 0)
                content.clear();
            else if (damage == 1)
                content = "a text that somebody else wrote here\n";
            else if (damage == 2)
                content.resize(size_t(Random::Range(1, int(content.size()))));
            else
                content[size_t(Random::Range(0, int(content.size())))] ^= char(1 << Random::Range(0, 7));
            // The folder isn't emptied between rounds, so each start also has to cope with
            // whatever the earlier repairs left there.
            Put(name, content);

            GameRun run(folder);
            std::string what = name + ", damage " + std::to_string(damage);
            auto first = SaveStore::Read("Props_7"), second = SaveStore::Read("SaveData2", "Bag_7");
            ASSERT_TRUE(first && second) << what;
            EXPECT_GE(std::stoi(*first), number - 2) << what;
            EXPECT_GE(std::stoi(*second), number - 2) << what;
            // The column is held to the very last number even when the database itself is the
            // damaged file.
            EXPECT_EQ(GameRun::Column(), number - 1) << what;
            EXPECT_TRUE(DataMgr::Instance().GetSqlService<PropData>().WhereID(20001)) << what;
        }
    }
    Log::Quiet(false);
}

// What lies on the disk when a session is killed, with one file damaged: the next start has everything that
// the others hold.
TEST_F(Saves, AKilledSessionSurvivesOneDamagedFile) {
    Random::Seed(7);
    fs::path killed = folder.string() + "-killed";
    for (int session = 0; session < 2; session++) {  // the very first one, and a later one
        {
            GameRun run(folder);
            for (int i = 0; i < 3; i++) GameRun::Write(session * 100 + 20 + i);
            fs::remove_all(killed);
            // The copy is taken while the run still lives, so nothing that the end of a run does
            // has happened to it, and the journal and the older database are still there.
            fs::copy(folder, killed, fs::copy_options::recursive);
        }
        int last = session * 100 + 22;
        Log::Quiet(true);
        for (std::string name :
             {"Data.db", "Data.db.old", "Data.db-wal", "SaveData", "SaveData2", "Preferences.json"}) {
            for (int damage = 0; damage < 8; damage++) {
                // Each damage starts again from the same killed state, so the rounds don't
                // influence one another.
                fs::remove_all(folder);
                fs::copy(killed, folder, fs::copy_options::recursive);
                std::string content = Content(name);
                ASSERT_GT(content.size(), 8u) << name;
                if (damage == 0)
                    content.clear();
                else if (damage == 1)
                    content.resize(content.size() / 2);
                else if (damage == 6)  // a whole number of frames, were pages of no size
                    content.assign(32 + content.size() / 24 * 24, '\0');
                else if (damage < 6)
                    content[name == "Data.db-wal" ? size_t(damage) * 60
                                                  : content.size() * size_t(damage - 1) / 5] ^=
                        0x10;  // only the journal's first pages are in use
                Put(name, content);
                // Here a directory takes the file's name, so it can be neither read nor replaced
                // like a file.
                if (damage == 7) fs::remove(folder / name), fs::create_directory(folder / name);
                int lines = 0;
                LogListener listener([&](auto...) { lines++; });
                std::string what =
                    name + ", damage " + std::to_string(damage) + ", session " + std::to_string(session);
                {
                    GameRun run(folder);
                    auto text = SaveStore::Read("Props_7");
                    ASSERT_TRUE(text) << what;
                    EXPECT_GE(std::stoi(*text), last - 1) << what;
                    // Only the journal itself can take anything with it: what came after the last save, and
                    // not without a word.
                    bool isWhole = GameRun::Column() == last;
                    // Write sets the column after its save is done, so the save of 22 was made
                    // while the column still held 21. Losing the journal may therefore bring back
                    // 21, but nothing older, and only with a line in the log.
                    EXPECT_TRUE(isWhole ||
                                (name == "Data.db-wal" && lines > 0 && GameRun::Column() == last - 1))
                        << what << ": " << GameRun::Column();
                }
            }
        }
        Log::Quiet(false);
        fs::remove_all(folder);
        // The next session goes on from the killed state and not from the last damaged one.
        fs::copy(killed, folder, fs::copy_options::recursive);
    }
    fs::remove_all(killed);
}

// Another program holds the database: nothing that lies on the disk suffers.
TEST_F(Saves, ALockedDatabaseCostsOnlyThePresentSession) {
    {
        GameRun run(folder);
        GameRun::Write(8);
    }
    Log::Quiet(true);
    {
        Database other(folder / "Data.db", Database::ReadWrite, BuildSettings::databasePassword);
        other.Run("PRAGMA locking_mode = EXCLUSIVE");
        other.Run("BEGIN EXCLUSIVE");
        // run is declared after other and so ends before it: the lock holds through the start, the
        // play and the end of this run.
        GameRun run(folder);
        // The entry file itself isn't locked, yet its entries aren't shown either: this session
        // begins without progress.
        EXPECT_FALSE(SaveStore::Read("Props_7"));
        GameRun::Write(9);  // the game can be played
        // Even deleting all saves must not reach the disk in such a session, as the 8 below shows.
        SaveStore::DeleteFile(true);
    }
    Log::Quiet(false);
    GameRun run(folder);
    EXPECT_EQ(GameRun::Read(), 8);
    EXPECT_EQ(GameRun::Column(), 8);
}

// While it lives, no file grows beyond so many bytes.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) {
        // The limit holds for the whole process, all its threads included. Only the soft limit is
        // lowered, because a lowered hard limit could not be raised again without privileges.
        getrlimit(RLIMIT_FSIZE, &before);
        rlimit small{bytes, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~FullDisk() {
        // The limit goes first, so that no write can meet it once the old signal handler is back.
        setrlimit(RLIMIT_FSIZE, &before);
        signal(SIGXFSZ, handler);
    }

private:
    rlimit before{};
    // Being a member initializer, this runs before the constructor's body sets the limit. Without
    // it the first write beyond the limit would end the process; ignored, the signal leaves just a
    // failed write.
    sighandler_t handler = signal(SIGXFSZ, SIG_IGN);
};

TEST_F(Saves, AFirstStartOnAFullDiskIsPlayable) {
    Log::Quiet(true);
    for (rlim_t bytes : {0, 3000, 20000, 60000}) {
        fs::remove_all(folder);
        // disk is declared before run, so the start and the end of the run both happen under the
        // limit.
        FullDisk disk(bytes);
        GameRun run(folder);
        GameRun::Column(5);
        EXPECT_EQ(GameRun::Column(), 5) << bytes;
        EXPECT_TRUE(DataMgr::Instance().GetSqlService<PropData>().WhereID(20001)) << bytes;
    }
    Log::Quiet(false);
}

TEST_F(Saves, AFullDiskLeavesTheLastSaveAndTakesTheRestWhenThereIsRoom) {
    for (bool isRoomInTheEnd : {false, true}) {
        fs::remove_all(folder);
        {
            GameRun run(folder);
            GameRun::Write(1);
            SaveStore::Write("big", std::string(100000, 'x'), "g");
            // The entry of 100000 characters can't fit into 50000 bytes, so the flush below has to
            // fail, while the save of 1 is already on the disk.
            std::optional<FullDisk> disk(50000);
            std::vector<std::string> lines;
            LogListener listener([&](auto, auto& line) { lines.push_back(line); });
            Log::Quiet(true);
            SaveFileStore::Flush();
            SaveFileStore::FinishFlush();
            EXPECT_EQ(lines.size(), 1u);
            EXPECT_FALSE(fs::exists(folder / "SaveData.new"));  // the space is free again
            // These updates outgrow the journal's room as well. That may add one line to the log,
            // not one for each refused update, and the column must still read 200 from memory.
            for (int i = 0; i <= 200; i++) GameRun::Column(i);  // the game plays on
            EXPECT_EQ(GameRun::Column(), 200);
            EXPECT_EQ(lines.size(), 2u);
            if (isRoomInTheEnd) disk.reset();
            // The end is run by hand because disk, declared after run, is destroyed before it:
            // left to the run's destructor, the end would find room again in both cases.
            EndOfRun::Run();
            Log::Quiet(false);
        }
        GameRun run(folder);
        EXPECT_EQ(GameRun::Read(), 1);
        EXPECT_EQ(bool(SaveStore::Read("big")), isRoomInTheEnd);
        EXPECT_EQ(GameRun::Column() == 200, isRoomInTheEnd);
    }
}

TEST_F(Saves, ASettingThatAFullDiskRefusedIsWrittenWhenThereIsRoom) {
    Log::Quiet(true);
    int number = 0;
    for (bool isRoomInTheEnd : {false, true}) {
        {
            GameRun run(folder);
            SaveThread::Finish();
            std::optional<FullDisk> disk(0);
            // The number differs in the two passes, so the value that the first one left in the
            // file can't pass for the second one's.
            LocalFileMgr::SetInt("number", ++number);
            for (int frame = 0; frame < 600; frame++) GameRun::Frame(), SaveThread::Finish();
            disk.reset();
            // Once there is room, the flag chooses who must try again: 600 frames, which are 12
            // seconds of game time, or the end of the run.
            if (!isRoomInTheEnd)
                for (int frame = 0; frame < 600; frame++) GameRun::Frame(), SaveThread::Finish();
            else
                EndOfRun::Run();
            EXPECT_NE(Content("Preferences.json").find("\"number\": " + std::to_string(number)),
                      std::string::npos);
        }
    }
    Log::Quiet(false);
}

// However slow the disk is, a save that waits makes way for the next one.
TEST_F(Saves, DontPileUp) {
    GameRun run(folder);
    GameRun::Write(1);
    std::promise<void> disk;
    // This job blocks the save thread until the promise is kept, so it stands for a slow disk
    // while 58 saves are asked for.
    SaveThread::Run([&] { disk.get_future().wait(); });
    int changed = 0;
    for (int number = 2; number < 60; number++) {
        SaveStore::Write("k", std::to_string(number), "g");
        SaveFileStore::Flush();
        GameRun::Frame();
        GameRun::Frame();
    }
    // Finish would wait forever if the promise were not kept first.
    disk.set_value();
    SaveThread::Finish();
    for (int frame = 0; frame < 20; frame++) {
        auto before = Content("SaveData");
        GameRun::Frame();
        SaveThread::Finish();
        changed += Content("SaveData") != before;
    }
    // Of all the saves that were asked for meanwhile, only one is still written in these frames,
    // and after it nothing waits any more.
    EXPECT_EQ(changed, 1);
    EXPECT_TRUE(SaveFileStore::isSaved());
}

TEST(SaveFile, AnyContentIsReadOrRefused) {
    std::string key(32, 'k');
    std::string good = R"([{"group":"g","key":null,"value":"\u706F"},{"group":null,"key":"k","value":"v"}])";
    Random::Seed(3);
    int refused = 0;
    for (int i = 0; i < 3000; i++) {
        std::string text = good;
        // One to four changes are made: two times in three a byte is replaced, otherwise up to
        // eight are cut out. An emptied text becomes "[" because the next round needs a place to
        // change.
        for (int k = Random::Range(1, 5); k > 0; k--) {
            size_t place = size_t(Random::Range(0, int(text.size())));
            if (Random::Range(0, 3))
                text[place] = char(Random::Range(0, 256));
            else
                text.erase(place, size_t(Random::Range(1, 9)));
            if (text.empty()) text = "[";
        }
        try {
            // Plain and encrypted texts take turns. Only a std::exception counts as a refusal;
            // anything else that goes wrong ends the test.
            ReadSaveFile(i % 2 ? text : *EncryptionHelper::AesEncrypt(text, key), key);
        } catch (const std::exception&) {
            refused++;
        }
    }
    // More than half must be refused, so a reader that swallows everything fails too.
    EXPECT_GT(refused, 1500);
    // A byte order mark before the encrypted text is skipped, and the undamaged text gives both
    // its entries.
    EXPECT_EQ(ReadSaveFile("\xEF\xBB\xBF" + *EncryptionHelper::AesEncrypt(good, key), key).size(), 2u);
}

TEST(Ids, TellTheirTable) {
    // The table is given by the two digits above the last three: 23005 gives 23, 999 gives 0, and
    // 1230045 has 1230 thousands, of which 30 remain.
    for (auto [id, table] : {std::pair(23005, 23), {30201, 30}, {999, 0}, {1230045, 30}})
        EXPECT_EQ(DataMgr::GetDbType(id), table);
}
