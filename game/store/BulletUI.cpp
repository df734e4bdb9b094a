#include "game/store/BulletUI.h"

#include "framework/core/EventKeys.h"
#include "framework/core/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "game/data/DataMgr.h"
#include "game/progression/Commercialize.h"
#include "game/progression/RewardUI.h"

void BulletUIItem::Buy() {
    int station = reward->stationCode();
    if (station == 2) return CommonPopup::Ask("704");
    if (station != 0) return;
    reward->GetReward([](const Pin<IapResult>& result) {
        if (!result->isSuccess()) return;
        EventCenter::Dispatch(Events::BulletCreat, int(result->reward->content.front()->finalCount));
        RewardUI::OpenRewardUI(result->reward);
        AudioManager::PlayUI("zidan_cg");
    });
}

void BulletUI::Refresh(const Args&) {
    std::vector<Pin<RewardBag>> bags;
    for (int id : dataIDs) {
        auto row = DataMgr::Instance().GetSqlService<Project::Data::TongYong>().WhereID(id);
        auto bag = row ? Commercialize::GetRewardBag(ExtendUtil::ToInt(row->lockID)) : nullptr;
        if (bag) bags.push_back(bag);
    }
    items.Fill(scrollRect->content, bags, [](BulletUIItem& item, auto& bag) { item.SetItem(bag); });
    canvasGroup->alpha = 0;
    canvasGroup->FadeTo(1, 0.5f).Unscaled();
}
