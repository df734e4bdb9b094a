#include "game/player/weapons/WeaponModel.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/run/GameDebug.h"
#include "framework/core/waits/Async.h"
#include "game/player/weapons/WeaponManager.h"

void WeaponModelCtrl::OnCreated() {
    if (!modelMat) modelMat = sceneObject().GetComponent<MeshRenderer>();
}

Method WeaponModelCtrl::ShowMaxEffect() {
    if (!modelMat || std::exchange(isShowMax, true)) co_return;
    modelMat->Value(toggleKey, 1);
    co_await Async::WaitforSeconds(showTime, this);
    if (modelMat) modelMat->Value(toggleKey, 0);
}

void WeaponModelCtrl::OnDestroyed() {
    Async::StopAsync(this);
}

void WeaponModelShow::OnStart() {
    if (!weaponID) return;
    entity = WeaponManager::Find(weaponID);
    if (!entity) return GameDebug::LogError("武器展示皮肤初始化错误:" + sceneObject().name);
    RefeshRender();
    EventCenter::Register(Events::ChangeWeaponSkin, {this, &WeaponModelShow::OnChangeSkin});
}

void WeaponModelShow::RefeshRender() {
    if (entity->equipSkin) entity->equipSkin->Dress(modelRenders);
}

void WeaponModelShow::OnChangeSkin(const Ref<WeaponEntity>& changed) {
    if (changed == entity) RefeshRender();
}
