#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Describe.h"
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

class ISqlService {
public:
    virtual ~ISqlService() = default;
};

// One table. Every read gives new rows: changing one changes nothing else until it is written back. Rows of
// the configuration are only read; those of the player's progress get their ID when they are inserted.
template <SqlRow T>
class SqlService : public ISqlService {
public:
    SqlService(std::string dbName, int flag, std::shared_ptr<Database> connection);

    const std::string& DbName() const { return dbName; }
    Database& database() const { return *connection; }

    std::vector<T> tableList() const;
    // Predicates look at the whole table, in its order; by ID alone, WhereID is much cheaper.
    template <class Predicate>
    std::optional<T> Where(Predicate predicate) const;
    template <class Predicate>
    std::vector<T> WhereList(Predicate predicate) const;
    std::optional<T> WhereID(int dataId) const;

    T& Insert(T& value);
    T Insert(T&& value) { return Insert(value); }
    void InsertAll(std::vector<T>& values);

    void Update(const T& row);
    void Update(const std::vector<T>& rows);
    // Changes one column of the first row that fits.
    template <class Predicate>
    void Update(Predicate predicate, const std::string& argName, const Value& value);
    // Changes several columns of all rows that fit.
    template <class Predicate>
    void UpdateAll(Predicate predicate, const std::vector<std::string>& argName,
                   const std::vector<Value>& value);

    void Delete(const Condition& condition);

private:
    template <class Visit>
    static void ForEachColumn(Visit visit) {
        ForEachField<T>(visit);
    }
    static void SetColumn(T& row, const std::string& name, const Value& value);
    // "SELECT …" of the columns that the table has: one from an older build may lack some, which keep their
    // defaults.
    const std::string& Selection() const;
    T ReadRow(const Statement& statement) const;

    std::string tableName = T::className, dbName;
    int lastId = -1;  // given to a row; not known yet
    std::shared_ptr<Database> connection;
    mutable std::string selection;
    mutable std::vector<int> places;  // of each field in the selection, or -1
};

namespace Detail {
template <class T>
std::string ColumnType(const std::string& name) {
    if (name == "ID") return "integer primary key autoincrement not null";
    if constexpr (std::is_same_v<T, std::string>)
        return "varchar";
    else if constexpr (std::is_floating_point_v<T>)
        return "float";
    else
        return sizeof(T) > 4 ? "bigint" : "integer";
}
template <class Pointer>
struct FieldOf;
template <class C, class F>
struct FieldOf<F C::*> {
    using Type = F;
};
}  // namespace Detail

template <SqlRow T>
SqlService<T>::SqlService(std::string dbName, int flag, std::shared_ptr<Database> connection)
    : dbName(std::move(dbName)), connection(std::move(connection)) {
    if (!(flag & Database::Create) || !this->connection->Columns(tableName).empty()) return;
    std::string columns;
    ForEachColumn([&](const char* name, auto pointer) {
        using Field = typename Detail::FieldOf<decltype(pointer)>::Type;
        columns +=
            std::string(columns.empty() ? "" : ", ") + '"' + name + "\" " + Detail::ColumnType<Field>(name);
    });
    this->connection->Run("CREATE TABLE \"" + tableName + "\" (" + columns + ")");
}

template <SqlRow T>
const std::string& SqlService<T>::Selection() const {
    if (!selection.empty()) return selection;
    auto present = connection->Columns(tableName);
    std::string columns;
    int next = 0;
    places.clear();
    ForEachColumn([&](const char* name, auto) {
        bool has = std::find(present.begin(), present.end(), name) != present.end();
        places.push_back(has ? next++ : -1);
        if (has) columns += std::string(columns.empty() ? "" : ", ") + '"' + name + '"';
    });
    if (columns.empty()) throw std::runtime_error(dbName + " has no table " + tableName);
    return selection = "SELECT " + columns + " FROM \"" + tableName + '"';
}

template <SqlRow T>
T SqlService<T>::ReadRow(const Statement& statement) const {
    T row;
    auto place = places.begin();
    ForEachColumn([&](const char*, auto pointer) {
        if (int column = *place++; column >= 0) statement.Read(column, row.*pointer);
    });
    return row;
}

