#pragma once

#include "framework/core/events/RedPoint.h"
#include "framework/data/ISaveStore.h"
#include "game/player/artifacts/FaqiEntity.h"
#include "game/player/artifacts/FuncEntry.h"

LAMPLIT_DEFINE_ENUM(FaqiStatus, UnGet, NewGet, Equip, UnEquip)  // NewGet: nobody has looked at it yet

// One of the player's artifacts: whether it is found and worn, the special thing that it does, and up to
// three more by chance.
class FaqiItem : public Object, public ISaveStore, public IRedPoint {
    LAMPLIT_OBJECT(FaqiItem, ())

public:
    static constexpr int funcEntryCount = 10;  // rows of EntryData that no chance draws
    static constexpr const char* group = "FaqiItem";

    explicit FaqiItem(Project::Data::FaqiData data);         // not found yet
    static Pin<FaqiItem> Load(const std::string& saveData);  // absent when its row is gone or it is cut short
    // What the refinery tries: it has the same entries until chance gives it others.
    Pin<FaqiItem> Copy() const;

    const Project::Data::FaqiData faqiData;
    const Ref<FaqiEntity> entity;
    const Pin<FuncEntry> funcEntry;
    FaqiStatus status = FaqiStatus::UnGet;
    int equipIndex = -1;  // its place on the player; -1: none
    std::vector<Pin<Entry>> entryList;

    // Found, it gets one entry; refined, all are drawn anew and perhaps one more.
    void RandomFaqiValue(bool newGet);
    void EquipFaqi(int index);
    void UnEquipFaqi();
    bool IsEquip() const { return status == FaqiStatus::Equip; }
    bool sparesHealth() const { return funcEntry->onlyHealth() == 0; }
    void SetStatus(FaqiStatus value);
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const;

    bool redPointIsOn() const override { return status == FaqiStatus::NewGet; }

    static std::string FaqiSaveId(const FaqiEntity& entity);
    std::string localFileName() const override;
    OptionalText localGroup() const override { return group; }
    OptionalText localUid() const override;
    std::string GetWriteDate() override;
};
