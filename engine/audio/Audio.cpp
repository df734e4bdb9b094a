#include "engine/audio/Audio.h"

#include <sndfile.h>

#include <algorithm>
#include <stdexcept>

#include "engine/asset/Assets.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioReverbZone.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Sound.h"
#include "engine/audio/SoundLog.h"
#include "engine/audio/Speakers.h"
#include "engine/audio/Voice.h"
#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/Transform.h"

namespace Engine {

namespace {

constexpr size_t mostHeard = 32, spare = 8;  // spare ones let others fade out meanwhile
constexpr float inaudible = 0.001f;
constexpr float fadeToPause = 0.4f;  // seconds

struct Heard {
    AudioSource* source;
    Sound sound;
    float loudness;  // 0: needs no voice
};

std::vector<Pin<AudioSource>> sources;  // that play
std::vector<std::unique_ptr<Voice>> voices;
std::vector<Heard> heardNow;
Ear ear;
bool held = false;
float pause = 0;        // how far it has come, 0 to 1
bool isLoud = false;    // by the machine's own speakers, whenever it has some
float untilSearch = 0;  // for others
constexpr int fileRate = 44100;
std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> written{nullptr, sf_close};
std::unique_ptr<SoundLog> soundLog;

void MakeVoices() {
    for (size_t i = 0; i < mostHeard + spare; i++) voices.push_back(std::make_unique<Voice>());
}

void Listen() {
    auto listener = AudioListener::live();
    if (listener) {
        ear.position = listener->transform().position();
        ear.rotation = listener->transform().rotation();
    }
    ear.zoneReverb = ear.ownReverb = 0;
    const AudioReverbZone* strongest = nullptr;
    float most = 0;
    bool own = false;  // what the ear carries along goes before all places
    for (auto& zone : AudioReverbZone::live()) {
        if (!zone || own) continue;
        float share = zone->ShareAt(ear.position);
        if (share <= 0) continue;
        own = listener && &zone->sceneObject() == &listener->sceneObject();
        if (own || share >= most) strongest = zone.Get(), most = share;
    }
    if (!strongest) return;
    (own ? ear.ownReverb : ear.zoneReverb) = most;
    Speakers::SetReverb(strongest->reverbPreset);
}

bool GoesOnInPause(const AudioSource& source) {
    return source.mixerGroup && source.mixerGroup->gainInPause() > 0;
}

// The more important first, then the louder.
bool Before(const Heard& a, const Heard& b) {
    bool heardA = a.loudness > 0, heardB = b.loudness > 0;
    if (heardA != heardB) return heardA;
    if (a.source->priority != b.source->priority) return a.source->priority < b.source->priority;
    return a.loudness > b.loudness;
}

}  // namespace

void Audio::Open(bool silent) {
    Close();
    isLoud = !silent;
    if (silent) return;
    if (Speakers::Open()) return MakeVoices();
    Log::Info("this machine has no sound device: the game runs without sound");
}

bool Audio::OpenForHearing(int samplesPerSecond) {
    Close();
    if (!Speakers::OpenInMemory(samplesPerSecond)) return false;
    MakeVoices();
    return true;
}

std::vector<float> Audio::Hear(float seconds) {
    return Speakers::Render(seconds);
}

void Audio::OpenForFile(const std::filesystem::path& file) {
    if (!OpenForHearing(fileRate)) throw std::runtime_error("sound can't be written on this machine");
    SF_INFO info{0, fileRate, 2, SF_FORMAT_WAV | SF_FORMAT_FLOAT, 0, 0};
    written.reset(sf_open(file.c_str(), SFM_WRITE, &info));
    if (!written) throw std::runtime_error(file.string() + ": " + sf_strerror(nullptr));
    soundLog = std::make_unique<SoundLog>(std::filesystem::path(file).replace_extension(".sounds"));
}

// Who pulls his headphones out, or restarts the system's sound, goes on hearing by whatever is there.
void Audio::FindSpeakers(float seconds) {
    constexpr float again = 3;
    if (!isLoud || Speakers::isConnected() || (untilSearch -= seconds) > 0) return;
    untilSearch = again;
    ForgetVoices();
    if (Speakers::Open()) MakeVoices();
}

void Audio::Enter(AudioSource& source) {
    Pin<AudioSource> pin(&source);
    if (std::find(sources.begin(), sources.end(), pin) == sources.end()) sources.push_back(std::move(pin));
}

void Audio::Update(float seconds) {
    for (auto& source : sources)
        if (source->isPlaying() && !isHeld(*source)) source->Advance(seconds);
    std::erase_if(sources, [](auto& source) { return !source->isPlaying(); });
    FindSpeakers(seconds);
    if (voices.empty()) return;

    Speakers::BeginChanges();
    for (auto& voice : voices)
        if (!voice->isFree()) voice->Update(seconds);
    Listen();
    pause = MoveTowards(pause, held ? 1 : 0, seconds / fadeToPause);
    ChooseHeard();
    GiveVoices();
    Speakers::EndChanges();
    if (!written) return;
    auto samples = Speakers::Render(seconds);
    sf_write_float(written.get(), samples.data(), sf_count_t(samples.size()));
    soundLog->EndFrame(seconds);
}

void Audio::ChooseHeard() {
    heardNow.clear();
    for (auto& source : sources) {
        Sound sound = source->HeardFrom(ear);
        bool isSilent = sound.gain < inaudible || sound.pitch == 0 || isHeld(*source);
        if (GoesOnInPause(*source)) sound.gain *= Lerp(1, source->mixerGroup->gainInPause(), pause);
        // A little more for one that has a voice, so that two of a loudness don't take turns.
        heardNow.push_back({source.Get(), sound, isSilent ? 0 : sound.gain * (source->voice ? 1.2f : 1)});
    }
    if (heardNow.size() <= mostHeard) return;
    std::nth_element(heardNow.begin(), heardNow.begin() + mostHeard, heardNow.end(), Before);
    for (size_t i = mostHeard; i < heardNow.size(); i++) heardNow[i].loudness = 0;
}

void Audio::GiveVoices() {
    for (auto& [source, sound, loudness] : heardNow)
        if (loudness == 0 || (source->voice && source->voice->isBackwards() != (sound.pitch < 0)))
            source->GiveUpVoice();
    for (auto& [source, sound, loudness] : heardNow) {
        if (loudness == 0) continue;
        if (soundLog) soundLog->Hear(*source, source->current->address, source->position, sound);
        if (source->voice) {
            source->voice->Set(sound);
            continue;
        }
        auto free = std::find_if(voices.begin(), voices.end(), [](auto& voice) { return voice->isFree(); });
        if (free == voices.end()) break;
        source->voice = free->get();
        source->voice->Start(source->current, source->position, sound);
    }
}

bool Audio::paused() {
    return held;
}

void Audio::paused(bool value) {
    held = value;
}

bool Audio::isHeld(const AudioSource& source) {
    return held && !source.ignoreListenerPause && !GoesOnInPause(source);
}

int Audio::playing() {
    return int(
        std::count_if(sources.begin(), sources.end(), [](auto& source) { return source->isPlaying(); }));
}

int Audio::heard() {
    return int(
        std::count_if(sources.begin(), sources.end(), [](auto& source) { return source->voice != nullptr; }));
}

void Audio::Clear() {
    for (auto& source : std::exchange(sources, {})) source->Stop();
    held = false;
    pause = 0;
    ear = {};
}

void Audio::ForgetVoices() {
    for (auto& source : sources) source->voice = nullptr;
    voices.clear();
}

void Audio::Close() {
    isLoud = false;
    untilSearch = 0;
    ForgetVoices();
    written.reset();
    soundLog.reset();
    Speakers::Close();
}

void AddAudioClasses() {
    Classes::Add<AudioSource, AudioListener, AudioReverbZone>();
    for (const char* ending : {".ogg", ".wav"}) Assets::AddKind(ending, AudioClip::Load);
    Assets::AddKind(".mixer", AudioMixer::Load);
}

}  // namespace Engine
