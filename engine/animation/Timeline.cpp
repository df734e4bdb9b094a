#include "engine/animation/Timeline.h"

#include <algorithm>

#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"

namespace Engine {

void ReadValue(Reader& reader, const Json& json, TimelineCustom& custom) {
    if (!json.is_object()) return reader.Fault("expected names with values");
    custom.fields = Json::object();
    for (auto& [name, value] : json.items()) {
        Reader::Step step(reader, name);
        if (name == "class")
            ReadValue(reader, value, custom.name);
        else if (name == "start")
            ReadValue(reader, value, custom.start);
        else if (name == "length")
            ReadValue(reader, value, custom.length);
        else
            custom.fields[name] = value;
    }
}

namespace {

// In order of time; each without a length of its own lasts as long as what it plays.
template <class Part, class Length>
float Arrange(std::vector<Part>& parts, Length lengthOf) {
    float end = 0;
    std::stable_sort(parts.begin(), parts.end(), [](auto& a, auto& b) { return a.start < b.start; });
    for (auto& part : parts) {
        if (part.length <= 0) part.length = lengthOf(part);
        end = std::max(end, part.end());
    }
    return end;
}

}  // namespace

Pin<Asset> Timeline::Load(const std::string& address, const std::filesystem::path& file) {
    auto timeline = New<Timeline>();
    timeline->source = std::make_shared<const std::string>(Assets::ReadText(file));
    Reader reader(address, timeline->source);
    ReadValue(reader, ParseAuthored(*timeline->source), *timeline);
    float end = 0;
    for (auto& track : timeline->tracks) {
        end = std::max(end, Arrange(track.animation, [](const TimelineAnimation& part) {
                           return part.clip && part.speed > 0
                                      ? std::max(part.clip->length - part.from, 0.0f) / part.speed
                                      : 0;
                       }));
        for (size_t i = 1; i < track.animation.size(); i++) {
            float overlap = track.animation[i - 1].end() - track.animation[i].start;
            if (track.animation[i].fadeIn <= 0 && overlap > 0) track.animation[i].fadeIn = overlap;
        }
        end = std::max(end, Arrange(track.audio, [](const TimelineSound& part) {
                           return part.clip ? part.clip->length() - part.from : 0;
                       }));
        end = std::max(end, Arrange(track.activation, [](const TimelinePart&) { return 0.0f; }));
        for (auto& part : track.custom) end = std::max(end, part.end());
        for (auto& marker : track.markers) {
            end = std::max(end, marker.time);
            timeline->markers.push_back(marker);
        }
    }
    std::stable_sort(timeline->markers.begin(), timeline->markers.end(),
                     [](auto& a, auto& b) { return a.time < b.time; });
    if (timeline->length <= 0) timeline->length = end;
    return timeline;
}

}  // namespace Engine
