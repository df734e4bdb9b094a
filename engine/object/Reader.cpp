#include "engine/object/Reader.h"

#include <charconv>

#include "engine/object/Log.h"

namespace Engine {

Object* (*Reader::findAsset)(const std::string&) = nullptr;

namespace {

// Walks a JSON text again to the value at a path, only to learn the line it stands on.
class LineFinder : public nlohmann::json_sax<Json> {
public:
    LineFinder(const std::string& text, const std::vector<std::string>& path) : text(text), path(path) {}

    int Line() {
        Json::sax_parse(Counted{text.data(), this}, Counted{text.data() + text.size(), this}, this,
                        Json::input_format_t::json, true, true);
        return line;
    }

    bool null() override { return Value(); }
    bool boolean(bool) override { return Value(); }
    bool number_integer(number_integer_t) override { return Value(); }
    bool number_unsigned(number_unsigned_t) override { return Value(); }
    bool number_float(number_float_t, const string_t&) override { return Value(); }
    bool string(string_t&) override { return Value(); }
    bool binary(binary_t&) override { return Value(); }
    bool start_object(size_t) override { return Open(false); }
    bool start_array(size_t) override { return Open(true); }
    bool key(string_t& name) override {
        levels.back().name = name;
        return true;
    }
    bool end_object() override {
        levels.pop_back();
        return true;
    }
    bool end_array() override {
        levels.pop_back();
        return true;
    }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override {
        return false;
    }

private:
    struct Level {
        bool array;
        int index = -1;
        std::string name;
    };

    // The parser reads through this, so that it is known how far it has come.
    struct Counted {
        using difference_type = std::ptrdiff_t;
        using value_type = char;
        using pointer = const char*;
        using reference = const char&;
        using iterator_category = std::input_iterator_tag;
        const char* at;
        LineFinder* finder;
        const char& operator*() const { return *at; }
        Counted& operator++() {
            finder->reached = ++at;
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

    bool Value() {
        if (!levels.empty() && levels.back().array) levels.back().index++;
        size_t depth = 0;
        for (; depth < levels.size() && depth < path.size(); depth++) {
            const Level& level = levels[depth];
            if ((level.array ? std::to_string(level.index) : level.name) != path[depth]) break;
        }
        // As deep as the path goes, or as near as the text comes.
        if (depth >= best && depth == levels.size()) {
            if (depth > best || line == 0) line = 1 + int(std::count(text.data(), reached, '\n'));
            best = depth;
        }
        return best < path.size();
    }
    bool Open(bool array) {
        bool more = Value();
        levels.push_back({array, -1, {}});
        return more;
    }

    const std::string& text;
    const std::vector<std::string>& path;
    std::vector<Level> levels;
    const char* reached = text.data();
    size_t best = 0;
    int line = 0;
};

}  // namespace

std::string Reader::Place() const {
    std::string place = file;
    if (text) place += ":" + std::to_string(LineFinder(*text, path).Line());
    if (!path.empty()) place += " (";
    for (auto& step : path) place += (&step == &path.front() ? "" : "/") + step;
    return path.empty() ? place : place + ")";
}

void Reader::Fault(const std::string& message) {
    faults++;
    Log::Error(Place(), ": ", message);
}

bool ReadNumbers(Reader& reader, const Json& json, float* numbers, int count) {
    bool right = json.is_array() && int(json.size()) == count;
    for (int i = 0; right && i < count; i++) right = json[i].is_number();
    if (!right) reader.Fault("expected " + std::to_string(count) + " numbers");
    for (int i = 0; right && i < count; i++) numbers[i] = json[i].get<float>();
    return right;
}

bool ReadColor(Reader& reader, const Json& json, Color& color) {
    if (json.is_array()) {
        if (json.size() == 3) return ReadNumbers(reader, json, &color.r, 3);
        return ReadNumbers(reader, json, &color.r, 4);
    }
    if (json.is_string()) {
        const auto& text = json.get_ref<const std::string&>();
        unsigned value = 0;
        if (text.size() == 7 || text.size() == 9) {
            auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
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

bool ReadWhole(Reader& reader, const Json& json, int64_t& value) {
    if (json.is_number_integer())
        value = json.get<int64_t>();
    else
        reader.Fault("expected a whole number");
    return json.is_number_integer();
}

bool ReadFraction(Reader& reader, const Json& json, double& value) {
    if (json.is_number())
        value = json.get<double>();
    else
        reader.Fault("expected a number");
    return json.is_number();
}

void ReadValue(Reader& reader, const Json& json, int& value) {
    int64_t read = 0;
    if (ReadWhole(reader, json, read)) value = int(read);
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
    Curve read;
    bool smooth = true;
    for (size_t i = 0; i < json.size(); i++) {
        Reader::Step step(reader, std::to_string(i));
        float numbers[4] = {};
        bool full = json[i].is_array() && json[i].size() == 4;
        if (!ReadNumbers(reader, json[i], numbers, full ? 4 : 2)) return;
        if (i && numbers[0] <= read.keys.back().time) return reader.Fault("keys must go forward in time");
        read.keys.push_back({numbers[0], numbers[1], numbers[2], numbers[3]});
        smooth &= !full;
    }
    if (smooth) read.SmoothTangents();
    value = std::move(read);
}

}  // namespace Engine
