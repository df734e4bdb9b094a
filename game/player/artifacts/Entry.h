#pragma once

#include "engine/object/Object.h"
#include "game/data/GameAttribute.h"
#include "game/data/PlayerTables.h"
#include "game/flow/IMonster.h"

class Weapon;

// What an artifact's row of attributes holds as text: "12", or "%0.07" for seven in a hundred.
using EntryAttribute = Project::Data::IAttribute;

// One thing that an artifact does: a row of EntryData and the value that chance gave it.
class Entry : public Object {
    LAMPLIT_OBJECT(Entry, ())

public:
    explicit Entry(int id, bool isFunc = false);          // a function takes no value by chance
    static Pin<Entry> Load(const std::string& saveData);  // absent when the text or its row is no good
    std::string GetSaveData() const;                      // "25104|%0.07|2"

    Project::Data::EntryData dbData;
    EntryAttribute attr;
    GameAttribute baseAttribute, growUpAttribute;  // its plain and its percent part
    int rarity = 0;                                // 1 to 4, the legendary; 0 for a function

    std::string GetEntryValue() const;   // as it is stored
    std::string GetValueString() const;  // as it is shown
    float GetValueFloat() const;
    // What it tells of itself, with its value.
    virtual std::string GetDescribe() const;

    // By how much one blow grows.
    virtual GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const;

protected:
    Entry() = default;
    void SetText(const std::string& attribute, const std::string& value);
    void SplitAttribute();

private:
    void GenRandomValue();
};

// Where an entry counts, as EntryArg1 says. Any other number is the weapon whose blows grow.
namespace EntryUse {
constexpr int Always = 0, MaxHp = 1, EveryBlow = -9999, MeleeBlow = -9998;
}
