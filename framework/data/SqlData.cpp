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

static fs::path JournalOf(const fs::path& file) {
    return fs::path(file) += "-wal";
}

// The database's own journals: they belong to one state of the file and must not meet another.
static void DeleteJournals(const fs::path& file) {
    std::error_code ignored;
    for (const char* ending : {"-journal", "-wal", "-shm"}) fs::remove(fs::path(file) += ending, ignored);
    fs::remove(SafeFiles::Old(JournalOf(file)), ignored);
}

namespace {
struct Journal {
    std::string content;
    size_t sound = 0;        // so many bytes of it hold something
    bool isDamaged = false;  // SQLite goes on without a word from there, and a kill leaves no such place

    explicit Journal(const fs::path& file) {
        if (fs::exists(file)) content = Assets::ReadText(file);
        Check();
    }

private:
    uint32_t Number(size_t at, bool bigEndian = true) const {
        uint32_t value = 0;
        for (size_t i = 0; i < 4; i++) value = value << 8 | uint8_t(content[at + (bigEndian ? i : 3 - i)]);
        return value;
    }

    void Check() {
        constexpr size_t header = 32, frameHeader = 24;
        if (content.size() < header) {
            isDamaged = !content.empty();
            return;
        }
        bool bigEndian = Number(0) & 1;
        uint32_t first = 0, second = 0;
        auto add = [&](size_t from, size_t size) {
            for (size_t at = from; at < from + size; at += 8) {
                first += Number(at, bigEndian) + second;
                second += Number(at + 4, bigEndian) + first;
            }
        };
        auto fits = [&](size_t at) { return first == Number(at) && second == Number(at + 4); };
        add(0, 24);
        size_t page = Number(8);
        if (!fits(24) || !page) {  // zeros fit
            isDamaged = true;
            return;
        }
        for (sound = header; sound + frameHeader + page <= content.size(); sound += frameHeader + page) {
            if (Number(sound + 8) != Number(16) || Number(sound + 12) != Number(20))
                return;  // of an older journal
            add(sound, 8);
            add(sound + frameHeader, page);
            if (!fits(sound + 16)) {
                isDamaged = true;
                return;
            }
        }
    }
};
}  // namespace

// The journal of the last session, should there be one. While it is written it only grows: where its copy
// holds more, the journal has lost something.
static std::string SoundJournal(const fs::path& file) {
    Journal journal(JournalOf(file)), copy(SafeFiles::Old(JournalOf(file)));
    if (copy.sound > journal.sound) {
        fs::rename(SafeFiles::Old(JournalOf(file)), JournalOf(file));
        Log::Error("the journal of ", file.filename().string(),
                   " is damaged: it counts as it was at the last save");
        return copy.content;
    }
    if (journal.isDamaged)
        Log::Error("the journal of ", file.filename().string(), " is damaged: what came last may be lost");
    return journal.content;
}

void SqlData::SyncJournal(const fs::path& file) {
    SafeFiles::Sync(JournalOf(file));
}

void SqlData::KeepJournal(const fs::path& file) {
    try {
        // The game may write to it at this moment, and then the next save makes the copy.
        if (Journal journal(JournalOf(file)); journal.sound && !journal.isDamaged)
            SafeFiles::Keep(JournalOf(file), journal.content);
    } catch (const std::system_error&) {  // a full disk: the journal itself is still there
    }
}

static std::shared_ptr<Database> OpenProgress(const fs::path& file, int flag, const std::string& password) {
    for (auto& one : {file, JournalOf(file), SafeFiles::Old(JournalOf(file))})
        if (fs::is_directory(one)) SafeFiles::SetAside(one, "it is a folder");
    // Opening a damaged file can cost its journal, which continues the last copy, too.
    std::string journal = SoundJournal(file);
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
        SaveThread::Finish();
        std::error_code ignored;
        fs::remove(SafeFiles::Old(JournalOf(database.file())), ignored);
        // The file alone holds everything then, and the journal begins anew.
        database.Run("PRAGMA wal_checkpoint(TRUNCATE)");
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
        database.WriteHeld();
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
