/*
 * Times the game's data layer against real files: opening the databases, finding a row, reading a
 * whole table and saving. Each benchmark starts with Fresh, which has to run before a DataMgr or
 * Database is made, because it decides which folder they find.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/platform/Storage.h"
#include "engine/time/Time.h"
#include "framework/core/waits/Async.h"
#include "framework/data/PlayerInfo.h"
#include "framework/data/SaveThread.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveStore.h"
#include "game/data/Tables.h"

using namespace Module;
using namespace Project::Data;

// Empties the folder before Storage points to it, so files of an earlier benchmark or run cannot
// change the result. It returns the path for code that opens a file there itself.
static std::filesystem::path Fresh() {
    Assets::AddRoot(InBuild("bundles"));
    auto folder = std::filesystem::temp_directory_path() / "lamplit-bench";
    std::filesystem::remove_all(folder);
    Storage::SetFolder(folder);
    return folder;
}

static void OpenBothDatabases(benchmark::State& state) {  // at most 150 ms
    Fresh();
    for (auto _ : state) {
        // The manager lives for one round, so its destruction is timed along with the opening.
        DataMgr manager;
        benchmark::DoNotOptimize(manager.GetSqlService<PropData>());
    }
}
BENCHMARK(OpenBothDatabases)->Unit(benchmark::kMillisecond);

static void OneRowByID(benchmark::State& state) {  // at most 20 µs
    Fresh();
    DataMgr manager;
    auto& table = manager.GetSqlService<MonsterData>();
    for (auto _ : state) benchmark::DoNotOptimize(table.WhereID(18112));
}
BENCHMARK(OneRowByID)->Unit(benchmark::kMicrosecond);

static void TableOf300Rows(benchmark::State& state) {  // at most 1 ms
    auto database =
        std::make_shared<Database>(Fresh() / "rows.db", Database::ReadWrite | Database::Create, "word");
    SqlService<PropData> table("rows.db", Database::ReadWrite | Database::Create, database);
    std::vector<PropData> rows(300);
    for (auto& row : rows)
        row.title = "200010", row.icon = "item-herb", row.field = "HerbsEntity", row.Grade = 3;
    // The rows go in before the loop, which leaves only the reading to be timed.
    table.InsertAll(rows);
    for (auto _ : state) benchmark::DoNotOptimize(table.tableList());
}
BENCHMARK(TableOf300Rows)->Unit(benchmark::kMillisecond);

static void SaveOf2000Entries(
    benchmark::State& state) {  // at most 1 ms in the frames that ask for it and hand it on
    Fresh();
    DataMgr manager;
    manager.GetSqlService<PlayerInfoSaveData>();
    auto process = New<AsyncLoadProcess>();
    PlayerInfo::Init(process);
    SaveStore::Init(process);
    for (int i = 0; i < 2000; i++)
        SaveStore::Write("Props_" + std::to_string(i), "1_0_0_open_the_door_behind_the_well", "Props");
    // Only the flush and the first two updates count. Finishing the work of the save thread, the
    // step of 0.02 s and the third update fall into the pause, so each round starts after the last
    // one is done.
    for (auto _ : state) {
        SaveFileStore::Flush();
        Async::Update();
        Async::Update();
        state.PauseTiming();
        SaveThread::Finish();
        Time::Advance(0.02f);
        Async::Update();
        state.ResumeTiming();
    }
}
BENCHMARK(SaveOf2000Entries)->Unit(benchmark::kMillisecond)->Iterations(200);
