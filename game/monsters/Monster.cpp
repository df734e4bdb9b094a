#include "game/monsters/Monster.h"

#include <cmath>

#include "framework/core/Async.h"
#include "framework/core/EventKeys.h"
#include "framework/core/GameDebug.h"
#include "framework/core/TimeHelper.h"
#include "framework/kit/AnimationCallback.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/skills/SkillList.h"
#include "game/monsters/status/Buffs.h"
#include "game/player/Player.h"

using Flag = MonsterStation;

static float Flat(const Vector3& a, const Vector3& b) {
    return std::hypot(a.x - b.x, a.z - b.z);
}

// Its own body by the names that all puppets share, where its template says nothing else.
void Monster::FindBody() {
    if (_animator) return;
    auto& object = sceneObject();
    auto find = [&](const char* path) { return Ref<Transform>(transform().Find(path)); };
    _animator = object.GetComponentInChildren<Animator>(true);
    _navmesh = object.GetComponent<NavAgent>();
    _animationCallback = object.GetComponentInChildren<AnimationCallback>(true);
    if (!eye) eye = object.GetComponentInChildren<AgentSee>(true);
    if (!ear) ear = object.GetComponentInChildren<AgentHear>(true);
    if (!idleStyle) idleStyle = object.GetComponent<IdleStyle>();
    if (!centerPoint) centerPoint = find("Puppet/Body/Centre");
    if (auto blocker = find("PlayerCollider"); blocker && !collider)
        collider = blocker->sceneObject().GetComponent<Collider>();
    if (auto list = find("Points"); list && points.empty())
        for (auto& point : list->sceneObject().children()) points.push_back(point->transform());
    if (auto sounds = find("Sounds"); sounds && audios.empty())
        for (auto& point : sounds->sceneObject().children())
            if (MonsterAudioType type; EnumFromName(point->name, type))
                audios.push_back({false, type, point->GetComponent<AudioSource>(), {}});
    if (!skinRender.empty()) return;
    struct {
        MonsterPartType type;
        MonsterDir side;
        const char* path;
    } static constexpr limbs[] = {{MonsterPartType::Head, MonsterDir::Mid, "Puppet/Body/Head"},
                                  {MonsterPartType::Arm, MonsterDir::Left, "Puppet/Body/ArmLeft"},
                                  {MonsterPartType::Arm, MonsterDir::Right, "Puppet/Body/ArmRight"},
                                  {MonsterPartType::Leg, MonsterDir::Left, "Puppet/LegLeft"},
                                  {MonsterPartType::Leg, MonsterDir::Right, "Puppet/LegRight"}};
    for (auto& limb : limbs)
        if (auto part = find(limb.path); part && part->sceneObject().activeSelf())
            skinRender.push_back({limb.type, limb.side, part->sceneObject()});
}

void Monster::OnCreated() {
    FindBody();
    if (_animationCallback)
        _animationCallback->onAnimationCallback.Add({this, &Monster::OnAnimationCallback});
    else
        GameDebug::LogError(sceneObject().name, " has no AnimationCallback");
    EventCenter::Register(Events::MonsterTimeLine, {this, &Monster::OnMosterTimeLine});
    EventCenter::Register(Events::MonsterEndTimeLine, {this, &Monster::OnMosterEndTimeLine});
    EventCenter::Register(Events::OnPlayerDeath, {this, &Monster::OnPlayerDeath});
}

void Monster::OnDestroyed() {
    StopAllAudio();
    Async::StopAsync(this);
    Tweens::Kill(sceneObject());
    ctrlList.Clear();
}

// Life

void Monster::initStation(InitStation value) {
    _initStation = value;
    // The spawner's record, which is saved, only goes forwards.
    if (auto& creator = editorData.creator; creator && creator->initStation < value)
        creator->initStation = value;
}

void Monster::OnCreat(const MonsterEditorData& data) {
    editorData = data;
    if (_initStation != InitStation::Unload) return;
    FindBody();
    initStation(InitStation::Creat);
    AddCtrl();
    if (eye) {
        eye->onFousTarget.Add({this, &Monster::OnEyeFousTarget});
        eye->onLoseTarget.Add({this, &Monster::OnEyeLoseTarget});
        eye->onSenserTarget.Add({this, &Monster::OnEyeSenserTarget});
    }
    if (ear) ear->onHearTarget.Add({this, &Monster::OnHearTarget});
    if (!_navmesh) return;
    if (editorData.notNav) _navmesh->enabled(false);
    if (auto ctrl = BattleController::GetCtrl<MonsterCtrl>())
        _navmesh->priority = ctrl->GetMonsterProperty(_monsterType);
}

