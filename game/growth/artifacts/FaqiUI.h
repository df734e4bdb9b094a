#pragma once

#include "engine/time/Method.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "framework/ui/UIScrollBase.h"
#include "game/growth/artifacts/FaqiPlayer.h"
#include "game/player/CoveringView.h"
#include "game/player/PlayerFigures.h"
#include "game/player/artifacts/FaqiCtrl.h"
#include "game/progression/PreviewModel.h"

// An artifact as a cell: in one of the player's places, or in the list of those that were found.
class FaqiItemUI : public Component {
    LAMPLIT_OBJECT(FaqiItemUI, (Component), icon, lit, lockImage, redPoint, equipMark)

public:
    static constexpr bool bindsByName = true;
    Ref<Image> icon, lit;
    Ref<SceneObject> lockImage, redPoint, equipMark;
    Ref<FaqiItem> item;

    void Show(const Ref<FaqiItem>& artifact);
    // The dot of an empty one tells of artifacts that nobody has looked at.
    void ShowPlace(const Ref<FaqiItem>& worn, bool isLocked, bool isNews);
    Ref<UIBtnBase> button() const { return sceneObject().GetComponent<UIBtnBase>(); }

private:
    void ShowIcon();
};

// An artifact in the refinery, with a set of entries.
class FaqiXilianPopup : public Component {
    LAMPLIT_OBJECT(FaqiXilianPopup, (Component), title, icon, lit, entries, figures, chooseBtn)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> title, entries, figures;
    Ref<Image> icon, lit;
    Ref<UIBtnBase> chooseBtn;

    void Show(const FaqiItem& item);
};

// What an artifact does to the player's numbers while it is worn, and what it tells of itself.
struct FaqiDesUI {
    static std::string Entries(const FaqiItem& item, bool withRanges);
    static std::string GetEntryMinMaxStr(const Entry& entry);
    static PlayerFigures::Change ChangeOf(const Ref<FaqiItem>& item);
};

// The artifacts: what is worn in which place, what each does, and the refinery.
class FaqiUI : public CoveringView, public IModelObject {
    LAMPLIT_OBJECT(FaqiUI, (CoveringView), faqiEquipList, found, allFuncDes, allDes, preview, pad, titleText,
                   propDes, entries, figures, equipBtn, unEquipBtn, xilianBtn, xilianUi, xilian1, xilian2,
                   xilian3, chance, xilianBtn_linghun, xilianBtn_watch, backBtn, Effect_1)

public:
    std::vector<Ref<FaqiItemUI>> faqiEquipList;
    Ref<ScrollRect> found;
    Ref<SceneObject> preview, xilianUi, Effect_1;
    Ref<UIScrollBase> pad;
    Ref<Text> allFuncDes;           // what is special about all that are worn
    std::vector<Ref<Text>> allDes;  // and what else they give together, in columns
    Ref<Text> titleText, propDes, entries, figures, chance;
    Ref<UIBtnBase> equipBtn, unEquipBtn, xilianBtn, xilianBtn_linghun, xilianBtn_watch, backBtn;
    Ref<FaqiXilianPopup> xilian1, xilian2, xilian3;  // as it is; drawn anew; the old ones beside it

    void GiveRefining();  // the next one, which a lesson shows, costs nothing

    void OnChildStart() override;
    void OnCloseStart() override;
    void OnOpenStart() override;
    void OnCloseComplete() override;
    void OnExit(const Args& args) override;
    void OnDestroyed() override;
    void Refresh(const Args& args) override;

    std::string modelName() const override { return "FaqiPlayer"; }
    void GetModel(std::function<void(const Ref<SceneObject>&)> callback) override;

private:
    void OnClickEquip(int place);
    void OnClickFaqiItem(const Ref<FaqiItem>& item);
    void ShowPlaces();
    void ShowPlayer(bool animation);
    void RefreshAllEntry();
    void Equip();
    void UnEquip();

    void OpenRefinery();
    void ShowWatch();
    void OnClickXilianLinghun();
    void OnClickXilian();
    Method OnXilian();
    int PlaceFor(const FaqiItem& item) const;
    void ShowChoice();
    void Choose(bool drawn);
    void OnClickBack();

    UIList<FaqiItemUI> faqiItemUIList{"FaqiUI/FaqiItemUI"};
    PreviewModel figure;
    Ref<FaqiPlayer> player;
    int place = 0;
    double equipped = 0;  // when
    bool isNear = false;  // the place alone is shown, with what is selected in it
    Ref<FaqiItem> selected;
    Pin<FaqiItem> drawn;  // while the player compares
    bool isGift = false;
};
