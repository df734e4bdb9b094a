#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/BattleTypes.h"
#include "game/screens/LanternEntry.h"

// A picture of the gallery.
class ArtUIItem : public Component {
    LAMPLIT_OBJECT(ArtUIItem, (Component), btn, bigSprite, nameID)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> btn;
    Pin<Sprite> bigSprite;
    std::string nameID;  // key of its title
};

// The gallery, open once the first level is done, and the names of those who made the game.
class ArtUI : public UIViewBase {
    LAMPLIT_OBJECT(ArtUI, (UIViewBase), back, artClose, namesClose, artBtn, nameBtn, artPanel, itemsGroup,
                   itemView, viewImage, viewText, items, nameList, namesRoot, startPos, endPos, speed)

public:
    Ref<UIBtnBase> back, artClose, namesClose;
    Ref<LanternEntry> artBtn, nameBtn;
    Ref<SceneObject> artPanel, itemsGroup, itemView;  // the gallery: small pictures, or a large one
    Ref<Image> viewImage;
    Ref<Text> viewText;
    std::vector<Ref<ArtUIItem>> items;
    Ref<SceneObject> nameList;
    Ref<RectTransform> namesRoot;  // rolls from one place to the other
    Vector2 startPos, endPos;
    float speed = 5;  // seconds

    static bool isNew();  // open, and nobody has been there yet

    void OnChildStart() override;
    void OnExit(const Args& args) override;  // back by one step
    void OnDestroyed() override { Tweens::Kill(*this); }

    void OpenArtPanel();
    void CloseArtPanel() { artPanel->SetActive(false); }
    void OpenNameList();
    void CloseNameList();
    void ViewItem(int index);
    void CloseViewItem();
};
