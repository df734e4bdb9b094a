#pragma once

#include "framework/ui/UILocation.h"
#include "game/flow/BattleTypes.h"
#include "game/screens/PlayerInputCtrl.h"

// A control of the battle screen, and its copy in the editor. It stands as designed, or where the player put
// it: for keys, mouse and pad that is another place than under a thumb, or it isn't seen, and its "Key" tells
// what to press.
class BattleControl : public UILocationRead {
    LAMPLIT_OBJECT(BattleControl, (UILocationRead), place, scale, isSeen, key)

public:
    Vector2 place;  // for keys; 0, 0: the same
    float scale = 1;
    bool isSeen = true;
    std::string key;  // the control whose key it names; empty: its own

    static std::string Layout() { return PlayerInputCtrl::byTouch() ? "GameUI" : "GameUI_Keys"; }
    static std::vector<Rect> Seen();  // where they are all drawn, seen from the middle of the screen

    void NameKeyOf(const std::string& control);
    // Of several with the same key only one names it, and none whose key does something else in a lesson.
    void HasKey(bool has);
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { std::erase(all, Ref<BattleControl>(this)); }
    void OnFrame() override;
    void StandAt(Vector2 anchored);  // as designed, from now on
    virtual void Arrange();

protected:
    virtual RectTransform& drawn() const { return RectTransform::Get(transform()); }

private:
    static inline std::vector<Ref<BattleControl>> all;
    void ShowKey();
    bool hasKey = true;
    Vector2 designed;
    std::optional<Vector2> keyPlace;  // below it, as designed
    PlayerInputCtrl::Hands shownFor = PlayerInputCtrl::Hands::Touch;
};

// The stick: what the player moves is its ring, and its thumb has the half of the screen where that rests.
class StickControl : public BattleControl {
    LAMPLIT_OBJECT(StickControl, (BattleControl), look)

public:
    Ref<RectTransform> look;  // the other thumb's half
    void ResetValue() override;
    void OnCreated() override;
    void Arrange() override;

protected:
    RectTransform& drawn() const override;

private:
    void Rest(Vector2 place, float scale);  // from the lower left of the screen
    Vector2 ring;                           // where it rests as designed
};
