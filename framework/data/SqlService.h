#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Fields.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/values/Value.h"
#include "framework/data/Database.h"

namespace Module {

// A row class is a plain, described struct: its name is the table's, its fields are the columns, and every
// one has an int field ID.
template <class T>
concept SqlRow = isDescribed<T> && std::is_same_v<decltype(T::ID), int>;

// Which rows to delete: Column("station") == 2, or Condition::All().
struct Condition {
    std::string column;  // empty: all rows
    Cell value;
    static Condition All() { return {}; }
};
struct Column {
    std::string name;
    explicit Column(std::string name) : name(std::move(name)) {}
    Condition operator==(int value) const { return {name, int64_t(value)}; }
    Condition operator==(const std::string& value) const { return {name, value}; }
};

// What a table does for rows of any class.
class SqlTable {
public:
    SqlTable(const char* name, const Fields& fields, std::string dbName, std::shared_ptr<Database> connection)
        : tableName(name), dbName(std::move(dbName)), fields(fields), connection(std::move(connection)) {}
    virtual ~SqlTable() = default;

    const std::string& DbName() const { return dbName; }
    Database& database() const { return *connection; }
    void Delete(const Condition& condition);

protected:
    // Makes the table, or adds what one of an older build lacks, whose rows then have it as in a new row.
    void Make(void* newRow);
    Statement& Select(const std::string& rest) const;  // what ReadRow fills
    void ReadRow(const Statement& statement, void* row) const;
    void InsertRow(void* row, int& id);
    void UpdateRow(const void* row, int id);
    void SetColumn(void* row, const std::string& name, const Value& value) const;

private:
    const std::vector<Fields::Field>& Columns() const;

    std::string tableName, dbName;
    const Fields& fields;
    int lastId = -1;  // given to a row; not known yet
    std::shared_ptr<Database> connection;
    mutable std::vector<Fields::Field> columns;  // fields that the table has; known at the first use
    mutable std::string selection;
};

// One table. Every read gives new rows: changing one changes nothing else until it is written back. Rows of
// the configuration are only read; those of the player's progress get their ID when they are inserted.
template <SqlRow T>
class SqlService : public SqlTable {
public:
    SqlService(std::string dbName, int flag, std::shared_ptr<Database> connection)
        : SqlTable(T::className, FieldsOf<T>(), std::move(dbName), std::move(connection)) {
        T newRow;
        if (flag & Database::Create) Make(&newRow);
    }

    std::vector<T> tableList() const;
    // Predicates look at the whole table, in its order; by ID alone, WhereID is much cheaper.
    template <class Predicate>
    std::optional<T> Where(Predicate predicate) const;
    template <class Predicate>
    std::vector<T> WhereList(Predicate predicate) const;
    std::optional<T> WhereID(int dataId) const;

    T& Insert(T& value) {
        InsertRow(&value, value.ID);
        return value;
    }
    T Insert(T&& value) { return Insert(value); }
    void InsertAll(std::vector<T>& values);

    void Update(const T& row) { UpdateRow(&row, row.ID); }
    void Update(const std::vector<T>& rows);
    // Changes one column of the first row that fits.
    template <class Predicate>
    void Update(Predicate predicate, const std::string& argName, const Value& value);
    // Changes several columns of all rows that fit.
    template <class Predicate>
    void UpdateAll(Predicate predicate, const std::vector<std::string>& argName,
                   const std::vector<Value>& value);
};

template <SqlRow T>
std::vector<T> SqlService<T>::tableList() const {
    std::vector<T> rows;
    auto& statement = Select(" ORDER BY rowid");
    while (statement.Next()) ReadRow(statement, &rows.emplace_back());
    statement.Restart();
    return rows;
}

template <SqlRow T>
template <class Predicate>
std::optional<T> SqlService<T>::Where(Predicate predicate) const {
    for (auto& row : tableList())
        if (predicate(std::as_const(row))) return std::move(row);
    return {};
}

template <SqlRow T>
template <class Predicate>
std::vector<T> SqlService<T>::WhereList(Predicate predicate) const {
    auto rows = tableList();
    std::erase_if(rows, [&](const T& row) { return !predicate(row); });
    return rows;
}

template <SqlRow T>
std::optional<T> SqlService<T>::WhereID(int dataId) const {
    auto& statement = Select(" WHERE \"ID\" = ? LIMIT 1");
    statement.Bind(1, dataId);
    std::optional<T> row;
    if (statement.Next()) ReadRow(statement, &row.emplace());
    statement.Restart();
    return row;
}

template <SqlRow T>
void SqlService<T>::InsertAll(std::vector<T>& values) {
    database().Write([&] {
        for (auto& value : values) Insert(value);
    });
}

template <SqlRow T>
void SqlService<T>::Update(const std::vector<T>& rows) {
    if (rows.empty()) return;
    database().Write([&] {
        for (auto& row : rows) Update(row);
    });
}

template <SqlRow T>
template <class Predicate>
void SqlService<T>::Update(Predicate predicate, const std::string& argName, const Value& value) {
    auto row = Where(predicate);
    if (!row) return GameDebug::LogError("更新表出错");
    SetColumn(&*row, argName, value);
    Update(*row);
}

template <SqlRow T>
template <class Predicate>
void SqlService<T>::UpdateAll(Predicate predicate, const std::vector<std::string>& argName,
                              const std::vector<Value>& value) {
    auto rows = WhereList(predicate);
    for (auto& row : rows)
        for (size_t i = 0; i < argName.size(); i++) SetColumn(&row, argName[i], value.at(i));
    Update(rows);
}

}  // namespace Module
