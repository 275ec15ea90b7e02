#include <benchmark/benchmark.h>

#include "ui/framework/layout_world.h"
#include "ui/framework/squad.h"

namespace Vornholt::UI {

namespace {

/// 75 rows of four objects, with 150 bindings.
struct CrowdedScreen : LayoutWorld {
    CrowdedScreen() {
        std::string rows;
        for (int i = 0; i < 75; ++i) {
            rows +=
                R"(<object template="UserInterface/Row" size="0 6"><object template="UserInterface/Value" bind="Leader.Name"/>
                <object template="UserInterface/Button" text="ui.text.send" click="LeaveCommand"/></object>)";
        }
        Model->Leader = std::make_shared<Pilot>("Ann");
        Root = &Show(R"(<object template="UserInterface/Column" spacing="0">)" + rows + "</object>", Model);
    }
    void TestBody() override {}

    using LayoutWorld::Canvas;
    const std::shared_ptr<Squad> Model = std::make_shared<Squad>();
    SceneObject* Root = nullptr;
};

void NothingChanges(benchmark::State& state) {
    CrowdedScreen screen;
    for (auto _ : state) Engine::Loop::Frame(0);
}
BENCHMARK(NothingChanges)->Unit(benchmark::kMicrosecond);

void ANotificationChangesNothing(benchmark::State& state) {
    CrowdedScreen screen;
    for (auto _ : state) {
        screen.Model->NotifyViewModelChanged();
        Engine::Loop::Frame(0);
    }
}
BENCHMARK(ANotificationChangesNothing)->Unit(benchmark::kMicrosecond);

void AScreenOf300ObjectsIsOpenedLaidOutAndClosed(benchmark::State& state) {
    CrowdedScreen screen;
    screen.Root->SetActive(false);
    for (auto _ : state) {
        SceneObject* opened = Instantiate(*screen.Root, screen.Canvas->Object());
        opened->SetActive(true);
        View::Show(*opened, screen.Model);
        Engine::Loop::Frame(0);
        DestroyNow(opened);
    }
}
BENCHMARK(AScreenOf300ObjectsIsOpenedLaidOutAndClosed)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Vornholt::UI
