/*
 * Takes hits on one collider and hands them to the monster above it. OnHurt feeds the monster's
 * state controllers first, then passes the damage on with this part as the target.
 */
#include "game/monsters/MonsterPart.h"

#include <cmath>

#include "framework/core/events/EventKeys.h"
#include "game/monsters/AttackMonster.h"

void MonsterPart::OnCreated() {
    if (!monster) monster = sceneObject().GetComponentInParent<AttackMonster>();
}

Ref<IMonster> MonsterPart::owner() const {
    return monster;
}

Hurtmaterial MonsterPart::hurtMaterial() const {
    // A dead monster's parts count as meat again, whatever canHurt says.
    bool isHard = monster && monster->isAlive() && !monster->canHurt();
    return isHard ? Hurtmaterial::Wood : Hurtmaterial::Meat;
}

Ref<RigidBody> MonsterPart::rig() const {
    // Starts at the part itself and climbs; disabled bodies are passed over.
    for (auto* at = &sceneObject(); at; at = at->parent())
        if (auto body = at->GetComponent<RigidBody>(); body && body->isActiveAndEnabled()) return body;
    return {};
}

// States build up first, also by hits that do no damage.
Damage& MonsterPart::OnHurt(const Ref<ITarget>&, Damage& damage) {
    if (!monster || !monster->canHurt()) {
        damage.damage = 0;
        return damage;
    }
    auto counts = [](float value) { return std::abs(value) > 0.001f; };
    // The pointer is never read, it only names the Gauge type. True means that the value counted
    // and the monster has such a controller.
    auto gauge = [&]<class Gauge>(float value, Gauge*) {
        auto ctrl = counts(value) ? monster->GetAgentCtrl<Gauge>() : Ref<Gauge>();
        if (ctrl) ctrl->AddValue(value, damage);
        return bool(ctrl);
    };
    if (gauge(damage.fireValue, (FireCtrl*)nullptr)) EventCenter::Dispatch(Events::OnAddBuff);
    // Looks for the controller itself, because here the event goes out before the value is added.
    if (counts(damage.iceValue) && monster->GetAgentCtrl<FreezeCtrl>())
        EventCenter::Dispatch(Events::OnAddBuff);
    gauge(damage.iceValue, (FreezeCtrl*)nullptr);
    gauge(damage.ripDamage, (RipCtrl*)nullptr);
    if (auto stagger = monster->GetAgentCtrl<ParalysisCtrl>(); stagger && counts(damage.lagDamage))
        stagger->AddParalysis(partType(), int(damage.lagDamage), damage);
    if (gauge(damage.electicValue, (ElectricCtrl*)nullptr)) EventCenter::Dispatch(Events::OnAddBuff);
    damage.isHead = partType() == MonsterPartType::Head;
    return monster->OnHurt(Ref<ITarget>(this), damage);
}
