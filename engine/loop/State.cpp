#include "engine/loop/State.h"

#include <algorithm>
#include <map>
#include <vector>

namespace Engine {

static std::vector<std::pair<std::string, std::function<Json()>>> tellers;
static std::map<std::string, std::function<void(const std::string&)>> actions;
static std::map<std::string, std::function<State::Going(const std::string&)>> steps;
static std::function<void(float, float)> look;

void State::Add(const std::string& name, std::function<Json()> tell) {
    for (auto& teller : tellers)
        if (teller.first == name) return void(teller.second = std::move(tell));
    tellers.emplace_back(name, std::move(tell));
}

Json State::Tell() {
    Json state = Json::object();
    for (auto& [name, tell] : tellers) state[name] = tell();
    return state;
}

Json State::Find(const std::string& path) {
    std::string steps = "/" + path;
    std::replace(steps.begin(), steps.end(), '.', '/');
    const Json::json_pointer place(steps);
    Json state = Tell();
    return state.contains(place) ? state[place] : Json();
}

static std::string Text(const Json& value) {
    return value.is_string() ? value.get<std::string>() : value.dump();
}

bool State::Holds(const std::string& condition) {
    size_t first = condition.find(' '),
           second = first == condition.npos ? first : condition.find(' ', first + 1);
    if (second == condition.npos)
        throw std::runtime_error("a condition is a field, a comparison and a value");
    std::string path = condition.substr(0, first), compare = condition.substr(first + 1, second - first - 1);
    std::string wanted = condition.substr(second + 1);
    Json value = Find(path);
    if (compare == "has") {
        for (auto& item : value)
            if (Text(item) == wanted) return true;
        return false;
    }
    if (compare == "==")
        return Text(value) == wanted ||
               (value.is_number() && value.get<double>() == std::atof(wanted.c_str()));
    if (compare == "!=") return !Holds(path + " == " + wanted);
    double right = std::atof(wanted.c_str()), left = value.is_number() ? value.get<double>() : 0;
    bool known = value.is_number();
    if (compare == "<") return known && left < right;
    if (compare == ">") return known && left > right;
    if (compare == "<=") return known && left <= right;
    if (compare == ">=") return known && left >= right;
    throw std::runtime_error("unknown comparison " + compare);
}

void State::AddAction(const std::string& name, std::function<void(const std::string&)> action) {
    actions[name] = std::move(action);
}

void State::Do(const std::string& name, const std::string& arguments) {
    auto found = actions.find(name);
    if (found == actions.end()) {
        std::string known;
        for (auto& [other, action] : actions) known += " " + other;
        throw std::runtime_error("there is no action " + name + " now, but:" + known);
    }
    found->second(arguments);
}

void State::AddStep(const std::string& name, std::function<Going(const std::string&)> begin) {
    steps[name] = std::move(begin);
}

State::Going State::BeginStep(const std::string& name, const std::string& arguments) {
    auto found = steps.find(name);
    if (found == steps.end()) throw std::runtime_error("there is no such step");
    return found->second(arguments);
}

void State::SetLook(std::function<void(float, float)> turn) {
    look = std::move(turn);
}

void State::Look(float right, float down) {
    if (!look) throw std::runtime_error("nobody is looking");
    look(right, down);
}

void State::Clear() {
    tellers.clear();
    actions.clear();
    steps.clear();
    look = nullptr;
}

}  // namespace Engine
