/*
 * Fills the bag screen from BagManager's entries and acts on the one chosen. Refresh decides which
 * tab and entry to begin with, ShowTab rebuilds the lists and cells, and SelectItem sets current,
 * from which ShowItem takes the texts and decides which buttons are seen. nowTab and current
 * outlive a rebuild, so using, equipping or coming back from another screen can show the same
 * entry again if it is still there. While targetProp is set, targetItem is the entry that fits it;
 * using that one reports success to the target and leaves the bag.
 */
#include "game/growth/bag/BagUI.h"

#include "framework/core/events/EventKeys.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/FontSetting.h"
#include "framework/ui/Language.h"
#include "framework/ui/UIController.h"
#include "game/data/AnalyticsEvent.h"
#include "game/growth/alchemy/AlchemyEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerFigures.h"
#include "game/player/artifacts/FaqiEntity.h"
#include "game/player/weapons/WeaponManager.h"
#include "game/progression/BagManager.h"
#include "game/progression/ItemEntities.h"
#include "game/props/finds/EquipWeaponsUI.h"

constexpr size_t placesInView = 20, placesInRow = 4;

void BagCell::SetInfo(const Ref<BagItem>& entry) {
    cellEntity = entry;
    ShowPicture(entry ? entry->entity : Ref<PropEntity>());
    tipObj->SetActive(entry && entry->redPointIsOn());
    auto weapon = entry ? entry->entity.As<WeaponEntity>() : Ref<WeaponEntity>();
    isEquipObj->SetActive(weapon && weapon->isEquip);
    button()->interactable = bool(entry);
    RefreshCount();
}

void BagCell::RefreshCount() {
    bool shows = cellEntity && cellEntity->count > 1 && cellEntity->showCount();
    count->text = shows ? "×" + std::to_string(cellEntity->count) : "";
}

// Being chosen is what makes an entry seen: its station goes to Get and the cell's mark goes out.
// ShowTab passes false for fresh cells, which leaves the mark alone.
void BagCell::Select(bool on) {
    button()->isSelected(on);
    if (!on || !cellEntity || !cellEntity->redPointIsOn()) return;
    cellEntity->SetStation(CollectionStation::Get);
    tipObj->SetActive(false);
}

void BagUI::OnChildStart() {
    for (int i = 0; i < int(tabs.size()); i++)
        tabs[size_t(i)]->AddListener({this, &BagUI::OnChangeCollection}, i);
    use->AddListener({this, &BagUI::OnUseButton});
    EquipBtn->AddListener({this, &BagUI::EquipBtnOnClick});
    UI3DShow::TurnBy(*pad, winName);
    EventCenter::Register(Events::WeaponSuccess, {this, &BagUI::RefreshUse});
    EventCenter::Register(Events::AlchemyOverlayEffect, {this, &BagUI::RefreshUse});
}

// Whoever comes back from the store goes on where he was.
void BagUI::OnOpenStart() {
    CoveringView::OnOpenStart();
    alaphCanvas->alpha = 0;
    alaphCanvas->FadeTo(1, 1).Unscaled();
    if (model.direction == UIOpenDirection::Backward) return;
    targetProp = nullptr, targetItem = nullptr, current = nullptr;
    nowTab = 0;
}

void BagUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
}

void BagUI::Refresh(const Args& args) {
    if (!args.empty()) targetProp = args[0].As<Ref<PropsBase>>();
    // The match is looked up again at each refresh, as the fitting entry may have come or gone
    // since. With a target but no match the Prop tab opens and nothingFits shows.
    targetItem = targetProp ? BagManager::Match(targetProp) : Ref<BagItem>();
    int tab = targetItem   ? int(targetItem->entity->collectionType())
              : targetProp ? int(CollectionType::Prop)
                           : nowTab;
    nothingFits->SetActive(targetProp && !targetItem);
    // OnChangeCollection ignores the tab that is already nowTab, so switching the toggle is not
    // enough. ShowTab is called outright, which also brings the chosen entry along.
    tabs.at(size_t(tab))->isOn(true);
    ShowTab(tab, targetItem ? targetItem : current);
}

void BagUI::OnChangeCollection(bool on, int tab) {
    if (on && tab != nowTab) ShowTab(tab);
}

// With this entry chosen, or the first one.
void BagUI::ShowTab(int tab, const Ref<BagItem>& chosen) {
    nowTab = tab;
    // The lists of all kinds are filled, not just the open one, since RefreshDots looks into each
    // tab's list.
    bagItemsList.assign(tabs.size(), {});
    BagManager::BagSort();
    BagManager::FillIntoByCollectionType(bagItemsList);
    auto entries = bagItemsList[size_t(tab)];
    auto found = std::find(entries.begin(), entries.end(), chosen);
    // An entry that is no longer in the tab, such as one just used up, gives way to the first.
    int place = chosen && found != entries.end() ? int(found - entries.begin()) : 0;
    // Must be read before the padding below, after which entries is never empty.
    bool isEmpty = entries.empty();
    // Rounds up to whole rows, but to no fewer than 20 places: 3 entries make 20, and 22 make (22
    // + 3) / 4 * 4 = 24. The added places are null, and since entries is a copy, bagItemsList
    // stays without them.
    entries.resize(std::max(placesInView, (entries.size() + placesInRow - 1) / placesInRow * placesInRow));
    cells.Fill(scrollRect->content, entries, [this](BagCell& cell, const Ref<BagItem>& entry, int index) {
        cell.SetInfo(entry);
        cell.Select(false);
        cell.button()->AddListener([this, index] {
            AudioManager::PlayUI("tongyong2");
            SelectItem(index);
        });
    });
    card->SetActive(!isEmpty);
    preview->SetActive(!isEmpty);
    empty->SetActive(isEmpty);
    if (isEmpty)
        current = nullptr, UI3DShow::OnClose(winName);
    else
        SelectItem(place);
    RefreshDots();
}

