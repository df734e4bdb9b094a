/*
 * Turns the JSON of a clip into channels of keys and a sorted list of timed calls, and works out a
 * channel's value at a moment. ClipReader gathers the keys first; Finish then gives them tangents,
 * which needs the clip's final length and whether it loops. ClipChannel::At relies on both: a
 * channel has at least one key, and its keys go strictly forward in time. A faulty key, track or
 * call is noted in the Reader and left out, while reading goes on with the rest.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>

#include "engine/animation/Mixing.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
#include "engine/object/Operations.h"

namespace Engine {

namespace {

using Kind = ClipChannel::Kind;
using Key = ClipChannel::Key;

// A name that a track without a colon may use. Two names can share a kind and differ only in
// relative, as "rotation" and "turn" do.
struct Member {
    const char* name;
    Kind kind;
    bool relative;
};
constexpr Member members[] = {{"rotation", Kind::Rotation, false}, {"position", Kind::Position, false},
                              {"scale", Kind::Scale, false},       {"active", Kind::Active, false},
                              {"turn", Kind::Rotation, true},      {"move", Kind::Position, true},
                              {"grow", Kind::Scale, true}};

// Packs a value of any kind into four numbers, so that Slope and At need no cases for how to mix
// them. A position fills x, y and z, a colour string all four, and active becomes 1 or 0 in x.
Vector4 ReadKeyValue(Reader& reader, const Json& json, Kind kind) {
    if (kind == Kind::Rotation) {
        Quaternion rotation;
        ReadValue(reader, json, rotation);
        return ToVector(rotation);
    }
    if (kind == Kind::Position || kind == Kind::Scale) {
        Vector3 value;
        ReadValue(reader, json, value);
        return {value, 0};
    }
    Vector4 value;
    if (kind == Kind::Active) {
        bool active = true;
        ReadValue(reader, json, active);
        value.x = active;
    } else if (json.is_string()) {
        Color color;
        ReadColor(reader, json, color);
        value = {color.r, color.g, color.b, color.a};
    } else if (json.is_array() && json.size() <= 4) {
        ReadNumbers(reader, json, &value.x, int(json.size()));
    } else {
        ReadValue(reader, json, value.x);
    }
    return value;
}

// The neighbours of a key give the slope through it; at a turning point it is level, so that nothing swings
// over.
Vector4 Slope(const Key& before, const Key& key, const Key& after, Kind kind) {
    Vector4 last = before.value, next = after.value;
    // A quaternion and its negative are the same rotation. The neighbours are brought to the key's
    // sign first, or the differences below would measure the long way round.
    if (kind == Kind::Rotation) last = NearTo(last, key.value), next = NearTo(next, key.value);
    float in = key.time - before.time, out = after.time - key.time;
    auto part = [&](float a, float b, float c) {
        float rise = (b - a) / in, goOn = (c - b) / out;
        if (rise * goOn <= 0) return 0.0f;
        // Each side's rise is weighted with the time of the other side, so the nearer key counts
        // more. The limit of three times either rise keeps the curve from overshooting a key:
        // values 0, 1, 13 at times 0, 1, 2 rise by 1 and then by 12, and the mean of 6.5 is cut to
        // 3.
        float slope = (rise * out + goOn * in) / (in + out);
        return std::copysign(std::min({std::abs(slope), 3 * std::abs(rise), 3 * std::abs(goOn)}), slope);
    };
    const Vector4& now = key.value;
    return {part(last.x, now.x, next.x), part(last.y, now.y, next.y), part(last.z, now.z, next.z),
            part(last.w, now.w, next.w)};
}

// Needs at least one key, as the index of the last would wrap round otherwise. In a clip that
// doesn't loop, the first and last key keep the empty tangent they were read with.
void Finish(ClipChannel& channel, float length, bool loop) {
    auto& keys = channel.keys;
    bool turns = channel.kind == Kind::Rotation;
    loop = loop && keys.size() > 1;
    // Open means that the last key comes before the clip's end. With length 1.2 and keys at 0 and
    // 0.6, the list becomes -0.6, 0, 0.6, 1.2. The copy of the last key keeps its way, so that key
    // decides how the seam is crossed.
    bool open = loop && keys.back().time < length;
    if (open) {  // round the seam: from the last key on to the first, and before the first comes the last
        Key first = keys.front(), last = keys.back();
        first.time += length;
        last.time -= length;
        keys.push_back(first);
        keys.insert(keys.begin(), last);
    }
    // Each rotation takes the sign nearest to the one before it, since At mixes the four parts one
    // by one and would turn the long way otherwise.
    if (turns)
        for (size_t i = 1; i < keys.size(); i++) keys[i].value = NearTo(keys[i].value, keys[i - 1].value);
    size_t end = keys.size() - 1;
    for (size_t i = 1; i < end; i++) keys[i].tangent = Slope(keys[i - 1], keys[i], keys[i + 1], channel.kind);
    // After the pass over the signs, a key and its twin one length away may hold opposite
    // quaternions; the slope must then change its sign too.
    auto slopeOf = [&](const Key& twin, const Key& key) {
        return twin.tangent * (turns && Dot(twin.value, key.value) < 0 ? -1.0f : 1.0f);
    };
    if (open) {
        // The added keys take the slopes of the keys they were copied from, which now stand second
        // to last and second. This makes the movement run on evenly over the seam.
        keys[0].tangent = slopeOf(keys[end - 1], keys[0]);
        keys[end].tangent = slopeOf(keys[1], keys[end]);
    } else if (loop) {
        Vector4 gap = (turns ? NearTo(keys[end].value, keys[0].value) : keys[end].value) - keys[0].value;
        // The gap is squared, so a difference above 0.001 counts as a jump, and both ends then
        // keep their empty tangents.
        if (Dot(gap, gap) > 1e-6f) return;  // the clip jumps back on purpose
        // The key before the last, moved back by one length, serves as the neighbour that the
        // first key lacks: with length 1 and keys at 0, 0.7 and 1 it stands at -0.3.
        Key before = keys[end - 1];
        before.time -= length;
        keys[0].tangent = Slope(before, keys[0], keys[1], channel.kind);
        keys[end].tangent = slopeOf(keys[0], keys[end]);
    }
}

struct ClipReader {
    Reader& reader;
    AnimationClip& clip;
    ClipChannel::Way way = ClipChannel::Way::Smooth;

    // [[0, value], [0.5, value, "linear"]], or one value that stays.
    void Channel(ClipChannel channel, const Json& json) {
        // Takes the clip's way for the key; a third entry in the key's list replaces it
        // afterwards.
        auto read = [&](float time, const Json& value) {
            channel.keys.push_back({time, ReadKeyValue(reader, value, channel.kind), {}, way});
        };
        // It is a list of keys only if its first entry is a list too. So [0, 1, 0] is one value,
        // kept as a single key at time 0.
        if (!json.is_array() || json.empty() || !json[0].is_array()) {
            read(0, json);
        } else {
            for (size_t i = 0; i < json.size(); i++) {
                Reader::Step step(reader, std::to_string(i));
                const Json& key = json[i];
                if (!key.is_array() || key.size() < 2 || key.size() > 3 || !key[0].is_number()) {
                    reader.Fault("expected a key like [time, value]");
                    continue;
                }
                float time = key[0].get<float>();
                // Equal times are refused as well, because Slope and At divide by the time between
                // two keys.
                if (time < 0 || (!channel.keys.empty() && time <= channel.keys.back().time)) {
                    reader.Fault("keys must go forward in time");
                    continue;
                }
                read(time, key[1]);
                if (key.size() == 3) ReadValue(reader, key[2], channel.keys.back().way);
            }
        }
        // Nothing can be half active, so this overrides whatever way was written.
        if (channel.kind == Kind::Active)
            for (auto& key : channel.keys) key.way = ClipChannel::Way::Stepped;
        // A channel whose keys were all faulty is dropped here; Finish, At and the search for the
        // clip's length read its last key without asking.
        if (!channel.keys.empty()) clip.channels.push_back(std::move(channel));
    }

    void Track(const std::string& path, const Json& json) {
        // The dot is looked for behind the colon, so dots in the path do no harm.
        // "Flame:Lamp.intensity" gives the path "Flame", the component "Lamp" and the field
        // "intensity"; further dots stay in the field.
        size_t colon = path.find(':'), dot = path.find('.', colon == path.npos ? 0 : colon);
        if (colon != path.npos) {
            if (dot == path.npos) return reader.Fault("expected \"Path:Component.field\"");
            return Channel({path.substr(0, colon),
                            Kind::Field,
                            false,
                            path.substr(colon + 1, dot - colon - 1),
                            path.substr(dot + 1),
                            {}},
                           json);
        }
        if (!json.is_object()) return reader.Fault("expected names with keys");
        for (auto& [name, keys] : json.items()) {
            Reader::Step step(reader, name);
            auto member = std::find_if(std::begin(members), std::end(members),
                                       [&](auto& one) { return name == one.name; });
            if (member == std::end(members))
                reader.Fault("clips don't move this");
            else
                Channel({path, member->kind, member->relative, {}, {}, {}}, keys);
        }
    }

    void Clip(const Json& json) {
        if (!json.is_object()) return reader.Fault("expected names with values");
        bool hasLength = false;
        // Read ahead of the loop below, as the tracks take their default way from it wherever it
        // stands in the file.
        if (auto found = json.find("keys"); found != json.end()) {
            Reader::Step step(reader, "keys");
            ReadValue(reader, *found, way);
        }
        for (auto& [name, value] : json.items()) {
            Reader::Step step(reader, name);
            if (name == "name")
                ReadValue(reader, value, clip.name);
            else if (name == "loop")
                ReadValue(reader, value, clip.loop);
            else if (name == "length")
                ReadValue(reader, value, clip.length), hasLength = clip.length > 0;
            else if (name == "tracks" && value.is_object()) {
                for (auto& [path, track] : value.items()) {
                    Reader::Step inside(reader, path);
                    Track(path, track);
                }
            } else if (name == "events" && value.is_array()) {
                for (size_t i = 0; i < value.size(); i++) {
                    Reader::Step inside(reader, std::to_string(i));
                    TimedCall call;
                    ReadValue(reader, value[i], call);
                    // A call that could not be read has kept its empty operation and is left out.
                    if (!call.operation.empty()) clip.events.push_back(std::move(call));
                }
            } else if (name != "keys" && name != "note")
                reader.Fault("clips have nothing of this kind");
        }
        // Stable, so that calls at the same time keep the order in which they were written.
        std::stable_sort(clip.events.begin(), clip.events.end(),
                         [](auto& a, auto& b) { return a.time < b.time; });
        // A length that is missing or not above 0 comes from the latest key. This must happen
        // before Finish, which may add keys beyond the clip's end.
        if (!hasLength)
            for (auto& channel : clip.channels) clip.length = std::max(clip.length, channel.keys.back().time);
        for (auto& channel : clip.channels) Finish(channel, clip.length, clip.loop);
    }
};

}  // namespace

void ReadValue(Reader& reader, const Json& json, TimedCall& call) {
    if (!json.is_array() || json.size() < 2 || !json[0].is_number() || !json[1].is_string())
        return reader.Fault("expected a call like [time, \"Operation\"]");
    call.time = json[0].get<float>();
    call.operation = json[1].get<std::string>();
    CheckOperation(reader, call.operation);
    call.arguments = Json::array();
    // Everything after the name is an argument: [2.5, "LoadScene", "Night"] gives the list
    // ["Night"].
    for (size_t i = 2; i < json.size(); i++) call.arguments.push_back(json[i]);
}

// Time is not wrapped round here: before the first key and after the last their values hold. The
// key at the start of a stretch decides its way. Parts are mixed singly, so a rotation need not
// come back with length 1.
Vector4 ClipChannel::At(float time) const {
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    // The two returns above guarantee that a later key exists, so the search ends. On a key's
    // exact time that key already begins the stretch.
    size_t after = 1;
    while (keys[after].time <= time) after++;
    const Key &a = keys[after - 1], &b = keys[after];
    if (a.way == Way::Stepped) return a.value;
    float span = b.time - a.time, t = (time - a.time) / span;
    if (a.way == Way::Linear) return a.value + (b.value - a.value) * t;
    float s = 1 - t;
    // A cubic through both values with both slopes. The tangents are per second while t runs from
    // 0 to 1, hence the factor span. Halfway, each value counts one half and each tangent an
    // eighth of the span, the second one negative.
    return a.value * (s * s * (1 + 2 * t)) + b.value * (t * t * (3 - 2 * t)) +
           a.tangent * (s * s * t * span) + b.tangent * (-s * t * t * span);
}

Pin<Asset> AnimationClip::Load(const std::string& address, const std::filesystem::path& file) {
    auto text = std::make_shared<const std::string>(Assets::ReadText(file));
    auto clip = New<AnimationClip>();
    clip->name = file.stem().string();
    Reader reader(address, text);
    ClipReader{reader, *clip}.Clip(ParseAuthored(*text));
    return clip;
}

}  // namespace Engine
