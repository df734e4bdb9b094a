#pragma once

#include <filesystem>
#include <string>
#include <vector>

// A table as people write it: a line of column names, then one row a line, cells separated by " | ". A "|"
// without blanks belongs to its cell. Lines that begin with # are remarks; cells at the end of a line may be
// missing. A row that names another one above it in the column "like" has that one's cells where its own are
// empty.
class TableFile {
public:
    struct Cell {
        std::string text;
        int line = 0, column = 0;  // where it begins, from 1
    };
    using Row = std::vector<Cell>;

    explicit TableFile(const std::filesystem::path& file);

    const std::string& name() const { return title; }
    const Row& columns() const { return header; }
    const std::vector<Row>& rows() const { return body; }
    const Cell* Find(const Row& row, const std::string& column) const;

    // One line each: "content/tables/PropData.table:12:34: …"
    void Fault(const Cell& place, const std::string& message);
    int faults() const { return count; }

private:
    void FillLikes();
    std::filesystem::path file;
    std::string title;
    Row header;
    std::vector<Row> body;
    int count = 0;
};
