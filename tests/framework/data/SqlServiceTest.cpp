#include <gtest/gtest.h>

#include <filesystem>

#include "../../TestFolder.h"
#include "engine/math/Random.h"
#include "framework/data/SqlService.h"

using namespace Module;
namespace fs = std::filesystem;

namespace {
// The table takes the bare name of the struct, and ID is the key that the table numbers itself.
struct Lantern {
    int ID = 0;
    std::string name;
    int64_t lit = 0;
    float glow = 0;
    LAMPLIT_DESCRIBE(Lantern, (), ID, name, lit, glow)
};
}  // namespace

namespace NewerBuild {
// Has the same bare name as the struct above and so opens the same table with four more columns.
// The defaults must reach rows that are already there; the apostrophe in owner checks that such a
// default is quoted properly.
struct Lantern {
    int ID = 0;
    std::string name;
    int64_t lit = 0;
    float glow = 0;
    int wicks = 3;
    float oil = 0.1f;
    std::string owner = "the widow's", guest;
    LAMPLIT_DESCRIBE(Lantern, (), ID, name, lit, glow, wicks, oil, owner, guest)
};
}  // namespace NewerBuild

class Tables : public testing::Test {
protected:
    static constexpr int flags = Database::ReadWrite | Database::Create;
    // Each call opens a new connection to the same file, so a second one sees just what the first
    // has written there.
    std::shared_ptr<Database> Open(const std::string& password = "word", int how = flags) {
        return std::make_shared<Database>(folder / "test.db", how, password);
    }
    const TestFolder folder;
};

TEST_F(Tables, ReadWriteAndDeleteRows) {
    SqlService<Lantern> table("test.db", flags, Open());
    // 1 << 40 needs more than 32 bits, and 0.1f has to come back as exactly the same float.
    EXPECT_EQ(table.Insert({.ID = 99, .name = "gate", .lit = 1ll << 40, .glow = 0.1f}).ID,
              1);  // the table gives the ID
    // The second name would end the statement if it were pasted into the SQL; it must be stored as
    // plain text.
    std::vector<Lantern> more = {{.name = "井"}, {.name = "x'); DROP TABLE Lantern; --"}, {}};
    table.InsertAll(more);
    // InsertAll writes the new IDs back into the given rows: 2, 3 and 4 after the 1 above.
    EXPECT_EQ(more[1].ID, 3);
    auto rows = table.tableList();
    ASSERT_EQ(rows.size(), 4u);
    EXPECT_EQ(rows[0].lit, 1ll << 40);
    EXPECT_EQ(rows[0].glow, 0.1f);
    EXPECT_EQ(rows[2].name, more[1].name);
    // The list holds copies, so changing them doesn't touch the table.
    rows[0].name = "changed in memory only";
    EXPECT_EQ(table.WhereID(1)->name, "gate");
    EXPECT_FALSE(table.WhereID(7));

    table.Update([](const Lantern& row) { return row.name == "井"; }, "lit", 5);
    EXPECT_EQ(table.WhereID(2)->lit, 5);
    // Columns and values belong together by position. Rows 3 and 4 match, which the count of 2
    // below confirms.
    table.UpdateAll([](const Lantern& row) { return row.ID > 2; }, {"name", "glow"}, {"stage", 2});
    EXPECT_EQ(table.WhereList([](const Lantern& row) { return row.name == "stage" && row.glow == 2; }).size(),
              2u);
    // A column name becomes part of the statement, unlike a value, so a name the struct doesn't
    // have must be refused.
    EXPECT_ANY_THROW(table.Update([](auto&) { return true; }, "ID\" = 1; --", 1));

    table.Delete(Column("name") == "stage");
    EXPECT_EQ(table.tableList().size(), 2u);
    EXPECT_ANY_THROW(table.Delete(Column("1=1; --") == 1));
    table.Delete(Condition::All());
    EXPECT_TRUE(table.tableList().empty());
}

TEST_F(Tables, AnUpdateWithoutARowIsLogged) {
    SqlService<Lantern> table("test.db", flags, Open());
    std::vector<std::string> lines;
    auto listener = LogListener::ErrorsInto(lines);
    Log::Quiet(true);
    table.Update([](auto&) { return false; }, "lit", 5);
    // UpdateAll may find nothing without a word; the single line expected below comes from Update.
    table.UpdateAll([](auto&) { return false; }, {"lit"}, {5});
    Log::Quiet(false);
    EXPECT_EQ(lines, std::vector<std::string>{"更新表出错"});
}

TEST_F(Tables, WhatAFullDiskRefusesIsHeldUntilItTakesIt) {
    auto database = Open();
    SqlService<Lantern> table("test.db", flags, database);
    table.Insert({.name = "gate"});
    std::vector<std::string> errors;
    auto listener = LogListener::ErrorsInto(errors);
    Log::Quiet(true);
    // SQLite doesn't lower this limit below the present size, so the file keeps its pages but
    // can't grow.
    database->Run("PRAGMA max_page_count = 1");  // not one more than there are
    std::string much(100000, 'x');
    database->Write([&] {  // the second order is refused, and all of them are held
        table.Insert({.name = "well", .lit = 5});
        // The ID is given although the disk refused the row, because the held orders are already
        // carried out for whoever reads.
        EXPECT_EQ(table.Insert({.name = much}).ID, 3);
        table.Update([](auto& row) { return row.ID == 2; }, "lit", 6);
    });
    EXPECT_TRUE(database->isHolding());
    EXPECT_EQ(table.WhereID(2)->lit, 6) << "whoever asks finds it";
    // An exception undoes its own Write, here the deletion, and leaves the orders held from before
    // untouched.
    EXPECT_ANY_THROW(database->Write([&] {
        table.Delete(Condition::All());
        throw std::runtime_error("none of it");
    }));
    // Joins the held orders. The trouble was reported when it began, so there is no second error.
    table.Delete(Column("name") == "gate");
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_TRUE(database->isHolding());
    database->Run("PRAGMA max_page_count = 1000");
    // Lifting the limit writes nothing by itself; it is this order that takes the held ones along.
    table.Insert({.name = "bridge"});
    EXPECT_FALSE(database->isHolding());
    database->Close();
    // Opened anew, so the rows come from the file. Row 1 was deleted, which leaves the IDs 2, 3
    // and 4.
    auto rows = SqlService<Lantern>("test.db", flags, Open()).tableList();
    ASSERT_EQ(rows.size(), 3u);
    EXPECT_EQ(rows[0].lit, 6);
    EXPECT_EQ(rows[1].name, much);
    EXPECT_EQ(rows[2].ID, 4);
    Log::Quiet(false);
}

