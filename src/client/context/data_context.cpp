#include "client/context/data_context.h"

#include <algorithm>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/social/chat_service.h"
#include "client/context/social/social_service.h"
#include "client/context/user_tank.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/profile.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

namespace {

template <class Record, class Part>
Part PartOf(const std::shared_ptr<Record>& record, Part Record::*part) {
    return record ? (*record).*part : nullptr;
}

using Account = FromLobby::AccountInformation;
using Rules = FromLobby::GlobalServerData;

}  // namespace

LobbyData::LobbyData() : UserAcquisitionClientData(std::make_shared<UserAcquisitions>()) {}

DataContext::DataContext()
    : socialService_(std::make_unique<SocialServiceClientContext>()),
      chatService_(std::make_unique<LobbyMainChatService>(*socialService_)) {}

DataContext::~DataContext() = default;

void DataContext::SetPlayerSocialData(std::shared_ptr<FromLobby::PlayerSocialData> data) {
    PlayerSocialData = data;
    if (data) socialService_->HandlePlayerSocialData(*data);
    PlayerSocialDataChanged.Raise();
}

void DataContext::SetSearchUserResponse(std::shared_ptr<FromLobby::SearchUserResponse> response) {
    SearchUserResponse = response;
    if (response) socialService_->HandleSearchUserResult(*response);
    SearchUserResponseDataChanged.Raise();
}

void DataContext::SetFriendInviteNotification(std::shared_ptr<FromLobby::FriendInviteNotification> notification) {
    FriendInviteNotification = notification;
    if (notification) socialService_->HandleFriendInviteNotification(notification);
    FriendInviteNotificationDataChanged.Raise();
}

void DataContext::SetUserDataUpdate(std::shared_ptr<FromLobby::UserDataUpdate> update) {
    UserDataUpdate = update;
    if (update) socialService_->HandleUserDataUpdate(*update);
    UserDataUpdateDataChanged.Raise();
}

void DataContext::SetMissionData(std::shared_ptr<FromLobby::MissionData> data) {
    MissionData = std::move(data);
    MissionDataChanged.Raise();
}

void DataContext::HandleFriendsInviteToFriendsListResponse(const FromLobby::UserData& invited) {
    socialService_->UpdateUserData(invited);
    UserDataUpdateDataChanged.Raise();
}

void DataContext::HandleUserRename(const std::string& oldUsername, const std::string& username) {
    if (oldUsername.empty() || oldUsername == username) return;
    for (const auto& line : ChatMessages) {
        for (auto* name : {&line->Sender, &line->Addressee})
            if (*name == oldUsername) *name = username;
    }
    for (const std::string path : {"Chat/Friends/", "Chat/Group/", "Friends/FriendInvitations/"})
        ClientContext::Current().NotificationManager.RenameNotification(path + oldUsername, path + username);
    chatService_->HandleUserRename(oldUsername, username);
}

std::shared_ptr<FromLobby::UserTanks> DataContext::UserTanks() const {
    return PartOf(AccountInformation, &Account::UserTanks);
}
std::shared_ptr<FromLobby::UserDrones> DataContext::UserDrones() const {
    return PartOf(AccountInformation, &Account::UserDrones);
}
std::shared_ptr<FromLobby::UserConfigs> DataContext::UserConfigs() const {
    return PartOf(AccountInformation, &Account::UserConfigs);
}
std::shared_ptr<FromLobby::ProfileLevel> DataContext::ProfileLevel() const {
    return PartOf(AccountInformation, &Account::ProfileLevel);
}
std::shared_ptr<FromLobby::CraftingRecipes> DataContext::CraftingRecipes() const {
    return PartOf(GlobalServerData, &Rules::CraftingRecipes);
}
std::shared_ptr<FromLobby::SkillLevelOfferData> DataContext::SkillLevelOfferData() const {
    return PartOf(GlobalServerData, &Rules::SkillLevelOfferData);
}
std::shared_ptr<FromLobby::MatchMakingDelay> DataContext::MatchMakingDelay() const {
    return PartOf(GlobalServerData, &Rules::MatchMakingDelay);
}
std::shared_ptr<FromLobby::AbilityPointsConfig> DataContext::AbilityPointsConfig() const {
    return PartOf(GlobalServerData, &Rules::AbilityPointsConfig);
}

std::string DataContext::FullUsername() const {
    if (!AccountInformation) return {};
    return Common::GlobalStatics::MakeFullUsername(AccountInformation->UsernamePrefix,
                                                   AccountInformation->UsernameSuffix);
}

FromLobby::UserTankData* DataContext::FindUserTankData(std::string_view tankId) const {
    const auto tanks = UserTanks();
    if (!tanks) return nullptr;
    const auto found = std::ranges::find_if(tanks->Tanks, [&](const auto& tank) { return tank.TankId == tankId; });
    return found != tanks->Tanks.end() ? &*found : nullptr;
}

std::optional<UserTank> DataContext::GetUserTank(std::string_view tankId) const {
    if (const auto* data = FindUserTankData(tankId)) return UserTank(*data);
    return {};
}

int32_t DataContext::GetPlayerProfileLevel() const {
    const auto profile = ProfileLevel();
    return profile ? profile->Level : CachedPrefs::Lobby::ProfileLevelLevel();
}

bool DataContext::IsSoloModeLocked() const {
    const auto profile = ProfileLevel();
    return socialService_->IsInGroup() ||
           (profile && GlobalServerData && profile->Level < GlobalServerData->SoloProfileLevelRequirement);
}

bool DataContext::IsPlayTutorialLocked() const { return socialService_->IsInGroup(); }

bool DataContext::IsPlayWithFriendsLocked() const {
    const auto profile = ProfileLevel();
    return profile && GlobalServerData && profile->Level < GlobalServerData->PlayWithFriendsProfileLevelRequirement;
}

void DataContext::BeginSession(int64_t accountId) {
    // They have ended with the last login, and an open one would keep the player from his match.
    socialService_->ResetSentGroupInvitations();
    if (std::exchange(accountId_, accountId).value_or(accountId) == accountId) return;
    static_cast<LobbyData&>(*this) = {};
    ClientContext::Current().LocalMatchResult = nullptr;
    chatService_->Reset();
    socialService_->Reset();
    ClientContext& context = ClientContext::Current();
    context.NotificationManager.RemoveNotification("");
    context.HighlightManager.ClearHighlights();
    context.ChatOverlayViewModel = nullptr;
    context.MatchMakeRequest = nullptr;
    context.ReportedUsernames.clear();
}

float DataContext::ControlPointOwnProgressTotal() const {
    return (ControlPointOwnProgressA + ControlPointOwnProgressB + ControlPointOwnProgressC) / 3;
}

float DataContext::ControlPointEnemyProgressTotal() const {
    return (ControlPointEnemyProgressA + ControlPointEnemyProgressB + ControlPointEnemyProgressC) / 3;
}

void DataContext::ResetControlPointData() {
    ControlPointOwnProgressA = ControlPointOwnProgressB = ControlPointOwnProgressC = 0;
    ControlPointEnemyProgressA = ControlPointEnemyProgressB = ControlPointEnemyProgressC = 0;
}

}  // namespace Vornholt::Game::Client
