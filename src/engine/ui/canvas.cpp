/*
 * Fits root canvases to the screen or to a camera's view, and keeps the rectangles informed about
 * canvases, groups and viewports. A setter stores its value and, through Changed, touches the
 * rectangle and fits the canvas again. The components enter themselves as roles of their
 * rectangle, where the draw list looks them up.
 */
#include "engine/ui/canvas.h"

#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas_draw_list.h"

namespace Engine {

namespace {
static_assert(Registered<Canvas>);
static_assert(Registered<CanvasGroup>);
static_assert(Registered<Viewport>);
}  // namespace

Canvas::Canvas() : drawList_(std::make_unique<CanvasDrawList>()) {}
// Defined here because the header only declares CanvasDrawList, and deleting it needs the whole
// type.
Canvas::~Canvas() = default;

void Canvas::Changed() {
    // Nothing is lost while it is inactive, as OnEnable calls this again.
    if (!IsActive()) return;
    Rectangle::Of(*Object()).Touch();
    FitToView();
}

void Canvas::SetMode(RenderMode mode) {
    mode_ = mode;
    Changed();
}

Camera* Canvas::EventCamera() const {
    if (mode_ == RenderMode::Overlay) return nullptr;
    return camera_ ? camera_.Get() : Camera::Main();
}

void Canvas::SetCamera(const Ref<Engine::Camera>& camera) {
    camera_ = camera;
    Changed();
}

void Canvas::SetScaleFactor(float scale) {
    if (scaleFactor_ == scale) return;
    scaleFactor_ = scale;
    Changed();
}

void Canvas::SetReferencePixelsPerUnit(float units) {
    if (referencePixelsPerUnit_ == units) return;
    referencePixelsPerUnit_ = units;
    Changed();
}

void Canvas::SetSortingOrder(int order) {
    if (sortingOrder_ == order) return;
    sortingOrder_ = order;
    Changed();
}

Canvas* Canvas::Around(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        if (auto* canvas = above->GetComponent<Canvas>()) return canvas;
    }
    return nullptr;
}

Canvas* Canvas::RootOf(const SceneObject& object) {
    Canvas* root = Around(object);
    for (Canvas* above = root; above;) {
        root = above;
        // The next search starts at the parent, since Around would give the same canvas again.
        above = root->Object()->Parent() ? Around(*root->Object()->Parent()) : nullptr;
    }
    return root;
}

bool Canvas::IsRoot() const { return !Object()->Parent() || !Around(*Object()->Parent()); }

void Canvas::FitToView() {
    // A nested canvas follows its root. The negated comparison also stops a factor that is not a
    // number, before the divisions below.
    if (mode_ == RenderMode::World || !IsRoot() || !(scaleFactor_ > 0)) return;
    const Vector2 pixels{static_cast<float>(Screen::Width), static_cast<float>(Screen::Height)};
    Vector3 center{pixels.X * 0.5f, pixels.Y * 0.5f, 0};
    float scale = scaleFactor_;
    if (const Engine::Camera* camera = EventCamera(); camera && mode_ == RenderMode::Camera) {
        const SceneObject& eye = *camera->Object();
        center = eye.Position() + eye.Forward() * planeDistance_;
        // The height of the view at the plane's distance, divided by the screen's pixels, is the
        // size of a pixel there. With 60 degrees, 10 metres and 1080 pixels that is 2 * 10 * tan
        // 30° / 1080, or about 0.0107 per canvas unit at a factor of 1.
        scale *= 2 * planeDistance_ * std::tan(camera->FieldOfView * 0.5f * 0.017453292f) / pixels.Y;
        Object()->SetRotation(eye.Rotation());
    }
    // Written only when it changes, since every write costs those who watch.
    if (const Vector3& now = Object()->LocalScale(); now.X != scale || now.Y != scale) {
        Object()->SetLocalScale({scale, scale, scale});
    }
    if (const Vector3& now = Object()->Position(); now.X != center.X || now.Y != center.Y || now.Z != center.Z) {
        Object()->SetPosition(center);
    }
    auto& rectangle = Rectangle::Of(*Object());
    // The scale undoes this division: 1920 pixels at a factor of 2 are 960 units, each drawn two
    // pixels wide.
    rectangle.SetSize(Axis::Horizontal, pixels.X / scaleFactor_);
    rectangle.SetSize(Axis::Vertical, pixels.Y / scaleFactor_);
}

// Unlike groups and viewports, a canvas keeps its role while it is disabled, because the draw list
// must still find it there to hide what is below it.
void Canvas::OnWake() { Rectangle::Of(*Object()).Enter(&RectangleRoles::Canvas, this); }

void Canvas::OnEnable() {
    Add(this);
    if (mode_ != RenderMode::World && IsRoot()) Rectangle::Of(*Object()).SetAnchor(Rectangle::Place::Center);
    Changed();
}

void Canvas::OnDisable() {
    Remove(this);
    Rectangle::Of(*Object()).Touch();
}

void Canvas::OnDestroy() { Rectangle::Of(*Object()).Leave(&RectangleRoles::Canvas, this); }

void CanvasGroup::SetAlpha(float alpha) {
    if (alpha_ == alpha) return;
    alpha_ = alpha;
    if (IsActive()) Rectangle::Of(*Object()).Touch();
}

void CanvasGroup::OnEnable() { Rectangle::Of(*Object()).Enter(&RectangleRoles::Group, this); }
void CanvasGroup::OnDisable() { Rectangle::Of(*Object()).Leave(&RectangleRoles::Group, this); }

void Viewport::OnEnable() { Rectangle::Of(*Object()).Enter(&RectangleRoles::Viewport, this); }
void Viewport::OnDisable() { Rectangle::Of(*Object()).Leave(&RectangleRoles::Viewport, this); }

}  // namespace Engine
