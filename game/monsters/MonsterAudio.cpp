#include "game/monsters/MonsterAudio.h"

#include <algorithm>

#include "framework/core/run/GameDebug.h"
#include "game/monsters/Monster.h"

void AudioTransform::Read(const Ref<MonsterAudioConfig>& config) {
    if (unique || !config || config->defaultConfig.empty() || !audioSource) return;
    auto& known = config->defaultConfig;
    auto found = std::find_if(known.begin(), known.end(), [&](auto& one) { return one.type == type; });
    auto& model = found == known.end() ? known.front() : *found;
    if (model.audioSource) audioSource->settings() = model.audioSource->settings();
}

void StationMachineAudio::OnStateEnter(Animator& animator, const AnimatorStateInfo&, int layer) {
    if (auto monster = animator.sceneObject().GetComponentInParent<Monster>())
        monster->PlayAudio(audioKey, layer, type);
}

MonsterAudioCtrl::MonsterAudioCtrl(Monster& monster) : AgentCtrl(&monster), audios(monster.audios) {
    if (auto* sounds = monster.transform().Find("Sounds"); sounds && audios.empty())
        for (auto& point : sounds->sceneObject().children())
            if (MonsterAudioType type; EnumFromName(point->name, type))
                audios.push_back({false, type, point->GetComponent<AudioSource>(), {}});
    auto config = monster.sceneObject().GetComponent<MonsterAudioConfig>();
    for (auto& point : audios) point.Read(config);
}

Ref<AudioSourceProxy> MonsterAudioCtrl::PlayAudio(const std::string& key, int animatorLayer,
                                                  MonsterAudioType part, AudioFlag flag) {
    auto& creator = owner->editorData.creator;
    if (key.empty() || !creator || creator->toPlayerDistance > 50) return {};
    auto point = std::find_if(audios.begin(), audios.end(), [&](auto& one) { return one.type == part; });
    auto ctrl = owner->animatorCtrl();
    if (point == audios.end() || !point->audioSource || !ctrl) {
        GameDebug::LogErrorFormat("{0}{1} audio {2} {3} == null",
                                  {creator->id, owner->sceneObject().name, EnumName(part), key});
        return {};
    }
    auto top = ctrl->currentLayer();
    bool awake =
        owner->idleStatus() != MonsterIdleStatus::Sleep && !owner->ContainStation(MonsterStation::TimeLine);
    if (animatorLayer != -1 && !(awake && top && top->layer == animatorLayer)) return point->proxy;
    std::string group = "MonsterAudio" + std::to_string(creator->id);
    flag = flag | AudioFlag::ManualRecycle;
    auto& source = *point->audioSource;
    return point->proxy = point->proxy
                              ? AudioManager::Play(key, source.transform(), flag, group, point->proxy)
                              : AudioManager::Play(key, source, flag, group);
}

void MonsterAudioCtrl::PauseAudio() {
    for (auto& point : audios)
        if (point.proxy) point.proxy->Pause();
}
void MonsterAudioCtrl::ResumeAudio() {
    for (auto& point : audios)
        if (point.proxy) point.proxy->Resume();
}
void MonsterAudioCtrl::StopAllAudio() {
    for (auto& point : audios)
        if (auto proxy = std::exchange(point.proxy, nullptr)) proxy->GiveBack();
}
void MonsterAudioCtrl::StopPlayAudio(int index) {
    if (index >= 0 && size_t(index) < audios.size() && audios[size_t(index)].proxy)
        audios[size_t(index)].proxy->Stop(false);
}
