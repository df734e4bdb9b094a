/*
 * Shows the atlas as a list of pages with the details of the selected one. Refresh moves unlocked
 * pages to the front, fills the list and selects the first page. A click then shows details in
 * stages: a locked page gives only its kill count and what is still needed, while an unlocked one
 * adds the model and texts, with resistances and attack style held back until their own kill
 * thresholds.
 */
#include "game/growth/atlas/MonsterAtlasUI.h"

#include "framework/core/loading/SpriteLoader.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/kit/AudioManager.h"
#include "framework/ui/Language.h"
#include "framework/ui/Pictures.h"
#include "framework/ui/UI3DShow.h"
#include "game/flow/BattleController.h"
#include "game/flow/Palette.h"
#include "game/growth/atlas/MonsterEntity.h"

constexpr const char *killed = "2766", *killsLack = "2767", *unknown = "2772";

void MonsterAtlasItem::SetItem(const MonsterAtlas& page) {
    bool known = page.isUnlocked();
    text->text = Language::GetContent(known ? std::to_string(page.dbData.AtlasTitle) : unknown);
    text->color = known ? Palette::text : Palette::dim;
    icon->color = known ? text->color : Color::Hex(0x0E0B0A);
    // On an unknown page both layers take the same dark colour, which leaves only a silhouette.
    lit->color = known ? Palette::gold : icon->color;
    SpriteLoader::LoadIcon(page.dbData.MosterPicture, Pictures::Into(icon), true);
    SpriteLoader::LoadIcon(page.dbData.MosterPicture + ".lit", Pictures::Into(lit), true);
}

void MonsterAtlasUI::OnChildStart() {
    UI3DShow::TurnBy(*pad, winName);
}

void MonsterAtlasUI::OnCloseComplete() {
    UI3DShow::OnClose(winName);
}

void MonsterAtlasUI::AtlasDataSort() {
    // This reorders the controller's own vector, not a copy. Pages keep their order within each
    // group: locked A, unlocked B, locked C, unlocked D become B, D, A, C.
    std::stable_partition(atlas->monsterAtlas.begin(), atlas->monsterAtlas.end(),
                          [](auto& page) { return page->isUnlocked(); });
}

void MonsterAtlasUI::Refresh(const Args&) {
    atlas = BattleController::GetCtrl<MonsterAtlasCtrl>();
    // The selection of page 0 below needs at least one page.
    if (!atlas || atlas->monsterAtlas.empty()) return;
    AtlasDataSort();
    monsterManuaItemList.Fill(list->content, atlas->monsterAtlas,
                              [this](MonsterAtlasItem& item, auto& page, int index) {
                                  item.SetItem(*page);
                                  item.sceneObject().name = "Page" + std::to_string(index);  // scripts tap it
                                  // The button remembers a position, not a page, so the list has
                                  // to be filled after the sort and refilled whenever the order
                                  // changes.
                                  item.button()->AddListener([this, index] {
                                      AudioManager::PlayUI("tongyong2");
                                      OnClickMonsterManuaItem(index);
                                  });
                              });
    list->ToStart();
    OnClickMonsterManuaItem(0);
    alaphCanvas->alpha = 0;
    alaphCanvas->FadeTo(1, 1).Unscaled();
}

void MonsterAtlasUI::OnClickMonsterManuaItem(int index) {
    auto& items = monsterManuaItemList.items();
    for (int i = 0; i < int(items.size()); i++) items[size_t(i)]->Click(i == index);
    // The index is used unchecked and must come from the list that was filled from this same
    // vector.
    auto& page = *atlas->monsterAtlas[size_t(index)];
    auto& row = page.dbData;
    int kills = page.kills();
    bool known = page.isUnlocked();
    auto needs = [](int count) { return ExtendUtil::Format(Language::GetContent(killsLack), {count}); };

    killMonsterCount->text = ExtendUtil::Format(Language::GetContent(killed), {kills});
    title->text = Language::GetContent(known ? std::to_string(row.AtlasTitle) : unknown);
    NotUnlocked->SetActive(!known);
    Unlocked->SetActive(known);
    MonsterMode->SetActive(known);
    UnlockedTip->text = known ? "" : needs(row.AtlasRelock);
    // A locked page stops here, after the model display is closed, so the text fields below keep
    // what they last held.
    if (!known) return UI3DShow::OnClose(winName);
    UI3DShow::OnShow(winName, Ref<IModelObject>(MonsterEntity::GetEntity({row.MosterModel}).Get()),
                     UI3DShowSourceType::Monster);
    teXing->text = Language::GetContent(row.CharacteristicText);
    monsterDes->text = Language::GetContent(std::to_string(row.AtlasText));
    std::string resistances;
    // The column holds language keys joined by underscores: "a_b" becomes the text of a, two
    // spaces, the text of b and two spaces.
    for (auto& key : ExtendUtil::Split(row.ResistantText, '_'))
        resistances += Language::GetContent(key) + "  ";
    // Being unlocked is not enough here: with ResistantRelock 20, a player with 12 kills reads
    // that 20 are needed, and from 20 on sees the resistances. The attack style has its own
    // threshold.
    kangXing->text = kills < row.ResistantRelock ? needs(row.ResistantRelock) : resistances;
    attackType->text = kills < row.StyleRelock ? needs(row.StyleRelock) : Language::GetContent(row.StyleText);
}
