#include "game/props/map/MapSignShowControl.h"

#include "framework/core/values/ExtendUtil.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "game/progression/BagManager.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/map/MapUI.h"
#include "game/props/things/Lantern.h"

void MapSignShowControl::Init(MapUI& screen) {
    mapUi = screen;
    Btn_Sign->AddListener({this, &MapSignShowControl::SignPosEvent});
    Btn_Transfer->AddListener({this, &MapSignShowControl::TransferEvent});
    mapMianLineSignData->AddListener({this, &MapSignShowControl::MainSignEvent});
    for (int i = 0; i < int(Img_SingTag.size()); i++) {
        Img_SingTag[i]->index = i;
        Img_SingTag[i]->AddListener({this, &MapSignShowControl::CancelSignTagEvent}, i);
    }
}

void MapSignShowControl::Refresh() {
    auto map = MapCtrl::Instance();
    if (!map) return;
    for (auto& tag : Img_SingTag) {
        auto place = map->SignPlace(tag->index);
        tag->sceneObject().SetActive(bool(place));
        if (place) tag->rectTransform().anchoredPosition(map->sheet.ToPaper(*place));
        tag->Txt_Name->text = ExtendUtil::Format(Language::GetContent("2216"), {tag->index + 1});
    }
    auto wanted = map->MainSignPlace();
    mapMianLineSignData->sceneObject().SetActive(bool(wanted));
    if (!wanted) return;
    mapMianLineSignData->place = map->sheet.ToPaper(*wanted);
    mapMianLineSignData->Show(map->mainLineSignIsAffirm);
}

void MapSignShowControl::ResetSignShow() {
    Take(Hand::Nothing, {});
}

void MapSignShowControl::OnZoom(float scale) {
    for (auto& tag : Img_SingTag) tag->OnZoom(scale);
    mapMianLineSignData->OnZoom(scale);
    Obj_SpecialWaitSign->localScale({1 / scale, 1 / scale, 1});
}

void MapSignShowControl::Take(Hand what, const Ref<MapMark>& mark) {
    if (selectObj && !(selectObj == mark)) selectObj->Choose(false);
    if (mark && !(selectObj == mark)) mark->Choose(true);
    selectObj = mark;
    hand = what;
    currentLanternData = {};
    Obj_SpecialWaitSign->sceneObject().SetActive(what == Hand::Place);
    Btn_Sign->sceneObject().SetActive(what != Hand::Nothing);
    Btn_Transfer->sceneObject().SetActive(false);
    auto map = MapCtrl::Instance();
    const char* deed = what == Hand::Tag ? "2215" : "2203";
    if (what == Hand::MainLine) deed = map && map->mainLineSignIsAffirm ? "2217" : "2218";
    Txt_Sign->text = Language::GetContent(deed);
    mapUi->ArrangeLabels();
}

// When all are set, the first one moves.
void MapSignShowControl::SignTagEvent(Vector2 point) {
    auto map = MapCtrl::Instance();
    if (!map) return;
    Take(Hand::Place, {});
    selectSign = std::max(0, map->FiltrateSpaceSign());
    Obj_SpecialWaitSign->anchoredPosition(point);
}

void MapSignShowControl::CancelSignTagEvent(int index) {
    Take(Hand::Tag, Img_SingTag.at(index));
    selectSign = index;
}

void MapSignShowControl::MainSignEvent() {
    Take(Hand::MainLine, mapMianLineSignData);
}

// A sign can be set there, too.
void MapSignShowControl::LanterEvent(MapLanternData& lantern) {
    SignTagEvent(lantern.rectTransform().anchoredPosition());
    if (hand != Hand::Place) return;
    Take(Hand::Place, Ref<MapMark>(lantern));
    currentLanternData = lantern;
    Obj_SpecialWaitSign->sceneObject().SetActive(false);
    Btn_Transfer->sceneObject().SetActive(lantern.isOpen);
}

void MapSignShowControl::SignPosEvent() {
    auto map = MapCtrl::Instance();
    if (!map) return;
    if (hand == Hand::MainLine) map->RefreshMainLineSignIsAffirm(!map->mainLineSignIsAffirm);
    if (hand == Hand::Tag || hand == Hand::Place)
        mapUi->isContainsInScene(Obj_SpecialWaitSign->anchoredPosition(), hand == Hand::Tag, selectSign);
    if (hand == Hand::Place) LocalFileMgr::SetInt(MapUI::firstSign, 1);
    ResetSignShow();
    Refresh();
    mapUi->RefreshNotices();
    mapUi->ArrangeLabels();
}

void MapSignShowControl::TransferEvent() {
    if (!currentLanternData) return;
    if (currentLanternData->isFighting) return CommonPopup::Ask("2231");
    if (BagManager::GetBagItemNum(transferCharm) < 1) return CommonPopup::Ask("2205");
    auto go = [self = Ref<MapSignShowControl>(this), id = currentLanternData->LangternId] {
        if (self) self->Transfer(id);
    };
    CommonPopup::Ask("2232", {{nullptr, CommonPopup::notNow}, {go, "2202"}});
}

void MapSignShowControl::Transfer(int lanternId) {
    if (!FuHuoDengLongProp::GetDenglongByCreatorId(lanternId)) return;  // nothing is taken for no way
    BagManager::ConsumeItem(transferCharm, 1);
    BattleController::Save(SaveFlag::Loading);
    LocalFileMgr::SetInt(MapUI::firstTransfer, 1);
    mapUi->Back();
    FuHuoDengLongProp::Teleport(lanternId);
}
