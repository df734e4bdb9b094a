/*
 * Checks how texts are broken into lines, how marks and damaged input are read, and which glyphs
 * are drawn. Write makes a text with lines exactly as high as its letters, 32 by default, so
 * widths and heights can be counted in signs. Lines recovers the breaks from the pen positions,
 * and Glyphs counts what reaches the batches.
 */
#include "UiTest.h"

#include "engine/object/Utf8.h"
#include "engine/ui/Text.h"

using namespace Engine;

namespace {

struct TextTest : UiTest {
    Text& Write(const std::string& words, float width = 320) {
        auto& text = Add<Text>("Text", {0, 0, width, 400});
        text.text = words;
        text.align = Align::TopLeft;
        text.lineHeight = 1;
        return text;
    }
    // The lines as they are broken, with a stroke between them.
    static std::string Lines(Text& text) {
        Rect rect = text.rectTransform().rect();
        std::string lines;
        float last = 0;
        // Takes one character at a time and asks for the pen behind it; y grows downwards, so a
        // larger y means a new line. Behind a line break the pen is already on the next line,
        // which is why the stroke comes before the "\n". Marks are walked through like other
        // characters.
        for (size_t at = 0; at < text.text.size();) {
            size_t from = at;
            Utf8::Next(text.text, at);
            float y = text.PenAt(at, rect).y;
            if (y > last) lines += "|";
            last = y;
            lines += text.text.substr(from, at - from);
        }
        return lines;
    }
    static size_t Glyphs() {
        size_t corners = 0;
        for (auto& batch : Canvases::Draw()) corners += batch.vertices.size();
        return corners / 4;
    }
};

}  // namespace

TEST_F(TextTest, LinesBreakAsBothLanguagesWantIt) {
    // A Chinese sign is 32 wide, so 32 * 4 holds four. In the first case 火一点着 would fit, but the
    // comma would then begin the next line, so 着 goes down with it.
    struct {
        const char* text;
        float width;
        const char* lines;
    } cases[] = {
        {"火一点着，里面的东西", 32 * 4, "火一点|着，里面|的东西"},  // no line begins with a comma
        {"他说（这个", 32 * 3, "他说|（这个"},                       // nor ends with an opening one
        {"「鱼疼吗？」「会。」", 32 * 6, "「鱼疼吗？」|「会。」"},
        // No sign stands alone on the last line of a paragraph, where there is room for another one.
        {"拿不出来了。", 32 * 5, "拿不出|来了。"},
        {"拿不出来了\n走", 32 * 4, "拿不出|来了|\n走"},
        {"拿不出了。」", 32 * 3, "拿不出|了。」"},
        {"不走", 32, "不|走"},
        // A clause stays whole where the last line has room for it.
        {"闪避后，6 秒内伤害 +50%", 32 * 8, "闪避后，|6 秒内伤害 +50%"},
        {"每年五月，重描一次剑身上的符", 32 * 8, "每年五月，重描一|次剑身上的符"},
        {"剑：它的伤害最高两倍", 32 * 8, "剑：它的伤害最高|两倍"},
        // No number stands apart from what it counts, unless it fills the line.
        {"持续 5 分钟", 32 * 4, "持续 |5 分钟"},
        {"再抽 <color=#FF0000>10</color> 次就有了", 32 * 4, "再抽 <color=#FF0000>|10</color> 次就|有了"},
        {"It works for 5 minutes", 210, "It works for |5 minutes"},
        {"100 souls", 80, "100 |souls"},
        {"one two three", 120, "one two |three"},
        {"Unbreakable", 100, "Unbre|akable"},
        {"三份 cinnabar 朱砂", 32 * 4, "三份 |cinnabar |朱砂"},
        {"a\nb", 320, "a|\nb"},
    };
    for (auto& one : cases) {
        auto& text = Write(one.text, one.width);
        EXPECT_EQ(Lines(text), one.lines);
        // Without wrapping only a "\n" makes a second line.
        text.wraps = false;
        EXPECT_EQ(text.preferredSize(0).y, text.text.find('\n') == std::string::npos ? 32 : 64);
    }
}

