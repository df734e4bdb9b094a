#include "game/monsters/status/StateLook.h"

#include <algorithm>
#include <cmath>

#include "framework/core/events/EventKeys.h"
#include "framework/core/time/TimeHelper.h"
#include "framework/kit/EffectPlay.h"
#include "game/monsters/AttackMonster.h"
#include "game/monsters/status/Buffs.h"
#include "game/monsters/status/TornLimb.h"

void StateLook::OnCreated() {
    monster = sceneObject().GetComponent<AttackMonster>();
    auto find = [&](const char* path) {
        auto* found = transform().Find(path);
        return found ? Ref<SceneObject>(found->sceneObject()) : Ref<SceneObject>();
    };
    taut = find("Puppet/Body/Threads");
    slack = find("Puppet/Body/Slack");
    ice = find("Puppet/Ice");
    sparks = find("Puppet/Sparks");
    EventCenter::Register(Events::OnMonsterDamage, {this, &StateLook::OnDamage});
}

void StateLook::OnDisabled() {
    for (auto& sway : sways)
        if (sway.joint) sway.joint->localRotation(sway.posed);
    sways.clear();
}

void StateLook::OnDamage(const Ref<AttackMonster>& who, const Ref<MonsterPart>& part, const Damage& damage) {
    if (who != monster || damage.damage <= 0) return;
    flash = 1;
    Vector3 way = Flat(damage.dir);
    if (!monster->isAlive()) {
        fatal = part;
        fatalWay = way;
    }
    if (!part || way.Length() < 0.001f || monster->isFrozen()) return;
    float heavy = monster->monsterType() == MonsterType::Normal ? 1 : 0.5f;
    auto type = part->partType();
    bool isLimb = type == MonsterPartType::Arm || type == MonsterPartType::Leg;
    Push(part->transform().parent(), way, heavy * (type == MonsterPartType::Body ? 16.0f : 34.0f), isLimb);
    if (auto* body = transform().Find("Puppet/Body"); body && type != MonsterPartType::Body)
        Push(body, way, heavy * 8, false);
}

// What stands on its joint falls away from the blow; what hangs from it is knocked along.
void StateLook::Push(const Ref<Transform>& joint, const Vector3& way, float degrees, bool hangs) {
    if (!joint) return;
    auto known = std::find_if(sways.begin(), sways.end(), [&](auto& one) { return one.joint == joint; });
    if (known == sways.end()) {
        sways.push_back({joint, {}, 0, 0, joint->localRotation(), joint->localRotation()});
        known = sways.end() - 1;
    }
    known->axis = Vector3::Cross(Vector3::up, way).Normalized();
    known->degrees = hangs ? -degrees : degrees;
    known->time = 0;
}

void StateLook::Tremble(float seconds) {
    auto* body = transform().Find("Puppet/Body");
    if (!body || (untilShake -= seconds) > 0) return;
    untilShake = dice.Roll(0.05f, 0.1f);
    float heading = dice.Roll(0, 2 * pi);
    Push(body, {std::sin(heading), 0, std::cos(heading)}, dice.Roll(5, 10), false);
}

void StateLook::Light(float strength) {
    if (strength == lit) return;
    monster->SetSkin("flash", lit = strength);
}

static void Show(const Ref<SceneObject>& object, bool shown) {
    if (object && object->activeSelf() != shown) object->SetActive(shown);
}

void StateLook::ShowThreads() {
    // The scene of an execution goes on with the guard that was broken.
    if (!taut || monster->ContainStation(MonsterStation::TimeLine)) return;
    bool dead = monster->initStation() >= InitStation::PreDead;
    bool cut = dead || monster->ContainStation(MonsterStation::Rip);
    const std::string snap = "Thread_snap";
    bool snaps = !std::exchange(wasCut, cut) && cut, ends = !std::exchange(wasDead, dead) && dead;
    if (snaps) {
        EffectPlay::Play("duanxian", taut->transform().position(), Vector3{});
        monster->PlayAudio(snap, -1, MonsterAudioType::Head);
    }
    if (ends && !(snaps && end == snap)) monster->PlayAudio(end, -1, MonsterAudioType::Others);
    Show(slack, cut && !dead);
    // They come down on it. Those that a scene has cut already stay away.
    constexpr float fall = 0.45f;
    sinceCut = cut ? sinceCut + TimeHelper::deltaTime() : 0;
    float left = std::max(0.0f, 1 - sinceCut * sinceCut / (fall * fall));
    Show(taut, !cut || (left > 0 && taut->activeSelf()));
    if (taut->transform().localScale().y != left) taut->transform().localScale({1, left, 1});
}

void StateLook::OnAfterFrame() {
    if (!monster) return;
    // What its death has taken off is hidden by now.
    if (auto part = std::exchange(fatal, nullptr))
        if (auto* limb = part->transform().parent(); limb && !limb->sceneObject().activeSelf())
            TornLimb::Fly(limb->sceneObject(), fatalWay);
    bool electrified = monster->ContainBuff<ElecticBuff>();
    Show(ice, monster->isFrozen());
    Show(sparks, electrified);
    ShowThreads();

    float seconds = monster->GetDelatime();  // ice holds it
    flash = std::max(0.0f, flash - TimeHelper::deltaTime() * 9);
    if (electrified) Tremble(seconds);
    Light(std::max(flash * 0.09f, electrified && dice.Roll() > 0.6f ? 0.08f : 0));

    for (auto& sway : sways) {
        if (!sway.joint) continue;
        auto& joint = *sway.joint;
        // A pose that nobody renewed is still the one that was bent here.
        if (!(joint.localRotation() == sway.left)) sway.posed = joint.localRotation();
        joint.localRotation(sway.posed);
        float bend = sway.degrees * std::exp(-7 * sway.time) * std::cos(15 * sway.time);
        sway.time += seconds;
        if (sway.time < 0.6f) joint.rotation(Quaternion::AngleAxis(bend, sway.axis) * joint.rotation());
        sway.left = joint.localRotation();
    }
    std::erase_if(sways, [](auto& sway) { return !sway.joint || sway.time >= 0.6f; });
}
