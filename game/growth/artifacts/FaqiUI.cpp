#include "game/growth/artifacts/FaqiUI.h"

#include <cmath>

#include "framework/core/values/ExtendUtil.h"
#include "framework/core/waits/Async.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "framework/ui/UI3DShow.h"
#include "game/data/AnalyticsEvent.h"
#include "game/growth/artifacts/Refinery.h"
#include "game/player/Player.h"
#include "game/progression/AdsWait.h"
#include "game/progression/BagManager.h"
#include "game/progression/Offer.h"

void FaqiItemUI::Show(const Ref<FaqiItem>& artifact) {
    item = artifact;
    lockImage->SetActive(false);
    redPoint->SetActive(item->redPointIsOn());
    equipMark->SetActive(item->IsEquip());
    ShowIcon();
}

void FaqiItemUI::ShowPlace(const Ref<FaqiItem>& worn, bool isLocked, bool isNews) {
    item = worn;
    lockImage->SetActive(isLocked);
    redPoint->SetActive(!item && !isLocked && isNews);
    equipMark->SetActive(false);
    ShowIcon();
}

void FaqiItemUI::ShowIcon() {
    for (auto& image : {icon, lit}) Pictures::Hide(image);
    if (item) Pictures::RevealIcon(item->faqiData.icon, icon, lit);
}

std::string FaqiDesUI::GetEntryMinMaxStr(const Entry& entry) {
    auto& row = entry.dbData;
    auto number = [&](const std::string& text) {
        float value = ExtendUtil::ToFloat(text.substr(text.starts_with('%')));
        return Culture::Text(std::round(value * (row.needPercent == 1 ? 1000.0f : 10.0f)) / 10);
    };
    std::string unit = row.needPercent == 1 ? "%" : "";
    return number(row.min) + unit + "~" + number(row.max) + unit;
}

// The rarer, the more colour.
std::string FaqiDesUI::Entries(const FaqiItem& item, bool withRanges) {
    using enum PropQuality;
    static const PropQuality likes[] = {Qi, Fan, Jue, Chuan, Shen};
    std::string text = PropEntity::TintOnPaper(likes[0], item.funcEntry->GetDescribe());
    for (auto& entry : item.entryList) {
        std::string line = entry->GetDescribe();
        if (withRanges) line += "  (" + GetEntryMinMaxStr(*entry) + ")";
        text += "\n" + PropEntity::TintOnPaper(likes[std::clamp(entry->rarity, 0, 4)], line);
    }
    return text;
}

PlayerFigures::Change FaqiDesUI::ChangeOf(const Ref<FaqiItem>& item) {
    PlayerFigures::Change change;
    if (!item) return change;
    auto add = [&](const Entry& entry) {
        if (int(entry.dbData.EntryArg1) != EntryUse::Always) return;
        change.attributes.base += entry.baseAttribute;
        change.attributes.growth += entry.growUpAttribute;
    };
    add(*item->funcEntry);
    for (auto& entry : item->entryList) add(*entry);
    change.onlyHealth = item->funcEntry->onlyHealth();
    change.lessEnergy = item->funcEntry->lessEnergy();
    if (!Player::player) return change;
    auto& weapons = *Player::player->weaponManager;
    if (auto sword = weapons.cSwordWeapon) change.blows = item->GetGrowAtt(*sword, {});
    if (auto talisman = weapons.cPaperWeapon) change.throws = item->GetGrowAtt(*talisman, {});
    return change;
}

void FaqiXilianPopup::Show(const FaqiItem& item) {
    title->text = Language::GetContent(item.faqiData.title);
    Pictures::RevealIcon(item.faqiData.icon, icon, lit);
    entries->text = FaqiDesUI::Entries(item, true);
}

