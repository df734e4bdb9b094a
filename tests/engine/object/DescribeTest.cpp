/*
 * Checks that described types can be read from JSON and written back, and that faults name the
 * place they were met. A Faults listener gathers the logged errors while ReadValue fills an
 * object, so it has to exist before the reading starts. The later tests turn to references,
 * callbacks and events, and ask what each still does once its target is destroyed or freed.
 */
#include <gtest/gtest.h>

#include "engine/object/Callback.h"
#include "engine/object/Fields.h"
#include "engine/object/Log.h"

using namespace Engine;

namespace {

LAMPLIT_DEFINE_ENUM(Grade, Plain, Fine)
enum class Side { Left = 1, Right = 2, Front = 4 };
LAMPLIT_ENUM(Side, Left, Right, Front)
constexpr Side operator|(Side a, Side b) {
    // Values are bits, so Right | Front is 2 | 4 = 6, a number without a name of its own. Grade
    // has no such operator, and a list of its names is refused below.
    return Side(int(a) | int(b));
}

struct Part {
    LAMPLIT_DESCRIBE(Part, (), weight)
    float weight = 1;
};

class Lantern : public Object {
    LAMPLIT_OBJECT(Lantern, (), radius, grade, color, parts, Light)
    void Light() {}
    float radius = 2;
    Grade grade = Grade::Plain;
    Color color;
    std::vector<Part> parts;
};

class Torch : public Lantern {
    LAMPLIT_OBJECT(Torch, (Lantern), radius)
    std::string radius = "wide";  // hides the lantern's
};

struct Faults {
    std::vector<std::string> lines;
    // Must stay below lines: members are built in order, and the listener is handed a reference to
    // the vector.
    LogListener listener = LogListener::ErrorsInto(lines);
};

}  // namespace

TEST(Describe, ReadsAndNamesFaultsWithTheirLine) {
    auto text = std::make_shared<std::string>(R"({  // comments don't move the lines
  "radius": 3.5, "grade": "fine", "color": "#FF0000",
  "parts": [
    {"weight": 2},
    {"weight": "heavy",
     "size": 3}
  ]
})");
    Faults faults;
    Reader reader("court.prefab", text);
    auto lantern = New<Lantern>();
    // The last argument lets the parser skip comments; without it the first line of the text would
    // throw.
    ReadValue(reader, Json::parse(*text, nullptr, true, true), *lantern);
    ASSERT_EQ(faults.lines.size(), 2u);
    EXPECT_EQ(faults.lines[0], "court.prefab:5 (parts/1/weight): expected a number");
    EXPECT_EQ(faults.lines[1], "court.prefab:6 (parts/1/size): no such field");
    // The faulty weight leaves its part at the default 1, and the reading goes on after it.
    EXPECT_EQ(
        WriteValue(*lantern).dump(),
        R"({"radius":3.5,"grade":"Fine","color":[1.0,0.0,0.0,1.0],"parts":[{"weight":2.0},{"weight":1.0}]})");
    ASSERT_EQ(FieldsOf<Lantern>().operations().size(), 1u);
    EXPECT_STREQ(FieldsOf<Lantern>().operations()[0].name, "Light");
}

TEST(Describe, NumbersOfNamedValuesAreThoseThatHaveAName) {
    Faults faults;
    Reader reader("door", nullptr);
    auto grade = Grade::Fine;
    // Grade knows 0 and 1, so 2, -1 and a list each log one fault and leave the value alone.
    for (auto wrong : {Json(2), Json(-1), Json{"Plain", "Fine"}}) ReadValue(reader, wrong, grade);
    EXPECT_EQ(grade, Grade::Fine);
    auto sides = Side::Left;
    // 8 is none of the bits 1, 2 and 4: the fourth fault.
    ReadValue(reader, 8, sides);
    EXPECT_EQ(sides, Side::Left);
    EXPECT_EQ(faults.lines.size(), 4u);
    ReadValue(reader, 0, grade);
    EXPECT_EQ(grade, Grade::Plain);
    for (auto both : {Json(6), Json{"Right", "Front"}}) {
        // Set back each time, or the second form could pass on the first one's result.
        sides = Side::Left;
        ReadValue(reader, both, sides);
        EXPECT_EQ(int(sides), 6);
    }
    EXPECT_EQ(faults.lines.size(), 4u);
}

TEST(Describe, ADerivedClassHidesWhatItNamesAnew) {
    auto torch = New<Torch>();
    // Writes the hidden float, which must not show up below.
    torch->Lantern::radius = 7;
    EXPECT_EQ(FieldsOf<Torch>().Show(torch.Get()),
              Json::parse(R"({"grade":"Plain","color":null,"parts":[],"radius":"wide"})"));
    ASSERT_EQ(FieldsOf<Torch>().own().size(), 1u);
    EXPECT_STREQ(FieldsOf<Torch>().own()[0].name, "radius");
}

namespace {
struct Puppet : Object {
    explicit Puppet(int& alive) : alive(alive) { alive++; }
    ~Puppet() override { alive--; }
    // Marks without freeing, so the tests can tell a destroyed object from one whose memory is
    // gone.
    void Break() { MarkDestroyed(); }
    void Count() { count++; }
    int& alive;
    int count = 0;
    Event<> broken;
};
}  // namespace

TEST(Object, ReferencesOutliveTheirTarget) {
    int alive = 0;
    Ref<Puppet> ref, other;
    {
        auto puppet = New<Puppet>(alive);
        ref = puppet;
        other = ref;
        EXPECT_TRUE(ref);
        Callback<> callback(puppet.Get(), &Puppet::Count);
        EXPECT_EQ(callback, Callback<>(puppet.Get(), &Puppet::Count));
        puppet->Break();
        EXPECT_FALSE(ref);
        EXPECT_THROW(ref->Count(), AbsentObject);
        callback();
        EXPECT_EQ(puppet->count, 1) << "destroyed, but its memory stands";
        Event<> heard;
        heard.Add(callback);
        heard();
        EXPECT_EQ(puppet->count, 1) << "destroyed, it hears no event";
        // The puppet now holds a callback to itself. Had that callback a share in its life, alive
        // would stay 1.
        puppet->broken.Add(callback);
        puppet = nullptr;
        EXPECT_EQ(alive, 0) << "the object kept a call of itself";
        // The target's memory is gone by now; the call has to do nothing.
        callback();
    }
    EXPECT_TRUE(ref == nullptr);
    EXPECT_TRUE(ref == other);
}

TEST(Event, OfEqualListenersTheLatestLeaves) {
    std::string heard;
    Callback<> a([&] { heard += "a"; }), b([&] { heard += "b"; });
    Event<> event;
    for (auto& one : {a, b, a}) event.Add(one);
    // Takes the later a out of a, b, a, which leaves "ab". The next removal leaves b alone, and
    // the one after finds nothing and does no harm.
    event.Remove(a);
    event();
    EXPECT_EQ(heard, "ab");
    event.Remove(a);
    event.Remove(a);
    event();
    EXPECT_EQ(heard, "abb");
}
