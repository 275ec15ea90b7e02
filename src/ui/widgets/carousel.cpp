#include "ui/widgets/carousel.h"

#include <cmath>

#include "client/context/audio_controller.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"

namespace Vornholt::UI {

using Engine::Along;
using Engine::Axis;
using Engine::Time;

namespace {
static_assert(Engine::Registered<Carousel, PageLayoutGroup>);
const Engine::AnimationOperation previous("SnapToPrev", &Carousel::SnapToPrev),
    next("SnapToNext", &Carousel::SnapToNext);
}  // namespace

void Carousel::OnWake() {
    const auto& view = Engine::Require(Object()->GetComponent<Engine::ScrollView>());
    content_ = view.Content();
    viewport_ = view.Viewport();
    group_ = Object()->GetComponent<Engine::CanvasGroup>();
    content_->DimensionsChanged.Add(this, &Carousel::OnContentResized);
}

void Carousel::CreateBindings() {
    Bind(Screen, [this](int32_t screen) {
        // During a drag and the snap after it the view model still holds the screen that is being left.
        if (!isDragged_ && !isLerping_ && (screen != currentScreen_ || ContentX() != RestingX())) ArriveAt(screen);
    });
    StartRoutine(UpdateAfterLayout());
}

Engine::Routine Carousel::UpdateAfterLayout() {
    co_await Engine::EndOfFrame();
    UpdateBindings();
}

int32_t Carousel::ScreenCount() const {
    if (!content_ || !viewport_) return 0;
    const float content = content_->Size().X, page = viewport_->Size().X;
    // Pages are seldom whole pixels wide. What is left of the content makes a page of its own from half a pixel on.
    return page < 1 ? 0 : Engine::ToInt(std::ceil((content - 0.5f) / page));
}

float Carousel::ContentX() const { return content_->AnchoredPosition().X; }

float Carousel::RestingX() const { return -float(currentScreen_) * viewport_->Size().X; }

void Carousel::MoveContentTo(float x) { content_->SetAnchoredPosition({x, content_->AnchoredPosition().Y}); }

void Carousel::OnDrag(Engine::PointerEvent& event) {
    isDragged_ = true;
    lastDragSpeed_ = Time::FrameTime() > 0 ? std::abs(event.Step.X / (Time::FrameTime() * 1000)) : 0;
}

void Carousel::OnEndDrag(Engine::PointerEvent& event) {
    isDragged_ = false;
    const bool isFar = std::abs(ContentX() - RestingX()) * 100 > TriggerPercent * viewport_->Size().X;
    const int32_t direction = event.PressPosition.X > event.Position.X ? 1 : -1;
    SnapToScreen(currentScreen_ + (isFar || lastDragSpeed_ > TriggerAcceleration ? direction : 0));
    OnTouchReleased.Raise(currentScreen_);
}

void Carousel::SnapToScreen(int32_t screen) {
    currentScreen_ = std::max(std::min(screen, ScreenCount() - 1), 0);
    if (auto* audio = Game::Client::AudioController::Current()) audio->PlaySwipeSound();
    releasedX_ = ContentX();
    lerpStartedAt_ = Time::GameTime();
    isLerping_ = true;
    group_->SetBlocksRays(false);
}

void Carousel::OnLateFrame() {
    if (!isLerping_) return;
    const float elapsed = Time::GameTime() - lerpStartedAt_;
    if (elapsed >= LerpTime) return JumpToScreen(currentScreen_);
    MoveContentTo(Engine::Lerp(releasedX_, RestingX(), elapsed / LerpTime));
}

void Carousel::JumpToScreen(int32_t screen) {
    ArriveAt(screen);
    WriteBack(Screen, screen);
}

void Carousel::ArriveAt(int32_t screen) {
    isLerping_ = false;
    group_->SetBlocksRays(true);
    currentScreen_ = screen;
    MoveContentTo(RestingX());
    OnScreenChanged.Raise(screen);
}

void Carousel::OnContentResized() {
    if (ScreenCount() > 0 && currentScreen_ >= ScreenCount()) JumpToScreen(0);
    if (!isDragged_ && !isLerping_) MoveContentTo(RestingX());
    OnContentSizeChanged.Raise();
}

// ---- Pages of cells ----

float PageLayoutGroup::PageSize(Axis axis) const {
    SceneObject& page = axis == Axis::Horizontal ? Engine::Require(Object()->Parent()) : *Object();
    return Along(Engine::Rectangle::Of(page).Size(), axis);
}

int PageLayoutGroup::CellsOnPage(Axis axis) const {
    const float room = PageSize(axis) - Margins().Both(axis), step = Along(cellSize_ + spacing_, axis);
    constexpr int most = 10'000;
    return step > 0 ? std::clamp(Engine::ToInt((room + Along(spacing_, axis) + 0.001f) / step), 1, most) : most;
}

float PageLayoutGroup::Extent(Axis axis) const {
    const int count = std::max(static_cast<int>(Children().size()), 1), columns = CellsOnPage(Axis::Horizontal);
    const int cells = std::min(axis == Axis::Horizontal ? count : (count - 1) / columns + 1, CellsOnPage(axis));
    return float(cells) * Along(cellSize_ + spacing_, axis) - Along(spacing_, axis);
}

void PageLayoutGroup::Measure(Axis axis) {
    const int perPage = CellsOnPage(Axis::Horizontal) * CellsOnPage(Axis::Vertical);
    const int pages = (static_cast<int>(Children().size()) + perPage - 1) / perPage;
    const float size = axis == Axis::Horizontal ? float(pages) * PageSize(axis) : Margins().Both(axis) + Extent(axis);
    SetInput(axis, {size, size, 0});
}

void PageLayoutGroup::Arrange(Axis axis) {
    const int columns = CellsOnPage(Axis::Horizontal), rows = CellsOnPage(Axis::Vertical);
    const float free = PageSize(axis) - Margins().Both(axis) - Extent(axis);
    const float start = Margins().Leading(axis) + free * ShareOf(ChildAlignment(), axis);
    const float step = Along(cellSize_ + spacing_, axis);
    for (int i = 0; Engine::Rectangle * child : Children()) {
        const int page = i / (columns * rows), column = i % columns, row = i / columns % rows;
        const float offset =
            axis == Axis::Horizontal ? float(page) * PageSize(axis) + float(column) * step : float(row) * step;
        PlaceChild(*child, axis, start + offset, Along(cellSize_, axis));
        ++i;
    }
}

}  // namespace Vornholt::UI
