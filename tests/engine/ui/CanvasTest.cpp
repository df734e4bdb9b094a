/*
 * Checks where elements land, what a touch meets and what is drawn, on the canvas of 1920 by 1080
 * that UiTest sets up. A test builds a small tree with Make and Add, changes it step by step and
 * compares the outcome with numbers worked out by hand. Places are read from the rectangles,
 * touches through Hits, pictures from the batches of Canvases::Draw. Later siblings lie above
 * earlier ones, so the order of the Make and Add calls is part of what is expected.
 */
#include "UiTest.h"

#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"

using namespace Engine;

namespace {

struct CanvasTest : UiTest {
    // Left, bottom, right and top in the world, so that pivots and parents are included. Rounding
    // allows an exact comparison of floats.
    static std::vector<float> PixelsOf(const RectTransform& rect) {
        Rect own = rect.rect();
        Vector3 low = rect.TransformPoint({own.x, own.y, 0}),
                high = rect.TransformPoint({own.x + own.width, own.y + own.height, 0});
        return {std::round(low.x), std::round(low.y), std::round(high.x), std::round(high.y)};
    }
    using Box = std::vector<float>;
};

}  // namespace

TEST_F(CanvasTest, RectanglesKeepTheirHoldWhenTheParentChanges) {
    auto& panel = Make("Panel", {100, 100, 400, 200});
    // The panel covers 100 to 500 across and 100 to 300 up. TopLeft with {10, -10} puts the top
    // left corner at 110, 290. For Fill the size is added to the parent's: 400 - 20 = 380 wide,
    // from 110 to 490.
    struct {
        Hold hold;
        Vector2 position, size;
        Box small, large;
    } cases[] = {
        {Hold::TopLeft, {10, -10}, {50, 20}, {110, 270, 160, 290}, {110, 470, 160, 490}},
        {Hold::Center, {0, 5}, {100, 10}, {250, 200, 350, 210}, {350, 300, 450, 310}},
        {Hold::BottomRight, {-10, 0}, {50, 20}, {440, 100, 490, 120}, {640, 100, 690, 120}},
        {Hold::Fill, {0, 0}, {-20, -40}, {110, 120, 490, 280}, {110, 120, 690, 480}},
        {Hold::TopEdge, {0, 0}, {0, 30}, {100, 270, 500, 300}, {100, 470, 700, 500}},
    };
    std::vector<RectTransform*> rects;
    for (auto& one : cases) {
        auto& rect = Make("Part", {}, &panel.sceneObject());
        rect.Fasten(one.hold);
        rect.anchoredPosition(one.position);
        rect.sizeDelta(one.size);
        EXPECT_EQ(PixelsOf(rect), one.small) << EnumName(one.hold);
        rects.push_back(&rect);
    }
    // The panel grows from its lower left corner to 700 and 500. The parts are not set again;
    // BottomRight has to move its right edge from 490 to 690 by itself.
    panel.sizeDelta({600, 400});
    for (size_t i = 0; i < rects.size(); i++)
        EXPECT_EQ(PixelsOf(*rects[i]), cases[i].large) << EnumName(cases[i].hold);
}

TEST_F(CanvasTest, AnchoredLocalAndWorldPositionAreThreeViewsOfOnePlace) {
    auto& panel = Make("Panel", {100, 100, 400, 200});
    auto& part = Make("Part", {30, 40, 10, 10}, &panel.sceneObject());
    // Only the anchors go to the middle of the panel, 200 and 100 from its corner; the pivot stays
    // at the part's lower left. So x is 200 + 30 = 230 locally.
    part.Anchors({0.5f, 0.5f}, {0.5f, 0.5f});
    part.anchoredPosition({30, 40});
    EXPECT_EQ(part.localPosition(), Vector3(230, 140, 0));  // from the panel's pivot, its lower left corner
    EXPECT_EQ(part.position(), Vector3(330, 240, 0));
    part.localPosition({200, 100, 0});
    EXPECT_EQ(part.anchoredPosition().x, 0);
    part.position({100, 100, 0});
    EXPECT_EQ(part.anchoredPosition().x, -200);

    auto& other = Make("Other", {500, 500, 100, 100});
    // True keeps the world position: the middle of Other is at 550, so the anchored one becomes
    // 100 - 550 = -450. False then keeps that -450 and lets the world position change.
    part.SetParent(&other, true);
    EXPECT_EQ(part.position(), Vector3(100, 100, 0));
    part.SetParent(&panel, false);
    EXPECT_EQ(part.position(),
              Vector3(300 - 450, 200 - 450, 0));  // the same way from the middle of its parent
}