// Its numbers, its own copies of its skills, and how far it sees and hears. False without a row.
bool Monster::MakeLevel() {
    auto& levels = levelEditor();
    bool isdefault = !editorData.creator || editorData.levelEditor.empty();
    _currentLevel =
        New<MonsterLevel>(0, levels.empty() ? MonsterLeveEditor{} : levels.front(), isdefault, *this);
    if (!_currentLevel->dbData) return false;
    auto templates = _currentLevel->editorData.skills;
    if (templates.empty() && !defaultLevel.empty()) templates = defaultLevel.front().skills;
    if (templates.empty()) templates = SkillList::Of(modelName());
    std::vector<Pin<Skill>> skills;
    for (auto& skill : templates)
        if (skill) skills.push_back(skill->Copy());
    if (auto ctrl = skillCtrl()) ctrl->SetSkill(skills);
    auto& row = data();
    if (eye) {
        eye->includeSights.clear();
        if (row.visualDistance1 != 0)
            eye->includeSights.push_back(
                New<DistanceEyeSight>(eye->transform(), row.visualDistance1, row.visualRange1));
        if (row.visualDistance2 != 0)
            eye->includeSights.push_back(
                New<DistanceEyeSight>(eye->transform(), row.visualDistance2, row.visualRange2));
    }
    if (ear) ear->hearRange = row.HearingRange;
    if (auto ctrl = animatorCtrl()) ctrl->AddBlendTree("Hit", 1);
    auto sounds = sceneObject().GetComponent<MonsterAudioConfig>();
    for (auto& point : audios) point.Read(sounds);
    return true;
}

void Monster::Born() {
    if (_initStation == InitStation::Creat) {
        if (!MakeLevel()) return;  // nobody can say what it is: it stays a puppet
        initStation(InitStation::Born);
        ResetValue(ResetFlag::Hp | ResetFlag::Position | ResetFlag::IsBorn);
        StartBehavior(editorData.bornStation);
    }
    OnBorn();
}

void Monster::Born(float hp, const std::string& behavior) {
    if (_initStation != InitStation::Creat || !MakeLevel()) return;
    if (eye) {
        auto everywhere = New<DistanceEyeSight>(eye->transform(), 100000, data().visualRange1);
        everywhere->isBlind(true);
        eye->includeSights.push_back(everywhere);
    }
    initStation(InitStation::Born);
    ResetValue(ResetFlag::IsBorn);
    _hp = hp;
    SwitchBehaviorTree(behavior);
}

Method Monster::StartBehavior(MonsterBornStation born) {
    Routines::Stop(*this, &bornKey);
    std::function<bool()> stands = [this] { return editorData.notNav || isOnMesh(); };
    if (!stands()) co_await Routines::Until(*this, stands, &bornKey);
    SwitchBehaviorTree(EnumName(born.behavior), born.args());
}

void Monster::ResetValue(ResetFlag flags) {
    if (!isAlive()) return;
    auto& creator = editorData.creator;
    if (Has(flags, ResetFlag::Position) && creator) {
        FlashToPoint(creator->transform().position());
        lookTweener = Tweens::Rotate(transform(), creator->transform().rotation(), 0.5f).Id(sceneObject());
        transform().localScale({1, 1, 1});
    }
    tili = data().MonsterStrength;
    SwitchFightState(FightState::Normal, true);
    if (Has(flags, ResetFlag::Hp)) {
        _hp = _currentLevel ? _currentLevel->attribute.hp : 0;
        if (auto stagger = GetAgentCtrl<ParalysisCtrl>()) stagger->ClearPara();
    }
    SwitchStation((Has(flags, ResetFlag::IsBorn) ? editorData.bornStation : editorData.resetStation).flags());
    ClearBuffs();
}

