#include "game/props/things/Creatures.h"

#include "engine/math/Random.h"
#include "engine/navigation/Navigation.h"
#include "engine/time/Tween.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/BattleController.h"
#include "game/flow/SceneCtrl.h"
#include "game/player/Player.h"
#include "game/progression/MoneyInfo.h"
#include "game/props/things/SimpleProps.h"

static constexpr float souls = 10;  // for each of them

void Crab::OnStart() {
    Begin();
}

Method Crab::Begin() {
    co_await Async::WaitUntil(
        [] {
            auto scenes = BattleController::GetCtrl<SceneCtrl>();
            return !scenes || !scenes->isLoad;
        },
        this);
    Init();
}

void Crab::Init() {
    if (status == CrabStatus::Dead) return;
    randomTime = float(Engine::Random::Range(1, 5));
    Run();
}

void Crab::Run() {
    Vector3 to = Destination();
    crabAnim->SetTrigger("run");
    if (agent->isOnMesh()) {
        agent->isStopped = false;
        agent->SetDestination(to);
    }
    status = CrabStatus::Run;
    runtime = 0;
}

Vector3 Crab::Destination() {
    Vector3 low = moveBounds->bounds.Min(), high = moveBounds->bounds.Max();
    randomStartPosition = {Engine::Random::Range(low.x, high.x), low.y, Engine::Random::Range(low.z, high.z)};
    Vector3 end = randomStartPosition;
    return Navigation::IsFree(agent->transform().position(), randomStartPosition, end) ? randomStartPosition
                                                                                       : end;
}

void Crab::OnFrame() {
    if (status == CrabStatus::Run && (runtime += TimeHelper::deltaTime()) > randomTime) {
        status = CrabStatus::Idle;
        idleRandomTime = float(Engine::Random::Range(2, 5));
        idleTime = 0;
        crabAnim->SetTrigger("idle");
    } else if (status == CrabStatus::Idle) {
        agent->isStopped = true;
        if ((idleTime += TimeHelper::deltaTime()) > idleRandomTime) Init();
    } else if (status == CrabStatus::Dead) {
        agent->isStopped = true;
    }
}

Damage& Crab::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (std::exchange(status, CrabStatus::Dead) == CrabStatus::Dead) return damage;
    crabAnim->SetTrigger("dead");
    World::Destroy(sceneObject(), 3);
    MoneyInfo::OwnMoney(MoneyType::Soul, souls);
    return damage;
}

void Crab::OnDestroyed() {
    Async::StopAsync(this);
}

void Crow::OnStart() {
    _animator = sceneObject().GetComponentInChildren<Animator>();
    startPos = transform().position();
    startRot = transform().rotation();
}

void Crow::OnTriggerEnter(Collider& other) {
    if (other.sceneObject().layer == MaskLayer::Playerlayer &&
        other.sceneObject().tag == NormalTrigger::TagPlayer)
        Fly();
}

void Crow::Fly() {
    if (!Player::player) return;
    AudioManager::Play("Crow", transform());
    Vector3 from = transform().position(), up = transform().up();
    Vector3 away = from - Player::player->transform().position();
    away = (away - up * Vector3::Dot(away, up)).Normalized();
    Vector3 way = Vector3{away.x, away.y + flyAngle, away.z} * 13;
    transform().rotation(Quaternion::LookRotation(way));
    Tweens::Kill(*this);
    Tweens::Move(transform(), from + way, flyTime).Id(*this).With(*this).OnComplete([self = Ref<Crow>(this)] {
        if (self) self->RunLogicalOnSelf(RunLogicalName::UnActive);
    });
    if (_animator) _animator->SetTrigger("Fly");
}

void Crow::Dead() {
    if (ContainStation(PropsStation::UnActive)) return;
    Tweens::Kill(*this);
    RunLogicalOnSelf(RunLogicalName::UnActive);
    MoneyInfo::OwnMoney(MoneyType::Soul, souls);
}

void Crow::Resets() {
    Tweens::Kill(*this);
    transform().position(startPos);
    transform().rotation(startRot);
    sceneObject().SetActive(true);
}

Damage& CrowHurt::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (auto crow = sceneObject().GetComponentInParent<Crow>()) crow->Dead();
    return damage;
}
