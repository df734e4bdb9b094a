/*
 * Turns parsed JSON into typed values, and a wrong value into a fault that names file, line and
 * path. The overloads check the shape first and write to their target once it is right, so a fault
 * leaves the default standing. Parsed values are not asked for their position: Place walks the raw
 * text again with a SAX parser and matches the current path against it. Step objects push and pop
 * that path while nested values are read, so a fault has to be raised while its Step still lives.
 */
#include "engine/object/Reader.h"

#include <charconv>
#include <set>

#include "engine/object/Log.h"

namespace Engine {

Object* (*Reader::findAsset)(const std::string&) = nullptr;

namespace {

// Walks a JSON text again, only to learn on which lines its values stand.
class TextWalk : public nlohmann::json_sax<Json> {
public:
    explicit TextWalk(const std::string& text) : text(text) {}

    // Called in the constructors of the derived classes, not in this one's: only there do the
    // virtual calls reach their Value and Key, and are their fields set up.
    void Go() {
        // The last two arguments refuse anything after the first value and let comments pass.
        Json::sax_parse(Counted{text.data(), this}, Counted{text.data() + text.size(), this}, this,
                        Json::input_format_t::json, true, true);
    }

    bool null() override { return Element(); }
    bool boolean(bool) override { return Element(); }
    bool number_integer(number_integer_t) override { return Element(); }
    bool number_unsigned(number_unsigned_t) override { return Element(); }
    bool number_float(number_float_t, const string_t&) override { return Element(); }
    bool string(string_t&) override { return Element(); }
    bool binary(binary_t&) override { return Element(); }
    bool start_object(size_t) override { return Open(false); }
    bool start_array(size_t) override { return Open(true); }
    bool key(string_t& name) override {
        levels.back().name = name;
        Key(name);
        return true;
    }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }
    // Ends the walk without an exception; what was found up to there stands.
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override {
        return false;
    }

protected:
    struct Level {
        bool array;
        int index = -1;
        std::string name = {};
        std::set<std::string> names = {};  // of the members so far
    };

    virtual bool Value() { return true; }  // false: this is far enough
    virtual void Key(const std::string&) {}
    int Line() const { return 1 + int(std::count(text.data(), reached, '\n')); }

    // Held by reference, so the text must outlive the walk.
    const std::string& text;
    std::vector<Level> levels;

private:
    // The parser reads through this, so that it is known how far it has come.
    struct Counted {
        using difference_type = std::ptrdiff_t;
        using value_type = char;
        using pointer = const char*;
        using reference = const char&;
        using iterator_category = std::input_iterator_tag;
        const char* at;
        TextWalk* walk;
        const char& operator*() const { return *at; }
        Counted& operator++() {
            walk->reached = ++at;
            return *this;
        }
        Counted operator++(int) {
            Counted before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Counted& o) const { return at == o.at; }
        bool operator!=(const Counted& o) const { return at != o.at; }
    };

    // An array's index starts at -1 and moves on before Value is asked, so the first element is 0.
    // Members of an object were already named by key().
    bool Element() {
        if (!levels.empty() && levels.back().array) levels.back().index++;
        return Value();
    }
    // A container is itself an element of the one around it, so it is counted there before its own
    // level is pushed.
    bool Open(bool array) {
        bool more = Element();
        levels.push_back({array});
        return more;
    }
    bool Close() {
        levels.pop_back();
        return true;
    }

    // Set from text, so it has to stay declared after it.
    const char* reached = text.data();
};

// The line of the value at a path.
class LineFinder : public TextWalk {
public:
    LineFinder(const std::string& text, const std::vector<std::string>& path) : TextWalk(text), path(path) {
        Go();
    }
    int line = 0;

private:
    // For the path parts/1 in {"parts": [5, 7]}, the outer object matches at depth 0 and the array
    // at depth 1. The 5 is element "0" and fails to match; the 7 is element "1", reaches depth 2
    // and stops the walk. If the array had no second element, the line of the array would remain
    // as the answer.
    bool Value() override {
        size_t depth = 0;
        for (; depth < levels.size() && depth < path.size(); depth++) {
            const Level& level = levels[depth];
            if ((level.array ? std::to_string(level.index) : level.name) != path[depth]) break;
        }
        // As deep as the path goes, or as near as the text comes.
        if (depth >= best && depth == levels.size()) {
            if (depth > best || line == 0) line = Line();
            best = depth;
        }
        return best < path.size();
    }

    const std::vector<std::string>& path;
    size_t best = 0;
};

class TwinFinder : public TextWalk {
public:
    explicit TwinFinder(const std::string& text) : TextWalk(text) { Go(); }
    std::vector<std::pair<int, std::string>> found;  // line and name

private:
    // Names are kept by level, so one name in two different objects is no twin. A third use in the
    // same object is found again.
    void Key(const std::string& name) override {
        if (!levels.back().names.insert(name).second) found.emplace_back(Line(), name);
    }
};

}  // namespace

// Needs a reader that was given its text. The line comes from the walk, as Fault would report the
// current path instead.
void Reader::TellTwins() {
    for (auto& [line, name] : TwinFinder(*text).found) {
        faults++;
        Log::Error(file, ":", line, ": there is another \"", name, "\" before this one, which is lost");
    }
}

// Gives, for example, "door.json:12 (parts/1/speed)". Without a text the line is left out, and at
// the root the brackets are. A file filled with parameters adds the place of its user, and so on
// up the chain.
std::string Reader::Place() const {
    std::string place = file;
    if (text) place += ":" + std::to_string(LineFinder(*text, path).line);
    if (!path.empty()) place += " (";
    for (auto& step : path) place += (&step == &path.front() ? "" : "/") + step;
    if (!path.empty()) place += ")";
    return user ? place + ", used at " + user->Place() : place;
}