void FaqiUI::OnChildStart() {
    for (int i = 0; i < int(faqiEquipList.size()); i++)
        faqiEquipList[size_t(i)]->button()->AddListener({this, &FaqiUI::OnClickEquip}, i);
    equipBtn->AddListener({this, &FaqiUI::Equip});
    unEquipBtn->AddListener({this, &FaqiUI::UnEquip});
    xilianBtn->AddListener({this, &FaqiUI::OpenRefinery});
    xilianBtn_linghun->AddListener({this, &FaqiUI::OnClickXilianLinghun});
    xilianBtn_watch->AddListener({this, &FaqiUI::OnClickXilian});
    backBtn->AddListener({this, &FaqiUI::OnClickBack});
    xilian2->chooseBtn->AddListener({this, &FaqiUI::Choose}, true);
    xilian3->chooseBtn->AddListener({this, &FaqiUI::Choose}, false);
    UI3DShow::TurnBy(*pad, winName);
}

// Whoever comes back from the store goes on where he was. Else it begins with what is worn, wherever that is.
void FaqiUI::OnOpenStart() {
    CoveringView::OnOpenStart();
    if (model.direction == UIOpenDirection::Backward) return;
    selected = nullptr, place = 0;
    auto artifacts = FaqiCtrl::Get();
    for (int i = int(faqiEquipList.size()) - 1; artifacts && i >= 0; i--)
        if (artifacts->IsFaqiEquiped(i)) place = i;
    xilianUi->SetActive(false);
}

void FaqiUI::OnCloseStart() {
    CoveringView::OnCloseStart();
    Async::StopAsync(this);
}

void FaqiUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
    drawn = nullptr;
}

void FaqiUI::OnDestroyed() {
    if (player) AssetLoad::Destroy(player->sceneObject());
}

void FaqiUI::GetModel(std::function<void(const Ref<SceneObject>&)> callback) {
    figure.Get("UI/FaqiUI/FaqiPlayer.prefab", Pin<Object>(this), [=, this](const Ref<SceneObject>& object) {
        player = object ? object->GetComponent<FaqiPlayer>() : Ref<FaqiPlayer>();
        ShowPlayer(false);
        callback(object);
    });
}

void FaqiUI::ShowPlayer(bool animation) {
    auto artifacts = FaqiCtrl::Get();
    if (!player || !artifacts) return;
    for (int i = 0; i < int(faqiEquipList.size()); i++)
        player->LoadFaqiModel(isNear && i == place ? selected : artifacts->IsFaqiEquiped(i), i);
    player->ChangeAnim(isNear ? place + 1 : 0, animation);
}

void FaqiUI::OnExit(const Args& args) {
    if (!xilianUi->activeSelf()) return UIViewBase::OnExit(args);
    if (!Effect_1->activeSelf()) OnClickBack();
}

void FaqiUI::Refresh(const Args&) {
    auto artifacts = FaqiCtrl::Get();
    if (!artifacts) return;
    auto owned = artifacts->GetAllFaqiIsGetted();
    preview->SetActive(!owned.empty());
    if (owned.empty()) return ShowPlaces();
    auto worn = artifacts->IsFaqiEquiped(place);
    auto first = selected ? selected : worn ? worn : owned.front();
    isNear = !first->IsEquip();
    OnClickFaqiItem(first);
    UI3DShow::OnShow(winName, Ref<IModelObject>(this), UI3DShowSourceType::Prop);
    // A choice that is still open comes first.
    drawn = Refinery::Drawn();
    if (!drawn && xilianUi->activeSelf()) OpenRefinery();
    if (!drawn) return;
    for (auto& item : owned)
        if (item->entity == drawn->entity) OnClickFaqiItem(item);
    OpenRefinery();
    ShowChoice();
}

void FaqiUI::ShowPlaces() {
    auto artifacts = FaqiCtrl::Get();
    bool isLocked = !Player::player || Player::player->faqiCount == 0;
    auto owned = artifacts->GetAllFaqiIsGetted();
    bool isNews = std::any_of(owned.begin(), owned.end(), [](auto& item) { return item->redPointIsOn(); });
    for (size_t i = 0; i < faqiEquipList.size(); i++) {
        faqiEquipList[i]->ShowPlace(artifacts->IsFaqiEquiped(int(i)),
                                    int(i) == FaqiCtrl::extraPlace && isLocked, isNews);
        faqiEquipList[i]->button()->isSelected(int(i) == place);
    }
    faqiItemUIList.Fill(found->content, owned, [this](FaqiItemUI& cell, const Ref<FaqiItem>& item) {
        cell.Show(item);
        cell.button()->isSelected(item == selected);
        cell.button()->AddListener([this, item] {
            AudioManager::PlayUI("tongyong2");
            isNear = true;
            place = PlaceFor(*item);
            OnClickFaqiItem(item);
        });
    });
    RefreshAllEntry();
}

