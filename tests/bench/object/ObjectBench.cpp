/*
 * Measures the object system: a frame over a large level, and the making and ending of a puppet
 * from a template. Both work on the one global World and clear it when they are done, so that the
 * next benchmark finds it empty.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "engine/asset/Assets.h"
#include "engine/asset/Template.h"

using namespace Engine;

namespace {

// Size and name are listed in the macro, and the prefab below gives both of them by these names.
struct Plain : Component {
    LAMPLIT_OBJECT(Plain, (Component), size, name)
    float size = 1;
    std::string name;
};

struct Turning : Component {
    void OnFrame() override { transform().Rotate({0, 1, 0}); }
};

}  // namespace

// A level: 2,000 objects, of which 300 have something to do in each frame.
static void FrameOf2000Objects(benchmark::State& state) {
    for (int i = 0; i < 2000; i++) {
        auto& object = SceneObject::Create("object");
        object.AddComponent<Plain>();
        // Three in each twenty, so 100 * 3 = 300 objects turn.
        if (i % 20 < 3) object.AddComponent<Turning>();
    }
    for (auto _ : state) {
        World::RunPhysicsSteps();
        World::RunFrameSteps();
        World::RunAfterFrameSteps();
        World::EndFrame(0.03f);
    }
    World::Clear();
}
BENCHMARK(FrameOf2000Objects)->Unit(benchmark::kMicrosecond);

// A puppet of 20 limbs, made and ended.
static void TemplateOf20Objects(benchmark::State& state) {
    auto folder = std::filesystem::temp_directory_path() / "lamplit-bench";
    std::filesystem::create_directories(folder);
    Json limbs = Json::array();
    // 19 limbs and the root make 20 objects.
    for (int i = 0; i < 19; i++)
        limbs.push_back({{"name", "Limb" + std::to_string(i)},
                         {"position", {0, i, 0}},
                         {"Plain", {{"size", i}, {"name", "limb"}}}});
    // The stream is a temporary, so the file is flushed and closed at the end of this line, before
    // the template is read from it.
    std::ofstream(folder / "Puppet.prefab") << Json{{"name", "Puppet"}, {"children", limbs}};
    Classes::Add<Transform>();
    Classes::Add<Plain>();
    AddAssetClasses();
    Assets::AddRoot(folder);
    auto puppet = Assets::Get<Template>("Puppet.prefab");
    // Each puppet is destroyed in the round that made it, so the world does not grow while timing.
    for (auto _ : state) World::DestroyNow(puppet->Instantiate());
    puppet = nullptr;
    Assets::Clear();
    World::Clear();
    std::filesystem::remove_all(folder);
}
BENCHMARK(TemplateOf20Objects)->Unit(benchmark::kMicrosecond);
