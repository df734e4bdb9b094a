#include "game/props/things/Mechanisms.h"

#include "engine/physics/Collider.h"
#include "engine/render/Lamp.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Tween.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/IMonster.h"
#include "game/player/Player.h"
#include "game/progression/BagManager.h"

std::string YinYangJiGuanProp::question() const {
    return BagManager::Match(sceneObject().GetComponent<PropsBase>()) ? PropsBase::question() : "";
}

void YinYangJiGuanProp::OnInteractive() {
    AskBag();
}

void YinYangJiGuanProp::OnInitLogical(const LevelAction& action) {
    PropsBase::OnInitLogical(action);
    bool isOn = action.logical == RunLogicalName::On;
    LostPart()->sceneObject().SetActive(isOn);
    for (auto& part : {yinPart, yangPart}) part->localRotation(Quaternion::Euler(0, isOn ? 180 : 0, 0));
}

void YinYangJiGuanProp::OnRunPerformance(const LevelAction& action) {
    PropsBase::OnRunPerformance(action);
    if (action.logical != RunLogicalName::On) return;
    AudioManager::Play("Taiji_open", transform().position());
    LostPart()->sceneObject().SetActive(true);
    effect->SetActive(true);
    auto turn = Quaternion::Euler(0, 180, 0);
    Tweens::RotateLocal(*yinPart, turn, 1).With(*yinPart);
    Tweens::RotateLocal(*yangPart, turn, 1).With(*yangPart).OnComplete([shine = effect] {
        if (shine) shine->SetActive(false);
    });
}

void YinYangJiGuan2Prop::OnInitLogical(const LevelAction& action) {
    PropsBase::OnInitLogical(action);
    effect->SetActive(action.logical == RunLogicalName::On);
}

void YinYangJiGuan2Prop::OnRunPerformance(const LevelAction& action) {
    PropsBase::OnRunPerformance(action);
    if (action.logical != RunLogicalName::On) return;
    AudioManager::Play("Taiji_open", transform().position());
    effect->SetActive(true);
}

bool YuYaoDiaoXiangProp::canInteractive() const {
    return PropsBase::canInteractive() && !IMonsterCtrl::isGreatFight();
}

void YuYaoDiaoXiangProp::OnInteractive() {
    RunLogicalOnSelf(ContainStation(PropsStation::Off) ? RunLogicalName::On : RunLogicalName::Off);
}

void YuYaoDiaoXiangProp::Pose(RunLogicalName logical) {
    if (logical == RunLogicalName::Off) anim->SetFloat(animBlendName, 0);
    if (logical == RunLogicalName::On) anim->SetFloat(animBlendName, 1);
}

void YuYaoDiaoXiangProp::OnInitLogical(const LevelAction& action) {
    PropsBase::OnInitLogical(action);
    Pose(action.logical);
}

void YuYaoDiaoXiangProp::OnRunPerformance(const LevelAction& action) {
    PropsBase::OnRunPerformance(action);
    Tweens::Kill(*this);
    // Its animator has begun anew with it.
    if (action.logical == RunLogicalName::Active && creator->propSave)
        Pose(creator->propSave->lastRunLogical);
    if (action.logical != RunLogicalName::Off && action.logical != RunLogicalName::On) return;
    AudioManager::Play("Diaoxiang_open", transform().position());
    Blend(action.logical == RunLogicalName::On ? 1 : 0);
}

void YuYaoDiaoXiangProp::Blend(float to) {
    Tweens::To<float>([=, this] { return anim->GetFloat(animBlendName); },
                      [=, this](const float& value) { anim->SetFloat(animBlendName, value); }, to, animTime)
        .Id(*this)
        .With(*anim);
}

void FengYinProp::OnInteractive() {
    if (Player::player) Player::player->RemoveSeal(animPoint, sceneObject());
}

void FengYinProp::OnRunPerformance(const LevelAction& action) {
    if (action.logical == RunLogicalName::Hide) AudioManager::Play("PaperRustle", transform().position());
    OnlyInteractive::OnRunPerformance(action);
}

void FengYinProp::ShowCollider(bool show) {
    if (auto first = sceneObject().GetComponentInChildren<Collider>(true)) first->enabled(show);
}

void FengYinHongProp::OnInteractive() {
    if (!ContainStation(PropsStation::Locked)) RunLogicalOnSelf(RunLogicalName::Hide);
}

void FengYinHongProp::OnInitLogical(const LevelAction& action) {
    OnlyInteractive::OnInitLogical(action);
    if (action.logical == RunLogicalName::Show || action.logical == RunLogicalName::RemoveLock) Fade(true);
    if (action.logical == RunLogicalName::Hide) Fade(false);
}

// It stays there, so that the last sparks can fly off.
void FengYinHongProp::OnRunPerformance(const LevelAction& action) {
    if (action.logical == RunLogicalName::Show) {
        sceneObject().SetActive(true);  // a save may have brought it back hidden
        Fade(true);
    }
    if (action.logical != RunLogicalName::Hide) return;
    AudioManager::Play("Fu_throw", transform().position());
    Fade(false);
}

void FengYinHongProp::Fade(bool on) {
    constexpr float burns = 0.9f;  // seconds
    for (auto& sparks : sceneObject().GetComponentsInChildren<ParticleSystem>()) sparks->emitting = on;
    for (auto& glow : sceneObject().GetComponentsInChildren<Lamp>()) glow->enabled(on);
    if (auto obstacle = sceneObject().GetComponent<NavObstacle>()) obstacle->enabled(on);
    for (auto& paper : sceneObject().GetComponentsInChildren<MeshRenderer>())
        Tweens::To<float>([=] { return paper->dissolve; }, [=](float part) { paper->dissolve = part; },
                          on ? 0.0f : 1.0f, burns)
            .Id(*paper)
            .With(*paper);
    ShowCollider(on);
}

void FengYinHongProp::ShowCollider(bool show) {
    for (auto& form : sceneObject().GetComponentsInChildren<Collider>()) form->enabled(show);
}

void DoorJinJiProp::OnInteractive() {
    AskBag();
}

void DoorJinJiProp::MatchSuccess() {
    AddStation(PropsStation::Off);
    RunLogicalOnSelf(RunLogicalName::On);
    AudioManager::Play("Jinjidoor_open", transform().position());
}
