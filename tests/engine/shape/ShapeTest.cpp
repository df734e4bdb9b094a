// Shapes and paintings as content writes them.

#include <gtest/gtest.h>

#include <fstream>
#include <thread>

#include "../../TestFolder.h"
#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"
#include "engine/object/Log.h"
#include "engine/render/Renderer.h"
#include "engine/render/paint/PaintedTexture.h"
#include "engine/render/shape/Parts.h"
#include "engine/render/shape/Shape.h"

using namespace Engine;

namespace {

// The listener is declared after the faults it fills, so on destruction it goes first and never
// writes into a vector that is gone.
struct ShapeTest : testing::Test {
    const TestFolder folder;
    std::vector<std::string> faults;
    LogListener listener = LogListener::ErrorsInto(faults);

    // The cache variable must be set before the first asset loads, so that painted textures are
    // stored in the test's own folder and not in the user's cache. The last argument of setenv
    // overwrites a value already there. Two roots are then added: the checkout's bundles supply
    // the shipped content, and the temporary folder holds what Write puts there.
    void SetUp() override {
        std::filesystem::create_directories(folder / "content");
        setenv("XDG_CACHE_HOME", (folder / "cache").c_str(), 1);
        Classes::Add<Transform>();
        AddAssetClasses();
        AddRenderClasses();
        Assets::AddRoot(InCheckout("content/bundles"));
        Assets::AddRoot(folder / "content");
    }
    // The objects go before the assets they hold, such as the mesh of a Shape.
    void TearDown() override {
        World::Clear();
        Assets::Clear();
    }
    void Write(const std::string& name, const std::string& text) {
        std::ofstream(folder / "content" / name) << text;
    }
    // Wraps the parts in a prefab, loads it through Assets, instantiates it and hands back the
    // mesh its Shape component made. The parts start on the third line of the written file, since
    // two lines precede them, and tests that check a reported line depend on this. The Pin lets
    // callers go on reading the mesh after this function returns.
    Pin<Mesh> Build(const std::string& parts) {
        // A new name for each call, because asking Assets for a name it has already loaded could
        // give the earlier prefab back.
        static int count = 0;
        std::string name = "Shape" + std::to_string(++count) + ".prefab";
        Write(name, "{\n\"Shape\": {\"parts\": [\n" + parts + "\n]}}");
        return Assets::Get<Template>(name)->Instantiate().GetComponent<Shape>()->mesh;
    }
};

// What a kind of part cannot do without.
std::string Least(const std::string& kind) {
    // These entries hold fields without braces. A kind missing here is taken to build from its
    // name alone, so a new kind with a required field needs an entry.
    static const std::map<std::string, std::string> least = {
        {"Finger", R"("points": [[0, 0, 0], [0, 1, 0], [0, 1, 1]])"},
        {"Group", R"("parts": [{"shape": "Box"}, {"shape": "Ball", "at": [0, 2, 0]}])"},
        {"Lathe", R"("profile": [[1, 0], [0.5, 2]])"},
        {"Prism", R"("profile": [[1, 0], [0.5, 2]])"},
        {"Ribbon", R"("points": [[0, 1, 0], [0, 0, 0]])"},
        {"Tube", R"("points": [[0, 0, 0], [0, 1, 0]])"},
    };
    auto found = least.find(kind);
    // The object is left open on purpose: callers add further fields and the closing brace. Box,
    // for example, gives {"shape": "Box" and the test appends } or , "mirror": true and so on.
    return "{\"shape\": \"" + kind + "\"" + (found == least.end() ? "" : ", " + found->second);
}

// The cross product of two edges, pointing to the side from which the corners run
// counterclockwise. It isn't normalised: its length is twice the triangle's area, so a triangle
// collapsed to a line or point gives zero. Here i is the position of the first of three indices,
// not a triangle number.
Vector3 Front(const MeshSection& section, size_t i) {
    auto at = [&](size_t k) { return section.vertices[section.indices[i + k]].position; };
    return Vector3::Cross(at(1) - at(0), at(2) - at(0));
}

// Follows the indices instead of copying the vertices, so comparing two results also compares the
// order of the triangles.
std::vector<Vector3> Points(const Mesh& mesh) {
    std::vector<Vector3> points;
    for (auto& section : mesh.sections)
        for (uint32_t i : section.indices) points.push_back(section.vertices[i].position);
    return points;
}

}  // namespace

