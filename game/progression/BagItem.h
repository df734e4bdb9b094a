#pragma once

#include "framework/core/events/RedPoint.h"
#include "framework/core/objects/Match.h"
#include "framework/data/ISaveStore.h"
#include "game/progression/PropEntity.h"

// An entry of the bag: so and so many of one item. It may open a prop of the level that shares one of its
// match keys.
class BagItem : public Object, public ISaveStore, public IMatch, public IRedPoint {
public:
    const char* ClassName() const override { return "BagItem"; }

    BagItem(const Ref<PropEntity>& entity, int count, int editorId, std::vector<std::string> match);
    // From its record, "item|count|keys|editor id". None for one that this build can't read.
    static Pin<BagItem> Read(const std::string& record);

    const Ref<PropEntity> entity;
    int count = 0;
    static constexpr int taught = -1;
    const int editorId = 0;  // of the level's object it came from; 0 for none, `taught` for a talent
    const std::vector<std::string> matchInfo;  // its keys, without "|" and "_"
    int copy = 0;                              // how many entries of the same item stand before it

    void SetCount(int value) { count = value; }
    bool showCount() const { return entity->dbData.bagShowCount == 1; }
    bool isShowInbag() const { return entity->dbData.putBag == 1; }

    void InitMatch();  // joins those that share its keys
    void LeaveMatch();
    bool CanMatch(const Ref<IMatch>& target) override;
    void OnMatchSuccess(const std::vector<Ref<IMatch>>&) override {}

    CollectionStation station() const { return entity->collectionStation(); }
    void SetStation(CollectionStation value);  // kept at once
    bool redPointIsOn() const override { return station() == CollectionStation::NewGet; }

    std::string localFileName() const override;
    OptionalText localGroup() const override { return "BagItem"; }
    OptionalText localUid() const override { return BagSaveId(); }
    std::string BagSaveId() const;
    std::string GetWriteDate() override;

private:
    std::vector<Pin<Match>> matchObject;  // one for each key
};
