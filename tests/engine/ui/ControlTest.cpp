/*
 * Plays fingers and keys against the controls and checks what they tell and show. Finger and Tap
 * hand a touch to Input and run a whole Frame, in which it is dispatched and answered. Pads and
 * toggles write what happens to them into one shared string, which Heard hands over and empties,
 * so a check covers what came since the last one. New controls get a Frame before the first touch,
 * because a frame dispatches touches ahead of its layout. Waiting is counted in frames of 0.02
 * seconds.
 */
#include "UiTest.h"

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/PartTween.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

using namespace Engine;

namespace {

std::string heard;

// Writes down each step of a finger's way. It draws nothing itself, so Add puts an Image beside it
// that a touch can meet.
struct Pad : Component, IPointerDown, IPointerUp, IPointerClick, IPrepareDrag, IBeginDrag, IDrag, IEndDrag {
    // Does not keep the record alive: it turns empty once the record is gone, which the first test
    // relies on.
    Ref<PointerEvent> last;
    void Say(const char* what, PointerEvent& event) {
        heard += sceneObject().name + what + " ", last = &event;
    }
    void OnPointerDown(PointerEvent& event) override { Say("+down", event); }
    void OnPointerUp(PointerEvent& event) override { Say("+up", event); }
    void OnPointerClick(PointerEvent& event) override { Say("+click", event); }
    void OnPrepareDrag(PointerEvent& event) override { Say("+prepare", event); }
    void OnBeginDrag(PointerEvent& event) override { Say("+begin", event); }
    void OnDrag(PointerEvent& event) override { Say("+drag", event); }
    void OnEndDrag(PointerEvent& event) override { Say("+end", event); }
};

struct ControlTest : UiTest {
    void SetUp() override {
        UiTest::SetUp();
        // The string outlives a test, so what the last one left unread would turn up in the next.
        heard.clear();
    }
    static std::string Heard() { return std::exchange(heard, {}); }
};

}  // namespace

TEST_F(ControlTest, AFingersWayIsToldInOrder) {
    auto& pad = Add<Pad>("Pad", {0, 0, 500, 500});
    Add<Image>("Picture", {0, 0, 100, 100}, &pad.sceneObject());  // what lies on it tells it
    Frame();
    Tap(50, 50);
    EXPECT_EQ(Heard(), "Pad+down Pad+prepare Pad+up Pad+click ");
    Finger(50, 50);
    Finger(55, 50);  // below the threshold
    EXPECT_EQ(Heard(), "Pad+down Pad+prepare ");
    // Beyond the threshold the drag begins and makes its first move in the same frame.
    Finger(80, 50);
    EXPECT_EQ(Heard(), "Pad+begin Pad+drag ");
    Ref<PointerEvent> record = pad.last;
    // Lifted outside the pad, which still hears the rest of the drag; no click follows.
    Finger(600, 50, false);
    EXPECT_EQ(Heard(), "Pad+drag Pad+up Pad+end ");
    EXPECT_EQ(record->position.x, 600);  // steps of this frame may still look
    Frame();
    EXPECT_FALSE(record);
}

TEST_F(ControlTest, EachFingerHasARecordOfItsOwn) {
    auto& left = Add<Pad>("Left", {0, 0, 500, 500});
    auto& right = Add<Pad>("Right", {500, 0, 500, 500});
    Frame();
    Finger(100, 100, true, 1);
    Finger(600, 100, true, 2);
    EXPECT_FALSE(left.last == right.last);
    Finger(650, 100, true, 2);
    EXPECT_EQ(left.last->position.x, 100);
    EXPECT_EQ(right.last->position.x, 650);
    // Ends the record of finger 1 alone; the other still carries its own number.
    Finger(100, 100, false, 1);
    EXPECT_EQ(right.last->finger, 2);
}

TEST_F(ControlTest, WhatGoesAwayUnderAFingerIsLetGo) {
    auto& gone = Add<Pad>("Gone", {0, 0, 100, 100});
    auto& hidden = Add<Pad>("Hidden", {200, 0, 100, 100});
    Frame();
    Finger(50, 50, true, 1);
    Finger(250, 50, true, 2);
    World::Destroy(gone.sceneObject());
    hidden.sceneObject().SetActive(false);
    // Throws away the two presses, so that the last check sees only what came after the pads were
    // gone.
    Heard();
    Finger(90, 90, true, 1);
    Finger(50, 50, false, 1);
    Finger(250, 50, false, 2);
    EXPECT_EQ(Heard(), "");
}

