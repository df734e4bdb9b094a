#include "engine/animation/Director.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/Scalar.h"
#include "engine/object/World.h"

namespace Engine {

namespace {

SceneObject* ObjectOf(Object* target) {
    if (auto* component = dynamic_cast<Component*>(target)) return &component->sceneObject();
    return dynamic_cast<SceneObject*>(target);
}

template <class T>
Ref<T> ComponentOf(Object* target) {
    if (auto* typed = dynamic_cast<T*>(target)) return Ref<T>(typed);
    SceneObject* object = ObjectOf(target);
    if (!object) return {};
    auto found = object->GetComponent<T>();
    return found ? found : Ref<T>(object->AddComponent<T>());
}

// Paths that a timeline writes: below the director, or from a root, "/Boat/Seat". What is switched off
// counts, too: a timeline may be there to switch it on.
Ref<SceneObject> At(const Director& director, const std::string& path) {
    Transform* found = nullptr;
    if (path.rfind("/", 0) != 0) {
        found = director.transform().Find(path);
    } else {
        size_t slash = std::min(path.find('/', 1), path.size());
        for (auto& scene : World::scenes())
            for (auto& root : scene->roots())
                if (!found && !root->IsDestroyed() && path.compare(1, slash - 1, root->name) == 0)
                    found = root->transform().Find(path.substr(slash));
    }
    return found ? Ref<SceneObject>(found->sceneObject()) : nullptr;
}

struct SceneReferences : Reader::Resolver {
    explicit SceneReferences(Director& director) : director(director) {}
    void ObjectReference(Reader& reader, const std::string& path,
                         std::function<bool(Object*)> assign) override {
        auto found = At(director, path);
        bool taken = found && assign(found.Get());
        for (size_t i = 0; found && !taken && i < found->components().size(); i++)
            taken = assign(found->components()[i].Get());
        if (!taken) reader.Fault("there is nothing of this kind at \"" + path + "\"");
    }
    Director& director;
};

}  // namespace

void Director::Ready() {
    if (timeline == shown) return;
    Silence();
    playing = false;
    shown = timeline;
    tracks.assign(size_t(trackCount()), {});
    time(0);
}

void Director::Play() {
    Ready();
    if (!timeline) return Log::Error(sceneObject().Path(), ": the director has no timeline");
    if (!playing && now >= timeline->length) time(0);
    playing = true;
}

void Director::Stop() {
    Ready();
    playing = false;
    time(0);
}

void Director::time(float seconds) {
    Ready();
    Silence();
    now = std::clamp(seconds, 0.0f, duration());
    rounds = 0;
    jumped = true;
    nextMarker = 0;
    while (timeline && nextMarker < timeline->markers.size() && timeline->markers[nextMarker].time < now)
        nextMarker++;
}

void Director::Advance(float seconds) {
    Ready();
    if (!playing) return;
    now += seconds * speed;
    if (now < timeline->length) return;
    if (timeline->wrap != TimelineWrap::Loop || timeline->length <= 0) {
        now = timeline->length;
        return;
    }
    rounds += int(now / timeline->length);
    now = std::fmod(now, timeline->length);
    for (auto& track : tracks) track.sounding = -1;
}

int Director::FindTrack(const std::string& name) const {
    for (int i = 0; i < trackCount(); i++)
        if (trackName(i) == name) return i;
    return -1;
}

void Director::Bind(int track, Ref<Object> target) {
    Ready();
    if (track < 0 || track >= trackCount())
        return Log::Error(sceneObject().Path(), ": the timeline has no track ", track);
    Track& one = tracks[size_t(track)];
    one.target = target;
    one.animator = nullptr;
    one.source = nullptr;
    one.sounding = -1;
}

Ref<Object> Director::bound(int track) {
    Ready();
    if (track < 0 || track >= trackCount()) return {};
    Track& one = tracks[size_t(track)];
    const std::string& path = timeline->tracks[size_t(track)].bind;
    if (!one.searched && !one.target && !path.empty()) {
        one.searched = true;
        one.target = At(*this, path);
        if (!one.target)
            Log::Error(timeline->address, ": there is no \"", path, "\" for ", sceneObject().Path());
    }
    return one.target;
}

bool Director::Covers(const TimelinePart& part) const {
    return now >= part.start && (now < part.end() || part.end() >= timeline->length);
}

void Director::Animate(Track& track, const std::vector<TimelineAnimation>& parts) {
    if (!track.animator) track.animator = ComponentOf<Animator>(track.target.Get());
    if (!track.animator) return;
    float left = 1;  // for the parts below: a later one lies over those before it
    for (size_t i = parts.size(); i-- > 0 && left > 0;) {
        const TimelineAnimation& part = parts[i];
        if (now < part.start || !part.clip) continue;
        float since = float(std::min<double>(now, part.end())) - part.start, weight = 1;
        if (part.fadeIn > 0) weight = Clamp01(since / part.fadeIn);
        if (part.fadeOut > 0) weight *= Clamp01((part.end() - float(now)) / part.fadeOut);
        float at = part.from + since * part.speed, length = part.clip->length;
        if (part.clip->loop && length > 0) at -= std::floor(at / length) * length;
        if (weight > 0) track.animator->Show(part.clip, at, weight * left);
        left *= 1 - weight;
    }
}

// What begins while a frame is on its way begins with it, and whole: a clap without its beginning isn't
// heard.
constexpr float longestFrame = 0.11f;

void Director::Sound(Track& track, const std::vector<TimelineSound>& parts) {
    int wanted = -1;
    for (size_t i = 0; i < parts.size(); i++)
        if (parts[i].clip && now >= parts[i].start &&
            now < std::max(parts[i].end(), parts[i].start + longestFrame))
            wanted = int(i);
    if (wanted < 0) {
        bool cut =
            track.sounding >= 0 && parts[size_t(track.sounding)].from + parts[size_t(track.sounding)].length <
                                       parts[size_t(track.sounding)].clip->length() - 0.05f;
        if (cut && track.source) track.source->Stop();  // else it may ring out
        track.sounding = -1;
        return;
    }
    if (!track.source) track.source = ComponentOf<AudioSource>(track.target ? track.target.Get() : this);
    // Those that sound from the director's place don't cut each other off.
    bool isTaken = std::any_of(tracks.begin(), tracks.end(),
                               [&](Track& one) { return &one != &track && one.source == track.source; });
    if (isTaken && !track.target) {
        auto& voice = sceneObject().AddComponent<AudioSource>();
        voice.settings() = track.source->settings();
        track.source = Ref<AudioSource>(&voice);
    }
    const TimelineSound& part = parts[size_t(wanted)];
    if (speed == 0) {
        track.held |= track.source->isPlaying();
        return track.source->Pause();
    }
    if (track.sounding == wanted && !track.held) return;
    if (track.sounding != wanted) {
        track.source->Stop();
        track.source->clip = part.clip;
        float late = float(now) - part.start;
        track.source->time(part.from + (late < longestFrame ? 0 : late));
    }
    track.sounding = wanted;
    track.held = false;
    track.source->Play();
}

void Director::Silence() {
    for (auto& track : tracks) {
        if (track.sounding >= 0 && track.source) track.source->Stop();
        track.sounding = -1;
        track.held = false;
    }
}

void Director::Step(float seconds, float unscaledSeconds) {
    Ready();
    if (!playing) return;
    if (!manual) Advance(timeline->unscaled ? unscaledSeconds : seconds);
    Pin<Timeline> stepped = timeline;  // what is switched on may replace it
    for (size_t i = 0; i < tracks.size() && isPlaying(); i++) {
        const TimelineTrack& authored = timeline->tracks[i];
        Ref<Object> target = bound(int(i));
        // Switched on first, so that its first frame already shows it in its pose.
        SceneObject* object = authored.activation.empty() ? nullptr : ObjectOf(target.Get());
        if (object)
            object->SetActive(std::any_of(authored.activation.begin(), authored.activation.end(),
                                          [&](auto& part) { return Covers(part); }));
        if (!isPlaying() || timeline != stepped) return;
        if (!authored.animation.empty() && target) Animate(tracks[i], authored.animation);
        if (!authored.audio.empty()) Sound(tracks[i], authored.audio);
    }
}

Pin<TimelineBehaviour> Director::Make(const TimelineCustom& custom, size_t track, size_t index) {
    Reader reader(timeline->address, timeline->source);
    Reader::Step a(reader, "tracks"), b(reader, std::to_string(track)), c(reader, "custom"),
        d(reader, std::to_string(index));
    const ClassInfo* info = Classes::Find(custom.name);
    auto made = info && info->create ? info->create().As<TimelineBehaviour>() : Pin<TimelineBehaviour>();
    if (!made) {
        reader.Fault("there is no timeline behaviour \"" + custom.name + "\"");
        return New<TimelineBehaviour>();
    }
    SceneReferences references(*this);
    reader.resolver = &references;
    info->Read(reader, custom.fields, *made);
    return made;
}

void Director::Process() {
    Pin<Timeline> processed = timeline;  // a part may replace it
    auto goesOn = [&] { return isPlaying() && timeline == processed; };
    for (size_t i = 0; i < tracks.size() && goesOn() && speed != 0; i++) {
        auto& parts = timeline->tracks[i].custom;
        auto& behaviours = tracks[i].behaviours;
        while (behaviours.size() < parts.size())
            behaviours.push_back(Make(parts[behaviours.size()], i, behaviours.size()));
        for (size_t j = 0; j < parts.size() && goesOn(); j++) {
            if (!Covers(parts[j])) continue;
            Pin<TimelineBehaviour> one = behaviours[j];
            Guarded(one->ClassName(),
                    [&] { one->Process(*this, bound(int(i)).Get(), float(now) - parts[j].start); });
        }
    }
}

void Director::Mark() {
    Pin<Timeline> marked = timeline;  // a marker may take it away
    jumped = false;
    while (isPlaying() && timeline == marked && speed != 0 && !jumped) {
        if (nextMarker < marked->markers.size() && (rounds > 0 || marked->markers[nextMarker].time <= now)) {
            const TimedCall& marker = marked->markers[nextMarker++];
            SceneObject& hears = receiver ? *receiver : sceneObject();
            if (!hears.SendMessage(marker.operation, marker.arguments))
                Log::Error(marked->address, ": nothing at ", hears.Path(), " answers to ", marker.operation);
            // Who halts it there sees that moment, however far a long frame has gone.
            if (speed == 0 && timeline == marked && !jumped && rounds == 0) now = marker.time;
        } else if (rounds > 0) {
            rounds--;
            nextMarker = 0;
        } else {
            if (marked->wrap == TimelineWrap::None && now >= marked->length) Stop();
            return;
        }
    }
}

void Director::OnEnabled() {
    Animation::directors.Enter(*this);
    if (playOnEnable) Play();
}

void Director::OnDisabled() {
    Animation::directors.Leave(*this);
    Stop();
}

}  // namespace Engine
