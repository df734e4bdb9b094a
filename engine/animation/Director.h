#pragma once

#include "engine/animation/Timeline.h"
#include "engine/animation/TimelineBehaviour.h"
#include "engine/object/SceneObject.h"

namespace Engine {

class Animator;
class AudioSource;

// Plays a timeline on things of its scene.
class Director : public Component {
    LAMPLIT_OBJECT(Director, (Component), timeline, playOnEnable, receiver, Play, Stop)

public:
    Pin<Timeline> timeline;  // may be replaced at any time; that stops what plays
    bool playOnEnable = false;
    Ref<SceneObject> receiver;  // whose components the markers call; else those beside the director
    float speed = 1;            // 0 is a pause: the time stands, everything stays as it is
    bool manual = false;        // time goes on by Advance alone

    void Play();  // on from where its time stands
    void Stop();  // and back to its beginning; things stay as they are
    bool isPlaying() const { return playing && timeline == shown; }

    float time() const { return float(now); }
    // Markers in between aren't called; those from there on are, when they are played.
    void time(float seconds);
    void Advance(float seconds);
    float duration() const { return timeline ? timeline->length : 0; }

    // The tracks in the order of the timeline. Any object or component may be bound, also while it plays.
    int trackCount() const { return timeline ? int(timeline->tracks.size()) : 0; }
    const std::string& trackName(int track) const { return timeline->tracks.at(size_t(track)).name; }
    int FindTrack(const std::string& name) const;  // the first of that name, or -1
    void Bind(int track, Ref<Object> target);
    Ref<Object> bound(int track);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Animation;
    struct Track {
        Ref<Object> target;
        bool searched = false;  // for what the timeline binds it to
        Ref<Animator> animator;
        Ref<AudioSource> source;
        int sounding = -1;  // the part that is heard
        bool held = false;  // by a pause
        std::vector<Pin<TimelineBehaviour>> behaviours;
    };

    void Ready();
    void Step(float seconds, float unscaledSeconds);
    void Process();
    void Mark();
    void Animate(Track& track, const std::vector<TimelineAnimation>& parts);
    void Sound(Track& track, const std::vector<TimelineSound>& parts);
    void Silence();
    Pin<TimelineBehaviour> Make(const TimelineCustom& custom, size_t track, size_t index);
    bool Covers(const TimelinePart& part) const;

    Pin<Timeline> shown;  // what the tracks below belong to
    std::vector<Track> tracks;
    double now = 0;
    bool playing = false;
    size_t nextMarker = 0;
    int rounds = 0;       // begun anew since the markers were last called
    bool jumped = false;  // the time was set
};

}  // namespace Engine
