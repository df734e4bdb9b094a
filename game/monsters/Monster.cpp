#include "game/monsters/Monster.h"

#include <cmath>

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "game/flow/BattleController.h"
#include "game/monsters/MonsterBehaviors.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/skills/SkillList.h"
#include "game/monsters/status/Buffs.h"
#include "game/player/Player.h"

using Flag = MonsterStation;

static float FlatDistance(const Vector3& a, const Vector3& b) {
    return std::hypot(a.x - b.x, a.z - b.z);
}

void Monster::OnCreated() {
    MonsterBody::OnCreated();
    EventCenter::Register(Events::MonsterTimeLine, {this, &Monster::OnMosterTimeLine});
    EventCenter::Register(Events::MonsterEndTimeLine, {this, &Monster::OnMosterEndTimeLine});
    EventCenter::Register(Events::OnPlayerDeath, {this, &Monster::OnPlayerDeath});
}

void Monster::OnDestroyed() {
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
    ctrlList.Add<MonsterAudioCtrl>(*this);
    if (eye) {
        eye->onFousTarget.Add({this, &Monster::OnEyeFousTarget});
        eye->onLoseTarget.Add({this, &Monster::OnEyeLoseTarget});
        eye->onSenserTarget.Add({this, &Monster::OnEyeSenserTarget});
    }
    if (ear) ear->onHearTarget.Add({this, &Monster::OnHearTarget});
    if (!hasNavmesh()) return;
    if (editorData.notNav) navmesh().enabled(false);
    if (auto ctrl = BattleController::GetCtrl<MonsterCtrl>())
        navmesh().priority = ctrl->GetMonsterProperty(_monsterType);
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
    if (auto ctrl = simpleBtCtrl()) ctrl->SwitchBehavior(nullptr);  // who slept lies down again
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
    if (Has(flags, ResetFlag::Hp)) _hp = _currentLevel ? _currentLevel->attribute.hp : 0;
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
    OnBorn();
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

void Monster::MeasurePlayer() {
    auto& player = Player::player;
    if (!player) return;
    _toPlayerDistance = FlatDistance(player->chasePoint(), transform().position());
    Vector3 his = player->transform().forward(), own = transform().forward();
    _toPlayerAnger = Vector3::Angle(Flat(his), Flat(own));
}

void Monster::MeasureTurn() {
    float seconds = Time::deltaTime(), now = transform().eulerAngles().y;
    if (seconds > 0) turning = DeltaAngle(std::exchange(heading, now), now) / seconds;
}

bool Monster::OnUpdate() {
    MeasureTurn();
    if ((_initStation != InitStation::Born && _initStation != InitStation::PreDead) ||
        ContainStation(Flag::TimeLine))
        return true;
    if (!ctrlList.OnUpdate()) return false;
    MeasurePlayer();
    if (eye) eye->OnUpdate();
    CheckOpenDoor(checkDistance);
    if (isLog()) ctrlList.OnDrawGizmos();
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
    return isFighting() &&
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
    return isAlive() && sceneObject().activeInHierarchy() && _idleStatus != MonsterIdleStatus::Sleep &&
           _fightState != FightState::Fight && !AnyStation(Flag::Born | Flag::TimeLine | Flag::WakeUp) &&
           !isParalysis();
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
        Announce(Events::onMonsterFight, this);
        pose(1);
    } else {
        SwitchTarget({});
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

float Monster::leastHp() const {
    float least = 0;
    if (auto skills = skillCtrl())
        for (auto& skill : skills->allSkill())
            if (auto change = skill.As<IHurtPassive>()) least = std::max(least, change->leastHp());
    return least;
}

// Whom the level lets die dies in whatever act.
static bool IsFatal(const Damage& damage) {
    return damage.weapon == WeaponType::Knife;
}

bool Monster::CanDead(const Damage& damage) const {
    return hp() <= damage.damage && (IsFatal(damage) || leastHp() == 0);
}

static bool IsDue(const Monster& monster) {
    auto skills = monster.skillCtrl();
    return skills && std::ranges::any_of(skills->allSkill(), [](auto& skill) {
               auto change = skill.template As<IHurtPassive>();
               return change && change->isDue();
           });
}

static Ref<IHurtPassive> AnswerHurt(const Monster& monster) {
    auto isForHurts = [](IPassiveSkill& skill) { return dynamic_cast<IHurtPassive*>(&skill) != nullptr; };
    auto skills = monster.skillCtrl();
    auto answer = skills ? skills->TriggerPassive(isForHurts) : Ref<IPassiveSkill>();
    return answer ? answer.As<IHurtPassive>() : Ref<IHurtPassive>();
}

Damage& Monster::OnHurt(const Ref<ITarget>& part, Damage& damage) {
    static Damage nothing;
    if (!canHurt()) return nothing = {};
    OnRealHurt();
    if (damage.damage <= 0) return damage;
    bool isFatal = IsFatal(damage);
    float least = isFatal ? 0 : leastHp();
    auto passive = isFatal ? Ref<IHurtPassive>() : AnswerHurt(*this);
    if (passive) passive->OnHurtDamage(part, damage);
    bool isSpent = damage.damage >= _hp - least;
    damage.damage = std::min(damage.damage, std::max(_hp - least, 0.0f));
    if (_hp <= damage.damage) {
        _hp = 0;
        OnDead(part, DeadType::Shot, damage);
        return damage;
    }
    Wound(part, damage);
    // It doesn't fight on in a body that no blow hurts any more.
    if (!passive && (isSpent || IsDue(*this))) AnswerHurt(*this);
    return damage;
}

void Monster::Wound(const Ref<ITarget>&, const Damage& damage) {
    _hp -= damage.damage;
    if (auto skills = skillCtrl())
        for (auto& skill : std::vector(skills->allSkill()))
            if (auto own = skill.As<IMonsterSkill>()) own->TryClearCd();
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

// What its controllers ask

// Who stands close to a wall is beside the ground that they walk on, and they stop short of him by that much.
static float BesideGround() {
    Vector3 at = Player::player ? Player::player->chasePoint() : Vector3(), ground;
    return Player::player && Navigation::FindNearest(at, 1, ground) ? FlatDistance(at, ground) : 0;
}

float Monster::stopMoveDistance() const {
    if (AnyStation(Flag::TimeLine | Flag::ResetToBorn | Flag::IsSeePlayHide)) return 0.1f;
    // Who has something between doesn't stop before it, but goes around.
    auto skill = activeSkill<IMonsterActiveSkill>();
    if (skill && Player::player && IsOpenToBlows(transform().position(), Player::player->chasePoint()))
        return std::max(skill->stopMoveDistance() - std::max(BesideGround(), wayLacks), 0.0f);
    return hasNavmesh() ? navmesh().radius : 0.1f;
}

float Monster::moveSpeed() const {
    if (canNotMove() || !_currentLevel) return 0;
    float speed = _currentLevel->attribute.moveSpeed;
    return _moveStyle == MoveStyle::Run ? speed * data().runMoveK : speed;
}

float Monster::rotateSpeed() const {
    if (moveSpeed() == 0) return 0;
    return _currentLevel->attribute.rotateSpeed * (_fightState == FightState::Normal ? 0.5f : 1);
}
