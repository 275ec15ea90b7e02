/*
 * Turns a pointer position into hits on the graphics of canvases or on colliders. For canvases,
 * `CanvasCast` walks down from the root canvas and numbers the graphics that take hits; sorting by
 * these numbers then puts the uppermost first. For colliders, a camera ray goes through the
 * physics and its hits are ordered by distance. Both append to the caller's list and add nothing
 * when they lack the canvas or camera they need.
 */
#include "engine/ui/raycaster.h"

#include <algorithm>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace Engine {

namespace {

static_assert(Registered<CanvasRaycaster>);
static_assert(Registered<ColliderRaycaster>);

/// Canvases of the same order lie on each other as they were switched on.
int RankOf(const Canvas& canvas) {
    const auto& all = Canvas::All();
    return static_cast<int>(std::ranges::find(all, &canvas) - all.begin());
}

/// Passes the graphics of a whole screen in the order in which they are drawn, whoever takes their hits: so those of
/// several raycasters can be compared, and nothing above a canvas is forgotten.
struct CanvasCast {
    CanvasRaycaster& Raycaster;
    const Camera* Through;
    Vector2 Point;
    std::vector<PointerHit>& Hits;
    int Count = 0;

    bool Contains(const Rectangle& rectangle) const {
        if (Through) return rectangle.Contains(Point, Through);
        // Without a camera, screen pixels are taken as world positions at z = 0.
        const Vector3 point = rectangle.Object()->ToLocal({Point.X, Point.Y, 0});
        return rectangle.Fitted().Contains({point.X, point.Y});
    }

    void Visit(SceneObject& object, const Canvas* sheet, bool isOurs) {
        if (auto* rectangle = object.GetComponent<Rectangle>()) {
            rectangle->Fit();
            const RectangleRoles& roles = rectangle->Roles();
            if (const Canvas* canvas = roles.Canvas) {
                if (!canvas->Enabled()) return;
                if (canvas->IsOwnSheet()) sheet = canvas;
                const auto* own = object.GetComponent<CanvasRaycaster>();
                // The nearest enabled raycaster, from a graphic upwards, owns it: one found here
                // replaces what was passed down.
                if (own && own->Enabled()) isOurs = own == &Raycaster;
            }
            // Leaves out everything below as well, from the count too.
            if (roles.Group && !roles.Group->BlocksRays()) return;
            const bool takes = roles.Graphic && roles.Graphic->TakesHits;
            if (takes) ++Count;
            const bool isInside = ((takes && isOurs) || roles.Viewport) && Contains(*rectangle);
            if (takes && isOurs && isInside) {
                // Rank outweighs count: the 15th graphic on rank 2 gets 200015, above all of rank
                // 1 as long as counts stay below 100000.
                Hits.push_back(
                    {&object, &Raycaster, 0, {}, {}, sheet->SortingOrder(), RankOf(*sheet) * 100'000 + Count});
            }
            // A viewport clips: with the pointer outside it, children that reach beyond its edge
            // can't be hit.
            if (roles.Viewport && !isInside) return;
        }
        for (SceneObject* child : object.Children()) {
            if (child->IsActive()) Visit(*child, sheet, isOurs);
        }
    }
};

}  // namespace

Camera* CanvasRaycaster::EventCamera() const {
    const Canvas* canvas = Canvas::RootOf(*Object());
    return canvas ? canvas->EventCamera() : nullptr;
}

void CanvasRaycaster::Raycast(const PointerEvent& event, std::vector<PointerHit>& hits) {
    const Canvas* canvas = Canvas::RootOf(*Object());
    if (!canvas) return;
    Camera* camera = canvas->EventCamera();
    if (!camera && canvas->Mode() != Canvas::RenderMode::Overlay) return;
    // Hits already in the list stay as they are; only those from here on are filled in and sorted.
    const size_t first = hits.size();
    CanvasCast{*this, camera, event.Position, hits}.Visit(*canvas->Object(), canvas, false);
    if (camera) {
        const Ray ray = camera->ScreenRay(event.Position);
        const Vector3 normal = -Object()->Forward();
        // One plane through this raycaster's object serves all its hits, so a graphic standing off
        // that plane still gets this distance. A ray that misses the plane gives 0.
        const float distance = ray.Hit(Plane(normal, Object()->Position())).value_or(0);
        for (size_t i = first; i < hits.size(); ++i) {
            hits[i].Distance = distance;
            hits[i].WorldPosition = ray.At(distance);
            hits[i].WorldNormal = normal;
        }
    }
    std::sort(hits.begin() + static_cast<ptrdiff_t>(first), hits.end(), [](const PointerHit& a, const PointerHit& b) {
        return a.SortingOrder != b.SortingOrder ? a.SortingOrder > b.SortingOrder : a.Depth > b.Depth;
    });
}

Camera* ColliderRaycaster::EventCamera() const {
    auto* own = Object()->GetComponent<Camera>();
    return own ? own : Camera::Main();
}

void ColliderRaycaster::Raycast(const PointerEvent& event, std::vector<PointerHit>& hits) {
    const Camera* camera = EventCamera();
    if (!camera) return;
    const Ray ray = camera->ScreenRay(event.Position);
    // A `LayerMask` of -1 has all bits set and leaves the camera's mask as it is.
    const auto mask = static_cast<uint32_t>(LayerMask & camera->LayerMask);
    const auto accepts = [this](Collider& collider) { return !Filter || Filter(collider); };
    // Kept as a member so that its memory is reused between calls.
    found_.clear();
    Physics::RayAll(ray.Origin, ray.Direction, camera->FarPlane - camera->NearPlane, mask, found_, accepts);
    std::ranges::sort(found_, {}, &CastHit::Distance);
    for (const CastHit& hit : found_) {
        hits.push_back({hit.Collider->Object(), this, hit.Distance, hit.Point, hit.Normal});
    }
}

}  // namespace Engine
