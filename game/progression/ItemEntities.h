#pragma once

#include "game/progression/PropEntity.h"

// For the furnace.
class HerbsEntity : public PermanentEntity {
    LAMPLIT_OBJECT(HerbsEntity, (PermanentEntity))

public:
    using PermanentEntity::PermanentEntity;

protected:
    bool isDoubled() const override;
};

// Heals the player, by the level's difficulty.
class HPEntity : public PropEntity {
    LAMPLIT_OBJECT(HPEntity, (PropEntity))

public:
    using PropEntity::GetReward;
    using PropEntity::PropEntity;

    float GetReward(float count, int editorId, const std::vector<std::string>& match,
                    RewardFlag flag) override;
    bool IsShowButton(const Ref<IMatch>& prop, const Ref<BagItem>& item) override;
    void OnButtonInBag(const Ref<BagItem>&) override { OnUse(); }
    void OnUse();
    int health() const;  // that it gives back
};

// Opens something, and is kept.
class DontConsumeEntity : public PropEntity {
    LAMPLIT_OBJECT(DontConsumeEntity, (PropEntity))

public:
    using PropEntity::PropEntity;
    void OnButtonInBag(const Ref<BagItem>&) override {}
};
