/*
 * Measures what a frame costs with a user interface on the screen, from one where nothing changes
 * to one where all texts, colours and the scale do. The world is built before the measured loop,
 * which runs whole frames. Each benchmark resets the loop before and after itself, since that
 * state is shared.
 */
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/crowded_screen.h"
#include "engine/ui/event_system.h"
#include "engine/ui/raycaster.h"

namespace Engine {

namespace {

struct Match {
    Match() {
        Loop::Reset();
        Root = SceneObject::Create("Canvas");
        Root->AddComponent<Canvas>();
        Root->AddComponent<CanvasRaycaster>();
        Root->AddComponent<EventSystem>();
        Screen = std::make_unique<CrowdedScreen>(*Root);
        // The first frame does the work of building everything, which must not be counted in the
        // measurement.
        Loop::Frame(0);
    }
    ~Match() { Loop::Reset(); }

    SceneObject* Root;
    std::unique_ptr<CrowdedScreen> Screen;
};

void NothingChanges(benchmark::State& state) {
    Match match;
    for (auto _ : state) Loop::Frame(0);
}
BENCHMARK(NothingChanges);

void TheMouseHovers(benchmark::State& state) {
    Match match;
    // Set once, as the pointer stays there; the difference to a frame without it is the price of
    // hovering.
    Input::SetPointer(Input::Mouse, {600, 300}, false);
    for (auto _ : state) Loop::Frame(0);
}
BENCHMARK(TheMouseHovers);

void OneTextChanges(benchmark::State& state) {
    Match match;
    int number = 0;
    for (auto _ : state) {
        // The number differs from that of the frame before, otherwise there might be nothing to
        // lay out again.
        match.Screen->Texts[70]->SetContent(std::to_string(number++ % 1000));
        Loop::Frame(0);
    }
}
BENCHMARK(OneTextChanges);

void EverythingChanges(benchmark::State& state) {
    Match match;
    int number = 0;
    for (auto _ : state) {
        const float share = static_cast<float>(++number % 100) / 100;
        match.Screen->Write(number);
        for (Image* image : match.Screen->Images) image->SetColor({share, 1, 1, 1});
        // Alternates between 1 and 1.1, so the scale is a new one in each frame.
        match.Root->GetComponent<Canvas>()->SetScaleFactor(number % 2 ? 1 : 1.1f);
        Loop::Frame(0);
    }
}
BENCHMARK(EverythingChanges)->Unit(benchmark::kMicrosecond);

void HealthBarsMove(benchmark::State& state) {
    Loop::Reset();
    std::vector<SceneObject*> units;
    for (int i = 0; i < 100; ++i) {
        SceneObject* bar = SceneObject::Create("bar", units.emplace_back(SceneObject::Create("unit")));
        // Inactive until it is complete, so the canvas is never active in another mode or with
        // some of its parts missing.
        bar->SetActive(false);
        bar->AddComponent<Canvas>()->SetMode(Canvas::RenderMode::World);
        for (int part = 0; part < 7; ++part) SceneObject::Create("part", bar)->AddComponent<Image>();
        bar->SetActive(true);
    }
    float place = 0;
    for (auto _ : state) {
        place += 0.1f;
        // Only the unit is moved; the bar follows as its child, while its seven images stay as
        // they are.
        for (SceneObject* unit : units) unit->SetPosition({place, 0, 0});
        Loop::Frame(0);
    }
    Loop::Reset();
}
BENCHMARK(HealthBarsMove);

}  // namespace

}  // namespace Engine
