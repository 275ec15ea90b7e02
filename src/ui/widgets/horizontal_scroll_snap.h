#pragma once

#include <optional>

#include "engine/ui/scroll_view.h"
#include "ui/widgets/generic_button.h"

namespace Vornholt::UI {

/// Makes each child of a scroll view's content a page, and eases to a page when a drag ends. Unlike the carousel it
/// needs no view model. It does nothing until `Refresh` has laid the pages out.
class HorizontalScrollSnap final : public Component,
                                   public Engine::BeginDragHandler,
                                   public Engine::DragHandler,
                                   public Engine::EndDragHandler {
public:
    Ref<SceneObject> Pagination;  // optional: its children have a toggle each
    Ref<GenericButton> PrevButton, NextButton;
    int32_t StartingScreen = 1;  // counts from 1
    bool UseFastSwipe = true;
    float FastSwipeThreshold = 100;  // units
    int32_t FastSwipeFrames = 30;
    float LerpSpeed = 7.5f;  // per second

    Engine::Event<int32_t> ScreenChanged;

    void Refresh();
    /// The one nearest to where the content stands.
    int32_t CurrentScreen() const;
    void NextScreen() { LerpToScreen(CurrentScreen() + 1); }
    void PreviousScreen() { LerpToScreen(CurrentScreen() - 1); }
    // Jumps or glides to a page; one that does not exist is ignored.
    void GoToScreen(int32_t screen);
    void LerpToScreen(int32_t screen);

    void OnWake() override;
    void OnFrame() override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent&) override { easesTo_.reset(); }
    void OnEndDrag(Engine::PointerEvent& event) override;

    static void Fields(auto&& f) {
        using Self = HorizontalScrollSnap;
        f(Member<&Self::Pagination>);
        f(Member<&Self::PrevButton>);
        f(Member<&Self::NextButton>);
        f(Member<&Self::StartingScreen>);
        f(Member<&Self::UseFastSwipe>);
        f(Member<&Self::FastSwipeThreshold>);
        f(Member<&Self::FastSwipeFrames>);
        f(Member<&Self::LerpSpeed>);
    }

private:
    bool Exists(int32_t screen) const { return Enabled() && screen >= 0 && screen < screens_; }
    /// How far the content has moved to the left.
    float Scrolled() const { return -content_->AnchoredPosition().X; }
    void ScrollTo(float distance);
    void ShowScreen(int32_t screen);

    Ref<Engine::Rectangle> content_;
    int32_t screens_ = 0, lastScreen_ = 0;
    float pageWidth_ = 0;
    std::optional<int32_t> easesTo_;
    float dragBeganAt_ = 0;
    int32_t dragBeganOn_ = 0, framesSinceDragBegan_ = 0;
};

}  // namespace Vornholt::UI
