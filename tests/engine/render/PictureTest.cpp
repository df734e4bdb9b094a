// What the player sees, read back from the window: on a display of its own where there is none.

#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

#include "../../TestFolder.h"
#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/input/Window.h"
#include "engine/object/Layers.h"
#include "engine/object/Log.h"
#include "engine/object/World.h"
#include "engine/platform/Screen.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugLines.h"
#include "engine/render/Joined.h"
#include "engine/render/Lamp.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/ScreenEffect.h"
#include "engine/render/paint/PaintedTexture.h"
#include "engine/render/shape/Cloths.h"
#include "engine/render/shape/MeshBuilder.h"
#include "engine/time/Time.h"

using namespace Engine;

// The window's and the card's libraries never give back all they took.
extern "C" const char* __asan_default_options() {
    return "detect_leaks=0";
}

namespace {

constexpr int width = 320, height = 180;

class Display : public testing::Environment {
public:
    void SetUp() override {
        Classes::Add<Transform>();
        AddAssetClasses();
        AddRenderClasses();
        Layers::Name(0, "Default");
        Layers::Name(1, "Hands");
        Assets::AddRoot(InCheckout("content/bundles"));
        Screen::SetSize(width, height);
        setenv("MESA_SHADER_CACHE_DIR", shaders.c_str(), 1);  // as on a player's first start
        if (!getenv("DISPLAY")) StartServer();
        open = Window::Open("pictures", width, height) && Renderer::Open();
    }
    void TearDown() override {
        Assets::Clear();
        Renderer::Close();
        Window::Close();
        if (server > 0) kill(server, SIGTERM), waitpid(server, nullptr, 0);
    }
    static inline bool open = false;

private:
    void StartServer() {
        int number[2];
        if (pipe(number) != 0) return;
        server = fork();
        if (server == 0) {
            std::string out = std::to_string(number[1]);
            int quiet = ::open("/dev/null", O_WRONLY);
            dup2(quiet, STDOUT_FILENO);
            dup2(quiet, STDERR_FILENO);
            prctl(PR_SET_PDEATHSIG, SIGTERM);  // however the tests end
            execlp("Xvfb", "Xvfb", "-displayfd", out.c_str(), "-screen", "0", "640x480x24", nullptr);
            _exit(1);
        }
        close(number[1]);
        std::string name = ":";
        char next;
        while (read(number[0], &next, 1) == 1 && next != '\n') name += next;  // it comes in pieces
        if (name.size() > 1) setenv("DISPLAY", name.c_str(), 1);
        close(number[0]);
    }
    pid_t server = 0;
    TestFolder shaders;
};
const auto* const display = testing::AddGlobalTestEnvironment(new Display);

struct PictureTest : testing::Test {
    void SetUp() override {
        if (!Display::open) GTEST_SKIP() << "there is no display, and no Xvfb to make one";
        Screen::SetSize(width, height);
        auto& air = SceneObject::Create("Air").AddComponent<Atmosphere>();
        air.fogEverywhere = air.fogOnGround = 0;
        eyes = &SceneObject::Create("Eyes").AddComponent<Camera>();
        Renderer::quality(0);
    }
    void TearDown() override {
        Renderer::SetOverlay({});
        World::Clear();
        DebugLines::Clear();
        Time::Reset();
    }

    static Pin<Material> Glowing() {
        auto material = New<Material>();
        material->surface = Surface::Glow;
        return material;
    }
    static MeshRenderer& Box(const Vector3& at, const Vector3& size, const Color& tint,
                             Pin<Material> material = Glowing()) {
        auto mesh = New<Mesh>();
        MeshBuilder(*mesh).Use("", {});
        MeshBuilder builder(*mesh);
        builder.Use("", {});
        builder.Box({}, size, 0);
        auto& object = SceneObject::Create("Box");
        object.transform().position(at);
        auto& renderer = object.AddComponent<MeshRenderer>();
        renderer.mesh = mesh;
        renderer.material = material;
        renderer.tint = tint;
        renderer.Rebuild();
        return renderer;
    }
    static MeshRenderer& Part(SceneObject& puppet, const Vector3& at, const Color& tint) {
        auto mesh = New<Mesh>();
        MeshBuilder builder(*mesh);
        builder.Use("Materials/Ember.mat", tint);
        builder.Box({}, Vector3::one, 0);
        auto& object = SceneObject::Create("Part", &puppet, false);
        object.transform().position(at);
        auto& renderer = object.AddComponent<MeshRenderer>();
        renderer.mesh = mesh;
        renderer.castsShadow = false;
        object.SetActive(true);
        return renderer;
    }
    // Where in the picture, from 0 to 1, from the top left.
    static Color At(const Pin<Texture>& picture, float x, float y) {
        size_t place = (size_t(y * float(picture->height())) * size_t(picture->width()) +
                        size_t(x * float(picture->width()))) *
                       4;
        auto part = [&](size_t i) { return float(picture->pixels()[place + i]) / 255; };
        return {part(0), part(1), part(2), 1};
    }
    static char Strongest(const Color& c) {
        if (std::max({c.r, c.g, c.b}) < 0.3f) return '-';
        return c.r > 1.5f * std::max(c.g, c.b)   ? 'r'
               : c.g > 1.3f * std::max(c.r, c.b) ? 'g'
               : c.b > 1.3f * std::max(c.r, c.g) ? 'b'
                                                 : '?';
    }
    static char Seen(float x, float y) { return Strongest(At(Renderer::TakePicture(), x, y)); }

