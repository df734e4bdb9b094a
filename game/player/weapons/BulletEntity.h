#pragma once

#include "game/data/ItemTables.h"
#include "game/flow/BattleSystem.h"
#include "game/progression/PropEntity.h"

class Weapon;

LAMPLIT_DEFINE_ENUM(BulletType, None, Pistol, ShotGun, Arrow, Mp5, Birck)  // as tables count

enum class BulletCreatType { Single, Group };  // Group: as many as its row makes at once

// Ammunition. No more of it can be carried than the weapon that it is for has room for.
class BulletEntity : public PermanentEntity {
    LAMPLIT_OBJECT(BulletEntity, (PermanentEntity))

public:
    using PermanentEntity::GetReward;

    explicit BulletEntity(Project::Data::PropData row);
    const Project::Data::BulletData bulletData;
    BulletType bulletType() const { return BulletType(bulletData.type); }
    static inline Event<const Ref<BulletEntity>&, int> onBulletCountChanged;  // and by how many

    Ref<Weapon> weapon() const;  // of this level; none outside
    int bagCount() const;
    int maxCount() const;
    int GetAllBulletCount() const;  // with what the weapon is loaded with

    float GetReward(float count, int editorId, const std::vector<std::string>& match,
                    RewardFlag flag) override;
    // Give how many there were room for, or to take.
    int OwnBullet(BulletCreatType type, int count);
    static int OwnBullet(BulletType bullet, BulletCreatType type, int count);
    int Get(int needCount);

    int stationCode() const override { return bagCount() < maxCount() ? 0 : 2; }
    std::string GetText(const std::string& type) override;
};

// All ammunition that there is, in each level.
class BulletCtrl : public BattleSystem {
    LAMPLIT_OBJECT(BulletCtrl, (BattleSystem), initBullet)

public:
    Pin<RunTimeAction> initBullet;
    std::vector<Ref<BulletEntity>> bulletList;

    Ref<BulletEntity> GetBullet(BulletType type) const;
    void OnRestart(EnterNodeType) override { initBullet = Step(&BulletCtrl::InitBullet); }

private:
    void InitBullet();
};