static void AddLine(std::string& text, const std::string& line) {
    text += (text.empty() ? "" : "\n") + line;
}

// Equal entries are summed.
void FaqiUI::RefreshAllEntry() {
    std::string functions;
    std::vector<std::pair<Project::Data::EntryData, float>> sums;
    for (size_t i = 0; i < faqiEquipList.size(); i++) {
        auto worn = FaqiCtrl::Get()->IsFaqiEquiped(int(i));
        if (!worn) continue;
        AddLine(functions, worn->funcEntry->GetDescribe());
        for (auto& entry : worn->entryList) {
            auto same = std::find_if(sums.begin(), sums.end(),
                                     [&](auto& one) { return one.first.ID == entry->dbData.ID; });
            if (same == sums.end())
                sums.emplace_back(entry->dbData, entry->GetValueFloat());
            else
                same->second += entry->GetValueFloat();
        }
    }
    allFuncDes->text = functions;
    std::vector<std::string> columns(allDes.size());
    for (size_t i = 0; i < sums.size(); i++)
        AddLine(columns[i % columns.size()], ExtendUtil::Format(Language::GetContent(sums[i].first.des),
                                                                {Culture::Tenths(sums[i].second)}));
    for (size_t i = 0; i < columns.size(); i++) allDes[i]->text = columns[i];
}

// Its own, or one where nothing has to make way.
int FaqiUI::PlaceFor(const FaqiItem& item) const {
    if (item.IsEquip()) return item.equipIndex;
    auto isFree = [&](int i) {
        return !FaqiCtrl::Get()->IsFaqiEquiped(i) && !faqiEquipList.at(size_t(i))->lockImage->activeSelf();
    };
    for (int i = 0; !isFree(place) && i < int(faqiEquipList.size()); i++)
        if (isFree(i)) return i;
    return place;
}

// In an empty place: what could be worn there, rather something that spares his health.
void FaqiUI::OnClickEquip(int index) {
    if (faqiEquipList.at(size_t(index))->lockImage->activeSelf()) return CommonPopup::Ask("1847");
    isNear = place != index || !isNear;
    place = index;
    auto shown = FaqiCtrl::Get()->IsFaqiEquiped(place);
    for (bool spares : {true, false})
        for (auto& item : FaqiCtrl::Get()->GetAllFaqiIsGetted())
            if (!shown && !item->IsEquip() && item->sparesHealth() == spares) shown = item;
    if (shown || selected) OnClickFaqiItem(shown ? shown : selected);
}

void FaqiUI::OnClickFaqiItem(const Ref<FaqiItem>& item) {
    selected = item;
    if (item->status == FaqiStatus::NewGet) item->SetStatus(FaqiStatus::UnEquip);
    auto inBag = BagManager::FindItem(item->entity->dbData.ID);  // whose dot stands for the same
    if (inBag && inBag->redPointIsOn()) inBag->SetStation(CollectionStation::Get);
    auto worn = FaqiCtrl::Get()->IsFaqiEquiped(place);
    titleText->text = Language::GetContent(item->faqiData.title);
    propDes->text = item->entity->GetText("Des");
    entries->text = FaqiDesUI::Entries(*item, false);
    PlayerFigures::Change none, own = FaqiDesUI::ChangeOf(item);
    if (item->IsEquip())
        figures->text = PlayerFigures::Lines(none - own, none);
    else
        figures->text = PlayerFigures::Lines(none, own - FaqiDesUI::ChangeOf(worn));
    equipBtn->sceneObject().SetActive(!item->IsEquip());
    unEquipBtn->sceneObject().SetActive(item->IsEquip());
    ShowPlaces();
    ShowPlayer(true);
}

