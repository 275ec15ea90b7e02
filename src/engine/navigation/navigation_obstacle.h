#pragma once

#include <memory>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/vector.h"

namespace Engine {

class NavigationSurface;
struct Footprint;

/// An upright capsule that paths go round where there is room. The ground under it stays ground: who stands there still
/// finds the mesh, and where there is no other path one leads through.
class NavigationObstacle final : public Component {
public:
    float Radius = 0.5f, Height = 2;  // metres
    Vector3 Center;                   // relative to the object
    bool Carve = true;
    /// Only after half a second without moving by more than 0.1 m.
    bool CarveOnlyStationary = true;

    NavigationObstacle();
    ~NavigationObstacle() override;

    void OnEnable() override;
    void OnDisable() override;

    /// After the units have moved; the loop calls it.
    static void UpdateAll();

    static void Fields(auto&& f) {
        f(Member<&NavigationObstacle::Radius>);
        f(Member<&NavigationObstacle::Height>);
        f(Member<&NavigationObstacle::Center>);
        f(Member<&NavigationObstacle::Carve>);
        f(Member<&NavigationObstacle::CarveOnlyStationary>);
    }

private:
    void Update(NavigationSurface& surface);
    void Leave();

    Vector3 restingAt_;
    double restingSince_ = 0;         // game time
    Ref<NavigationSurface> surface_;  // that holds the footprint now
    std::unique_ptr<Footprint> footprint_;
};

}  // namespace Engine
