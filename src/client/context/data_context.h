#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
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

/// What the lobby has said last of one subject, and the event that tells of each new word. It points to the message:
///
///     RefreshOn(Data().ShopData);
///     if (Data().ShopData) Show(*Data().ShopData);
///
/// Who begins to listen asks for the latest one, too: it may have come during the login.
template <class Message>
class Answer : public Engine::Event<const std::shared_ptr<Message>&> {
public:
    Answer() = default;

    /// Null before the lobby has spoken.
    const std::shared_ptr<Message>& Latest() const { return latest_; }
    Message* operator->() const { return latest_.get(); }
    Message& operator*() const { return *latest_; }
    explicit operator bool() const { return latest_ != nullptr; }

    void Set(std::shared_ptr<Message> message) {
        latest_ = std::move(message);
        Raise();
    }
    /// After a change of the record in place, which whoever holds it has seen already.
    void Raise() const { Engine::Event<const std::shared_ptr<Message>&>::Raise(std::shared_ptr(latest_)); }
    /// For an answer that counts once.
    std::shared_ptr<Message> Take() { return std::exchange(latest_, nullptr); }

private:
    friend struct LobbyData;
    /// Its listeners stay. Only all answers together are replaced without a word, for another account.
    Answer& operator=(const Answer& other) {
        latest_ = other.latest_;
        return *this;
    }

    std::shared_ptr<Message> latest_;
};

/// All that the lobby has said. The lobby connection sets each answer, and tells what else belongs to it.
struct LobbyData {
    // Login and session
    Answer<FromLobby::PreLoginChecksResponse> PreLoginChecksResponse;
    Answer<FromLobby::RequestLoginResponse> RequestLoginResponse;
    Answer<FromLobby::RegionData> RegionData;
    /// Without its shop data.
    Answer<FromLobby::GlobalServerData> GlobalServerData;
    Answer<FromLobby::ServiceToResolveSuspension> ServiceToResolveSuspension;
    Answer<FromLobby::LobbyPingResponse> LobbyPingResponse;

    // The account
    /// Without the parts that have an answer of their own: level, balances, tanks, components and drones.
    Answer<FromLobby::AccountInformation> AccountInformation;
    Answer<FromLobby::AccountCreationResponse> AccountCreationResponse;
    Answer<FromLobby::UpgradeAccountResponse> UpgradeAccountResponse;
    Answer<FromLobby::RequestLinkResponse> RequestLinkResponse;
    Answer<FromLobby::RequestOverrideAccountResponse> RequestOverrideAccountResponse;
    Answer<FromLobby::ChangeUsernameResponse> ChangeUsernameResponse;
    Answer<FromLobby::ProfileLevel> ProfileLevel;
    /// Kept until the main screen takes it.
    Answer<FromLobby::ProfileLevelUp> ProfileLevelUp;
    Answer<FromLobby::UserProfile> UserProfile;

    // What it owns and can buy
    Answer<FromLobby::UserCurrency> UserCurrency;
    Answer<FromLobby::UserPremiumData> UserPremiumData;
    /// What the player owns beside tanks: the five lists of the message. Its balances are not kept up to date.
    /// Never empty. Raised twice for each message: before and after the chosen designs were checked against it.
    Answer<FromLobby::UserAcquisitionClientData> UserAcquisitionClientData;
    Answer<FromLobby::ShopData> ShopData;
    Answer<FromLobby::FreeTankRoster> FreeTankRoster;
    Answer<FromLobby::BuyOfferResult> BuyOfferResult;

    // The garage
    Answer<FromLobby::UserTanks> UserTanks;
    Answer<FromLobby::UserDrones> UserDrones;
    Answer<FromLobby::UserConfigs> UserConfigs;
    Answer<FromLobby::UserRecommendations> UserRecommendations;
    Answer<FromLobby::RequestTankSkillLevelUpResponse> RequestTankSkillLevelUpResponse;
    Answer<FromLobby::RemoveComponentResponse> RemoveComponentResponse;
    Answer<FromLobby::UpgradeComponentResponse> UpgradeComponentResponse;
    Answer<FromLobby::InstallModuleResponse> InstallModuleResponse;
    Answer<FromLobby::RemoveModuleResponse> RemoveModuleResponse;

    // Matches and what they bring
    Answer<FromLobby::ActiveMatchData> ActiveMatchData;
    Answer<FromLobby::ReconnectMatchData> ReconnectMatchData;
    Answer<FromLobby::MatchMakeResponse> MatchMakeResponse;
    /// Its listeners still see the levels from before the match.
    Answer<FromLobby::MatchFinished> MatchFinished;
    Answer<FromLobby::PurchasePostBattleBoostResponse> PurchasePostBattleBoostResponse;
    Answer<FromLobby::RewardStatus> RewardStatus;
    Answer<FromLobby::ProfileRewards> ProfileRewards;
    Answer<FromLobby::MissionData> MissionData;
    Answer<FromLobby::TutorialGiftResponse> TutorialGiftResponse;
    Answer<FromLobby::LeaderboardData> LeaderboardData;
    // The lobby connection sets neither: they are from before the seasons.
    Answer<FromLobby::RankingList> RankingList;
    Answer<FromLobby::RankingMetaInfo> RankingMetaInfo;

    // Other players. Of these four the social service hears first.
    Answer<FromLobby::PlayerSocialData> PlayerSocialData;
    Answer<FromLobby::SearchUserResponse> SearchUserResponse;
    Answer<FromLobby::FriendInviteNotification> FriendInviteNotification;
    Answer<FromLobby::UserDataUpdate> UserDataUpdate;
    Answer<FromLobby::ReportNameViolationResponse> ReportNameViolationResponse;
    Answer<FromLobby::ChatMessage> ChatMessage;
    std::vector<std::shared_ptr<FromLobby::ChatMessage>> ChatMessages;

    LobbyData();
};

/// The client's model of the lobby session, and the little of a match that the HUD reads beside its objects.
class DataContext : public LobbyData {
public:
    DataContext();
    ~DataContext();

    Engine::Event<> ResearchStateChanged, ControlPointStateChanged;
    /// With the level that the tank had before.
    Engine::Event<const FromLobby::UserTankData&, int32_t> UserTankLevelChanged;

    /// Sets `UserTanks`, and tells of each tank that has risen since the last ones.
    void HandleUserTanks(std::shared_ptr<FromLobby::UserTanks> tanks);
    /// In all that was said and is marked; the player's own name too.
    void HandleUserRename(const std::string& oldUsername, const std::string& username);

    // Parts of the global server data; null without it.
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
    const std::array<Engine::Subscription, 4> socialServiceListens_;
    std::optional<int64_t> accountId_;
};

/// That of the client context.
DataContext& Data();

}  // namespace Vornholt::Game::Client

namespace Vornholt::UI {
using Game::Client::Data;
using Game::Client::DataContext;
}  // namespace Vornholt::UI