    Camera* eyes = nullptr;
};

const Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1};

}  // namespace

TEST_F(PictureTest, APaintingIsTheSameFromOtherCoresAndFromTheCache) {
    TestFolder folder;
    folder.Write("New.paint",
                 R"({"size": [48, 32], "ground": {"ground": "Planks", "seed": 3}, "bumps": 0.8})");
    const char* usual = getenv("XDG_CACHE_HOME");
    const std::string before = usual ? usual : "";
    auto load = [&](const std::string& cache) {
        setenv("XDG_CACHE_HOME", cache.c_str(), 1);
        auto texture = PaintedTexture::Load("New.paint", folder / "New.paint").As<Texture>();
        return std::pair{texture->pixels(), texture->normals->pixels()};
    };
    auto fresh = load(folder / "cache");
    EXPECT_EQ(fresh.first.size(), 48u * 32 * 4);
    EXPECT_EQ(fresh.second.size(), 48u * 32 * 4);
    EXPECT_EQ(fresh, load(folder / "cache"));
    EXPECT_EQ(fresh, load("/proc/none")) << "nothing can be kept there";
    setenv("XDG_CACHE_HOME", before.c_str(), 1);
}

TEST_F(PictureTest, WhatTheDisplayRefusesIsToldAndEndsNothing) {
    std::vector<std::string> told;
    LogListener listener([&](Log::Level, const std::string& line) { told.push_back(line); });
    void* library = dlopen("libX11.so.6", RTLD_LAZY);
    auto open = reinterpret_cast<void* (*)(const char* name)>(dlsym(library, "XOpenDisplay"));
    auto show = reinterpret_cast<int (*)(void*, unsigned long window)>(dlsym(library, "XMapWindow"));
    auto close = reinterpret_cast<int (*)(void*)>(dlsym(library, "XCloseDisplay"));
    void* connection = open(nullptr);
    show(connection, 1);  // nobody's window
    close(connection);
    EXPECT_EQ(told, std::vector<std::string>{"the display refused request 8.0 with error 3"});
}

TEST_F(PictureTest, RightIsRightUpIsUpAndForwardIsAhead) {
    Box({1.5f, 0, 5}, Vector3::one, red);
    Box({-1.5f, 0, 5}, Vector3::one, green);
    Box({0, 1.5f, 5}, Vector3::one, blue);
    Box({0, 0, -5}, Vector3::one * 3, red);  // behind
    auto picture = Renderer::TakePicture();
    EXPECT_EQ(Strongest(At(picture, 0.68f, 0.5f)), 'r');
    EXPECT_EQ(Strongest(At(picture, 0.32f, 0.5f)), 'g');
    EXPECT_EQ(Strongest(At(picture, 0.5f, 0.18f)), 'b');
    EXPECT_NE(Strongest(At(picture, 0.5f, 0.5f)), 'r');

    // Turning right brings what was to the right into the middle; the projection of points says the same.
    eyes->transform().eulerAngles({0, std::atan2(1.5f, 5.0f) * 57.29578f, 0});
    EXPECT_EQ(Seen(0.5f, 0.5f), 'r');
    Vector3 screen = eyes->WorldToScreen({1.5f, 0, 5});
    EXPECT_NEAR(screen.x, width / 2, 1);
    EXPECT_GT(screen.z, 0);
}

TEST_F(PictureTest, PicturesOnCardsAreNotMirrored) {
    std::vector<uint8_t> pixels{255, 0, 0,   255, 0,   255, 0,   255,
                                0,   0, 255, 255, 255, 255, 255, 255};  // red green / blue white
    auto material = Glowing();
    material->texture = Texture::Create(2, 2, pixels);
    material->repeat = false;
    auto mesh = New<Mesh>();
    MeshBuilder builder(*mesh);
    builder.Use("", {});
    builder.Picture({}, 2, 2);
    auto& card = Box({0, 0, 3}, Vector3::one, {}, material);
    card.transform().eulerAngles({0, 180, 0});  // its front towards the eye
    card.mesh = mesh;
    card.Rebuild();
    auto picture = Renderer::TakePicture();
    EXPECT_EQ(Strongest(At(picture, 0.40f, 0.3f)), 'r');
    EXPECT_EQ(Strongest(At(picture, 0.60f, 0.3f)), 'g');
    EXPECT_EQ(Strongest(At(picture, 0.40f, 0.7f)), 'b');
}

TEST_F(PictureTest, AThreadThinnerThanAPixelHasNoGaps) {
    ThreadPart thread;
    thread.tint = green, thread.strength = 1, thread.fades = false;
    thread.radius = 0.01f, thread.length = 12, thread.lean = {0.7f, 0, 0};
    auto mesh = New<Mesh>();
    MeshBuilder builder(*mesh);
    thread.Build(builder);
    auto& hung = Box({0, -6, 10}, Vector3::one, {}, nullptr);
    hung.mesh = mesh;
    hung.Rebuild();
    Box({0, 0, 14}, {40, 40, 1}, red);
    auto picture = Renderer::TakePicture();
    int gaps = 0;
    for (int y = 20; y < height - 20; y++) {
        float most = 0;
        for (int x = 0; x < width; x++)
            most = std::max(most, At(picture, (float(x) + 0.5f) / width, (float(y) + 0.5f) / height).g);
        gaps += most < 0.1f;
    }
    EXPECT_EQ(gaps, 0);
}

