#pragma once

#include "engine/animation/Timeline.h"
#include "engine/object/SceneObject.h"

namespace Engine {

class Director;

// A kind of clip of a timeline that the game adds: described and known by name, its fields written in the timeline.
// References in them are paths below the director. Each director has its own.
class TimelineBehaviour : public Object {
    LAMPLIT_OBJECT(TimelineBehaviour, ())

public:
    // Each frame in which the clip is played, with what its track is bound to (maybe null); after all poses are made.
    virtual void Process(Director& director, Object* bound, float seconds) {}
};

// Plays a timeline on things of its scene.
class Director : public Component {
    LAMPLIT_OBJECT(Director, (Component), timeline, playOnEnable, receiver, Play, Stop)

public:
    Pin<Timeline> timeline;     // may be replaced at any time; that stops what plays
    bool playOnEnable = false;
    Ref<SceneObject> receiver;  // whose components the markers call; else those beside the director
    float speed = 1;            // 0 is a pause: the time stands, everything stays as it is
    bool manual = false;        // time goes on by Advance alone

    // On from where its time stands.
    void Play();
    void Stop();  // and back to its beginning
    bool isPlaying() const { return playing; }

    float time() const { return float(now); }
    // Markers in between aren't called; those from there on are when they are played.
    void time(float seconds);
    void Advance(float seconds);
    float duration() const { return timeline ? timeline->length : 0; }

    // The tracks in the order of the timeline. Any object or component may be bound, also while it plays.
    int trackCount() const { return timeline ? int(timeline->tracks.size()) : 0; }
    const std::string& trackName(int track) const { return timeline->tracks.at(size_t(track)).name; }
    int FindTrack(const std::string& name) const;  // the first of that name, or -1
    void Bind(int track, Ref<Object> target);
    Ref<Object> bound(int track) const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Animation;
    double now = 0;
    bool playing = false;
};

}  // namespace Engine