TEST_F(ControlTest, AButtonClicksOnlyWhereItMay) {
    auto& panel = Make("Panel", {0, 0, 500, 500}).sceneObject();
    auto& button = Add<Button>("Button", {0, 0, 100, 100}, &panel);
    int clicks = 0;
    button.clicked.Add([&] { clicks++; });
    Frame();
    Tap(50, 50);
    EXPECT_EQ(clicks, 1);
    Finger(50, 50);
    EXPECT_TRUE(button.isPressed());
    Finger(300, 50, false);  // lifted elsewhere
    EXPECT_FALSE(button.isPressed());
    button.interactable = false;
    Tap(50, 50);
    button.interactable = true;
    // The button itself is in use again; now the group above it bars the tap.
    panel.AddComponent<CanvasGroup>().interactable = false;
    Tap(50, 50);
    EXPECT_EQ(clicks, 1);
    // A call from code counts although the group still keeps fingers out.
    button.Click();
    EXPECT_EQ(clicks, 2);
}

TEST_F(ControlTest, AStateShowsWithoutTouchingTheControlsOwnValues) {
    auto& button = Add<Button>("Button", {100, 100, 100, 100});
    auto& image = *button.sceneObject().GetComponent<Image>();
    auto usual = Sprite::Whole(Texture::Create(8, 8)), other = Sprite::Whole(Texture::Create(8, 8));
    button.pressedSprite = Sprite::Whole(Texture::Create(8, 8));
    image.sprite = usual;
    // Made at its lower left corner and enlarged from there, the button covers 100 to 220.
    button.transform().localScale(Vector3::one * 1.2f);
    Frame();
    Finger(150, 150);
    // Gives the change to the pressed look time to finish.
    Frame(0.2f);
    auto pressed = Canvases::Draw()[0];
    EXPECT_EQ(pressed.texture, button.pressedSprite->texture);
    // The two vertices are the ends of one edge. Pressed, it is 0.95 * 120 = 114 wide, and its
    // ends add up to twice the middle, 160. It shrinks about that middle although the pivot is a
    // corner, and localScale stays at 1.2.
    EXPECT_NEAR(pressed.vertices[1].position.x - pressed.vertices[0].position.x, 120 * 0.95f, 0.01f);
    EXPECT_NEAR(pressed.vertices[0].position.x + pressed.vertices[1].position.x, 100 + 220,
                0.01f);  // about its middle
    EXPECT_NEAR(button.transform().localScale().x, 1.2f, 1e-5f);
    // This sprite must show after the release; putting back the one from before the press would
    // lose it.
    image.sprite = other;  // changed by the screen meanwhile
    Finger(150, 150, false);
    EXPECT_EQ(Canvases::Draw()[0].texture, other->texture);
    button.interactable = false;
    Frame(0.2f);
    EXPECT_NEAR(Canvases::Draw()[0].vertices[0].color.a, 0.38f, 0.001f);
    EXPECT_FALSE(button.sceneObject().GetComponent<CanvasGroup>());

    auto& count = Add<Image>("Count", {0, 0, 20, 20}, &button.sceneObject());
    count.sprite = other;
    count.sceneObject().AddComponent<CanvasGroup>().ignoresUse = true;
    // Count has the same texture and so shares the batch: vertex 4 is its first corner, after the
    // button's four.
    EXPECT_EQ(Canvases::Draw()[0].vertices[4].color.a, 1) << "what tells something stays readable";
}

