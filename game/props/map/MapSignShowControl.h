#pragma once

#include "game/props/map/MapMarks.h"

class MapUI;

// What the player does on the map: a tap proposes a sign, or chooses what lies there; the buttons below say
// what can be done with it.
class MapSignShowControl : public Component {
    LAMPLIT_OBJECT(MapSignShowControl, (Component), Btn_Transfer, Btn_Sign, Txt_Sign, Img_SingTag,
                   Obj_SpecialWaitSign, mapMianLineSignData)

public:
    static constexpr bool bindsByName = true;
    static constexpr int transferCharm = 20080;

    Ref<UIBtnBase> Btn_Transfer, Btn_Sign;
    Ref<Text> Txt_Sign;
    std::vector<Ref<MapSignTagData>> Img_SingTag;  // one for each sign
    Ref<RectTransform> Obj_SpecialWaitSign;        // where a sign is proposed
    Ref<MapMianLineSignData> mapMianLineSignData;
    Ref<MapLanternData> currentLanternData;  // that is chosen

    void Init(MapUI& screen);
    void Refresh();  // from what stands in the world
    void ResetSignShow();
    void OnZoom(float scale);

    void SignTagEvent(Vector2 point);  // on the paper
    void CancelSignTagEvent(int index);
    void LanterEvent(MapLanternData& lantern);
    void MainSignEvent();
    void SignPosEvent();   // the button for signs
    void TransferEvent();  // the button for lanterns

private:
    enum class Hand { Nothing, Place, Tag, MainLine };
    void Take(Hand what, const Ref<MapMark>& mark);
    void Transfer(int lanternId);

    Ref<MapUI> mapUi;
    Hand hand = Hand::Nothing;
    int selectSign = 0;
    Ref<MapMark> selectObj;
};
