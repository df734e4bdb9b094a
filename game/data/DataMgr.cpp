/*
 * Opens the configuration and the player's progress, sets up the table services on them, and
 * closes them again. InitData does the opening, either from the start-up step or on demand when
 * Together or GetSqlService finds a database missing. Dispose can run more than once, as the
 * destructor calls it too.
 */
#include "game/data/DataMgr.h"

#include <future>

#include "BuildSettings.h"
#include "engine/platform/Storage.h"
#include "framework/core/settings/ConstKey.h"
#include "framework/data/PlayerInfo.h"
#include "framework/data/SaveFileStore.h"
#include "framework/data/SaveThread.h"
#include "game/data/Tables.h"

using namespace Module;

void DataMgr::Init(Pin<AsyncLoadProcess> process) {
    process->Reset();
    InitData();
    process->SetComplete();
}

// Can be called again: a database that is already there is kept, and only its services are set up
// anew.
void DataMgr::InitData() {
    constexpr int progress = Database::ReadWrite | Database::Create;
    auto open = [](const char* name, int flag) {
        return SqlData::GetSqlConnection(name, BuildSettings::databasePassword, flag);
    };
    // Making a key from the password takes most of the time: side by side, it is half of it.
    std::future<std::shared_ptr<Database>> opening;
    // An exception on that thread stays in the future until get() below, outside the try. A
    // configuration that cannot be opened therefore ends the call with that exception, while
    // trouble with the player's file leads to the database in memory.
    if (!config) opening = std::async(std::launch::async, open, ConstKey::Config_data, Database::ReadOnly);
    auto serve = [&](std::shared_ptr<Database> database) {
        player = std::move(database);
        Project::Data::ForEachTable<Project::Data::SaveTables>(
            [&]<class T>(T*) { SqlData::InitSqlData<T>(ConstKey::Player_data, progress, player); });
    };
    try {
        serve(player ? player : open(ConstKey::Player_data, progress));
    } catch (const std::exception& fault) {
        // A disk that takes nothing keeps nobody from playing.
        Log::Error("what is reached now will be lost: ", fault.what());
        SaveFileStore::leavesFilesAlone = true;
        serve(std::make_shared<Database>(Database::inMemory, progress, BuildSettings::databasePassword));
    }
    if (!config) config = opening.get();
    Project::Data::ForEachTable<Project::Data::ConfigTables>(
        [&]<class T>(T*) { SqlData::InitSqlData<T>(ConstKey::Config_data, Database::ReadOnly, config); });
}

void DataMgr::Together(const std::function<void()>& changes) {
    // Needed before the next line, which uses player without a test.
    if (!config || !player) InitData();
    player->Write(changes);
}

Project::Data::TongYong DataMgr::CommonData2(int id) {
    // An unknown id throws instead of giving an empty row, and CommonData passes that exception
    // on.
    if (auto row = Instance().GetSqlService<Project::Data::TongYong>().WhereID(id)) return *row;
    throw std::out_of_range("table TongYong has no row " + std::to_string(id));
}

void DataMgr::DeleteData() {
    // Closed before its files are deleted. The pointer stays set, so InitData would take this
    // closed database and not open a new one.
    if (player) player->Close();
    SqlData::DeleteFiles(ConstKey::Player_data);
    SafeFiles::DeleteSetAside(Storage::folder());
}

void DataMgr::Dispose() {
    if (player && player->isOpen()) {
        SaveFileStore::FinishFlush();  // first: its key comes from the player's first row
        SqlData::Close(*player);
    }
    if (config) config->Close();
    SaveThread::Finish();
}

DataMgr::~DataMgr() {
    // Comes before the clearing below, since its flush still needs the player's first row for the
    // key.
    Dispose();
    SaveFileStore::Clear();
    SqlData::tableDic.clear();
    PlayerInfo::Forget();
}
