/*
 * Defines the lobby messages for a player's account state, saved settings and item configurations,
 * and for the rules of the server. A message takes its direction from the BaseMessage of its
 * namespace, and its Fields function hands the visitor f the members together with their wire
 * numbers. AccountInformation and GlobalServerData gather parts from other subjects through shared
 * pointers, so this header only has to declare those types. The full definitions come in with
 * account_information.cpp, which also gives the messages their own numbers.
 */
#pragma once

#include "net/common/account.h"
#include "net/common/development_rights.h"
#include "protocol/lobby/base_message.h"
#include "protocol/lobby/paid_change_result.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {

// The text comes back as AccountInformation::UserSettings.
struct SaveSettings : BaseMessage {
    /// JSON text.
    Text UserSettings;

    static void Fields(auto&& f) { f(1, Member<&SaveSettings::UserSettings>); }
};

// The tank is field 1 and the upgrade field 2, the reverse of ConfigData. Both are Text, so
// swapping them would still compile.
struct ResetConfig : BaseMessage {
    Text TankId;
    Text UpgradeId;
    // False until set, so a request with only the two ids filled in is unconfirmed.
    bool IsConfirmed = false;

    static void Fields(auto&& f) {
        f(1, Member<&ResetConfig::TankId>);
        f(2, Member<&ResetConfig::UpgradeId>);
        f(3, Member<&ResetConfig::IsConfirmed>);
    }
};

// Without fields, the message number 295 is the whole request.
struct RequestAccountInformation : EmptyMessage {};

struct RequestGlobalServerData : EmptyMessage {};

