// Makes the game's databases from the tables that people edit:
//   tables <content> <folder for the databases>
// Faults are told by file, line and column, and nothing is made then.

#include <charconv>
#include <cstdio>

#include "BuildSettings.h"
#include "Rules.h"
#include "framework/data/SqlService.h"
#include "game/data/Tables.h"

using namespace Module;
namespace fs = std::filesystem;

// Reads the config tables into typed rows, has them checked, and writes them to a new database
// only if no table has a fault. For each type in ConfigTables, main keeps its TableFile for
// CheckRules and a function that holds the finished rows for Store. ReadRows and Store both go
// through the fields with ForEachField, so a struct's fields decide the columns and their order.
// Reading must be over before the faults are added up, and that sum comes before the first change
// on disk.
static bool Read(const std::string& text, std::string& value) {
    value = text;
    return true;
}
template <class Number>
static bool Read(const std::string& text, Number& value) {
    // An empty cell leaves the field at its default. Otherwise the whole text must be read: "1.5"
    // for a whole number stops at the point and is refused.
    if (text.empty()) return true;
    auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), value);
    return fault == std::errc() && end == text.data() + text.size();
}

template <class T>
static std::vector<T> ReadRows(TableFile& table) {
    for (auto& column : table.columns()) {
        bool known = false;
        Engine::ForEachField<T>([&](const char* name, auto) { known |= column.text == name; });
        if (!known) table.Fault(column, table.name() + " has no column \"" + column.text + "\"");
        // Find gives the first column of that name, so a second one has another address.
        if (table.Find(table.columns(), column.text) != &column)
            table.Fault(column, "the column \"" + column.text + "\" is there already");
    }
    std::vector<T> rows;
    for (auto& row : table.rows()) {
        T& value = rows.emplace_back();
        Engine::ForEachField<T>([&](const char* name, auto pointer) {
            auto* cell = table.Find(row, name);
            if (!cell || Read(cell->text, value.*pointer)) return;
            constexpr bool whole = std::is_integral_v<std::decay_t<decltype(value.*pointer)>>;
            table.Fault(*cell, std::string(name) + " is a " + (whole ? "whole " : "") + "number, not \"" +
                                   cell->text + "\"");
        });
        // This catches an empty ID, a written 0 and a table without the column, as all of them
        // leave 0.
        if (value.ID == 0) table.Fault(row[0], "a row needs an ID");
    }
    return rows;
}

// ID is a plain column here, so that rows keep their order; an index finds them.
template <class T>
static void Store(Database& database, const std::vector<T>& rows) {
    std::string table = T::className, columns, marks;
    // Column names, marks and the values bound below must come in the same order, because the
    // INSERT names no columns. Two fields, ID and min, give "?, ?" and are bound as 1 and 2.
    Engine::ForEachField<T>([&](const char* name, auto pointer) {
        using Field = std::decay_t<decltype(std::declval<T&>().*pointer)>;
        const char* kind = std::is_same_v<Field, std::string> ? " varchar"
                           : std::is_integral_v<Field>        ? " integer"
                                                              : " float";
        columns += std::string(columns.empty() ? "" : ", ") + '"' + name + '"' + kind;
        marks += marks.empty() ? "?" : ", ?";
    });
    database.Run("CREATE TABLE \"" + table + "\" (" + columns + ")");
    database.Run("CREATE UNIQUE INDEX \"" + table + "_ID\" ON \"" + table + "\" (\"ID\")");
    for (auto& row : rows) {
        auto& insert = database.Prepare("INSERT INTO \"" + table + "\" VALUES (" + marks + ")");
        int parameter = 0;
        Engine::ForEachField<T>([&](const char*, auto pointer) { insert.Bind(++parameter, row.*pointer); });
        insert.Run();
    }
}

static void Make(const fs::path& file, const std::function<void(Database&)>& fill) {
    // The work is done beside the real file, which stays as it was if anything throws before the
    // rename. What an earlier run left under this name is removed first, or its tables would still
    // be there.
    fs::path unfinished = fs::path(file) += ".new";
    fs::remove(unfinished);
    {
        // The block ends the database's life before the file is renamed.
        Database database(unfinished, Database::ReadWrite | Database::Create,
                          BuildSettings::databasePassword);
        database.Run("PRAGMA journal_mode = DELETE");
        // One transaction for all rows spares SQLite a commit for each INSERT.
        database.Run("BEGIN");
        fill(database);
        database.Run("COMMIT");
    }
    fs::rename(unfinished, file);
}

int main(int count, char** words) {
    if (count != 3) {
        std::fprintf(stderr, "tables <content> <folder for the databases>\n");
        return 2;
    }
    fs::path from = fs::path(words[1]) / "tables", to = words[2];
    try {
        Tables tables;
        std::vector<std::function<void(Database&)>> stores;
        int faults = 0;
        Project::Data::ForEachTable<Project::Data::ConfigTables>([&]<class T>(T*) {
            auto& table =
                tables.try_emplace(T::className, from / (std::string(T::className) + ".table")).first->second;
            // ReadRows runs now, while the function is made, and not when it is called, so its
            // faults are counted before the sum below. The function owns its rows.
            stores.push_back([rows = ReadRows<T>(table)](Database& database) { Store(database, rows); });
        });
        TableFile texts(from / "Texts.table");
        CheckRules(tables, texts, words[1]);
        for (auto& [name, table] : tables) faults += table.faults();
        if (faults + texts.faults()) return 1;

        fs::create_directories(to);
        Make(to / "Config.db", [&](Database& database) {
            for (auto& store : stores) store(database);
        });
        Make(to / "Data.db", [](Database& database) {
            database.Run("PRAGMA user_version = 1");
        });  // its tables come when it is used
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "tables: %s\n", fault.what());
        return 1;
    }
    return 0;
}
