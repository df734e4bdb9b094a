/*
 * Pins down how loosely typed values, texts, dates, lists, weighted choices and matches behave at
 * their edges. Most cases are tables or short calls with literal results, and several join results
 * into one sum or text, so a failure there needs taking apart. The chance test seeds the generator
 * first, and the match test empties the shared stores when it is done.
 */
#include <gtest/gtest.h>

#include "engine/platform/Screen.h"
#include "framework/core/objects/Match.h"
#include "framework/core/objects/Tools.h"
#include "framework/core/settings/Config.h"
#include "framework/core/values/Culture.h"
#include "framework/core/values/ExtendCopies.h"
#include "framework/core/values/ExtendLists.h"
#include "framework/core/values/ExtendUtil.h"
#include "framework/core/values/RandomHelper.h"

using namespace Engine;
using namespace Module;
using namespace Module::ExtendUtil;

TEST(Values, ConvertLeniently) {
    // The three conversions judge separately. Whole numbers other than zero are true, but
    // fractional types and enums are false even when they hold 1, and texts are true only if they
    // spell it, in any case and with spaces around. A text that is no whole number gives 0 as
    // ToLong, while halves round to the even neighbour: 2.5 to 2, 3.5 to 4.
    struct {
        Value value;
        int64_t whole;
        double number;
        bool truth;
    } cases[] = {
        {nullptr, 0, 0, false},
        {12, 12, 12, true},
        {" -12 ", -12, -12, false},
        {"1.5", 0, 1.5, false},
        {"1,234.5", 0, 1234.5, false},
        {"1e2", 0, 100, false},
        {"12x", 0, 0, false},
        {"1", 1, 1, false},
        {1.0f, 1, 1, false},
        {2.5f, 2, 2.5, false},
        {3.5, 4, 3.5, false},
        {-2.5, -2, -2.5, false},
        {true, 1, 1, true},
        {" TRUE ", 0, 0, true},
        {ChannelType::TapTap, 16, 16, false},
        {int64_t(1) << 40, int64_t(1) << 40, 0x1p40, true},
    };
    for (auto& one : cases) {
        EXPECT_EQ(ToLong(one.value), one.whole) << one.value.ToString();
        EXPECT_EQ(ToDouble(one.value), one.number) << one.value.ToString();
        EXPECT_EQ(ToBool(one.value), one.truth) << one.value.ToString();
    }
    EXPECT_EQ(ToFloat(true), 0);
    // A text beyond the range quietly gives 0, whereas a number beyond it throws.
    EXPECT_EQ(ToInt("3000000000"), 0);
    for (const Value& large : {Value(int64_t(1) << 40), Value(2147483648.0), Value(NAN)})
        EXPECT_THROW(ToInt(large), std::overflow_error);
    EXPECT_EQ(ToInt(2147483647.0), 2147483647);
    // 2^63 is the first double above the largest int64_t, so the limit itself is already too much.
    EXPECT_THROW(ToLong(0x1p63), std::overflow_error);

    EXPECT_EQ(ToEnum<ChannelType>(" taptap "), ChannelType::TapTap);
    EXPECT_EQ(ToEnum<ChannelType>("8"), ChannelType::Huawei);
    // An unknown name falls back to 0, but a plain integer is refused, even though the text "8" is
    // accepted.
    EXPECT_EQ(ToEnum<ChannelType>("Nowhere"), ChannelType(0));
    EXPECT_EQ(ToEnum<ChannelType>(ChannelType::TikTok), ChannelType::TikTok);
    EXPECT_THROW(ToEnum<ChannelType>(8), std::invalid_argument);
}

TEST(Values, KeepWhatTheyAre) {
    struct Thing : Object {};
    struct Other : Object {};
    auto thing = New<Thing>();
    Args args{1, 2.5f, "text", thing, nullptr, std::vector<int>{1, 2}};
    // As widens a number, yet never reads a text as one; that is left to the To functions. Null
    // comes out as an empty reference, and an object of another class throws.
    EXPECT_EQ(args[0].As<float>(), 1);
    EXPECT_EQ(args[2].As<std::string>(), "text");
    EXPECT_EQ(args[3].As<Ref<Thing>>(), thing);
    EXPECT_FALSE(args[4].As<Ref<Thing>>());
    EXPECT_EQ(args[5].As<std::vector<int>>().size(), 2u);
    EXPECT_THROW(args[3].As<Ref<Other>>(), std::invalid_argument);
    EXPECT_THROW(args[2].As<int>(), std::invalid_argument);
    EXPECT_EQ(Value(thing), args[3]);
    EXPECT_FALSE(Value(1) == Value("1"));
    // A reference and the bare pointer name the same object, and texts are compared by content,
    // whichever type holds them.
    EXPECT_EQ(Identity(thing), Identity(thing.Get()));
    EXPECT_EQ(Identity("Battle"), Identity(std::string("Battle")));
    EXPECT_FALSE(Identity(thing) == Identity());
}

