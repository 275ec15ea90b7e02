#pragma once

#include <memory>

#include "client/context/navigation.h"

namespace Vornholt::UI {

/// Shows a pop-up during a match, on the object tagged "ClientCanvas", and takes itself out of the client context when
/// that closes. It does not activate the pop-up.
class OneTimePopUpMananger final : public IPopUpManager {
public:
    void ShowPopUp(std::shared_ptr<IPopUpViewModel> popUp) override;
    bool IsPopUpQueueEmpty() const override { return !instance_; }
    /// The pop-up that was shown, even after it has closed.
    std::shared_ptr<IPopUpViewModel> GetActivePopup() const override { return popUp_; }

private:
    void RemoveView();
    void OnClosed();

    std::shared_ptr<IPopUpViewModel> popUp_;
    Engine::Subscription closed_;
    Ref<SceneObject> instance_;
};

}  // namespace Vornholt::UI
