/*
 * Checks which effects lie over the picture and with what values, without comparing any pixels.
 * The features come from the RenderData prefab in the content of the checkout; a test switches
 * them by number or through components in the scene, lets a frame pass and reads the list in
 * ScreenEffect::all().
 */
#include "../core/CoreTest.h"
#include "Checkout.h"
#include "engine/asset/Template.h"
#include "engine/render/Camera.h"
#include "framework/kit/KitClasses.h"
#include "framework/kit/RenderFeatures.h"

namespace {

struct RenderFeaturesTest : CoreTest {
    Ref<Camera> camera;
    Ref<RenderData> looks;

    void SetUp() override {
        CoreTest::SetUp();
        AddKitClasses();
        // The prefab isn't written by the test, so the order of its features matters here: the
        // numbers given to SetActive() count on it.
        Assets::AddRoot(InCheckout("content/bundles"));
        camera = SceneObject::Create("Eyes").AddComponent<Camera>();
        looks = Assets::Get<Template>("Effect/RenderData.prefab")->Instantiate().GetComponent<RenderData>();
    }
    // The shaders that lie over the picture, in their order.
    std::string Drawn() {
        // The list and its values are read after a frame, so that changes have taken effect. Each
        // name is cut to begin at its slash, which the shader must therefore have, or substr()
        // throws.
        Frames(1);
        std::string names;
        for (auto* effect : ScreenEffect::all())
            names += effect->shader.substr(effect->shader.find('/')) + " ";
        return names;
    }
    static void Expect(const Vector4& value, const Vector4& expected) {
        EXPECT_FLOAT_EQ(value.x, expected.x);
        EXPECT_FLOAT_EQ(value.y, expected.y);
        EXPECT_FLOAT_EQ(value.z, expected.z);
        EXPECT_FLOAT_EQ(value.w, expected.w);
    }
};

}  // namespace

TEST_F(RenderFeaturesTest, LooksAreSwitchedByNumberAndGlitchesByTheirScene) {
    EXPECT_EQ(Drawn(), "");
    looks->SetActive(0, false);
    looks->SetActive(1, true);
    looks->SetActive(2, true);
    EXPECT_EQ(Drawn(), "/Revival /FakePointLight ");
    for (int feature : {1, 2}) looks->SetActive(feature, false);
    auto& glitch = SceneObject::Create("Volume").AddComponent<GlitchEffect>();
    // The volume alone isn't enough: feature 0, switched off above, has to be on as well.
    EXPECT_EQ(Drawn(), "") << "not in the living world";
    looks->SetActive(0, true);
    EXPECT_EQ(Drawn(), "/HologramBlockPE ");

    glitch.scanLineJitter = 0;
    // Called for its frame and not for its text.
    Drawn();
    Expect(ScreenEffect::all()[0]->values["_Params"], {0.002f, 1, 0, 606.11f});
    glitch.scanLineJitter = glitch.colorDrift = 1;
    Drawn();
    // Both settings at 1 lift the first value by 0.05 to 0.052, bring the second from 1 to 0 and
    // the third from 0 to 0.04; the fourth stays.
    Expect(ScreenEffect::all()[0]->values["_Params"], {0.052f, 0, 0.04f, 606.11f});

    camera->postProcessing = false;
    EXPECT_EQ(Drawn(), "");
    camera->postProcessing = true;
    glitch.enableEffect = false;
    EXPECT_EQ(Drawn(), "");
}

TEST_F(RenderFeaturesTest, AScanGoesFromTheEyeToTheHorizon) {
    auto& scan = camera->sceneObject().AddComponent<ScreenDepthScan>();
    // The value that the shader gets doesn't simply rise with scanValue: it is 0.95 at 0, falls to
    // 0.15 at 0.85 and is 1 at the end.
    for (auto [value, shown] : {std::pair(0.0f, 0.95f), {0.85f, 0.15f}, {1.0f, 1.0f}}) {
        scan.scanValue = value;
        EXPECT_EQ(Drawn(), "/ScreenDepthScan ");
        EXPECT_NEAR(ScreenEffect::all()[0]->values["_ScanValue"].x, shown, 1e-5f);
    }
    scan.enabled(false);
    EXPECT_EQ(Drawn(), "");
}