TEST_F(PictureTest, ALanternDoesNotLoseItsCordFromAfar) {
    auto mesh = New<Mesh>();
    MeshBuilder builder(*mesh);
    builder.Use("", {});
    builder.Ball({0, -0.3f, 0}, {0.3f, 0.3f, 0.3f}, 24, 16);
    builder.Rod({}, {0, 1, 0}, 0.008f, 0.008f, 5, false);
    auto& lantern = Box({0, -0.5f, 8}, Vector3::one, green);
    lantern.mesh = mesh;
    lantern.Rebuild();
    eyes->fieldOfView = 4;
    EXPECT_EQ(Strongest(At(Renderer::TakePicture(), 0.5f, 0.5f)), 'g');
}

TEST_F(PictureTest, CanvasesLieExactlyOnTheirPixels) {
    auto square = [](Rect r, Color color, OverlayBatch::Blend blend = OverlayBatch::Blend::Normal) {
        OverlayBatch batch;
        batch.blend = blend;
        for (Vector2 p : {Vector2{r.x, r.y},
                          {r.x + r.width, r.y},
                          {r.x + r.width, r.y + r.height},
                          {r.x, r.y + r.height}})
            batch.vertices.push_back({p, {}, color});
        batch.indices = {0, 1, 2, 0, 2, 3};
        return batch;
    };
    auto clipped = square({0, 100, 320, 40}, blue);
    clipped.clip = {50, 110, 10, 10};
    for (bool world : {true, false}) {
        eyes->enabled(world);
        if (world) Box({0, 0, 5}, {20, 20, 1}, green);
        Renderer::SetOverlay({square({10, 20, 4, 3}, red), clipped, square({100, 20, 20, 20}, {0, 0, 0, 1}),
                              square({100, 20, 20, 20}, {1, 0, 0, 0.5f}, OverlayBatch::Blend::Additive)});
        auto picture = Renderer::TakePicture();
        auto pixel = [&](int x, int y) {
            return At(picture, (float(x) + 0.5f) / width, (float(y) + 0.5f) / height);
        };
        char around = world ? 'g' : '-';
        for (auto [x, y, colour] : {std::tuple{10, 20, 'r'},
                                    {13, 22, 'r'},
                                    {9, 20, around},
                                    {14, 22, around},
                                    {10, 19, around},
                                    {13, 23, around},
                                    {50, 110, 'b'},
                                    {59, 119, 'b'},
                                    {49, 110, around},
                                    {60, 119, around},
                                    {50, 109, around},
                                    {59, 120, around}})
            EXPECT_EQ(Strongest(pixel(x, y)), colour) << x << ", " << y << (world ? " over the world" : "");
        EXPECT_NEAR(pixel(110, 30).r, 0.5f, 0.02f);
    }
}

TEST_F(PictureTest, HandsAreDrawnOverWhateverIsNearer) {
    Box({0, 0, 1}, Vector3::one, green);
    auto& hand = Box({0, 0, 4}, Vector3::one, red);
    hand.sceneObject().layer = 1;
    hand.Rebuild();
    eyes->layers = {"Default"};
    auto& hands = SceneObject::Create("Hands").AddComponent<Camera>();
    hands.overlay = true;
    hands.layers = {"Hands"};
    for (int quality : {0, 1, 2}) {
        Renderer::quality(quality);
        for (bool graded : {true, false}) {
            hands.postProcessing = graded;
            auto picture = Renderer::TakePicture();
            EXPECT_EQ(Strongest(At(picture, 0.5f, 0.5f)), 'r') << quality << graded;
            EXPECT_EQ(Strongest(At(picture, 0.4f, 0.2f)), 'g') << quality << graded;
        }
    }
}

TEST_F(PictureTest, APreviewIsCutOutAndHasItsOwnLight) {
    auto target = New<RenderTexture>();
    target->size = {64, 64};
    eyes->target = target;
    eyes->layers = {"Hands"};
    Box({0, 0, 4}, Vector3::one, green, New<Material>()).sceneObject().layer = 1;
    auto& lamp = SceneObject::Create("Lamp").AddComponent<Lamp>();
    lamp.transform().position({0, 0, 2});
    lamp.intensity = 200;
    lamp.color = {};
    OverlayBatch batch;
    batch.texture = target;
    batch.vertices = {
        {{0, 0}, {0, 0}, {}}, {{180, 0}, {1, 0}, {}}, {{180, 180}, {1, 1}, {}}, {{0, 180}, {0, 1}, {}}};
    batch.indices = {0, 1, 2, 0, 2, 3};
    OverlayBatch behind = batch;
    behind.texture = nullptr;
    for (auto& vertex : behind.vertices) vertex.color = red;
    Renderer::SetOverlay({behind, batch});
    EXPECT_EQ(Seen(0.02f, 0.05f), 'r');
    EXPECT_EQ(Seen(90.0f / width, 0.5f), '-') << "the lamp of another layer lights it";
    lamp.sceneObject().layer = 1;
    EXPECT_EQ(Seen(90.0f / width, 0.5f), 'g');
}

