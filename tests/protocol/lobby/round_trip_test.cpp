/*
 * Sends the lobby protocol's messages through their serializers and back, one test for each
 * direction between game client and lobby agent. The message types are template arguments, so the
 * lists are fixed at compile time and Net::ExpectRoundTrips does the work for the whole list. Each
 * test stands inside the namespace of its direction, which lets the lists use short names and
 * pairs them with that direction's serializer. Nothing here compares the lists with the protocol
 * headers, so a message left out of its list goes untested without a failure.
 */
#include "net/wire/round_trip.h"

#include "protocol/lobby/account_information.h"
#include "protocol/lobby/account_link.h"
#include "protocol/lobby/account_settings.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/developer_requests.h"
#include "protocol/lobby/garage.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/leaderboards.h"
#include "protocol/lobby/local_match.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/match_result.h"
#include "protocol/lobby/missions.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/rewards.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/social.h"
#include "protocol/lobby/tanks.h"
#include "protocol/lobbycore/messages.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

namespace GameClientToLobbyAgent {
// Covers what the client sends. Add a new client message to this list by hand when it joins the
// protocol; one that is renamed or removed stops the file from compiling until the list follows.
// Both tests share the suite name LobbyProtocol, so their test names have to differ although they
// stand in different namespaces.
TEST(LobbyProtocol, EveryMessageToTheAgentComesBack) {
    // The types go in as a template argument list, which allows no trailing comma: put a new name
    // before the last one or move the closing bracket. The serializer in the call must be the one
    // for client to agent, since it has to know the types listed.
    Net::ExpectRoundTrips<
        ClientInfo, GameCenterLogin, GoogleLogin, HalvorikOfficeLogin, MicrosoftLogin, GuestLogin, FacebookLogin,
        Logout, Alive, LogMessage, ChatMessage, RequestMatch, CreateAccount, UpgradeAccount, AbortMatchMaking,
        ChangeUsername, UserBuyModule, UserBuyAdditionalDroneSlot, UserBuySupply, UserBuyOffer, UserBuyComponent,
        UserBuyTankDesign, UserBuyDrone, MatchFinishedAck, SaveTankDrone, CraftComponent, SaveSettings,
        SearchUserRequest, CloudPingResults, InviteToFriendsListRequest, InviteToGroupRequest, InvitationAcceptDecline,
        UninviteUserRequest, UpdateUserComment, RequestTankLevelUp, RequestTankSkillLevelUp, CreateGroup, LeaveGroup,
        KickFromGroup, ResetConfig, RequestProfileData, ReportUser, InstallComponents, PromoteUser,
        PurchasePostBattleBoostRequest, Request10kBrP, Request10kBP, InstallModule, UserBuyTank, ReconnectMatch,
        RequestMatchDetails, ReportNameViolation, ChangeDesiredGameMode, RequestRanking, AdTrackingInfo,
        RequestMaxProfileLevel, GameMetrics, IgnoreUser, UnignoreUser, RequestRankingMetaInfo, LocalMatchResult,
        RequestForumToken, RequestSocialData, RequestShopData, UserBuyPremium, TeamSelectionStatus, UserBuyBattlePoints,
        RemoveComponent, ChangeGroupTankSelection, UpgradeComponent, RequestUserAcquisitionData, RemoveModule,
        RequestRewardStatus, ClaimReward, LobbyPing, RequestRookieRewards, RequestMaxOutTanks, RequestTutorialGift,
        TestConnectionResponse, RequestLeaderboardData, GCMPushDeviceId, APNSPushDeviceId, DisplayLanguage,
        SetUserRecommendation, RequestUserRecommendations, ResetUserRecommendation, ClaimMissionReward, SetDroneConfig,
        RequestResetMissions, PreLoginChecks, ChangeCountryCode, RequestLogin, RequestAccountInformation,
        RequestServiceToResolveSuspension, RequestGlobalServerData, HackRemoveMeAsapRegisterWithDataManager,
        RequestActiveMatchData, AccountInformationAcknowledged, RequestFreeTankRoster, RequestRegionData,
        AndroidStoreRatingResponse, RequestTankData, RequestLink, RequestOverrideAccount>(
        VornholtGameClientToLobbyAgentProtocolSerializer);
}
}  // namespace GameClientToLobbyAgent

namespace LobbyAgentToGameClient {
// Covers what the agent sends back, answers as well as messages that no request asked for, such as
// ForceLogout. A request and its response are therefore tested apart, one in each list, and a new
// pair needs an entry in both.
TEST(LobbyProtocol, EveryMessageToTheClientComesBack) {
    // ChatMessage stands in both lists. The unqualified name is looked up from the surrounding
    // namespace, so moving a list out of its namespace could pick another type or make the name
    // ambiguous. The serializer here is the one for agent to client.
    Net::ExpectRoundTrips<
        StatusMessage, ChatMessage, AliveResponse, MatchMakeResponse, LoginResponse, AccountCreationResponse,
        UpgradeAccountResponse, ChangeUsernameResponse, ForceLogout, MatchFinished, MatchAcceptResponse,
        UserAcquisitionClientData, BuyOfferResult, UserTanks, UserConfigs, CraftingRecipes, CraftingResponse,
        SearchUserResponse, InviteToFriendsListResponse, InviteToGroupResponse, PlayerSocialData,
        HandleInvitationRespose, UserDataUpdate, UninviteUserResponse, UserRestrictionFailure,
        RequestTankLevelUpResponse, SkillLevelOfferData, RequestTankSkillLevelUpResponse, GroupStatus,
        KickFromGroupResponse, PlayerLeftNotification, UserDrones, SelectedTank, PremiumExpired, UserPremiumData,
        FriendInviteNotification, GroupInviteNotification, ProfileLevel, ProfileRewards, PromotionNotification,
        PromoteUserResponse, PurchasePostBattleBoostResponse, MatchDetails, UserBuyTankDesignResult,
        ReportNameViolationResponse, UserAchievements, RankingList, MissionData, SessionMessage,
        OfflineMessageLimitReached, InstallComponentResponse, ResetConfigResponse, RankingMetaInfo, LocalBeginMatch,
        LocalMatchAcknowledge, ShopData, UserBuyOfferResponse, FreeTankRoster, RequestForumTokenResponse, UserCurrency,
        RemoveComponentResponse, UpgradeComponentResponse, RemoveModuleResponse, KickFromGroupNotification,
        MatchMakingDelay, NotifyRestriction, RewardStatus, LobbyPingResponse, ForceMaintenance, TutorialGiftResponse,
        TestConnection, LeaderboardData, AbilityPointsConfig, UserProfile, UserRecommendations, ProfileLevelUp,
        InstallModuleResponse, SeasonClosed, PreLoginChecksResponse, LeaveGroupNotification, SeasonData,
        ReconnectMatchData, RequestLoginResponse, AccountInformation, ServiceToResolveSuspension, ActiveMatchData,
        GlobalServerData, RegionData, RequestLinkResponse, RequestOverrideAccountResponse>(
        VornholtLobbyAgentToGameClientProtocolSerializer);
}
}  // namespace LobbyAgentToGameClient

}  // namespace Vornholt::LobbyAgentGameClientProtocol
