#pragma once

#include "engine/render/Camera.h"
#include "engine/time/Method.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/props/LookPoint.h"

// What the seal shows for one way of using a thing, and how its tap sounds.
struct IconInfo {
    LAMPLIT_DESCRIBE(IconInfo, (), station, icon, audio, mute)
    InterActiveStyle station = InterActiveStyle::Handle;
    Ref<SceneObject> icon;
    std::string audio;
    bool mute = false;  // not the common sound
};

// The prompt over something that can be used: a spark from afar, a vermilion seal within reach, with a strip
// of paper beside it, and below it what the thing answers.
class UIInteractionNode : public Component, public IInteractionNode {
    LAMPLIT_OBJECT(UIInteractionNode, (Component), btn, circleIcon, showTips, failTips, icons, key)

public:
    static constexpr bool bindsByName = true;
    Ref<UIBtnBase> btn;
    Ref<SceneObject> circleIcon;
    Ref<Text> showTips, failTips;  // each on its own slip
    std::vector<IconInfo> icons;
    Ref<Text> key;  // in place of the icon: the key that does it
    Ref<LookPoint> lookPoint;

    void Show(const Ref<LookPoint>& point);
    bool isNear = false;  // it could be used from here

    void UpdateNode(const Ref<Camera>& eye);  // over its point; hidden while that lies behind the player
    void ShowStyle(bool asButton);            // else as a spark
    bool isButton() const { return btn->sceneObject().activeInHierarchy(); }
    void MakeWayFor(const UIInteractionNode& other);  // an answer below its name would seem to be its own
    void Click();                                     // what can't be undone is asked about first
    void HideFailTips() override;
    void ReturnToPool() override;
    void OnCreated() override;
    void OnDestroyed() override;
    // What lies at the player's feet or over his eyes neither covers bars and controls nor leaves the screen,
    // with all that reaches to its left and to its right.
    static Vector2 KeepClear(Vector2 place, Vector2 reach = {});
    // Only a finger of the player's own taps a seal. Those of his keys go to the controls below it.
    static void TouchableByHand(UIBtnBase& seal);

private:
    void Use();
    void Place();           // as near to its point as there is room
    Vector2 Reach() const;  // of the slips that are shown
    Rect Area() const;      // of the seal and its name
    bool isInTheWay();      // of a fight
    void SetIconItem(InterActiveStyle style);
    static void Say(Text& on, const std::string& text);
    Method Answer(std::string text);

    Vector2 over;  // where its point is seen
    double restsUntil = 0;
};
