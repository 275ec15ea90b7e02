#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer_event.h"
#include "engine/ui/scroll_view.h"
#include "ui/framework/view.h"

namespace Vornholt::UI {

/// Divides the content of the scroll view on its object into screens as wide as the viewport. A drag that is long or
/// fast enough leads to the next one. The object also has a `CanvasGroup`, which keeps touches off while it moves.
class Carousel final : public ViewControl, public Engine::DragHandler, public Engine::EndDragHandler {
public:
    Bound<int32_t> Screen;  // in both directions
    float LerpTime = 0.15f;
    float TriggerPercent = 25;         // of the viewport's width
    float TriggerAcceleration = 0.8f;  // pixels per millisecond

    Engine::Event<int32_t> OnScreenChanged;  // when it has arrived
    Engine::Event<int32_t> OnTouchReleased;  // with the screen that it will go to
    Engine::Event<> OnContentSizeChanged;

    int32_t CurrentScreen() const { return currentScreen_; }
    int32_t ScreenCount() const;
    void SnapToScreen(int32_t screen);
    void SnapToPrev() { SnapToScreen(currentScreen_ - 1); }
    void SnapToNext() { SnapToScreen(currentScreen_ + 1); }
    /// At once, and also beyond the last one.
    void JumpToScreen(int32_t screen);

    void OnWake() override;
    void OnLateFrame() override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) {
        f(Extends<Carousel, ViewControl>);
        f(Member<&Carousel::Screen>);
        f(Member<&Carousel::LerpTime>);
        f(Member<&Carousel::TriggerPercent>);
        f(Member<&Carousel::TriggerAcceleration>);
    }

private:
    void CreateBindings() override;
    Engine::Routine UpdateAfterLayout();
    void OnContentResized();
    void ArriveAt(int32_t screen);
    float ContentX() const;
    float RestingX() const;
    void MoveContentTo(float x);

    Ref<Engine::Rectangle> content_, viewport_;
    Ref<Engine::CanvasGroup> group_;
    int32_t currentScreen_ = 0;
    bool isDragged_ = false, isLerping_ = false;
    double lerpStartedAt_ = 0;
    float releasedX_ = 0;
    float lastDragSpeed_ = 0;
};

/// Cells that fill a page as wide as the parent row by row; the next page goes on to the right of it.
class PageLayoutGroup final : public Engine::LayoutGroup {
public:
    Vector2 CellSize() const { return cellSize_; }
    void SetCellSize(Vector2 size) { Change(cellSize_, size); }
    Vector2 Spacing() const { return spacing_; }
    void SetSpacing(Vector2 spacing) { Change(spacing_, spacing); }

    void Measure(Engine::Axis axis) override;
    void Arrange(Engine::Axis axis) override;

    static void Fields(auto&& f) {
        f(Extends<PageLayoutGroup, LayoutGroup>);
        f(Member<&PageLayoutGroup::cellSize_>);
        f(Member<&PageLayoutGroup::spacing_>);
    }

private:
    /// A page is as wide as the parent, and as high as the group itself.
    float PageSize(Engine::Axis axis) const;
    int CellsOnPage(Engine::Axis axis) const;
    /// What the cells of the first page take up along the axis.
    float Extent(Engine::Axis axis) const;

    Vector2 cellSize_{100, 100}, spacing_;
};

}  // namespace Vornholt::UI
