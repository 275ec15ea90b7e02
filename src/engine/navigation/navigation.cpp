/*
 * Finds out whether there is a mesh to ask before any question goes on to it. MeshFor gives null
 * for a mask of 0, for numbers that are not finite and when no surface is current. Each caller
 * turns null into its own kind of nothing: no point, a ray stopped at its start, or false.
 */
#include "engine/navigation/navigation.h"

#include "engine/core/log.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/navigation/navigation_surface.h"

namespace Engine {

namespace {

/// None when there is nothing to find.
const NavigationMesh* MeshFor(int areaMask, const Vector3& a, const Vector3& b, float distance = 0) {
    if (!a.IsFinite() || !b.IsFinite() || !std::isfinite(distance)) {
        static bool logged = false;
        if (!std::exchange(logged, true)) {
            Logger::Get("Navigation").Error("A query of the navigation mesh held a number that is not finite");
        }
        return nullptr;
    }
    NavigationSurface* surface = areaMask != 0 ? NavigationSurface::Current() : nullptr;
    return surface ? &surface->Mesh() : nullptr;
}

}  // namespace

std::optional<Vector3> Navigation::Sample(const Vector3& point, float distance, int areaMask) {
    const NavigationMesh* mesh = MeshFor(areaMask, point, point, distance);
    return mesh ? mesh->Sample(point, distance) : std::nullopt;
}

Navigation::RayHit Navigation::Raycast(const Vector3& from, const Vector3& to, int areaMask) {
    const NavigationMesh* mesh = MeshFor(areaMask, from, to);
    return mesh ? mesh->Raycast(from, to) : RayHit{true, from};
}

bool Navigation::Path(const Vector3& from, const Vector3& to, int areaMask, std::vector<Vector3>& corners) {
    // Emptied here as well, since without a mesh no later call would remove the corners of an
    // earlier path.
    corners.clear();
    const NavigationMesh* mesh = MeshFor(areaMask, from, to);
    return mesh && mesh->Path(from, to, corners);
}

}  // namespace Engine
