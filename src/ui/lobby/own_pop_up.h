#pragma once

#include <algorithm>

#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

/// When a screen is left, its own pop-up goes with it: nobody would hear the answer to what it asks. Closes the one
/// that is shown if it has one of these ids, and returns it. One of somebody else stays: closing it may answer a
/// question.
inline std::shared_ptr<IPopUpViewModel> CloseOwnPopUp(std::initializer_list<PopUpId> own) {
    const auto popUp = Context().PopUpManager ? Context().PopUpManager->GetActivePopup() : nullptr;
    if (!popUp || std::ranges::count(own, popUp->PopUpId()) == 0) return nullptr;
    popUp->Close();
    return popUp;
}

}  // namespace Vornholt::UI
