/*
 * Builds the SQL for a table from the field descriptions of its row class and moves values between
 * row structs and statements. VisitColumn turns a described field into a typed reference, which
 * binding, reading and assigning share. Select, ReadRow, InsertRow and UpdateRow walk Columns() in
 * one order, so a value's position in the statement follows from its field's position there. Make
 * has to run before the first of these, because Columns() remembers what it found in the table.
 */
#include "framework/data/SqlService.h"

namespace Module {

// Calls visit with what stands in a column of a row.
template <class Visit>
static void VisitColumn(const Fields::Field& column, void* row, Visit visit) {
    // The place is an offset in bytes from the start of the row, so row must point to the very
    // class whose fields these are.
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

// ID is tested first: by its kind alone it would be a plain integer, not the key that SQLite uses
// as rowid. Both float and double end in the last case.
static std::string ColumnType(const Fields::Field& column) {
    if (std::string("ID") == column.name) return "integer primary key autoincrement not null";
    if (column.kind == &kindOf<std::string>) return "varchar";
    if (column.kind == &kindOf<int>) return "integer";
    return column.kind == &kindOf<int64_t> ? "bigint" : "float";
}

// What each column gives, with commas between.
template <class Tell>
static std::string Joined(std::span<const Fields::Field> columns, Tell tell) {
    // An empty text drops its column together with the comma. UpdateRow relies on this to leave
    // out the ID.
    std::string all;
    for (auto& column : columns)
        if (std::string one = tell(column); !one.empty()) all += (all.empty() ? "" : ", ") + one;
    return all;
}

static std::string Quoted(const Fields::Field& column) {
    return std::string("\"") + column.name + '"';
}

// A table without columns counts as missing and is created whole; otherwise only the lacking
// columns are added, so a second run finds nothing to do.
void SqlTable::Make(void* newRow) {
    auto present = connection->Columns(tableName);
    if (present.empty())
        return connection->Run(
            "CREATE TABLE \"" + tableName + "\" (" +
            Joined(fields.all(), [](auto& column) { return Quoted(column) + " " + ColumnType(column); }) +
            ")");
    if (connection->isHolding()) return;  // what is held in memory has to fit into the file later
    try {
        for (auto& column : fields.all()) {
            if (std::ranges::find(present, column.name) != present.end()) continue;
            // A DEFAULT can't take a bound parameter, so SQLite itself writes the value as a
            // literal: the text it's comes back as 'it''s', quotes included. Rows already in the
            // table then show that default.
            Statement literal(*connection, "SELECT quote(?)");
            VisitColumn(column, newRow, [&](auto& value) { literal.Bind(1, value); });
            std::string value;
            if (literal.Next()) literal.Read(0, value);
            connection->Run("ALTER TABLE \"" + tableName + "\" ADD COLUMN " + Quoted(column) + " " +
                            ColumnType(column) + " DEFAULT " + value);
        }
    } catch (const DiskFault& fault) {  // what is new is forgotten, all else is kept
        Log::Error(fault.what());
    }
}

// Fields that the table lacks are left out, so no statement built from this list names them, and a
// row that is read keeps the initial value of its struct there.
const std::vector<Fields::Field>& SqlTable::Columns() const {
    // Empty means not asked yet. A table without a known column throws below, so an empty list is
    // not taken for an answer.
    if (!columns.empty()) return columns;
    auto present = connection->Columns(tableName);
    for (auto& field : fields.all())
        if (std::ranges::find(present, field.name) != present.end()) columns.push_back(field);
    if (columns.empty()) throw std::runtime_error(dbName + " has no table " + tableName);
    return columns;
}

// The part up to the table name is built once; rest brings the condition or order with its leading
// space.
Statement& SqlTable::Select(const std::string& rest) const {
    if (selection.empty()) selection = "SELECT " + Joined(Columns(), Quoted) + " FROM \"" + tableName + '"';
    return connection->Prepare(selection + rest);
}

// Result columns count from 0, while the parameters bound below count from 1.
void SqlTable::ReadRow(const Statement& statement, void* row) const {
    int place = 0;
    for (auto& column : Columns()) {
        VisitColumn(column, row, [&](auto& value) { statement.Read(place, value); });
        place++;
    }
}

// Insert passes the row's own ID field as id, so it must be set before the columns are bound;
// otherwise the old ID would be written.
void SqlTable::InsertRow(void* row, int& id) {
    auto& statement = connection->Prepare("INSERT INTO \"" + tableName + "\" (" + Joined(Columns(), Quoted) +
                                          ") VALUES (" + Joined(Columns(), [](auto&) { return "?"; }) + ")");
    // The table is asked once, then counting goes on in memory: after 7 come 8 and 9. This holds
    // as long as new rows come through this object.
    if (lastId < 0) lastId = connection->LastId(tableName);
    id = ++lastId;
    int parameter = 0;
    for (auto& column : Columns())
        VisitColumn(column, row, [&](auto& value) { statement.Bind(++parameter, value); });
    connection->Change(statement);
}

// The ID is skipped both in the SET list and in the binding, and is bound last. With fields ID,
// station and level the text has three question marks: 1 is station, 2 is level, 3 is the ID to
// look for.
void SqlTable::UpdateRow(const void* row, int id) {
    auto isId = [](auto& column) { return std::string("ID") == column.name; };
    auto& statement = connection->Prepare(
        "UPDATE \"" + tableName + "\" SET " +
        Joined(Columns(), [&](auto& column) { return isId(column) ? "" : Quoted(column) + " = ?"; }) +
        " WHERE \"ID\" = ?");
    int parameter = 0;
    for (auto& column : Columns())
        if (!isId(column))
            VisitColumn(column, const_cast<void*>(row),
                        [&](auto& value) { statement.Bind(++parameter, value); });
    statement.Bind(++parameter, id);
    connection->Change(statement);
}

// The value is converted to the field's own type. Only the row in memory changes; the caller still
// has to write it back.
void SqlTable::SetColumn(void* row, const std::string& name, const Value& value) const {
    for (auto& column : fields.all())
        if (name == column.name)
            return VisitColumn(column, row,
                               [&](auto& held) { held = value.As<std::decay_t<decltype(held)>>(); });
    throw std::invalid_argument(tableName + " has no column " + name);
}

void SqlTable::Delete(const Condition& condition) {
    std::string sql = "DELETE FROM \"" + tableName + '"';
    if (condition.column.empty()) return connection->Change(connection->Prepare(sql));
    // The name becomes part of the SQL text and can't be bound, so only names of described fields
    // are let through. The value is bound.
    if (std::ranges::none_of(fields.all(), [&](auto& column) { return condition.column == column.name; }))
        throw std::invalid_argument(tableName + " has no column " + condition.column);
    auto& statement = connection->Prepare(sql + " WHERE \"" + condition.column + "\" = ?");
    statement.Bind(1, condition.value);
    connection->Change(statement);
}

}  // namespace Module
