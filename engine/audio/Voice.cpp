#define AL_ALEXT_PROTOTYPES
#include "engine/audio/Voice.h"

#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/Speakers.h"
#include "engine/object/Log.h"

namespace Engine {

// A long clip is read ahead far enough to play on while a level loads.
constexpr int partsPerSecond = 5, partsAhead = 20, partsAtStart = 3, partsPerFrame = 2;
constexpr float fade = 0.05f;

static void Upload(ALuint buffer, const AudioClip& clip, const std::vector<int16_t>& samples) {
    alBufferData(buffer, clip.channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 ALsizei(samples.size() * sizeof(int16_t)), clip.samplesPerSecond());
}

static void Reverse(std::vector<int16_t>& samples, int channels) {
    std::reverse(samples.begin(), samples.end());
    if (channels == 2)
        for (size_t i = 0; i + 1 < samples.size(); i += 2) std::swap(samples[i], samples[i + 1]);
}

AudioClip::Uploaded::~Uploaded() {
    if (!Speakers::isOpen() || opening != Speakers::openings()) return;
    alDeleteBuffers(1, &forwards);
    alDeleteBuffers(1, &backwards);
}

Voice::Voice() {
    alGenSources(1, &source);
    alSourcei(source, AL_SOURCE_RELATIVE, AL_TRUE);
}

Voice::~Voice() {
    Stop();
    alDeleteSources(1, &source);
    alDeleteBuffers(ALsizei(buffers.size()), buffers.data());
}

ALuint Voice::Whole(bool backwards) {
    auto& uploaded = clip->uploaded;
    if (!uploaded || uploaded->opening != Speakers::openings()) {
        uploaded = std::make_unique<AudioClip::Uploaded>();
        uploaded->opening = Speakers::openings();
    }
    ALuint& buffer = backwards ? uploaded->backwards : uploaded->forwards;
    if (!buffer) {
        auto samples = clip->samples();
        if (backwards) Reverse(samples, clip->channels());
        alGenBuffers(1, &buffer);
        Upload(buffer, *clip, samples);
    }
    return buffer;
}

void Voice::Start(const Pin<AudioClip>& what, double seconds, const Sound& sound) {
    clip = what;
    int64_t frame =
        std::clamp<int64_t>(std::llround(seconds * clip->samplesPerSecond()), 0, clip->frames() - 1);
    bool backwards = sound.pitch < 0;
    if (clip->isStreamed()) {
        if (!Guarded(clip->address.c_str(), [&] { file = std::make_unique<SoundFile>(clip->source()); }))
            return;
        if (buffers.empty()) {
            buffers.resize(partsAhead);
            alGenBuffers(partsAhead, buffers.data());
        }
        unused = buffers;
        next = frame;
    } else {
        ALuint whole = 0;
        if (!Guarded(clip->address.c_str(), [&] { whole = Whole(backwards); })) return;
        alSourcei(source, AL_BUFFER, ALint(whole));
        alSourcei(source, AL_SAMPLE_OFFSET, ALint(backwards ? clip->frames() - 1 - frame : frame));
    }
    Set(sound);
    alSourcei(source, AL_LOOPING, sound.loop && !file);
    if (file)
        ReadOn(partsAtStart);
    else
        alSourcePlay(source);
}

void Voice::Set(const Sound& sound) {
    if (sound.gain != now.gain) alSourcef(source, AL_GAIN, sound.gain);
    if (sound.pitch != now.pitch) alSourcef(source, AL_PITCH, std::abs(sound.pitch));
    if (sound.loop != now.loop && !file) alSourcei(source, AL_LOOPING, sound.loop);
    if (!(sound.direction == now.direction))
        alSource3f(source, AL_POSITION, sound.direction.x, sound.direction.y, -sound.direction.z);
    if (sound.radius != now.radius) alSourcef(source, AL_SOURCE_RADIUS, sound.radius);
    if (sound.placed != now.placed)
        alSourcei(source, AL_SOURCE_SPATIALIZE_SOFT, sound.placed ? AL_TRUE : AL_AUTO_SOFT);
    if (sound.treble != now.treble || sound.reverb != now.reverb) {
        ALuint filter = Speakers::filter();  // the source copies it
        alFilterf(filter, AL_LOWPASS_GAINHF, sound.treble);
        alFilterf(filter, AL_LOWPASS_GAIN, 1);
        alSourcei(source, AL_DIRECT_FILTER, sound.treble < 1 ? ALint(filter) : AL_FILTER_NULL);
        alFilterf(filter, AL_LOWPASS_GAIN, sound.reverb);
        alSource3i(source, AL_AUXILIARY_SEND_FILTER,
                   sound.reverb > 0 ? ALint(Speakers::reverb()) : AL_EFFECTSLOT_NULL, 0, ALint(filter));
    }
    now = sound;
}

void Voice::Leave() {
    Sound silent = now;
    silent.gain = 0;
    Set(silent);
    leaving = fade;
    leftNow = true;
}

void Voice::Update(float seconds) {
    if (leaving == 0) {
        if (file) ReadOn(partsPerFrame);
    } else if (!std::exchange(leftNow, false) && (leaving -= seconds) <= 0) {  // not by those before it left
        Stop();
    }
}

void Voice::ReadOn(int parts) {
    ALint state = 0, played = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    if (played > 0) {
        unused.resize(unused.size() + size_t(played));
        alSourceUnqueueBuffers(source, played, unused.data() + unused.size() - played);
    }
    bool backwards = now.pitch < 0;
    const int64_t frames = clip->frames(), part = clip->samplesPerSecond() / partsPerSecond,
                  end = backwards ? 0 : frames;
    for (; parts > 0 && !unused.empty(); parts--) {
        if (next == end) {
            if (!now.loop) break;
            next = frames - end;
        }
        int64_t from = backwards ? std::max<int64_t>(next - part, 0) : next;
        auto samples = file->Read(from, backwards ? next - from : part);
        if (samples.empty()) {  // the file is shorter than it says
            next = end;
            continue;
        }
        next = backwards ? from : from + int64_t(samples.size()) / clip->channels();
        if (backwards) Reverse(samples, clip->channels());
        Upload(unused.back(), *clip, samples);
        alSourceQueueBuffers(source, 1, &unused.back());
        unused.pop_back();
    }
    ALint queued = 0;
    alGetSourcei(source, AL_BUFFERS_QUEUED, &queued);
    if (state != AL_PLAYING && queued > 0) alSourcePlay(source);
}

void Voice::Stop() {
    alSourceStop(source);
    alSourcei(source, AL_BUFFER, 0);
    file = nullptr;
    clip = nullptr;
    leaving = 0;
}

}  // namespace Engine
