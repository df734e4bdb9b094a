#include "game/player/gifts/GiftCtrl.h"

#include "framework/core/events/Announce.h"
#include "framework/core/events/EventKeys.h"
#include "game/data/DataMgr.h"
#include "game/flow/BattleController.h"
#include "game/player/Player.h"
#include "game/progression/MoneyInfo.h"

using namespace GameGift;
using Project::Data::GiftData;
using Project::Data::GiftSaveData;

void GiftCtrl::OnRestart(EnterNodeType) {
    gift.clear(), attGift.clear(), buffGift.clear();
    auto& saved = DataMgr::Instance().GetSqlService<GiftSaveData>();
    for (auto& row : DataMgr::Instance().GetSqlService<GiftData>().tableList()) {
        gift.push_back(Gift::Create(row, saved.Where([&](auto& one) { return one.targetId == row.ID; })));
        if (gift.back()->station == GiftStation::Owned) OwnGift(gift.back());
    }
    initGift = Step(&GiftCtrl::InitGift);
    EventCenter::Register(Events::OnGetProp, {this, &GiftCtrl::OnGetProp});
}

void GiftCtrl::InitGift() {
    initGift = nullptr;
    CountFound();
    if (Player::player)
        for (auto& one : gift)
            if (one->station == GiftStation::Owned) one->ActivateGife();
    BattleController::NextFinishAction("InitGift");
}

void GiftCtrl::CountFound() {
    for (auto& one : gift) {
        if (one->station == GiftStation::Owned || !one->isFound()) continue;
        one->station = GiftStation::Owned;
        Announce(Events::OnStudyGift, Ref<Gift>(one));
    }
}

void GiftCtrl::OnGetProp(Ref<PropEntity>, int) {
    CountFound();
}

void GiftCtrl::ExitBattle(OutGameStation) {
    for (auto& one : gift) one->ExitBattle();
}

void GiftCtrl::OwnGift(const Ref<Gift>& owned) {
    if (owned->giftType == GiftType::Buff) buffGift.push_back(owned);
    if (owned->giftType == GiftType::Attribute) attGift.push_back(owned);
}

static void Tell(GiftCtrl& talents, const Ref<Gift>& changed) {
    talents.OnStudyGift(changed);
    if (Player::player) Player::player->RefeshAttribute();
}

void GiftCtrl::StudyGift(const Ref<Gift>& learned) {
    if (learned->station == GiftStation::Owned) return;
    learned->station = GiftStation::Owned;
    learned->isLearned = true;
    OwnGift(learned);
    if (Player::player) learned->ActivateGife();
    Tell(*this, learned);
    DataMgr::Instance().GetSqlService<GiftSaveData>().Insert(
        {0, learned->dbData.ID, int(GiftStation::Owned)});
}

void GiftCtrl::RestGift() {
    attGift.clear(), buffGift.clear();
    DataMgr::Instance().GetSqlService<GiftSaveData>().Delete(Module::Condition::All());
    for (auto& one : gift) {
        if (one->station == GiftStation::Locked) continue;
        if (Player::player) one->ResetGife();
        one->isLearned = false;
        one->station = one->isFound() ? GiftStation::Owned : GiftStation::Locked;
        Tell(*this, one);
    }
    if (!gift.empty() && gift.front()->station == GiftStation::Locked) gift.front()->Unlock();
}

bool GiftCtrl::GetGiftCanLearnState() const {
    auto money = MoneyInfo::GetMoneyEntity(MoneyType::Chakras);
    return money && std::any_of(gift.begin(), gift.end(), [&](auto& one) {
               return one->station != GiftStation::Owned && money->HasEnoughMoney(one->dbData.cost);
           });
}

AttributeHelper::Split GiftCtrl::GetAttribute() const {
    AttributeHelper::Split sum;
    for (auto& one : attGift) {
        sum.base += one->baseAttribute;
        sum.growth += one->growUpAttribute;
    }
    return sum;
}

GameAttribute GiftCtrl::GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const {
    GameAttribute growth;
    for (auto& one : buffGift) growth += one->GetGrowAtt(weapon, part);
    return growth;
}
