/*
 * Reads a controller's JSON into parameters, layers, states and transitions that refer to one
 * another by index. The Written types take the fields as they stand in the file, and
 * ControllerReader turns their names into numbers. An index can be found only for what was added
 * before, so parameters are read before layers, and a layer's states before its transitions.
 * Faults are noted in the Reader, and reading goes on with what is left.
 */
#include "engine/animation/AnimatorController.h"

#include <algorithm>
#include <sstream>

#include "engine/animation/Animator.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"

namespace Engine {

namespace {

// What stands in the file, before names became numbers.
struct WrittenTransition {
    LAMPLIT_DESCRIBE(WrittenTransition, (), to, when, at, fade)
    std::string to;
    std::vector<std::string> when;
    // Empty when not written, because the default depends on whether there are conditions.
    std::optional<float> at;
    float fade = 0.1f;
};

struct WrittenState {
    LAMPLIT_DESCRIBE(WrittenState, (), clip, blend, clips, speed, speedBy, tag, behaviours, next)
    Pin<AnimationClip> clip;
    // Kept as JSON because they can't be read on their own: the places in clips are numbers or
    // pairs depending on blend, and Layer takes next from the file's JSON once the states are
    // known.
    Json blend, clips, behaviours, next;
    float speed = 1;
    std::string speedBy, tag;
};

struct WrittenLayer {
    // The file calls it "default"; Layer fills it in by hand.
    LAMPLIT_DESCRIBE(WrittenLayer, (), name, weight, additive, mask, states, any, defaultState)
    std::string name, defaultState;
    float weight = 1;
    bool additive = false;
    std::vector<std::string> mask;
    Json states, any;
};

struct ControllerReader {
    Reader& reader;
    AnimatorController& made;

    void Parameters(const Json& json) {
        Reader::Step step(reader, "parameters");
        if (!json.is_object()) return reader.Fault("expected names with values");
        using Kind = AnimatorController::Parameter::Kind;
        for (auto& [name, value] : json.items()) {
            Reader::Step inside(reader, name);
            // The written value chooses the kind: true makes a Bool that starts at 1, 0.5 a Float
            // that starts there, and "trigger" a Trigger that starts at 0.
            if (value.is_boolean())
                made.parameters.push_back({name, Kind::Bool, float(value.get<bool>())});
            else if (value.is_number())
                made.parameters.push_back({name, Kind::Float, value.get<float>()});
            else if (value == "trigger")
                made.parameters.push_back({name, Kind::Trigger, 0});
            else
                reader.Fault("expected a number, true, false or \"trigger\"");
        }
    }

    // Whoever plays a state may set its speed by the state's own name.
    int OwnSpeed(const std::string& state) {
        // A parameter that the file itself defines under this name is used as it is; otherwise one
        // is added that starts at 1. States of the same name in several layers share it.
        if (made.FindParameter(state) < 0)
            made.parameters.push_back({state, AnimatorController::Parameter::Kind::Float, 1});
        return made.FindParameter(state);
    }

    int Parameter(const std::string& name) {
        // A missing name gives -1 besides the fault, so callers must not use the result as an
        // index unasked.
        int found = made.FindParameter(name);
        if (found < 0) reader.Fault("there is no parameter \"" + name + "\"");
        return found;
    }

    // "Move", "!Move", "MoveSpeed > 0.5"
    void Condition(const std::string& text, std::vector<AnimatorController::Condition>& when) {
        using Test = AnimatorController::Condition::Test;
        std::istringstream words(text);
        // The classic locale reads "0.5" with a point, whatever the program's own locale is.
        words.imbue(std::locale::classic());
        std::string name, sign;
        AnimatorController::Condition condition;
        words >> name;
        // The parts are told apart by spaces: "MoveSpeed > 0.5" gives a name, a sign and a number,
        // while "MoveSpeed>0.5" would be looked up as one long name.
        if (words >> sign) {
            if ((sign != ">" && sign != "<") || !(words >> condition.value))
                return reader.Fault("expected a condition like \"Move\", \"!Move\" or \"Speed > 0.5\"");
            condition.test = sign == ">" ? Test::Above : Test::Below;
        } else if (!name.empty() && name[0] == '!') {
            // "!Move" becomes a test of Move with Below. This form and the bare name leave the
            // value at the default that Condition has.
            name.erase(0, 1);
            condition.test = Test::Below;
        }
        condition.parameter = Parameter(name);
        if (condition.parameter >= 0) when.push_back(condition);
    }