/// All session answers have arrived.
struct AccountInformationAcknowledged : EmptyMessage {};

}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {

// Declared only, which is enough for a shared_ptr member. Code that creates one of these parts or
// reads its members must include the header that defines it, as account_information.cpp does.
struct AbilityPointsConfig;
struct ChatMessage;
struct CraftingRecipes;
struct MatchFinished;
struct MatchMakingDelay;
struct ProfileLevel;
struct RewardStatus;
struct ShopData;
struct SkillLevelOfferData;
struct UserAchievements;
struct UserCurrency;
struct UserDrones;
struct UserTanks;

/// The component fitted in one item of one tank.
struct ConfigData {
    /// Id of the item configuration.
    Text UpgradeId;
    // Needed beside UpgradeId, because the choice holds for this tank alone.
    Text TankId;
    /// Absent or empty: the item's default components.
    Text ComponentId;

    static void Fields(auto&& f) {
        f(1, Member<&ConfigData::UpgradeId>);
        f(2, Member<&ConfigData::TankId>);
        f(3, Member<&ConfigData::ComponentId>);
    }
};

// Travels alone as message 115 and also inside AccountInformation, so a change to its fields
// affects both.
struct UserConfigs : BaseMessage {
    std::vector<ConfigData> Configs;

    static void Fields(auto&& f) { f(1, Member<&UserConfigs::Configs>); }
};

/// The account's whole state, sent once after login. Later messages update its parts.
struct AccountInformation : BaseMessage {
    // The type is written with its namespace because the member has the same name, which would
    // otherwise change its meaning within the struct. A part that was not set is a null pointer,
    // so test it before use.
    std::shared_ptr<LobbyAgentToGameClient::UserCurrency> UserCurrency;
    std::shared_ptr<LobbyAgentToGameClient::ProfileLevel> ProfileLevel;
    std::shared_ptr<LobbyAgentToGameClient::UserTanks> UserTanks;
    std::shared_ptr<LobbyAgentToGameClient::UserConfigs> UserConfigs;
    std::shared_ptr<LobbyAgentToGameClient::UserAchievements> UserAchievements;
    std::shared_ptr<LobbyAgentToGameClient::UserDrones> UserDrones;
    std::shared_ptr<LobbyAgentToGameClient::RewardStatus> RewardStatus;
    /// A finished match that the client has not acknowledged yet.
    std::shared_ptr<MatchFinished> PendingFinishedMatch;
    // Pointers here too, since ChatMessage is only declared at this point.
    std::vector<std::shared_ptr<ChatMessage>> ChatHistory;
    /// The player came back within the first week.
    bool ReturnedInWeekOne = false;
    Text UsernamePrefix;
    Text UsernameSuffix;
    /// JSON text of the settings kept on the server; absent before the first SaveSettings.
    Text UserSettings;
    // The default value means that there is no date. Ask HasPremium instead of comparing directly,
    // as it handles that case.
    Net::DateTimeOffset PremiumExpirationDate;
    std::vector<Common::AuthenticationMethod> RegisteredAuthenticationMethods;
    bool TutorialCompleted = false;

    // The numbers, not the order of the members, tie this list to the agent. A member may move
    // within the struct but must keep its number.
    static void Fields(auto&& f) {
        f(1, Member<&AccountInformation::UserCurrency>);
        f(2, Member<&AccountInformation::ProfileLevel>);
        f(3, Member<&AccountInformation::UserTanks>);
        f(4, Member<&AccountInformation::UserConfigs>);
        f(5, Member<&AccountInformation::UserAchievements>);
        f(6, Member<&AccountInformation::UserDrones>);
        f(7, Member<&AccountInformation::RewardStatus>);
        f(8, Member<&AccountInformation::PendingFinishedMatch>);
        f(9, Member<&AccountInformation::ChatHistory>);
        f(10, Member<&AccountInformation::ReturnedInWeekOne>);
        f(11, Member<&AccountInformation::UsernamePrefix>);
        f(12, Member<&AccountInformation::UsernameSuffix>);
        f(13, Member<&AccountInformation::UserSettings>);
        f(14, Member<&AccountInformation::PremiumExpirationDate>);
        f(15, Member<&AccountInformation::RegisteredAuthenticationMethods>);
        f(16, Member<&AccountInformation::TutorialCompleted>);
    }
};

/// Rules that hold for everybody.
struct GlobalServerData : BaseMessage {
    std::shared_ptr<LobbyAgentToGameClient::MatchMakingDelay> MatchMakingDelay;
    std::shared_ptr<LobbyAgentToGameClient::AbilityPointsConfig> AbilityPointsConfig;
    // Held by value, unlike the shared parts around it, so it is never null and needs its full
    // definition from the included header.
    Common::DevelopmentRights DevelopmentRights{};
    std::shared_ptr<LobbyAgentToGameClient::SkillLevelOfferData> SkillLevelOfferData;
    std::shared_ptr<LobbyAgentToGameClient::CraftingRecipes> CraftingRecipes;
    /// The lowest profile level for this, and below for the game modes.
    int32_t ItemCustomizationProfileLevelRequirement = 0;
    /// By component level: the tank level that a component of this level needs.
    std::vector<int32_t> ComponentTankLevelRequirements;
    // These are minimums, so the default of 0 demands nothing.
    int32_t SoloProfileLevelRequirement = 0;
    int32_t RegularPvpProfileLevelRequirement = 0;
    int32_t RankedPvpProfileLevelRequirement = 0;
    int32_t CoopProfileLevelRequirement = 0;
    int32_t PlayWithFriendsProfileLevelRequirement = 0;
    // Measured on the tank, not the profile: ranked play has both this requirement and the profile
    // level above, as fields 13 and 10.
    int32_t RankedPvpTankLevelRequirement = 0;
    bool DisableTutorial = false;
    std::shared_ptr<LobbyAgentToGameClient::ShopData> ShopData;

    static void Fields(auto&& f) {
        f(1, Member<&GlobalServerData::MatchMakingDelay>);
        f(2, Member<&GlobalServerData::AbilityPointsConfig>);
        f(3, Member<&GlobalServerData::DevelopmentRights>);
        f(4, Member<&GlobalServerData::SkillLevelOfferData>);
        f(5, Member<&GlobalServerData::CraftingRecipes>);
        f(6, Member<&GlobalServerData::ItemCustomizationProfileLevelRequirement>);
        f(7, Member<&GlobalServerData::ComponentTankLevelRequirements>);
        f(8, Member<&GlobalServerData::SoloProfileLevelRequirement>);
        f(9, Member<&GlobalServerData::RegularPvpProfileLevelRequirement>);
        f(10, Member<&GlobalServerData::RankedPvpProfileLevelRequirement>);
        f(11, Member<&GlobalServerData::CoopProfileLevelRequirement>);
        f(12, Member<&GlobalServerData::PlayWithFriendsProfileLevelRequirement>);
        f(13, Member<&GlobalServerData::RankedPvpTankLevelRequirement>);
        f(14, Member<&GlobalServerData::DisableTutorial>);
        f(15, Member<&GlobalServerData::ShopData>);
    }
};

// The answer to ResetConfig, with its own numbering: the tank is field 3 here and field 1 in the
// request.
struct ResetConfigResponse : BaseMessage {
    PaidChangeResult Result{};
    int32_t BattlePointCost = 0;
    Text TankId;
    Text ItemId;

    static void Fields(auto&& f) {
        f(1, Member<&ResetConfigResponse::Result>);
        f(2, Member<&ResetConfigResponse::BattlePointCost>);
        f(3, Member<&ResetConfigResponse::TankId>);
        f(4, Member<&ResetConfigResponse::ItemId>);
    }
};

}  // namespace LobbyAgentToGameClient

// Kept beside the message, which itself stays plain data with a field list.
struct AccountInformationExtensions {
    /// Whether the account's premium time is running.
    static bool HasPremium(const LobbyAgentToGameClient::AccountInformation& self);
};

}  // namespace Vornholt::LobbyAgentGameClientProtocol
