/*
 * Works out what one shop entry shows and does by asking the table of kinds and the shared shop
 * rules at each call, so nothing is kept here that could grow stale.
 */
#include "ui/lobby/shop/shop_entry_view_model.h"

#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

static_assert(Engine::Registered<ShopEntryViewModel>);

std::string ShopEntryViewModel::Summary() const { return Item.Kind().Summary(Item); }

std::string ShopEntryViewModel::AmountText() const {
    return Item.Pieces() > 0 ? std::to_string(Item.Pieces()) + "×" : "";
}

bool ShopEntryViewModel::IsLocked() const { return UI::IsLocked(Item); }

// A locked item counts as not affordable, whatever the balance.
bool ShopEntryViewModel::IsAffordable() const { return !IsLocked() && CanAfford(PriceValue(), PriceCurrency()); }

Command ShopEntryViewModel::ShopEntryClickCommand() const {
    return IsLocked() ? nullptr : OpenPurchaseScreenCommand(Item);
}

}  // namespace Vornholt::UI
