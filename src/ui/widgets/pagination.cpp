/*
 * Shows the current page in several forms. The controls follow a carousel: its events and
 * `OnEnable` lead to `Regenerate`, which starts a routine that waits for the end of the frame and
 * then calls the `ShowPage` of the derived class. `PageIndicator` and `PaginationItem` know no
 * carousel and change only when their callers say so.
 */
#include "ui/widgets/pagination.h"

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/text.h"
#include "engine/ui/text.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<PaginationListItemViewModel, PaginationListControl, PaginationPageCounterListControl,
                                 PageIndicator, PaginationItem>);
}

void PaginationControl::OnWake() {
    Carousel->OnTouchReleased.Add(this, &PaginationControl::OnPageChosen);
    Carousel->OnScreenChanged.Add(this, &PaginationControl::OnPageChosen);
    Carousel->OnContentSizeChanged.Add(this, &PaginationControl::Regenerate);
}

void PaginationControl::Regenerate() {
    // Several events in one frame share the routine that is already waiting. An inactive control
    // skips them and catches up in `OnEnable`.
    if (IsActive() && !pending_.IsRunning()) pending_ = StartRoutine(ShowAfterLayout());
}

Engine::Routine PaginationControl::ShowAfterLayout() {
    co_await Engine::EndOfFrame();
    // Read after the wait, so the latest page counts and not the one that an event reported.
    ShowPage(Carousel->CurrentScreen(), Carousel->ScreenCount());
}

void PaginationListControl::ShowPage(int32_t page, int32_t pageCount) {
    BoundList items;
    // A single page leaves the list empty, so dots from an earlier, longer carousel do not stay.
    for (int32_t index = 0; pageCount > 1 && index < pageCount; ++index) {
        const auto item = std::make_shared<PaginationListItemViewModel>();
        item->PageIndex = index;
        item->IsSelected = index == page;
        items.emplace_back(item);
    }
    dots_.Show(items, *Object(), *ItemTemplate);
}

void PaginationPageCounterListControl::ShowPage(int32_t page, int32_t pageCount) {
    Engine::Require(Object()->GetComponent<Engine::Text>())
        .SetContent(Engine::Format("{0} / {1}", page + 1, pageCount));
}

void PageIndicator::Init(int32_t pageCount, int32_t selectedPage) {
    for (const auto& symbol : std::exchange(symbols_, {})) {
        if (symbol) Destroy(symbol->Object());
    }
    for (int32_t page = 0; pageCount > 1 && page < pageCount; ++page) {
        SceneObject* symbol = SceneObject::Create("PageSymbol" + std::to_string(page), Object());
        Engine::Rectangle::Of(*symbol);
        symbols_.emplace_back(symbol->AddComponent<Engine::Image>())->SetKeepsAspect(true);
    }
    SetSelectedPage(selectedPage);
}

void PageIndicator::SetSelectedPage(int32_t page) {
    // A page out of range leaves each symbol with the unselected sprite.
    for (int32_t i = 0; const auto& symbol : symbols_) symbol->SetSprite(i++ == page ? PageSelected : PageNotSelected);
}

void PaginationItem::SetState(PaginationState state) {
    state_ = state;
    // All images get the same sprite. The state is the index, so the sprites must stand in the
    // order of `PaginationState`.
    for (const auto& image : StateImages) image->SetSprite(Engine::At(StateSprites, state));
}

}  // namespace Vornholt::UI
