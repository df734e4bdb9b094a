#pragma once

#include "engine/ui/Pointer.h"
#include "engine/ui/Slider.h"
#include "game/player/CoveringView.h"
#include "game/props/map/MapLabels.h"
#include "game/props/map/MapSheet.h"
#include "game/props/map/MapSignShowControl.h"

// The map of the level: ink on old paper. It draws by itself what stands in the world (MapPiece), and can be
// pulled and brought nearer.
class MapUI : public PausingView, public IBeginDrag, public IDrag, public IPointerClick, public IWheel {
    LAMPLIT_OBJECT(MapUI, (PausingView), mapSignShowControl, mapLanternControl, btn_add, btn_reduce,
                   Btn_TransferIcon, Btn_ImposeDistance, scrollbar_MapScale, tsf_Map, ink, names, pointUI,
                   Txt_TransferCount, notices, Obj_DragNotice, Obj_SignNotice, Obj_TransferNotice,
                   Obj_MapContent, Obj_UnknownArea, art, paper, minScaleZoom, maxScaleZoom,
                   clickAmplificationZoom, Scale_Mark)

public:
    static constexpr const char *firstSign = "MapFirstSign", *firstTransfer = "MapFirstTransfer",
                                *firstDrag = "MapFirstDragBg";

    Ref<MapSignShowControl> mapSignShowControl;
    Ref<MapLanternControl> mapLanternControl;
    Ref<UIBtnBase> btn_add, btn_reduce;
    Ref<UIBtnBase> Btn_TransferIcon;    // to the furnace, where teleport charms are made
    Ref<UIBtnBase> Btn_ImposeDistance;  // back to the player
    Ref<Slider> scrollbar_MapScale;
    Ref<RectTransform> tsf_Map;     // the paper
    Ref<RectTransform> ink, names;  // what is drawn and written on it
    Ref<RectTransform> pointUI;     // the player
    Ref<Text> Txt_TransferCount;
    Ref<RectTransform> notices;
    Ref<SceneObject> Obj_DragNotice, Obj_SignNotice, Obj_TransferNotice;  // each until it was done once
    Ref<RectTransform> Obj_MapContent;
    Ref<SceneObject> Obj_UnknownArea;  // instead, where there is no map
    Pin<SpriteAtlas> art;
    Pin<Texture> paper;
    float minScaleZoom = 0.45f, maxScaleZoom = 1.5f;  // of the paper
    float clickAmplificationZoom = 0.2f;              // of the slider
    float Scale_Mark = 1.5f;                          // of the landmark where the player is

    static bool TryOpenMap();

    void OnChildStart() override;
    void Refresh(const Args& args) override;
    void OnFrame() override;
    void OnDisabled() override;

    void ChangeMapScaleZoom(float value);  // 0 to 1
    void ClickAmplificationZoom() { scrollbar_MapScale->value(zoom() + clickAmplificationZoom); }
    void ClickShrinkZoom() { scrollbar_MapScale->value(zoom() - clickAmplificationZoom); }
    void MapImposeDistance(Vector2 position);  // as far as the paper covers the screen
    void FirstImposeDistance();                // the player in the middle
    void ArrangeLabels();                      // clear of signs and of each other
    std::vector<Rect> Signs() const;           // that are seen, in pixels
    std::vector<Ref<RectTransform>> Labels();  // also those that aren't seen now
    void RefreshNotices();
    // Sets the sign in the world, or takes it away.
    void isContainsInScene(Vector2 paperPoint, bool isCancel, int selectSign);
    void TranslateOpen();

    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnWheel(Vector2 turned) override;

private:
    float zoom() const { return scrollbar_MapScale->value(); }
    void Draw(const MapSheet& sheet);
    void DrawPiece(Image& image, const MapSheet::Drawn& thing, Vector2 at);
    void WriteName(Text& text, const MapSheet::Drawn& thing, Vector2 at);
    void ShowLanterns();
    void OnTeachComplete(TeachingName lesson);
    void SetCurrentMapShow(const MapSheet& sheet);

    MapLabels labels;
    Vector2 window;  // that the paper covers
    UIList<Image> pieces{"MapUI/Ink"};
    UIList<Text> titles{"MapUI/Name"};
};
