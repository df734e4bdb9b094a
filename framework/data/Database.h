#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

#include "framework/data/SafeFiles.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Module {

// Every failure is a std::runtime_error that names the database and what it was asked. This one: the file
// itself is of no use. A DiskFault: it can't be used now.
struct DamagedDatabase : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// What stands in one column of one row. Texts and numbers convert into each other as the database sees fit.
using Cell = std::variant<std::monostate, int64_t, double, std::string>;

class Database;

// One prepared question or order, used again and again.
class Statement {
public:
    Statement(Database& database, const std::string& sql);
    ~Statement();
    Statement(const Statement&) = delete;

    // Parameters count from 1, columns from 0.
    void Bind(int parameter, int64_t value);
    void Bind(int parameter, int value) { Bind(parameter, int64_t(value)); }
    void Bind(int parameter, double value);
    void Bind(int parameter, float value) { Bind(parameter, double(value)); }
    void Bind(int parameter, const std::string& value);  // an empty text is stored as none
    void Bind(int parameter, const Cell& value);

    bool Next();               // false after the last row
    void Run();                // to its end
    std::string Text() const;  // with its values
    void Restart();

    void Read(int column, int& value) const;
    void Read(int column, int64_t& value) const;
    void Read(int column, float& value) const;
    void Read(int column, double& value) const;
    void Read(int column, std::string& value) const;

private:
    Database& database;
    sqlite3_stmt* statement = nullptr;
};

// One open, encrypted database file.
class Database {
public:
    enum Flags { ReadOnly = 1, ReadWrite = 2, Create = 4 };
    static constexpr const char* inMemory = ":memory:";  // in place of a file: gone when it closes

    // Also checks the whole file, so that damage shows here and not in the middle of the game.
    Database(const std::filesystem::path& file, int flags, const std::string& password);
    ~Database();
    Database(const Database&) = delete;

    const std::filesystem::path& file() const { return path; }
    bool isOpen() const { return connection != nullptr; }
    void Close();
    void Check();  // raises DamagedDatabase
    // What was written since the last checkpoint lies in a journal beside the file. Nothing shortens it but
    // this call, which who keeps copies of the file makes: the journal always continues the last copy.
    std::function<void()> onLongJournal;

    void Run(const std::string& sql);
    // The statement for this text; made at its first use, kept until the database closes.
    Statement& Prepare(const std::string& sql);
    std::vector<std::string> Columns(const std::string& table);  // none when there is no such table
    int LastId(const std::string& table);                        // that it ever gave a row

    // Changes of the player's progress that belong together: all of them are kept, or none. What the disk
    // doesn't take is held in memory, where everybody finds it, and goes to the disk with the next change
    // that it takes.
    void Write(const std::function<void()>& changes);
    // One order, alone or as a part of them.
    void Change(Statement& order);
    void WriteHeld();
    bool isHolding() const { return !held.empty(); }

private:
    friend class Statement;
    [[noreturn]] void Fail(const std::string& doing) const;
    bool isInTransaction() const;
    void OrHold(const std::function<void()>& doing);

    std::filesystem::path path;
    sqlite3* connection = nullptr;
    int journalPages = 0;
    bool isWriting = false;
    std::vector<std::string> made;  // the orders of the present Write, with their values
    std::vector<std::string> held;  // tables that are read and changed in memory
    std::unordered_map<std::string, std::unique_ptr<Statement>> statements;
};

}  // namespace Module