TEST(Values, AreWrittenAlikeEverywhere) {
    EXPECT_EQ(Value(0.1f).ToString(), "0.1");
    // A float is written with at most seven significant digits, so 1234567.9 rounds to 1234568.
    EXPECT_EQ(Value(1234567.9f).ToString(), "1234568");
    EXPECT_EQ(Value(1e10f).ToString(), "1E+10");
    EXPECT_EQ(Value(true).ToString(), "True");
    EXPECT_EQ(Value(ChannelType::AppStoreCN).ToString(), "AppStoreCN");
    EXPECT_EQ(SpiteDot(1234567), "1,234,567");
    // The sign does not count as a digit: six digits get one comma, and none comes right after the
    // minus.
    EXPECT_EQ(SpiteDot(-123456), "-123,456");
    EXPECT_EQ(SpiteDot(-999), "-999");
    EXPECT_EQ(ToPrice(4.99), "$4.99");
    EXPECT_EQ(ToPrice(1200), "$1,200");
    // 90061 seconds are 25 hours, 1 minute and 1 second; the first number shows 1 since the full
    // day is left out.
    EXPECT_EQ(ToTimeShow(90061, "{0}:{1}:{2}"), "1:1:1");
    // Rounding comes before splitting, which gives 1:0 and not 0:60.
    EXPECT_EQ(ToTimeShow(59.9999f, "{1}:{2}"), "1:0");
    // Placeholders without an argument stay as they are.
    EXPECT_EQ(Format("{1} of {0} {x} {2}", {"a", 3}), "3 of a {x} {2}");
}

TEST(Values, DatesReadBackWhatTheyWrite) {
    // Half past midnight and noon are the hours that a 12-hour clock writes as 12.
    for (DateTime date : {DateTime(), DateTime(2025, 3, 7, 21, 5, 1), DateTime(2024, 2, 29, 0, 30),
                          DateTime(1999, 12, 31, 12)})
        EXPECT_EQ(DateTime::Parse(date.ToString()), date) << date.ToString();
    EXPECT_EQ(DateTime(2025, 3, 7, 21, 5, 1).ToString(), "3/7/2025 9:05:01 PM");
    EXPECT_EQ(DateTime::Parse(" 3/7/2025 21:05 "), DateTime(2025, 3, 7, 21, 5));
    EXPECT_EQ(DateTime::Parse("3/7/2025"), DateTime(2025, 3, 7));
    // 257 would pass as month 1 if it were cut to a byte.
    for (auto wrong : {"", "soon", "2/30/2025", "257/1/2025", "3/7/2025 25:00", "3/7/2025 13:00 PM",
                       "3/7/2025 1:00 XM", "3/7/2025 1:00 PM x"})
        EXPECT_FALSE(DateTime::Parse(wrong)) << wrong;
    EXPECT_EQ(ToDateTime("soon"), DateTime());

    // What counts is the calendar, not the time between: two minutes across midnight make a new
    // day, 22 hours within one date do not.
    EXPECT_TRUE(IsNewDay({2025, 1, 2, 0, 1}, {2025, 1, 1, 23, 59}));
    EXPECT_FALSE(IsNewDay({2025, 1, 2, 23}, {2025, 1, 2, 1}));
    // The hour is compared along with its date.
    EXPECT_TRUE(IsNewHour({2025, 3, 5, 10}, {2025, 2, 5, 9}));
    EXPECT_FALSE(IsNewHour({2025, 3, 5, 10}, {2025, 3, 5, 10, 59}));
}

TEST(Values, TextsHoldVectorsAndQueries) {
    EXPECT_EQ(ToVector("(1, -2.5, 3)"), (Vector3{1, -2.5f, 3}));
    EXPECT_EQ(ToVector(""), Vector3());
    auto two = ToVector("1;2", ';');
    EXPECT_EQ((Vector3{two.x, two.y, two.z}), (Vector3{1, 2, 0}));
    // An empty piece keeps its place as 0 instead of shifting the rest.
    EXPECT_EQ(ToFloatArray("1__3", '_'), (std::vector<float>{1, 0, 3}));
    auto query = GetQueryString("?a=1&A=2&b");
    // Names are matched regardless of case, and both values are kept.
    EXPECT_EQ(query.count("a"), 2u);
    EXPECT_EQ(GetHttpArgs("http://host/path?x=1&Name=Lin#end", "name"), "Lin");
    EXPECT_EQ(GetHttpArgs("http://host/path", "name"), "");
}

