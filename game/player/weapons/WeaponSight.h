#pragma once

#include "engine/ui/Image.h"
#include "framework/core/time/Clock.h"
#include "game/flow/IMonster.h"
#include "game/player/IBattlePlayer.h"
#include "game/player/weapons/Weapon.h"

// A mark in the middle of the screen for what the hand holds.
class WeaponSight : public Component {
    LAMPLIT_OBJECT(WeaponSight, (Component))

public:
    Ref<Weapon> weapon;
    bool isShow = false;

    virtual void ShowSight();
    virtual void HideSight();
    virtual void Fire() {}
    void SetWeapon(const Ref<Weapon>& held) { weapon = held; }
};

// With arms that stand further apart the less exactly the weapon hits.
class SpreadingSight : public WeaponSight {
    LAMPLIT_OBJECT(SpreadingSight, (WeaponSight), crossLines, smoothTime)

public:
    std::vector<Ref<RectTransform>> crossLines;
    float smoothTime = 0.3f, value = 25;  // units from the middle

    void ShowSight() override;
    void OnFrame() override;

protected:
    virtual std::vector<Vector2> Ways() const { return {{-1, 0}, {1, 0}}; }  // of the arms

private:
    void Place(float spread);
    float yVelocity = 0;
};

class RifleCrosshair : public SpreadingSight {
    LAMPLIT_OBJECT(RifleCrosshair, (SpreadingSight))

protected:
    std::vector<Vector2> Ways() const override { return {{-1, 0}, {0, 1}, {1, 0}, {0, -1}}; }
};
class ShotGunSight : public SpreadingSight {
    LAMPLIT_OBJECT(ShotGunSight, (SpreadingSight))
};
class BowSight : public SpreadingSight {
    LAMPLIT_OBJECT(BowSight, (SpreadingSight))
};

// Red on what can be aimed at.
class ThrowCrosshair : public WeaponSight {
    LAMPLIT_OBJECT(ThrowCrosshair, (WeaponSight), aimImage, norColor, aimColor)

public:
    Ref<Image> aimImage;
    Color norColor, aimColor{1, 0, 0};
    void OnFrame() override;
};

// Of the battle screen: the sight that fits the weapon, and short marks where the player's blows land.
class WeaponSightManager : public Component {
    LAMPLIT_OBJECT(WeaponSightManager, (Component), normalSight, hiteffect, killffect, headHitEffect,
                   headKillEffect, weaponSightConfigs)

public:
    struct WeaponSightConfig {
        LAMPLIT_DESCRIBE(WeaponSightConfig, (), weaponType, sight)
        int weaponType = 0;  // flags of the weapons that it is for
        Ref<WeaponSight> sight;
    };

    Ref<WeaponSight> normalSight, currentWeaponSight;
    Ref<SceneObject> hiteffect, killffect, headHitEffect, headKillEffect;
    std::vector<WeaponSightConfig> weaponSightConfigs;
    Pin<Clock> clock;

    void ChangeWeapon(const Ref<Weapon>& weapon);
    void ShowSight();
    void HideSight();

    void OnCreated() override;
    void OnFrame() override;

private:
    void Follow(const Ref<Player>& other);
    void OnAddStation(PlayerStation flag);
    void OnRemoveStation(PlayerStation flag);
    void HitMonster(bool isAlive, const Ref<IMonsterPart>& part);
    void HideMarks();

    Ref<Player> player;  // whose weapon it follows
};
