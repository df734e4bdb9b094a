#include "game/monsters/skills/KindSkills.h"

#include "framework/core/space/ExtendGeometry.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/EffectPlay.h"
#include "framework/kit/PhysicsTools.h"
#include "game/monsters/skills/Hazards.h"
#include "game/monsters/types/Kinds.h"
#include "game/player/Player.h"
#include "game/player/cameras/GameCameraCtrl.h"

namespace MS {

// Water monkeys

void EWMPenWater::OnReleaseStart() {
    ThrowAttack::OnReleaseStart();
    canFire = false;
    currFireCount = 0;
    dir = Aim();
}

void EWMPenWater::OnActionUpdate(ISkillAction& action, float percent) {
    ThrowAttack::OnActionUpdate(action, percent);
    if (!canFire || currFireCount >= fireCount) return;
    time += monster()->GetDelatime();
    if (time < fireInterval) return;
    time = fireInterval > 0 ? std::fmod(time, fireInterval) : 0;
    currFireCount++;
    Throw(dir);
}

void EWMPenWater::OnReleaseEnd(bool complete) {
    ThrowAttack::OnReleaseEnd(complete);
    canFire = false;
}

PlayerDamage EWMPenWater::GetDamage(int index) const {
    auto blow = ThrowAttack::GetDamage(index);
    blow.damage /= float(std::max(fireCount, 1));
    return blow;
}

// Bodies

void WBVomit::OnReleaseGo(const AnimationEvent&, int) {
    Take<YiKouTan>(thrown, [this](YiKouTan& wax) {
        wax.Launch(OnItsSide(Point(throwFrom).position()), PlayerMiddle() + targetOffset, YOffset, *this);
    });
}

void EQBBlackFogHit::OnReleaseGo(const AnimationEvent&, int) {
    auto facing = Quaternion::LookRotation(PlayerPoint() - monster()->transform().position());
    for (auto& info : fog) Creat(facing, info);
}

Method EQBBlackFogHit::Creat(Quaternion facing, FogInfo info) {
    if (info.delayCreat > 0) co_await Async::WaitforSeconds(info.delayCreat);
    if (!CanSend()) co_return;
    Take<FogAttack>("Monster/EliteQingBody/Fog.prefab", [=, this](FogAttack& cloud) {
        Vector3 from = OnItsSide(monster()->transform().position() + facing * info.offset);
        cloud.delayFireTime = info.delayFireTime;
        cloud.chaseOffset = chaseOffset;
        cloud.Launch(from, PlayerMiddle() + chaseOffset - from, *this);
        EffectPlay::Play("FogStart", from, cloud.transform().eulerAngles());
    });
}

// Those who fetch the dead

void TokenHit::OnReleaseGo(const AnimationEvent&, int) {
    Vector3 way = Aim();
    Throw(way);
    for (int i = 1; i < creatCount; i++) {
        Vector3 aside = RandomHelper::RandomVector3({-randomOffset.x, -randomOffset.y, 0},
                                                    {randomOffset.x, randomOffset.y, 0});
        auto turn = Quaternion::LookRotation(way);
        Throw(turn *
              (Quaternion::FromToRotation(Vector3::forward, Vector3::forward + aside) * Vector3::forward));
    }
}

void BNCHookLa::OnInit(ISkillObject& owner) {
    RemoteAttack::OnInit(owner);
    flyAction = New<SkillAction::PredicateAction>(owner, [this] { return IsFlightOver(); });
    PushAction(flyAction);
    PushAnimation({"Skill1La"}, 0);
    if (auto body = monster()) weapon = body->sceneObject().GetComponentInChildren<BNCWeapon>();
}

void BNCHookLa::OnDispose() {
    if (weapon) weapon->ResetTo();
    RemoteAttack::OnDispose();
}

void BNCHookLa::OnReleaseStart() {
    RemoteAttack::OnReleaseStart();
    isThrown = false;
    auto thrown = [self = Ref<BNCHookLa>(this)] {
        if (self) self->isThrown = true;
    };
    if (!weapon || !monster()->PlayAnimation("Skill1", 0, AnimationFlag::None, thrown)) return thrown();
    weapon->PreFire(this);
    weapon->TrainOpen(true);
    targetPoint = PlayerMiddle() + offset;
}

void BNCHookLa::OnAnimationCallback(const AnimationEvent& event, int) {
    if (!weapon || event.clip != "Skill1") return;
    targetDir = (targetPoint - weapon->transform().position()).Normalized();
    weapon->Fire();
}

bool BNCHookLa::IsFlightOver() const {
    if (!weapon || weapon->fireState == FireState::None) return isThrown;  // nothing left his hand
    float away = Vector3::Distance(weapon->transform().position(), monster()->transform().position());
    return weapon->flyTime >= fireTime || weapon->isHurtPlayer < Hit::Nothing ||
           away >= monster()->toPlayerDistance() + 2;
}

void BNCHookLa::OnActionUpdate(ISkillAction& action, float percent) {
    RemoteAttack::OnActionUpdate(action, percent);
    if (&action == flyAction.Get() && weapon)
        weapon->UpdateFire(targetDir, moveSpeed, damageBounds, GetDamage(0));
}

void BNCHookLa::OnActionEnter(ISkillAction& action) {
    if (&action != flyAction.Get() && weapon) weapon->La(laTime);
}

void BNCHookLa::OnReleaseEnd(bool complete) {
    RemoteAttack::OnReleaseEnd(complete);
    if (!weapon) return;
    weapon->ResetTo();
    weapon->TrainOpen(false);
    if (auto body = monster()) body->BreakAction();
}

void ChangingRun::PlayStanding(const std::string& animation, std::function<void()> over) {
    auto body = monster();
    if (!body) return;
    body->AddStation(MonsterStation::Attack);
    if (!body->PlayAnimation(animation, 0, AnimationFlag::None, over)) over();
}

void ChangingRun::OnReleaseStart() {
    MonsterRun::OnReleaseStart();
    // It is also over when the second animation takes its place, which then holds the monster.
    PlayStanding(startAnimation, [self = Ref<ChangingRun>(this)] {
        if (!self || !self->runningAction()) return;
        self->monster()->RemoveStation(MonsterStation::Attack);
        self->OnChanged();
    });
}

void ChangingRun::OnReleaseEnd(bool complete) {
    MonsterRun::OnReleaseEnd(complete);
    PlayStanding(endAnimation, [body = monster()] {
        if (body) body->RemoveStation(MonsterStation::Attack);
    });
}

void BNCRun::OnReleaseEnd(bool complete) {
    SwitchXingtai(false);
    if (auto* fog = monster()->transform().Find("Fog"))
        EffectPlay::Play("BlackBaozha", fog->position(), fog->eulerAngles());
    ChangingRun::OnReleaseEnd(complete);
}

void BNCRun::SwitchXingtai(bool isFog) {
    auto& body = monster()->transform();
    if (auto* seen = body.Find("Puppet")) seen->sceneObject().SetActive(!isFog);
    if (auto* fog = body.Find("Fog")) fog->sceneObject().SetActive(isFog);
}

void WNCCreatSoul::OnReleaseGo(const AnimationEvent&, int) {
    for (int i = 0; i < maxCreatCount; i++)
        Take<MT::Ghost>("Monster/WhiteNoCommon/Ghost.prefab", [this](MT::Ghost& soul) {
            soul.Launch(Around(randomMin, randomMax), Player::player, chaseOffset, *this);
        });
}

Method WNCHookSoul::Creat() {
    for (int i = 0; i < maxCreatCount; i++) {
        co_await Async::WaitforSeconds(Random::Range(creatDealyMin, creatDealyMax));
        if (!CanSend()) co_return;
        Take<MT::GouhunSan>("Monster/WhiteNoCommon/GouhunSan.prefab", [this](MT::GouhunSan& umbrella) {
            Vector3 from = Around(randomMin, randomMax);
            umbrella.delayFireTime = delayFireTime;
            umbrella.Launch(from, PlayerMiddle() + chaseOffset - from, *this);
        });
    }
}

// Lady Liu

void GL2CreatResentment::OnReleaseGo(const AnimationEvent&, int) {
    Take<YuanQi>("Monster/GhostLiu2/YuanQi.prefab", [this](YuanQi& grudge) {
        grudge.remainShotCount = maxShotCount;
        grudge.scale = scale;
        grudge.Launch(Around(randomMin, randomMax), Player::player, chaseOffset, *this);
    });
}

void GL2RedLinePrison::OnReleaseGo(const AnimationEvent&, int) {
    if (!monster()->HasWayToPlayer(Monster::eyeLevel)) return;
    Take<CL2PrisonCenter>("Monster/GhostLiu2/CL2PrisonCenter.prefab", [this](CL2PrisonCenter& prison) {
        prison.transform().position(Player::player->evCamera->transform().position());
        prison.sceneObject().SetActive(true);
        prison.StartHurt(duationTime, *this);
    });
}

void GL2RoarHit::OnReleaseGo(const AnimationEvent&, int) {
    auto& player = Player::player;
    if (!player) return;
    auto* head = monster()->transform().Find("Puppet/Body/Head");
    Vector3 mouth = head ? head->position() : monster()->targetPoint();
    Vector3 way = player->cameraRoot->position() - mouth;
    EffectPlay::Play("Scream", mouth, Quaternion::LookRotation(way).EulerAngles());
    if (!monster()->HasWayToPlayer(Monster::eyeLevel)) return;  // beyond a wall it is only heard
    player->DebuffChangeEnergy(-deleteEnergy);
    // One sees it come, and can't keep still.
    player->AddImpact(Flat(way), 9);
    if (!player->cameraCtrl) return;
    player->cameraCtrl->Knock(mouth, 6);
    player->cameraCtrl->ShakeCamera(0.8f, 0.03f);
}

bool GL2TransformBody::Trigger(const Args&) {
    return nextForm() < int(transModelName.size()) && TryForm(nextForm());
}
int GL2TransformBody::nextForm() const {
    auto liu = owner.As<MT::GhostLiu2>();
    return liu ? liu->index : int(transModelName.size());
}

// Butcher and general

bool KFMShuaiWei::isWanted() const {
    auto body = monster();
    if (!body || !MeleeAttack::isWanted()) return false;
    float angle = Vector3::Angle(body->transform().forward(), PlayerPoint() - body->transform().position());
    return angle > 90 && angle <= maxAngle;
}

void KFMShuaiWei::LookAtPlayer() {
    auto& place = monster()->transform();
    monster()->LookAtPoint(place.position() + place.forward());
}

void LSHandShot::OnReleaseStart() {
    RemoteAttack::OnReleaseStart();
    targetPoint = PlayerMiddle() + targetOffset;
}

// The shot falls even if he has been interrupted since: it has left the tube.
Method LSHandShot::Shoot() {
    auto* tube = monster()->transform().Find(shotPoint);
    if (!tube) co_return;
    Vector3 from = OnItsSide(tube->position()), way = (targetPoint - from).Normalized();
    EffectPlay::Play("HandShotFog", from, tube->eulerAngles());
    Take<LiuSonBullet>("Monster/LiuSon/bullet.prefab", [=](LiuSonBullet& rocket) {
        rocket.transform().position(from);
        rocket.transform().rotation(Quaternion::LookRotation(way));
        rocket.sceneObject().SetActive(true);
        rocket.clear();
    });
    co_await Async::WaitforSeconds(delayHurt);
    RaycastHit hit;
    if (CanSend() && PhysicsTools::Raycast(from, way, hit, 100, MaskLayer::assPointBlock) &&
        hit.collider->sceneObject().layer == MaskLayer::Playerlayer)
        monster()->HurtPlayer(GetDamage(0), hit.point);
}

void LSDodge::OnInit(ISkillObject& owner) {
    MonsterSkill::OnInit(owner);
    auto body = monster();
    if (!body) return;
    for (auto& trigger : body->sceneObject().GetComponentsInChildren<LiuSonDodgeTrigger>(true))
        trigger->dodge = this;
}

bool LSDodge::isReadyRelease() const {
    return MonsterSkill::isReadyRelease() && !monster()->ContainStation(MonsterStation::CheckLook);
}

bool LSDodge::CanDodge() {
    auto body = monster();
    return body && body->skillCtrl()->CanReleaseSkill(this);
}

bool LSDodge::OnHurtDamage(MonsterDir from) {
    auto body = monster();
    if (!body || !body->skillCtrl()->TryRelease(this)) return false;
    HoldStation();
    auto over = [self = Ref<LSDodge>(this)] {
        if (self) self->DropStation();
    };
    const char* step = from == MonsterDir::Left ? "Skill8" : from == MonsterDir::Right ? "Skill9" : "Skill10";
    if (!body->PlayAnimation(step, 0, AnimationFlag::None, over)) over();
    return true;
}

void LSDodge::OnReleaseEnd(bool complete) {
    if (complete) PlayAudio(SkillAudioEvent::Complete);
}

}  // namespace MS
