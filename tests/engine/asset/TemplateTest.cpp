/*
 * Writes small JSON assets into a test folder, loads them through Assets and Scenes, and compares
 * the objects that come out and the errors logged on the way with what the text should give. The
 * fixture registers the classes and makes the folder an asset root before a test runs, and clears
 * world, assets and scenes after it. What the listener gathers in the fault list is shared by the
 * whole test, so a test either expects the list to stay empty or compares its entries. The last
 * two tests need no fixture and call the reader of authored files and the formula evaluator
 * directly.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "../../TestFolder.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Authored.h"
#include "engine/asset/Formula.h"
#include "engine/asset/Scenes.h"
#include "engine/asset/Template.h"
#include "engine/object/Log.h"

using namespace Engine;

namespace {

// Has a field of each kind that the JSON below fills: a fraction, a whole number, a reference to
// an object and a list of references to components. A path in "others" must lead to an object that
// has a Lamp, while "flame" takes a plain object. Tests rely on the default range of 1 where a
// file leaves it out.
struct Lamp : Component {
    LAMPLIT_OBJECT(Lamp, (Component), range, count, flame, others)
    float range = 1;
    int count = 0;
    Ref<SceneObject> flame;
    std::vector<Ref<Lamp>> others;
};

struct TemplateTest : testing::Test {
    const TestFolder folder;
    std::vector<std::string> faults;
    // Declared after the list it writes into, so it is built later and destroyed earlier than that
    // list.
    LogListener listener = LogListener::ErrorsInto(faults);

    // The classes have to be known before a template is read, since a component name that isn't
    // registered is reported as a fault.
    void SetUp() override {
        Classes::Add<Transform>();
        Classes::Add<Lamp>();
        AddAssetClasses();
        Assets::AddRoot(folder);
    }
    void TearDown() override {
        World::Clear();
        Assets::Clear();
        Scenes::Clear();
    }
    void Write(const char* name, const char* text) { folder.Write(name, text); }
};

}  // namespace

// With size 4 in place of 2, the inherited formula gives 4 * 3 = 12 for the range and "$size"
// gives 4 for the height of the flame. The child "Flame" changes the inherited one, while "Cap" is
// new, so there are two children and not three. The list "others" replaces the inherited list
// instead of adding to it: three entries, the last of which, ".", is the object's own Lamp.
TEST_F(TemplateTest, StandsOnAnotherAndSaysMore) {
    Write("Lantern.prefab", R"({
      "name": "Lantern", "parameters": {"size": 2},
      "Lamp": {"range": "=size * 3", "flame": "Flame", "others": ["Flame"]},
      "children": [{"name": "Flame", "position": [0, "$size", 0], "Lamp": {}}]
    })");
    Write("Tall.prefab", R"({
      "template": "Lantern.prefab", "with": {"size": 4}, "name": "Tall",
      "Lamp": {"others": ["/Flame", "/Cap", "."]},
      "children": [{"name": "Flame", "active": false}, {"name": "Cap", "Lamp": {"range": 9}}]
    })");
    SceneObject& tall = Assets::Get<Template>("Tall.prefab")->Instantiate();
    EXPECT_EQ(tall.name, "Tall(Clone)");
    EXPECT_EQ(tall.children().size(), 2u);
    auto lamp = tall.GetComponent<Lamp>();
    EXPECT_EQ(lamp->range, 12);
    EXPECT_EQ(lamp->flame->name, "Flame");
    EXPECT_FALSE(lamp->flame->activeSelf());
    EXPECT_EQ(lamp->flame->transform().localPosition().y, 4);
    ASSERT_EQ(lamp->others.size(), 3u);
    EXPECT_EQ(lamp->others[1]->range, 9);
    EXPECT_EQ(lamp->others[2], lamp);
    // The message after << is evaluated only when the check fails, so faults[0] isn't touched
    // while the list is empty.
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(TemplateTest, FaultsAreNamedAndTheRestStands) {
    Write("Post.prefab", R"({"parameters": {"range": 2, "cap": "Cap"},
      "name": "Post", "Lamp": {"range": "$range",
        "flame": "$cap"},
      "children": [{"name": "Cap"}]})");
    // Contains itself twice, which would go on without end if the reader didn't notice; one fault
    // is expected for each of the two places.
    Write("Row.prefab", R"({"name": "Row", "children": [
      {"template": "Row.prefab", "name": "Left"},
      {"template": "Row.prefab", "name": "Right"}]})");
    Write("Torn.prefab", "{\"name\": ");
    const struct {
        const char* says;  // from the second line on
        // In the order they are logged. Those that begin with a colon get "Broken.prefab" put
        // before them when compared; the others are complete.
        std::vector<std::string> faults;
        // How many direct children stand in spite of the faults. A child whose template is missing
        // still counts. Where "Cap" comes twice on top of Post.prefab, the first changes the
        // inherited child, the second is refused and "Hat" is added, which makes 2.
        size_t children = 0;
    } cases[] = {
        {R"("Lamp": {"range": "wide"})", {":2 (Lamp/range): expected a number"}},
        {R"("Lamp": {"count": 99999999999})",
         {":2 (Lamp/count): 99999999999 doesn't fit: this number goes from -2147483648 to 2147483647"}},
        {R"("Lmap": {})", {":2 (Lmap): there is no component of this name"}},
        {R"("Lamp": {
              "flame": "Nowhere"})",
         {":3 (Lamp/flame): there is nothing of this kind at \"Nowhere\""}},
        {R"("children": [{"template": "Missing.prefab"}, {"name": "Here"}])",
         {"there is no asset Missing.prefab", ":2 (children/0): no such template"},
         2},
        {R"("parameters": {"size": 2}, "scale": "=size",
            "position": [0, "=sise / 2", 0],
            "children": [{"name": "$size"}, {"name": "$nmae"}])",
         {
             ":3 (position/1): \"sise / 2\": unknown name sise",
             ":4 (children/1/name): unknown parameter $nmae",
         },
         2},
        {R"("children": [{"template": "Post.prefab",
              "with": {"rnage": 3}}])",
         {":3 (children/0/with/rnage): Post.prefab has no such parameter"},
         1},
        {R"("children": [
              {"template": "Post.prefab", "with": {"range": "far", "cap": "Hat"}}])",
         {"Post.prefab:2 (Lamp/range), used at Broken.prefab:3 (children/0/with): expected a number",
          "Post.prefab:3 (Lamp/flame), used at Broken.prefab:3 (children/0/with): there is nothing of this "
          "kind at \"Hat\""},
         1},
        {R"("template": "Post.prefab", "children": [
              {"name": "Cap", "active": false},
              {"name": "Cap", "static": true},
              {"name": "Hat"}])",
         {":4 (children/1): another one has this name already"},
         2},
        {R"("template": "Post.prefab",
            "children": [{"template": "Row.prefab", "name": "Cap"}])",
         {":3 (children/0): another one has this name already"},
         1},
        {R"("children": [{"template": "Row.prefab"}])",
         {"Row.prefab:2 (children/0): this template stands on itself",
          "Row.prefab:3 (children/1): this template stands on itself"},
         1},
    };
    for (auto& [says, expected, children] : cases) {
        // The expected list covers a single case, so what the case before has logged must go
        // first.
        faults.clear();
        Write("Broken.prefab", ("{\"name\": \"Broken\",\n" + std::string(says) + "}").c_str());
        SceneObject& object = Assets::Get<Template>("Broken.prefab")->Instantiate();
        EXPECT_EQ(object.name, "Broken(Clone)");
        EXPECT_EQ(object.children().size(), children) << says;
        // Has to stop the test on a mismatch, because the loop below uses the same index for both
        // lists.
        ASSERT_EQ(faults.size(), expected.size()) << says << (faults.empty() ? "" : faults[0]);
        for (size_t i = 0; i < faults.size(); i++)
            EXPECT_EQ(faults[i], (expected[i][0] == ':' ? "Broken.prefab" : "") + expected[i]);
        // The next case writes other text under the same name, and without this Get could give it
        // the template already loaded.
        Assets::Clear();
    }
    EXPECT_FALSE(Assets::Get<Template>("Torn.prefab"));
}

// Two children of one file may share a name when both come from a template. A file that builds on
// it and says "One" reaches the first of them: Street moves that one from 1 to 3, while the second
// stays at 2 with its range of 5.
TEST_F(TemplateTest, ACopiedChildStandsBesideTheFirst) {
    Write("Lantern.prefab", R"({"name": "Lantern", "children": [{"name": "Flame", "Lamp": {}}]})");
    Write("Row.prefab", R"({"children": [
      {"template": "Lantern.prefab", "name": "One", "position": [1, 0, 0]},
      {"template": "Lantern.prefab", "name": "One", "position": [2, 0, 0],
       "children": [{"name": "Flame", "Lamp": {"range": 5}}]}]})");
    Write("Street.prefab", R"({"template": "Row.prefab", "children": [
      {"name": "One", "position": [3, 0, 0]}]})");
    // Lists x and range in the order of the children, so the comparisons also check that the order
    // is kept.
    auto placed = [](const char* address) {
        std::vector<std::pair<float, float>> lamps;  // where, and how far they shine
        for (auto& one : Assets::Get<Template>(address)->Instantiate().children())
            lamps.emplace_back(one->transform().localPosition().x,
                               one->GetComponentInChildren<Lamp>()->range);
        return lamps;
    };
    using Lamps = std::vector<std::pair<float, float>>;
    EXPECT_EQ(placed("Row.prefab"), (Lamps{{1, 1}, {2, 5}}));
    EXPECT_EQ(placed("Street.prefab"), (Lamps{{3, 1}, {2, 5}}));
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(TemplateTest, OfTwinsTheFirstIsLostAndTold) {
    auto text = std::make_shared<const std::string>(R"({"name": "Bench", "a": [{"size": 1}, {"size": 2}],
      "size": 3,
      "size": 4})");
    Reader("Bench.prefab", text).TellTwins();
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_EQ(faults[0].find("Bench.prefab:3: there is another \"size\""), 0u) << faults[0];
}

// Load doesn't call back by itself, not even for a missing file; the answers come from the two
// FinishLoads. The missing file answers with no result, so the string grows from "none " over "A"
// to " court".
TEST_F(TemplateTest, LoadsAnswerLaterInOrderAndOnFailure) {
    Write("a.txt", "A");
    // Gate refers to an object listed after it, so references can't be resolved until the whole
    // scene has its objects.
    Write("Scenes/Court.scene", R"({"objects": [{"name": "Gate", "Lamp": {"others": ["/Wall/Stone"]}},
                                                {"name": "Wall", "children": [{"name": "Stone", "Lamp": {}}]}]})");
    std::string order;
    Assets::Load("missing.txt",
                 [&](auto& handle) { order += handle->template Result<TextAsset>() ? "?" : "none "; });
    Assets::Load("a.txt", [&](auto& handle) { order += handle->template Result<TextAsset>()->text; });
    Scenes::Load("Court", false, [&](bool loaded) { order += loaded ? " court" : "?"; });
    EXPECT_EQ(order, "");
    Assets::FinishLoads(true);
    Scenes::FinishLoads();
    EXPECT_EQ(order, "none A court");
    EXPECT_EQ(World::scenes().size(), 1u) << "nothing stands beside a scene that replaces all others";
    EXPECT_EQ(World::Find("Gate")->GetComponent<Lamp>()->others[0]->sceneObject().Path(), "Wall/Stone");
    // The handles were handed to the callbacks and the test has kept none, so nothing may stay
    // loaded.
    Assets::ReleaseUnused();
    EXPECT_EQ(Assets::loaded(), 0);
}

TEST_F(TemplateTest, ASceneComesToAPlayedOneInSteps) {
    std::string lamps = R"({"name": "Lamp", "Lamp": {"range": 7}})";
    for (int i = 1; i < 100; i++) lamps += R"(,{"name": "Lamp", "Lamp": {"range": 7}})";
    Write("Street.prefab", (R"({"children": [)" + lamps + "]}").c_str());
    Write("Scenes/Village.scene", R"({"objects": [{"name": "Street", "template": "Street.prefab"},
        {"name": "Last", "Lamp": {"flame": "/Street/Lamp"}}]})");
    auto& played = World::activeScene();
    int frames = 0;
    // Adds the scene and counts the frames until its callback comes. The limit of 1000 ends the
    // loop if it doesn't. Removing the scene at the end lets the next call start from the same
    // state.
    auto finish = [&](int steps) {
        bool stands = false;
        Scenes::Load("Village", true, [&](bool loaded) { stands = loaded; });
        for (frames = 0; !stands && frames < 1000; frames++) {
            EXPECT_FALSE(World::Find("Last")) << "it comes when what is before it stands";
            Scenes::FinishLoads(steps);
            // Adding a scene beside the played one must not change which scene is active.
            EXPECT_EQ(&World::activeScene(), &played);
        }
        EXPECT_EQ(World::Find("Street")->GetComponentsInChildren<Lamp>().size(), 100u);
        EXPECT_EQ(World::Find("Last")->GetComponent<Lamp>()->flame->name, "Lamp");
        World::RemoveScene("Village");
    };
    finish(1);
    EXPECT_GT(frames, 10);
    int single = frames;
    finish(4);
    // The division drops the remainder, hence the tolerance: 41 single steps give 10, and 9 to 11
    // frames pass.
    EXPECT_NEAR(frames, single / 4, 1) << "a frame that is as long as four does the work of four";
    // When nobody watches, the load isn't spread out and one call finishes it. The function is
    // static, so it is set back below before the load is interrupted midway.
    Scenes::isWatched = [] { return false; };
    finish(1);
    EXPECT_EQ(frames, 1);
    Scenes::isWatched = [] { return true; };

    // Removing the scene during its load answers the callback with false, which sets the flag.
    // Clearing Scenes drops the load without an answer.
    for (bool sceneGoes : {false, true}) {  // in the middle of it
        bool answered = false;
        Scenes::Load("Village", true, [&](bool loaded) { answered = !loaded; });
        for (int i = 0; i < 3; i++) Scenes::FinishLoads();
        if (sceneGoes) World::RemoveScene("Village");
        if (!sceneGoes) Scenes::Clear();
        Scenes::FinishLoads();
        EXPECT_EQ(answered, sceneGoes);
        World::RemoveScene("Village");
    }
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST(Authored, FaultsNameFileLineAndCause) {
    const TestFolder folder;
    // The first byte can't begin a character in UTF-8, so these two bytes are invalid wherever
    // they stand.
    const std::string gbk = "\xBD\xA3", other = "is in another encoding; save the file as UTF-8";
    const std::pair<std::string, std::string> cases[] = {
        {"\xEF\xBB\xBF{\r\n\"a\": 1} // " + gbk, ""},
        {"{\n\"a\": \"" + gbk + "\"}", "line 2 " + other},
        {"\xFF\xFE{\0\n", "line 1 " + other},
        {"{ // " + gbk + "\n\"a\": 1\n\"b\": 2}", "at line 3, column 3"},
        {"", "at line 1"},
    };
    for (auto& [text, expected] : cases) {
        folder.Write("Court.prefab", text);
        std::string said;
        try {
            EXPECT_EQ(ReadAuthored(folder / "Court.prefab")["a"], 1);
        } catch (const std::exception& fault) {
            said = fault.what();
            EXPECT_EQ(said.find((folder / "Court.prefab: ").string()), 0u) << said;
        }
        EXPECT_EQ(said.empty(), expected.empty()) << said;
        EXPECT_NE(said.find(expected), said.npos) << said;
    }
}

// With width 6 and true counting as 1, this is -(6 + 2) * 0.5 - 1 / 4 = -4 - 0.25. The wrong ones
// are cut short, name something unknown, divide by 6 - 6 = 0, leave a bracket open or have a
// number left over.
TEST(Formula, Calculates) {
    Json names = {{"width", 6}, {"lit", true}};
    EXPECT_DOUBLE_EQ(Evaluate("-(width + 2) * 0.5 - lit / 4", names), -4.25);
    for (const char* wrong : {"width +", "heigth", "1 / (width - 6)", "(1", "1 2"})
        EXPECT_THROW(Evaluate(wrong, names), std::exception);
}
