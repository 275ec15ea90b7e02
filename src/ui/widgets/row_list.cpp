#include "ui/widgets/row_list.h"

#include "client/context/audio_controller.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/ui/scroll_view.h"

namespace Vornholt::UI {

using Engine::Rectangle;

void RowList::ResizeRows(size_t count) {
    for (; rows_.size() > count; rows_.pop_back()) {
        if (rows_.back()) Engine::Destroy(rows_.back().Get());
    }
    SceneObject* parent = ContentTransform ? ContentTransform.Get()
                          : ScrollRect     ? ScrollRect->Content()->Object()
                                           : Object();
    while (rows_.size() < count) rows_.emplace_back(Engine::Instantiate(*ListItemObjectTemplate, parent));
}

void RowList::OnPointerClick(Engine::PointerEvent& event) {
    const auto isUnderPointer = [&](SceneObject* object) {
        return object && Rectangle::Of(*object).Contains(event.Position, event.PressCamera.Get());
    };
    if (event.Dragging || ShownCount() == 0 || !isUnderPointer(ScrollRect ? ScrollRect->Object() : Object())) return;
    for (size_t i = 0; i < rows_.size(); ++i) {
        if (!isUnderPointer(rows_[i].Get())) continue;
        if (PlayClickSoundOnItemSelect) PlayClickSound();
        return SetItemSelected(static_cast<int>(i));
    }
}

void RowList::ScrollToTop() {
    if (IsActive() && ScrollRect) StartRoutine(LateScrollToTop());
}

Engine::Routine RowList::LateScrollToTop() {
    co_await Engine::EndOfFrame();
    ScrollRect->SetPositionAlong(Engine::Axis::Vertical, 1);
}

void RowList::ScrollToItem(SceneObject* row) {
    if (!row || !IsActive()) return;
    const Rectangle& item = Rectangle::Of(*row);
    const float startY = ScrollRect->Content()->AnchoredPosition().Y;
    // Both are measured upwards from the top of the view.
    const float top = startY + item.AnchoredPosition().Y + (1 - item.Pivot().Y) * item.Size().Y;
    const float bottom = top - item.Size().Y;
    const float viewHeight = Rectangle::Of(*ScrollRect->Object()).Size().Y;
    StartRoutine(LateScrollTo(startY - std::max(top, 0.f) - std::min(bottom + viewHeight, 0.f)));
}

Engine::Routine RowList::LateScrollTo(float targetY) {
    const float startY = ScrollRect->Content()->AnchoredPosition().Y;
    const double startTime = Engine::Time::FixedTime();
    for (float progress = 0; progress < 1;) {
        co_await Engine::EndOfFrame();
        const float elapsed = Engine::Time::FixedTime() - startTime;
        progress = elapsed < ScrollToItemAnimationTime ? elapsed / ScrollToItemAnimationTime : 1;
        ScrollRect->Content()->SetAnchoredPosition({0, Engine::Lerp(startY, targetY, progress)});
    }
}

}  // namespace Vornholt::UI
