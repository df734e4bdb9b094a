/*
 * Measures the user interface on one fixed screen: laying it out, drawing it and finding what lies
 * under a point. The fixture builds the screen before each run and clears it afterwards, and the
 * benchmarks differ in what they do to it in their loops. Texts are changed through the pointers
 * kept in the fixture, which are good only until the world is cleared.
 */
#include <benchmark/benchmark.h>

#include "Checkout.h"
#include "engine/asset/Assets.h"
#include "engine/object/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/Text.h"

using namespace Engine;

namespace {

// A screen of 500 elements: 100 rows of a list, each a button with a plate, an icon and two texts.
struct Screenful : benchmark::Fixture {
    std::vector<Text*> names;

    void SetUp(benchmark::State&) override {
        // SetUp runs again for each benchmark run, but classes and the content root belong to the
        // process, so the static lets them be added once.
        static bool known = [] {
            Classes::Add<Transform>();
            AddAssetClasses();
            AddUiClasses();
            Assets::AddRoot(InCheckout("content/bundles"));
            return true;
        }();
        (void)known;
        // One opaque white sprite, 64 * 64 * 4 = 16384 bytes, is shared by all plates and icons.
        auto atlas = Sprite::Whole(Texture::Create(64, 64, std::vector<uint8_t>(64 * 64 * 4, 255)));
        atlas->border = 20;
        SceneObject& canvas = SceneObject::Create<RectTransform>("Canvas");
        canvas.AddComponent<Canvas>();
        SceneObject& list = SceneObject::Create<RectTransform>("List", &canvas);
        list.AddComponent<LayoutGroup>().flow = Flow::Grid;
        static_cast<RectTransform&>(list.transform()).SetSize({1900, 1000});
        for (int i = 0; i < 100; i++) {
            SceneObject& row = SceneObject::Create<RectTransform>("Row", &list);
            row.AddComponent<Image>().sprite = atlas;
            row.AddComponent<Button>();
            SceneObject::Create<RectTransform>("Icon", &row).AddComponent<Image>().sprite = atlas;
            for (const char* text : {"Peachwood sword", "三份朱砂"}) {
                auto& label = SceneObject::Create<RectTransform>("Text", &row).AddComponent<Text>();
                label.text = text;
                names.push_back(&label);
            }
            SceneObject::Create<RectTransform>("Line", &row).AddComponent<Image>();
        }
        // Laid out once here, so that the timed loops begin with a finished layout.
        Canvases::LayOut();
    }
    void TearDown(benchmark::State&) override {
        names.clear();
        World::Clear();
        Canvases::Clear();
    }
};

}  // namespace

BENCHMARK_F(Screenful, LaidOutWhileNothingChanges)(benchmark::State& state) {
    for (auto _ : state) Canvases::LayOut();
}

BENCHMARK_F(Screenful, Drawn)(benchmark::State& state) {
    size_t batches = 0;
    for (auto _ : state) batches = Canvases::Draw().size();
    state.counters["batches"] = double(batches);
}

BENCHMARK_F(Screenful, DrawnWithTenNewTexts)(benchmark::State& state) {
    int number = 0;
    for (auto _ : state) {
        // The ten labels of the first five rows. The number runs on, so each label differs from
        // what it showed a round before: 0, then 10, then 20.
        for (size_t i = 0; i < 10; i++) names[i]->text = std::to_string(number++ % 1000);
        Canvases::LayOut();
        benchmark::DoNotOptimize(Canvases::Draw());
    }
}

BENCHMARK_F(Screenful, Touched)(benchmark::State& state) {
    for (auto _ : state) {
        Canvases::LayOut();
        benchmark::DoNotOptimize(Canvases::HitTest({600, 300}));
    }
}
