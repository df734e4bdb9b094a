#include "game/props/map/MapUI.h"

#include "engine/ui/Layouts.h"
#include "framework/core/events/EventKeys.h"
#include "framework/data/LocalFileMgr.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/data/SaveStore.h"
#include "game/player/Player.h"
#include "game/progression/BagManager.h"
#include "game/props/map/MapCtrl.h"
#include "game/props/things/Lantern.h"

constexpr float perMetre = MapSheet::unitsPerMetre;

bool MapUI::TryOpenMap() {
    UIController::Open("MapUI", UITweenType::None);
    return true;
}

void MapUI::OnChildStart() {
    Btn_TransferIcon->AddListener({this, &MapUI::TranslateOpen});
    Btn_ImposeDistance->AddListener({this, &MapUI::FirstImposeDistance});
    btn_add->AddListener({this, &MapUI::ClickAmplificationZoom});
    btn_reduce->AddListener({this, &MapUI::ClickShrinkZoom});
    scrollbar_MapScale->changed.Add({this, &MapUI::ChangeMapScaleZoom});
    mapSignShowControl->Init(*this);
    EventCenter::Register(Events::GameTeachComplete, {this, &MapUI::OnTeachComplete});
    tsf_Map->sceneObject().GetComponent<Image>()->sprite = Sprite::Whole(paper);
}

void MapUI::Refresh(const Args&) {
    auto map = MapCtrl::Instance();
    if (map && Player::player) {
        map->sheet.Include(Player::player->transform().position(), {4, 4});
        for (auto& lantern : FuHuoDengLongProp::GetAllDenglong())
            map->sheet.Include(lantern->transform().position(), {8, 8});
    }
    bool isKnown = map && !map->sheet.isEmpty() && !MapCtrl::isInSpecialArea();
    Obj_MapContent->sceneObject().SetActive(isKnown);
    Obj_UnknownArea->SetActive(!isKnown);
    Txt_TransferCount->text = std::to_string(BagManager::GetBagItemNum(MapSignShowControl::transferCharm));
    RefreshNotices();
    mapSignShowControl->ResetSignShow();
    if (!isKnown) return;
    Draw(map->sheet);
    ShowLanterns();
    mapSignShowControl->Refresh();
    SetCurrentMapShow(map->sheet);
    ChangeMapScaleZoom(zoom());
    FirstImposeDistance();
}

// The screen has changed its shape meanwhile.
void MapUI::OnFrame() {
    PausingView::OnFrame();
    bool isKnown = Obj_MapContent->sceneObject().activeSelf();
    if (isKnown && (Obj_MapContent->rect().Size() - window).Length() > 1) Refresh({});
}

void MapUI::ShowLanterns() {
    auto map = MapCtrl::Instance();
    if (!map || !Obj_MapContent->sceneObject().activeSelf()) return;
    mapLanternControl->RefreshLanternShowStatus(
        [&](const Vector3& place) { return map->sheet.ToPaper(place); },
        [signs = mapSignShowControl](MapLanternData& lantern) { signs->LanterEvent(lantern); });
    for (auto& lantern : mapLanternControl->btn_LanternData.items()) lantern->OnZoom(tsf_Map->localScale().x);
}

// The mist waits until the player has read what a map is for.
void MapUI::OnTeachComplete(TeachingName lesson) {
    if (lesson == TeachingName::MapTeaching) ShowLanterns();
}

void MapUI::RefreshNotices() {
    for (auto& [notice, key] : {std::pair{Obj_DragNotice, firstDrag},
                                {Obj_SignNotice, firstSign},
                                {Obj_TransferNotice, firstTransfer}})
        notice->SetActive(LocalFileMgr::GetInt(key) == 0);
    // Without a token nobody can do it.
    if (BagManager::GetBagItemNum(MapSignShowControl::transferCharm) == 0)
        Obj_TransferNotice->SetActive(false);
    Layout::Rebuild(notices->sceneObject());
}

static bool IsInWater(const MapSheet::Drawn& hill, const MapSheet& sheet) {
    return std::any_of(sheet.drawn().begin(), sheet.drawn().end(), [&](auto& thing) {
        Vector3 way = hill.place - thing.place;
        return thing.picture == "Water" && std::abs(way.x) < (thing.extent.x + hill.extent.x) / 2 &&
               std::abs(way.z) < thing.extent.y / 2 + 1;
    });
}

