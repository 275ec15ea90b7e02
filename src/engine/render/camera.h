#pragma once

#include <array>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "engine/math/color.h"
#include "engine/math/geometry.h"
#include "engine/render/active_list.h"
#include "engine/render/screen.h"
#include "engine/render/texture.h"

namespace Engine {

/// Sees the layers of its mask through a part of the screen, or draws them into a texture. Points on the screen are
/// pixels, points in the viewport 0 to 1, both from the lower left; their z is the distance ahead of the camera.
class Camera final : public Component, public ActiveList<Camera> {
public:
    float FieldOfView = 60;  // degrees, up and down
    float NearPlane = 0.3f, FarPlane = 1000;
    float Depth = 0;  // higher ones draw later
    int LayerMask = -1;
    Rect Viewport{0, 0, 1, 1};  // shares of the screen
    Ref<Texture> Target;
    /// Behind everything, and the colour of what is very far. On the screen, alpha 0 shows what earlier cameras drew.
    Color Background{0.1f, 0.12f, 0.15f, 1};

    /// The enabled one tagged "MainCamera", the oldest if there are several.
    static Camera* Main();

    Vector3 WorldToViewport(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const;
    Vector3 ViewportToScreen(const Vector3& point) const;
    /// From the near plane on.
    Ray ScreenRay(Vector2 point) const;

    /// Its part of the screen or target.
    Rect PixelRect() const;
    /// How far the view opens per metre ahead, sideways and upwards.
    Vector2 Slopes() const;

    /// Left, right, bottom, top, near, far; their normals point inwards.
    using Frustum = std::array<Plane, 6>;
    Frustum Planes() const;
    /// Whether some of the box may be seen.
    static bool Sees(const Frustum& planes, const Bounds& box);

    void OnEnable() override { Add(this); }
    void OnDisable() override { Remove(this); }

    static void Fields(auto&& f) {
        f(Member<&Camera::FieldOfView>);
        f(Member<&Camera::NearPlane>);
        f(Member<&Camera::FarPlane>);
        f(Member<&Camera::Depth>);
        f(Member<&Camera::LayerMask>);
        f(Member<&Camera::Viewport>);
        f(Member<&Camera::Target>);
        f(Member<&Camera::Background>);
    }
};

}  // namespace Engine
