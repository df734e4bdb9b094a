/*
 * Gathers the texts of both languages and fills in the values that they take from elsewhere. All
 * text tables are read first, then collected items get texts of their own, made from those of the
 * places where they lie. Fill hands each source in braces to Resolve, which tries a text, a
 * table's cell and a field in turn; a text leads back to Fill. Tables stay in memory by their
 * path, and faults are counted on them, so faults() is complete only after the texts are filled.
 */
#include "Sources.h"

#include <fstream>
#include <regex>
#include <stdexcept>

#include "engine/asset/Authored.h"
#include "engine/object/Json.h"

using Engine::Json;
namespace fs = std::filesystem;

static std::runtime_error Nothing(const std::string& what) {
    return std::runtime_error("there is no " + what);
}

static std::vector<fs::path> FilesIn(const fs::path& folder, const char* extension) {
    std::vector<fs::path> files;
    for (auto& file : fs::directory_iterator(folder))
        if (file.path().extension() == extension) files.push_back(file.path());
    // A directory is listed in no certain order, and the order decides which of two equal keys
    // counts as the second.
    std::sort(files.begin(), files.end());
    return files;
}

Sources::Sources(const fs::path& content) : content(content) {
    ReadTexts();
    AddFinds();
}

TableFile& Sources::Table(const fs::path& file) {
    read.insert(file);
    // A file is read at its first use only. A map's elements stay where they are as it grows,
    // which the pointers in Text rely on.
    return tables.try_emplace(file, file).first->second;
}

void Sources::ReadTexts() {
    auto files = FilesIn(content / "texts", ".table");
    files.push_back(content / "tables/Texts.table");
    for (auto& file : files) {
        auto& table = Table(file);
        for (auto& row : table.rows()) {
            if (!keys.emplace(row[0].text, all.size()).second)
                table.Fault(row[0], "the key " + row[0].text + " is there already");
            for (auto& cell : row)
                if (cell.text.empty()) table.Fault(cell, "a text in this language is missing");
            // The order of the columns matters here: the key, then languages 0 and 1.
            all.push_back({&table, row[0].text, {row[1], row[2]}});
        }
    }
}

// Calls act for each "model" within a "with", at any depth; having found one, it still looks
// through the children.
static void ForEachModel(const Json& part, const std::function<void(const std::string&)>& act) {
    if (part.is_object() && part.contains("with") && part["with"].contains("model") &&
        part["with"]["model"].is_string())
        act(part["with"]["model"]);
    if (part.is_structured())
        for (auto& child : part) ForEachModel(child, act);
}

// The collection sends people to whatever they haven't found. The level's template in which it lies has a
// text that says where that is.
void Sources::AddFinds() {
    auto& items = Table(content / "tables/PropData.table");
    std::map<std::string, std::string> finds;  // their items by their models: the first one is what one gets
    for (auto& row : items.rows())
        if (items.Find(row, "isCollection")->text == "1")
            finds.emplace(items.Find(row, "prefab")->text, row[0].text);
    for (auto& level : Table(content / "tables/MissionData.table").rows())
        for (auto& file : FilesIn(content / "bundles/LevelEditor" / level[0].text, ".prefab")) {
            read.insert(file);
            // The name of the level's folder and of the file make the key:
            // LevelEditor/17001/Pond.prefab asks for the text 17001/Pond.
            ForEachModel(ReadAuthored(file), [&](auto& model) {
                if (auto item = finds.find(model); item != finds.end())
                    AddFind(item->second, level[0].text + "/" + file.stem().string());
            });
        }
}

void Sources::AddFind(const std::string& item, const std::string& place) {
    std::string key = item + "8";
    auto known = keys.find(place);
    if (known == keys.end()) throw Nothing("text " + place + " that says where " + item + " lies");
    // An item without its own text gets a copy of the place's. If it has one, that must mention
    // the place in braces in the first language.
    if (auto own = keys.find(key); own == keys.end()) {
        // The index must be taken before push_back, while the size is still the new text's place.
        keys[key] = all.size();
        all.push_back(Text(all[known->second]));
        all.back().key = key;
    } else if (auto& text = all[own->second];
               text.languages[0].text.find("{" + place + "}") == std::string::npos)
        text.table->Fault(text.languages[0], "it lies in {" + place + "}");
}

std::string Sources::Fill(const Text& text, size_t language, int depth) {
    // Two characters at least, so that {0} to {9} stay for the game.
    static const std::regex source("\\{([^{}]{2,})\\}");
    auto& cell = text.languages[language];
    std::string filled, rest = cell.text;
    // Two texts that name each other would never end. The throw is caught one level up and told as
    // a fault there.
    if (depth > 5) throw std::runtime_error("texts take each other in");
    for (std::smatch match; std::regex_search(rest, match, source);) {
        filled += match.prefix();
        try {
            filled += Resolve(match[1], language, depth + 1);
        } catch (const std::exception& fault) {
            text.table->Fault(cell, match.str() + ": " + fault.what());
        }
        // The match points into rest, so rest may change only now. What was filled in isn't
        // searched again.
        rest = match.suffix();
    }
    return filled + rest;
}

std::string Sources::Resolve(const std::string& source, size_t language, int depth) {
    // Keys come first, as they may hold a slash themselves.
    if (auto text = keys.find(source); text != keys.end()) return Fill(all[text->second], language, depth);
    static const std::regex cell("(\\w+)/(\\w+)/(\\w+)");
    std::smatch parts;
    if (std::regex_match(source, parts, cell)) return Cell(parts[1], parts[2], parts[3]);
    return Field(source);
}

std::string Sources::Cell(const std::string& name, const std::string& id, const std::string& column) {
    fs::path file = content / "tables" / (name + ".table");
    if (!fs::exists(file)) throw Nothing("table " + name);
    auto& table = Table(file);
    for (auto& row : table.rows())
        if (row[0].text == id) {
            auto* cell = table.Find(row, column);
            if (!cell || cell->text.empty()) throw Nothing("value in column " + column);
            return cell->text;
        }
    throw Nothing("row " + id);
}

std::string Sources::Field(const std::string& path) {
    // The file's name ends at the first slash after the first point: Props/Scene/RoadMoney.prefab,
    // and /OfferingProp/souls is left as the JSON pointer. Without a point or a slash after it,
    // end is npos.
    size_t end = path.find('/', path.find('.'));
    fs::path file = content / "bundles" / path.substr(0, end);
    if (end == path.npos || !fs::is_regular_file(file)) throw Nothing("such text, cell or field");
    read.insert(file);
    auto value = ReadAuthored(file).value(Json::json_pointer(path.substr(end)), Json());
    if (!value.is_primitive() || value.is_null()) throw Nothing("such field");
    // dump() would put quotes around a string.
    return value.is_string() ? value.get<std::string>() : value.dump();
}

int Sources::faults() const {
    int sum = 0;
    for (auto& [_, table] : tables) sum += table.faults();
    return sum;
}