void Monster::BackToBornState() {
    if (_initStation < InitStation::Born) return;
    bool wasDead = !isAlive();
    // Whatever waits for it to get up, to dissolve or to finish something would now hit another life.
    Routines::Stop(*this);
    waits = false;
    checkPlay = nullptr;
    SetLayer(false);
    initStation(InitStation::Born);
    if (wasDead && editorData.creator) editorData.creator->initStation = InitStation::Born;
    BreakAction();
    ResetValue(ResetFlag::Hp | ResetFlag::Position | (wasDead ? ResetFlag::IsBorn : ResetFlag::None));
    idleStatus(MonsterIdleStatus::Normal);
    if (editorData.loadHide) sceneObject().SetActive(false);
    if (!editorData.notNav) SetNavmeshDefaultStatus(true);
    animator().SetFloat("moveFoward", -1);
    animator().SetFloat("moveLeft", 0);
    if (auto ctrl = animatorCtrl())
        for (int layer = 1; layer < animator().layerCount(); layer++)
            ctrl->BreakAnimation(layer, true, AnimationFlag::NotFadeOut);
    if (animator().layerCount() > 1) animator().layerWeight(1, 0);
    animator().CrossFade(GetLayerDefaultAnimation(0), 0, 0);
    if (sceneObject().activeInHierarchy())  // else it begins when it is shown
        StartBehavior(wasDead ? editorData.bornStation : editorData.resetStation);
    ClearGauges();
}

// One that was hidden comes back without what it was in the middle of: its waits and its animations ended
// with its object's activity.
void Monster::OnEnabled() {
    if (!isAlive()) return;
    waits = false;
    checkPlay = nullptr;
    for (auto flag : {Flag::Alarm, Flag::Attack, Flag::Wait, Flag::Rip, Flag::Roar, Flag::CheckLook,
                      Flag::HitParalysis, Flag::ResetToBorn, Flag::WakeUp, Flag::Born, Flag::TransformBody})
        RemoveStation(flag);
    StartBehavior(editorData.resetStation);
}

bool Monster::OnUpdate() {
    if ((_initStation != InitStation::Born && _initStation != InitStation::PreDead) ||
        ContainStation(Flag::TimeLine))
        return true;
    if (!ctrlList.OnUpdate()) return false;
    if (auto& player = Player::player) {
        _toPlayerDistance = Flat(player->chasePoint(), transform().position());
        Vector3 his = player->transform().forward(), own = transform().forward();
        _toPlayerAnger = Vector3::Angle({his.x, 0, his.z}, {own.x, 0, own.z});
    }
    if (eye) eye->OnUpdate();
    CheckOpenDoor(checkDistance);
    if (_isLog) ctrlList.OnDrawGizmos();
    return true;
}

// Numbers

const MonsterData& Monster::data() const {
    static const MonsterData none;
    return _currentLevel && _currentLevel->dbData ? *_currentLevel->dbData : none;
}
float Monster::maxHp() const {
    return data().hp;
}
const std::vector<MonsterLeveEditor>& Monster::levelEditor() const {
    return editorData.levelEditor.empty() ? defaultLevel : editorData.levelEditor;
}
std::string Monster::nameKey() const {
    auto& creator = editorData.creator;
    return creator && !creator->specialName.empty() ? creator->specialName : data().MonsterName;
}
std::string Monster::logName() const {
    return std::to_string(editorData.id) + " : " + modelName().name;
}

// Flags

bool Monster::AddStation(Flag flags) {
    if (ContainStation(flags)) return false;
    _station = _station | flags;
    onSwitchStation();
    return true;
}
bool Monster::RemoveStation(Flag flags) {
    if (!ContainStation(flags)) return false;
    _station = _station & ~flags;
    onSwitchStation();
    return true;
}
bool Monster::SwitchStation(Flag value) {
    if (_station == value) return false;
    _station = value;
    onSwitchStation();
    return true;
}

bool Monster::isFrozen() const {
    auto buffs = buffCtrl();
    return buffs && buffs->ContainBuff<FreezeBuff>();
}
bool Monster::isParalysis() const {
    return AnyStation(Flag::Rip | Flag::HitParalysis | Flag::Vertigo) || isFrozen();
}
bool Monster::canReleaseSkill() const {
    return isAlive() && _fightState == FightState::Fight &&
           !AnyStation(Flag::Attack | Flag::Roar | Flag::Alarm | Flag::TimeLine | Flag::WakeUp |
                       Flag::TransformBody | Flag::Born) &&
           !isParalysis();
}
bool Monster::canNotMove() const {
    return !isAlive() || _moveStyle == MoveStyle::None ||
           AnyStation(Flag::Alarm | Flag::Attack | Flag::Wait | Flag::TimeLine | Flag::Roar |
                      Flag::CheckLook | Flag::WakeUp | Flag::Born | Flag::TransformBody) ||
           isParalysis();
}
bool Monster::canHear() const {
    return isAlive() && _idleStatus != MonsterIdleStatus::Sleep && _fightState != FightState::Fight &&
           !AnyStation(Flag::Born | Flag::TimeLine | Flag::WakeUp) && !isParalysis();
}
bool Monster::canSee() const {
    return isAlive() && !AnyStation(Flag::TimeLine | Flag::Born);
}
bool Monster::canHurt() const {
    return isAlive() && !AnyStation(Flag::TimeLine | Flag::TransformBody) && Player::player &&
           Player::player->IsAlive();
}
bool Monster::canAddParalysis() const {
    return canHurt() && !AnyStation(Flag::WakeUp | Flag::Born) && _idleStatus != MonsterIdleStatus::Sleep &&
           !isParalysis();
}

