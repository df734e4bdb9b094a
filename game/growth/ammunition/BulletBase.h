#pragma once

#include "game/player/weapons/BulletEntity.h"
#include "game/props/finds/InteractiveToBag.h"

// Ammunition that lies in the level.
class BulletBase : public InteractiveToBag {
    LAMPLIT_OBJECT(BulletBase, (InteractiveToBag), needCountShow)

public:
    bool needCountShow = false;  // is only there while the player has none of it at all, and comes again

    void Init(const PropsInitLogical& logical, const Ref<PropEntity>& entity, const std::string& customData,
              EnterNodeType enterType) override;
    void OnInteractive() override;
    std::string card() const override { return needCountShow ? "" : InteractiveToBag::card(); }

private:
    Ref<BulletEntity> bullet() const { return entity.As<BulletEntity>(); }
    void ShowWhile(bool wanted);
    void OnWeaponBullet(const Ref<Weapon>& weapon, int count);
};
