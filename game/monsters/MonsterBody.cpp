#include "game/monsters/MonsterBody.h"

#include "framework/core/run/GameDebug.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AnimationCallback.h"

// Its own body by the names that all puppets share, where its template says nothing else.
void MonsterBody::FindBody() {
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

void MonsterBody::OnCreated() {
    FindBody();
    if (_animationCallback)
        _animationCallback->onAnimationCallback.Add({this, &MonsterBody::OnAnimationCallback});
    else
        GameDebug::LogError(sceneObject().name, " has no AnimationCallback");
}

// Animations

// Only those that are let down onto the stage for their fight have a birth.
std::string MonsterBody::StateOf(const std::string& key) const {
    for (auto& row : animationKey)
        if (row.key == key) return row.animation;
    if (key == "Born") return "";
    return key == "hit_Melee" ? "Hit" : key;
}

Pin<AnimationPlay> MonsterBody::PlayAnimation(const std::string& key, int layer, AnimationFlag flag) {
    auto ctrl = animatorCtrl();
    std::string state = StateOf(key);
    return ctrl && !state.empty() && animator().HasState(state, layer) ? ctrl->Play(state, layer, flag)
                                                                       : Pin<AnimationPlay>();
}

bool MonsterBody::PlayAnimation(const std::string& key, int layer, AnimationFlag flag, CompleteCall over) {
    auto play = PlayAnimation(key, layer, flag);
    if (!play) return false;
    play->onStationChange.Add([over = std::move(over)](AnimationPlay& play) mutable {
        if (play.isComplete())
            if (auto call = std::exchange(over, nullptr)) call();
    });
    return true;
}

// Places

void MonsterBody::SetLayer(bool dead) {
    sceneObject().Walk(
        [&](SceneObject& object) {
            if (!object.GetComponent<Collider>()) return true;
            if (dead)
                object.layer = MaskLayer::deadMonster;
            else if (object.layer == MaskLayer::deadMonster)
                object.layer = object.name == "PlayerCollider" ? MaskLayer::playerBlock : MaskLayer::monster;
            return true;
        },
        true);
}

Transform& MonsterBody::GetPoint(int index) const {
    if (points.empty()) return transform();
    return *points[index >= 0 && size_t(index) < points.size() ? size_t(index) : 0];
}

void MonsterBody::FlashToPoint(const Vector3& point) {
    if (!_navmesh || !_navmesh->enabled() || !_navmesh->Warp(point)) transform().position(point);
}

void MonsterBody::SetNavmeshDefaultStatus(bool active) {
    if (auto nav = navMoveCtrl()) nav->SetNavEnable(active);
}

Vector3 MonsterBody::faceDirection() const {
    return navmesh().steeringTarget() - transform().position();
}

void MonsterBody::isLog(bool value) {
    _isLog = value;
    if (eye) eye->isLog = value;
}
void MonsterBody::LogFormat(const std::string& format, const Args& args) {
    if (_isLog) GameDebug::LogFormat(logName() + "  " + format, args);
}