// What it knows of the player

bool Monster::isRealSeePlayer() const {
    return isAlive() && Player::player && !ContainStation(Flag::Born) &&
           _idleStatus != MonsterIdleStatus::Sleep &&
           (seePlayerPointCount > 0 || ContainStation(Flag::IsSeePlayHide) ||
            (_fightState == FightState::Fight &&
             _toPlayerDistance < 1.5f));  // right before it, but above its eyes
}
bool Monster::isSeePlayer() const {
    return isRealSeePlayer() && Player::player->IsAlive() && !isParalysis() &&
           (editorData.notNav || isOnMesh());
}

// A new level has a new player: points of the former one are gone.
const std::vector<Ref<ISensorTarget>>& Monster::seeTargetList() const {
    if (!_canSeeTarget.empty() && !_canSeeTarget.front()) _canSeeTarget.clear();
    if (auto& player = Player::player; player && _canSeeTarget.empty())
        for (auto* points : {&player->crouchSensorPoints, &player->standSensorPoints})
            _canSeeTarget.insert(_canSeeTarget.end(), points->begin(), points->end());
    return _canSeeTarget;
}
void Monster::OnEyeFousTarget(const Ref<ISensorTarget>&) {
    seePlayerPointCount++;
}
void Monster::OnEyeLoseTarget(const Ref<ISensorTarget>&) {
    seePlayerPointCount--;
}

bool Monster::SwitchTarget(const Ref<ITarget>& value) {
    if (_target == value) return false;
    _target = value;
    onSwitchStation();
    return true;
}

bool Monster::SwitchFightState(FightState state, bool alarmed) {
    if (_fightState == state) return false;
    _fightState = state;
    auto pose = [&](float fights) {
        if (auto ctrl = animatorCtrl()) ctrl->SetFloat("fightState", fights, 0.2f);
    };
    if (state == FightState::Fight) {
        if (SwitchTarget(Player::player) && alarmed) Alarm();
        EventCenter::Dispatch(Events::onMonsterFight, this);
        pose(1);
    } else {
        SwitchTarget({});
        if (auto stagger = GetAgentCtrl<ParalysisCtrl>()) stagger->ClearPara();
        if (state == FightState::Normal) pose(0);
    }
    onSwitchStation();
    return true;
}

void Monster::OnPlayerDeath() {
    if (!isAlive()) return;
    SwitchFightState(FightState::Normal, true);
    BreakAction();
}

// Blows

Damage& Monster::OnHurt(const Ref<ITarget>& part, Damage& damage) {
    static Damage nothing;
    if (!canHurt()) return nothing = {};
    OnRealHurt();
    if (damage.damage <= 0) return damage;
    auto skills = skillCtrl();
    Ref<IHurtPassive> passive;
    if (skills) {
        auto triggered = skills->TriggerPassive(
            [](IPassiveSkill& skill) { return dynamic_cast<IHurtPassive*>(&skill) != nullptr; });
        if (triggered) passive = triggered.As<IHurtPassive>();
    }
    if (passive) passive->OnHurtDamage(part, damage);
    if (passive && passive->keepsAlive()) damage.damage = std::min(damage.damage, std::max(_hp - 1, 0.0f));
    if (_hp <= damage.damage) {
        _hp = 0;
        OnDead(part, DeadType::Shot, damage);
        return damage;
    }
    auto fighter = Ref<AttackMonster>(dynamic_cast<AttackMonster*>(this));
    EventCenter::Dispatch(Events::PreDamageMonster, fighter);
    _hp -= damage.damage;
    if (skills)
        for (auto& skill : std::vector(skills->allSkill()))
            if (auto own = skill.As<IMonsterSkill>()) own->TryClearCd();
    EventCenter::Dispatch(Events::OnMonsterDamage, fighter, part.As<MonsterPart>(), damage);
    return damage;
}

void Monster::ClearBuffs() {
    if (auto buffs = buffCtrl()) buffs->ClearBuff();
}

// Behaviour and skills

