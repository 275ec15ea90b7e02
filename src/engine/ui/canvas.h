#pragma once

#include <memory>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "engine/render/active_list.h"
#include "engine/ui/rectangle.h"

namespace Engine {

class Camera;
class CanvasDrawList;

/// What is below it is drawn and can be touched. A canvas below another one lies where its object stands among its
/// siblings, unless it has a sorting order of its own; its other settings are those of the root. Switched off, it hides
/// what is below it.
class Canvas final : public Component, public ActiveList<Canvas> {
public:
    /// `Overlay` lies on the screen: world units are pixels, and the root's scale is the canvas scale. `Camera` fills
    /// the view of a camera. `World` stands in the world like a health bar; its rectangle and scale are as authored.
    CLASS_ENUM(RenderMode, int32_t, Overlay, Camera, World);

    Canvas();
    ~Canvas() override;

    RenderMode Mode() const { return mode_; }
    void SetMode(RenderMode mode);
    /// Draws a `Camera` canvas, and turns touches into places on a `World` canvas; none: the main camera.
    Engine::Camera* EventCamera() const;
    void SetCamera(const Ref<Engine::Camera>& camera);

    /// Pixels per canvas unit. On a `World` canvas only the sharpness of its texts.
    float ScaleFactor() const { return scaleFactor_; }
    void SetScaleFactor(float scale);
    /// How many canvas units 100 pixels of a sprite's border take.
    float ReferencePixelsPerUnit() const { return referencePixelsPerUnit_; }
    void SetReferencePixelsPerUnit(float units);
    /// Higher ones are drawn above lower ones.
    int SortingOrder() const { return sortingOrder_; }
    void SetSortingOrder(int order);

    /// No other canvas is above it in the tree.
    bool IsRoot() const;
    /// The nearest one at or above an object, and the one above all others; null when there is none.
    static Canvas* Around(const SceneObject& object);
    static Canvas* RootOf(const SceneObject& object);

    /// Drawn and sorted by itself, not as a part of the canvas above.
    bool IsOwnSheet() const { return sortingOrder_ != 0 || IsRoot(); }
    /// Takes the size of the screen or of the camera's view.
    void FitToView();
    CanvasDrawList& DrawList() { return *drawList_; }

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    static void Fields(auto&& f) {
        f(Member<&Canvas::mode_>);
        f(Member<&Canvas::camera_>);
        f(Member<&Canvas::planeDistance_>);
        f(Member<&Canvas::scaleFactor_>);
        f(Member<&Canvas::referencePixelsPerUnit_>);
        f(Member<&Canvas::sortingOrder_>);
    }
    using Requires = Rectangle;

private:
    void Changed();

    RenderMode mode_ = RenderMode::Overlay;
    Ref<Engine::Camera> camera_;
    float planeDistance_ = 10;  // metres ahead of the camera
    float scaleFactor_ = 1, referencePixelsPerUnit_ = 100;
    int sortingOrder_ = 0;
    std::unique_ptr<CanvasDrawList> drawList_;
};

/// Fades all below it, and lets touches through if it is told to. What has faded away can still be touched.
class CanvasGroup final : public Component {
public:
    float Alpha() const { return alpha_; }
    void SetAlpha(float alpha);
    bool BlocksRays() const { return blocksRays_; }
    void SetBlocksRays(bool blocks) { blocksRays_ = blocks; }

    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        f(Member<&CanvasGroup::alpha_>);
        f(Member<&CanvasGroup::blocksRays_>);
    }
    using Requires = Rectangle;

private:
    float alpha_ = 1;
    bool blocksRays_ = true;
};

/// What is below it is seen and touched only inside its rectangle, which must not be turned.
class Viewport final : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&&) {}
    using Requires = Rectangle;
};

}  // namespace Engine