TEST_F(PictureTest, TheWeakestOfEightLampsIsStillSeen) {
    const Vector3 place{-37, 2, 61};
    eyes->transform().position(place);
    Box(place + Vector3(0, 0, 4), Vector3::one * 2, {}, New<Material>());
    auto add = [&](const Color& color) {
        auto& lamp = SceneObject::Create("Lamp").AddComponent<Lamp>();
        lamp.transform().position(place + Vector3(0, 0, 2));
        lamp.color = color;
        lamp.flame = false;
        return &lamp;
    };
    auto* weakest = add(green);
    for (int stronger = 0; stronger < 8; add(red)->intensity = 20, stronger++) {
        weakest->intensity = 0;
        float without = At(Renderer::TakePicture(), 0.5f, 0.5f).g;
        weakest->intensity = 10;
        EXPECT_GT(At(Renderer::TakePicture(), 0.5f, 0.5f).g, without + 0.1f) << stronger;
    }
}

TEST_F(PictureTest, EveryQualityShowsTheSameThingsInEverySize) {
    Box({1.5f, 0, 5}, Vector3::one, red);
    for (auto [w, h] : {std::pair{width, height}, {200, 300}, {400, 120}}) {
        Screen::SetSize(w, h);
        for (int quality : {0, 1, 2}) {
            Renderer::quality(quality);
            auto picture = Renderer::TakePicture();
            ASSERT_EQ(picture->width(), w);
            ASSERT_EQ(picture->height(), h);
            Vector3 place = eyes->WorldToScreen({1.5f, 0, 5});
            EXPECT_EQ(Strongest(At(picture, place.x / float(w), 0.5f)), 'r') << w << " " << quality;
        }
    }
}

TEST_F(PictureTest, OnlyTheHighestQualityGlowsAndChangingItTellsAtOnce) {
    auto blinding = Glowing();
    blinding->glow = 8;
    Box({0, 0, 5}, Vector3::one, {}, blinding);
    auto beside = [](int quality) {
        Renderer::quality(quality);
        Color c = At(Renderer::TakePicture(), 0.5f, 0.78f);
        return c.r + c.g + c.b;
    };
    const float dark = beside(1);
    EXPECT_GT(beside(2), dark + 0.1f);
    EXPECT_NEAR(beside(1), dark, 0.02f);
    EXPECT_NEAR(beside(0), dark, 0.05f);
}

