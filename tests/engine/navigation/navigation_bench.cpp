/*
 * Measures path finding on the battlefield twice, through the engine's Navigation calls and
 * through Detour directly, and apart from that an obstacle that comes and goes. WithWays wraps
 * either kind of tick work, puts a surface and obstacles into its field and picks ten routes,
 * which Tick and RawTick then search.
 */
#include "engine/core/time.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/navigation/navigation_obstacle.h"
#include "engine/navigation/navigation_surface.h"
#include "engine/physics/tick_of_work.h"

// One tick's ways on the battlefield, on which a hundred units stand in the way, and with them the whole tick.
namespace Engine {

namespace {

/// Adds ten ways of 200 m to a tick's work.
template <class Work>
struct WithWays : Work {
    struct Way {
        Vector3 From, To;
    };
    NavigationMesh* Mesh;
    std::vector<Way> Ways;
    std::vector<Vector3> Corners;

    WithWays() {
        auto* surface = SceneObject::Create("Ground")->AddComponent<NavigationSurface>();
        for (const CharacterController* unit : this->Field.Units) {
            auto* obstacle = unit->Object()->template AddComponent<NavigationObstacle>();
            obstacle->Radius = unit->Radius();
            obstacle->Height = unit->Height();
            obstacle->Center = unit->Center();
        }
        Mesh = &surface->Mesh();
        // Obstacles enter the mesh only after their unit has rested for some steps, so the loop
        // runs before a route is picked.
        for (int i = 0; i < 500; ++i) Loop::Frame(Time::StepLength());
        while (Ways.size() < 10) {
            const Vector3 from = this->Field.OnGround(this->Field.AnyPlace(), 0);
            const Vector3 to = from + this->Field.AnyDirection() * 200;
            // Starts lie up to 230 m from the middle, so one at X 200 heading along X would end at
            // 400, off the 500 m field, and is drawn anew. The end is put on the ground only for
            // this check.
            if (Mesh->Sample(from, 0) && Mesh->Sample(this->Field.OnGround(to, 0), 0)) Ways.push_back({from, to});
        }
    }
};

void Require(bool found) {
    if (!found) throw std::logic_error("There is no way");
}

struct Tick : WithWays<TickOfWork> {
    void FindPaths() {
        for (const Way& way : Ways) Require(Navigation::Path(way.From, way.To, -1, Corners));
    }
    /// A unit comes to rest and leaves again.
    void MoveAnObstacle() {
        const Footprint footprint{Ways[0].From, 3.2f, 3.2f};
        Mesh->Add(footprint);
        Mesh->Update(4);
        // Taking the same footprint out again leaves the mesh as it was, so each repetition does
        // the same work.
        Mesh->Remove(footprint);
        Mesh->Update(4);
    }
    void Whole() {
        Drive();
        Look();
        Shoot();
        FindPaths();
    }
};

/// The same calls made straight to the libraries.
struct RawTick : WithWays<RawTickOfWork> {
    dtNavMeshQuery Query;
    dtQueryFilter Filter;
    std::vector<dtPolyRef> Polygons = std::vector<dtPolyRef>(2048);

    RawTick() {
        Query.init(&Mesh->PathMesh(), 8192);
        // Occupied ground costs 20 times its length, so a route crosses it only where going round
        // would cost more.
        Filter.setAreaCost(Ground::Occupied, 20);
        Corners.resize(256);
    }
    void FindPaths() {
        constexpr float around[3] = {2, 4, 2};
        for (const Way& way : Ways) {
            dtPolyRef first = 0, last = 0;
            Vector3 from, to;
            int length = 0, count = 0;
            Query.findNearestPoly(&way.From.X, around, &Filter, &first, &from.X);
            Query.findNearestPoly(&way.To.X, around, &Filter, &last, &to.X);
            Query.findPath(first, last, &from.X, &to.X, &Filter, Polygons.data(), &length, int(Polygons.size()));
            Query.findStraightPath(&from.X, &to.X, Polygons.data(), length, &Corners[0].X, nullptr, nullptr, &count,
                                   int(Corners.size()));
            // A start and an end make two corners. An end without a polygon leaves count at 0 and
            // throws here.
            Require(count >= 2);
        }
    }
    void Whole() {
        Drive();
        Look();
        Shoot();
        FindPaths();
    }
};

const bool registered = [] {
    Compare<Tick, &Tick::FindPaths, RawTick, &RawTick::FindPaths>("10 paths of 200 m");
    Compare<Tick, &Tick::Whole, RawTick, &RawTick::Whole>("the whole tick");
    return true;
}();
BENCHMARK(Repeat<Tick, &Tick::MoveAnObstacle>)->Name("an obstacle comes and goes")->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Engine
