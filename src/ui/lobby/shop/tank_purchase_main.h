#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Engine {
class Text;
}

namespace Vornholt::UI {

class GenericButton;

/// A tank as the older purchase panel sees it. Offer 0 means that the tank is not sold in that currency.
struct IUserTank {
    virtual ~IUserTank() = default;
    virtual std::string TankId() const = 0;
    virtual std::string TankName() const = 0;
    virtual int32_t OfferIdBattlePoints() const = 0;
    virtual int32_t PriceBattlePoints() const = 0;
    virtual int32_t OfferIdBraskPoints() const = 0;
    virtual int32_t PriceBraskPoints() const = 0;
    virtual bool IsOwned() const = 0;
    virtual bool IsFreeToPlay() const = 0;
    virtual bool IsPurchasable() const = 0;
};

struct ITankPurchaseService {
    virtual ~ITankPurchaseService() = default;
    virtual IUserTank* SelectedTank() const = 0;
    virtual void SetSelectedTank(IUserTank* tank) = 0;
    virtual void PurchaseTankForBattlePoints() = 0;
    virtual void PurchaseTankForBraskPoints() = 0;
};

/// An older panel with a buy button for each currency. There is no service for it, and without one it rests.
class TankPurchaseMain final : public Component {
public:
    Ref<GenericButton> purchaseBPButton, purchasePPButton;
    Ref<Engine::Text> bpPriceText, ppPriceText;
    /// Not owned.
    ITankPurchaseService* TankPurchaseService = nullptr;

    void SetSelectedUserTank(IUserTank& tank);
    // For the buttons in a layout.
    void PurchaseForBattlePoints();
    void PurchaseForBraskPoints();

    void OnFrame() override;

    static void Fields(auto&& f) {
        using Self = TankPurchaseMain;
        f(Member<&Self::purchaseBPButton>);
        f(Member<&Self::purchasePPButton>);
        f(Member<&Self::bpPriceText>);
        f(Member<&Self::ppPriceText>);
    }

private:
    IUserTank* SelectedTank() const { return TankPurchaseService ? TankPurchaseService->SelectedTank() : nullptr; }
};

}  // namespace Vornholt::UI
