/*
 * Converts between world, viewport and screen points and builds the planes that decide what a
 * camera may see. All of it rests on Slopes, the half width and half height of the view at
 * distance 1, which in turn follow from the field of view and the shape of PixelRect. ScreenRay is
 * the way back from WorldToScreen.
 */
#include "engine/render/camera.h"

#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Engine {

namespace {
static_assert(Registered<Camera>);

}  // namespace

Camera* Camera::Main() {
    for (Camera* camera : All()) {
        if (camera->Object()->Tag() == "MainCamera") return camera;
    }
    return nullptr;
}

Rect Camera::PixelRect() const {
    const float width = Target ? Target->Width() : Screen::Width, height = Target ? Target->Height() : Screen::Height;
    return {Viewport.X * width, Viewport.Y * height, Viewport.Width * width, Viewport.Height * height};
}

Vector2 Camera::Slopes() const {
    const Rect pixels = PixelRect();
    // Half the angle, since it opens equally up and down: 60 degrees give tan 30 = 0.577.
    const float up = std::tan(FieldOfView * 0.5f * DegreesToRadians);
    // A rectangle without height has no proportions, so it counts as square.
    return {pixels.Height > 0 ? up * pixels.Width / pixels.Height : up, up};
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    const Vector3 seen = Object()->Rotation().Inverse() * (point - Object()->Position());
    // Such a point lies level with the camera and has no projection; the middle stands in for it.
    if (seen.Z == 0) return {0.5f, 0.5f, 0};
    const Vector2 slopes = Slopes();
    // Behind the camera z is negative and x and y come out mirrored, so callers must look at z
    // before using them.
    return {0.5f + seen.X / (2 * slopes.X * seen.Z), 0.5f + seen.Y / (2 * slopes.Y * seen.Z), seen.Z};
}

Vector3 Camera::ViewportToScreen(const Vector3& point) const {
    const Rect pixels = PixelRect();
    return {pixels.X + point.X * pixels.Width, pixels.Y + point.Y * pixels.Height, point.Z};
}

Vector3 Camera::WorldToScreen(const Vector3& point) const { return ViewportToScreen(WorldToViewport(point)); }

Ray Camera::ScreenRay(Vector2 point) const {
    const Rect pixels = PixelRect();
    if (pixels.Width <= 0 || pixels.Height <= 0) return {Object()->Position(), Object()->Forward()};
    const Vector2 slopes = Slopes();
    const Vector3 ahead{(2 * (point.X - pixels.X) / pixels.Width - 1) * slopes.X,
                        (2 * (point.Y - pixels.Y) / pixels.Height - 1) * slopes.Y, 1};
    const Vector3 direction = Object()->Rotation() * ahead;
    // The direction still has a part of 1 straight ahead, so multiplying by NearPlane ends exactly
    // on the near plane. Normalizing it earlier would start slanted rays too close.
    return {Object()->Position() + direction * NearPlane, direction.Normalized()};
}

Camera::Frustum Camera::Planes() const {
    const Vector3& eye = Object()->Position();
    const Quaternion& rotation = Object()->Rotation();
    const Vector2 slopes = Slopes();
    const auto side = [&](const Vector3& inwards) { return Plane((rotation * inwards).Normalized(), eye); };
    const Vector3 forward = Object()->Forward();
    return {side({1, 0, slopes.X}),
            side({-1, 0, slopes.X}),
            side({0, 1, slopes.Y}),
            side({0, -1, slopes.Y}),
            Plane(forward, eye + forward * NearPlane),
            Plane(-forward, eye + forward * FarPlane)};
}

bool Camera::Sees(const Frustum& planes, const Bounds& box) {
    for (const Plane& plane : planes) {
        // The corner that lies farthest inwards.
        const Vector3 corner{plane.Normal.X > 0 ? box.Max.X : box.Min.X, plane.Normal.Y > 0 ? box.Max.Y : box.Min.Y,
                             plane.Normal.Z > 0 ? box.Max.Z : box.Min.Z};
        // If even this corner is outside one plane, the whole box is. A box beyond a corner of the
        // view can still pass all six.
        if (plane.DistanceTo(corner) < 0) return false;
    }
    return true;
}

}  // namespace Engine
