#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"

namespace Engine {

/// Questions to the navigation mesh of the loaded map. Without one, and for numbers that are not finite, nothing is
/// found; the first such call is logged.
class Navigation {
public:
    /// "default" is all ground; other names have none.
    static int AreaMask(std::string_view name) { return name == "default" ? -1 : 0; }

    /// The nearest point of the mesh. Heights may differ by half a metre for nothing, and with distance 0 a tank that
    /// stands at a wall finds the mesh beside it.
    static std::optional<Vector3> Sample(const Vector3& point, float distance, int areaMask);

    struct RayHit {
        bool Stopped = false;  // by an edge of the mesh
        Vector3 Point;         // the last one on the mesh
    };
    /// Straight over the mesh. One that starts beside it is stopped at once.
    static RayHit Raycast(const Vector3& from, const Vector3& to, int areaMask);

    /// The corners of the path, the first being the start; a single one when both ends are the same. Both ends go to
    /// the nearest point of the mesh within 10 m, whatever their height: a target beside the mesh gives a path to its
    /// edge. False, and no corners, when an end finds no mesh or no path connects them.
    ///
    /// Obstacles are passed where there is room and crossed where there is none.
    static bool Path(const Vector3& from, const Vector3& to, int areaMask, std::vector<Vector3>& corners);
};

}  // namespace Engine
