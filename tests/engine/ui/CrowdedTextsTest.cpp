/*
 * Checks the report on texts that outgrow their place, leave the screen or lie on one another.
 * Faults runs a frame, so that changes take effect, and boils the report down to one line of
 * names. The steps of a test build on each other, and each expects exactly the faults listed, or
 * none.
 */
#include "engine/ui/CrowdedTexts.h"

#include "UiTest.h"
#include "engine/ui/Text.h"

using namespace Engine;

namespace {

struct CrowdedTextsTest : UiTest {
    Text& Write(const std::string& name, Rect place, const std::string& words,
                SceneObject* parent = nullptr) {
        auto& text = Add<Text>(name, place, parent);
        text.text = words;
        return text;
    }
    // What is wrong, without the words themselves.
    static std::string Faults() {
        Frame();
        std::string all;
        for (auto& fault : CrowdedTexts()) {
            std::string what = fault;
            // Cuts each quoted text with the blank before it, so that a report of Title "Lantern"
            // becomes Title. The search for the closing quote starts at from + 2, just behind the
            // opening one.
            for (size_t from; (from = what.find(" \"")) != what.npos;)
                what.erase(from, what.find('"', from + 2) + 1 - from);
            for (size_t at; (at = what.find("Canvas/")) != what.npos;) what.erase(at, 7);
            all += (all.empty() ? "" : "; ") + what;
        }
        return all;
    }
};

}  // namespace

TEST_F(CrowdedTextsTest, ReadersFindWhatIsTooLongOrInTheWay) {
    auto& title = Write("Title", {100, 900, 400, 50}, "Lantern");
    auto& price = Write("Price", {500, 900, 100, 50}, "600");
    EXPECT_EQ(Faults(), "");
    title.wraps = false;
    title.text = "A lantern that never goes out again";
    EXPECT_EQ(Faults(), "Title is broader than its place; Title lies on Price");
    title.wraps = true;
    EXPECT_EQ(Faults(), "Title is higher than its place");
    title.text = "Lantern";
    // Its place now reaches to 1880 + 100 = 1980 on a screen 1920 wide.
    price.rectTransform().anchoredPosition({1880, 900});
    EXPECT_EQ(Faults(), "Price is cut off");
}

TEST_F(CrowdedTextsTest, WhatACardHidesIsInNobodysWay) {
    Write("Below", {100, 500, 400, 50}, "The lamp burns");
    auto& card = Add<Image>("Card", {0, 300, 800, 600});
    // At 300 + 200 = 500 in the world, exactly over Below.
    Write("Above", {100, 200, 400, 50}, "Are you sure?", &card.sceneObject());
    EXPECT_EQ(Faults(), "");
    // So thin a card no longer hides what lies under it.
    card.color.a = 0.2f;
    EXPECT_EQ(Faults(), "Below lies on Card/Above");
    card.color.a = 1;

    auto& button = Add<Image>("Button", {60, 100, 120, 60}, &card.sceneObject());
    auto& label = Write("Label", {0, 0, 400, 60}, "Light all the lamps", &button.sceneObject());
    EXPECT_EQ(Faults(), "Card/Button/Label runs over the edge of Card/Button");
    auto& badge = Add<Image>("Badge", {0, 0, 400, 60}, &button.sceneObject());
    // The text is now measured against the badge, which is as wide as its own place.
    label.transform().SetParent(&badge.transform());
    EXPECT_EQ(Faults(), "") << "a plate of its own";
}