void FaqiUI::Equip() {
    if (!selected) return;
    if (auto worn = FaqiCtrl::Get()->IsFaqiEquiped(place)) worn->UnEquipFaqi();
    selected->EquipFaqi(place);
    isNear = false;
    equipped = Time::unscaledSinceStart();
    AudioManager::PlayUI("UI_weapon");
    OnClickFaqiItem(selected);
}

void FaqiUI::UnEquip() {
    if (Time::unscaledSinceStart() - equipped < 0.5) return;  // a double click on what stood in its place
    selected->UnEquipFaqi();
    isNear = false;
    AudioManager::PlayUI("tongyong2");
    OnClickFaqiItem(selected);
}

void FaqiUI::OpenRefinery() {
    if (!selected) return;
    xilianUi->SetActive(true);
    Effect_1->SetActive(false);
    xilian1->sceneObject().SetActive(true);
    for (auto& card : {xilian2, xilian3}) card->sceneObject().SetActive(false);
    for (auto& button : {xilianBtn_linghun, xilianBtn_watch, backBtn}) button->sceneObject().SetActive(true);
    xilian1->Show(*selected);
    auto chances = ExtendUtil::Split(selected->faqiData.probability, '_');
    size_t count = selected->entryList.size();
    chance->text =
        count < chances.size() ? ExtendUtil::Format(Language::GetContent("1606"), {chances[count]}) : "";
    if (auto* label = xilianBtn_linghun->transform().Find("Label"))
        label->sceneObject().GetComponent<Text>()->text =
            std::to_string(Refinery::Price(*selected)) + Language::GetContent("118");
    Offer::Show(Refinery::offer);
    ShowWatch();
}

// Nothing is watched for it, so the button says only what it does.
void FaqiUI::GiveRefining() {
    isGift = true;
    chance->text = "";
    ShowWatch();
}

void FaqiUI::ShowWatch() {
    xilianBtn_watch->sceneObject().GetComponentInChildren<Label>()->SetKey(isGift ? "302010" : "3425");
    AdsWait::On(*xilianBtn_watch, !isGift);
}

void FaqiUI::OnClickXilianLinghun() {
    if (Refinery::PayWithSouls(*selected)) OnXilian();
}

void FaqiUI::OnClickXilian() {
    if (std::exchange(isGift, false)) {
        Refinery::Draw(*selected);
        OnXilian();
        return;
    }
    Refinery::Watch(selected, [self = Ref<FaqiUI>(this)] {
        if (self) self->OnXilian();
    });
}

Method FaqiUI::OnXilian() {
    AudioManager::PlayUI("UI_xilian");
    for (auto& button : {xilianBtn_linghun, xilianBtn_watch, backBtn}) button->sceneObject().SetActive(false);
    Effect_1->SetActive(true);
    co_await Async::WaitforSecondsRealTime(1.7f, this);
    Effect_1->SetActive(false);
    drawn = Refinery::Drawn();
    if (drawn) ShowChoice();
}

void FaqiUI::ShowChoice() {
    xilian1->sceneObject().SetActive(false);
    for (auto& button : {xilianBtn_linghun, xilianBtn_watch, backBtn}) button->sceneObject().SetActive(false);
    chance->text = "";
    for (auto& card : {xilian2, xilian3}) card->sceneObject().SetActive(true);
    xilian2->Show(*drawn);
    xilian3->Show(*selected);
    auto change = FaqiDesUI::ChangeOf(drawn) - FaqiDesUI::ChangeOf(selected);
    xilian2->figures->text = selected->IsEquip() ? PlayerFigures::Lines({}, change) : "";
    xilian3->figures->text = "";
}

void FaqiUI::Choose(bool isNew) {
    if (!drawn) return;
    if (isNew)
        Refinery::Keep(*drawn);
    else
        Refinery::KeepOld();
    drawn = nullptr;
    AudioManager::PlayUI("tongyong2");
    OnClickFaqiItem(selected);
    OpenRefinery();
}

void FaqiUI::OnClickBack() {
    if (drawn) return Choose(false), CommonPopup::Ask("3438");
    xilianUi->SetActive(false);
}
