/*
 * Shows a single pop-up without a queue: a new one replaces the view of the last, and closing it
 * destroys the view and clears the client context's entry if that is still this manager.
 */
#include "ui/framework/one_time_pop_up_manager.h"

#include "client/context/client_context.h"
#include "engine/core/scene_object.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/view.h"

namespace Vornholt::UI {

void OneTimePopUpMananger::ShowPopUp(std::shared_ptr<IPopUpViewModel> popUp) {
    // Dropping the old subscription first keeps a late close of the earlier pop-up from removing
    // the new view.
    RemoveView();
    popUp_ = std::move(popUp);
    const SceneObject* layout = MetaGameInterfaceResources::Instance()->TemplateOf(popUp_->PopUpId());
    const auto canvases = SceneObject::FindWithTag("ClientCanvas");
    // Without layout or canvas nothing is shown, though popUp_ is already set.
    if (!layout || canvases.empty()) return;
    closed_ = popUp_->OnClose.Subscribe([this](IPopUpViewModel&) { OnClosed(); });
    instance_ = Instantiate(*layout, canvases.front());
    View::Show(*instance_, popUp_);
}

void OneTimePopUpMananger::RemoveView() {
    closed_.Reset();
    Destroy(instance_.Get());
}

void OneTimePopUpMananger::OnClosed() {
    RemoveView();
    auto& installed = Game::Client::ClientContext::Current().PopUpManager;
    if (installed.get() == this) installed = nullptr;  // may be the end of this object
}

}  // namespace Vornholt::UI