// Hills all around, as on every old map: what lies beyond is nobody's business.
static void AddHills(std::vector<MapSheet::Drawn>& all, const MapSheet& sheet, Vector2 paper) {
    Vector2 land = sheet.size() / 2 - MapSheet::margin;
    Vector3 middle = sheet.ToWorld({});
    int count = 0, row = 0;
    for (float y = paper.y / 2 - 200; y > -paper.y / 2; y -= 330, row++)
        for (float x = -paper.x / 2 + float(row * 211 % 520) - 200; x < paper.x / 2; x += 520, count++) {
            Vector2 at{x + float(count * 97 % 160), y - float(count * 61 % 170)};
            float width = 380 + float(count * 53 % 240);
            if (std::abs(at.x) < land.x + width / 2 + 40 && at.y < land.y + 40 && at.y > -land.y - width / 2)
                continue;
            const char* pictures[]{"HillFirst", "HillSecond", "Cloud", "HillThird"};
            MapSheet::Drawn hill;
            hill.picture = pictures[count % 4];
            hill.place = {middle.x + at.x / perMetre, 0, middle.z + at.y / perMetre};
            hill.extent.x = width / perMetre;
            if (hill.picture == "Cloud" || !IsInWater(hill, sheet)) all.push_back(hill);
        }
}

static bool IsKnown(const MapSheet::Drawn& thing) {
    return thing.knownBy.empty() || LocalFileMgr::GetInt(thing.knownBy) == 1;
}

static bool IsHere(const MapSheet::Drawn& thing) {
    return Player::player && thing.Contains(Player::player->transform().position()) && IsKnown(thing);
}

void MapUI::Draw(const MapSheet& sheet) {
    window = Obj_MapContent->rect().Size();
    Vector2 least = window / minScaleZoom, land = sheet.size();
    Vector2 paper{std::max(land.x, least.x), std::max(land.y, least.y)};
    tsf_Map->sizeDelta(paper);
    std::vector<MapSheet::Drawn> lying, upright, named;
    for (auto& thing : sheet.drawn())
        if (IsKnown(thing)) {
            if (!thing.picture.empty()) (thing.lies ? lying : upright).push_back(thing);
            if (!thing.title.empty()) named.push_back(thing);
        }
    AddHills(upright, sheet, paper);
    std::stable_sort(lying.begin(), lying.end(),
                     [](auto& a, auto& b) { return a.size.x * a.size.y > b.size.x * b.size.y; });
    std::stable_sort(upright.begin(), upright.end(), [](auto& a, auto& b) { return a.place.z > b.place.z; });
    lying.insert(lying.end(), upright.begin(), upright.end());

    Vector3 middle = sheet.ToWorld({});
    auto on = [&](const MapSheet::Drawn& thing) {
        return Vector2{thing.place.x - middle.x, thing.place.z - middle.z} * perMetre;
    };
    labels.PutBack();
    pieces.Fill(*ink, lying, [&](Image& image, auto& thing) { DrawPiece(image, thing, on(thing)); });
    titles.Fill(*names, named, [&](Text& text, auto& thing) { WriteName(text, thing, on(thing)); });
}

void MapUI::DrawPiece(Image& image, const MapSheet::Drawn& thing, Vector2 at) {
    auto& rect = image.rectTransform();
    image.sprite = art->Find(thing.picture);
    image.tiles = thing.lies;
    rect.pivot({0.5f, thing.lies ? 0.5f : 0});
    rect.localEulerAngles({0, 0, thing.lies ? -thing.heading : 0});
    if (thing.lies || !image.sprite) {
        rect.sizeDelta(thing.size * perMetre);
        return rect.anchoredPosition(at);
    }
    bool isHere = IsHere(thing);
    if (isHere) image.sprite = art->Find(thing.picture + "Here");
    Vector2 extent = thing.extent * perMetre * (isHere ? Scale_Mark : 1);
    Vector2 native = image.sprite->nativeSize();
    rect.sizeDelta({extent.x, extent.x * native.y / native.x});
    rect.anchoredPosition(at - Vector2{0, extent.y / 2});
}

void MapUI::WriteName(Text& text, const MapSheet::Drawn& thing, Vector2 at) {
    text.text = Language::GetContent(thing.title);
    bool isAlone = thing.picture.empty();  // else it stands below what is drawn
    text.rectTransform().pivot({0.5f, isAlone ? 0.5f : 1});
    text.rectTransform().anchoredPosition(at - Vector2{0, isAlone ? 0 : thing.extent.y / 2 * perMetre});
}

void MapUI::SetCurrentMapShow(const MapSheet& sheet) {
    auto player = Player::player;
    pointUI->sceneObject().SetActive(bool(player));
    if (!player) return;
    pointUI->anchoredPosition(sheet.ToPaper(player->transform().position()));
    pointUI->localEulerAngles({0, 0, -player->transform().eulerAngles().y});
}

