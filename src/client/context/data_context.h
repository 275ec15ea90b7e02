#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/context/lobby_messages.h"
#include "engine/core/event.h"
#include "engine/math/color.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct ResearchState;
}

namespace Vornholt::Game::Client {

class LobbyMainChatService;
class SocialServiceClientContext;
struct UserTank;

/// What the player owns beside tanks: the five lists of the message. Its balances are not kept up to date.
using UserAcquisitions = FromLobby::UserAcquisitionClientData;

/// The latest lobby message of each kind that screens need. Storing one raises nothing: the writer raises the event
/// that goes with it. Records are changed in place, so whoever holds one sees the change.
struct LobbyData {
    std::shared_ptr<FromLobby::RegionData> RegionData;
    std::shared_ptr<FromLobby::GlobalServerData> GlobalServerData;
    std::shared_ptr<FromLobby::AccountInformation> AccountInformation;
    std::shared_ptr<FromLobby::AccountCreationResponse> AccountCreationResponse;
    std::shared_ptr<FromLobby::LoginResponse> LoginResponse;  // only development scenes store one
    std::shared_ptr<FromLobby::RewardStatus> RewardStatus;
    std::shared_ptr<FromLobby::MatchFinished> MatchFinished;
    std::shared_ptr<FromLobby::TutorialGiftResponse> TutorialGiftResponse;
    std::shared_ptr<FromLobby::RequestTankSkillLevelUpResponse> RequestTankSkillLevelUpResponse;
    std::shared_ptr<FromLobby::UserRecommendations> UserRecommendations;
    bool UserRecommendationsReceived = false;
    std::shared_ptr<FromLobby::LeaderboardData> LeaderboardData;
    std::shared_ptr<FromLobby::FreeTankRoster> FreeTankRoster;
    std::shared_ptr<FromLobby::MatchMakeResponse> MatchMakeResponse;
    /// Kept until the main screen takes it.
    std::shared_ptr<FromLobby::ProfileLevelUp> PendingProfileLevelUp;
    /// Never empty.
    std::shared_ptr<UserAcquisitions> UserAcquisitionClientData;
    std::vector<std::shared_ptr<FromLobby::ChatMessage>> ChatMessages;

    // Kept until the pop-up that waits for them closes.
    std::shared_ptr<FromLobby::RemoveComponentResponse> RemoveComponentResponse;
    std::shared_ptr<FromLobby::UpgradeComponentResponse> UpgradeComponentResponse;
    std::shared_ptr<FromLobby::InstallModuleResponse> InstallModuleResponse;
    std::shared_ptr<FromLobby::RemoveModuleResponse> RemoveModuleResponse;

    // Written by the setters of `DataContext`.
    std::shared_ptr<FromLobby::PlayerSocialData> PlayerSocialData;
    std::shared_ptr<FromLobby::SearchUserResponse> SearchUserResponse;
    std::shared_ptr<FromLobby::FriendInviteNotification> FriendInviteNotification;
    std::shared_ptr<FromLobby::UserDataUpdate> UserDataUpdate;
    std::shared_ptr<FromLobby::MissionData> MissionData;

    LobbyData();
};

/// The client's model of the lobby session, and the little of a match that the HUD reads beside its objects.
class DataContext : public LobbyData {
public:
    DataContext();
    ~DataContext();

    /// Nothing of the lobby raises these two.
    Engine::Event<> LoginResponseChanged, AliveResponseChanged;
    Engine::Event<> TutorialGiftResponseChanged, ResearchStateChanged, ControlPointStateChanged, UserTanksChanged,
        UserDronesChanged, PlayerSocialDataChanged, SearchUserResponseDataChanged, FriendInviteNotificationDataChanged,
        MissionDataChanged, UserDataUpdateDataChanged, ProfileLevelChanged, UsernameChanged,
        RemoveComponentResponseChanged, UpgradeComponentResponseChanged, RemoveModuleResponseChanged,
        RequestTankSkillLevelUpResponseChanged, UserRecommendationsChanged, InstallModuleResponseChanged;
    /// With the level that the tank had before.
    Engine::Event<const FromLobby::UserTankData&, int32_t> UserTankLevelChanged;

    // Each setter stores the value, tells the social service, and raises its event.
    void SetPlayerSocialData(std::shared_ptr<FromLobby::PlayerSocialData> data);
    void SetSearchUserResponse(std::shared_ptr<FromLobby::SearchUserResponse> response);
    void SetFriendInviteNotification(std::shared_ptr<FromLobby::FriendInviteNotification> notification);
    void SetUserDataUpdate(std::shared_ptr<FromLobby::UserDataUpdate> update);
    void SetMissionData(std::shared_ptr<FromLobby::MissionData> data);
    void HandleFriendsInviteToFriendsListResponse(const FromLobby::UserData& invited);
    /// In all that was said and is marked; the player's own name too.
    void HandleUserRename(const std::string& oldUsername, const std::string& username);

    // Parts of the account information and of the global server data; empty without these.
    std::shared_ptr<FromLobby::UserTanks> UserTanks() const;
    std::shared_ptr<FromLobby::UserDrones> UserDrones() const;
    std::shared_ptr<FromLobby::UserConfigs> UserConfigs() const;
    std::shared_ptr<FromLobby::ProfileLevel> ProfileLevel() const;
    std::shared_ptr<FromLobby::CraftingRecipes> CraftingRecipes() const;
    std::shared_ptr<FromLobby::SkillLevelOfferData> SkillLevelOfferData() const;
    std::shared_ptr<FromLobby::MatchMakingDelay> MatchMakingDelay() const;
    std::shared_ptr<FromLobby::AbilityPointsConfig> AbilityPointsConfig() const;

    /// "prefix.suffix"
    std::string FullUsername() const;
    /// The stored record; null for a tank that the account does not list.
    FromLobby::UserTankData* FindUserTankData(std::string_view tankId) const;
    std::optional<UserTank> GetUserTank(std::string_view tankId) const;
    /// The level that the device remembers, while the lobby has told none.
    int32_t GetPlayerProfileLevel() const;
    bool IsSoloModeLocked() const;
    bool IsPlayTutorialLocked() const;
    bool IsPlayWithFriendsLocked() const;

    SocialServiceClientContext& SocialService() const { return *socialService_; }
    LobbyMainChatService& ChatService() const { return *chatService_; }

    /// When another account than the last one has logged in, forgets all that belonged to that one.
    void BeginSession(int64_t accountId);

    std::shared_ptr<const GameServerGameClientProtocol::GameServerToGameClient::ResearchState> ResearchState;

    // Progress of the own and the enemy team on the control points; 1 is complete.
    float ControlPointOwnProgressA = 0, ControlPointOwnProgressB = 0, ControlPointOwnProgressC = 0;
    float ControlPointEnemyProgressA = 0, ControlPointEnemyProgressB = 0, ControlPointEnemyProgressC = 0;
    Engine::Color ControlPointColorA, ControlPointColorB, ControlPointColorC;
    float ControlPointOwnProgressTotal() const;
    float ControlPointEnemyProgressTotal() const;
    /// Leaves the colours.
    void ResetControlPointData();

private:
    const std::unique_ptr<SocialServiceClientContext> socialService_;
    const std::unique_ptr<LobbyMainChatService> chatService_;
    std::optional<int64_t> accountId_;
};

using IDataContext = DataContext;

}  // namespace Vornholt::Game::Client
