#pragma once

#include "engine/ui/Canvas.h"
#include "framework/ui/UIBtnBase.h"
#include "game/screens/battle/DynamicJoystick.h"
#include "game/screens/battle/GameUIEffect.h"
#include "game/screens/battle/HandNodes.h"

// What one plays a level on, whether there is somebody to fight or not: a stick to walk by, the rest of the
// screen to look around, and prompts over what can be used.
class BattleScreen : public UIViewBase {
    LAMPLIT_OBJECT(BattleScreen, (UIViewBase), leftJoyStick, rightJoyStick, uiCanvas, handNode, answer)

public:
    Ref<DynamicJoystick> leftJoyStick;  // moves
    Ref<UIScrollBase> rightJoyStick;    // looks
    Ref<CanvasGroup> uiCanvas;
    Ref<HandNodes> handNode;
    Ref<GameUIEffect> answer;

    // Its parts move when something happens, not when it is opened or covered.
    void EnterAnimator(std::function<void()> finish) override { finish(); }
    void ExitAnimator(std::function<void()> finish) override { finish(); }
    // Why a key for this control does nothing just now, as the key of a text. Empty: there is nothing to say.
    static constexpr const char *nothingNear = "3250", *stepCloser = "3251", *stepBefore = "3267";
    virtual std::string WhyNot(const std::string& control) const;
    void TellWhyNot(const std::string& control);  // to the living
    void Answer(const std::string& text);
    // For the finger of a key, past this. Its own parts lie in nobody's way: the player may have put one of
    // them anywhere, and as large as he likes.
    virtual bool IsWayOpen(const SceneObject& past) const;
    virtual Ref<UIBtnBase> WithinReach() const;  // nearest to where the player looks
    void InterfaceBtn();                         // uses it
    void OnExit(const Args& args) override;      // asks whether to leave the level
    void OnFrame() override;
    static void AskToLeave(Callback<> stay = {});  // for the menu; the way so far is saved where it can be

protected:
    virtual void OnNothingToUse() {}  // when the key asked for it

private:
    void PlaceAnswer();
    double lastUse = -100;   // by the key
    bool isForHand = false;  // what it answers
    float answerHeight = 0;  // where nothing else is said
};
