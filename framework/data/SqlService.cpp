#include "framework/data/SqlService.h"

namespace Module {

// Calls visit with what stands in a column of a row.
template <class Visit>
static void VisitColumn(const Fields::Field& column, void* row, Visit visit) {
    char* value = static_cast<char*>(row) + column.place;
    if (column.kind == &kindOf<int>)
        visit(*reinterpret_cast<int*>(value));
    else if (column.kind == &kindOf<int64_t>)
        visit(*reinterpret_cast<int64_t*>(value));
    else if (column.kind == &kindOf<float>)
        visit(*reinterpret_cast<float*>(value));
    else if (column.kind == &kindOf<double>)
        visit(*reinterpret_cast<double*>(value));
    else if (column.kind == &kindOf<std::string>)
        visit(*reinterpret_cast<std::string*>(value));
    else
        throw std::logic_error(std::string("no table can hold the type of ") + column.name);
}

static std::string ColumnType(const Fields::Field& column) {
    if (std::string("ID") == column.name) return "integer primary key autoincrement not null";
    if (column.kind == &kindOf<std::string>) return "varchar";
    if (column.kind == &kindOf<int>) return "integer";
    return column.kind == &kindOf<int64_t> ? "bigint" : "float";
}

// What each column gives, with commas between.
template <class Tell>
static std::string Joined(std::span<const Fields::Field> columns, Tell tell) {
    std::string all;
    for (auto& column : columns)
        if (std::string one = tell(column); !one.empty()) all += (all.empty() ? "" : ", ") + one;
    return all;
}

static std::string Quoted(const Fields::Field& column) {
    return std::string("\"") + column.name + '"';
}

SqlTable::SqlTable(const char* name, const Fields& columns, std::string dbName, int flag,
                   std::shared_ptr<Database> connection)
    : tableName(name), dbName(std::move(dbName)), columns(columns), connection(std::move(connection)) {
    if (!(flag & Database::Create) || !this->connection->Columns(tableName).empty()) return;
    this->connection->Run(
        "CREATE TABLE \"" + tableName + "\" (" +
        Joined(columns.all(), [](auto& column) { return Quoted(column) + " " + ColumnType(column); }) + ")");
}

// "SELECT …" of the columns that the table has: one from an older build may lack some, which keep their
// defaults.
const std::string& SqlTable::Selection() const {
    if (!selection.empty()) return selection;
    auto present = connection->Columns(tableName);
    int next = 0;
    places.clear();
    std::string chosen = Joined(columns.all(), [&](auto& column) {
        bool has = std::find(present.begin(), present.end(), column.name) != present.end();
        places.push_back(has ? next++ : -1);
        return has ? Quoted(column) : "";
    });
    if (chosen.empty()) throw std::runtime_error(dbName + " has no table " + tableName);
    return selection = "SELECT " + chosen + " FROM \"" + tableName + '"';
}

Statement& SqlTable::Select(const std::string& rest) const {
    return connection->Prepare(Selection() + rest);
}

void SqlTable::ReadRow(const Statement& statement, void* row) const {
    auto place = places.begin();
    for (auto& column : columns.all())
        if (int at = *place++; at >= 0)
            VisitColumn(column, row, [&](auto& value) { statement.Read(at, value); });
}

void SqlTable::InsertRow(void* row, int& id) {
    auto& statement =
        connection->Prepare("INSERT INTO \"" + tableName + "\" (" + Joined(columns.all(), Quoted) +
                            ") VALUES (" + Joined(columns.all(), [](auto&) { return "?"; }) + ")");
    if (lastId < 0) lastId = connection->LastId(tableName);
    id = ++lastId;
    int parameter = 0;
    for (auto& column : columns.all())
        VisitColumn(column, row, [&](auto& value) { statement.Bind(++parameter, value); });
    connection->Change(statement);
}

void SqlTable::UpdateRow(const void* row, int id) {
    auto isId = [](auto& column) { return std::string("ID") == column.name; };
    auto& statement = connection->Prepare(
        "UPDATE \"" + tableName + "\" SET " +
        Joined(columns.all(), [&](auto& column) { return isId(column) ? "" : Quoted(column) + " = ?"; }) +
        " WHERE \"ID\" = ?");
    int parameter = 0;
    for (auto& column : columns.all())
        if (!isId(column))
            VisitColumn(column, const_cast<void*>(row),
                        [&](auto& value) { statement.Bind(++parameter, value); });
    statement.Bind(++parameter, id);
    connection->Change(statement);
}

void SqlTable::SetColumn(void* row, const std::string& name, const Value& value) const {
    for (auto& column : columns.all())
        if (name == column.name)
            return VisitColumn(column, row,
                               [&](auto& held) { held = value.As<std::decay_t<decltype(held)>>(); });
    throw std::invalid_argument(tableName + " has no column " + name);
}

void SqlTable::Delete(const Condition& condition) {
    std::string sql = "DELETE FROM \"" + tableName + '"';
    if (condition.column.empty()) return connection->Change(connection->Prepare(sql));
    if (std::ranges::none_of(columns.all(), [&](auto& column) { return condition.column == column.name; }))
        throw std::invalid_argument(tableName + " has no column " + condition.column);
    auto& statement = connection->Prepare(sql + " WHERE \"" + condition.column + "\" = ?");
    statement.Bind(1, condition.value);
    connection->Change(statement);
}

}  // namespace Module