template <SqlRow T>
std::vector<T> SqlService<T>::tableList() const {
    std::vector<T> rows;
    auto& statement = connection->Prepare(Selection() + " ORDER BY rowid");
    while (statement.Next()) rows.push_back(ReadRow(statement));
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
    auto& statement = connection->Prepare(Selection() + " WHERE \"ID\" = ? LIMIT 1");
    statement.Bind(1, dataId);
    std::optional<T> row;
    if (statement.Next()) row = ReadRow(statement);
    statement.Restart();
    return row;
}

template <SqlRow T>
T& SqlService<T>::Insert(T& value) {
    std::string columns, marks;
    ForEachColumn([&](const char* name, auto) {
        columns += std::string(columns.empty() ? "" : ", ") + '"' + name + '"';
        marks += marks.empty() ? "?" : ", ?";
    });
    auto& statement =
        connection->Prepare("INSERT INTO \"" + tableName + "\" (" + columns + ") VALUES (" + marks + ")");
    if (lastId < 0) lastId = connection->LastId(tableName);
    value.ID = ++lastId;
    int parameter = 0;
    ForEachColumn([&](const char*, auto pointer) { statement.Bind(++parameter, value.*pointer); });
    connection->Change(statement);
    return value;
}

template <SqlRow T>
void SqlService<T>::InsertAll(std::vector<T>& values) {
    connection->Write([&] {
        for (auto& value : values) Insert(value);
    });
}

template <SqlRow T>
void SqlService<T>::Update(const T& row) {
    std::string columns;
    ForEachColumn([&](const char* name, auto) {
        if (std::string("ID") != name)
            columns += std::string(columns.empty() ? "" : ", ") + '"' + name + "\" = ?";
    });
    auto& statement =
        connection->Prepare("UPDATE \"" + tableName + "\" SET " + columns + " WHERE \"ID\" = ?");
    int parameter = 0;
    ForEachColumn([&](const char* name, auto pointer) {
        if (std::string("ID") != name) statement.Bind(++parameter, row.*pointer);
    });
    statement.Bind(++parameter, row.ID);
    connection->Change(statement);
}

template <SqlRow T>
void SqlService<T>::Update(const std::vector<T>& rows) {
    if (rows.empty()) return;
    connection->Write([&] {
        for (auto& row : rows) Update(row);
    });
}

template <SqlRow T>
void SqlService<T>::SetColumn(T& row, const std::string& name, const Value& value) {
    bool found = false;
    ForEachColumn([&](const char* column, auto pointer) {
        if (name != column) return;
        row.*pointer = value.As<typename Detail::FieldOf<decltype(pointer)>::Type>();
        found = true;
    });
    if (!found) throw std::invalid_argument(std::string(T::className) + " has no column " + name);
}

template <SqlRow T>
template <class Predicate>
void SqlService<T>::Update(Predicate predicate, const std::string& argName, const Value& value) {
    auto row = Where(predicate);
    if (!row) return GameDebug::LogError("更新表出错");
    SetColumn(*row, argName, value);
    Update(*row);
}

template <SqlRow T>
template <class Predicate>
void SqlService<T>::UpdateAll(Predicate predicate, const std::vector<std::string>& argName,
                              const std::vector<Value>& value) {
    auto rows = WhereList(predicate);
    for (auto& row : rows)
        for (size_t i = 0; i < argName.size(); i++) SetColumn(row, argName[i], value.at(i));
    Update(rows);
}

template <SqlRow T>
void SqlService<T>::Delete(const Condition& condition) {
    std::string sql = "DELETE FROM \"" + tableName + '"';
    if (condition.column.empty()) return connection->Change(connection->Prepare(sql));
    bool known = false;
    ForEachColumn([&](const char* name, auto) { known |= condition.column == name; });
    if (!known) throw std::invalid_argument(tableName + " has no column " + condition.column);
    auto& statement = connection->Prepare(sql + " WHERE \"" + condition.column + "\" = ?");
    statement.Bind(1, condition.value);
    connection->Change(statement);
}

}  // namespace Module
