#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/audio/AudioClip.h"

namespace Engine {

LAMPLIT_DEFINE_ENUM(TimelineWrap, None, Hold, Loop)  // at the end: stop, hold the last moment, begin again

struct TimelinePart {
    LAMPLIT_DESCRIBE(TimelinePart, (), start, length)
    float start = 0, length = 0;  // without a length: as long as what it plays
    float end() const { return start + length; }
};

struct TimelineAnimation : TimelinePart {
    LAMPLIT_DESCRIBE(TimelineAnimation, (TimelinePart), clip, from, speed, fadeIn, fadeOut)
    Pin<AnimationClip> clip;
    float from = 0, speed = 1;  // where in the clip it begins
    // Parts that overlap fade into each other. The last pose is held until the next part, unless it fades
    // out.
    float fadeIn = 0, fadeOut = 0;
};

struct TimelineSound : TimelinePart {
    LAMPLIT_DESCRIBE(TimelineSound, (TimelinePart), clip, from)
    Pin<AudioClip> clip;
    float from = 0;
};

// A TimelineBehaviour with its own fields: {"class": "Follow", "start": 0, "length": 5, "target":
// "Boat/Seat"}.
struct TimelineCustom : TimelinePart {
    std::string name;
    Json fields;
};
void ReadValue(Reader& reader, const Json& json, TimelineCustom& custom);

struct TimelineTrack {
    LAMPLIT_DESCRIBE(TimelineTrack, (), name, bind, animation, activation, audio, markers, custom)
    std::string name;
    std::string bind;  // below the director, or "/From/Root"; most are bound by the game
    std::vector<TimelineAnimation> animation;  // of the bound animator, or of any object
    std::vector<TimelinePart> activation;      // the bound object is active in these, and only in these
    std::vector<TimelineSound> audio;          // from the bound source, or else from the director's place
    std::vector<TimedCall> markers;
    std::vector<TimelineCustom> custom;
};

// A cutscene (.timeline): what happens when, on tracks that a Director binds to things of its scene.
//   {"wrap": "hold", "tracks": [
//      {"name": "PlayerAnim", "animation": [{"clip": "Clips/Player/Kneel.clip", "start": 1, "fadeIn": 0.2}]},
//      {"name": "Gate", "bind": "Court/Gate", "activation": [{"start": 2, "length": 3}]},
//      {"name": "Bell", "audio": [{"clip": "Sounds/Bell.wav", "start": 0.5}]},
//      {"name": "Marks", "markers": [[2.5, "LoadScene", "Night"], [5, "OnComplete"]]}]}
// It ends with its last part or marker, unless it says a length of its own.
class Timeline : public Asset {
    LAMPLIT_OBJECT(Timeline, (Asset), length, wrap, unscaled, tracks)

public:
    float length = 0;
    TimelineWrap wrap = TimelineWrap::None;
    bool unscaled = false;  // goes on while the game stands
    std::vector<TimelineTrack> tracks;

    std::vector<TimedCall> markers;  // of all tracks, by time
    std::shared_ptr<const std::string> source;

    static Pin<Asset> Load(const std::string& address, const std::filesystem::path& file);
};

}  // namespace Engine