TEST_F(ShapeTest, ImpossibleMeasuresAreNamedAndAPlainBoxStandsIn) {
    for (std::string part :
         {R"({"shape": "Box", "size": [0, 1, 1], "at": [3, 0, 0]})",
          R"({"shape": "Lathe", "profile": [[1, 1]], "at": [3, 0, 0]})",
          R"({"shape": "Roof", "run": -2, "at": [3, 0, 0]})",
          R"({"shape": "Pine", "height": 1e9, "at": [3, 0, 0]})",
          R"({"shape": "Ball", "repeat": 0, "at": [3, 0, 0]})",
          R"({"shape": "Roof", "length": 1e7, "at": [3, 0, 0]})",
          R"({"shape": "Group", "at": [3, 0, 0], "parts": [{"shape": "Rod", "to": [0, 0, 0]}]})"}) {
        // Faults gather over the whole test, so they are emptied to count those of one part.
        faults.clear();
        auto mesh = Build("{\"shape\": \"Ball\"},\n" + part);
        ASSERT_EQ(faults.size(), 1u) << part;
        EXPECT_NE(faults[0].find(".prefab:4"), std::string::npos) << faults[0];
        Bounds box = mesh->bounds();
        EXPECT_NEAR(box.Max().x, 3.25f, 0.01f) << part;
        EXPECT_NEAR(box.Max().y, 0.5f, 0.01f) << part;
    }
    // A misspelt name has no measure to check, so here the message must quote the wrong word
    // itself.
    const std::pair<const char*, const char*> misspelt[] = {
        {R"({"shape": "Dragon"})", "Dragon"}, {R"({"shape": "Box", "material": "Wodd"})", "Wodd"}};
    for (auto& [part, name] : misspelt) {
        faults.clear();
        Build(part);
        ASSERT_EQ(faults.size(), 1u);
        EXPECT_NE(faults[0].find(name), std::string::npos) << faults[0];
    }
}

TEST_F(ShapeTest, EveryKindIsSoundAndShowsItsFront) {
    // Going through PartKinds means a newly added kind is tested without a change here. Each is
    // built plain, then mirrored, then turned with an uneven scale, since the last two can upset
    // winding and normals.
    for (auto& kind : PartKinds())
        for (const char* also : {"}", R"(, "mirror": true, "at": [1, 0, 0]})",
                                 R"(, "turn": [20, 30, 40], "scale": [1, 2, 0.5]})"}) {
            auto mesh = Build(Least(kind) + also);
            size_t triangles = 0;
            for (auto& section : mesh->sections) {
                for (auto& vertex : section.vertices) {
                    ASSERT_NEAR(vertex.normal.Length(), 1, 0.01f) << kind << also;
                    ASSERT_TRUE(std::isfinite(vertex.position.SquaredLength() + vertex.uv.x + vertex.uv.y))
                        << kind << also;
                    ASSERT_GT(vertex.tint.r, 0) << kind << also;
                }
                for (size_t i = 0; i < section.indices.size(); i += 3, triangles++) {
                    Vector3 normals;
                    for (size_t k = 0; k < 3; k++) normals += section.vertices[section.indices[i + k]].normal;
                    // The winding must agree with the summed normals of the three corners, or
                    // lighting and visible side would contradict each other. Zero is allowed,
                    // because a collapsed triangle, as at the tip of a cone, has no front.
                    ASSERT_GE(Vector3::Dot(Front(section, i), normals), 0) << kind << also;
                }
            }
            EXPECT_GT(triangles, 0u) << kind;
        }
    // The message is evaluated only when the check fails, so faults[0] isn't read from an empty
    // vector.
    EXPECT_TRUE(faults.empty()) << faults[0];
}

// A slip of the finger in any measure is either possible or named; it never stops the game.
TEST_F(ShapeTest, NoSingleMeasureBreaksAShape) {
    // Faults are neither counted nor required in this test: a value may be accepted or refused, as
    // long as the resulting mesh is finite and of bearable size.
    Log::Quiet(true);
    for (auto& kind : PartKinds())
        for (const char* measure :
             {"sides", "rings",    "count",      "length",    "run",       "rise",   "lift",     "height",
              "width", "depth",    "radius",     "endRadius", "thickness", "spread", "distance", "drop",
              "tile",  "tileStep", "tileRadius", "tail",      "foldCount", "folds",  "flare",    "bevel",
              "hem",   "flat",     "claws",      "curl",      "around"})
            for (const char* value : {"-1", "0", "1000000000"}) {
                // Measures are tried on kinds that may not use them, too. None of these names
                // occurs in Least, so no key is written twice.
                std::string part = Least(kind) + ", \"" + measure + "\": " + value + "}";
                auto mesh = Build(part);
                size_t vertices = 0;
                for (auto& section : mesh->sections) {
                    vertices += section.vertices.size();
                    for (auto& vertex : section.vertices)
                        ASSERT_TRUE(std::isfinite(vertex.position.x + vertex.position.y + vertex.position.z +
                                                  vertex.normal.SquaredLength()))
                            << part;
                }
                // A billion sides or rings must be limited or refused before building, not turned
                // into that many vertices.
                EXPECT_LT(vertices, 500000u) << part;
            }
    Log::Quiet(false);
}

