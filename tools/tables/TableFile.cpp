/*
 * Turns a file into a header and rows of cells that know their line and column, so that later
 * checks can point into it. Remarks and blank lines are dropped, rows are brought to the header's
 * length, and at last the column "like" is worked in and removed. A wrong encoding throws, while
 * faults in the layout are printed and counted and reading goes on.
 */
#include "TableFile.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <stdexcept>

#include "engine/object/Utf8.h"

static TableFile::Row Split(const std::string& text, int line) {
    TableFile::Row cells;
    size_t begin = 0;
    while (begin <= text.size()) {
        size_t end = text.find('|', begin);
        // The edge of the line counts as a blank, so "a |" gives "a" and an empty cell. A tab
        // beside the | does not, though it is trimmed from a cell.
        while (end != text.npos &&
               !((end == 0 || text[end - 1] == ' ') && (end + 1 == text.size() || text[end + 1] == ' ')))
            end = text.find('|', end + 1);
        size_t stop = std::min(end, text.size());
        size_t first = text.find_first_not_of(" \t", begin);
        // In an empty cell the search runs on into the next one and must be held back.
        if (first == text.npos || first >= stop) first = stop;
        size_t last = stop;
        while (last > first && (text[last - 1] == ' ' || text[last - 1] == '\t')) last--;
        cells.push_back({text.substr(first, last - first), line, int(first) + 1});
        if (end == text.npos) break;
        begin = end + 1;
    }
    return cells;
}

TableFile::TableFile(const std::filesystem::path& path) : file(path), title(path.stem()) {
    std::ifstream stream(path);
    std::string text;
    for (int line = 1; std::getline(stream, text); line++) {
        if (line == 1 && text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);  // some editors' mark
        if (!text.empty() && text.back() == '\r') text.pop_back();
        if (text.empty() || text[0] == '#') continue;
        if (!Engine::Utf8::isRight(text))
            throw std::runtime_error(path.string() + ":" + std::to_string(line) +
                                     ": this is in another encoding; save the table as UTF-8");
        Row row = Split(text, line);
        if (header.empty()) {
            header = row;
            continue;
        }
        if (row.size() > header.size()) Fault(row[header.size()], "more cells than there are columns");
        // Cells added here point just past the line's end, where the missing text belongs.
        row.resize(header.size(), Cell{"", line, int(text.size()) + 1});
        body.push_back(std::move(row));
    }
    if (header.empty()) Fault({"", 1, 1}, "no line of column names");
    FillLikes();
}

void TableFile::FillLikes() {
    auto* likes = Find(header, "like");
    if (!likes) return;
    size_t place = size_t(likes - header.data());
    for (auto& row : body) {
        std::string id = row[place].text;
        // The search ends at the row itself, so only rows above can be models. Those are filled
        // already, which lets a model have a model of its own.
        auto model = std::find_if(body.data(), &row, [&](auto& other) { return other[0].text == id; });
        if (!id.empty() && model == &row) Fault(row[place], "there is no row " + id + " above");
        for (size_t i = 1; i < row.size() && model != &row; i++)
            if (row[i].text.empty()) row[i].text = (*model)[i].text;
    }
    // Only now, as the copying above needs the same index to mean the same column in both rows.
    for (auto& row : body) row.erase(row.begin() + long(place));
    header.erase(header.begin() + long(place));
}

const TableFile::Cell* TableFile::Find(const Row& row, const std::string& column) const {
    for (size_t i = 0; i < header.size(); i++)
        if (header[i].text == column) return &row[i];
    return nullptr;
}

void TableFile::Fault(const Cell& place, const std::string& message) {
    std::fprintf(stderr, "%s:%d:%d: %s\n", file.c_str(), place.line, place.column, message.c_str());
    count++;
}
