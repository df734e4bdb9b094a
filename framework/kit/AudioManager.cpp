#include "framework/kit/AudioManager.h"

#include <map>

#include "engine/asset/Template.h"
#include "engine/audio/Audio.h"
#include "engine/math/Scalar.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/time/Tween.h"
#include "framework/core/loading/AssetLoad.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/run/Above.h"
#include "framework/kit/AudioRoom.h"

namespace Module {

constexpr const char* AudioPrefabPath = "AudioCompont/AudioPrefab.prefab";
constexpr const char* MixerPath = "AudioData/Mixer/Mixer.mixer";
constexpr int PoolNum = 50;               // voices made ahead of use; more are made when they are needed
constexpr Vector3 nowhere{0, -10000, 0};  // where flat sounds are, so that no room muffles them

// Of one run of the game; it ends with the service's object.
static struct {
    Ref<AudioManager> service;
    Ref<AudioSourceProxy> bgmProxy;
    Ref<AudioListener> listener;
    Pin<AudioDataSO> audioData;
    Pin<AudioMixer> mixer;
    std::vector<Ref<AudioSourceProxy>> sources;  // all that are in use
    std::vector<Ref<AudioSourceProxy>> held;     // by the game's pause, not by their owner
    std::vector<Ref<AudioRoom>> rooms;
    std::map<std::string, std::vector<Ref<AudioSourceProxy>>> groups;
    std::map<std::string, Pin<AudioClip>> clips;  // heard already, by address
    std::map<std::string, float> places;          // where each piece of music was left, in seconds
} sound;

void AudioManager::Init(const Pin<AsyncLoadProcess>& process) {
    process->Reset();
    auto& object = SceneObject::Create("AudioManager");
    World::Keep(object);
    sound.service = object.AddComponent<AudioManager>();
    sound.bgmProxy = SceneObject::Create("BGM", &object).AddComponent<AudioSourceProxy>();
    sound.bgmProxy->transform().position(nowhere);
    sound.listener = SceneObject::Create("AudioListener", &object).AddComponent<AudioListener>();
    sound.mixer = Assets::Get<AudioMixer>(MixerPath);
    AudioSource::standard = GetMixer("Environment");  // as loud as without one
    ObjectPool::Cache(AudioPrefabPath, PoolNum);
    AssetLoad::PreloadAsset("AudioData/AudioData.asset", [process](const AssetHandle& handle) {
        sound.audioData = handle->Result<AudioDataSO>();
        if (!sound.audioData) Log::Error("the game has no sounds: AudioData/AudioData.asset is missing");
        process->SetComplete();
    });
}

void AudioManager::OnDestroyed() {
    if (sound.service.Raw() == this) sound = {};
}

Ref<AudioSourceProxy> AudioManager::BGMProxy() {
    return sound.bgmProxy;
}
Pin<AudioMixerGroup> AudioManager::GetMixer(const std::string& name) {
    return sound.mixer ? sound.mixer->Group(name) : nullptr;
}
void AudioManager::UseListener(bool on) {
    if (sound.listener) sound.listener->enabled(on);
}

// -80 dB is silence; from -30 dB on a volume is worth hearing.
static float VolumeLerp(float volume) {
    return volume <= 0 ? -80 : Lerp(-30, 0, std::min(volume, 1.0f));
}

// What the player has set for a parameter of the mixer.
static struct Level {
    const char* parameter;
    float volume = 1;
    bool isMuted = false;
    void Set(float to, bool mute) {
        volume = to;
        isMuted = mute;
        if (auto mixer = Assets::Get<AudioMixer>(MixerPath))
            mixer->parameter(parameter, VolumeLerp(isMuted ? 0 : volume));
    }
} music{"MusicVolume"}, effects{"SoundVolume"};

void AudioManager::SetMusicVolume(float volume) {
    music.Set(volume, music.isMuted);
}
void AudioManager::SetAudioVolume(float volume) {
    effects.Set(volume, effects.isMuted);
}
void AudioManager::MuteMusic(bool mute) {
    music.Set(music.volume, mute);
}
void AudioManager::MuteAudio(bool mute) {
    effects.Set(effects.volume, mute);
}

void AudioManager::RegisterAudio(AudioSourceProxy& proxy) {
    sound.sources.push_back(proxy);
}
void AudioManager::UnRegisterAudio(const AudioSourceProxy& proxy) {
    for (auto* voices : {&sound.sources, &sound.held})
        std::erase_if(*voices, [&](auto& one) { return one.Raw() == &proxy; });
}

void AudioManager::OnFrame() {
    for (auto& proxy : std::vector(sound.sources))
        if (Pin<AudioSourceProxy> stays = proxy; proxy) proxy->UpdateLogic();  // a listener may destroy it
    for (auto& room : sound.rooms)
        if (room) room->UpdateLogic();
}

const std::vector<Ref<AudioSourceProxy>>& AudioManager::Sources() {
    return sound.sources;
}
void AudioManager::RegisterRoom(AudioRoom& room) {
    sound.rooms.push_back(room);
}
void AudioManager::UnRegisterRoom(AudioRoom& room) {
    std::erase(sound.rooms, Ref(room));
}

void AudioManager::PauseAll() {
    Audio::paused(true);
    for (auto& proxy : std::vector(sound.sources)) {
        if (!proxy || proxy->status() != AudioSourceStatus::Playing || !Audio::isHeld(*proxy->source))
            continue;
        proxy->Pause();
        sound.held.push_back(proxy);
    }
}

void AudioManager::ResumeAll() {
    Audio::paused(false);
    for (auto& proxy : std::exchange(sound.held, {}))
        if (proxy) proxy->Resume();
}

// What was heard before answers at once.
bool AudioManager::GetAudioClip(const std::string& name, const ClipAnswer& answer, bool fromSequenceBegin) {
    auto data = sound.audioData;
    auto* unit = data ? data->Find(name) : nullptr;
    if (!unit) {
        Log::Error("无法找到音频配置，检查Bundles/AudioData配置: ", name);
        return false;
    }
    auto* path = AudioDataSO::GetAudioPath(*unit, fromSequenceBegin);
    if (!path || path->path.empty()) {
        Log::Error("无法找到音频文件: ", name);
        return false;
    }
    if (auto known = sound.clips.find(path->path); known != sound.clips.end())
        return answer(Pin(known->second), *unit, *path), true;
    AssetLoad::PreloadAsset(path->path, [=, keepsUnit = data](const AssetHandle& handle) {
        auto clip = handle->Result<AudioClip>();
        if (clip && sound.service) sound.clips[handle->address] = clip;
        answer(clip, *unit, *path);
    });
    return true;
}

// For this voice, unless something else is asked of it meanwhile. False when nothing will ever come of it.
bool AudioManager::Load(const std::string& name, AudioSourceProxy& proxy, bool fromSequenceBegin,
                        Answer answer) {
    int request = ++proxy.request;
    auto arrived = [=, proxy = Ref(proxy)](auto& clip, auto& unit, auto& path) {
        if (!proxy || proxy->request != request) return;
        if (!clip) return (void)GiveUp(*proxy);
        if (auto group = GetMixer(unit.mixerName)) proxy->SetMixerGroup(group);
        proxy->SetLowPassRange(path.lowpassRange);
        answer(clip);
    };
    bool comes = GetAudioClip(name, arrived, fromSequenceBegin);
    if (!comes) proxy.request--;  // what it waits for already still counts
    return comes;
}

void AudioManager::ReleaseAudioClip(const std::string& name) {
    if (name.empty() || !sound.audioData) return;
    auto* unit = sound.audioData->Find(name);
    if (!unit) return Log::Error(name, "回收没找到unit");
    if (!unit->autoRelease) return;
    for (auto& variant : unit->paths)
        if (sound.clips.erase(variant.path)) AssetLoad::Release(variant.path);
}

Ref<AudioSourceProxy> AudioManager::TakeProxy(const std::string& group) {
    auto pool = ObjectPool::GetPool(AudioPrefabPath, ObjectPool::poolRoot());
    auto proxy = pool->GetObjectSync<AudioSourceProxy>();
    if (!proxy) {  // one more, just like the others
        auto source = Assets::Get<Template>(AudioPrefabPath);
        auto& object = source ? source->Instantiate() : SceneObject::Create("AudioPrefab");
        ExtendUtil::AddOrGetComponent<AudioSourceProxy>(object);
        pool->AddNewToPoolFromOutside(object);
        proxy = pool->GetObjectSync<AudioSourceProxy>();
    }
    TryAddGroup(*proxy, group);
    return proxy;
}

Ref<AudioSourceProxy> AudioManager::Start(const std::string& name, const Ref<AudioSourceProxy>& proxy,
                                          AudioFlag flag) {
    bool comes =
        Load(name, *proxy, false, [=](const Pin<AudioClip>& clip) { proxy->Play(clip, flag, name); });
    return comes || !GiveUp(*proxy) ? proxy : nullptr;
}

// Nothing will come of it: a voice taken for this goes back, one that had an owner before stays with it.
bool AudioManager::GiveUp(AudioSourceProxy& proxy) {
    if (proxy.status() != AudioSourceStatus::Loading) return false;
    ObjectPool::ReturnToPool(&proxy);
    return true;
}

Ref<AudioSourceProxy> AudioManager::PlayUI(const std::string& name, bool loop) {
    auto proxy = TakeProxy("");
    proxy->transform().position(nowhere);
    return Start(name, proxy, loop ? AudioFlag::UI | AudioFlag::Loop : AudioFlag::UI);
}

Ref<AudioSourceProxy> AudioManager::Play(const std::string& name, const Vector3& position, AudioFlag flag,
                                         const std::string& group) {
    auto proxy = TakeProxy(group);
    proxy->transform().position(position);
    return Start(name, proxy, flag);
}

Ref<AudioSourceProxy> AudioManager::Play(const std::string& name, const Transform& playParent, AudioFlag flag,
                                         const std::string& group, const Ref<AudioSourceProxy>& proxyModel) {
    bool isFree = proxyModel && proxyModel->status() != AudioSourceStatus::Pool;
    auto proxy = isFree ? proxyModel : TakeProxy(group);
    proxy->attachTrans = playParent;
    return Start(name, proxy, flag);
}

Ref<AudioSourceProxy> AudioManager::Play(const std::string& name, const AudioSource& modelSource,
                                         AudioFlag flag, const std::string& group) {
    auto proxy = TakeProxy(group);
    ExtendUtil::CopyFrom(*proxy->source, modelSource);
    proxy->SetSpeed(modelSource.pitch);
    proxy->attachTrans = modelSource.transform();
    return Start(name, proxy, flag);
}

// Nobody hears the first bars of a piece again and again.
static void LeaveMusic() {
    if (sound.bgmProxy->status() == AudioSourceStatus::Playing)
        sound.places[sound.bgmProxy->GetCurPlayName()] = sound.bgmProxy->source->time();
}

Ref<AudioSourceProxy> AudioManager::PlayMusic(const std::string& name) {
    auto music = sound.bgmProxy;
    if (!music) return {};
    Tweens::Kill(*music);
    Load(name, *music, true, [=](const Pin<AudioClip>& clip) {
        LeaveMusic();
        music->Play(clip, AudioFlag::Loop | AudioFlag::UI, name);
        if (float place = sound.places[name]) music->SetTime(place);
    });
    return music;
}

void AudioManager::PlayMusicFIFO(const std::string& name, float duration) {
    auto music = sound.bgmProxy;
    if (!music) return;
    Tweens::Kill(*music);
    auto fade = [=](float volume) -> Tween& {
        return Tweens::To<float>([=] { return music->_volume; },
                                 [=](float value) { music->SetVolume(value); }, volume, duration)
            .Unscaled()
            .With(*music)
            .Id(*music);
    };
    Load(name, *music, true, [=](const Pin<AudioClip>& clip) {
        fade(0).OnComplete([=] {
            music->Play(clip, AudioFlag::Loop | AudioFlag::UI, name);
            music->SetVolume(0);
            fade(1);
        });
    });
}

void AudioManager::StopMusic() {
    if (!sound.bgmProxy) return;
    Tweens::Kill(*sound.bgmProxy);  // else a fade would still begin the next one
    LeaveMusic();
    sound.bgmProxy->Stop(false);
}

static void DropRecycled(std::vector<Ref<AudioSourceProxy>>& group) {
    std::erase_if(group, [](auto& one) { return !one || one->status() == AudioSourceStatus::Pool; });
}

void AudioManager::TryAddGroup(AudioSourceProxy& proxy, const std::string& group) {
    if (group.empty()) return;
    auto& members = sound.groups[group];
    DropRecycled(members);
    if (std::find(members.begin(), members.end(), Ref(proxy)) == members.end()) members.push_back(proxy);
}

void AudioManager::StopGroup(const std::string& group, bool forceRecycle) {
    auto found = sound.groups.find(group);
    if (found == sound.groups.end() || ObjectPool::IsQuit) return;
    DropRecycled(found->second);
    for (auto& member : std::exchange(found->second, {}))
        if (member) member->Stop(forceRecycle);  // a listener may end another
}

void AudioManager::RemoveFromGroup(const AudioSourceProxy& proxy) {
    for (auto& [name, members] : sound.groups)
        std::erase_if(members, [&](auto& one) { return one.Raw() == &proxy; });
}

}  // namespace Module