TEST_F(TextTest, MarksChangeColourAndSizeAndAreNotSeen) {
    // The nine characters are a, b, c, d, e, the blank and <f>, which is no known mark and stays
    // as text. The height is that of the largest letter.
    auto& text = Write("a<color=#FF0000>b<size=64>c</size>d</color>e <f>", 1000);
    EXPECT_EQ(text.characterCount(), 9);
    EXPECT_EQ(text.preferredSize(0).y, 64);
    std::vector<float> greens;
    auto drawn = Canvases::Draw();
    for (auto& vertex : drawn[0].vertices) greens.push_back(vertex.color.g);
    // Four corners for each glyph, so letter n begins at n * 4.
    ASSERT_EQ(greens.size(), 8u * 4);  // but for the blank
    EXPECT_EQ(greens[0], 1);
    for (size_t letter : {1, 2, 3}) EXPECT_EQ(greens[letter * 4], 0);
    EXPECT_EQ(greens[4 * 4], 1);
    text.visibleCount = 3;
    EXPECT_EQ(Glyphs(), 3u);
    // The shadow draws each visible glyph once more.
    text.shadow = {0, 0, 0, 1};
    EXPECT_EQ(Glyphs(), 6u);
}

TEST_F(TextTest, BrokenTextIsShownAsFarAsItGoes) {
    // Characters cut short, bytes that UTF-8 does not have, marks left open, empty or wrong, and
    // ends without a beginning. None may stop the drawing or give a negative or undefined width.
    for (const char* broken : {"\xE6\x8E", "\xFF\xFE", "<color=#12", "<size=>x</size>", "<color=#GGGGGG>",
                               "\xF0\x9F", "</color></size>"}) {
        auto& text = Write(broken);
        Canvases::Draw();
        EXPECT_GE(text.preferredSize(100).x, 0);
    }
}

TEST_F(TextTest, DigitsComeFromTheBodyFontAndThinOnesAreDrawnTwice) {
    auto& text = Write("灯");
    text.font = Assets::Get<Font>("Fonts/Display.asset");
    // The lines below use the font, so without it the test has to end here.
    ASSERT_TRUE(text.font);
    // One character, but two glyphs: this is the doubled drawing.
    EXPECT_EQ(Glyphs(), 2u);
    text.text = "1";
    EXPECT_EQ(Glyphs(), 1u);
    EXPECT_EQ(text.font->Shape("1", 32)[0].file, 2);
    EXPECT_EQ(text.font->Shape("M", 32)[0].file, 0);
}

// A letter is drawn for the pixels of the screen, wherever its rectangle lies.
TEST_F(TextTest, LettersLieOnWholePixelsAndGrowingScreensReuseThem) {
    Screen::SetSize(1280, 720);
    auto& text = Write("灯");
    // At 2/3 of a pixel a unit this is about 6.9 and 13.8, between pixels, so whole numbers come
    // only from snapping.
    text.rectTransform().anchoredPosition({10.3f, 20.7f});
    Canvases::LayOut();
    auto at = [&] { return Canvases::Draw()[0].vertices; };
    auto still = at();
    for (auto& vertex : still) {
        EXPECT_NEAR(vertex.position.x, std::round(vertex.position.x), 0.01f);
        EXPECT_NEAR(vertex.position.y, std::round(vertex.position.y), 0.01f);
    }
    for (float scale : {0.1f, 0.5f, 0.93f}) {
        text.transform().localScale(Vector3::one * scale);
        // The same uv means that the same picture of the letter is used again, only drawn smaller.
        EXPECT_EQ(at()[2].uv.x, still[2].uv.x);
    }
    text.transform().localScale(Vector3::one * 2);
    // Twice the size needs a finer picture, which lies elsewhere in the texture.
    EXPECT_NE(at()[2].uv.x, still[2].uv.x);
}