TEST_F(Tables, AreOnlyReadWithTheirPassword) {
    SqlService<Lantern>("test.db", flags, Open()).Insert({.name = "gate"});
    EXPECT_THROW(Open("another"), DamagedDatabase);
    EXPECT_THROW(Open(""), std::runtime_error);
    // The refused attempts must not have changed the file.
    EXPECT_EQ(SqlService<Lantern>("test.db", flags, Open()).tableList().size(), 1u);
}

TEST_F(Tables, OfOlderBuildsGetWhatIsNew) {
    SqlService<Lantern>("test.db", flags, Open()).Insert({.name = "gate"});
    {
        // Opening the table with the newer struct adds the missing columns. The block closes this
        // connection before the older build opens the file.
        SqlService<NewerBuild::Lantern> table("test.db", flags, Open());
        auto row = table.WhereID(1);
        EXPECT_EQ(row->name, "gate");
        EXPECT_EQ(row->wicks, 3);
        EXPECT_EQ(row->oil, 0.1f);
        EXPECT_EQ(row->owner, "the widow's");
        row->wicks = 1, row->guest = "a moth";
        table.Update(*row);
    }
    // This struct doesn't know the new columns, so the table itself has to fill in wicks = 3 and
    // must leave the values of row 1 alone.
    SqlService<Lantern>("test.db", flags, Open()).Insert({.name = "well"});  // the older one goes on with it
    auto rows = SqlService<NewerBuild::Lantern>("test.db", flags, Open()).tableList();
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].wicks, 1);
    EXPECT_EQ(rows[0].guest, "a moth");
    EXPECT_EQ(rows[1].wicks, 3);
}

TEST_F(Tables, OfOlderBuildsGoOnWithoutItOnAFullDisk) {
    SqlService<Lantern>("test.db", flags, Open()).Insert({.name = "gate"});
    auto database = Open();
    // Makes SQLite refuse changes, so the columns can't be added while the service is built.
    database->Run("PRAGMA query_only = 1");
    Log::Quiet(true);
    SqlService<NewerBuild::Lantern> table("test.db", flags, database);
    Log::Quiet(false);
    database->Run("PRAGMA query_only = 0");
    auto row = table.WhereID(1);
    // The column isn't in the table, so the value is the struct's own default. The update below
    // must leave such columns out, or the statement would fail.
    EXPECT_EQ(row->wicks, 3);
    row->name = "well";
    table.Update(*row);
    EXPECT_EQ(table.WhereID(1)->name, "well");
}

// The game may open its tables again while the disk still refuses what it wrote.
TEST_F(Tables, OfOlderBuildsStayAsTheyAreWhileTheyAreHeld) {
    auto database = Open();
    SqlService<Lantern> older("test.db", flags, database);
    database->Run("PRAGMA max_page_count = 1");
    Log::Quiet(true);
    older.Insert({.name = std::string(100000, 'x')});
    Log::Quiet(false);
    ASSERT_TRUE(database->isHolding());
    // The same Database still holds an order, so the newer struct has to work with the table as it
    // is.
    SqlService<NewerBuild::Lantern> table("test.db", flags, database);
    database->Run("PRAGMA max_page_count = 1000");
    // Now the long row goes to disk together with this one, which makes the two rows counted
    // below.
    older.Insert({.name = "well"});
    EXPECT_FALSE(database->isHolding());
    EXPECT_EQ(table.tableList().size(), 2u);
}

TEST_F(Tables, AMissingOneShowsWhenItIsRead) {
    // Also creates the file, which a read-only opening can't do.
    Open()->Run("PRAGMA journal_mode = DELETE");  // as the packaged ones are
    SqlService<Lantern> table("test.db", Database::ReadOnly, Open("word", Database::ReadOnly));
    EXPECT_THROW(table.tableList(), std::runtime_error);
}

TEST_F(Tables, AClosedDatabaseRefuses) {
    auto database = Open();
    SqlService<Lantern> closed("test.db", flags, database);
    // The service was built while the database was open and still shares it, so every use has to
    // check that it hasn't been closed.
    database->Close();
    EXPECT_THROW(closed.tableList(), std::runtime_error);
    EXPECT_THROW(closed.Insert({}), std::runtime_error);
}

TEST_F(Tables, TextsMayHoldAnyBytes) {
    SqlService<Lantern> table("test.db", flags, Open());
    Random::Seed(7);
    std::vector<Lantern> rows(300);
    // Up to 59 bytes of any value, including zero bytes and broken UTF-8, so the length has to be
    // kept and not found by a terminator.
    for (auto& row : rows)
        for (int i = Random::Range(1, 60); i > 0; i--) row.name += char(Random::Range(0, 256));
    table.InsertAll(rows);
    auto read = table.tableList();
    for (size_t i = 0; i < rows.size(); i++) ASSERT_EQ(read[i].name, rows[i].name);
}
