#pragma once

#include "engine/audio/AudioListener.h"
#include "framework/core/waits/AsyncLoadProcess.h"
#include "framework/kit/AudioDataSO.h"
#include "framework/kit/AudioSourceProxy.h"

namespace Module {

class AudioRoom;

// Everything that the game itself lets sound: music, steps, blows, buttons. One asks by a name of
// AudioData/AudioData.asset, never by a file:
//     AudioManager::Play("Player_dodge", transform());
// The voice that will play it comes back at once, absent for an unknown name. Its greatest volume, its end
// and so on can be settled right there.
class AudioManager : public Component {
    LAMPLIT_OBJECT(AudioManager, (Component))

public:
    static void Init(const Pin<AsyncLoadProcess>& process);  // start-up step

    static Ref<AudioSourceProxy> PlayMusic(const std::string& name);     // goes on where it was left
    static void PlayMusicFIFO(const std::string& name, float duration);  // fades from one to the other
    static void StopMusic();
    static Ref<AudioSourceProxy> PlayUI(const std::string& name, bool loop = false);

    // At a place, or following something. Voices of a group are stopped together.
    static Ref<AudioSourceProxy> Play(const std::string& name, const Vector3& position,
                                      AudioFlag flag = AudioFlag::None, const std::string& group = "");
    static Ref<AudioSourceProxy> Play(const std::string& name, const Transform& playParent,
                                      AudioFlag flag = AudioFlag::None, const std::string& group = "",
                                      const Ref<AudioSourceProxy>& proxyModel = {});  // used again, if free
    // Sounds as this source is set up.
    static Ref<AudioSourceProxy> Play(const std::string& name, const AudioSource& modelSource,
                                      AudioFlag flag = AudioFlag::None, const std::string& group = "");

    static void StopGroup(const std::string& group, bool forceRecycle);
    static void TryAddGroup(AudioSourceProxy& proxy, const std::string& group);
    static void RemoveFromGroup(const AudioSourceProxy& proxy);

    // From 0 to 1. What was muted comes back as loud as it was set.
    static void SetMusicVolume(float volume);
    static void SetAudioVolume(float volume);  // of all else
    static void MuteMusic(bool mute);
    static void MuteAudio(bool mute);

    static void PauseAll();
    static void ResumeAll();

    static Ref<AudioSourceProxy> BGMProxy();
    static Pin<AudioMixerGroup> GetMixer(const std::string& name);  // absent when there is none
    static void UseListener(bool on);  // the ear of scenes without a player, who has an own one

    // One recording of this sound. False when there is none; one that can't be loaded comes as none.
    using ClipAnswer =
        std::function<void(const Pin<AudioClip>&, const AudioDataUnit&, const AudioDataUnitPath&)>;
    static bool GetAudioClip(const std::string& name, const ClipAnswer& answer,
                             bool fromSequenceBegin = false);

    static const std::vector<Ref<AudioSourceProxy>>& Sources();  // all that are in use
    static void RegisterRoom(AudioRoom& room);
    static void UnRegisterRoom(AudioRoom& room);

    void OnFrame() override;
    void OnDestroyed() override;

private:
    friend class AudioSourceProxy;
    static void RegisterAudio(AudioSourceProxy& proxy);
    static void UnRegisterAudio(const AudioSourceProxy& proxy);
    static void ReleaseAudioClip(const std::string& name);

    using Answer = std::function<void(const Pin<AudioClip>&)>;
    static bool Load(const std::string& name, AudioSourceProxy& proxy, bool fromSequenceBegin, Answer answer);
    static Ref<AudioSourceProxy> TakeProxy(const std::string& group);
    static Ref<AudioSourceProxy> Start(const std::string& name, const Ref<AudioSourceProxy>& proxy,
                                       AudioFlag flag);
    static bool GiveUp(AudioSourceProxy& proxy);
};

}  // namespace Module
