/*
 * Asks the lobby for a gift as soon as the pop-up becomes active, and closes when the response
 * arrives. If the response reports a failure, the tutorial highlights are cleared before closing.
 */
#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "client/context/user_tank.h"
#include "game/core/records/tank_specification.h"
#include "protocol/lobby/missions.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Game::Client::UserTank;
using ToLobby::TutorialGiftType;

/// Asks for what a guided tutorial needs, and goes as soon as the lobby has answered. A refusal ends the tutorial.
class TutorialGiftPopUpViewModel final : public PopUp<PopUpId::TutorialGiftPopUp> {
public:
    TutorialGiftPopUpViewModel(TutorialGiftType giftType, std::optional<UserTank> currentTank)
        : giftType_(giftType), currentTank_(std::move(currentTank)) {}

    static void Fields(auto&& f) { f(Extends<TutorialGiftPopUpViewModel, IPopUpViewModel>); }

private:
    void OnActivate() override;

    const TutorialGiftType giftType_;
    const std::optional<UserTank> currentTank_;
};

static_assert(PopUpEntry<TutorialGiftPopUpViewModel, TutorialGiftType, std::optional<UserTank>>);

void TutorialGiftPopUpViewModel::OnActivate() {
    // The listener is in place before the request goes out, so that the answer to it finds someone
    // listening.
    WhileActive(Data().TutorialGiftResponse, [this](const auto& answer) {
        if (answer->TutorialGiftResult == FromLobby::TutorialGiftResult::FAILURE)
            Context().HighlightManager.ClearHighlights();
        Close();
    });
    // Both the tank and its specification may be absent. The request is then sent without a
    // TankRole, and only the gift type tells the lobby what is wanted.
    const auto* tank = currentTank_ ? currentTank_->Specification() : nullptr;
    ToLobby::RequestTutorialGift request;
    request.GiftType = giftType_;
    if (tank) request.TankRole = Game::Client::ToTankRole(tank->UnitRole);
    SendToLobby(request);
}

}  // namespace Vornholt::UI
