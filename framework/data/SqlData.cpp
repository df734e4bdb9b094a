#include "framework/data/SqlData.h"

#include "engine/asset/Assets.h"
#include "engine/platform/Storage.h"
#include "framework/data/SafeFiles.h"
#include "framework/data/SaveThread.h"

namespace Module {
namespace fs = std::filesystem;

static fs::path Packaged(const std::string& dbName) {
    fs::path file = Assets::Find("DbData/" + dbName);
    if (file.empty()) throw std::runtime_error("the game's files lack DbData/" + dbName);
    return file;
}

// The database's own journals: they belong to one state of the file and must not meet another.
static void DeleteJournals(const fs::path& file) {
    std::error_code ignored;
    for (const char* ending : {"-journal", "-wal", "-shm"}) fs::remove(fs::path(file) += ending, ignored);
}

static std::shared_ptr<Database> OpenProgress(const fs::path& file, int flag, const std::string& password) {
    if (fs::exists(file)) {
        try {
            if (fs::file_size(file) == 0)
                throw DamagedDatabase("it is empty");  // which would pass for a new one
            return std::make_shared<Database>(file, flag & ~Database::Create, password);
        } catch (const DamagedDatabase& fault) {
            SafeFiles::SetAside(file, fault.what());
        }
    }
    DeleteJournals(file);
    std::shared_ptr<Database> found;
    SafeFiles::Read(file, [&](const std::string& lastGood) {
        SafeFiles::Write({{file, lastGood}});
        found = std::make_shared<Database>(file, flag, password);
    });
    if (found) return found;
    SafeFiles::Write({{file, Assets::ReadText(Packaged(file.filename()))}});
    return std::make_shared<Database>(file, flag, password);
}

static void KeepState(Database& database) {
    if (database.file() == Database::inMemory) return;
    database.Run("PRAGMA wal_checkpoint(TRUNCATE)");  // now the file alone holds everything
    SaveThread::Run([file = database.file(), state = Assets::ReadText(database.file())] {
        SafeFiles::Keep(file, state);
    });
}

std::shared_ptr<Database> SqlData::GetSqlConnection(const std::string& dbName, const std::string& password,
                                                    int flag) {
    if (!(flag & Database::ReadWrite)) return std::make_shared<Database>(Packaged(dbName), flag, password);
    auto database = OpenProgress(Storage::folder() / dbName, flag, password);
    KeepState(*database);
    return database;
}

void SqlData::Close(Database& database) {
    try {
        database.Check();
        KeepState(database);
    } catch (const std::exception& fault) {
        Log::Error(fault.what());
    }
    database.Close();
}

void SqlData::DeleteFiles(const std::string& dbName) {
    SaveThread::Finish();
    DeleteJournals(Storage::folder() / dbName);
    SafeFiles::Delete(Storage::folder() / dbName);
}

}  // namespace Module