TEST_F(ControlTest, ButtonsOnAListGiveWayToPulling) {
    auto& list = Add<ScrollRect>("List", {0, 0, 400, 400});
    auto& content = Make("Content", {}, &list.sceneObject());
    // Hung from the top, so the start shows the upper end. 1000 - 400 = 600 is the furthest it
    // scrolls.
    content.Fasten(Hold::TopLeft);
    content.sizeDelta({400, 1000});
    list.content = &content;
    auto& button = Add<Button>("Button", {0, 0, 400, 1000}, &content.sceneObject());
    int clicks = 0;
    button.clicked.Add([&] { clicks++; });
    Frame();
    Finger(200, 100);
    // The pull takes the press from the button, and the click with it.
    Finger(200, 200);
    EXPECT_FALSE(button.isPressed());
    Finger(200, 300);
    // The whole way from 100 to 300 counts, including the part below the threshold.
    EXPECT_EQ(list.scrolled().y, 200);
    Finger(200, 300, false);
    EXPECT_EQ(clicks, 0);
    EXPECT_GT(list.scrolled().y, 200);  // goes on by itself …
    for (int i = 0; i < 200; i++) Frame();
    EXPECT_LE(list.scrolled().y, 600);
    float rest = list.scrolled().y;
    Frame();
    EXPECT_EQ(list.scrolled().y, rest);  // … and comes to rest

    Finger(200, 200);
    Finger(200, 100);
    Finger(200, 100);
    // Without a call of Finger, the finger stays down where it was.
    for (int i = 0; i < 30; i++) Frame();  // a finger that rests before it lifts leaves no speed
    rest = list.scrolled().y;
    Finger(200, 100, false);
    EXPECT_NEAR(list.scrolled().y, rest, 1);

    list.ToStart();
    Finger(200, 300);
    Finger(200, 100);
    EXPECT_LT(list.scrolled().y, 0);  // pulled beyond its beginning, it comes back
    // Pulled 200 past the start, the content follows by less than that.
    EXPECT_GT(list.scrolled().y, -200);
    Finger(200, 100, false);
    for (int i = 0; i < 100; i++) Frame();
    EXPECT_EQ(list.scrolled().y, 0);

    list.enabled(false);
    Finger(200, 100);
    Finger(200, 300);
    EXPECT_EQ(list.scrolled().y, 0);
    Finger(200, 300, false);
    EXPECT_EQ(clicks, 1);  // nothing to pull: it stays a tap on the button
}

TEST_F(ControlTest, InAGroupTheOldMemberGoesOffFirst) {
    auto& group = Make("Group", {0, 0, 500, 100}).sceneObject().AddComponent<ToggleGroup>();
    std::vector<Toggle*> toggles;
    for (int i = 0; i < 3; i++) {
        auto& toggle =
            Add<Toggle>(std::string(1, char('A' + i)), {float(i) * 100, 0, 90, 90}, &group.sceneObject());
        toggle.toggleGroup(group);
        toggle.changed.Add([&toggle](bool on) { heard += toggle.sceneObject().name + (on ? "+ " : "- "); });
        toggles.push_back(&toggle);
    }
    Frame();
    EXPECT_EQ(Heard(), "A+ ");  // one must be on: the first
    Tap(150, 50);
    EXPECT_EQ(Heard(), "A- B+ ");
    Tap(150, 50);
    toggles[1]->isOn(true);
    EXPECT_EQ(Heard(), "");  // the last one stays on
    EXPECT_TRUE(toggles[1]->isOn());
    // False keeps the change quiet: C goes on and B goes off, and neither tells it.
    toggles[2]->Set(true, false);
    EXPECT_EQ(Heard(), "");
    EXPECT_FALSE(toggles[1]->isOn());
    group.allowsAllOff = true;
    Tap(250, 50);
    EXPECT_EQ(Heard(), "C- ");
    // A hidden toggle leaves the list of its group, so it can be turned on beside B without either
    // going off. It comes back behind B, which is why Settle below keeps B and turns A off.
    toggles[0]->sceneObject().SetActive(false);
    EXPECT_EQ(group.toggles.size(), 2u);
    toggles[0]->isOn(true), toggles[1]->isOn(true);
    toggles[0]->sceneObject().SetActive(true);
    Heard();
    group.Settle();  // of several, the first of the list stays
    EXPECT_EQ(Heard(), "A- ");
}