TEST(Values, ComeBackFromBytesAndText) {
    AnalysticEventInfo info{ChannelType::TapTap, {E_AnalyticsType::GA, E_AnalyticsType::Adjust}};
    auto bytes = ToBuffer(info);
    for (auto& copy : {ToObject<AnalysticEventInfo>(bytes), DeepCopy(info, 0), DeepCopy(info, 1)}) {
        EXPECT_EQ(copy.channel, info.channel);
        EXPECT_EQ(copy.analystic, info.analystic);
    }
    // The bytes know their type, so reading them as another one throws. No bytes at all give a
    // default object, as does a copy mode other than 0 and 1.
    EXPECT_THROW(ToObject<TerrainSetting>(bytes), std::bad_cast);
    EXPECT_TRUE(ToObject<AnalysticEventInfo>({}).analystic.empty());
    EXPECT_TRUE(DeepCopy(info, 2).analystic.empty());
}

TEST(Lists, AreSearchedAndChanged) {
    using Words = std::vector<std::string>;
    Words list{"a", "b", "c"};
    // Without wrapping, Next stays on the last element, so the second letter is c.
    EXPECT_EQ(Next(list, "c", true) + Next(list, "c", false) + Previous(list, "a", true) +
                  Previous(list, "b", true),
              "acca");
    MoveLastOrAdd(list, "a");
    EXPECT_EQ(list, (Words{"b", "c", "a"}));
    Words twice{"a", "b", "a", "c", "b", "a"};
    // It must be the last b that goes: removing the first would leave a, c, b after ClearSame.
    RemoveBack(twice, "b");
    ClearSame(twice);
    EXPECT_EQ(twice, (Words{"a", "b", "c"}));
    EXPECT_EQ(Comparision<std::string>({"a", "b"}, {"b", "c"}),
              (std::array<Words, 3>{Words{"a"}, Words{"b"}, Words{"c"}}));
    // The same three groups as above, in reverse order: only in the second, in both, only in the
    // first.
    EXPECT_EQ(Tools::CompareList<std::string>({"a", "b"}, {"b", "c"}),
              (std::array<Words, 3>{Words{"c"}, Words{"b"}, Words{"a"}}));
    EXPECT_EQ(Tools::OffectArray<std::string>({"a", "b", "c", "d"}, 1), (Words{"d", "a", "b", "c"}));
    EXPECT_EQ(Tools::OffectArray<std::string>({"a", "b", "c", "d"}, -1), (Words{"b", "c", "d", "a"}));
    // An index outside the list is moved to the nearest end; the list is b, c, a by now.
    EXPECT_EQ(Tools::TryGet(list, -1) + Tools::TryGet(list, 1) + Tools::TryGet(list, 9), "bca");
    EXPECT_EQ(Tools::TryGet(Words(), -1), "");
    // One element of each list in turn, passing over those that have run out.
    EXPECT_EQ(Tools::CrossShuffle<std::string>({{"a", "b", "c"}, {}, {"x"}}), (Words{"a", "x", "b", "c"}));

    std::vector<std::pair<int, int>> pairs{{3, 0}, {7, 1}, {7, 2}, {1, 3}, {1, 4}};
    auto byFirst = [](auto& a, auto& b) { return a.first - b.first; };
    EXPECT_EQ(Max(pairs, byFirst).second, 1);  // of equal ones the earliest
    EXPECT_EQ(Min(pairs, byFirst).second, 3);
    // Only the first three pairs are looked at, so the smaller 1 at index 3 does not win.
    EXPECT_EQ(Min(pairs, 3, byFirst).second, 0);
    EXPECT_EQ(Max(
                  pairs, [](auto& pair) { return pair.first < 5; }, byFirst)
                  .second,
              0);
    EXPECT_EQ(Max(std::vector<int>()), 0);
}