TEST_F(CanvasTest, ACopyStandsWhereTheOriginalDoes) {
    auto& panel = Make("Panel", {100, 100, 400, 200});
    auto& part = Make("Part", {}, &panel.sceneObject());
    part.Fasten(Hold::Fill);
    part.sizeDelta({-20, -20});
    SceneObject& copy = World::Copy(panel.sceneObject(), canvas);
    EXPECT_EQ(PixelsOf(static_cast<RectTransform&>(copy.transform())), PixelsOf(panel));
    EXPECT_EQ(PixelsOf(static_cast<RectTransform&>(copy.transform().Child(0))), PixelsOf(part));
}

TEST_F(CanvasTest, TheCanvasFitsTheScreenByWidthOrHeight) {
    // A match of 1 scales by height, 0 by width, against 1920 by 1080. 2048 / 1920 is about 1.067
    // pixels a unit, which makes 1536 pixels 1440 units high.
    struct {
        int width, height;
        float match;
        Vector2 size;
    } cases[] = {{2400, 1080, 1, {2400, 1080}},
                 {2048, 1536, 0, {1920, 1440}},
                 {1280, 720, 0, {1920, 1080}},
                 {3840, 2160, 1, {1920, 1080}}};
    auto& corner = Make("Corner", {0, 0, 10, 10});
    corner.Fasten(Hold::TopRight);
    for (auto& one : cases) {
        Screen::SetSize(one.width, one.height);
        canvas->GetComponent<Canvas>()->match = one.match;
        // Half a turn would bring the right edge to the left; the corner is where it is expected
        // only if LayOut sets the turn aside.
        canvas->transform().eulerAngles({0, 180, 0});  // as a scene that it belongs to
        Canvases::LayOut();
        Rect full = static_cast<RectTransform&>(canvas->transform()).rect();
        EXPECT_NEAR(full.width, one.size.x, 0.01f);
        EXPECT_NEAR(full.height, one.size.y, 0.01f);
        EXPECT_NEAR(corner.position().x, float(one.width), 0.01f);
    }
}

TEST_F(CanvasTest, TouchesMeetWhatIsSeenTheTopmostFirst) {
    Add<Image>("Floor", {0, 0, 1000, 1000});
    auto& window = Make("Window", {0, 0, 200, 200}).sceneObject();
    window.AddComponent<RectMask>();
    // Long reaches up to 900, but the mask of the window ends at 200.
    Add<Image>("Long", {0, 0, 100, 900}, &window);
    auto& ghost = Add<Image>("Ghost", {0, 0, 1000, 1000});
    EXPECT_EQ(Hits(50, 50), "Ghost Long Floor ");
    EXPECT_EQ(Hits(50, 500), "Ghost Floor ");  // outside the window

    auto& group = ghost.sceneObject().AddComponent<CanvasGroup>();
    group.blocksTouches = false;
    EXPECT_EQ(Hits(50, 50), "Long Floor ");
    // Switched off, the group no longer counts, so the next answer rests on touchable alone.
    group.enabled(false);
    ghost.touchable = false;
    EXPECT_EQ(Hits(50, 50), "Long Floor ");
    ghost.touchable = true;
    ghost.transform().localScale({0, 0, 1});
    EXPECT_EQ(Hits(50, 50), "Long Floor ");
    ghost.transform().localScale(Vector3::one);

    // Lifted above everything, out of its window, and back again.
    auto& lifted = window.transform().Child(0).sceneObject().AddComponent<Canvas>();
    lifted.sortsItself = true;
    lifted.order = 101;
    EXPECT_EQ(Hits(50, 500), "Long Ghost Floor ");
    lifted.takesTouches = false;
    EXPECT_EQ(Hits(50, 500), "Ghost Floor ");
    // The same answer for another reason: without its own canvas, Long is back under the mask.
    World::DestroyNow(lifted);
    EXPECT_EQ(Hits(50, 500), "Ghost Floor ");
    ghost.transform().siblingIndex(0);
    EXPECT_EQ(Hits(50, 50), "Long Floor Ghost ");
}

