#include "game/props/Mechanisms.h"

#include "engine/object/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lamp.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "framework/core/Async.h"
#include "framework/core/EventKeys.h"
#include "framework/core/ExtendObjects.h"
#include "framework/core/MaskLayer.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/UIController.h"
#include "game/flow/BattleController.h"
#include "game/flow/IMonster.h"
#include "game/player/Player.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/Drop.h"

static void OpenWith(const std::string& screen, PropsBase& prop) {
    UIController::Open(screen, UITweenType::None, {Ref<PropsBase>(prop)});
}

void OnlyInteractiveOpenUI::OnInteractive() {
    OpenWith(OpenUIName, *this);
}

bool OfferingProp::CanInteractiveDeep(bool fromMonster) {
    if (fromMonster) return false;
    bool isPaid = MoneyInfo::Spend(MoneySpendFlag::NotToShop, {{MoneyType::Soul, souls}});
    if (!isPaid) EventCenter::Dispatch(Events::piao, std::string("911"));
    if (isPaid && flame) flame->SetActive(true);
    return isPaid;
}

void OnlyWatchProps::OnInteractive() {
    AudioManager::Play("Read", transform().position());
    if (watchStyle == WatchStyle::OpenWatch) OpenWith("BagInteractiveUI", *this);
}

int NormalTrigger::ActiveLayer() const {
    return Layers::Find("Ignore Raycast");
}

void NormalTrigger::Init(const PropsInitLogical& logical, const Ref<PropEntity>& item,
                         const std::string& customData, EnterNodeType enterType) {
    PropsBase::Init(logical, item, customData, enterType);
    if (creator) mark = creator->sceneObject().GetComponent<IMapAreaMark>();
}

bool NormalTrigger::IsPlayer(const Collider& other) {
    return other.sceneObject().layer == MaskLayer::Playerlayer && other.sceneObject().tag == TagPlayer;
}

void NormalTrigger::OnTriggerEnter(Collider& other) {
    if (!canInteractive() || !IsPlayer(other)) return;
    Interactive(false);
    DestroyWhileUnActive();
    if (mark) mark->Enter(creator->id);
}

void NormalTrigger::OnTriggerExit(Collider& other) {
    if (canInteractive() && IsPlayer(other)) ExitTrigger(false);
}

bool NormalTrigger::ExitTrigger(bool) {
    auto& level = BattleController::ctrlProcedure();
    if ((level && level->isResult) || !hasEnoughInteractiveCount()) return false;
    if (creator->remainInteractiveCount != -1) interactiveCount++;
    creator->SetDirty();
    creator->TrySendEvent(SendEventCondition::ExitTrigger, {});
    if (mark) mark->Exit(creator->id);
    return true;
}

Damage& TaoGangProp::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (damage.damage > 0 && creator && !ContainStation(PropsStation::Off))
        RunLogicalOnSelf(RunLogicalName::Off);
    return damage;
}

void TaoGangProp::FreeTheWay() {
    for (auto& part : sceneObject().components())  // its form, and how far one may miss it
        if (part.As<Collider>() || part.As<NavObstacle>()) part->enabled(false);
}

void TaoGangProp::OnInitLogical(const LevelAction& action) {
    OnlyReceiveEventProp::OnInitLogical(action);
    if (action.logical != RunLogicalName::Off) return;
    Pieces::Hide(rigPieces);
    FreeTheWay();
}

void TaoGangProp::OnRunPerformance(const LevelAction& action) {
    OnlyReceiveEventProp::OnRunPerformance(action);
    if (action.logical != RunLogicalName::Off) return;
    AudioManager::Play("Crock_broken", transform().position());
    FreeTheWay();
    ExtendUtil::SetLayer(*this, MaskLayer::unActiveThing, true);
    for (auto& piece : rigPieces) Pieces::Push(piece, transform().position(), 300, 1.3f);
    GenDrop();
    Pieces::CleanUp(rigPieces, this);
    EventCenter::Dispatch(Events::OnTaoGangBroken);
}

void TaoGangProp::GenDrop() {
    if (dropId != 0) New<Drop>(dropId)->GetDropBag(1, transform().position(), {});
}

void MuBeiProp::OnInitLogical(const LevelAction& action) {
    OnlyReceiveEventProp::OnInitLogical(action);
    if (action.logical != RunLogicalName::Off) return;
    Pieces::Hide(pieces);
    if (auto own = sceneObject().GetComponent<Collider>()) own->enabled(false);
}

void MuBeiProp::OnRunPerformance(const LevelAction& action) {
    OnlyReceiveEventProp::OnRunPerformance(action);
    if (action.logical != RunLogicalName::Off) return;
    if (auto own = sceneObject().GetComponent<Collider>()) own->enabled(false);
    ExtendUtil::SetLayer(*this, MaskLayer::unActiveThing, true);
    AudioManager::Play("Stone_broken", transform().position());
    for (auto& piece : pieces) Pieces::Push(piece, transform().position(), 100, 1.3f);
    Pieces::CleanUp(pieces, this);
}

Damage& RopeBellProp::OnHurt(const Ref<ITarget>&, Damage& damage) {
    AudioManager::Play("bells", transform());
    Vector3 bell = transform().TransformPoint({0, -0.75f, 0});  // its rope may be tied inside a beam
    if (auto all = BattleController::GetCtrl<IMonsterCtrl>())
        all->TrySensorMonster(SensorMonsterType::Attention, bell, heard);
    return damage;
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

void YinYangJiGuan2Prop::OnRunPerformance(const LevelAction& action) {
    PropsBase::OnRunPerformance(action);
    if (action.logical != RunLogicalName::On) return;
    AudioManager::Play("Taiji_open", transform().position());
    effect->SetActive(true);
}

bool YuYaoDiaoXiangProp::canInteractive() const {
    if (!PropsBase::canInteractive()) return false;
    auto all = IMonsterCtrl::Living();
    return std::none_of(all.begin(), all.end(), [](auto& monster) {
        return monster->isFighting() && monster->monsterType() != MonsterType::Normal;
    });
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
