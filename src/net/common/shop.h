/*
 * Numbers the goods, currencies and purchase outcomes of the shop.
 */
#pragma once

#include "engine/core/enum.h"

namespace Vornholt::Common {

// Ordered by duration, but the number is no duration: 0 is 2 hours, 9 is 180 days, and there is no
// empty value.
ENUM(PremiumId, int32_t, PremiumSubscription2Hours, PremiumSubscription6Hours, PremiumSubscription12Hours,
     PremiumSubscription1Day, PremiumSubscription3Days, PremiumSubscription7Days, PremiumSubscription14Days,
     PremiumSubscription30Days, PremiumSubscription90Days, PremiumSubscription180Days);

// Value 1 is unused, so TankDesigns is 3 and BattlePoints 9.
ENUM(ShopCategory, int32_t, None, Tanks = 2, TankDesigns, Drones, Supplies, Components, Modules, Premium, BattlePoints);

// Zero is a real currency, BattlePoints; InvalidCurrency is 2, so a zeroed field does not read as
// invalid.
ENUM(ShopCurrency, int32_t, BattlePoints, BraskPoints, InvalidCurrency);

ENUM(PurchaseResult, int32_t, Success, InvalidPrice, InternalError, InsufficientBalance, PendingTransaction);

/// Tag of a shop entry that the filters of the selection screens go by.
ENUM(FilterAttribute, int32_t, None, Tier01, Tier02, Tier03, Tier04, Tier05, Predator, HighTech, Support, Titan,
     BundleNoBundle, Bundle01, Bundle02, Bundle03, Bundle04, ModuleAttack, ModuleDefense, ModuleEnergy,
     ModuleRegeneration);

}  // namespace Vornholt::Common
