/*
 * Shows the prices of a tank in both currencies and passes a tap on a buy button to the purchase
 * service. SetSelectedUserTank sets up buttons and prices for a tank, and OnFrame then keeps
 * comparing the prices with the balances. Without a service no tank counts as selected, so OnFrame
 * and the purchases do nothing.
 */
#include "ui/lobby/shop/tank_purchase_main.h"

#include "engine/animation/animation_operation.h"
#include "engine/ui/text.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/widgets/generic_button.h"

namespace Vornholt::UI {

static_assert(Engine::Registered<TankPurchaseMain>);

namespace {
const Engine::AnimationOperation buyForBattlePoints("PurchaseForBattlePoints",
                                                    &TankPurchaseMain::PurchaseForBattlePoints);
const Engine::AnimationOperation buyForBraskPoints("PurchaseForBraskPoints", &TankPurchaseMain::PurchaseForBraskPoints);
}  // namespace

void TankPurchaseMain::SetSelectedUserTank(IUserTank& tank) {
    if (TankPurchaseService && SelectedTank() != &tank) TankPurchaseService->SetSelectedTank(&tank);
    // Offer 0 switches the button off, though the price text is still written.
    purchaseBPButton->Object()->SetActive(tank.OfferIdBattlePoints() != 0);
    purchasePPButton->Object()->SetActive(tank.OfferIdBraskPoints() != 0);
    bpPriceText->SetContent(std::to_string(tank.PriceBattlePoints()));
    ppPriceText->SetContent(std::to_string(tank.PriceBraskPoints()));
}

void TankPurchaseMain::OnFrame() {
    const IUserTank* tank = SelectedTank();
    // With no tank selected the buttons keep their last state.
    if (!tank) return;
    // A balance equal to the price is enough.
    purchaseBPButton->Interactable = Records().GetBattlePointsBalance() >= tank->PriceBattlePoints();
    purchasePPButton->Interactable = Records().GetBraskPointsBalance() >= tank->PriceBraskPoints();
}

void TankPurchaseMain::PurchaseForBattlePoints() {
    if (SelectedTank()) TankPurchaseService->PurchaseTankForBattlePoints();
}

void TankPurchaseMain::PurchaseForBraskPoints() {
    if (SelectedTank()) TankPurchaseService->PurchaseTankForBraskPoints();
}

}  // namespace Vornholt::UI
