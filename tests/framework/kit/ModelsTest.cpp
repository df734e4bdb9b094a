#include "../core/CoreTest.h"
#include "engine/asset/Template.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "framework/kit/ItemProxy.h"
#include "framework/kit/KitClasses.h"
#include "framework/kit/MySpringBone.h"

struct ModelsTest : CoreTest {
    void SetUp() override {
        CoreTest::SetUp();
        AddKitClasses();
    }
};

TEST_F(ModelsTest, AModelComesWhenItsStandInIsSeen) {
    Write("Tower.prefab", R"({"name": "Tower"})");
    Write("Sign.prefab", R"({"Shape": {"parts": [{"shape": "Box", "size": [1, 1, 1]}]},
        "ItemProxy": {"lodPath": "Tower.prefab"}, "position": [0, 0, -9]})");
    auto& sign = Assets::Get<Template>("Sign.prefab")->Instantiate();
    auto& eyes = SceneObject::Create("Eyes");
    eyes.AddComponent<Camera>();
    // The sign stands at z -9, behind a camera that looks along +z, so nothing may be loaded yet.
    Frames(5);
    EXPECT_EQ(sign.transform().childCount(), 0);
    eyes.transform().eulerAngles({0, 180, 0});
    // Looked at after each frame, because the box has to stay until the model hangs below the
    // sign.
    for (int i = 0; i < 5; i++) {
        Frames(1);
        EXPECT_TRUE(sign.GetComponent<MeshRenderer>() || sign.transform().childCount()) << "nothing is seen";
    }
    ASSERT_EQ(sign.transform().childCount(), 1);
    EXPECT_EQ(sign.transform().Child(0).position(), Vector3(0, 0, -9));
    EXPECT_FALSE(sign.GetComponent<MeshRenderer>());
    EXPECT_FALSE(sign.GetComponent<ItemProxy>());
}

TEST_F(ModelsTest, ASashSwingsBehindAndComesToRest) {
    // Made inactive, so that the bones and limits are set before the component comes to life.
    auto& belt = SceneObject::Create("Belt", nullptr, false);
    auto& sash = belt.AddComponent<MySpringBone>();
    auto& bone = SceneObject::Create("Bone", &belt).transform();
    sash.bones = {bone};
    sash.angleClamp = {5, 90, 90};
    sash.dampness = 3;
    belt.SetActive(true);
    Frames(3, 0.02f);
    EXPECT_EQ(sash.currentTipPos, Vector3(-1, 0, 0));
    belt.transform().position({0, 0.5f, 0});
    Frames(1, 0.02f);
    EXPECT_LT(sash.currentTipPos.y, 0.3f) << "it lags behind";
    // The bone keeps its length of 1 while it swings; only its direction lags.
    EXPECT_NEAR(Vector3::Distance(sash.currentTipPos, belt.transform().position()), 1, 1e-4f);
    // Eight seconds, enough for the tip to settle beside the belt at its new height.
    Frames(400, 0.02f);
    EXPECT_NEAR(Vector3::Distance(sash.currentTipPos, {-1, 0.5f, 0}), 0, 0.01f);

    // 350 degrees are -10. The clamp allows 5 about x, so the bone is brought back to about -5,
    // which reads as 355.
    bone.localEulerAngles({350, 0, 0});
    Frames(1, 0.02f);
    EXPECT_NEAR(bone.localEulerAngles().x, 355, 0.5f);
}
