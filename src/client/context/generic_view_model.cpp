/*
 * Gives view models their change notices, commands and closing. Listeners and actions may drop the
 * last reference to the model they are called from, so the methods that run them hold one until
 * they return.
 */
#include "client/context/generic_view_model.h"

#include "client/context/navigation.h"
#include "engine/core/field_table.h"
#include "engine/core/routine.h"
#include "game/core/loading/common_context.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<GenericViewModel, IScreenViewModel, IPopUpViewModel>);
}

void GenericViewModel::NotifyViewModelChanged() {
    const auto alive = weak_from_this().lock();  // a view may drop it on the way
    PropertyChanged.Raise();
}

void GenericViewModel::ClearAssetCaches() { Game::Core::CommonContext::Current().ClearAllAssetCaches(); }

Command GenericViewModel::MakeCommand(std::function<void()> action, std::function<bool()> condition) const {
    const Ref<const GenericViewModel> owner = this;
    return std::make_shared<GenericCommand>(
        [owner, action = std::move(action)] {
            const auto alive = owner->weak_from_this().lock();
            // The action often captures the model, which must therefore last until it returns.
            action();
        },
        [owner, condition = std::move(condition)] { return owner && (!condition || condition()); });
}

void ActivatedViewModel::RefreshOnceAFrame() {
    hasChanged_ = true;
    // However many changes come, one routine runs: isAnnouncing_ bars a second, and hasChanged_
    // sends the running one round again.
    if (!std::exchange(isAnnouncing_, true)) Engine::StartDetached(AnnounceChanges(this));
}

Engine::Routine ActivatedViewModel::AnnounceChanges(Ref<ActivatedViewModel> self) {
    // The mark is cleared before the notice, so a change made by a listener is announced in the
    // next frame. An inactive model keeps its mark.
    while (self && self->isActive_ && std::exchange(self->hasChanged_, false)) {
        Engine::Guarded([&] { self->NotifyViewModelChanged(); });
        co_await Engine::NextFrame();
    }
    if (self) self->isAnnouncing_ = false;
}

void IPopUpViewModel::Close() {
    const auto alive = weak_from_this().lock();  // its manager drops it
    OnClose.Raise(*this);
}

void IPopUpManager::ShowNotice(std::shared_ptr<IPopUpViewModel> popUp) {
    const auto shown = GetActivePopup();
    // The chat overlay does not count as interrupted.
    const bool wouldInterrupt = shown && shown->PopUpId() != PopUpId::ChatOverlay;
    wouldInterrupt ? PushPopUp(std::move(popUp)) : ShowPopUp(std::move(popUp));
}

Command IPopUpViewModel::CloseCommand() {
    return MakeCommand([this] { Close(); });
}

}  // namespace Vornholt::UI