TEST(Tools, TakeNumbersApart) {
    struct {
        // The position counts digits from the right, starting at 1, and the offset tells how many
        // to take from there: in 16001 the fifth and fourth digits are 1 and 6.
        int id, pos, offset, result;
    } fields[] = {{16001, 5, 2, 16}, {23015, 5, 2, 23}, {12345, 2, 2, 45}, {12345, 3, 1, 3}, {7, 5, 0, 0}};
    for (auto& one : fields) EXPECT_EQ(Tools::SpiteID(one.id, one.pos, one.offset), one.result) << one.id;
    int d, h, m, s;
    Tools::Float2Time(3725.9f, h, m, s);
    EXPECT_EQ((std::array{h, m, s}), (std::array{1, 2, 5}));
    Tools::Float2Time(90000, d, h, m, s);
    EXPECT_EQ((std::array{d, h, m, s}), (std::array{1, 1, 0, 0}));
    // Bits 1 and 4 make 2 + 16 = 18, and 40 lies beyond the 32 bits.
    EXPECT_EQ(Tools::GetChannelBit("1|4|40", 32), 18);
    EXPECT_THROW(Tools::GetChannelBit("1|x", 32), std::invalid_argument);
    // Counts characters, not bytes, and rounds up: 4 * 0.3 = 1.2 becomes 2.
    EXPECT_EQ(Tools::StringLerp("一二三四", 0.3f), "一二");
    EXPECT_TRUE(Tools::HasChinese("a龥") && !Tools::HasChinese("é…かな"));
    // Each result takes one decimal digit: 2, 3 and, for the negative number, 0.
    EXPECT_EQ(ToUpperInt(2.0f) * 100 + ToUpperInt(2.1f) * 10 + ToUpperInt(-1.5f), 230);
    EXPECT_EQ(ExtendUtil::Clamp(15, 10, 0) + Spite(5, 0, 10) + Spite(4, 0, 10), 20);
    // Only screens wider than 16:9 shrink: (1920 / 1080) / (2400 / 1080) = 0.8.
    for (auto [width, height, scale] :
         {std::tuple{1920, 1080, 1.0f}, {1024, 768, 1.0f}, {2400, 1080, 0.8f}}) {
        Screen::SetSize(width, height);
        EXPECT_FLOAT_EQ(Tools::GetScreenScale().x, scale);
    }
}

TEST(Chance, PicksByWeightAndAlwaysSomething) {
    Random::Seed(5);
    std::vector<float> weights{0, 1, 0, 3, 0};
    int counts[5] = {};
    for (int i = 0; i < 20000; i++) counts[RandomHelper::RandomWeight(weights)]++;
    EXPECT_EQ(counts[0] + counts[2] + counts[4], 0);
    // 3 of a total weight of 4. The tolerance is about six standard deviations at 20000 draws.
    EXPECT_NEAR(counts[3] / 20000.0, 0.75, 0.02);
    EXPECT_EQ(RandomHelper::RandomWeight(std::vector<float>{0, 0}), -1);
    // So narrow that every other draw hits the very end.
    std::vector<float> narrow{std::numeric_limits<float>::denorm_min(), 0};
    // The entry at the end weighs nothing, so a draw landing there must still give index 0.
    for (int i = 0; i < 1000; i++) ASSERT_EQ(RandomHelper::RandomWeight(narrow), 0);

    // Asking for more than there is returns each index once.
    EXPECT_EQ(RandomHelper::RandomSeveralWeight({1, 1, 1}, 5), (std::vector{0, 1, 2}));
    auto several = RandomHelper::RandomSeveralWeight(weights, 3);  // only two weigh anything
    std::sort(several.begin(), several.end());
    EXPECT_EQ(several, (std::vector{1, 3}));

    std::vector<int> list{0, 1, 2, 3, 4, 5};
    EXPECT_EQ(RandomHelper::Random(list, 6), list);
    auto some = RandomHelper::Random(list, 3, [](int i) { return i % 2 == 0; });
    EXPECT_EQ(some, (std::vector{0, 2, 4}));
    for (int round = 0; round < 50; round++) {
        auto mixed = list;
        RandomHelper::Shuffle(mixed);
        // Shuffle leaves no element in its old place.
        for (int i = 0; i < 6; i++) ASSERT_NE(mixed[i], i);
    }
}

TEST(Match, MembersLearnOfEachOther) {
    struct Half : Object, IMatch {
        std::vector<size_t> told;
        void OnMatchSuccess(const std::vector<Ref<IMatch>>& targets) override {
            told.push_back(targets.size());
        }
        bool CanMatch(const Ref<IMatch>&) override { return true; }
    };
    auto a = New<Half>(), b = New<Half>(), c = New<Half>();
    for (auto& half : {a, b, c}) Match::GetMatch("seal", "Battle")->TryAddToStore(Ref<IMatch>(half.Get()));
    // a hears of b first and of c later, one each time, while c joins two at once.
    EXPECT_EQ(a->told, (std::vector<size_t>{1, 1}));
    EXPECT_EQ(c->told, (std::vector<size_t>{2}));
    auto store = Match::GetMatch("seal");
    EXPECT_TRUE(store->CanMatch({Ref<IMatch>(a.Get()), Ref<IMatch>(c.Get())}));
    Match::ClearTag("Menu");
    EXPECT_EQ(Match::GetMatch("seal"), store);
    for (auto& half : {a, b, c}) store->RemoveMatch(Ref<IMatch>(half.Get()));
    // Removing the last member drops the store, so the same name then gets a new one.
    EXPECT_FALSE(Match::GetMatch("seal") == store);
    Match::ClearAll();
}
