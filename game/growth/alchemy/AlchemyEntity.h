#pragma once

#include "game/player/PlayerFigures.h"
#include "game/progression/PropEntity.h"

enum class AlchemyCreatType { Single, Group };  // Group: as many as an advertisement gives

// A pill, with the recipe that makes it. Taken, it fills one of the slots of AlchemyCtrl for a while.
class AlchemyEntity : public PermanentEntity {
    LAMPLIT_OBJECT(AlchemyEntity, (PermanentEntity))

public:
    using PermanentEntity::GetReward;
    static int twinFurnace();  // the advertisement that gives a group

    explicit AlchemyEntity(Project::Data::PropData row);
    const Project::Data::AlchemyData alchemyData;
    const PlayerFigures::Change change;  // what it does to the player's numbers

    struct Material {
        Ref<PropEntity> item;
        int need;
        std::string from;  // key of where it is found
        int have() const;
    };
    std::vector<Material> Materials() const;
    bool GetFormulaCanCreat() const;                                    // everything for it is in the bag
    bool isKnown() const;                                               // its scroll was found
    static Ref<AlchemyEntity> TaughtBy(const Ref<PropEntity>& scroll);  // absent for what is no recipe

    int bagCount() const;
    int maxCount() const { return alchemyData.UpperLimit; }
    float minutes() const { return alchemyData.Times / 60; }
    int minutesLeft() const;  // that one of it still works, begun ones too
    // "Health  100 → 120", over what works now in its slot.
    std::string Figures() const;

    int stationCode() const override { return bagCount() < maxCount() ? 0 : 2; }
    std::string GetText(const std::string& type) override;
    float GetReward(float count, int editorId, const std::vector<std::string>& match,
                    RewardFlag flag) override;
    int OwnAlchemy(AlchemyCreatType type, int count);

    bool IsShowButton(const Ref<IMatch>& prop, const Ref<BagItem>& item) override;
    void OnButtonInBag(const Ref<BagItem>& item) override;

private:
    void OnUse();
    void EffectCover();  // takes the place of the one that still works
};