TEST_F(PictureTest, PiecesForALargeWindowAreHalvedOnlyWhileItIsSmall) {
    std::vector<uint8_t> stripes;
    for (int i = 0; i < 64 * 64; i++) stripes.insert(stripes.end(), {uint8_t(i % 2 ? 255 : 0), 0, 0, 255});
    auto folder = std::filesystem::temp_directory_path() / ("pieces" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    ASSERT_TRUE(Texture::Create(64, 64, stripes)->Save(folder / "Stripes.png"));
    Assets::AddRoot(folder);
    OverlayBatch batch;
    batch.texture = Assets::Get<Texture>("Stripes.png");
    batch.texture->windowHeight = 600;
    batch.vertices = {
        {{0, 0}, {0, 0}, {}}, {{64, 0}, {1, 0}, {}}, {{64, 360}, {1, 1}, {}}, {{0, 360}, {0, 1}, {}}};
    batch.indices = {0, 1, 2, 0, 2, 3};
    Renderer::SetOverlay({batch});
    auto stripe = [](int x) {
        return At(Renderer::TakePicture(), (float(x) + 0.5f) / float(Screen::width()), 0.95f).r;
    };
    EXPECT_NEAR(stripe(20), 0.5f, 0.05f);
    EXPECT_NEAR(stripe(21), 0.5f, 0.05f);
    Screen::SetSize(320, 360);
    EXPECT_LT(stripe(20), 0.05f);
    EXPECT_GT(stripe(21), 0.95f);
    std::filesystem::remove_all(folder);
}

TEST_F(PictureTest, ValuesOfOneObjectLeaveItsTwinAlone) {
    auto shared = Glowing();
    auto &left = Box({-1.5f, 0, 5}, Vector3::one, red, shared),
         &right = Box({1.5f, 0, 5}, Vector3::one, red, shared);
    left.Value("_alpha", -3);
    EXPECT_NE(Seen(0.32f, 0.5f), 'r');
    EXPECT_EQ(Seen(0.68f, 0.5f), 'r');
    left.Value("_alpha", 1);
    right.tint = blue;
    EXPECT_EQ(Seen(0.32f, 0.5f), 'r');
    EXPECT_EQ(Seen(0.68f, 0.5f), 'b');
}

// Three parts of one puppet cost one batch, and each still moves, hides and changes by itself.
TEST_F(PictureTest, JoinedPartsAreOneBatchAndGoTheirOwnWays) {
    auto& puppet = SceneObject::Create("Puppet");
    puppet.AddComponent<Joined>();
    auto part = [&](const Vector3& at, const Color& tint) -> MeshRenderer& { return Part(puppet, at, tint); };
    auto what = [](float x) {
        Color c = At(Renderer::TakePicture(), x, 0.5f);
        return c.g > 0.2f ? '-' : c.r > c.b ? 'r' : c.b > 0.1f ? 'b' : '?';  // the sky has green in it
    };
    auto& left = part({-1.5f, 0, 5}, red);
    EXPECT_EQ(what(0.35f), 'r');
    int one = Renderer::batches();
    auto& right = part({1.5f, 0, 5}, blue);
    part({0, 30, 5}, blue);
    EXPECT_EQ(what(0.35f), 'r');
    EXPECT_EQ(what(0.65f), 'b');
    EXPECT_EQ(Renderer::batches(), one);

    right.transform().position({0, 0, 5});
    EXPECT_EQ(what(0.65f), '-');
    EXPECT_EQ(what(0.5f), 'b');
    left.sceneObject().SetActive(false);
    EXPECT_EQ(what(0.35f), '-');
    left.sceneObject().SetActive(true);
    EXPECT_EQ(what(0.35f), 'r');
    EXPECT_EQ(Renderer::batches(), one);

    left.tint = {0, 0, 0, 1};  // one that looks otherwise leaves the others as they are
    EXPECT_EQ(what(0.35f), '?');
    EXPECT_EQ(what(0.5f), 'b');
    World::Destroy(puppet);
    World::EndFrame(0);
    EXPECT_EQ(what(0.5f), '-');
}

// A sheet may shine through walls, but not over the face of who stands before them.
TEST_F(PictureTest, WhatShinesThroughSceneryIsHiddenOnlyByWhoStandsThere) {
    auto light = New<Material>();
    light->surface = Surface::Sheet;
    light->shinesThrough = true;
    Box({0, 0, 40}, {40, 1, 1}, red, light);
    EXPECT_NE(Seen(0.5f, 0.5f), 'r') << "before the sky it is left to others";
    auto& wall = Box({0, 0, 10}, {30, 30, 1}, {}, New<Material>());
    wall.sceneObject().isStatic = true;
    wall.Rebuild();
    Box({-1.5f, 0, 5}, Vector3::one, green);
    auto& puppet = SceneObject::Create("Puppet");
    puppet.AddComponent<Joined>();
    Part(puppet, {1.5f, 0, 5}, blue);
    for (int quality : {0, 1, 2}) {
        Renderer::quality(quality);
        auto picture = Renderer::TakePicture();
        EXPECT_EQ(Strongest(At(picture, 0.5f, 0.5f)), 'r') << quality;
        EXPECT_EQ(Strongest(At(picture, 0.32f, 0.5f)), 'g') << quality;
        EXPECT_EQ(Strongest(At(picture, 0.68f, 0.5f)), 'b') << quality;
    }
}

// What nobody moves is soon drawn in one go, each thing in the light of the lamp beside it, and leaves that
// again as soon as something of it changes.
TEST_F(PictureTest, ThingsThatStandStillAreOneBatchUntilTheyChange) {
    auto paper = New<Material>();
    std::vector<MeshRenderer*> boxes;
    for (float x : {-6.0f, 0.0f, 6.0f}) {
        boxes.push_back(&Box({x, 0, 12}, Vector3::one * 2, {}, paper));
        auto& lamp = SceneObject::Create("Lamp").AddComponent<Lamp>();
        lamp.transform().position({x, 0, 9});
        lamp.color = x == 0 ? green : red;
        lamp.intensity = 60;
        lamp.range = 5;
        lamp.flame = false;
    }
    auto seen = [] {  // the sky is blue
        auto picture = Renderer::TakePicture();
        return std::string{Strongest(At(picture, 0.2f, 0.5f)), Strongest(At(picture, 0.5f, 0.5f)),
                           Strongest(At(picture, 0.8f, 0.5f))};
    };
    EXPECT_EQ(seen(), "rgr");
    const int alone = Renderer::batches();
    for (int i = 0; i < 120; i++) Renderer::TakePicture();
    EXPECT_EQ(seen(), "rgr");
    EXPECT_EQ(Renderer::batches(), alone - 2);

    boxes[0]->transform().position({-6, 20, 12});
    EXPECT_EQ(seen(), "bgr");
    boxes[1]->tint = {0, 0, 0, 1};
    EXPECT_EQ(seen(), "b-r");
    World::Destroy(boxes[2]->sceneObject());
    World::EndFrame(0);
    EXPECT_EQ(seen(), "b-b");
    boxes[0]->transform().position({-6, 0, 12});
    boxes[1]->tint = {};
    for (int i = 0; i < 120; i++) Renderer::TakePicture();
    EXPECT_EQ(seen(), "rgb");
}

// A processor that draws takes 20 ms and more for each shader: all must be there before somebody plays.
TEST_F(PictureTest, WhatComesLaterWaitsForNoShader) {
    auto machineCode = [] {  // bytes that a driver has written and can run
        std::ifstream maps{"/proc/self/maps"};
        size_t all = 0, from, to, file;
        char dash;
        std::string line, rights, offset, device, name;
        while (std::getline(maps, line)) {
            std::istringstream words{line};
            words >> std::hex >> from >> dash >> to >> rights >> offset >> device >> file;
            if (rights[2] == 'x' && !file && !(words >> name)) all += to - from;
        }
        return all;
    };
    auto isReady = [&] {
        size_t before = machineCode();
        Renderer::TakePicture();
        return machineCode() == before;
    };
    Box({0, 0, 9}, Vector3::one, red);
    DebugLines::Draw({0, 0, 5}, {1, 0, 5}, red, 9);
    for (int i = 0; i < 60; i++) Renderer::TakePicture();  // also what the tests before have left to be made
    for (int i = 0; i < 6; i++) {
        for (int line = 0; line < 8 << i; line++) DebugLines::Draw({0, 0, 5}, {1, 0, 5}, red, 9);
        EXPECT_TRUE(isReady()) << "more and more lines, " << i;
    }
    OverlayBatch page;
    page.texture = Texture::Create(30, 50, {}, true);
    page.blend = OverlayBatch::Blend::Additive;
    page.vertices.resize(3);
    page.indices = {0, 1, 2};
    Renderer::SetOverlay({page});
    EXPECT_TRUE(isReady()) << "a page";
}

TEST_F(PictureTest, TouchesStillFindTheHolesOfAPictureThatTheCardHas) {
    std::vector<uint8_t> pixels(7 * 5 * 4, 255);
    for (size_t row = 0; row < 5; row++)
        for (size_t column = 4; column < 7; column++) pixels[(row * 7 + column) * 4 + 3] = 0;
    auto material = Glowing();
    material->texture = Texture::Create(7, 5, pixels, true);
    Box({0, 0, 5}, Vector3::one, {}, material);
    Renderer::TakePicture();
    EXPECT_TRUE(material->texture->pixels().empty()) << "it is kept twice";
    EXPECT_EQ(material->texture->Opacity({0.3f, 0.99f}), 1);
    EXPECT_EQ(material->texture->Opacity({0.99f, 0.99f}), 0);
    EXPECT_EQ(material->texture->Opacity({1.1f, 0.5f}), 0);
}

TEST_F(PictureTest, WhatIsWrittenIntoAPictureLaterIsSeenAndKeptOnTheCardAlone) {
    OverlayBatch page;
    page.texture = Texture::Create(64, 32);
    page.vertices = {{{0, 0}, {0, 0}, {}},
                     {{width, 0}, {1, 0}, {}},
                     {{width, height}, {1, 1}, {}},
                     {{0, height}, {0, 1}, {}}};
    page.indices = {0, 1, 2, 0, 2, 3};
    auto write = [&](int x, const std::vector<uint8_t>& pixel) {
        std::vector<uint8_t> part;
        for (int i = 0; i < 32 * 32; i++) part.insert(part.end(), pixel.begin(), pixel.end());
        page.texture->Update(x, 0, 32, 32, part.data());
    };
    write(0, {255, 0, 0, 255});
    Renderer::SetOverlay({page});
    EXPECT_EQ(Seen(0.25f, 0.5f), 'r');
    write(32, {0, 255, 0, 255});
    EXPECT_EQ(Seen(0.25f, 0.5f), 'r');
    EXPECT_EQ(Seen(0.75f, 0.5f), 'g');
    EXPECT_TRUE(page.texture->pixels().empty()) << "it is kept twice";
}

TEST_F(PictureTest, APlaceThatIsLeftTakesItsTexturesAlong) {
    auto held = [] {
        auto all = Renderer::textures();
        return std::count_if(all.begin(), all.end(),
                             [](auto& texture) { return texture.what.starts_with("Wallpaper"); });
    };
    auto material = Glowing();
    material->texture = Texture::Create(64, 64, {}, true);
    material->texture->address = "Wallpaper";
    auto& wall = Box({0, 0, 5}, Vector3::one, {}, material).sceneObject();
    wall.isStatic = true;
    Renderer::TakePicture();
    EXPECT_EQ(held(), 1);
    material = nullptr;
    World::Destroy(wall);
    World::EndFrame(0);
    Renderer::TakePicture();
    EXPECT_EQ(held(), 0);
}

// Of scenery only the triangles that face the eye are drawn: whatever moves must look the same from all
// sides.
TEST_F(PictureTest, SceneryLooksLikeWhatMoves) {
    std::vector<MeshRenderer*> heap;
    for (int i = 0; i < 60; i++) {
        auto material = i == 0 ? Glowing() : Pin<Material>(heap[0]->material);
        auto turn = Quaternion::Euler(float(i) * 37, float(i) * 71, float(i) * 13);
        Vector3 at{float(i % 5) - 2, float(i / 5 % 4) * 0.8f - 1.5f, float(i / 20) - 1};
        auto& box = Box(at, {0.9f, 0.25f, 0.6f}, {}, material);
        box.sceneObject().transform().rotation(turn);
        heap.push_back(&box);
    }
    auto pictures = [&](bool stands) {
        for (auto* box : heap) {
            box->sceneObject().isStatic = stands;
            box->Rebuild();
        }
        std::vector<std::vector<uint8_t>> all;
        for (auto& turn : {Vector3(0, 0, 0), Vector3(0, 130, 0), Vector3(0, 250, 0), Vector3(89, 0, 0),
                           Vector3(-60, 40, 0)}) {
            auto look = Quaternion::Euler(turn.x, turn.y, turn.z);
            eyes->transform().rotation(look);
            eyes->transform().position(look * Vector3(0, 0, -5));
            all.push_back(Renderer::TakePicture()->pixels());
        }
        return all;
    };
    auto moving = pictures(false), standing = pictures(true);
    for (size_t i = 0; i < moving.size(); i++) {
        int others = 0;
        for (size_t k = 0; k < moving[i].size(); k++) others += std::abs(moving[i][k] - standing[i][k]) > 8;
        EXPECT_LT(others, 60) << "side " << i;  // edges may fall to the other side of a pixel
    }
}

// A red thing behind a green wall: it costs nothing while all of it is hidden, and is there as soon as any of
// it could be seen.
TEST_F(PictureTest, WhatWallsHideIsNotDrawnAndComesBackInTime) {
    auto wall = [](const Vector3& at, const Vector3& size, bool stands) -> MeshRenderer& {
        auto material = Glowing();
        material->glow = 0.5f;
        auto& one = Box(at, size, stands ? Color() : green, material);
        one.sceneObject().isStatic = stands;
        one.Rebuild();
        return one;
    };
    auto& behind = Box({0, 0, 12}, Vector3::one, red);
    auto isDrawn = [&] {
        Renderer::TakePicture();  // new things are drawn once, whatever hides them
        Renderer::TakePicture();
        int with = Renderer::batches();
        behind.enabled(false);
        Renderer::TakePicture();
        int without = Renderer::batches();
        behind.enabled(true);
        Renderer::TakePicture();
        return with > without;
    };
    EXPECT_TRUE(isDrawn());
    for (bool stands : {true, false}) {
        SCOPED_TRACE(stands ? "a house" : "a door");
        // Two that meet in the middle hide it together, and not when there is a gap, however narrow.
        auto &left = wall({-2, 0, 5}, {4, 4, 0.2f}, stands), &right = wall({2, 0, 5}, {4, 4, 0.2f}, stands);
        auto& lid = wall({0, 0, 4.8f}, {1, 4, 0.1f}, stands);
        EXPECT_FALSE(isDrawn());
        lid.enabled(false);
        for (float shift = 0; shift < 0.1f; shift += 0.007f) {
            left.transform().position({shift - 2.01f, 0, 5});
            right.transform().position({shift + 2.01f, 0, 5});
            left.Rebuild(), right.Rebuild();
            EXPECT_TRUE(isDrawn()) << "a gap of 2 cm, " << shift << " m beside the middle";
        }
        lid.enabled(true);
        EXPECT_FALSE(isDrawn());
        behind.transform().position({0, 4.9f, 12});
        EXPECT_TRUE(isDrawn()) << "it looks out from behind";
        behind.transform().position({0, 0, 12});

        // What the eye is in, or nearer to than anything is drawn, hides nothing.
        left.enabled(false), right.enabled(false);
        EXPECT_FALSE(isDrawn());
        for (float nearer : {0.02f, -0.05f}) {
            eyes->transform().position({0, 0, 4.75f - nearer});
            EXPECT_TRUE(isDrawn()) << nearer;
        }
        eyes->transform().position({});
        lid.enabled(false);
    }

    // A door hides it until it opens, dissolves, or stands on a layer that isn't drawn.
    auto& door = wall({0, 0, 3}, {3, 3, 0.1f}, false);
    EXPECT_FALSE(isDrawn());
    door.transform().localScale({-1, 1, 1});
    EXPECT_FALSE(isDrawn()) << "mirrored";
    door.transform().eulerAngles({0, 80, 0});
    door.transform().position({1.5f, 0, 3});
    EXPECT_TRUE(isDrawn());
    door.transform().eulerAngles({});
    door.transform().position({0, 0, 3});
    EXPECT_FALSE(isDrawn());
    door.dissolve = 0.5f;
    EXPECT_TRUE(isDrawn());
    door.dissolve = 0;
    EXPECT_FALSE(isDrawn());
    eyes->layers = {"Default"};
    door.sceneObject().layer = 1;
    door.Rebuild();
    EXPECT_TRUE(isDrawn());
    eyes->layers = {};
    EXPECT_FALSE(isDrawn());

    // A picture in the picture looks from elsewhere.
    auto& other = SceneObject::Create("Other").AddComponent<Camera>();
    other.transform().position({0, 0, 8});
    other.target = New<RenderTexture>();
    other.target->size = {64, 64};
    OverlayBatch batch;
    batch.texture = other.target;
    batch.vertices = {
        {{0, 0}, {0, 0}, {}}, {{90, 0}, {1, 0}, {}}, {{90, 90}, {1, 1}, {}}, {{0, 90}, {0, 1}, {}}};
    batch.indices = {0, 1, 2, 0, 2, 3};
    Renderer::SetOverlay({batch});
    EXPECT_EQ(Seen(45.0f / width, 45.0f / height), 'r');
}

TEST_F(PictureTest, TheMoonsShadowFollowsWhatMoves) {
    eyes->transform().position({0, 10, 0});
    eyes->transform().eulerAngles({90, 0, 0});  // from above, forward is up in the picture
    auto floor = New<Material>();
    floor->gloss = 0;
    Box({0, -0.5f, 0}, {40, 1, 40}, {}, floor).sceneObject().isStatic = true;
    auto& box = Box({0, 1, 0}, {1, 0.2f, 1}, {}, floor);
    // The moon stands ahead, 14 + 10 degrees high: the shade lies towards the viewer, 1/tan(24°) behind.
    auto brightness = [](float x) {
        for (int i = 0; i < 30; i++) Renderer::TakePicture();  // the map follows tile by tile
        Color c = At(Renderer::TakePicture(), x, 0.5f + 2.25f / (2 * 10 * std::tan(0.4363f)));
        return c.r + c.g + c.b;
    };
    float shaded = brightness(0.5f), lit = brightness(0.65f);
    EXPECT_LT(shaded, 0.8f * lit);
    box.transform().position({2.5f, 1, 0});
    EXPECT_NEAR(brightness(0.5f), lit, 0.1f * lit);
    EXPECT_NEAR(brightness(0.65f), shaded, 0.1f * lit);

    auto& preview = SceneObject::Create("Preview").AddComponent<Camera>();
    preview.sceneObject().AddComponent<Atmosphere>();
    preview.target = New<RenderTexture>();
    EXPECT_NEAR(brightness(0.65f), shaded, 0.1f * lit) << "a preview's own air is in the world";
}

TEST(Air, ThatOfTheActiveSceneCounts) {
    auto& day = World::AddScene("Day");
    World::activeScene(day);
    auto& sun = SceneObject::Create("Sun").AddComponent<Atmosphere>();
    auto& night = World::AddScene("Night");
    World::activeScene(night);
    auto& moon = SceneObject::Create("Moon").AddComponent<Atmosphere>();
    World::activeScene(day);
    EXPECT_EQ(&Atmosphere::current(), &sun);
    World::activeScene(night);
    EXPECT_EQ(&Atmosphere::current(), &moon);
    World::activeScene(World::AddScene("Battle"));
    EXPECT_EQ(&Atmosphere::current(), &moon) << "the latest, where the active scene has none";
    World::Clear();
}

TEST_F(PictureTest, EffectsLieOverTheWholePictureAndBrokenOnesAreLeftOut) {
    Box({0, 0, 5}, {20, 20, 1}, green);
    auto effect = [](const char* shader) -> ScreenEffect& {
        auto& one = SceneObject::Create("Effect", nullptr, false).AddComponent<ScreenEffect>();
        one.shader = shader;
        one.sceneObject().SetActive(true);
        return one;
    };
    for (int quality : {0, 1, 2}) {
        Renderer::quality(quality);
        auto& scan = effect("DepthTexture/ScreenDepthScan");
        scan.values = {{"_ScanValue", {0, 0, 0, 0}},
                       {"_ScanLineWidth", {1, 0, 0, 0}},
                       {"_ScanLightStrength", {1000, 0, 0, 0}},
                       {"_ScanLineColor", {1, 0, 0, 1}}};
        EXPECT_EQ(Seen(0.5f, 0.5f), 'r');
        auto& broken = effect("There/IsNone");
        EXPECT_EQ(Seen(0.5f, 0.5f), 'r');
        auto& glitch = effect("ScreenEffect/HologramBlockPE");
        glitch.values = {{"_Params", {0.002f, 1, 0, 606.11f}}, {"unknown", {}}};
        EXPECT_EQ(Seen(0.5f, 0.5f), 'r');
        for (auto* one : {&scan, &broken}) one->enabled(false);
        EXPECT_EQ(Seen(0.5f, 0.5f), 'g');
        glitch.enabled(false);
        EXPECT_EQ(Seen(0.5f, 0.5f), 'g');
    }
}

TEST_F(PictureTest, LightShinesThroughMistWhicheverCameFirst) {
    auto lay = [](const Color& color, bool additive) {
        auto material = New<Material>();
        material->surface = Surface::Sheet;
        material->additive = additive;
        auto& sheet = SceneObject::Create("Sheet").AddComponent<ParticleSystem>();
        sheet.transform().position({0, 0, 5});
        sheet.material = material;
        sheet.size = {1, 1};
        sheet.speed = {};
        sheet.startColor = color;
        sheet.Simulate(1);
        return &sheet.sceneObject();
    };
    for (int i = 0; i < 8; i++) {
        SceneObject* first = lay(i % 2 ? red : Color(0, 0, 0), i % 2);
        SceneObject* second = lay(i % 2 ? Color(0, 0, 0) : red, !(i % 2));
        EXPECT_EQ(Seen(0.5f, 0.5f), 'r') << i;
        for (auto* sheet : {first, second}) World::DestroyNow(*sheet);
    }
}

TEST_F(PictureTest, ParticlesAndLinesAreSeenAndBrokenThingsHarmNothing) {
    auto spark = New<Material>();
    spark->surface = Surface::Sheet;
    auto& sparks = SceneObject::Create("Sparks").AddComponent<ParticleSystem>();
    sparks.transform().position({-1.5f, 0, 5});
    sparks.material = spark;
    sparks.size = {1, 1};
    sparks.speed = {};
    sparks.startColor = red;
    sparks.Simulate(1);
    for (float x = 1.4f; x < 1.6f; x += 0.01f)
        DebugLines::Draw({x, -2, 5}, {x, 2, 5}, green, 10);  // finer than a pixel here

    auto late = New<Material>();  // its sparks are born after the first picture
    late->surface = Surface::Sheet;
    auto& coming = SceneObject::Create("Coming").AddComponent<ParticleSystem>();
    coming.transform().position({0, 1.5f, 5});
    coming.material = late;
    coming.size = {1, 1};
    coming.speed = {};
    coming.startColor = blue;

    auto broken = New<Material>();  // a picture without pixels, a shape without triangles
    broken->texture = Texture::Create(0, 0);
    Box({0, 0, 5}, Vector3::one, {}, broken);
    auto& empty = Box({0, 0, 4}, Vector3::one, {});
    empty.mesh = New<Mesh>();
    empty.mesh->sections.resize(1);
    empty.Rebuild();
    Box({0, 0, 3}, Vector3::one, {}).transform().localScale({0, 0, 0});
    auto& odd = SceneObject::Create("Odd").AddComponent<Camera>();
    odd.nearPlane = odd.farPlane = odd.fieldOfView = 0;
    odd.target = New<RenderTexture>();
    odd.target->size = {0, 1e6f};

    auto picture = Renderer::TakePicture();
    EXPECT_EQ(Strongest(At(picture, 0.32f, 0.5f)), 'r');
    EXPECT_EQ(Strongest(At(picture, 0.68f, 0.5f)), 'g');
    coming.Simulate(1);
    EXPECT_EQ(Seen(0.5f, 0.18f), 'b');
}
