#include <algorithm>
#include <set>

#include "framework/core/events/Announce.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/data/Channel.h"
#include "framework/kit/EffectPlay.h"
#include "game/data/AnalyticsEvent.h"
#include "game/data/DataMgr.h"
#include "game/data/SaveTables.h"
#include "game/flow/BattleController.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/player/Player.h"
#include "game/props/finds/DropBag.h"
#include "game/props/finds/DropCtrl.h"

using Flag = MonsterStation;

// Whoever came from behind finds what there is, and whoever stood his ground more.
static std::vector<Drop::Earned> EarnedBy(const AttackMonster& dead, DeadType type) {
    constexpr float near = 15;
    std::vector<Drop::Earned> earned;
    auto ctrl = BattleController::GetCtrl<MonsterCtrl>();
    if (!ctrl || type == DeadType::AssDead || type == DeadType::AssNoDead) return earned;
    auto hunts = [&](auto& other) {
        return other.Get() != &dead && other->isFighting() && other->toPlayerDistance() < near;
    };
    auto worth = [](int id) { return DataMgr::Instance().CommonData2(id).value; };
    auto all = ctrl->fighters();
    auto others = std::count_if(all.begin(), all.end(), hunts);
    if (type == DeadType::ExcDead) earned.push_back({worth(33043), "3942"});
    if (others > 0) earned.push_back({worth(33044) * std::min(float(others), worth(33045)), "3943"});
    return earned;
}

static bool IsTakedown(DeadType type) {
    return type == DeadType::AssDead || type == DeadType::AssNoDead || type == DeadType::ExcDead;
}

bool AttackMonster::OnDead(const Ref<ITarget>& target, DeadType type, const Damage& damage) {
    if (!isAlive()) return false;
    StopWait(true);
    StopCheck();
    BreakAction();
    SwitchFightState(FightState::Normal, true);
    ClearBuffs();
    initStation(InitStation::PreDead);
    drop = New<Drop>(editorData.dropId ? editorData.dropId : data().dropId);
    drop->match = editorData.matchInfo;
    drop->earned = EarnedBy(*this, type);
    if (auto kept = BattleController::GetCtrl<DropCtrl>()) kept->Expect(drop, transform().position());

    auto part = target ? target.As<MonsterPart>() : Ref<MonsterPart>();
    Announce(Events::OnMonsterDamage, Ref<AttackMonster>(this), part, damage);
    if (!IsTakedown(type) && breakPart && !Channel::isChina() && part) BreakPart(*part);
    PlayDeath(part, type);
    ctrlList.OnAgentDead();
    TellDeath(part, type, damage);

    SetLayer(true);
    if (collider) collider->sceneObject().SetActive(false);  // one steps over it
    CanBeHit(false);
    RongJie();
    if (ragdoll && monsterType() != MonsterType::Boss && type == DeadType::Shot) Fall(part, damage);
    return true;
}

// What a boss leaves is there at once, that of others when they have fallen.
void AttackMonster::PlayDeath(const Ref<MonsterPart>& part, DeadType type) {
    bool isShot = type == DeadType::Shot || type == DeadType::FromMonster;
    bool isHead = part && part->partType() == MonsterPartType::Head;
    std::string falls = !isShot ? EnumName(type) : isHead ? "die_head" : "die_body";
    auto flags = AnimationFlag::NotAutoOut | AnimationFlag::ForceFadeOut |
                 (IsTakedown(type) ? AnimationFlag::NotFadeIn : AnimationFlag::None);
    bool isBoss = monsterType() == MonsterType::Boss;
    CompleteCall lies = [self = Ref<AttackMonster>(this)] {
        if (self) self->LieDead();
    };
    if (!PlayAnimation(falls, 3, flags, isBoss ? nullptr : lies) || isBoss) LieDead();
}

void AttackMonster::TellDeath(const Ref<MonsterPart>& part, DeadType type, const Damage& damage) {
    CountKill();
    if (auto ctrl = BattleController::GetCtrl<MonsterCtrl>())
        ctrl->DeadMonster++;  // before it ends the level
    OnMonsterDead(Ref<Monster>(this), part, type, damage);
    std::vector<std::string> how;
    if (IsTakedown(type)) how = {"1"};
    if (auto& creator = editorData.creator) creator->TrySendEvent(SendEventCondition::Dead, how);
    BattleController::TryNextNode(PredicateType::KillMonster, {std::to_string(editorData.id)});
    AnalyticsEvent::SendEvent(AnalyticsType::KillBoss, std::to_string(data().ID), true);
}

