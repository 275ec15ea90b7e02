#pragma once

#include <functional>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/physics/physics.h"
#include "engine/render/active_list.h"
#include "engine/ui/pointer_event.h"

namespace Engine {

/// Finds what lies under a pointer.
class Raycaster : public Component, public ActiveList<Raycaster> {
public:
    /// None for what lies on the screen itself.
    virtual Camera* EventCamera() const = 0;
    /// Adds all hits, the uppermost first.
    virtual void Raycast(const PointerEvent& event, std::vector<PointerHit>& hits) = 0;

    void OnEnable() override { Add(this); }
    void OnDisable() override { Remove(this); }
};

/// Lets the graphics of its canvas take hits, those on canvases below it included, unless these have a raycaster of
/// their own.
class CanvasRaycaster final : public Raycaster {
public:
    Camera* EventCamera() const override;
    void Raycast(const PointerEvent& event, std::vector<PointerHit>& hits) override;

    static void Fields(auto&&) {}
};

/// Lets colliders take hits, seen through the camera on its object, else the main camera.
class ColliderRaycaster : public Raycaster {
public:
    int LayerMask = -1;  // only what the camera sees, too
    /// Whether a collider counts; none: all of them.
    std::function<bool(Collider&)> Filter;

    Camera* EventCamera() const override;
    void Raycast(const PointerEvent& event, std::vector<PointerHit>& hits) override;

    static void Fields(auto&& f) { f(Member<&ColliderRaycaster::LayerMask>); }

private:
    std::vector<CastHit> found_;
};

}  // namespace Engine
