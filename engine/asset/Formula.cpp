/*
 * Works out arithmetic in strings and fills parameters into JSON. WithParameters walks an object
 * and hands each member to Fill, which goes down through lists and objects and gives strings to
 * Filled; a string beginning with "=" goes on to Evaluate and its Parser. Faults travel up as
 * exceptions as far as Fill, which reports them to the reader at the current step and goes on with
 * a discarded value.
 */
#include "engine/asset/Formula.h"

#include <cmath>
#include <cstdlib>
#include <optional>

namespace Engine {

namespace {

// Recursive descent, one method a level: Sum calls Product, Product calls Factor, so "1 + 2 * 3"
// gives 7. It points into the caller's string, which must outlive it.
class Parser {
public:
    Parser(const std::string& text, const Json& names) : at(text.c_str()), text(text), names(names) {}

    double All() {
        double value = Sum();
        if (Next()) Fail("unexpected end");
        return value;
    }

private:
    [[noreturn]] void Fail(const char* why) { throw std::runtime_error("\"" + text + "\": " + why); }
    // Skips blanks but leaves the character unread. At the end it gives the closing zero, which is
    // no sign and so ends the loops.
    char Next() {
        while (*at == ' ') at++;
        return *at;
    }
    double Sum() {
        double value = Product();
        // Looping keeps equal ranks going from left to right: "8 - 3 - 2" is 5 - 2 = 3.
        for (char sign = Next(); sign == '+' || sign == '-'; sign = Next()) {
            at++;
            value = sign == '+' ? value + Product() : value - Product();
        }
        return value;
    }
    double Product() {
        double value = Factor();
        for (char sign = Next(); sign == '*' || sign == '/'; sign = Next()) {
            at++;
            double by = Factor();
            if (sign == '/' && by == 0) Fail("division by zero");
            value = sign == '*' ? value * by : value / by;
        }
        return value;
    }
    double Factor() {
        char first = Next();
        // A minus takes just the next factor, so "2 * -3" works and "-2 + 5" is 3.
        if (first == '-') return at++, -Factor();
        if (first == '(') {
            at++;
            double value = Sum();
            if (Next() != ')') Fail("a bracket is left open");
            return at++, value;
        }
        if ((first >= '0' && first <= '9') || first == '.') {
            char* end = nullptr;
            double value = std::strtod(at, &end);
            return at = end, value;
        }
        std::string name;
        while (std::isalnum(static_cast<unsigned char>(*at)) || *at == '_') name += *at++;
        if (name.empty()) Fail("a value is missing");
        auto found = names.find(name);
        if (found == names.end()) Fail(("unknown name " + name).c_str());
        // True counts as 1 and false as 0, so a switch can multiply a size.
        if (found->is_boolean()) return found->get<bool>();
        if (!found->is_number()) Fail((name + " is not a number").c_str());
        return found->get<double>();
    }

    const char* at;
    const std::string& text;
    const Json& names;
};

}  // namespace

double Evaluate(const std::string& formula, const Json& names) {
    return Parser(formula, names).All();
}

static Json Filled(const std::string& text, const Json& names) {
    if (text.size() > 1 && text[0] == '=') {
        double value = Evaluate(text.substr(1), names);
        // Whole results become integers, for fields that want one: "=width * 0.5" gives 2 for a
        // width of 4, but 1.5 for 3. Beyond 1e9 they stay floating, which also keeps infinity out
        // of the cast.
        if (value == std::floor(value) && std::abs(value) < 1e9) return int64_t(value);
        return value;
    }
    if (text.size() > 1 && text[0] == '$') {
        auto found = names.find(text.substr(1));
        if (found == names.end()) throw std::runtime_error("unknown parameter " + text);
        // The parameter goes in whole, be it a list or an object, and isn't filled again.
        return *found;
    }
    return text;
}

// What can't be filled is discarded, and with it the list in which it stands.
static Json Fill(Reader& reader, const Json& json, const Json& names) {
    if (json.is_string()) {
        try {
            return Filled(json.get_ref<const std::string&>(), names);
        } catch (const std::exception& failure) {
            reader.Fault(failure.what());
            return Json::value_t::discarded;
        }
    }
    if (json.is_object()) return WithParameters(reader, json, names);
    if (!json.is_array()) return json;
    Json result = Json::array();
    for (size_t i = 0; i < json.size(); i++) {
        std::optional<Reader::Step> step;
        // Numbers can't fault, so long lists of them are spared the cost of a step each.
        if (!json[i].is_number()) step.emplace(reader, std::to_string(i));
        Json item = Fill(reader, json[i], names);
        if (item.is_discarded()) return item;
        result.push_back(std::move(item));
    }
    return result;
}

Json WithParameters(Reader& reader, const Json& json, const Json& names) {
    Json result = Json::object();
    for (auto& [name, item] : json.items()) {
        Reader::Step step(reader, name);
        Json value = Fill(reader, item, names);
        if (!value.is_discarded()) result[name] = std::move(value);
    }
    return result;
}

}  // namespace Engine
