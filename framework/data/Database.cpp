#include "framework/data/Database.h"

#define SQLITE_HAS_CODEC  // shows sqlite3_key
#include <sqlite3.h>

#include <algorithm>
#include <atomic>
#include <stdexcept>
#include <utility>

#include "engine/object/Log.h"
#include "framework/data/AboveData.h"
#include "framework/data/SaveThread.h"

namespace Module {

Statement::Statement(Database& database, const std::string& sql) : database(database) {
    if (!database.isOpen()) throw std::runtime_error(database.path.filename().string() + " is closed");
    if (sqlite3_prepare_v2(database.connection, sql.c_str(), int(sql.size()) + 1, &statement, nullptr) !=
        SQLITE_OK)
        database.Fail(sql);
}

Statement::~Statement() {
    sqlite3_finalize(statement);
}

void Statement::Bind(int parameter, int64_t value) {
    sqlite3_bind_int64(statement, parameter, value);
}
void Statement::Bind(int parameter, double value) {
    sqlite3_bind_double(statement, parameter, value);
}
void Statement::Bind(int parameter, const std::string& value) {
    if (value.empty())
        sqlite3_bind_null(statement, parameter);
    else
        sqlite3_bind_text(statement, parameter, value.data(), int(value.size()), SQLITE_TRANSIENT);
}
void Statement::Bind(int parameter, const Cell& value) {
    if (auto* whole = std::get_if<int64_t>(&value))
        Bind(parameter, *whole);
    else if (auto* number = std::get_if<double>(&value))
        Bind(parameter, *number);
    else if (auto* text = std::get_if<std::string>(&value))
        Bind(parameter, *text);
    else
        sqlite3_bind_null(statement, parameter);
}

bool Statement::Next() {
    int result = sqlite3_step(statement);
    if (result == SQLITE_ROW) return true;
    if (result == SQLITE_DONE) return false;
    std::string sql = sqlite3_sql(statement);
    Restart();
    database.Fail(sql);
}

void Statement::Run() {
    while (Next()) {
    }
    Restart();
}

std::string Statement::Text() const {
    std::unique_ptr<char, void (*)(void*)> text(sqlite3_expanded_sql(statement), sqlite3_free);
    if (!text) throw std::bad_alloc();
    return text.get();
}

void Statement::Restart() {
    sqlite3_reset(statement);
}

void Statement::Read(int column, int& value) const {
    value = sqlite3_column_int(statement, column);
}
void Statement::Read(int column, int64_t& value) const {
    value = sqlite3_column_int64(statement, column);
}
void Statement::Read(int column, float& value) const {
    value = float(sqlite3_column_double(statement, column));
}
void Statement::Read(int column, double& value) const {
    value = sqlite3_column_double(statement, column);
}
void Statement::Read(int column, std::string& value) const {
    auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    value.assign(text ? text : "", text ? size_t(sqlite3_column_bytes(statement, column)) : 0);
}

// In single quotes, for the few orders that take no parameters.
static std::string Quoted(const std::string& text) {
    std::string result = "'";
    for (char c : text) result += c == '\'' ? "''" : std::string(1, c);
    return result + "'";
}

// Commits that come while it waits for its turn go with it.
static void SyncSoon(const std::filesystem::path& journal) {
    static std::atomic<bool> isWaiting = false;
    if (isWaiting.exchange(true)) return;
    SaveThread::Run([journal] {
        isWaiting = false;
        SafeFiles::Sync(journal);
    });
}

Database::Database(const std::filesystem::path& file, int flags, const std::string& password) : path(file) {
    // By one thread alone: while newer libraries make themselves ready, they refuse the others their key.
    [[maybe_unused]] static const int ready = sqlite3_initialize();
    try {
        if (sqlite3_open_v2(path.c_str(), &connection, flags, nullptr) != SQLITE_OK) Fail("opening it");
        if (sqlite3_key(connection, password.data(), int(password.size())) != SQLITE_OK) Fail("its key");
        // As SQLCipher 3 writes it, also with later ones: progress outlives a new Debian, and goes back.
        Run("PRAGMA cipher_compatibility = 3");
        Run("PRAGMA locking_mode = EXCLUSIVE");  // the file is this game's alone: no lock is taken anew for
                                                 // each read
        if (flags & ReadWrite) {
            // A commit is safe from a kill at once, and from a power cut as soon as the saving thread comes
            // to it.
            Run("PRAGMA journal_mode = WAL");
            Run("PRAGMA synchronous = NORMAL");
            sqlite3_wal_hook(
                connection,
                [](void* self, sqlite3*, const char*, int pages) {
                    auto& database = *static_cast<Database*>(self);
                    database.journalPages = pages;
                    SyncSoon(std::filesystem::path(database.path) += "-wal");
                    return SQLITE_OK;
                },
                this);  // in place of checkpoints that come by themselves
        }
        Check();
    } catch (...) {
        Close();
        throw;
    }
}

Database::~Database() {
    Close();
}

void Database::Close() {
    statements.clear();
    sqlite3_close(connection);
    connection = nullptr;
}

void Database::Check() {
    Statement check(*this, "PRAGMA quick_check(1)");
    std::string result;
    if (check.Next()) check.Read(0, result);
    if (result != "ok") throw DamagedDatabase(path.filename().string() + " is damaged: " + result);
}

void Database::Run(const std::string& sql) {
    Statement(*this, sql).Run();
}

Statement& Database::Prepare(const std::string& sql) {
    auto& statement = statements[sql];
    if (!statement) statement = std::make_unique<Statement>(*this, sql);
    return *statement;
}

std::vector<std::string> Database::Columns(const std::string& table) {
    Statement list(*this, "PRAGMA table_info(" + Quoted(table) + ")");
    std::vector<std::string> columns;
    while (list.Next()) list.Read(1, columns.emplace_back());
    return columns;
}

int Database::LastId(const std::string& table) {
    int last = 0;
    Statement highest(*this, "SELECT max(\"ID\") FROM \"" + table + '"');
    if (highest.Next()) highest.Read(0, last);
    if (Columns("sqlite_sequence").empty()) return last;
    int given = 0;
    Statement sequence(*this, "SELECT seq FROM sqlite_sequence WHERE name = ?");
    sequence.Bind(1, table);
    if (sequence.Next()) sequence.Read(0, given);
    return std::max(last, given);
}

bool Database::isInTransaction() const {
    return isOpen() && !sqlite3_get_autocommit(connection);
}

void Database::Write(const std::function<void()>& changes) {
    if (std::exchange(isWriting, true)) return changes();  // a part of larger ones
    std::shared_ptr<void> end(nullptr, [this](void*) { isWriting = false; });
    made.clear();
    try {
        OrHold([this] { Run(isHolding() ? "BEGIN" : "BEGIN IMMEDIATE"); });
        changes();
        while (isInTransaction()) OrHold([this] { Run("COMMIT"); });
    } catch (...) {
        if (isInTransaction()) Run("ROLLBACK");
        throw;
    }
    WriteHeld();
    constexpr int many = 500;
    if (!isHolding() && journalPages > many && onLongJournal) onLongJournal();
}

void Database::Change(Statement& order) {
    Write([&] {
        made.push_back(order.Text());
        OrHold([&] { order.Run(); });
    });
}

// When the disk refuses, all tables are copied into memory, where they hide those of the file, and what the
// present Write had done is done again there.
void Database::OrHold(const std::function<void()>& doing) {
    try {
        doing();
    } catch (const DiskFault& fault) {
        if (isHolding()) throw;
        Engine::Log::Error("not saved yet: ", fault.what());
        if (isInTransaction()) Run("ROLLBACK");
        Run("PRAGMA temp_store = MEMORY");
        Statement tables(
            *this, "SELECT name FROM main.sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite_%'");
        while (tables.Next()) tables.Read(0, held.emplace_back());
        for (auto& table : held)
            Run("CREATE TEMP TABLE \"" + table + "\" AS SELECT * FROM main.\"" + table + '"');
        Run("BEGIN");
        for (auto& order : made) Run(order);
        AboveData::tellNotSaved();
    }
}

void Database::WriteHeld() {
    if (!isHolding() || isInTransaction()) return;
    try {
        Run("BEGIN IMMEDIATE");
        for (auto& table : held) {
            Run("DELETE FROM main.\"" + table + '"');
            Run("INSERT INTO main.\"" + table + "\" SELECT * FROM temp.\"" + table + '"');
        }
        Run("COMMIT");
    } catch (const DiskFault&) {  // it waits for the next chance
        if (isInTransaction()) Run("ROLLBACK");
        return;
    }
    for (auto& table : std::exchange(held, {})) Run("DROP TABLE temp.\"" + table + '"');
}

void Database::Fail(const std::string& doing) const {
    std::string what = path.filename().string() + ", " + doing + ": " +
                       (connection ? sqlite3_errmsg(connection) : "no memory");
    int code = connection ? sqlite3_errcode(connection) & 0xFF : SQLITE_NOMEM;
    if (code == SQLITE_NOTADB || code == SQLITE_CORRUPT) throw DamagedDatabase(what);
    for (int fault : {SQLITE_FULL, SQLITE_IOERR, SQLITE_BUSY, SQLITE_LOCKED, SQLITE_CANTOPEN, SQLITE_READONLY,
                      SQLITE_PERM})
        if (code == fault) throw DiskFault(what);
    throw std::runtime_error(what);
}

}  // namespace Module
