/*
 * Lays the children of the scroll view's content side by side as pages and keeps track of which
 * one is in view. `GoToScreen` moves the content at once, while `LerpToScreen` only stores a
 * target in `easesTo_`, which `OnFrame` then approaches step by step. Without a target, `OnFrame`
 * derives the page from the content's position, so a free drag also updates the bullets and
 * buttons. Each of these paths reports through `ShowScreen`.
 */
#include "ui/widgets/horizontal_scroll_snap.h"

#include <cmath>

#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/ui/toggle.h"

namespace Vornholt::UI {

using Engine::Rectangle;

namespace {
static_assert(Engine::Registered<HorizontalScrollSnap>);
const Engine::AnimationOperation refresh("Refresh", &HorizontalScrollSnap::Refresh),
    next("NextScreen", &HorizontalScrollSnap::NextScreen),
    previous("PreviousScreen", &HorizontalScrollSnap::PreviousScreen);
}  // namespace

void HorizontalScrollSnap::OnWake() {
    content_ = Engine::Require(Object()->GetComponent<Engine::ScrollView>()).Content();
    if (PrevButton) PrevButton->OnClick.Add(this, &HorizontalScrollSnap::PreviousScreen);
    if (NextButton) NextButton->OnClick.Add(this, &HorizontalScrollSnap::NextScreen);
}

void HorizontalScrollSnap::Refresh() {
    const Vector2 size = Rectangle::Of(*Object()).Size();
    // Whole units keep the page offsets whole: a view 800.6 wide puts its pages at 0, 800 and
    // 1600.
    pageWidth_ = std::trunc(size.X);
    screens_ = 0;
    for (SceneObject* child : content_->Object()->Children()) {
        Rectangle& page = Rectangle::Of(*child);
        page.SetAnchor(Rectangle::Place::Left);
        page.SetAnchoredPosition({float(screens_++) * pageWidth_, 0});
        page.SetSizeDelta(size);
    }
    content_->SetAnchor(Rectangle::Place::FillLeft);
    content_->SetSizeDelta({float(screens_) * pageWidth_, 0});
    // With 3 pages, a `StartingScreen` of 5 becomes index 2, and 0 becomes index 0. Without pages,
    // index 0 does not exist and the call is ignored.
    GoToScreen(std::max(std::min(StartingScreen, screens_) - 1, 0));
}

int32_t HorizontalScrollSnap::CurrentScreen() const {
    // Rounds to the nearest page: 1250 scrolled at a width of 800 is 1.56, so page 2. The clamp
    // covers content dragged past either end, and the guard avoids a division by zero before the
    // first `Refresh`.
    return screens_ > 1 && pageWidth_ > 0 ? std::clamp(Engine::RoundToInt(Scrolled() / pageWidth_), 0, screens_ - 1)
                                          : 0;
}

void HorizontalScrollSnap::GoToScreen(int32_t screen) {
    if (!Exists(screen)) return;
    // A target left over from a glide would pull the content away again in the next frame.
    easesTo_.reset();
    ScrollTo(float(screen) * pageWidth_);
    ShowScreen(screen);
}

void HorizontalScrollSnap::LerpToScreen(int32_t screen) {
    if (!Exists(screen)) return;
    easesTo_ = screen;
    // Announces the target before the content gets there; `OnFrame` reports no pages in between
    // until the glide ends.
    ShowScreen(screen);
}

void HorizontalScrollSnap::OnFrame() {
    // Stops one past the limit, which is enough to tell that a drag was too slow.
    if (framesSinceDragBegan_ <= FastSwipeFrames) ++framesSinceDragBegan_;
    if (!easesTo_) return ShowScreen(CurrentScreen());
    const float target = float(*easesTo_) * pageWidth_;
    ScrollTo(Engine::Lerp(Scrolled(), target, LerpSpeed * Engine::Time::FrameTime()));
    // Each step covers only a share of the rest, so the glide ends when it is close enough.
    if (std::abs(Scrolled() - target) < 0.005f) easesTo_.reset();
}

void HorizontalScrollSnap::OnBeginDrag(Engine::PointerEvent&) {
    dragBeganAt_ = Scrolled();
    dragBeganOn_ = CurrentScreen();
    framesSinceDragBegan_ = 0;
}

void HorizontalScrollSnap::OnEndDrag(Engine::PointerEvent&) {
    if (!Object()->GetComponent<Engine::ScrollView>()->Horizontal) return;
    const float moved = Scrolled() - dragBeganAt_;
    const bool isSwipe =
        UseFastSwipe && framesSinceDragBegan_ <= FastSwipeFrames && std::abs(moved) > FastSwipeThreshold;
    // Counts from the page where the drag began. At a width of 800, a quick drag of 150 from page
    // 1 leads to page 2, although rounding would return to page 1.
    const int32_t neighbour = dragBeganOn_ + (moved > 0 ? 1 : -1);
    LerpToScreen(isSwipe && Exists(neighbour) ? neighbour : CurrentScreen());
}

void HorizontalScrollSnap::ScrollTo(float distance) {
    content_->SetAnchoredPosition({-distance, content_->AnchoredPosition().Y});
}

void HorizontalScrollSnap::ShowScreen(int32_t screen) {
    if (Pagination) {
        for (int32_t i = 0; const SceneObject* bullet : Pagination->Children()) {
            Engine::Require(bullet->GetComponent<Engine::Toggle>()).SetOn(i++ == screen);
        }
    }
    if (PrevButton) PrevButton->Interactable = screen > 0;
    if (NextButton) NextButton->Interactable = screen < screens_ - 1;
    // Stores the new page before raising, and raises only on a change. As `lastScreen_` starts at
    // 0, showing page 0 first raises nothing.
    if (std::exchange(lastScreen_, screen) != screen) ScreenChanged.Raise(screen);
}

}  // namespace Vornholt::UI