void MapUI::ChangeMapScaleZoom(float value) {
    float before = tsf_Map->localScale().x, scale = Lerp(minScaleZoom, maxScaleZoom, value);
    tsf_Map->localScale({scale, scale, 1});
    for (auto& lantern : mapLanternControl->btn_LanternData.items()) lantern->OnZoom(scale);
    for (auto& title : titles.items()) title->transform().localScale({1 / scale, 1 / scale, 1});
    mapSignShowControl->OnZoom(scale);
    pointUI->localScale({1 / scale, 1 / scale, 1});
    MapImposeDistance(tsf_Map->anchoredPosition() * (scale / before));
}

void MapUI::MapImposeDistance(Vector2 position) {
    Vector2 paper = tsf_Map->sizeDelta() * tsf_Map->localScale().x;
    Vector2 seen = Obj_MapContent->rect().Size();
    tsf_Map->anchoredPosition(MapSheet::Clamp(position, paper, seen));
    Vector2 hints = Obj_MapContent->ScreenToLocal(MapLabels::Around(*notices).Max());
    mapSignShowControl->mapMianLineSignData->KeepInSight(*tsf_Map, seen, hints);
    ArrangeLabels();
}

std::vector<Rect> MapUI::Signs() const {
    std::vector<Ref<MapMark>> marks{mapSignShowControl->mapMianLineSignData};
    for (auto& lantern : mapLanternControl->btn_LanternData.items()) marks.push_back(lantern);
    for (auto& flag : mapSignShowControl->Img_SingTag) marks.push_back(flag);
    std::vector<Rect> rooms;
    for (auto& mark : marks)
        if (mark && mark->sceneObject().activeInHierarchy()) rooms.push_back(mark->Room());
    auto& beyond = *mapSignShowControl->mapMianLineSignData->beyond;
    if (beyond.sceneObject().activeInHierarchy())
        rooms.push_back(MapLabels::Around(RectTransform::Get(beyond.Child(0))));
    if (pointUI->sceneObject().activeInHierarchy()) rooms.push_back(MapLabels::Around(*pointUI));
    rooms.push_back(MapLabels::Around(RectTransform::Get(*btn_reduce->transform().parent())));  // what zooms
    rooms.push_back(MapLabels::Around(*notices));
    return rooms;
}

// What the player has chosen or looks for first, then the names of places.
std::vector<Ref<RectTransform>> MapUI::Labels() {
    std::vector<Ref<RectTransform>> all;
    auto add = [&](const Ref<SceneObject>& holder) {
        if (holder) all.push_back(Ref<RectTransform>(RectTransform::Get(holder->transform().Child(0))));
    };
    add(mapSignShowControl->mapMianLineSignData->Obj_Name);
    for (auto& flag : mapSignShowControl->Img_SingTag) add(flag->Obj_Name);
    for (auto& lantern : mapLanternControl->btn_LanternData.items())
        if (lantern) add(lantern->Obj_Name), add(lantern->Obj_ResurgenceName);
    for (auto& title : titles.items())  // of a level that is over they are gone
        if (title) all.push_back(Ref<RectTransform>(title->rectTransform()));
    return all;
}

void MapUI::ArrangeLabels() {
    std::vector<Rect> pictures;
    for (auto& piece : pieces.items())
        if (piece && !piece->tiles) pictures.push_back(MapLabels::Around(piece->rectTransform()));
    labels.Arrange(Signs(), Labels(), pictures);
}

void MapUI::FirstImposeDistance() {
    MapImposeDistance(pointUI->anchoredPosition() * -tsf_Map->localScale().x);
}

void MapUI::isContainsInScene(Vector2 paperPoint, bool isCancel, int selectSign) {
    auto map = MapCtrl::Instance();
    if (!map) return;
    if (isCancel) return map->CancelCurrentTriggerSignEffect(selectSign);
    map->SetSign(selectSign, map->sheet.ToWorld(paperPoint));
}

void MapUI::TranslateOpen() {
    UIController::Open("AlchemyUI", UITweenType::None);
}

void MapUI::OnBeginDrag(PointerEvent&) {
    LocalFileMgr::SetInt(firstDrag, 1);
    RefreshNotices();
}

void MapUI::OnDrag(PointerEvent& event) {
    MapImposeDistance(tsf_Map->anchoredPosition() + event.delta / transform().lossyScale().x);
}

void MapUI::OnPointerClick(PointerEvent& event) {
    auto map = MapCtrl::Instance();
    if (event.dragging || !map || !Obj_MapContent->sceneObject().activeSelf()) return;
    Vector2 point = tsf_Map->ScreenToLocal(event.position);
    if (map->sheet.Holds(point))
        mapSignShowControl->SignTagEvent(point);
    else
        mapSignShowControl->ResetSignShow();
}

void MapUI::OnWheel(Vector2 turned) {
    scrollbar_MapScale->value(zoom() + turned.y * 0.08f);
}

void MapUI::OnDisabled() {
    if (auto map = MapCtrl::Instance()) map->Save();
}
