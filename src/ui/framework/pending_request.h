#pragma once

#include <functional>
#include <memory>

#include "client/context/data_context.h"
#include "client/context/i_lobby.h"
#include "client/context/navigation.h"

namespace Vornholt::UI {

/// The one thing that a screen waits for, behind a "please wait". A member of the screen:
///
///     PendingRequest request_{*this};
///     request_.Send(ToLobby::RequestRewardStatus(), Data().RewardStatus, [this](const auto& status) { … });
///
/// The wait ends with the answer, or when the screen is left. Until then another `Send` does nothing, so a double tap
/// asks once. A pop-up shows no second one while it waits: its own buttons follow `IsPending`.
class PendingRequest {
public:
    explicit PendingRequest(ActivatedViewModel& owner) : owner_(owner) {}
    PendingRequest(const PendingRequest&) = delete;
    ~PendingRequest();

    /// Waits for the next answer of the data context that `isMine` takes, or for any: a late one can be about what the
    /// player has left.
    template <class Request, class Message>
    void Send(Request request, Game::Client::Answer<Message>& answer,
              std::type_identity_t<std::function<void(const std::shared_ptr<Message>&)>> then = {},
              std::type_identity_t<std::function<bool(const Message&)>> isMine = {}) {
        if (!Begin()) return;
        answered_ = answer.Subscribe([this, then = std::move(then), isMine = std::move(isMine)](const auto& message) {
            if (isMine && !isMine(*message)) return;
            const auto alive = owner_.weak_from_this().lock();
            End();
            if (then) Engine::Guarded([&] { then(message); });
        });
        SendToLobby(std::move(request));
    }

    // For a wait that something else ends than one answer of the lobby.
    /// False while it waits already, and for an owner that is not shown.
    bool Begin();
    void End();
    bool IsPending() const { return isPending_; }

private:
    ActivatedViewModel& owner_;
    bool isPending_ = false;
    std::shared_ptr<IPopUpViewModel> pleaseWait_;
    Engine::Subscription answered_, left_;
};

}  // namespace Vornholt::UI
