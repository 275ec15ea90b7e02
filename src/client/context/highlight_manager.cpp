/*
 * Runs the queue of tutorial steps, whose first entry alone is active. A step's close command
 * raises its close event, and the manager, subscribed since the push, ends that step and starts
 * the next. Enable and disable actions run inside these calls and may change the queue, so the
 * queue is read again after them.
 */
#include "client/context/highlight_manager.h"

#include "client/context/client_context.h"
#include "engine/core/field_table.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<IHighlightViewModel, TutorialNarrationViewModel, TutorialHighlightViewModel,
                                 TutorialFreeHighlightViewModel>);
}

void IHighlightViewModel::SetActive(bool active) {
    // Repeating the current state runs neither action.
    if (active == active_) return;
    active_ = active;
    if (active_ && OnEnable) OnEnable();
    if (!active_ && OnDisable) OnDisable();
}

Command IHighlightViewModel::Close() {
    return MakeCommand([this] { OnClose.Raise(*this); });
}

void DefaultHighlightManager::PushHighlight(std::shared_ptr<IHighlightViewModel> step) {
    // Subscribed before it is activated, so a step that closes itself in `OnEnable` is heard.
    queuedHighlights_.push_back({step, step->OnClose.Subscribe([this](auto& closed) { OnStepClosed(closed); })});
    if (queuedHighlights_.size() > 1) return;
    step->SetActive(true);
    CurrentHighlightChanged.Raise();
}

void DefaultHighlightManager::ClearHighlights() {
    queuedHighlights_.clear();
    auto& context = Game::Client::ClientContext::Current();
    context.PlayerLevel2TutorialRunning = context.TankLevel2TutorialRunning = false;
    context.PlayerLevel4TutorialRunning = context.TankLevel6TutorialRunning = false;
    CurrentHighlightChanged.Raise();
}

std::shared_ptr<IHighlightViewModel> DefaultHighlightManager::First(bool overPopUp) const {
    // Null also when the first step belongs to the other layer; later steps are not searched.
    if (queuedHighlights_.empty() || queuedHighlights_.front().Step->OverPopUp != overPopUp) return nullptr;
    return queuedHighlights_.front().Step;
}

void DefaultHighlightManager::OnStepClosed(IHighlightViewModel& step) {
    const auto isFirst = [&] { return !queuedHighlights_.empty() && queuedHighlights_.front().Step.get() == &step; };
    if (!isFirst()) return;
    step.SetActive(false);
    if (!isFirst()) return;  // its end action has cleared the queue
    // This may release the last reference to `step`, so it is not used below.
    queuedHighlights_.pop_front();
    if (!queuedHighlights_.empty()) {
        // The copy keeps the step alive if its enable action clears the queue.
        const auto next = queuedHighlights_.front().Step;
        next->SetActive(true);
    }
    CurrentHighlightChanged.Raise();
}

}  // namespace Vornholt::UI
