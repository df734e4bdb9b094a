#include <gtest/gtest.h>

#include <fstream>

#include "../../TestFolder.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Formula.h"
#include "engine/asset/Scenes.h"
#include "engine/asset/Template.h"
#include "engine/object/Log.h"

using namespace Engine;

namespace {

struct Lamp : Component {
    LAMPLIT_OBJECT(Lamp, (Component), range, flame, others)
    float range = 1;
    Ref<SceneObject> flame;
    std::vector<Ref<Lamp>> others;
};

struct TemplateTest : testing::Test {
    const TestFolder folder;
    std::vector<std::string> faults;
    LogListener listener = LogListener::ErrorsInto(faults);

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
    EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(TemplateTest, FaultsAreNamedAndTheRestStands) {
    Write("Broken.prefab", R"({
      "name": "Broken",
      "Lamp": {"range": "wide",
               "flame": "Nowhere"},
      "Lmap": {},
      "children": [{"template": "Missing.prefab"}, {"name": "Here"}]
    })");
    Write("Torn.prefab", "{\"name\": ");
    SceneObject& object = Assets::Get<Template>("Broken.prefab")->Instantiate();
    EXPECT_EQ(object.children().size(), 2u);
    ASSERT_EQ(faults.size(), 5u);
    EXPECT_EQ(faults[0], "Broken.prefab:3 (Lamp/range): expected a number");
    EXPECT_EQ(faults[1], "Broken.prefab:5 (Lmap): there is no component of this name");
    EXPECT_EQ(faults[4], "Broken.prefab:4 (Lamp/flame): there is nothing of this kind at \"Nowhere\"");
    EXPECT_FALSE(Assets::Get<Template>("Torn.prefab"));
}

TEST_F(TemplateTest, LoadsAnswerLaterInOrderAndOnFailure) {
    Write("a.txt", "A");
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
    auto finish = [&] {
        bool stands = false;
        Scenes::Load("Village", true, [&](bool loaded) { stands = loaded; });
        for (frames = 0; !stands && frames < 1000; frames++) {
            EXPECT_FALSE(World::Find("Last")) << "it comes when what is before it stands";
            Scenes::FinishLoads();
            EXPECT_EQ(&World::activeScene(), &played);
        }
        EXPECT_EQ(World::Find("Street")->GetComponentsInChildren<Lamp>().size(), 100u);
        EXPECT_EQ(World::Find("Last")->GetComponent<Lamp>()->flame->name, "Lamp");
        World::RemoveScene("Village");
    };
    finish();
    EXPECT_GT(frames, 10);
    Scenes::isWatched = [] { return false; };
    finish();
    EXPECT_EQ(frames, 1);
    Scenes::isWatched = [] { return true; };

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

TEST(Formula, Calculates) {
    Json names = {{"width", 6}, {"lit", true}};
    EXPECT_DOUBLE_EQ(Evaluate("-(width + 2) * 0.5 - lit / 4", names), -4.25);
    for (const char* wrong : {"width +", "heigth", "1 / (width - 6)", "(1", "1 2"})
        EXPECT_THROW(Evaluate(wrong, names), std::exception);
}
