#pragma once

// The names of the lobby's messages, for headers that only hand them on. What is in them: protocol/lobby/.
namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {
struct BaseMessage;
struct LocalMatchResult;
struct RequestMatch;
}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {
struct AbilityPointsConfig;
struct AccountCreationResponse;
struct AccountInformation;
struct ActiveMatchData;
struct BaseMessage;
struct BuyOfferResult;
struct ChangeUsernameResponse;
struct ChatMessage;
struct ConfigData;
struct CraftingRecipes;
struct FreeTankRoster;
struct FriendInviteNotification;
struct GlobalServerData;
struct GroupInviteNotification;
struct GroupStatus;
struct HandleInvitationRespose;
struct InstallModuleResponse;
struct InviteToGroupResponse;
struct KickFromGroupNotification;
struct LeaderboardData;
struct LeaveGroupNotification;
struct LobbyPingResponse;
struct LoginResponse;
struct MatchFinished;
struct MatchMakeResponse;
struct MatchMakingDelay;
struct MissionData;
struct PlayerSocialData;
struct PreLoginChecksResponse;
struct ProfileLevel;
struct ProfileLevelUp;
struct ProfileRewards;
struct PurchasePostBattleBoostResponse;
struct RankingList;
struct RankingMetaInfo;
struct ReconnectMatchData;
struct RegionData;
struct RemoveComponentResponse;
struct RemoveModuleResponse;
struct ReportNameViolationResponse;
struct RequestLinkResponse;
struct RequestLoginResponse;
struct RequestOverrideAccountResponse;
struct RequestTankSkillLevelUpResponse;
struct RewardStatus;
struct SearchUserResponse;
struct ServiceToResolveSuspension;
struct ShopData;
struct ShopOfferData;
struct SkillLevelOfferData;
struct TutorialGiftResponse;
struct UpgradeAccountResponse;
struct UpgradeComponentResponse;
struct UserAcquisitionClientData;
struct UserConfigs;
struct UserCurrency;
struct UserData;
struct UserDataUpdate;
struct UserDrones;
struct UserPremiumData;
struct UserProfile;
struct UserRecommendation;
struct UserRecommendations;
struct UserTankData;
struct UserTanks;
}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol

namespace Vornholt {
namespace ToLobby = LobbyAgentGameClientProtocol::GameClientToLobbyAgent;
namespace FromLobby = LobbyAgentGameClientProtocol::LobbyAgentToGameClient;
}  // namespace Vornholt
