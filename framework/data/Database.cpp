#include "framework/data/Database.h"

#define SQLITE_HAS_CODEC  // shows sqlite3_key
#include <sqlite3.h>

#include <stdexcept>

#include "engine/object/Log.h"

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

Database::Database(const std::filesystem::path& file, int flags, const std::string& password) : path(file) {
    try {
        if (sqlite3_open_v2(path.c_str(), &connection, flags, nullptr) != SQLITE_OK) Fail("opening it");
        if (sqlite3_key(connection, password.data(), int(password.size())) != SQLITE_OK) Fail("its key");
        Run("PRAGMA locking_mode = EXCLUSIVE");  // the file is this game's alone: no lock is taken anew for
                                                 // each read
        if (flags & ReadWrite) {
            // A commit is safe from a kill at once, and from a power cut with the next save of the level.
            Run("PRAGMA journal_mode = WAL");
            Run("PRAGMA synchronous = NORMAL");
            sqlite3_wal_hook(
                connection,
                [](void* self, sqlite3*, const char*, int pages) {
                    static_cast<Database*>(self)->journalPages = pages;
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

int64_t Database::lastKey() const {
    return sqlite3_last_insert_rowid(connection);
}

void Database::Transaction(const std::function<void()>& changes) {
    if (isOpen() && !sqlite3_get_autocommit(connection)) return changes();  // part of a larger one
    Run("BEGIN IMMEDIATE");
    try {
        changes();
        Run("COMMIT");
    } catch (...) {
        if (!sqlite3_get_autocommit(connection)) Run("ROLLBACK");
        throw;
    }
}

void Database::Write(const std::function<void()>& changes) {
    bool isPart = isOpen() && !sqlite3_get_autocommit(connection);  // of a change that fails as a whole
    if (isPart) return changes();
    try {
        changes();
        constexpr int many = 500;
        if (journalPages > many && onLongJournal) onLongJournal();
    } catch (const DiskFault& fault) {
        Engine::Log::Error("not saved: ", fault.what());
    }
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
