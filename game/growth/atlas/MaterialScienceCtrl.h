/*
 * Pairs each herb's table row with its unlock station, and declares the battle system that fills
 * the list and updates it as props come in.
 */
#pragma once

#include "game/flow/BattleSystem.h"
#include "game/progression/PropEntity.h"

// Saved as a number, 0 or 1, so a new station belongs at the end, or old saves would be read
// wrongly.
enum class MaterialScienceStation { NotUnlocked, Unlock };  // stored

// An ingredient of the furnace, known once the player has had it.
class MaterialScience : public Object {
public:
    const char* ClassName() const override { return "MaterialScience"; }
    MaterialScience(Project::Data::PropData row, MaterialScienceStation station)
        : dbData(std::move(row)), station(station) {}
    const Project::Data::PropData dbData;
    MaterialScienceStation station;
};

class MaterialScienceCtrl : public BattleSystem {
    LAMPLIT_OBJECT(MaterialScienceCtrl, (BattleSystem), initMaterialScience)

public:
    Pin<RunTimeAction> initMaterialScience;
    std::vector<Pin<MaterialScience>> materialScience;
    // Static, so one set of listeners serves whichever controller raises it, and a listener needs
    // no instance to subscribe.
    static inline Event<const Ref<MaterialScience>&> onUnlock;

    void GetMaterialScience(const Ref<MaterialScience>& material);  // unlocks it
    Ref<MaterialScience> GetMaterialScienceData(const Ref<PropEntity>& item) const;

    void StartBattle(EnterNodeType) override;
    void OnRestart(EnterNodeType) override;

private:
    void Begin();
    void OnGetProp(const Ref<PropEntity>& item, int count);
};