TEST_F(ControlTest, ASliderFollowsTheFingerInItsSteps) {
    auto& slider = Add<Slider>("Slider", {100, 0, 400, 50});
    slider.high = 10;
    slider.whole = true;
    std::vector<float> values;
    slider.changed.Add([&](float value) { values.push_back(value); });
    Frame();
    // The slider covers 100 to 500, so 300 gives 5. 310 gives 5.25, rounded to the same 5 and not
    // told again; 420 gives 8, and 900 is held at 10.
    Finger(300, 25);
    Finger(310, 25);
    Finger(420, 25);
    Finger(900, 25);
    Finger(900, 25, false);
    // Values set by code obey the same rules: 10 is no change, and -3 becomes 0.
    slider.value(10);
    slider.value(-3);
    EXPECT_EQ(values, (std::vector<float>{5, 8, 10, 0}));
}

TEST_F(ControlTest, ALineIsWrittenByCharacters) {
    auto& field = Add<InputField>("Name", {0, 0, 400, 60});
    field.label = Add<Text>("Text", {0, 0, 400, 60}, &field.sceneObject());
    // Counted in characters; each of the Chinese ones below takes three bytes.
    field.limit = 4;
    std::string sent;
    field.submitted.Add([&](const std::string& text) { sent = text; });
    Frame();
    // Down and up get a frame each, so that every call counts as a new press.
    auto press = [](const char* key) {
        Input::SetKey(key, true);
        Frame();
        Input::SetKey(key, false);
        Frame();
    };
    // Typed while the field has no focus, this must be lost and not wait for the tap.
    Input::Type("nobody listens");
    Frame();
    Tap(50, 30);
    // The line break is dropped, and the field keeps the focus.
    Input::Type("掌灯\n");
    Frame();
    press("Left");
    Input::Type("abc");  // only two have room
    Frame();
    EXPECT_EQ(field.text(), "掌ab灯");
    EXPECT_EQ(field.label->text, "掌ab灯");
    press("Right");
    // Removes a whole character, all three of its bytes.
    press("Backspace");
    EXPECT_EQ(field.text(), "掌ab");
    press("Return");
    EXPECT_EQ(sent, "掌ab");
    EXPECT_FALSE(field.isFocused());

    field.Focus(true);
    Add<Image>("Question", {0, 0, 500, 500});
    Frame();
    EXPECT_FALSE(field.isFocused()) << "what lies over it has the keys";
}

TEST_F(ControlTest, PartsOfAScreenMoveInAndBackOut) {
    auto& tween = Make("Card", {100, 100, 50, 50}).sceneObject().AddComponent<PartTween>();
    // An offset from the place of rest, as relative is set: it sets out from 100 - 50 = 50.
    tween.from = {0, -50, 0};
    tween.relative = true;
    tween.duration = 0.1f;
    tween.ease = Ease::Linear;
    int ends = 0;
    tween.completed.Add([&] { ends++; });
    auto y = [&] { return static_cast<RectTransform&>(tween.transform()).anchoredPosition().y; };
    for (int round = 1; round <= 2; round++) {
        // Puts the card at its start at once, before any frame has run.
        tween.Restart();
        EXPECT_EQ(y(), 50);
        // 7 frames are 0.14 seconds, past the duration of 0.1.
        for (int i = 0; i < 7; i++) Frame();
        EXPECT_EQ(y(), 100);
        EXPECT_EQ(ends, round);
    }
    tween.PlayBackwards();
    for (int i = 0; i < 7; i++) Frame();
    EXPECT_EQ(y(), 50);
    // Arriving backwards does not raise completed.
    EXPECT_EQ(ends, 2);
    // Hidden on its way, or before it has set out, it has arrived when it is seen again.
    tween.delay = 0.2f;
    for (auto [play, end] : {std::pair{&PartTween::Restart, 100.0f}, {&PartTween::PlayBackwards, 50.0f}}) {
        (tween.*play)();
        // 0.04 seconds, still within the delay of 0.2.
        for (int i = 0; i < 2; i++) Frame();
        tween.sceneObject().SetActive(false);
        tween.sceneObject().SetActive(true);
        EXPECT_EQ(y(), end);
    }
    // Endless play has no end to arrive at; hiding it must stop it all the same.
    tween.loops = -1;
    tween.Restart();
    for (int i = 0; i < 20; i++) Frame();
    EXPECT_TRUE(tween.isPlaying());
    tween.sceneObject().SetActive(false);
    EXPECT_FALSE(tween.isPlaying());
}
