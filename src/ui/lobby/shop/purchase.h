#pragma once

#include <functional>

#include "protocol/lobby/paid_change_result.h"
#include "ui/framework/screen_table.h"
#include "ui/lobby/shop/shop_item.h"

// Everything that costs something ends here.
namespace Vornholt::UI {

/// Opens the screen that shows a thing with its price, and buys it. Cannot execute while the thing is not on sale.
/// After a tank is bought, the screen that `afterwards` makes takes the place of that one.
Command OpenPurchaseScreenCommand(Common::ShopCategory kind, std::string_view id, ScreenTable::Maker afterwards = {});
Command OpenPurchaseScreenCommand(const ShopItem& item, ScreenTable::Maker afterwards = {});

// The packages of Battle Points, and premium time. Cannot execute while the shop has none of them.
Command OpenBattlePointsPurchaseScreenCommand();
Command OpenPremiumPurchaseScreenCommand();

/// The buy button of such a screen. It cannot execute for what the player owns, nor while another purchase waits for
/// its answer; so two taps buy once.
class PurchaseOfferCommand final : public ICommand {
public:
    explicit PurchaseOfferCommand(ShopItem item, ScreenTable::Maker afterwards = {})
        : item_(std::move(item)), afterwards_(std::move(afterwards)) {}

    bool CanExecute() override;
    void Execute() override;

private:
    void Buy();

    const ShopItem item_;
    const ScreenTable::Maker afterwards_;
};

bool CanAfford(int32_t price, Common::ShopCurrency currency);
/// Whether the player can pay. If not, he is told so, and for Battle Points led to the packages that the shop sells;
/// when he follows, `leaving` is called first.
bool CheckBalance(int32_t price, Common::ShopCurrency currency = Common::ShopCurrency::BattlePoints,
                  std::function<void()> leaving = {});

/// Whether the answer is to this request for a paid change of a tank. A refusal may name nothing.
template <class Request, class Answer>
bool IsAbout(const Request& request, const Answer& answer) {
    if (!answer.TankId) return true;
    if constexpr (requires { request.UpgradeId; })
        return answer.TankId == request.TankId && answer.UpgradeId == request.UpgradeId;
    else
        return answer.TankId == request.TankId && answer.DroneSlotIndex == request.DroneSlotIndex &&
               answer.ModuleSlotIndex == request.ModuleSlotIndex;
}

/// For the lobby's answer to a change that costs Battle Points: after `Success` the screen refreshes, after
/// `ConfirmationRequired` it asks the player, and everything else is told to him.
void AnswerPaidChange(LobbyAgentGameClientProtocol::LobbyAgentToGameClient::PaidChangeResult result,
                      const std::function<void()>& refresh, const std::function<void()>& confirm);

}  // namespace Vornholt::UI
