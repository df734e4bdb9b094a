#pragma once

#include "engine/object/Callback.h"
#include "game/flow/BattleSystem.h"
#include "game/player/IAttributeSource.h"
#include "game/player/gifts/Gift.h"

class PropEntity;

// The talents of a level. What is learned is stored at once.
class GiftCtrl : public BattleSystem, public IAttributeSource {
    LAMPLIT_OBJECT(GiftCtrl, (BattleSystem), initGift)

public:
    using Gift = GameGift::Gift;

    std::vector<Pin<Gift>> gift;               // all, in the order of the table
    std::vector<Ref<Gift>> attGift, buffGift;  // the learned ones that add to the player, and to its blows
    Event<const Ref<Gift>&> OnStudyGift;       // learned, or forgotten
    Pin<RunTimeAction> initGift;

    void StudyGift(const Ref<Gift>& learned);  // the price has been paid
    void RestGift();                           // everything is forgotten
    bool GetGiftCanLearnState() const;         // there is something that the player could pay for

    AttributeHelper::Split GetAttribute() const override;
    GameAttribute GetGrowAtt(const Weapon& weapon, const Ref<IMonsterPart>& part) const override;

    void OnRestart(EnterNodeType enterType) override;
    void ExitBattle(OutGameStation station) override;

private:
    void InitGift();
    void CountFound();
    void OnGetProp(Ref<PropEntity>, int);
    void OwnGift(const Ref<Gift>& owned);
};