// The place must hold an entry, as current is used at once. Empty places can't be pressed, because
// SetInfo makes their buttons not interactable.
void BagUI::SelectItem(int place) {
    auto& all = cells.items();
    for (int i = 0; i < int(all.size()); i++) all[size_t(i)]->Select(i == place);
    current = all[size_t(place)]->cellEntity;
    UI3DShow::OnShow(winName, Ref<IModelObject>(current->entity.Get()), UI3DShowSourceType::Prop);
    RefreshDots();
    ShowItem();
}

// A tab has a dot while something in it is new.
void BagUI::RefreshDots() {
    for (size_t i = 0; i < tabs.size(); i++)
        if (auto* dot = tabs[i]->transform().Find("Dot"))
            dot->sceneObject().SetActive(
                std::any_of(bagItemsList[i].begin(), bagItemsList[i].end(),
                            [](auto& entry) { return entry && entry->redPointIsOn(); }));
}

static std::string WeaponFigures(const WeaponEntity& entity) {
    auto weapon =
        Player::player ? Player::player->weaponManager->FindWeapon(entity.weaponData.ID) : Ref<Weapon>();
    if (!weapon) return "";
    auto all = PlayerFigures::InFight(*weapon, weapon->weaponAttribute);
    std::string lines;
    ForEachField<GameAttribute>([&](const char* name, auto field) {
        auto title = WeaponManager::GetAttName(*weapon, name);
        // A field is left out when it has no title or the weapon's own value is 0. The number
        // printed is the one that InFight gives.
        if (title.empty() || weapon->weaponAttribute.*field == 0) return;
        lines += (lines.empty() ? "" : "\n") + title + "  " + PlayerFigures::Shown(field, all.*field);
    });
    return lines;
}

// Some talismans are of no use before their talent.
static bool IsLearnt(const WeaponEntity& talisman) {
    if (!Player::player) return true;
    auto& hands = *Player::player->weaponManager;
    return ExtendUtil::Contains(hands.ownWeapon, hands.FindWeapon(talisman.weaponData.ID));
}

static std::string WhatUseDoes(const PropEntity& item) {
    auto pill = dynamic_cast<const AlchemyEntity*>(&item);
    auto remedy = dynamic_cast<const HPEntity*>(&item);
    // A pill with minutes left shows those instead of its description. Otherwise the number put
    // into the text is the pill's minutes, the remedy's health, or 0.
    if (int left = pill ? pill->minutesLeft() : 0)
        return ExtendUtil::Format(Language::GetContent("3408"), {left});
    if (item.dbData.UseDes.empty()) return "";
    float much = pill ? pill->minutes() : remedy ? float(remedy->health()) : 0;
    return Language::GetContent("522") + ExtendUtil::Format(Language::GetContent(item.dbData.UseDes), {much});
}

void BagUI::ShowItem() {
    auto& item = *current->entity;
    auto weapon = current->entity.As<WeaponEntity>();
    auto pill = current->entity.As<AlchemyEntity>();
    auto grade = PropQuality(item.dbData.Grade);
    uiTitle->text = item.GetText("Title");
    uiTitle->color = PropEntity::GetGradeInk(grade);
    quality->text = Language::GetContent(PropEntity::GetPropQualityStringText(grade));
    propDes->text = item.GetText("BagDes");
    figures->text = weapon ? WeaponFigures(*weapon) : pill ? pill->Figures() : "";
    abilityText->text = weapon && weapon->isTalisman() && !IsLearnt(*weapon) ? Language::GetContent("3409")
                                                                             : WhatUseDoes(item);
    use->sceneObject().SetActive(item.IsShowButton(targetProp, current));
    bool isArtifact(current->entity.As<FaqiEntity>());
    // An artifact qualifies whatever its state, a sword only while it isn't carried. With a target
    // the button stays hidden for both.
    bool canWear = isArtifact || (weapon && weapon->isSword() && !weapon->isEquip);
    EquipBtn->sceneObject().SetActive(!targetProp && canWear);
    EquipBtn->sceneObject().GetComponentInChildren<Label>(true)->SetKey(isArtifact ? "3419" : "3407");
}

void BagUI::RefreshUse() {
    // The events may come while the bag isn't showing; then nothing is rebuilt.
    if (sceneObject().activeInHierarchy()) ShowTab(nowTab, current);
}

void BagUI::OnUseButton() {
    if (!current) return;
    // Settled before Use changes anything. The target is told only if the chosen entry is its
    // match; after any other the bag stays open and redraws.
    bool fits = targetProp && current == targetItem;
    if (!current->entity.As<AlchemyEntity>()) AudioManager::PlayUI("tongyong2");
    BagManager::Use(current);
    if (!fits) return RefreshUse();
    targetProp->MatchSuccess();
    Back();
}

void BagUI::EquipBtnOnClick() {
    if (current && current->entity.As<FaqiEntity>()) {
        UIController::Open("FaqiUI", UITweenType::Fade);
        return;
    }
    auto weapon = current ? current->entity.As<WeaponEntity>() : Ref<WeaponEntity>();
    if (!weapon) return;
    int id = weapon->weaponData.ID;
    if (!WeaponManager::EquipWeapon(id)) {  // the player chooses what makes room
        AudioManager::PlayUI("tongyong2");
        return EquipWeaponsUI::OpenEquipWeaponsUI(weapon);
    }
    AudioManager::PlayUI("UI_weapon");
    AnalyticsEvent::SendEvent(AnalyticsType::EquipWeapon, std::to_string(id), false);
    RefreshUse();
}
