#pragma once

#include <memory>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"

namespace Engine {

class NavigationMesh;

/// Makes a scene drivable: its solid scenery, inside a box around the object, becomes the navigation mesh that
/// `Navigation` asks. The mesh is made before anything in the scene starts, and once for the same scenery.
class NavigationSurface final : public Component {
public:
    static constexpr int Order = -200;  // scene mains ask for paths when they start

    Vector3 Size{500, 100, 500};
    float AgentRadius = 1.6f, AgentHeight = 3.2f, MaxClimb = 0.4f;  // metres
    float MaxSlope = 10;                                            // degrees

    NavigationSurface();
    ~NavigationSurface() override;

    NavigationMesh& Mesh();
    /// The surface of the map: the oldest one that is switched on; null when there is none.
    static NavigationSurface* Current();

    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override { Mesh(); }

    static void Fields(auto&& f) {
        f(Member<&NavigationSurface::Size>);
        f(Member<&NavigationSurface::AgentRadius>);
        f(Member<&NavigationSurface::AgentHeight>);
        f(Member<&NavigationSurface::MaxClimb>);
        f(Member<&NavigationSurface::MaxSlope>);
    }

private:
    std::unique_ptr<NavigationMesh> mesh_;
};

}  // namespace Engine
