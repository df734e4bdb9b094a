#include "game/monsters/skills/TransfromPassive.h"

#include <algorithm>

#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/kit/EffectPlay.h"
#include "game/flow/BattleController.h"
#include "game/monsters/MonsterCtrl.h"
#include "game/monsters/status/StateCtrl.h"
#include "game/monsters/types/Kinds.h"
#include "game/player/Player.h"

void TransfromPassive::OnInit(ISkillObject& owner) {
    MonsterPassiveSkill::OnInit(owner);
    AddAnimations(2, AnimationFlag::NotAutoOut);
}

bool TransfromPassive::isReadyRelease() const {
    return MonsterPassiveSkill::isReadyRelease() && !monster()->ContainStation(MonsterStation::TransformBody);
}

bool TransfromPassive::TryForm(int index) {
    auto body = monster();
    if (body->maxHp() <= 0 || transModelName[size_t(index)].hpPercent < body->hp() / body->maxHp())
        return false;
    body->BreakAction();
    currIndex = index;
    return true;
}

// Lady Liu comes back from the bodies that she takes. Whoever is called in one of them is himself to the end.
bool TransfromPassive::isHimself() const {
    auto& creator = monster()->editorData.creator;
    return nextIndex && !(creator && creator->modeName == transModelName[0].model);
}

bool TransfromPassive::Trigger(const Args&) {
    if (isHimself()) return false;
    for (int i = int(transModelName.size()) - 1; i >= nextForm(); i--)
        if (TryForm(i)) return true;
    return false;
}

float TransfromPassive::leastHp() const {
    if (isHimself()) return 0;
    auto next = size_t(nextForm());
    return next < transModelName.size() ? std::max(transModelName[next].leaves * monster()->maxHp(), 1.0f)
                                        : 0;
}

// Nobody kneels at the end of an act, where an execution would take next to nothing.
bool TransfromPassive::isDue() const {
    auto next = size_t(nextForm());
    return monster()->ContainStation(MonsterStation::Rip) && next < transModelName.size() &&
           monster()->hp() <= transModelName[next].hpPercent * monster()->maxHp();
}

// A guard that breaks as an act ends gives way at a touch in the next one, until it has been on its knees in
// this fight. Who stays the same has no new one.
float TransfromPassive::WornGuard() const {
    auto body = monster();
    auto guard = body->GetAgentCtrl<RipCtrl>();
    if (!guard) return 0;
    if (body->ContainStation(MonsterStation::Rip) && !guard->hasKnelt) return guard->maxValue() - 1;
    return transModelName[size_t(currIndex)].model == body->modelName() ? guard->currValue : 0;
}

void TransfromPassive::OnReleaseStart() {
    auto body = monster();
    float worn = WornGuard();
    body->ClearBuffState();
    body->RemoveStation(MonsterStation::Rip);  // they pull up who kneels, and nobody can execute it
    if (auto guard = body->GetAgentCtrl<RipCtrl>()) guard->currValue = worn;
    HoldStation();
    // Her threads take hold of it, and time holds its breath.
    AudioManager::Play("Widow_change", body->targetPoint());
    TimeHelper::timeScale(0.15f);
    TimeHelper::SetTimeScale(1, 1.2f);
}

void TransfromPassive::OnReleaseEnd(bool) {
    auto body = monster();
    auto& player = Player::player;
    if (!body || !body->editorData.creator || !player || !player->IsAlive()) return DropStation();
    auto& content = transModelName[size_t(currIndex)];
    Vector3 here = body->transform().position(), way = player->transform().position() - here;
    EffectPlay::Play("Transform", here + way.Normalized(), Vector3{});
    if (way.Length() <= content.pushDistance && body->HasWayToPlayer())
        player->AddImpact(way, content.pushStrength);
    MonsterEditorData data(*body->editorData.creator);
    data.modeName = content.model;
    if (!content.level.empty()) data.levelEditor = content.level;
    MonsterCreator::CreatMonster(
        data, body->transform().parent(), [self = Pin<TransfromPassive>(this)](auto& made) {
            self->Become(made ? made.template As<AttackMonster>() : Ref<AttackMonster>());
        });
}

void TransfromPassive::Become(const Ref<AttackMonster>& to) {
    auto from = monster();
    if (!to || !from) {
        DropStation();
        if (to) World::Destroy(to->sceneObject());
        return;
    }
    auto& content = transModelName[size_t(currIndex)];
    content.creatMonster = to;
    if (auto liu = to.As<MT::GhostLiu2>()) liu->index = nextIndex;
    if (from->isFighting()) from->FacePlayer();  // unseen: it is as thin as paper now
    to->transform().position(from->transform().position());
    to->transform().rotation(from->transform().rotation());
    float hp = from->hp(), strength = from->data().MonsterStrength;
    FightState fights = from->fightState();
    auto guard = from->GetAgentCtrl<RipCtrl>();
    float broken = guard ? guard->currValue : 0;
    bool hasKnelt = guard && guard->hasKnelt;
    auto elite = to.As<MT::EliteMonster>(), former = from.As<MT::EliteMonster>();
    if (elite && former) elite->GoOn(*former);
    auto creator = from->editorData.creator;
    creator->DestroyMonster();
    creator->monster = to;
    to->Born(hp, "Chase");
    for (auto& skill : to->skillCtrl()->allSkill())
        if (auto same = skill.As<TransfromPassive>(); same && same->name() == name())
            same->past = currIndex + 1;
    to->tili = strength;
    if (auto next = to->GetAgentCtrl<RipCtrl>()) {
        next->currValue = std::min(broken, next->maxValue() - 1);
        next->hasKnelt = hasKnelt;
    }
    to->SwitchFightState(fights, false);  // wherever the player has got to meanwhile
    if (auto all = BattleController::GetCtrl<MonsterCtrl>()) all->ChangeBoss();
    Appear(to);
}

// Its way over the ground is found anew: it has just been put there.
Method TransfromPassive::Appear(Ref<AttackMonster> to) {
    auto seen = [to] {
        if (to) to->RemoveStation(MonsterStation::TransformBody);
    };
    to->AddStation(MonsterStation::TransformBody);
    if (!to->PlayAnimation("TransformBack", 2, AnimationFlag::None, seen)) seen();
    co_await Async::WaitForEndOfFrame();
    if (to && to->hasNavmesh()) to->navmesh().enabled(false);
    co_await Async::WaitForEndOfFrame();
    if (to && to->hasNavmesh()) to->navmesh().enabled(true);
}
