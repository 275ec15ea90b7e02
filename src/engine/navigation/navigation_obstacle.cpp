/*
 * Keeps a footprint in the current surface's mesh for each enabled obstacle that rests. Once per
 * loop step the obstacles add or withdraw their footprints, and only then does the mesh update, so
 * it works with this step's changes. A set `surface_` means that mesh holds `footprint_`; hence
 * `Leave` must run before the footprint is replaced.
 */
#include "engine/navigation/navigation_obstacle.h"

#include <algorithm>
#include <vector>

#include "engine/core/field_table.h"
#include "engine/core/loop.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/navigation/navigation_surface.h"

namespace Engine {

namespace {

static_assert(Registered<NavigationObstacle>);

constexpr float movedFrom = 0.1f;     // metres
constexpr float settlesAfter = 0.5f;  // seconds
constexpr int tilesPerStep = 1;       // some 0.1 ms each

std::vector<NavigationObstacle*> obstacles;

const bool takesPart = [] {
    Loop::AddStep(Loop::Stage::Contacts, &NavigationObstacle::UpdateAll);
    return true;
}();

}  // namespace

NavigationObstacle::NavigationObstacle() = default;
NavigationObstacle::~NavigationObstacle() = default;

void NavigationObstacle::OnEnable() {
    obstacles.push_back(this);
    restingAt_ = Object()->Position();
    restingSince_ = Time::GameTime();
}

void NavigationObstacle::OnDisable() {
    std::erase(obstacles, this);
    Leave();
}

void NavigationObstacle::UpdateAll() {
    NavigationSurface* surface = NavigationSurface::Current();
    if (!surface) return;
    for (NavigationObstacle* obstacle : obstacles) obstacle->Update(*surface);
    surface->Mesh().Update(tilesPerStep);
}

void NavigationObstacle::Update(NavigationSurface& surface) {
    const Vector3& position = Object()->Position();
    // Measured from the last resting place, not from the last step, so slow drift adds up until it
    // counts as a move.
    if (Distance(position, restingAt_) > movedFrom) {
        restingAt_ = position;
        restingSince_ = Time::GameTime();
        Leave();
    }
    // Without `CarveOnlyStationary` a moved obstacle leaves above and is added again at its new
    // place in the same call.
    const bool rests = !CarveOnlyStationary || Time::GameTime() - restingSince_ >= settlesAfter;
    if (!Carve || !rests) return Leave();
    if (surface_ == &surface) return;
    Leave();
    // A way is that of an agent's middle: it keeps the agent's own radius away.
    const Vector3& scale = Object()->WorldScale();
    const float height = Height * scale.Y;
    // The base lies half a height under the centre. Radius 0.5 at scale 1 with an agent radius of
    // 1.6 keeps paths 2.1 away.
    footprint_ =
        std::make_unique<Footprint>(Footprint{Object()->ToWorld(Center) - Vector3::Up * (height / 2),
                                              Radius * std::max(scale.X, scale.Z) + surface.AgentRadius, height});
    surface.Mesh().Add(*footprint_);
    surface_ = &surface;
}

void NavigationObstacle::Leave() {
    if (surface_) surface_->Mesh().Remove(*footprint_);
    surface_ = nullptr;
}

}  // namespace Engine
