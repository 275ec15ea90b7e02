#include <benchmark/benchmark.h>

#include "engine/core/time.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/navigation/navigation_surface.h"
#include "engine/physics/battlefield.h"

// One tick's ways on the battlefield, on which a hundred units stand in the way, beside the same calls made straight to
// the navigation library on the same mesh.
namespace Engine {

namespace {

struct Way {
    Vector3 From, To;
};

struct TickOfWays {
    Battlefield Field;
    NavigationMesh* Mesh;
    std::vector<Way> Ways;

    TickOfWays() {
        auto* surface = SceneObject::Create("Ground")->AddComponent<NavigationSurface>();
        for (const CharacterController* unit : Field.Units) {
            auto* obstacle = unit->Object()->AddComponent<NavigationObstacle>();
            obstacle->Radius = unit->Radius();
            obstacle->Height = unit->Height();
            obstacle->Center = unit->Center();
        }
        Mesh = &surface->Mesh();
        for (int i = 0; i < 500; ++i) Loop::Frame(Time::StepLength());
        while (Ways.size() < 10) {
            const Vector3 from = Field.OnGround(Field.AnyPlace(), 0), to = from + Field.AnyDirection() * 200;
            if (Mesh->Sample(from, 0) && Mesh->Sample(Field.OnGround(to, 0), 0)) Ways.push_back({from, to});
        }
    }
};

void Paths(benchmark::State& state) {
    TickOfWays work;
    std::vector<Vector3> corners;
    for (auto _ : state) {
        for (const Way& way : work.Ways) {
            if (!Navigation::Path(way.From, way.To, -1, corners)) state.SkipWithError("There is no way");
        }
    }
}

void PathsOfTheLibrary(benchmark::State& state) {
    const TickOfWays work;
    dtNavMeshQuery query;
    query.init(&work.Mesh->PathMesh(), 8192);
    dtQueryFilter filter;
    filter.setAreaCost(Ground::Occupied, 20);
    std::vector<dtPolyRef> polygons(2048);
    std::vector<Vector3> corners(256);
    constexpr float around[3] = {2, 4, 2};
    for (auto _ : state) {
        for (const Way& way : work.Ways) {
            dtPolyRef first = 0, last = 0;
            Vector3 from, to;
            int length = 0, count = 0;
            query.findNearestPoly(&way.From.X, around, &filter, &first, &from.X);
            query.findNearestPoly(&way.To.X, around, &filter, &last, &to.X);
            query.findPath(first, last, &from.X, &to.X, &filter, polygons.data(), &length, int(polygons.size()));
            query.findStraightPath(&from.X, &to.X, polygons.data(), length, &corners[0].X, nullptr, nullptr, &count,
                                   int(corners.size()));
            if (count < 2) state.SkipWithError("There is no way");
        }
    }
}

/// A unit comes to rest and leaves again.
void ObstacleComesAndGoes(benchmark::State& state) {
    const TickOfWays work;
    const Footprint footprint{work.Ways[0].From, 3.2f, 3.2f};
    for (auto _ : state) {
        work.Mesh->Add(footprint);
        work.Mesh->Update(4);
        work.Mesh->Remove(footprint);
        work.Mesh->Update(4);
    }
}

BENCHMARK(Paths)->Unit(benchmark::kMicrosecond);
BENCHMARK(PathsOfTheLibrary)->Unit(benchmark::kMicrosecond);
BENCHMARK(ObstacleComesAndGoes)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Engine
