#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "client/context/generic_view_model.h"
#include "engine/core/enum.h"

// The steps of the lobby's guided tutorials. The layout of a step is UserInterface/Highlights/<id>.
namespace Vornholt::UI {

ENUM(HighlightId, int32_t, None, TutorialHighlight, TutorialNarration, TutorialFreeHighlight);

class IHighlightViewModel : public GenericViewModel {
public:
    virtual UI::HighlightId HighlightId() const = 0;

    bool Active() const { return active_; }
    void SetActive(bool active);
    /// Run when the step becomes active, and when that ends.
    std::function<void()> OnEnable, OnDisable;

    Engine::Event<IHighlightViewModel&> OnClose;
    Command Close();

    bool OverPopUp = false;
    std::string TutorialMessageResourceId;  // an id, or the text itself

    static void Fields(auto&& f) {
        f(Extends<IHighlightViewModel, GenericViewModel>);
        f(Member<&IHighlightViewModel::Close>);
        f(Member<&IHighlightViewModel::TutorialMessageResourceId>);
    }

private:
    bool active_ = false;
};

/// A message and nothing else.
struct TutorialNarrationViewModel final : IHighlightViewModel {
    UI::HighlightId HighlightId() const override { return UI::HighlightId::TutorialNarration; }

    static void Fields(auto&& f) { f(Extends<TutorialNarrationViewModel, IHighlightViewModel>); }
};

/// Points at one object, which alone can be clicked.
struct TutorialHighlightViewModel : IHighlightViewModel {
    UI::HighlightId HighlightId() const override { return UI::HighlightId::TutorialHighlight; }

    std::string ClickableWorldObjectName;
    bool ShowTopArrow = false, ShowBottomArrow = false, ShowLeftArrow = false, ShowRightArrow = false;
    bool ShowTopMessageBox = false, ShowBottomMessageBox = false, ShowLeftMessageBox = false,
         ShowRightMessageBox = false;

    static void Fields(auto&& f) {
        using Self = TutorialHighlightViewModel;
        f(Extends<Self, IHighlightViewModel>);
        f(Member<&Self::ClickableWorldObjectName>);
        f(Member<&Self::ShowTopArrow>);
        f(Member<&Self::ShowBottomArrow>);
        f(Member<&Self::ShowLeftArrow>);
        f(Member<&Self::ShowRightArrow>);
        f(Member<&Self::ShowTopMessageBox>);
        f(Member<&Self::ShowBottomMessageBox>);
        f(Member<&Self::ShowLeftMessageBox>);
        f(Member<&Self::ShowRightMessageBox>);
    }
};

/// A tutorial highlight with a layout of its own, for objects inside pop-ups.
struct TutorialFreeHighlightViewModel final : TutorialHighlightViewModel {
    UI::HighlightId HighlightId() const override { return UI::HighlightId::TutorialFreeHighlight; }

    static void Fields(auto&& f) { f(Extends<TutorialFreeHighlightViewModel, TutorialHighlightViewModel>); }
};

/// A queue of steps. The first one is shown and active; when it closes the next one follows.
class DefaultHighlightManager {
public:
    Engine::Event<> CurrentHighlightChanged;

    // The first step is one of the two, by its `OverPopUp`.
    std::shared_ptr<IHighlightViewModel> CurrentHighlight() const { return First(false); }
    std::shared_ptr<IHighlightViewModel> CurrentPopUpHighlight() const { return First(true); }

    void PushHighlight(std::shared_ptr<IHighlightViewModel> step);
    bool IsHighlightQueueEmpty() const { return queuedHighlights_.empty(); }
    /// Aborts the tutorial: no `OnDisable` runs, so it does not count as completed, but neither as running.
    void ClearHighlights();

private:
    std::shared_ptr<IHighlightViewModel> First(bool overPopUp) const;
    void OnStepClosed(IHighlightViewModel& step);

    struct Queued {
        std::shared_ptr<IHighlightViewModel> Step;
        Engine::Subscription Closed;
    };
    std::deque<Queued> queuedHighlights_;
};

}  // namespace Vornholt::UI
