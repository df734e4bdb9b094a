/*
 * Fills a pooled list with rows and reads the result back as a player would see it. Fill writes a
 * name into a row's text and gives the row's button a listener that notes the name; Seen then
 * walks the active rows from the top down, presses their buttons and returns the notes. A row that
 * is doubled, out of order or still holding an old listener therefore shows up in Seen.
 */
#include "ScreensTest.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"
#include "framework/ui/UIList.h"

namespace {

class Row : public Component, public IPoolObject {
    LAMPLIT_OBJECT(Row, (Component), title, btn)

public:
    static constexpr bool bindsByName = true;
    Ref<Text> title;
    Ref<UIBtnBase> btn;
    // Fill adds a listener to the button whenever it writes a row, so the row passes its return on
    // to the button; a listener left over would note a second name in Seen.
    void ReturnToPool() override { btn->ReturnToPool(); }
};

struct ListTest : ScreensTest {
    SceneObject* content = nullptr;
    UIList<Row> list{"A/Row"};

    void SetUp() override {
        ScreensTest::SetUp();
        Bindings::Add<Row>();
        Write("UI/A/Row.prefab",
              R"({"name": "Row", "rect": {"size": [400, 100]}, "Row": {}, "children": [
              {"name": "title", "rect": {}, "Text": {}},
              {"name": "btn", "rect": {"size": [400, 100]}, "Image": {}, "UIBtnBase": {"look": "Fade"}}]})");
        content = &SceneObject::Create<RectTransform>("Content", canvas, false);
        content->AddComponent<LayoutGroup>();
        content->SetActive(true);
    }
    void Fill(std::vector<std::string> names) {
        list.Fill(content->transform(), names, [](Row& row, const std::string& name) {
            row.title->text = name;
            row.btn->AddListener([name] { Note(name); });
        });
    }
    // As they are seen from the top down; each is pressed.
    std::string Seen() {
        Frames(2);
        // Drops the notes from before, so that the string returned below holds the presses alone.
        Told();
        float above = 1e9f;
        for (auto& child : content->children()) {
            if (!child->activeInHierarchy()) continue;
            auto row = child->GetComponent<Row>();
            EXPECT_LT(child->transform().position().y, above);
            above = child->transform().position().y;
            EXPECT_EQ(child->transform().localScale(), Vector3::one);
            row->btn->OnClickAction();
        }
        return Told();
    }
};

}  // namespace

TEST_F(ListTest, ShowsEachThingOnceAndInOrderHoweverOftenItIsFilled) {
    Screen::SetSize(1280, 720);
    content->SetActive(false);  // the screen is being closed
    Fill({"a", "b", "c"});
    content->SetActive(true);
    EXPECT_EQ(Seen(), "a b c");
    auto second = list.items()[1];
    Fill({"a", "x", "c"});
    EXPECT_EQ(Seen(), "a x c");
    EXPECT_EQ(list.items()[1], second) << "a key's mark stays on its line";
    Fill({"d", "e"});
    EXPECT_EQ(Seen(), "d e");
    content->transform().localScale({});  // it opens by growing
    Fill({"f", "g", "h", "i"});
    content->transform().localScale(Vector3::one);
    EXPECT_EQ(Seen(), "f g h i");
    EXPECT_EQ(list.items().size(), 4u);
    EXPECT_EQ(list.items()[3]->title->text, "i");

    ObjectPool::ReturnToPool(list.items()[1].Get());  // from its own button
    EXPECT_EQ(Seen(), "f h i");
    // One row has already gone back to the pool by itself, and emptying the list has to cope with
    // that.
    Fill({});
    EXPECT_EQ(Seen(), "");
}

TEST_F(ListTest, AFillingThatIsOvertakenEnds) {
    // The callback refills the same list while the second of three rows is being written; the rows
    // of the inner filling have to be the ones that remain.
    list.Fill(content->transform(), std::vector{1, 2, 3}, [&](Row&, int, int index) {
        if (index == 1) Fill({"x", "y"});
    });
    EXPECT_EQ(Seen(), "x y");
    UIList<Row> missing{"A/Nothing"};
    missing.Fill(content->transform(), std::vector{1}, [](Row&, int) { FAIL(); });
    EXPECT_EQ(Seen(), "x y");
}
