/*
 * Shows the state of one timed blessing per node and hands it out in return for an offer. A press
 * on Btn_Watch goes to GetRewardEvent, which asks first if the blessing is running, and then
 * AffirmGetBuff puts the offer and grants through SpecialBuffCtrl. The display follows from
 * RefreshUIShow, run on enabling and when the change event names this node's index.
 */
#include "game/store/MeditationNode.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/data/DataMgr.h"
#include "game/player/SpecialBuffCtrl.h"
#include "game/progression/Offer.h"

void MeditationNode::OnCreated() {
    Btn_Watch->AddListener({this, &MeditationNode::GetRewardEvent});
    EventCenter::Register(Events::MeditationWatchAbsChangeTime, {this, &MeditationNode::OnBuffChange});
}

void MeditationNode::OnBuffChange(int changed) {
    if (changed == index) RefreshUIShow();
}

void MeditationNode::RefreshUIShow() {
    auto& buffs = SpecialBuffCtrl::buffDatas;
    // Indices count from 1, so node 1 reads entry 0. An index past the end shows as a blessing
    // that is not active; 0 must not be set.
    auto buff = size_t(index) <= buffs.size() ? buffs[size_t(index - 1)] : BuffData();
    obj_activeEffect->SetActive(buff.isGet);
    // Whole days fall away: 90061 seconds are 25 hours, 1 minute and 1 second, and show as 1, 1
    // and 1.
    int left = int(buff.deadLine), hours = left / 3600 % 24;
    Txt_GetRewardTimer->text = buff.isGet ? ExtendUtil::Format(Language::GetContent(hours ? "2008" : "2009"),
                                                               {hours, left / 60 % 60, left % 60})
                                          : "";
}

void MeditationNode::GetRewardEvent() {
    // The effect's active state doubles as the record that the blessing runs, so RefreshUIShow
    // must have set it before.
    if (!obj_activeEffect->activeSelf()) return AffirmGetBuff(true);
    // The node may be gone by the time the dialog is answered.
    auto again = [self = Ref<MeditationNode>(this)] {
        if (self) self->AffirmGetBuff(false);
    };
    CommonPopup::Popup(Language::GetContent(CommonPopup::notice), Language::GetContent("1708"), icon->sprite,
                       {{nullptr, Language::GetContent(CommonPopup::notNow)},
                        {again, Language::GetContent(CommonPopup::ok)}});
}

void MeditationNode::AffirmGetBuff(bool isNewGet) {
    // Index and seconds are copied, so the deed does not need the node when it runs.
    auto bless = [index = index, seconds = DataMgr::CommonData2(configId).value] {
        SpecialBuffCtrl::Give(index, seconds);
    };
    // A renewal was already confirmed in a dialog, so the notice comes for a new blessing alone.
    Offer::Ask({.id = blessing, .deed = bless}, [=, text = contentLanguage, picture = icon->sprite](auto&) {
        if (isNewGet)
            CommonPopup::Popup(Language::GetContent(CommonPopup::notice), Language::GetContent(text),
                               picture);
    });
}

void MeditationUI::Refresh(const Args&) {
    Offer::Show(MeditationNode::blessing);
}
