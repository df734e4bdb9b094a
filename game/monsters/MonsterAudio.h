#pragma once

#include "engine/animation/StateBehaviour.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/IAgentCtrl.h"
#include "game/flow/BattleTypes.h"

class Monster;

LAMPLIT_DEFINE_ENUM(MonsterAudioType, Head, Attack, RemoteAttak, Foot, Others, Born)

// Where it warns the player: no cry and no step sounds from there, which would cut the warning short.
constexpr auto audioOfWarnings = MonsterAudioType::Born;

// How far and how a monster's points sound, where they don't say it themselves.
struct MonsterAudioInfo {
    LAMPLIT_DESCRIBE(MonsterAudioInfo, (), type, audioSource)
    MonsterAudioType type{};
    Ref<AudioSource> audioSource;
};
class MonsterAudioConfig : public Component {
    LAMPLIT_OBJECT(MonsterAudioConfig, (Component), defaultConfig)

public:
    std::vector<MonsterAudioInfo> defaultConfig;
};

// A point of the body that sounds.
struct AudioTransform {
    LAMPLIT_DESCRIBE(AudioTransform, (), unique, type, audioSource)
    bool unique = false;  // keeps its source as it is
    MonsterAudioType type{};
    Ref<AudioSource> audioSource;
    Ref<AudioSourceProxy> proxy;  // that sounds there

    void Read(const Ref<MonsterAudioConfig>& config);
};

// What is heard of a monster's body. Where its template names no points, those below "Sounds" are called as
// their types are.
class MonsterAudioCtrl : public AgentCtrl<Monster> {
public:
    explicit MonsterAudioCtrl(Monster& monster);

    // Layer -1: whatever it does. Otherwise it sounds only while that layer is what is seen of it.
    Ref<AudioSourceProxy> PlayAudio(const std::string& key, int animatorLayer, MonsterAudioType part,
                                    AudioFlag flag = AudioFlag::None);
    void PauseAudio();
    void ResumeAudio();
    void StopAllAudio();
    void StopPlayAudio(int index);

    bool OnUpdate() override { return true; }
    void OnDestroy() override { StopAllAudio(); }

private:
    std::vector<AudioTransform> audios;
};

// On a state of an animator: the monster makes this sound whenever it begins.
class StationMachineAudio : public StateBehaviour {
    LAMPLIT_OBJECT(StationMachineAudio, (), audioKey, type)

public:
    std::string audioKey;
    MonsterAudioType type{};
    void OnStateEnter(Animator& animator, const AnimatorStateInfo& state, int layer) override;
};
