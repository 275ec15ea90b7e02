/*
 * Compares the shop entries that the interface describes with the offers that the lobby's
 * catalogue sells. Both sides are turned into lines of text of the same form, and the lines found
 * on one side only are reported, each direction with its own message.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "dev/devlobby/catalogue.h"
#include "engine/core/text.h"
#include "ui/framework/interface_resources.h"
#include "ui/framework/layout_world.h"

namespace Vornholt::UI {
namespace {

using Common::ShopCategory;

// Both sides must be written by this one function, or equal offers would not compare as equal. An
// amount of 5 reads like "entry in Supplies: 5 x goods".
std::string Offer(std::string_view entryId, ShopCategory category, std::string_view goodsId, int32_t amount) {
    return Engine::Format("{0} in {1}: {2} x {3}", entryId, Engine::NameOf(category), amount, goodsId);
}

// The category follows from the entry's dynamic type. Component packs bring their own amount, and
// the other kinds count as one.
std::string OfferOf(const ShopEntryData& entry) {
    const auto offer = [&](ShopCategory category, std::string_view goodsId, int32_t amount = 1) {
        return Offer(entry.ShopEntryId, category, goodsId, amount);
    };
    using enum ShopCategory;
    if (auto* tank = dynamic_cast<const ShopEntryDataTank*>(&entry)) return offer(Tanks, tank->TankId);
    if (auto* design = dynamic_cast<const ShopEntryDataTankDesign*>(&entry)) return offer(TankDesigns, design->SkinId);
    if (auto* drone = dynamic_cast<const ShopEntryDataDrone*>(&entry)) return offer(Drones, drone->DroneId);
    if (auto* supply = dynamic_cast<const ShopEntryDataSupply*>(&entry)) return offer(Supplies, supply->SupplyId);
    if (auto* pack = dynamic_cast<const ShopEntryDataComponent*>(&entry))
        return offer(Components, pack->ComponentId, pack->Amount);
    // Whatever matched no case above and is not premium ends as battle points, so a new kind of
    // entry needs its own line before this one.
    return offer(dynamic_cast<const ShopEntryDataPremium*>(&entry) ? Premium : BattlePoints, "");
}

/// Those of `some` that `others` does not have.
std::vector<std::string> Without(std::vector<std::string> some, std::vector<std::string> others) {
    // The set difference needs both ranges sorted; the parameters are copies, so the caller's
    // order stays. Duplicates count: a line found twice in the first list and once in the second
    // is left over once.
    std::ranges::sort(some);
    std::ranges::sort(others);
    std::vector<std::string> rest;
    std::ranges::set_difference(some, others, std::back_inserter(rest));
    return rest;
}

using ShopCatalogueTest = LayoutWorld;

TEST_F(ShopCatalogueTest, DescribesExactlyWhatTheLobbySells) {
    std::vector<std::string> described, sold;
    for (const auto& entry : MetaGameInterfaceResources::Instance()->ShopEntries) described.push_back(OfferOf(*entry));
    for (const Dev::Offer& offer : Dev::Catalogue::Load().Offers) {
        // Days and points stand in the entry's id and texts.
        const int32_t amount = offer.GoodsId.empty() ? 1 : offer.Amount;
        sold.push_back(Offer(offer.EntryId, offer.Category, offer.GoodsId, amount));
    }
    // Two empty lists would agree with each other, so the catalogue must have sold something.
    EXPECT_FALSE(sold.empty());
    EXPECT_THAT(Without(sold, described), testing::IsEmpty()) << "sold, but not described";
    EXPECT_THAT(Without(described, sold), testing::IsEmpty()) << "described, but not sold";
}

}  // namespace
}  // namespace Vornholt::UI
