#include "dev/devlobby/account_messages.h"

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

ToClient::AbilityPointsConfig AbilityPoints() {
    ToClient::AbilityPointsConfig config;
    config.AbilityPointsPerLevel = 1;
    config.SkillLevelUpCost.assign(SkillsPerTank, {{1, 2, 3}});
    config.DroneLevelUpThresholds = DroneLevelUpThresholds;
    return config;
}

ToClient::SkillLevelOfferData SkillLevelOffers() {
    ToClient::SkillLevelOfferData data;
    for (int32_t skill = 0; skill < SkillsPerTank; ++skill) {
        for (int32_t level = 1; level <= 3; ++level) {
            data.Offers.push_back({.OfferId = int32_t(data.Offers.size()) + 1,
                                   .PriceBattlePoints = 500 * level,
                                   .Skill = Common::AbilityIndex(skill),
                                   .AbilityLevel = Common::AbilityLevelIndex(level)});
        }
    }
    return data;
}

}  // namespace

ToClient::GlobalServerData GlobalServerDataOf(const Account& account) {
    ToClient::MatchMakingDelay delay;
    delay.MatchmakingSoloSec = delay.MatchmakingCoopSec = delay.MatchmakingPvpSec = 5;

    ToClient::GlobalServerData data;
    data.MatchMakingDelay = Share(delay);
    data.AbilityPointsConfig = Share(AbilityPoints());
    data.SkillLevelOfferData = Share(SkillLevelOffers());
    data.CraftingRecipes = std::make_shared<ToClient::CraftingRecipes>();
    data.ShopData = std::make_shared<ToClient::ShopData>();
    data.ComponentTankLevelRequirements = ComponentTankLevelRequirements;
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
    information.ProfileLevel = Share(ProfileLevelOf(account.Profile, account.Profile));
    information.UserConfigs = std::make_shared<ToClient::UserConfigs>();
    information.UserDrones = std::make_shared<ToClient::UserDrones>();
    information.UserSettings = account.Settings;
    information.RegisteredAuthenticationMethods = {Common::AuthenticationMethod::Guest};
    information.PremiumExpirationDate = {Common::Util::UnixTimestampToDateTime(account.PremiumEnd)};
    information.PendingFinishedMatch = PendingResultOf(account);
    information.TutorialCompleted = account.TutorialCompleted;
    return information;
}

ToClient::UserTanks UserTanksOf(const Account& account, const Catalogue& catalogue) {
    ToClient::UserTanks message;
    for (const Catalogue::Tank& record : catalogue.Tanks) {
        const AccountTank tank = account.TankOf(record.Id);
        ToClient::UserTankData& data = message.Tanks.emplace_back();
        data.TankId = tank.Id;
        data.IsOwned = tank.IsOwned;
        data.TankLevel = tank.Experience.Level;
        data.ExperiencePointsSinceLevelUp = tank.Experience.Points;
        data.ExperiencePointsForLevelUp = ExperienceForTankLevel(tank.Experience.Level);
        data.CanLevelUp = tank.Experience.Level < Common::GlobalStatics::MaxTankLevel;
        for (const int32_t level : tank.SkillLevels) data.AbilityLevels.push_back(Common::AbilityLevelIndex(level));
    }
    return message;
}

ToClient::UserAcquisitionClientData AcquisitionsOf(const Account& account, const Catalogue& catalogue) {
    ToClient::UserAcquisitionClientData data;
    data.BattlePoints = account.BattlePoints;
    data.BraskPoints = account.BraskPoints;
    for (const std::string& id : catalogue.ComponentIds) {
        ToClient::CraftingComponentData& component = data.CraftingComponents.emplace_back();
        component.CraftingComponentId = id;
        component.Stock = account.Components.CountOf(id);
    }
    for (const std::string& id : catalogue.SupplyIds) {
        data.Supplys.push_back({.SupplyId = id,
                                .Stock = account.Supplies.CountOf(id),
                                .OfferIdBattlePoints = ToClient::SupplyData::InvalidOfferId});
    }
    return data;
}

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
    account.PendingResult = ToHex(ToClient::BaseMessage::Protocol.Encode(result)->Root());
}

std::shared_ptr<ToClient::MatchFinished> PendingResultOf(const Account& account) {
    if (account.PendingResult.empty()) return nullptr;
    return std::dynamic_pointer_cast<ToClient::MatchFinished>(
        ToClient::BaseMessage::Protocol.Decode(FromHex(account.PendingResult)));
}

}  // namespace Vornholt::Dev
