#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/data/ISaveStore.h"
#include "framework/ui/UIBtnBase.h"
#include "framework/ui/UIList.h"
#include "game/flow/BattleTypes.h"
#include "game/flow/TeachingName.h"

class FuHuoDengLongProp;

// Something on the map that can be chosen: it grows, and says its name. However near one looks, it keeps its
// size.
class MapMark : public UIBtnBase {
    LAMPLIT_OBJECT(MapMark, (UIBtnBase), body, Obj_Name)

public:
    static constexpr bool bindsByName = true;
    Ref<RectTransform> body;
    Ref<SceneObject> Obj_Name;

    void Choose(bool isChosen);
    RectTransform& rectTransform() { return RectTransform::Get(transform()); }
    Rect Room() const;  // that its picture takes, in pixels
    virtual void OnZoom(float scale) { transform().localScale({1 / scale, 1 / scale, 1}); }

private:
    float size = 1;  // of what is chosen, once it has grown
};

// One of the player's signs.
class MapSignTagData : public MapMark {
    LAMPLIT_OBJECT(MapSignTagData, (MapMark), Txt_Name)

public:
    Ref<Text> Txt_Name;
    int index = 0;
    bool isAffirm() const { return sceneObject().activeSelf(); }  // it is set
};

// What the story wants: lit while its sign is to be seen in the world. From beyond the window's edge it
// points there.
class MapMianLineSignData : public MapMark {
    LAMPLIT_OBJECT(MapMianLineSignData, (MapMark), clickState, beyond, img_dianliang, img_an)

public:
    Ref<Image> clickState;
    Ref<RectTransform> beyond;  // points up
    Vector2 place;              // on the paper
    // hints: the upper right corner of those that lie in the lower left, from the window's middle.
    void KeepInSight(const RectTransform& paper, Vector2 window, Vector2 hints);
    Pin<Sprite> img_dianliang, img_an;
    void Show(bool isLit) { clickState->sprite = isLit ? img_dianliang : img_an; }
};

// A lantern of the level. Mist lies around one that was never lit.
class MapLanternData : public MapMark, public ISaveStore {
    LAMPLIT_OBJECT(MapLanternData, (MapMark), Img_Status, Obj_ResurgenceName, Obj_Misty, isActive, unActive,
                   forbidActive, Img_NormaMistyIcon, Img_BloodMistyIcon)

public:
    Ref<Image> Img_Status;
    Ref<SceneObject> Obj_ResurgenceName;                 // "here you wake"
    Ref<Image> Obj_Misty;                                // as wide as on the ground, at any zoom
    Pin<Sprite> isActive, unActive, forbidActive;        // lit, not lit, lit while the player fights
    Pin<Sprite> Img_NormaMistyIcon, Img_BloodMistyIcon;  // the first night's mist, and that of all others
    int LangternId = 0;
    bool isOpen = false, isFighting = false;
    bool firstPlayMisty = false;  // the mist has gone

    void Show(const FuHuoDengLongProp& lantern, bool isFighting);
    void OnZoom(float scale) override;

    std::string localFileName() const override;
    OptionalText localGroup() const override { return "MapLanternData"; }
    OptionalText localUid() const override { return std::to_string(LangternId) + "MapLanternData"; }
    std::string GetWriteDate() override { return firstPlayMisty ? "True" : "False"; }

private:
    void RefreshMistyShow();
};

// All lanterns of the level, wherever it has some.
class MapLanternControl : public Component {
    LAMPLIT_OBJECT(MapLanternControl, (Component))

public:
    UIList<MapLanternData> btn_LanternData{"MapUI/MapLanternData"};
    void RefreshLanternShowStatus(const std::function<Vector2(const Vector3&)>& place,
                                  const std::function<void(MapLanternData&)>& onTap);
};