    void Transitions(const char* member, const Json& json, const AnimatorController::Layer& layer,
                     std::vector<AnimatorController::Transition>& transitions) {
        Reader::Step step(reader, member);
        if (json.is_null()) return;
        if (!json.is_array()) return reader.Fault("expected a list");
        for (size_t i = 0; i < json.size(); i++) {
            Reader::Step inside(reader, std::to_string(i));
            // Any fault while this transition is read raises the count, and then it is dropped
            // whole. Leaving out just a faulty condition would let it happen too easily, and an
            // unknown state would leave an index past the end.
            int before = reader.Faults();
            WrittenTransition written;
            ReadValue(reader, json[i], written);
            AnimatorController::Transition transition;
            auto to = std::find_if(layer.states.begin(), layer.states.end(),
                                   [&](auto& one) { return one.name == written.to; });
            if (to == layer.states.end()) reader.Fault("there is no state \"" + written.to + "\"");
            transition.to = int(to - layer.states.begin());
            for (auto& condition : written.when) Condition(condition, transition.when);
            // A written value counts as it is. {"to": "Idle"} alone gets 1, and {"to": "Run",
            // "when": ["Move"]} gets -1.
            transition.at = written.at.value_or(written.when.empty() ? 1.0f : -1.0f);
            transition.fade = written.fade;
            if (reader.Faults() == before) transitions.push_back(std::move(transition));
        }
    }

    void Blend(const WrittenState& written, AnimatorController::State& state) {
        // One name blends along a line, a list of two names over a plane. This also decides
        // whether a clip's place below is a number or a pair.
        bool flat = written.blend.is_array() && written.blend.size() == 2;
        {
            Reader::Step step(reader, "blend");
            std::string x, y;
            ReadValue(reader, flat ? written.blend[0] : written.blend, x);
            if (flat) ReadValue(reader, written.blend[1], y);
            // An unknown name leaves -1 here, and the clips are still read so that their faults
            // show as well.
            state.blendX = Parameter(x);
            if (flat) state.blendY = Parameter(y);
        }
        Reader::Step step(reader, "clips");
        if (!written.clips.is_array())
            return reader.Fault("a blend needs a list like [[0, \"Walk.clip\"], [1, \"Run.clip\"]]");
        for (size_t i = 0; i < written.clips.size(); i++) {
            Reader::Step inside(reader, std::to_string(i));
            const Json& one = written.clips[i];
            AnimatorController::Motion motion;
            if (!one.is_array() || one.size() != 2) {
                reader.Fault("expected a place and a clip");
                continue;
            }
            if (flat)
                ReadValue(reader, one[0], motion.at);
            else
                ReadValue(reader, one[0], motion.at.x);
            ReadValue(reader, one[1], motion.clip);
            // A motion without a clip must not get in, as State asks each motion's clip for its
            // name and length.
            if (motion.clip) state.motions.push_back(std::move(motion));
        }
        // Along a line, neighbours in the list become neighbours in place, and clips at the same
        // place keep their written order. Pairs have no such order and stay as written.
        if (!flat)
            std::stable_sort(state.motions.begin(), state.motions.end(),
                             [](auto& a, auto& b) { return a.at.x < b.at.x; });
    }

    void Behaviours(const Json& json, AnimatorController::State& state) {
        Reader::Step step(reader, "behaviours");
        if (json.is_null()) return;
        if (!json.is_array()) return reader.Fault("expected a list");
        for (size_t i = 0; i < json.size(); i++) {
            Reader::Step inside(reader, std::to_string(i));
            // A copy, because "class" has to be taken out before the rest is read as the
            // behaviour's own fields.
            Json fields = json[i];
            std::string name = fields.is_object() ? fields.value("class", "") : "";
            // An unknown class, one that can't be created and one that is no StateBehaviour all
            // end in the same fault below. Past that check info is set, as no behaviour comes
            // without it.
            const ClassInfo* info = Classes::Find(name);
            auto behaviour =
                info && info->create ? info->create().As<StateBehaviour>() : Pin<StateBehaviour>();
            if (!behaviour) {
                reader.Fault("there is no state behaviour \"" + name + "\"");
                continue;
            }
            fields.erase("class");
            info->Read(reader, fields, *behaviour);
            state.behaviours.push_back(behaviour);
        }
    }