TEST_F(CanvasTest, APictureTakesTouchesWhereItIsOpaque) {
    std::vector<uint8_t> pixels(16 * 16 * 4, 255);
    // The fourth byte of a pixel is its opacity. The right half gets 10 of 255, about 0.04, less
    // than the 0.1 that touchOpacity asks for below.
    for (size_t y = 0; y < 16; y++)
        for (size_t x = 8; x < 16; x++) pixels[(y * 16 + x) * 4 + 3] = 10;
    auto& image = Add<Image>("Disc", {0, 0, 100, 100});
    image.sprite = Sprite::Whole(Texture::Create(16, 16, pixels));
    image.touchOpacity = 0.1f;
    EXPECT_EQ(Hits(20, 50), "Disc ");
    EXPECT_EQ(Hits(80, 50), "");
}

TEST_F(CanvasTest, ScriptsFindTheTopmostVisibleElementOfAName) {
    auto& low = Make("Menu", {0, 0, 500, 500}).sceneObject();
    auto& high = Make("Popup", {0, 0, 500, 500}).sceneObject();
    auto& first = Add<Image>("Yes", {0, 0, 50, 50}, &low).sceneObject();
    auto& second = Add<Image>("Yes", {60, 0, 50, 50}, &high).sceneObject();
    Canvases::LayOut();
    EXPECT_EQ(Canvases::FindVisible("Yes").Get(), &second);
    EXPECT_EQ(Canvases::FindVisible("Menu/Yes").Get(), &first);
    EXPECT_EQ(Canvases::FindVisible("Popup").Get(), &high);
    // A step of a path has to be a whole name; the end of "Popup" is not enough.
    EXPECT_EQ(Canvases::FindVisible("up/Yes").Get(), nullptr);
    high.AddComponent<CanvasGroup>().alpha = 0;
    Canvases::LayOut();
    EXPECT_EQ(Canvases::FindVisible("Yes").Get(), &first);
}

TEST_F(CanvasTest, RowsOfAListShareTheirBatchesButNothingJumpsBelowWhatCoversIt) {
    auto plate = Sprite::Whole(Texture::Create(8, 8)), icon = Sprite::Whole(Texture::Create(8, 8));
    for (int i = 0; i < 8; i++) {
        // Rows of 100 at steps of 110 do not overlap, so all plates can be drawn before all icons:
        // two textures, two batches, though the tree alternates.
        auto& row = Add<Image>("Row", {0, float(i) * 110, 500, 100});
        row.sprite = plate;
        Add<Image>("Icon", {20, 20, 60, 60}, &row.sceneObject()).sprite = icon;
    }
    EXPECT_EQ(Canvases::Draw().size(), 2u);
    // Cover shares the texture of the plates but lies over the first icon. In their batch it would
    // be drawn beneath that icon, so it needs a third one.
    Add<Image>("Cover", {0, 0, 500, 100}).sprite = plate;
    EXPECT_EQ(Canvases::Draw().size(), 3u);
}

TEST_F(CanvasTest, GroupsFadeAllBelowThemUnlessItStandsAlone) {
    auto& panel = Make("Panel", {0, 0, 500, 500}).sceneObject();
    auto& image = Add<Image>("Part", {0, 0, 50, 50}, &panel);
    panel.AddComponent<CanvasGroup>().alpha = 0.5f;
    auto& own = image.sceneObject().AddComponent<CanvasGroup>();
    own.alpha = 0.5f;
    EXPECT_EQ(Canvases::Draw()[0].vertices[0].color.a, 0.25f);
    own.ignoresParents = true;
    EXPECT_EQ(Canvases::Draw()[0].vertices[0].color.a, 0.5f);
    // Standing alone cuts off interactable as well as the fading.
    panel.GetComponent<CanvasGroup>()->interactable = false;
    EXPECT_TRUE(CanvasGroup::Allows(image.sceneObject()));
    own.ignoresParents = false;
    EXPECT_FALSE(CanvasGroup::Allows(image.sceneObject()));
}

