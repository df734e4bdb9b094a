#include "engine/loop/ScriptedRun.h"

#include <cstdio>
#include <fstream>
#include <sstream>

#include "engine/input/Input.h"
#include "engine/input/VirtualPad.h"
#include "engine/loop/Stage.h"
#include "engine/loop/State.h"
#include "engine/object/Log.h"
#include "engine/platform/Storage.h"
#include "engine/render/Renderer.h"
#include "engine/time/Profile.h"
#include "engine/ui/Canvases.h"

namespace Engine {

constexpr double shortWhile = 0.08;  // of a touch, and until a written text has arrived

std::string ScriptedRun::SavePicture(const std::string& name) {
    auto folder = Storage::folder() / "pictures";
    std::filesystem::create_directories(folder);
    std::string file = folder / (name + ".png");
    if (!Renderer::SavePicture(file)) throw std::runtime_error("the picture could not be written to " + file);
    return file;
}

static std::vector<std::string> Words(const std::string& text) {
    std::istringstream in(text);
    return {std::istream_iterator<std::string>(in), {}};
}

static float Number(const std::vector<std::string>& words, size_t index) {
    size_t used = 0;
    float value = index < words.size() ? std::stof(words[index], &used)
                                       : throw std::runtime_error("a number is missing");
    if (used != words[index].size()) throw std::runtime_error("\"" + words[index] + "\" is not a number");
    return value;
}

void ScriptedRun::Read(const std::string& file) {
    reading = true;
    std::ifstream in(file);
    if (!in) {
        Log::Error("cannot read the script ", file);
        hasFailed = true;
    }
    std::string line;
    for (int number = 1; std::getline(in, line); number++) {
        auto words = Words(line);
        if (words.empty() || words[0][0] == '#') continue;
        size_t from = line.find_first_not_of(" \t", line.find(words[0]) + words[0].size());
        size_t to = line.find_last_not_of(" \t\r");
        std::string rest = from == line.npos ? "" : line.substr(from, to - from + 1);
        if (words[0] == "play")
            Read(std::filesystem::path(file).replace_filename(rest));
        else
            steps.push_back({file, number, words[0], rest});
    }
}

bool ScriptedRun::Update(float seconds) {
    if (!reading) return true;
    clock += seconds;
    if (!film.empty()) {
        char number[16];
        snprintf(number, sizeof number, "-%04d", ++filmed);
        Guarded("film", [&] { SavePicture(film + number); });
    }
    while (!hasFailed) {
        size_t current = goingOn ? next - 1 : next;
        if (current >= steps.size()) return false;
        try {
            if (!goingOn) {
                next++;
                Begin(steps[current]);
            }
            if (goingOn) {
                if (!goingOn()) return true;
                goingOn = nullptr;
            }
        } catch (const std::exception& failure) {
            Fail(steps[current], failure.what());
        }
    }
    return false;
}

void ScriptedRun::EndEarly() {
    if (!hasFailed && next < steps.size()) Fail(steps[next], "the game has ended before");
}

static std::string Shortened(const Json& value) {
    std::string text = value.dump();
    size_t end = 200;
    if (text.size() <= end) return text;
    while ((text[end] & 0xC0) == 0x80) end--;  // within a letter
    return text.substr(0, end) + " …";
}

void ScriptedRun::Fail(const Step& step, const std::string& why) {
    hasFailed = true;
    Json state = Json::object();
    Guarded("state", [&] { state = State::Tell(); });
    Log::Error(step.file, ":", step.line, ": ", step.verb, " ", step.rest, ": ", why,
               state.value("screen", "none") == "" ? ". No screen is open yet: is it too early?" : "");
    for (auto& [name, value] : state.items()) Log::Info("  ", name, ": ", Shortened(value));
    if (Stage::hasWindow())
        Guarded("picture",
                [&] { Log::Info("picture: ", SavePicture("failed-line-" + std::to_string(step.line))); });
}

static std::runtime_error Unmet(const std::string& condition, const std::string& why) {
    std::string name = condition.substr(0, condition.find_first_of(". "));
    if (!State::Tell().contains(name)) return std::runtime_error("the state has no " + name);
    return std::runtime_error(why + ", it is " +
                              Shortened(State::Find(condition.substr(0, condition.find(' ')))));
}

void ScriptedRun::Begin(const Step& step) {
    Profile::At(step.file + ":" + std::to_string(step.line));
    auto words = Words(step.rest);
    if (step.verb == "wait") {
        goingOn = [this, end = clock + Number(words, 0)] { return clock >= end; };
    } else if (step.verb == "until") {
        std::string condition = step.rest;
        float limit = 30;
        if (words.size() > 3) {  // the last word may be the limit
            limit = Number(words, words.size() - 1);
            condition = condition.substr(0, condition.find_last_of(' '));
        }
        goingOn = [this, condition, end = clock + limit] {
            if (State::Holds(condition)) return true;
            if (clock >= end) throw Unmet(condition, "did not come true");
            return false;
        };
    } else if (step.verb == "expect") {
        if (!State::Holds(step.rest)) throw Unmet(step.rest, "does not hold");
    } else if (step.verb == "tap") {
        Tap(step.rest);
    } else if (step.verb == "drag") {
        Drag(step.rest);
    } else if (step.verb == "press") {
        Hold(step.rest, 0);
    } else if (step.verb == "hold") {
        Hold(step.rest.substr(0, step.rest.find_last_of(' ')), Number(words, words.size() - 1));
    } else if (step.verb == "pad") {
        words.size() > 1 ? VirtualPad::Set(words[0], Number(words, 1)) : PressPad(step.rest);
    } else if (step.verb == "write") {
        Input::Type(step.rest);
        goingOn = [this, end = clock + shortWhile] { return clock >= end; };
    } else if (step.verb == "look") {
        State::Look(Number(words, 0), Number(words, 1));
    } else if (step.verb == "picture") {
        if (Stage::hasWindow()) Log::Info("picture: ", SavePicture(step.rest));
    } else if (step.verb == "film") {
        film = Stage::hasWindow() ? step.rest : "";
        filmed = 0;
    } else if (step.verb == "state") {
        std::printf("%s\n", State::Tell().dump().c_str());
        std::fflush(stdout);
    } else if (step.verb == "do") {
        if (!Stage::options().developer) throw std::runtime_error("needs --developer");
        size_t blank = step.rest.find(' ');
        State::Do(step.rest.substr(0, blank), blank == step.rest.npos ? "" : step.rest.substr(blank + 1));
    } else {
        goingOn = State::BeginStep(step.verb, step.rest);
    }
}

Vector2 ScriptedRun::PlaceOf(const std::string& name) {
    auto element = Canvases::FindVisible(name);
    if (!element) throw std::runtime_error("is not on the screen");
    Vector2 place = Canvases::CenterOf(*element);
    auto hits = Canvases::HitTest(place);
    if (hits.empty()) throw std::runtime_error("takes no touches");
    // A control is met where its own picture or label lies on top.
    for (SceneObject* at = hits[0].Get(); at; at = at->parent())
        if (at == element.Get()) return place;
    throw std::runtime_error("is covered by " + hits[0]->Path());
}

void ScriptedRun::Tap(const std::string& name) {
    Vector2 place = PlaceOf(name);
    Input::SetFinger(0, place, true);
    goingOn = [this, place, end = clock + shortWhile, down = true]() mutable {
        if (clock < end) return false;
        if (std::exchange(down, false)) return Input::SetFinger(0, place, false), false;
        return true;
    };
}

void ScriptedRun::Drag(const std::string& text) {
    auto words = Words(text);
    if (words.size() < 4) throw std::runtime_error("needs a name, two distances and seconds");
    Vector2 from = PlaceOf(words[0]), way{Number(words, 1), Number(words, 2)};
    double start = clock, length = std::max(Number(words, 3), 0.05f);
    Input::SetFinger(0, from, true);
    goingOn = [this, from, way, start, length, down = true]() mutable {
        if (!down) return true;
        float part = float(std::min((clock - start) / length, 1.0));
        down = part < 1;
        Input::SetFinger(0, from + way * part, down);
        return false;
    };
}

static void SetKeys(const std::string& keys, bool isDown) {  // "Left Shift + W"
    size_t other = keys.find(" + ");
    Input::SetKey(keys.substr(0, other), isDown);
    if (other != keys.npos) SetKeys(keys.substr(other + 3), isDown);
}

void ScriptedRun::Hold(const std::string& keys, float seconds) {
    SetKeys(keys, true);
    goingOn = [this, keys, end = clock + seconds, down = true]() mutable {
        if (down && clock > end) {
            SetKeys(keys, false);
            down = false;
            return false;
        }
        return !down;
    };
}

void ScriptedRun::PressPad(const std::string& button) {
    VirtualPad::Set(button, 1);
    goingOn = [this, button, end = clock + shortWhile, down = true]() mutable {
        if (clock < end) return false;
        if (std::exchange(down, false)) return VirtualPad::Set(button, 0), false;
        return true;
    };
}

}  // namespace Engine