    void State(const std::string& name, const Json& json, AnimatorController::State& state) {
        WrittenState written;
        // A plain string is short for a state with just a clip, so "Idle": "Idle.clip" is enough.
        if (json.is_string())
            ReadValue(reader, json, written.clip);
        else
            ReadValue(reader, json, written);
        state.name = name;
        // Made with the same function that Animator uses on the names it is asked for, so the two
        // can be compared as numbers.
        state.nameHash = Animator::Hash(name);
        state.tag = written.tag;
        state.tagHash = Animator::Hash(written.tag);
        state.speed = written.speed;
        state.speedBy = written.speedBy.empty() ? OwnSpeed(name) : Parameter(written.speedBy);
        // Only a Float may set the speed. A state "Jump" beside a trigger "Jump" would otherwise
        // take the trigger's 0 as its speed.
        if (state.speedBy >= 0 &&
            made.parameters[size_t(state.speedBy)].kind != AnimatorController::Parameter::Kind::Float)
            state.speedBy = -1;
        if (written.clip) state.motions.push_back({written.clip, {}});
        if (!written.blend.is_null()) Blend(written, state);
        Behaviours(written.behaviours, state);
        bool single = written.blend.is_null();
        for (auto& motion : state.motions) {
            // A single clip is listed under the state's name, the clips of a blend under their
            // own, as in AnimationEvent. The first entry of a name stays, so a second state of
            // that name in another layer adds nothing.
            const std::string& called = single ? name : motion.clip->name;
            if (std::none_of(made.clips.begin(), made.clips.end(),
                             [&](auto& one) { return one.name == called; }))
                made.clips.push_back({called, motion.clip->length, motion.clip->loop});
        }
    }

    void Layer(const Json& json, AnimatorController::Layer& layer) {
        WrittenLayer written;
        Json rest = json;
        if (json.is_object() && json.contains("default")) {  // "default" is no name for a field
            rest.erase("default");
            if (json["default"].is_string()) written.defaultState = json["default"].get<std::string>();
        }
        ReadValue(reader, rest, written);
        layer.name = written.name;
        layer.weight = written.weight;
        layer.additive = written.additive;
        layer.mask = written.mask;
        if (!written.states.is_object()) return reader.Fault("a layer needs \"states\"");
        for (auto& [name, state] : written.states.items()) {
            Reader::Step step(reader, "states"), inside(reader, name);
            // State adds nothing to this list, so the reference to the new element holds while it
            // is being filled.
            State(name, state, layer.states.emplace_back());
        }
        // A second pass, since a transition may lead to a state that stands further down in the
        // file. States written as a plain string have no "next".
        for (size_t i = 0; i < layer.states.size(); i++) {
            const Json& state = written.states[layer.states[i].name];
            Reader::Step step(reader, "states"), inside(reader, layer.states[i].name);
            if (state.is_object() && state.contains("next"))
                Transitions("next", state["next"], layer, layer.states[i].next);
            if (layer.states[i].name == written.defaultState) layer.defaultState = int(i);
        }
        Transitions("any", written.any, layer, layer.any);
        // If the loop found no match, the state at the index has another name, or there is no
        // state at all; either way the written default is reported.
        if (!written.defaultState.empty() &&
            (layer.states.empty() || layer.states[size_t(layer.defaultState)].name != written.defaultState))
            reader.Fault("there is no default state \"" + written.defaultState + "\"");
    }

    void Controller(const Json& json) {
        if (!json.is_object()) return reader.Fault("expected names with values");
        // Taken before the loop, because the layers look parameters up by name, wherever both
        // stand in the file.
        if (auto found = json.find("parameters"); found != json.end()) Parameters(*found);
        for (auto& [name, value] : json.items()) {
            Reader::Step step(reader, name);
            if (name == "layers" && value.is_array()) {
                for (size_t i = 0; i < value.size(); i++) {
                    Reader::Step inside(reader, std::to_string(i));
                    // The layer is added before it is read and stays even with faults, so layer
                    // numbers keep to the order in the file.
                    Layer(value[i], made.layers.emplace_back());
                }
            } else if (name != "parameters" && name != "note") {
                reader.Fault("expected \"parameters\" and a list of \"layers\"");
            }
        }
    }
};

}  // namespace

// Gives the first match, or -1. Animator uses the same index for its running values, so the order
// must not change once the controller is in use.
int AnimatorController::FindParameter(const std::string& name) const {
    for (size_t i = 0; i < parameters.size(); i++)
        if (parameters[i].name == name) return int(i);
    return -1;
}

Pin<Asset> AnimatorController::Load(const std::string& address, const std::filesystem::path& file) {
    auto text = std::make_shared<const std::string>(Assets::ReadText(file));
    auto controller = New<AnimatorController>();
    Reader reader(address, text);
    ControllerReader{reader, *controller}.Controller(ParseAuthored(*text));
    // Faults in the content don't hold it back: the controller is returned with whatever could be
    // read.
    return controller;
}

}  // namespace Engine