TEST_F(CanvasTest, StretchedPicturesKeepTheirCornersAndFillsAreCut) {
    auto& image = Add<Image>("Bar", {100, 100, 400, 60});
    image.sprite = Sprite::Whole(Texture::Create(40, 40));
    // 10 of 40 pixels, so the inner edge of the left corner has the uv 0.25 that span looks for.
    // Finding it at 110 shows that the corner kept its 10 units while the rest was stretched.
    image.sprite->border = 10;
    auto span = [&] {
        float low = 1e9f, high = 0, corner = 1e9f;
        for (auto& batch : Canvases::Draw())
            for (auto& vertex : batch.vertices) {
                low = std::min(low, vertex.position.x), high = std::max(high, vertex.position.x);
                if (vertex.uv.x == 0.25f) corner = std::min(corner, vertex.position.x);
            }
        return Box{low, corner, high};
    };
    EXPECT_EQ(span(), (Box{100, 110, 500}));
    image.fill = Fill::Left;
    // A quarter of 400 is 100: from the left it ends at 200, from the right it begins at 400. The
    // corner stays at 110, as the bar is cut and not squeezed.
    image.fillAmount = 0.25f;
    EXPECT_EQ(span(), (Box{100, 110, 200}));
    image.fill = Fill::Right;
    EXPECT_EQ(span()[0], 400);
    image.fillAmount = 0;
    EXPECT_TRUE(Canvases::Draw().empty());
    image.fill = Fill::Round;
    image.fillAmount = 0.25f;  // the upper right quarter
    EXPECT_EQ(span()[0], 300);
}

TEST_F(CanvasTest, AListFitsItsTextsInTheFrameInWhichTheyChange) {
    auto& list = Add<LayoutGroup>("List", {0, 0, 300, 100});
    list.fits = list.stretches = true;
    list.spacing = {0, 10};
    // 300 less 20 on either side leaves 260 for the texts. There each needs two lines of 32, and
    // the list becomes 64 + 64 + 10 of spacing + 5 + 5 = 148 high.
    list.padding = {20, 20, 5, 5};
    for (const char* name : {"First", "Second"}) {
        auto& text = Add<Text>(name, {0, 0, 50, 10}, &list.sceneObject());
        text.size = 20;
        text.text = "one two three four five six seven eight nine";
        text.sceneObject().AddComponent<FitContent>();
    }
    // A single pass has to settle widths, then the text heights that follow from them, then the
    // height of the list.
    Canvases::LayOut();
    auto& first = static_cast<RectTransform&>(list.transform().Child(0));
    auto& second = static_cast<RectTransform&>(list.transform().Child(1));
    EXPECT_EQ(first.rect().width, 260);
    EXPECT_EQ(first.rect().height, 2 * 32);
    EXPECT_EQ(static_cast<RectTransform&>(list.transform()).rect().height, 2 * 64 + 10 + 10);
    EXPECT_EQ(first.position().y - second.position().y, 74);

    list.enabled(false);
    second.anchoredPosition({5, 5});
    Canvases::LayOut();
    EXPECT_EQ(second.anchoredPosition().x, 5);
}

TEST_F(CanvasTest, AGridTakesAsManyColumnsAsFit) {
    auto& grid = Add<LayoutGroup>("Grid", {0, 0, 320, 500});
    grid.flow = Flow::Grid;
    // Three columns need 3 * 100 + 2 * 10 = 320, exactly the width there is.
    grid.cell = {100, 50};
    grid.spacing = {10, 10};
    for (int i = 0; i < 5; i++) Make("Cell", {}, &grid.sceneObject());
    // A hidden cell takes no place, so the fifth child is the fourth one shown.
    grid.transform().Child(1).sceneObject().SetActive(false);
    grid.Rebuild();
    auto& last = grid.transform().Child(4);
    EXPECT_EQ(last.localPosition().x, 0);  // first of the second row
    EXPECT_EQ(last.localPosition().y, 500 - 60 - 50);
}
