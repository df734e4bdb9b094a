#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIBtnBase.h"
#include "game/flow/BattleTypes.h"

// A few words about a control: a ring of light around it, and a card beside it that says what to do, with the
// key for it, or the finger's movement where one plays by touch.
class TeachingHint : public Component {
    LAMPLIT_OBJECT(TeachingHint, (Component), card, cap, how, title, text, ring, frame, paper, line, finger,
                   skipBtn, gesture, key, sways)

public:
    static constexpr bool bindsByName = true;
    Ref<RectTransform> card, cap, ring, frame, line;  // a ring for what is round, a frame for what is long
    Ref<Text> how, title, text;
    Ref<UIBtnBase> skipBtn;   // leaves the lesson
    Ref<SceneObject> paper;   // in the frame: what is written on a button may be dark
    Ref<SceneObject> finger;  // shows how to drag
    std::string gesture;      // key of the text: what a finger does
    std::string key;          // the control whose key it names; empty: the one that it points at
    bool sways = false;       // such a finger is wanted

    void Show(SceneObject& control, bool canLeave, bool isRead);  // read: its key only goes on, if it holds
    void OnCreated() override;
    void OnAfterFrame() override;

private:
    std::string How() const;
    Vector2 Fit();  // the card to its texts; gives its size
    // Places on the page that it covers, in its units.
    RectTransform& page() const;
    Rect OnPage(const RectTransform& part) const;
    Rect Drawn(const SceneObject& whole) const;
    Rect Bars() const;
    Rect Mark(const Rect& place);
    void PlaceCard(const Rect& lit, Vector2 size);
    void PlaceOverBars(const Rect& lit, Vector2 size);
    void PlaceSkip(bool isAbove);
    bool HidesFighter() const;
    void KeepClear(const Rect& lit, Vector2 size);
    void Watch(const Rect& lit);

    Ref<SceneObject> control;
    std::optional<Vector2> aside;  // where the card hides nobody: -1 to 1, from edge to edge
    float stood = 0;               // seconds
    bool isRead = false;
};