TEST_F(ShapeTest, SolidsAreSeenFromOutsideMirroredOrNot) {
    for (std::string part :
         {R"({"shape": "Box")", R"({"shape": "Ball")",
          R"({"shape": "Rod", "caps": true, "from": [0, -0.5, 0], "to": [0, 0.5, 0])",
          R"({"shape": "Lathe", "smooth": false, "profile": [[0, -1], [1, -1], [1, 1], [0, 1]])"}) {
        // The part stands at x = 5 and its mirror image at x = -5. A reflection reverses the
        // winding, so the image's triangles have to be turned round again to face outwards.
        auto mesh = Build(part + R"(, "at": [5, 0, 0], "turn": [0, 0, 20], "mirror": true})");
        for (auto& section : mesh->sections)
            for (size_t i = 0; i < section.indices.size(); i += 3) {
                // The sign of x tells which of the two copies a corner belongs to. These solids
                // are convex around their middle, so an outward front never points back towards
                // it; the small negative margin takes up rounding.
                Vector3 corner = section.vertices[section.indices[i]].position,
                        middle{corner.x > 0 ? 5.0f : -5.0f, 0, 0};
                EXPECT_GE(Vector3::Dot(Front(section, i), corner - middle), -1e-6f) << part;
            }
        // Centred on zero only if both copies are in the mesh; one alone would be centred near 5
        // or -5.
        EXPECT_NEAR(mesh->bounds().center.x, 0, 1e-3f);
    }
}

TEST_F(ShapeTest, ARingIsSeenFromOutsideWhicheverWayItIsDrawn) {
    for (std::string kind : {"Lathe", "Prism"})
        for (std::string profile : {"[[2, 0], [2, 1], [1, 1], [1, 0]]", "[[1, 0], [1, 1], [2, 1], [2, 0]]"}) {
            auto mesh =
                Build("{\"shape\": \"" + kind + "\", \"smooth\": false, \"profile\": " + profile + "}");
            int above = 0;
            for (auto& section : mesh->sections)
                for (size_t i = 0; i < section.indices.size(); i += 3) {
                    auto height = [&](size_t k) {
                        return section.vertices[section.indices[i + k]].position.y;
                    };
                    // Keeps only triangles lying in the top face, whose heights add up to 3. A
                    // wall triangle reaches at most 1 + 1 + 0 = 2.
                    if (height(0) + height(1) + height(2) < 2.99f) continue;
                    above++;
                    EXPECT_GT(Front(section, i).y, 0) << kind << profile;
                }
            // Without this the test would pass if no top triangle had been found.
            EXPECT_GT(above, 0);
        }
}

TEST_F(ShapeTest, TheSameWordsGiveTheSameMesh) {
    const char* pine = R"({"shape": "Pine", "height": 4, "seed": 3})";
    auto one = Build(pine), two = Build(pine), other = Build(R"({"shape": "Pine", "height": 4, "seed": 4})");
    // The two come from prefabs with different names, so sharing rests on the shape's description
    // and not on the file.
    EXPECT_EQ(one.Get(), two.Get()) << "equal shapes share their mesh";
    auto before = Points(*one);
    EXPECT_NE(before, Points(*other));
    // Pins and caches are all let go, so the last Build has to grow the pine again instead of
    // returning the mesh that was just compared.
    one = two = nullptr;
    World::Clear();
    Assets::Clear();
    EXPECT_EQ(before, Points(*Build(pine))) << "a pine grows the same way each time";
}