void Monster::SwitchBehaviorTree(const std::string& name, const Args& args) {
    if (name == "Parallel") return SwitchBehaviorTree(New<Parallel>(), args);
    if (name == "Chase") return SwitchBehaviorTree(New<::Chase>(), args);
    SwitchBehaviorTree(New<::Idle>(), args);
}

void Monster::SwitchBehaviorTree(const Pin<SimpleBehavior>& behavior, const Args& args) {
    auto ctrl = simpleBtCtrl();
    if (!ctrl) return;
    auto now = ctrl->currBehavior().As<SimpleBehavior>();
    if (now && now->Equals(behavior.Get())) return;
    ctrl->SwitchBehavior(behavior, args);
}

Ref<IActiveSkill> Monster::RefreshReadySkill() {
    if (_fightState != FightState::Fight) return {};
    for (auto& group : skillGroup) group->RefreshTargetSkill(*this);
    for (auto& skill : skillCtrl()->allSkill())
        if (auto own = skill.As<IMonsterActiveSkill>(); own && own->isWanted() && own->isSkillGroup())
            return Ref<IActiveSkill>(own.Get());
    return {};
}

bool Monster::IsOnAttackRange() const {
    auto ctrl = skillCtrl();
    auto skill = ctrl && ctrl->readyRelease() ? ctrl->readyRelease().As<IMonsterActiveSkill>() : nullptr;
    return skill && skill->isOnAttackRange();
}

Ref<IMonsterActiveSkill> Monster::BreakAction() {
    auto skills = skillCtrl();
    if (skills && skills->isBusy()) {
        auto skill = activeSkill<IMonsterActiveSkill>();
        skills->BreakSkill(BreakSkillFlag::WithAnimation | BreakSkillFlag::BreakAction);
        return skill;
    }
    if (auto ctrl = animatorCtrl()) ctrl->BreakAnimation(0, true);
    StopWait(true);
    StopCheck();
    RemoveStation(Flag::Alarm);
    return {};
}

void Monster::AimMonster() {
    auto ctrl = skillCtrl();
    if (!behavior<Confrontation>() || !ctrl || ctrl->isBusy()) return;
    for (auto& skill : std::vector(ctrl->allSkill()))
        if (auto dodge = skill.As<IConfrontationSkill>(); dodge && dodge->isReadyRelease()) {
            ctrl->TryRelease(Ref<IActiveSkill>(dodge.Get()));
            return;
        }
}

// What its controllers ask

float Monster::timeScale() const {
    return TimeHelper::timeScale() * animator().speed;
}
float Monster::GetDelatime(bool ignorePause) const {
    return (ignorePause ? TimeHelper::deltaTimeIgnorePause() : TimeHelper::deltaTime()) * animator().speed;
}
float Monster::GetUnscaleDelatime(bool ignorePause) const {
    return ignorePause ? TimeHelper::unscaledDeltaTimeIgnorePause() : TimeHelper::unscaledDeltaTime();
}
void Monster::SetTimescale(float scale) {
    animator().speed = scale;
}
Tween& Monster::SetTimescale(float scale, float time) {
    Ref<Animator> body = animator();
    return Tweens::To<float>([body] { return body->speed; }, [body](float speed) { body->speed = speed; },
                             scale, time)
        .With(*body);
}

Vector3 Monster::faceDirection() const {
    return navmesh().steeringTarget() - transform().position();
}

float Monster::stopMoveDistance() const {
    if (AnyStation(Flag::TimeLine | Flag::ResetToBorn | Flag::IsSeePlayHide)) return 0.1f;
    if (auto skill = activeSkill<IMonsterActiveSkill>()) return skill->stopMoveDistance();
    return _navmesh ? _navmesh->radius : 0.1f;
}

float Monster::moveSpeed() const {
    if (canNotMove() || !_currentLevel) return 0;
    if (auto dodge = activeSkill<IConfrontationSkill>()) return dodge->dodgeSpeed();
    float speed = _currentLevel->attribute.moveSpeed;
    if (behavior<Confrontation>()) return speed * data().standMoveK;
    return _moveStyle == MoveStyle::Run ? speed * data().runMoveK : speed;
}

float Monster::rotateSpeed() const {
    if (moveSpeed() == 0) return 0;
    return _currentLevel->attribute.rotateSpeed * (_fightState == FightState::Normal ? 0.5f : 1);
}

void Monster::isLog(bool value) {
    _isLog = value;
    if (eye) eye->isLog = value;
}
void Monster::LogFormat(const std::string& format, const Args& args) {
    if (_isLog) GameDebug::LogFormat(logName() + "  " + format, args);
}
