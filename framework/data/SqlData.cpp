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

static fs::path JournalOf(const fs::path& file) {
    return fs::path(file) += "-wal";
}

// SQLite goes on without a word when a part of the journal doesn't fit its checksum. A kill leaves none such.
static bool IsSound(const std::string& journal) {
    constexpr size_t header = 32, frameHeader = 24;
    if (journal.size() < header) return journal.empty();
    auto number = [&](size_t at, bool bigEndian = true) {
        uint32_t value = 0;
        for (size_t i = 0; i < 4; i++) value = value << 8 | uint8_t(journal[at + (bigEndian ? i : 3 - i)]);
        return value;
    };
    bool bigEndian = number(0) & 1;
    uint32_t first = 0, second = 0;
    auto add = [&](size_t from, size_t size) {
        for (size_t at = from; at < from + size; at += 8) {
            first += number(at, bigEndian) + second;
            second += number(at + 4, bigEndian) + first;
        }
    };
    auto fits = [&](size_t at) { return first == number(at) && second == number(at + 4); };
    add(0, 24);
    if (!fits(24)) return false;
    size_t page = number(8);
    for (size_t at = header; at + frameHeader + page <= journal.size(); at += frameHeader + page) {
        if (number(at + 8) != number(16) || number(at + 12) != number(20)) break;  // of an older journal
        add(at, 8);
        add(at + frameHeader, page);
        if (!fits(at + 16)) return false;
    }
    return true;
}

static std::shared_ptr<Database> OpenProgress(const fs::path& file, int flag, const std::string& password) {
    // Opening a damaged file can cost its journal, which continues the last copy, too.
    std::string journal;
    if (fs::exists(JournalOf(file))) journal = Assets::ReadText(JournalOf(file));
    if (!IsSound(journal))
        Log::Error("the journal of ", file.filename().string(), " is damaged: what came last may be lost");
    if (fs::exists(file)) {
        try {
            if (fs::file_size(file) == 0)
                throw DamagedDatabase("it is empty");  // which would pass for a new one
            return std::make_shared<Database>(file, flag & ~Database::Create, password);
        } catch (const DamagedDatabase& fault) {
            SafeFiles::SetAside(file, fault.what());
        }
    }
    std::shared_ptr<Database> found;
    SafeFiles::Read(file, [&](const std::string& lastCopy) {
        for (auto& continued : {journal, std::string()}) {
            DeleteJournals(file);
            if (!continued.empty()) SafeFiles::Write({{JournalOf(file), continued}});
            SafeFiles::Write({{file, lastCopy}});
            try {
                found = std::make_shared<Database>(file, flag, password);
                return;
            } catch (const DamagedDatabase&) {
                fs::remove(file);
                if (continued.empty()) throw;
            }
        }
    });
    if (found) return found;
    DeleteJournals(file);
    SafeFiles::Write({{file, Assets::ReadText(Packaged(file.filename()))}});
    return std::make_shared<Database>(file, flag, password);
}

void SqlData::KeepState(Database& database) {
    if (database.file() == Database::inMemory) return;
    try {
        // The file alone holds everything then, and the journal begins anew only with the next change.
        database.Run("PRAGMA wal_checkpoint(FULL)");
        SafeFiles::Keep(database.file(), Assets::ReadText(database.file()));
    } catch (const std::exception& fault) {
        Log::Error("no copy was made of ", database.file().filename().string(), ": ", fault.what());
    }
}

std::shared_ptr<Database> SqlData::GetSqlConnection(const std::string& dbName, const std::string& password,
                                                    int flag) {
    if (!(flag & Database::ReadWrite)) return std::make_shared<Database>(Packaged(dbName), flag, password);
    auto database = OpenProgress(Storage::folder() / dbName, flag, password);
    KeepState(*database);
    database->onLongJournal = [database = database.get()] { KeepState(*database); };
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