void AttackMonster::LieDead() {
    if (initStation() != InitStation::PreDead) return;
    initStation(InitStation::Dead);
    if (!drop) return;
    auto lies = [creator = editorData.creator](const Ref<DropBag>& bag) { bag->creator = creator; };
    drop->GetDropBag(transform().position(), editorData.matchInfo, lies);
    BattleController::Save();
}

void AttackMonster::BreakPart(MonsterPart& part) {
    if (part.partType() == MonsterPartType::Body) return;
    auto skin = std::find_if(skinRender.begin(), skinRender.end(), [&](auto& one) {
        return one.type == part.partType() && one.partDir == part.partDir && one.skinRender;
    });
    if (skin == skinRender.end()) {
        GameDebug::LogWarn("无法断指 ", logName());
    } else {
        skin->skinRender->SetActive(false);
        torn.push_back(skin->skinRender);
    }
    EffectPlay::Play("duanzhi_cixue", part.bloodParent ? part.bloodParent : Ref<Transform>(part.transform()));
}

// Shot, it is pushed off its feet and falls as it falls.
Method AttackMonster::Fall(Ref<MonsterPart> part, Damage damage) {
    auto weapon = Player::player ? Player::player->currentWeapon : Ref<Weapon>();
    auto args = weapon ? weapon->weaponArgs : Pin<WeaponArgs>();
    ragdoll->state(RagdollState::Dead);
    ragdoll->mappingWeight = 0;
    Tweens::To<float>([ragdoll = ragdoll] { return ragdoll->mappingWeight; },
                      [ragdoll = ragdoll](float weight) { ragdoll->mappingWeight = weight; }, 1,
                      args ? args->animationToRagdollTime : 0.1f)
        .With(*ragdoll);
    if (!args) co_return;
    co_await Routines::Seconds(*this, args->forceDelay, &fallKey);
    if (part && part->rig()) part->rig()->AddForce(damage.dir * damage.force, damage.hitPoint);
    ragdoll->state(RagdollState::Frozen);
}

Method AttackMonster::RongJie() {
    co_await Routines::Seconds(*this, rongjieWaitSecond, &deadKey);
    BeginRongjie();
    if (auto sounds = GetAgentCtrl<MonsterAudioCtrl>()) sounds->StopAllAudio();
    for (float gone = 0; gone <= 1;) {
        co_await Routines::NextFrame(*this, &deadKey);
        gone += TimeHelper::deltaTime();
        SetSkin("dissolve", std::min(gone, 1.0f));
    }
    initStation(InitStation::DeadDestroy);
    if (deadDestroy && editorData.creator)
        editorData.creator->DestroyMonster();
    else
        sceneObject().SetActive(false);
}

void AttackMonster::CanBeHit(bool can) {
    for (auto& part : monsterParts)
        if (auto zone = part->sceneObject().GetComponent<Collider>()) zone->enabled(can);
}

// As it was before it died.
void AttackMonster::Whole() {
    CanBeHit(true);
    SetSkin("dissolve", 0);
    for (auto& limb : std::exchange(torn, {}))
        if (limb) limb->SetActive(true);
    if (ragdoll) ragdoll->state(RagdollState::Active);
}

// The record of kills, by kinds

using Project::Data::MonsterSaveData;

static std::optional<MonsterSaveData> RecordOf(const MonsterModelName& kind) {
    return DataMgr::Instance().GetSqlService<MonsterSaveData>().Where(
        [&](auto& row) { return row.monsterName == kind.name; });
}

MonsterModelName AttackMonster::ConvertNormal(const MonsterModelName& kind) {
    for (std::string usual : {"ManBody", "WomanBody", "FlyHead", "WaterMonkey", "QingBody"})
        for (auto variant : {"2", "Red", "2Red"})
            if (kind.name == usual + variant) return {usual};
    return kind;
}

int AttackMonster::GetMonsterDeadCount(const MonsterModelName& kind) {
    auto record = RecordOf(ConvertNormal(kind));
    return record ? record->deadCount : 0;
}

void AttackMonster::CountKill() const {
    static constexpr int uncounted[] = {18029, 18030, 18031, 18046};  // of stories
    if (std::find(std::begin(uncounted), std::end(uncounted), data().ID) != std::end(uncounted)) return;
    auto& table = DataMgr::Instance().GetSqlService<MonsterSaveData>();
    std::set<MonsterModelName> kinds{ConvertNormal(modelName())};
    if (!countsAs.name.empty()) kinds.insert(countsAs);
    for (auto& kind : kinds)
        if (auto record = RecordOf(kind)) {
            record->deadCount++;
            table.Update(*record);
        } else {
            table.Insert(MonsterSaveData{0, kind.name, 1});
        }
}
