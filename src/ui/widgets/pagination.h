#pragma once

#include <vector>

#include "engine/core/enum.h"
#include "engine/ui/image.h"
#include "ui/framework/entry_list.h"
#include "ui/widgets/carousel.h"

// What shows the player on which of several pages he is.
namespace Vornholt::UI {

/// Follows a carousel, once per frame and when the sizes of that frame are known.
class PaginationControl : public Component {
public:
    Ref<UI::Carousel> Carousel;

    void OnWake() override;
    void OnEnable() override { Regenerate(); }

    static void Fields(auto&& f) { f(Member<&PaginationControl::Carousel>); }

protected:
    virtual void ShowPage(int32_t page, int32_t pageCount) = 0;

private:
    void Regenerate();
    void OnPageChosen(int32_t) { Regenerate(); }
    Engine::Routine ShowAfterLayout();

    Engine::RoutineHandle pending_;
};

struct PaginationListItemViewModel final : GenericViewModel {
    int32_t PageIndex = 0;
    bool IsSelected = false;

    static void Fields(auto&& f) {
        f(Extends<PaginationListItemViewModel, GenericViewModel>);
        f(Member<&PaginationListItemViewModel::PageIndex>);
        f(Member<&PaginationListItemViewModel::IsSelected>);
    }
};

/// A dot for each page below its object; none for a single page.
class PaginationListControl final : public PaginationControl {
public:
    Ref<SceneObject> ItemTemplate;

    static void Fields(auto&& f) {
        f(Extends<PaginationListControl, PaginationControl>);
        f(Member<&PaginationListControl::ItemTemplate>);
    }

private:
    void ShowPage(int32_t page, int32_t pageCount) override;

    EntryList dots_;
};

/// "2 / 5" in the text on its object.
class PaginationPageCounterListControl final : public PaginationControl {
public:
    static void Fields(auto&& f) { f(Extends<PaginationPageCounterListControl, PaginationControl>); }

private:
    void ShowPage(int32_t page, int32_t pageCount) override;
};

/// Page symbols that code asks for.
class PageIndicator final : public Component {
public:
    Ref<Engine::Sprite> PageSelected, PageNotSelected;

    void Init(int32_t pageCount, int32_t selectedPage);
    void SetSelectedPage(int32_t page);

    static void Fields(auto&& f) {
        f(Member<&PageIndicator::PageSelected>);
        f(Member<&PageIndicator::PageNotSelected>);
    }

private:
    std::vector<Ref<Engine::Image>> symbols_;
};

ENUM(PaginationState, int32_t, Deselected, Selected, Locked);

class PaginationItem final : public Component {
public:
    std::vector<Ref<Engine::Image>> StateImages;
    std::vector<Ref<Engine::Sprite>> StateSprites;  // by state
    std::string TankDesignId;

    PaginationState State() const { return state_; }
    void SetState(PaginationState state);

    static void Fields(auto&& f) {
        f(Member<&PaginationItem::StateImages>);
        f(Member<&PaginationItem::StateSprites>);
    }

private:
    PaginationState state_ = PaginationState::Deselected;
};

}  // namespace Vornholt::UI
