#include "game/props/things/Breakables.h"

#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "framework/core/events/EventKeys.h"
#include "framework/core/objects/ExtendObjects.h"
#include "framework/core/space/MaskLayer.h"
#include "framework/kit/AudioManager.h"
#include "game/flow/BattleController.h"
#include "game/flow/IMonster.h"
#include "game/props/finds/Drop.h"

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
