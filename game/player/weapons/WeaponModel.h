#pragma once

#include "engine/render/MeshRenderer.h"
#include "engine/time/Method.h"
#include "game/player/weapons/WeaponEntity.h"

// On a weapon's model: lights up its rim, once until it is reset.
class WeaponModelCtrl : public Component {
    LAMPLIT_OBJECT(WeaponModelCtrl, (Component), modelMat, toggleKey, showTime)

public:
    Ref<MeshRenderer> modelMat;  // absent: that of its own object
    std::string toggleKey = "flash";
    float showTime = 0.5f;
    bool isShowMax = false;

    Method ShowMaxEffect();
    void Reset() { isShowMax = false; }
    void OnCreated() override;
    void OnDestroyed() override;
};

// A weapon as screens show it, in the skin that it wears.
class WeaponModelShow : public Component {
    LAMPLIT_OBJECT(WeaponModelShow, (Component), weaponID, modelRenders)

public:
    int weaponID = 0;  // 0: it lies about, as it was made
    std::vector<Ref<MeshRenderer>> modelRenders;
    Ref<WeaponEntity> entity;

    void RefeshRender();
    void OnStart() override;

private:
    void OnChangeSkin(const Ref<WeaponEntity>& changed);
};
