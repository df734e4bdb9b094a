/*
 * Tests how objects, sprites and scenes are loaded over several frames, and who is answered when.
 * Requests made before a load is done wait for it; frames are then run and the notes show the
 * order of the answers, including those for things that do not exist. PoolTest adds a Spark that
 * notes leaving and returning to the pool, its prefab on disk, and Taken, which keeps the objects
 * handed out. The last test compares counts over many scene changes to find anything left behind.
 */
#include "CoreTest.h"
#include "engine/ui/Sprite.h"
#include "framework/core/loading/GameScene.h"
#include "framework/core/loading/SpriteLoader.h"

namespace {

class Spark : public Component, public IPoolObject {
    LAMPLIT_OBJECT(Spark, (Component))

public:
    void OnGetObjectFromPool() override { Note("out"); }
    void ReturnToPool() override { Note("back"); }
};

// Atlases without a texture behind them.
class Album : public Asset {
public:
    // A sprite carries the name it was asked by as its address, so a note can tell which icon
    // came; "missing" stands for a name the atlas lacks.
    Pin<Asset> Part(const std::string& name) override {
        if (name == "missing") return {};
        auto sprite = New<Sprite>();
        sprite->address = name;
        return sprite;
    }
};

struct PoolTest : CoreTest {
    void SetUp() override {
        CoreTest::SetUp();
        Classes::Add<Spark>();
        Write("Spark.prefab", R"({"name": "Spark", "Spark": {}})");
    }
    ObjectPool::Answer Taken(std::string name) {
        return [this, name](const Ref<SceneObject>& object) {
            Note(name + (object ? "" : "-none"));
            if (object) taken.push_back(object);
        };
    }
    std::vector<Ref<SceneObject>> taken;
};

}  // namespace

TEST_F(PoolTest, WaitingRequestsAreServedBeforeTheOneThatCreated) {
    auto pool = ObjectPool::GetPool("Spark.prefab", nullptr);
    for (auto name : {"a", "b", "c"}) pool->GetObject(nullptr, Taken(name));
    EXPECT_EQ(Told(), "");
    Frames(1);
    EXPECT_EQ(Told(), "a out");  // b began the next creation, c waits again
    Frames(2);
    EXPECT_EQ(Told(), "b out c out");

    auto spark = taken[0]->GetComponent<Spark>();
    ObjectPool::ReturnToPool(spark.Get());
    EXPECT_EQ(Told(), "back");
    EXPECT_FALSE(taken[0]->activeSelf());
    EXPECT_EQ(taken[0]->Path(), "GamePlay/PoolRoot/Spark(Clone)");
    auto& hand = SceneObject::Create("hand");
    hand.transform().position({1, 2, 3});
    pool->GetObject(hand.transform(), Taken("d"));
    EXPECT_EQ(Told(), "d out");  // at once, the caller first
    EXPECT_EQ(taken[3], taken[0]);
    EXPECT_EQ(taken[3]->transform().position(), (Vector3{1, 2, 3}));
    // The single object is out again, and this call creates none, so it comes back empty.
    EXPECT_FALSE(pool->GetObjectSync());
}

TEST_F(PoolTest, AMissingTemplateAnswersEverybodyAndLocksNothing) {
    auto pool = ObjectPool::GetPool("Nothing.prefab", nullptr);
    for (auto name : {"a", "b"}) pool->GetObject(nullptr, Taken(name));
    int ready = 0;
    // Filling cannot succeed either, but the callback still comes, once, so nobody waits for ever.
    pool->SetDefaultCountCallBack(2, [&] { ready++; });
    Frames(5);
    EXPECT_EQ(Told(), "a-none b-none");
    EXPECT_EQ(ready, 1);
    // The failure is not remembered: with the file in place, the next request loads it. This
    // prefab has no Spark, so no out is noted.
    Write("Nothing.prefab", R"({"name": "Something"})");
    pool->GetObject(nullptr, Taken("c"));
    Frames(1);
    EXPECT_EQ(Told(), "c");
}

TEST_F(PoolTest, FillsAheadAndForgetsWhatWasDestroyed) {
    auto pool = ObjectPool::Cache("Spark.prefab", 2);
    // The counts are not added up: 2 and then 3 make 3 objects, not 5.
    ObjectPool::Cache("Spark.prefab", 3);  // as the next level does
    ObjectPool::OnSceneChanged();          // while they are on their way
    EXPECT_EQ(ObjectPool::GetPool("Spark.prefab", nullptr), pool);
    Frames(3);
    EXPECT_EQ(pool->GetActivePoolCount(), 3);
    auto spark = pool->GetObjectSync<Spark>();
    EXPECT_TRUE(spark->isActiveAndEnabled());
    EXPECT_EQ(Told(), "out");
    ObjectPool::ReturnToPool(Ref(spark->sceneObject()));  // by its object: not told
    EXPECT_EQ(Told(), "");
    pool->AddNewToPoolFromOutside(SceneObject::Create("stranger"));
    EXPECT_EQ(pool->GetActivePoolCount(), 4);

    World::Destroy(spark->sceneObject());
    EXPECT_EQ(pool->GetActivePoolCount(), 3);
    // Of the three made, one was destroyed, and the stranger makes it three again. The pool stays
    // until its last object is taken and destroyed.
    for (int i = 0; i < 3; i++) {
        EXPECT_EQ(ObjectPool::pools(), 1);
        AssetLoad::Destroy(*pool->GetObjectSync());
    }
    EXPECT_EQ(ObjectPool::pools(), 0);
}

