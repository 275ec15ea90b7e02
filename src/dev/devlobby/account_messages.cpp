/*
 * Turns a stored account, the catalogue and the fixed rules into the messages that tell a client
 * what there is, what it costs and what the player has. GlobalServerDataOf gathers mostly what is
 * the same for everybody, and AccountInformationOf what belongs to one player, both by calling the
 * smaller functions. Lists usually follow the catalogue and look up the account's share of each
 * entry, so things the player lacks are listed too. The account is only read, except by
 * SetPendingResult, whose text PendingResultOf turns back into a message.
 */
#include "dev/devlobby/account_messages.h"

#include "dev/devlobby/prices.h"
#include "dev/devlobby/tokens.h"
#include "net/common/global_statics.h"
#include "net/common/util.h"
#include "net/wire/serializer.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/shop.h"

namespace Vornholt::Dev {

namespace {

using Common::ShopCategory;

ToClient::AbilityPointsConfig AbilityPoints() {
    ToClient::AbilityPointsConfig config;
    config.AbilityPointsPerLevel = AbilityPointRules.AbilityPointsPerTankLevel;
    for (const Common::SkillLevelUpCost& cost : AbilityPointRules.SkillLevelUpCost)
        config.SkillLevelUpCost.push_back({cost});
    config.DroneLevelUpThresholds = AbilityPointRules.DroneLevelThresholds;
    return config;
}

ToClient::SkillLevelOfferData SkillLevelOffers() {
    ToClient::SkillLevelOfferData data;
    for (int32_t skill = 0; skill < SkillsPerTank; ++skill) {
        // Skills begin at level 0, so the first level to buy is 1, and its price stands at index 0
        // of the table.
        for (int32_t level = 1; level <= HighestSkillLevel; ++level) {
            // The id is taken from the size before the entry is added, so ids count from 1 through
            // all skills. With four levels for each skill, level 2 of skill 1 would get 4 + 2 = 6.
            // Changing the order of the loops would change what an id buys.
            data.Offers.push_back({.OfferId = int32_t(data.Offers.size()) + 1,
                                   .PriceBattlePoints = Prices::SkillLevels.at(size_t(level - 1)),
                                   .Skill = Common::AbilityIndex(skill),
                                   .AbilityLevel = Common::AbilityLevelIndex(level)});
        }
    }
    return data;
}

ToClient::ShopData OnSale(const Catalogue& catalogue) {
    ToClient::ShopData data;
    for (const Offer& offer : catalogue.Offers) {
        // An id is the place in catalogue.Offers, counted from 1. The other messages take their
        // ids from the catalogue, so both ways of counting must agree.
        data.OfferData.push_back({.OfferId = int32_t(data.OfferData.size()) + 1,
                                  .ShopCategory = offer.Category,
                                  .ShopEntryId = offer.EntryId,
                                  .PriceValue = offer.Price,
                                  .PriceCurrency = offer.Currency});
    }
    return data;
}

/// Each makes a component out of the one below it and some pieces, and has its name.
ToClient::CraftingRecipes Recipes(const Catalogue& catalogue) {
    ToClient::CraftingRecipes message;
    for (const Catalogue::Component& component : catalogue.Components) {
        // Recipes begin at tier 2, as they need a lower component to start from.
        if (component.Tier < 2) continue;
        // The same pieces are used twice below: as an ingredient beside one lower component, and
        // as what RefundRemove names.
        const ToClient::IngredientData pieces{component.BasicId, PiecesPerUpgrade};
        message.Recipes.push_back({.Id = component.Id,
                                   .Input = {{component.LowerId, 1}, pieces},
                                   .Output = {{component.Id, 1}},
                                   .RefundRemove = {pieces}});
    }
    return message;
}

/// The client takes the price of the next slot from an entry without a tank; those with a tank are bought.
std::vector<ToClient::DroneSlotData> DroneSlotsOf(const Account& account, const Catalogue& catalogue) {
    std::vector<ToClient::DroneSlotData> slots;
    // The price grows with the slot: slot 1 costs Prices::DroneSlot, slot 2 twice as much.
    const auto add = [&](const std::string& tankId, int32_t slot) {
        slots.push_back({.TankId = tankId,
                         .DroneSlotId = std::string(Engine::NameOf(Common::DroneSlotIndex(slot))),
                         .PriceBattlePoints = Prices::DroneSlot * slot,
                         .OfferIdBattlePoints = catalogue.DroneSlotOfferId(slot)});
    };
    // Slot 0 is left out, because every tank has it without buying. If DroneSlots were 3 and one
    // tank had one bought slot, the list would hold slots 1 and 2 without a tank, then slot 1 with
    // that tank.
    for (int32_t slot = 1; slot < DroneSlots; ++slot) add("", slot);
    for (const AccountTank& tank : account.Tanks)
        for (int32_t slot = 1; slot <= tank.BoughtDroneSlots; ++slot) add(tank.Id, slot);
    return slots;
}

std::vector<ToClient::TankDesignData> DesignsOf(const Account& account, const Catalogue& catalogue) {
    std::vector<ToClient::TankDesignData> designs;
    for (const Catalogue::Design& design : catalogue.Designs) {
        // Ids of offers start at 1, so a result that is not above 0 means that the design is not
        // on sale. It is still listed, with a price of 0 and InvalidOfferId.
        const int32_t offerId = catalogue.OfferIdOf(ShopCategory::TankDesigns, design.Id);
        designs.push_back({.TankDesignId = design.Id,
                           .IsUnlocked = HasDesign(account, design),
                           .PriceBraskPoints = offerId > 0 ? Prices::TankDesign : 0,
                           .OfferIdBraskPoints = offerId > 0 ? offerId : ToClient::TankDesignData::InvalidOfferId});
    }
    return designs;
}

}  // namespace

bool HasDesign(const Account& account, const Catalogue::Design& design) {
    switch (design.From) {
        case Catalogue::Design::Source::Default:
            return true;
        case Catalogue::Design::Source::Reward:
            // This is worked out from the tank's level each time and not stored, so nothing has to
            // be recorded when the level is reached. A tank that was never driven counts as level
            // 0.
            return account.TankOf(design.TankId).Experience.Level >= Common::GlobalStatics::MaxTankLevel;
        // Designs from other sources are unlocked only by their id in the account's list.
        default:
            return std::ranges::count(account.Designs, design.Id) > 0;
    }
}

// Of the account only the rights are used; the rest comes from the rules and the catalogue.
ToClient::GlobalServerData GlobalServerDataOf(const Account& account, const Catalogue& catalogue) {
    ToClient::MatchMakingDelay delay;
    delay.MatchmakingSoloSec = delay.MatchmakingCoopSec = delay.MatchmakingPvpSec = 5;

    ToClient::GlobalServerData data;
    data.MatchMakingDelay = Share(delay);
    data.AbilityPointsConfig = Share(AbilityPoints());
    data.SkillLevelOfferData = Share(SkillLevelOffers());
    data.CraftingRecipes = Share(Recipes(catalogue));
    data.ShopData = Share(OnSale(catalogue));
    data.ComponentTankLevelRequirements = ComponentTankLevelRequirements;
    data.ItemCustomizationProfileLevelRequirement = ItemCustomizationProfileLevel;
    data.DevelopmentRights = account.Rights;
    return data;
}

ToClient::AccountInformation AccountInformationOf(const Account& account, const Catalogue& catalogue) {
    ToClient::UserCurrency currency;
    currency.BattlePoints = account.BattlePoints;
    currency.BraskPoints = account.BraskPoints;

    ToClient::AccountInformation information;
    information.UsernamePrefix = account.Prefix;
    information.UsernameSuffix = account.Suffix;
    information.UserCurrency = Share(currency);
    information.UserTanks = Share(UserTanksOf(account, catalogue));
    // The same progress is given as before and now, so the message shows no gain.
    information.ProfileLevel = Share(ProfileLevelOf(account.Profile, account.Profile));
    information.UserConfigs = Share(ConfigsOf(account));
    information.UserDrones = Share(DronesOf(account));
    information.UserSettings = account.Settings;
    // A guest is known by his token and has no entry among the identities. This assignment
    // replaces the whole list, so it must come before the loop that appends to it.
    if (!account.TokenHash.empty()) information.RegisteredAuthenticationMethods = {Common::AuthenticationMethod::Guest};
    for (const Identity& identity : account.Identities)
        information.RegisteredAuthenticationMethods.push_back(identity.Method);
    information.PremiumExpirationDate = PremiumOf(account).PremiumExpirationDate;
    // Null when no result waits for the client.
    information.PendingFinishedMatch = PendingResultOf(account);
    information.TutorialCompleted = account.TutorialCompleted;
    return information;
}

ToClient::UserTanks UserTanksOf(const Account& account, const Catalogue& catalogue) {
    ToClient::UserTanks message;
    // The catalogue leads, not the account: a tank that was never driven is listed with its
    // starting values, and one that the catalogue lacks is left out.
    for (const Catalogue::Tank& record : catalogue.Tanks) {
        const AccountTank tank = account.TankOf(record.Id);
        ToClient::UserTankData& data = message.Tanks.emplace_back();
        data.TankId = tank.Id;
        data.IsOwned = tank.IsOwned;
        data.TankLevel = tank.Experience.Level;
        data.ExperiencePointsSinceLevelUp = tank.Experience.Points;
        // This is asked at the highest level too, where CanLevelUp is false, so
        // ExperienceForTankLevel has to accept MaxTankLevel.
        data.ExperiencePointsForLevelUp = ExperienceForTankLevel(tank.Experience.Level);
        data.CanLevelUp = tank.Experience.Level < Common::GlobalStatics::MaxTankLevel;
        for (const int32_t level : tank.SkillLevels) data.AbilityLevels.push_back(Common::AbilityLevelIndex(level));
        data.BattlePointsOfferId = catalogue.OfferIdOf(ShopCategory::Tanks, tank.Id);
        // A tank without an offer keeps the default price of the message.
        if (const Offer* offer = catalogue.FindOffer(data.BattlePointsOfferId)) data.BattlePointsPrice = offer->Price;
    }
    return message;
}

ToClient::UserPremiumData PremiumOf(const Account& account) {
    ToClient::UserPremiumData data;
    // An end of 0, for a player who never had premium, becomes the start of Unix time and so lies
    // in the past.
    data.PremiumExpirationDate = {Common::Util::UnixTimestampToDateTime(account.PremiumEnd)};
    return data;
}

ToClient::UserDrones DronesOf(const Account& account) {
    ToClient::UserDrones message;
    for (const SavedDrone& drone : account.Drones) {
        ToClient::UserDrone& data = message.Drones.emplace_back();
        data.DroneModelId = drone.ModelId;
        data.TankId = drone.TankId;
        data.DroneSlot = drone.Slot;
        // The message has three fixed fields for modules. An empty id travels as an empty slot,
        // but a saved list with fewer than three entries makes at() throw.
        data.Module1Id = drone.ModuleIds.at(0);
        data.Module2Id = drone.ModuleIds.at(1);
        data.Module3Id = drone.ModuleIds.at(2);
        data.DroneName = drone.Name;
    }
    return message;
}

ToClient::UserConfigs ConfigsOf(const Account& account) {
    ToClient::UserConfigs message;
    // What the account calls an item is the UpgradeId of the message.
    for (const FittedComponent& fitted : account.FittedComponents)
        message.Configs.push_back(
            {.UpgradeId = fitted.ItemId, .TankId = fitted.TankId, .ComponentId = fitted.ComponentId});
    return message;
}

ToClient::UserRecommendations RecommendationsOf(const Account& account) {
    ToClient::UserRecommendations message;
    for (const RecommendedItems& recommended : account.Recommendations) {
        ToClient::UserRecommendation& data = message.Recommendations.emplace_back();
        data.TankId = recommended.TankId;
        // The table holds pointers to the members of the message, so the item at index 0 goes to
        // its first slot. Slots beyond the list keep their defaults, and more items than slots
        // make at() throw.
        for (size_t slot = 0; slot < recommended.ItemIds.size(); ++slot)
            data.*UpgradeSlots<ToClient::UserRecommendation>.at(slot) = recommended.ItemIds[slot];
    }
    return message;
}

ToClient::UserAcquisitionClientData AcquisitionsOf(const Account& account, const Catalogue& catalogue) {
    ToClient::UserAcquisitionClientData data;
    data.BattlePoints = account.BattlePoints;
    data.BraskPoints = account.BraskPoints;
    // Components that the player lacks are listed with a stock of 0.
    for (const Catalogue::Component& record : catalogue.Components) {
        ToClient::CraftingComponentData& component = data.CraftingComponents.emplace_back();
        component.CraftingComponentId = record.Id;
        component.Stock = account.Components.CountOf(record.Id);
    }
    for (const std::string& id : catalogue.SupplyIds) {
        data.Supplys.push_back({.SupplyId = id,
                                .Stock = account.Supplies.CountOf(id),
                                .PriceBattlePoints = Prices::Supply,
                                .OfferIdBattlePoints = catalogue.OfferIdOf(ShopCategory::Supplies, id)});
    }
    for (const std::string& id : catalogue.DroneModelIds) {
        // Price and offer are sent for unlocked models too; IsUnlocked alone tells them apart.
        data.Drones.push_back({.DroneId = id,
                               .IsUnlocked = std::ranges::count(account.DroneModels, id) > 0,
                               .PriceBraskPoints = Prices::DroneModel,
                               .OfferIdBraskPoints = catalogue.OfferIdOf(ShopCategory::Drones, id)});
    }
    data.AdditionalDroneSlots = DroneSlotsOf(account, catalogue);
    data.TankDesigns = DesignsOf(account, catalogue);
    return data;
}

// Points count within a level, so the old ones mean nothing after a rise. From level 3 with 80
// points to level 3 with 95, the last points are 80; from level 3 with 80 to level 4 with 20, they
// are 0.
ToClient::ProfileLevel ProfileLevelOf(const Progress& before, const Progress& now) {
    ToClient::ProfileLevel level;
    level.Level = now.Level;
    level.NewProfilePointsSinceLastProfileLevelUp = now.Points;
    level.LastProfilePointsSinceLastProfileLevelUp = before.Level == now.Level ? before.Points : 0;
    level.ProfilePointsForNextProfileLevelUp = PointsForProfileLevel(now.Level);
    level.IsMaxLevel = now.Level >= MaxProfileLevel;
    return level;
}

void SetPendingResult(Account& account, const ToClient::MatchFinished& result) {
    // The encoded bytes are stored as hexadecimal text, since the field is a string. A result that
    // was still waiting is overwritten, so an account keeps one at most.
    account.PendingResult = ToHex(ToClient::BaseMessage::Protocol.Encode(result)->Root());
}

std::shared_ptr<ToClient::MatchFinished> PendingResultOf(const Account& account) {
    // Empty text means that nothing waits, and it must not reach the decoder.
    if (account.PendingResult.empty()) return nullptr;
    // The decoder gives a message of the base type; the cast gives null if it is not a
    // MatchFinished. Reading does not clear the text, so the same result can be sent again.
    return std::dynamic_pointer_cast<ToClient::MatchFinished>(
        ToClient::BaseMessage::Protocol.Decode(FromHex(account.PendingResult)));
}

}  // namespace Vornholt::Dev
