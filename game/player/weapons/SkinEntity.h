#pragma once

#include "engine/render/MeshRenderer.h"
#include "framework/core/objects/IRewardObject.h"
#include "game/data/PlayerTables.h"
#include "game/flow/BattleTypes.h"

class WeaponEntity;

// Another look of a weapon, for the whole run.
class SkinEntity : public Object, public IRewardObject {
    LAMPLIT_OBJECT(SkinEntity, ())

public:
    enum class SkinStation { UnGet, Get, Equip, NewGet };  // stored

    explicit SkinEntity(const Project::Data::SkinData& row) { Init(row); }
    void Init(const Project::Data::SkinData& row);

    Project::Data::SkinData dbData;
    SkinStation collectionStation = SkinStation::UnGet;
    Ref<WeaponEntity> weaponEntity;
    Pin<Material> skinMat;  // absent until it is loaded

    void Acquire();
    void Equip() { Store(SkinStation::Equip); }
    void Unload() { Store(SkinStation::Get); }
    void PreloadMat();
    void Dress(const std::vector<Ref<MeshRenderer>>& renderers) const;

    int stationCode() const override { return collectionStation != SkinStation::UnGet; }
    float GetReward(float count, RewardFlag) override { return Acquire(), count; }
    void GetIcon(const std::string& type, std::function<void(const Pin<Sprite>&)> callback) override;
    std::string GetText(const std::string& type) override;

private:
    void Store(SkinStation station);
};
