/*
 * Keeps one wait of a screen: Begin starts it and either notifies the owner or opens a please-wait
 * pop-up, and End, reached by an answer, by deactivation or by a direct call, undoes this once.
 */
#include "ui/framework/pending_request.h"

#include "nls/static_string_resource.h"
#include "ui/framework/message_pop_ups.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::UI {

PendingRequest::~PendingRequest() {
    if (pleaseWait_) pleaseWait_->Close();
}

bool PendingRequest::Begin() {
    if (isPending_ || !owner_.IsActive()) return false;
    isPending_ = true;
    left_ = owner_.deactivated_.Subscribe([this] { End(); });
    if (dynamic_cast<IPopUpViewModel*>(&owner_)) {
        owner_.NotifyViewModelChanged();
    } else {
        pleaseWait_ = std::make_shared<PleaseWaitPopUpViewModel>(StaticStringResource::PopUpLoadingText());
        ShowPopUp(pleaseWait_);
    }
    return true;
}

void PendingRequest::End() {
    // The flag falls first, so an End set off by the closing below returns at once.
    if (!std::exchange(isPending_, false)) return;
    answered_.Reset();
    left_.Reset();
    if (pleaseWait_) return std::exchange(pleaseWait_, nullptr)->Close();
    owner_.NotifyViewModelChanged();
}

}  // namespace Vornholt::UI
