/*
 * Shows the collection one tab at a time and lets a found weapon change its look. ShowTab lists
 * the tab's entries with the found ones in front and hands over to OnSelectItem, which fills the
 * card, clears the new mark and goes on to ShowSkins and RefreshDots. chosen remembers one entry
 * for each tab, so going back to a tab returns to it until the screen is opened afresh. weapon is
 * set only for an entry that is found, and ShowSkins and OnClickItem work on that.
 */
#include "game/growth/collections/CollectionUI.h"

#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/CommonPopup.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "framework/ui/UI3DShow.h"
#include "game/flow/Palette.h"

using SkinStation = SkinEntity::SkinStation;

void CollectionItem::Init(const Ref<Collection>& entry) {
    // The target has to be set first, since isLock reads it. A locked entry hands over no item, so
    // its picture stays empty.
    target = entry;
    ShowPicture(isLock() ? Ref<PropEntity>() : entry->target);
    Refesh();
}

void CollectionItem::Refesh() {
    lockIcon->SetActive(isLock());
    tipObj->SetActive(target->redPointIsOn());
}

void CollectionSkinItem::Init(const Ref<SkinEntity>& look) {
    skin = look;
    for (auto& [image, ending] : {std::pair{skinIcon, ""}, {lit, ".lit"}})
        SpriteLoader::LoadIcon(look->dbData.icon + ending, Pictures::Into(image), true);
    Refesh();
}

void CollectionSkinItem::Refesh() {
    bool isLocked = skin->collectionStation == SkinStation::UnGet,
         isWorn = skin->weaponEntity && skin->weaponEntity->equipSkin == skin;
    skinIcon->color = isLocked ? Color::Hex(0x5E4A3B) : Palette::text;
    lit->color = isLocked ? skinIcon->color : Palette::gold;
    lockIcon->SetActive(isLocked);
    equipICon->SetActive(isWorn);
    // The new mark is kept to looks with a lockDes that aren't worn; wearing one hides the mark
    // even while its station is NewGet.
    tipObj->SetActive(skin->dbData.lockDes && !isWorn && skin->collectionStation == SkinStation::NewGet);
    button()->isSelected(isWorn);
}

void CollectionUI::OnChildStart() {
    chosen.resize(tabs.size());
    for (int i = 0; i < int(tabs.size()); i++)
        tabs[size_t(i)]->AddListener({this, &CollectionUI::OnChangeCollection}, i);
    UI3DShow::TurnBy(*pad, winName);
}

// Each time as if for the first time, unless one comes back from another screen: every tab begins with its
// first thing.
void CollectionUI::OnOpenStart() {
    itemsCanvas->alpha = 0;
    itemsCanvas->FadeTo(1, 0.5f).Unscaled();
    if (model.direction == UIOpenDirection::Backward) return;
    chosen.assign(tabs.size(), {});
    nowTab = 0;
}

void CollectionUI::Refresh(const Args&) {
    tabs.at(size_t(nowTab))->isOn(true);
    // Called outright, because OnChangeCollection does nothing when the tab is already nowTab.
    ShowTab(nowTab);
}

void CollectionUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
}

void CollectionUI::OnChangeCollection(bool on, int tab) {
    if (!on || tab == nowTab) return;
    AudioManager::PlayUI("tongyong2");
    ShowTab(tab);
}

// What was found comes first.
static std::vector<Ref<Collection>> EntriesOf(int tab) {
    std::vector<Ref<Collection>> entries;
    for (auto& entry : Collection::collectionList)
        if (int(entry->target->collectionType()) == tab) entries.push_back(entry);
    // The stable form keeps the order of collectionList within the found ones and within the rest.
    std::stable_partition(entries.begin(), entries.end(), [](auto& one) { return one->target->isGet(); });
    return entries;
}