TEST_F(ShapeTest, BrokenPaintingsAreNamedAndPaperStandsIn) {
    int count = 0;
    for (auto [text, line] :
         {std::pair<std::string, int>{"{\"size\": [64, 64],\n\"ground\": {\"ground\": \"Lava\"}}", 2},
          {"{\"size\": [8, 8], \"layers\": [\n{\"disc\": [4, 4]}]}", 2},
          {"{\"size\": [8, 8], \"layers\": [{\"write\": \"龘\", \"at\": [0, 0], \"fill\": \"#000000\"}]}", 1},
          {"{\"size\": [8, 8], \"layers\": [{\"disc\": [4, 4, 2], \"fill\": []}]}", 1},
          {"{\"size\": [8, 8], \"colors\": {\"ink\": \"soot\", \"soot\": \"ink 0.5\"},\n\"layers\": "
           "[{\"disc\": [4, 4, 2], \"fill\": \"ink\"}]}",
           2},
          {"{\"size\": [8, 8],\n\"ground\": {\"ground\": \"Plain\", \"cells\": [0, 0]}}", 2},
          {"{\"size\": [8, 8],\n\"ground\": {\"ground\": \"Slabs\", \"rows\": 1000000000}}", 2},
          {"{\"size\": [8, 8], \"layers\": [\n{\"path\": \"M0 0L4 4Z5\"}]}", 2},
          {"{\"size\": [8, 8], \"layers\": [\n{\"path\": \"Z\"}]}", 2},
          {"{\"size\": [8, 8], \"layers\": [\n{\"path\": \"M0 0A1 1 0\"}]}", 2},
          {"{\"size\": [64, 0]}", 1},
          {"{\n\"ground\": {}}", 1},
          {"[64, 64]", 1},
          {"{\"size\":\n[64, 64]", 2}}) {
        faults.clear();
        std::string name = "Broken" + std::to_string(++count) + ".paint";
        Write(name, text);
        auto paper = Assets::Get<Texture>(name);
        ASSERT_TRUE(paper) << text;
        EXPECT_EQ(paper->width(), 1) << text;
        ASSERT_EQ(faults.size(), 1u) << text;
        bool isTold = faults[0].starts_with(name + ":" + std::to_string(line)) ||
                      faults[0].starts_with(name + ": [json.exception.parse_error.101] parse error at line " +
                                            std::to_string(line));
        EXPECT_TRUE(isTold) << faults[0];
    }
}

TEST_F(ShapeTest, ACachedPaintingIsTheSameAsAFreshOne) {
    Write(
        "Plank.paint",
        R"({"size": [48, 32], "ground": {"ground": "Planks", "seed": 3}, "layers": [{"disc": [20, 16, 9], "fill": "#C8321F"}], "bumps": 0.8})");
    // Clearing Assets forces each call past the textures in memory, to the cache on disk or to a
    // new drawing.
    auto load = [&] {
        Assets::Clear();
        auto texture = Assets::Get<Texture>("Plank.paint");
        EXPECT_TRUE(texture->normals);
        return std::pair{texture->pixels(), texture->normals->pixels()};
    };
    // The first load finds an empty cache and draws; the second can read what the first stored.
    // Cut-off files must then lead to the same pixels again, not to a damaged picture.
    auto fresh = load();
    EXPECT_EQ(fresh, load());
    for (auto& file : std::filesystem::recursive_directory_iterator(folder / "cache"))
        if (file.is_regular_file()) std::filesystem::resize_file(file, 1000);  // the disk was full
    EXPECT_EQ(fresh, load());
    // Only the seed differs, 3 becoming 4, under the same file name. A cache that went by name
    // alone would return the old planks.
    Write(
        "Plank.paint",
        R"({"size": [48, 32], "ground": {"ground": "Planks", "seed": 4}, "layers": [{"disc": [20, 16, 9], "fill": "#C8321F"}], "bumps": 0.8})");
    EXPECT_NE(fresh, load()) << "a changed painting is drawn anew";
    EXPECT_TRUE(faults.empty());
}

TEST_F(ShapeTest, PaintingsThatNobodyUsesAreForgottenAfterAMonth) {
    const auto cache = folder / "cache/lamplit/paint";
    std::filesystem::create_directories(folder / "content/Few");
    Write("Few/Plank.paint", R"({"size": [8, 8], "ground": {"ground": "Planks"}})");
    Assets::Get<Texture>("Few/Plank.paint");
    ASSERT_EQ(std::distance(std::filesystem::directory_iterator(cache), {}), 1);
    auto mine = std::filesystem::directory_iterator(cache)->path();
    // Appending creates a missing file and leaves the content of an existing one alone. The time
    // is set last, because creating the file stamps it with the present.
    auto ago = [&](const std::filesystem::path& file, int days) {
        std::ofstream(file, std::ios::app);
        auto now = std::filesystem::file_time_type::clock::now();
        std::filesystem::last_write_time(file, now - std::chrono::days(days));
    };
    // Three cases: old but still used by a painting in Few, old and unused, and unused but only 20
    // days old. Just the second may go.
    ago(mine, 40), ago(cache / "changed", 40), ago(cache / "another-checkout's", 20);
    PaintedTexture::PaintAhead("Few");
    // The clearing happens in the background, so the test looks again every 10 ms, for about 5
    // seconds at most, and goes on as soon as the file is gone.
    for (int i = 0; i < 500 && std::filesystem::exists(cache / "changed"); i++)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    PaintedTexture::StopPainting();
    EXPECT_FALSE(std::filesystem::exists(cache / "changed"));
    EXPECT_TRUE(std::filesystem::exists(cache / "another-checkout's"));
    EXPECT_TRUE(std::filesystem::exists(mine));
}