void Reader::Fault(const std::string& message) {
    faults++;
    Log::Error(Place(), ": ", message);
}

// Checks the count and all elements before the first write, so a list with one bad element changes
// nothing. Callers pass the first member of a value, which relies on its floats lying one after
// another in memory.
bool ReadNumbers(Reader& reader, const Json& json, float* numbers, int count) {
    bool right = json.is_array() && int(json.size()) == count;
    for (int i = 0; right && i < count; i++) right = json[i].is_number();
    if (!right) reader.Fault("expected " + std::to_string(count) + " numbers");
    for (int i = 0; right && i < count; i++) numbers[i] = json[i].get<float>();
    return right;
}

bool ReadColor(Reader& reader, const Json& json, Color& color) {
    if (json.is_array()) {
        // Three numbers leave alpha as it was. A list of any other length than three or four is
        // reported as lacking four numbers.
        if (json.size() == 3) return ReadNumbers(reader, json, &color.r, 3);
        return ReadNumbers(reader, json, &color.r, 4);
    }
    if (json.is_string()) {
        const auto& text = json.get_ref<const std::string&>();
        unsigned value = 0;
        if (text.size() == 7 || text.size() == 9) {
            auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
            // The end is compared so that a stray character after valid digits is refused.
            // "#C8321F80" reads as 0xC8321F80: shifting by 8 leaves the colour 0xC8321F, and the
            // low byte 0x80 gives 128 / 255, about 0.5, for alpha.
            if (text[0] == '#' && error == std::errc() && end == text.data() + text.size()) {
                color = text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, (value & 255) / 255.0f);
                return true;
            }
        }
    }
    reader.Fault("expected a colour like \"#C8321F\"");
    return false;
}

void ReadValue(Reader& reader, const Json& json, bool& value) {
    if (!json.is_boolean()) return reader.Fault("expected true or false");
    value = json.get<bool>();
}

bool ReadWhole(Reader& reader, const Json& json, int64_t& value, int64_t least, int64_t most) {
    // True for signed and unsigned integers alike, but not for 5.0, which the parser stores as a
    // float.
    if (!json.is_number_integer()) {
        reader.Fault("expected a whole number");
        return false;
    }
    auto read = json.get<int64_t>();
    // An unsigned number above the int64_t range turns negative when read. 18446744073709551615
    // becomes -1 and would pass where -1 is allowed, so the sign is checked against the stored
    // kind.
    bool isTooLarge = read < 0 && json.is_number_unsigned();
    if (isTooLarge || read < least || read > most) {
        reader.Fault(json.dump() + " doesn't fit: this number goes from " + std::to_string(least) + " to " +
                     std::to_string(most));
        return false;
    }
    value = read;
    return true;
}

bool ReadFraction(Reader& reader, const Json& json, double& value) {
    if (json.is_number())
        value = json.get<double>();
    else
        reader.Fault("expected a number");
    return json.is_number();
}

void ReadValue(Reader& reader, const Json& json, float& value) {
    double read = 0;
    if (ReadFraction(reader, json, read)) value = float(read);
}

void ReadValue(Reader& reader, const Json& json, std::string& value) {
    if (!json.is_string()) return reader.Fault("expected a text");
    value = json.get<std::string>();
}

void ReadValue(Reader&, const Json& json, Json& value) {
    value = json;
}

void ReadValue(Reader& reader, const Json& json, Vector2& value) {
    ReadNumbers(reader, json, &value.x, 2);
}

void ReadValue(Reader& reader, const Json& json, Vector3& value) {
    if (json.is_number())
        value = Vector3::one * json.get<float>();
    else
        ReadNumbers(reader, json, &value.x, 3);
}

void ReadValue(Reader& reader, const Json& json, Vector4& value) {
    ReadNumbers(reader, json, &value.x, 4);
}

void ReadValue(Reader& reader, const Json& json, Rect& value) {
    ReadNumbers(reader, json, &value.x, 4);
}

void ReadValue(Reader& reader, const Json& json, Quaternion& value) {
    Vector3 degrees;
    if (ReadNumbers(reader, json, &degrees.x, 3)) value = Quaternion::Euler(degrees);
}

void ReadValue(Reader& reader, const Json& json, Color& value) {
    ReadColor(reader, json, value);
}

// A list of keys: [time, value], or [time, value, tangent in, tangent out].
void ReadValue(Reader& reader, const Json& json, Curve& value) {
    if (!json.is_array()) return reader.Fault("expected a list of keys");
    // Filled aside and moved over at the end, so a fault in a later key leaves the old curve
    // whole.
    Curve read;
    // One key with its own tangents turns smoothing off for the whole curve; keys of two numbers
    // then keep tangents of 0.
    bool smooth = true;
    for (size_t i = 0; i < json.size(); i++) {
        Reader::Step step(reader, std::to_string(i));
        float numbers[4] = {};
        bool full = json[i].is_array() && json[i].size() == 4;
        if (!ReadNumbers(reader, json[i], numbers, full ? 4 : 2)) return;
        // Equal times are refused too.
        if (i && numbers[0] <= read.keys.back().time) return reader.Fault("keys must go forward in time");
        read.keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
        smooth &= !full;
    }
    if (smooth) read.SmoothTangents();
    value = std::move(read);
}

}  // namespace Engine