void CollectionUI::ShowTab(int tab) {
    nowTab = tab;
    auto entries = EntriesOf(tab);
    // A tab with no remembered entry begins at place 0. Finding a thing can move it forward in the
    // list, so the entry is remembered and its place is looked up anew.
    auto& last = chosen[size_t(tab)];
    int place = 0, owned = 0;
    for (size_t i = 0; i < entries.size(); i++) {
        if (entries[i] == last) place = int(i);
        owned += entries[i]->target->isGet();
    }
    found->text = std::to_string(owned) + " / " + std::to_string(entries.size());
    cells.Fill(scrollRect->content, entries, [this](CollectionItem& cell, auto& entry, int index) {
        cell.Init(entry);
        cell.sceneObject().name = "Entry" + std::to_string(index);
        cell.button()->AddListener([this, index] {
            AudioManager::PlayUI("tongyong2");
            OnSelectItem(index);
        });
    });
    scrollRect->ToStart();
    OnSelectItem(place);
}

void CollectionUI::OnSelectItem(int place) {
    auto& all = cells.items();
    for (int i = 0; i < int(all.size()); i++) all[size_t(i)]->button()->isSelected(i == place);
    auto& cell = *all[size_t(place)];
    auto entry = chosen[size_t(nowTab)] = cell.target;
    preview->SetActive(!cell.isLock());
    if (cell.isLock())
        UI3DShow::OnClose(winName);
    else
        UI3DShow::OnShow(winName, Ref<IModelObject>(entry.Get()), UI3DShowSourceType::Prop);
    // Looking at an entry makes it seen. This has to come before RefreshDots below, or the tab
    // would keep its dot.
    if (entry->redPointIsOn()) {
        entry->SetStation(CollectionStation::Get);
        cell.Refesh();
    }
    auto& item = *entry->target;
    auto grade = PropQuality(item.dbData.Grade);
    // For a locked entry the title is withheld and the text comes from "Where" rather than "Des";
    // the grade is named either way.
    propName->text = cell.isLock() ? Language::GetContent("656") : item.GetText("Title");
    propName->color = cell.isLock() ? Palette::ink : PropEntity::GetGradeInk(grade);
    quality->text = Language::GetContent(PropEntity::GetPropQualityStringText(grade));
    propDes->text = item.GetText(cell.isLock() ? "Where" : "Des");
    weapon = cell.isLock() ? Ref<WeaponEntity>() : entry->target.As<WeaponEntity>();
    ShowSkins();
    RefreshDots();
}

void CollectionUI::RefreshDots() {
    for (size_t i = 0; i < tabs.size(); i++) {
        auto entries = EntriesOf(int(i));
        if (auto* dot = tabs[i]->transform().Find("Dot"))
            dot->sceneObject().SetActive(
                std::any_of(entries.begin(), entries.end(), [](auto& one) { return one->redPointIsOn(); }));
    }
}

void CollectionUI::ShowSkins() {
    // One look leaves nothing to choose, so the grid appears from two on. It is also hidden for a
    // locked entry or one that is no weapon, as weapon is null then.
    bool hasChoice = weapon && weapon->weaponSkins.size() > 1;
    skinItemRoot->SetActive(hasChoice);
    if (!hasChoice) return skins.Clear();
    skinName->text = weapon->equipSkin->GetText("Title");
    skins.Fill(itemGrid, weapon->weaponSkins, [this](CollectionSkinItem& cell, auto& skin) {
        cell.Init(skin);
        cell.sceneObject().name = "Skin" + std::to_string(skin->dbData.ID);  // scripts tap it
        cell.button()->AddListener({this, &CollectionUI::OnClickItem}, skin);
    });
}

void CollectionUI::OnClickItem(const Ref<SkinEntity>& skin) {
    // A locked look isn't put on: the popup gets its lockDes number and the weapon stays as it
    // was.
    if (skin->collectionStation == SkinStation::UnGet)
        return CommonPopup::Ask(std::to_string(skin->dbData.lockDes));
    AudioManager::PlayUI("UI_weapon");
    weapon->ChangeSkin(skin);
    // The other cells are refreshed too, because the look just taken off has to lose its mark.
    for (auto& cell : skins.items()) cell->Refesh();
    skinName->text = skin->GetText("Title");
}