TEST_F(PoolTest, IconsOfAnAtlasShareItsLoad) {
    Write("Config/googlePlay/Icon.txt", R"([{"k":"sword","a":"Weapons"},{"k":"axe","a":"Weapons"},
        {"k":"missing","a":"Weapons"},{"k":"coin","a":"UiCommon"},{"k":"lost","a":"NoAtlas"}])");
    Assets::Add("Altas/Weapons.asset", New<Album>());
    Assets::Add("Altas/UiCommon.asset", New<Album>());
    auto process = New<AsyncLoadProcess>();
    SpriteLoader::Init(process);
    EXPECT_FALSE(process->IsDone());
    Frames(1);
    EXPECT_TRUE(process->IsDone());

    auto note = [](const Pin<Sprite>& sprite) { Note(sprite ? sprite->address : "none"); };
    SpriteLoader::LoadIcon("unknown", note);
    EXPECT_EQ(Told(), "none");
    SpriteLoader::LoadIcon(
        "sword",
        [=](auto& sprite) {
            note(sprite);
            SpriteLoader::LoadIcon("axe", note);  // of the same atlas, from inside its answers
        },
        true);
    SpriteLoader::LoadIcon("missing", note);
    SpriteLoader::LoadIcon("axe", note, true);
    SpriteLoader::LoadIcon("lost", note);
    Frames(5);
    // The axe asked for inside the first answer waits its turn behind those already asked for; a
    // name the atlas lacks and an atlas that does not exist both answer none.
    EXPECT_EQ(Told(), "sword none axe none axe");
    SpriteLoader::LoadIcon("sword", note);  // kept, since it began the load
    SpriteLoader::LoadIcon("axe", note);
    EXPECT_EQ(Told(), "sword");
    EXPECT_EQ(faults.size(), 4u);
}

TEST_F(PoolTest, ALoadThatFailsFreesTheScreensAndAnswers) {
    std::string frozen;
    Above::freezeUI = [&](auto& key) { frozen += "+" + key; };
    Above::unFreezeUI = [&](auto& key) { frozen += "-" + key; };
    Write("Scenes/Yard.scene", R"({"objects": []})");
    // There is no such scene, yet the call is made, and IsLoaded tells it that the load failed.
    GameScene::Load("Nowhere", [] { Note(GameScene::IsLoaded("Nowhere") ? "loaded" : "failed"); });
    Frames(2);
    EXPECT_EQ(Told(), "failed");
    for (int i = 0; i < 2; i++) {  // the second time it is there already
        GameScene::LoadAdditive("Yard", [&] { Note("yard" + frozen); });
        // Emptied after the load is asked for, so at the end it holds what the second round's
        // frames did, which is nothing.
        frozen.clear();
        Frames(2);
    }
    EXPECT_EQ(Told(), "yard yard");
    EXPECT_EQ(frozen, "");

    auto yards = [] {
        return std::count_if(World::scenes().begin(), World::scenes().end(),
                             [](auto& scene) { return scene->name == "Yard"; });
    };
    GameScene::UnLoad("Yard", [] { Note("gone"); });
    // Both ask while the unloading is under way: they share one load, so there is one Yard, and
    // one freeze with its unfreeze.
    for (auto who : {"a", "b"}) GameScene::LoadAdditive("Yard", [who] { Note(who); });
    Frames(2);
    EXPECT_EQ(Told(), "gone a b");
    EXPECT_EQ(yards(), 1);
    EXPECT_EQ(frozen, "+LoadScene-LoadScene");

    // One that is added beside a new main scene is there, also when it stood beside the old one.
    Write("Scenes/Village.scene", R"({"objects": []})");
    GameScene::Load("Village");
    // Asked for while Village is still on its way and the Yard beside the old scene is still
    // there; asking again later adds no second one.
    GameScene::LoadAdditive("Yard", [] { Note(GameScene::IsLoaded("Yard") ? "beside" : "lost"); });
    Frames(2);
    GameScene::LoadAdditive("Yard");
    Frames(2);
    EXPECT_EQ(Told(), "beside");
    EXPECT_EQ(yards(), 1);
    Above::freezeUI = Above::unFreezeUI = [](auto&) {};
}

TEST_F(PoolTest, TwentySceneChangesLeaveNothingBehind) {
    Write("Scenes/UIScene.scene", R"({"objects": [{"name": "Menu", "children": [{"name": "Button"}]}]})");
    Write("Scenes/Battle.scene", R"({"objects": [{"name": "Ground"}, {"name": "Monsters"}]})");
    struct Counts {
        int objects, assets, pools, waits, clocks;
        size_t listeners;
        bool operator==(const Counts&) const = default;
    };
    auto count = [] {
        return Counts{World::liveObjects(), Assets::loaded(), ObjectPool::pools(),
                      Async::waiting(),     Clock::running(), EventCenter::listeners()};
    };
    // Taken at the first visit to UIScene; the nine later visits must match it.
    std::optional<Counts> first;
    for (int change = 0; change < 20; change++) {
        GameScene::Load(change % 2 ? "Battle" : "UIScene");
        Frames(2);
        EXPECT_EQ(World::activeScene().name, change % 2 ? "Battle" : "UIScene");
        Assets::ReleaseUnused();
        if (change % 2) continue;
        if (!first) first = count();
        EXPECT_EQ(count(), *first) << change;
        auto& scene = SceneObject::Create("effects").transform();  // ends with the scene
        for (int i = 0; i < 50; i++) AssetLoad::LoadSceneObject<Spark>("Spark.prefab", scene);
        Frames(60);
        // The effects object and its 50 sparks make 51; they must go with the scene, or the next
        // visit counts more.
        EXPECT_EQ(World::liveObjects(), first->objects + 51);
    }
}
