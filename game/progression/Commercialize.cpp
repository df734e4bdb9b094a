#include "game/progression/Commercialize.h"

#include "game/data/DataMgr.h"
#include "game/flow/Mission.h"
#include "game/progression/PropEntity.h"

std::map<int, std::function<Pin<IRewardObject>(int)>> Commercialize::tables{
    {17, [](int id) { return Pin<IRewardObject>(Mission::Find(id)); }},
    {20, [](int id) { return Pin<IRewardObject>(PropEntity::GetEntity(id)); }},
};

Pin<IRewardObject> Commercialize::GetReward(int id) {
    auto table = tables.find(DataMgr::GetDbType(id));
    return table == tables.end() ? Pin<IRewardObject>() : table->second(id);
}
