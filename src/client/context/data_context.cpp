/*
 * Holds the client's copy of the lobby session and ties it to the social and chat services. Lobby
 * messages land in the answers inherited from LobbyData; four of them are passed on to the social
 * service by subscriptions made in the constructor. The const methods work out names, locks and
 * levels from whatever has arrived so far, so those that read an answer test it for null first.
 * BeginSession wipes the state when the account changes.
 */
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

using Rules = FromLobby::GlobalServerData;

template <class Part>
Part PartOf(const Answer<Rules>& rules, Part Rules::*part) {
    // Returns a shared pointer of its own, so a part in use outlives the replacement of the whole
    // message.
    return rules ? (*rules).*part : nullptr;
}

}  // namespace

// GetComponentInventory dereferences this answer without a test. BeginSession assigns a fresh
// LobbyData, so the empty record is back after a change of account too.
LobbyData::LobbyData() { UserAcquisitionClientData.Set(std::make_shared<FromLobby::UserAcquisitionClientData>()); }

// The chat service refers to the social service, so socialService_ must stay declared before it.
// Three of the handlers dereference their message, so those answers must not be raised while null;
// the invitation goes on as the pointer itself.
DataContext::DataContext()
    : socialService_(std::make_unique<SocialServiceClientContext>()),
      chatService_(std::make_unique<LobbyMainChatService>(*socialService_)),
      socialServiceListens_{
          PlayerSocialData.Subscribe([this](const auto& data) { socialService_->HandlePlayerSocialData(*data); }),
          SearchUserResponse.Subscribe([this](const auto& found) { socialService_->HandleSearchUserResult(*found); }),
          FriendInviteNotification.Subscribe(
              [this](const auto& request) { socialService_->HandleFriendInviteNotification(request); }),
          UserDataUpdate.Subscribe([this](const auto& update) { socialService_->HandleUserDataUpdate(*update); })} {}

// Defined here because the header only declares the two service classes, and unique_ptr needs them
// complete to delete them.
DataContext::~DataContext() = default;

void DataContext::HandleUserTanks(std::shared_ptr<FromLobby::UserTanks> tanks) {
    // A copy of the pointer, since Set replaces the one in the answer. Set comes before the
    // comparison, so listeners to a level change already find the new list in UserTanks.
    const auto before = UserTanks.Latest();
    UserTanks.Set(tanks);
    if (!before || !tanks) return;
    for (const FromLobby::UserTankData& tank : tanks->Tanks) {
        const auto old = std::ranges::find(before->Tanks, tank.TankId, &FromLobby::UserTankData::TankId);
        // A tank that goes from level 3 to 5 is told once, with 3 as the old level. One that is
        // missing from the old list is new, not risen, and is passed over.
        if (old != before->Tanks.end() && old->TankLevel < tank.TankLevel)
            UserTankLevelChanged.Raise(tank, old->TankLevel);
    }
}

void DataContext::HandleUserRename(const std::string& oldUsername, const std::string& username) {
    // An empty old name would match messages with a blank sender or addressee.
    if (oldUsername.empty() || oldUsername == username) return;
    for (const auto& line : ChatMessages) {
        for (auto* name : {&line->Sender, &line->Addressee})
            if (*name == oldUsername) *name = username;
    }
    for (const std::string path : {"Chat/Friends/", "Chat/Group/"})
        ClientContext::Current().NotificationManager.RenameNotification(path + oldUsername, path + username);
    chatService_->HandleUserRename(oldUsername, username);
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

// Points into the current UserTanks message, so look it up again after a new list instead of
// keeping it.
FromLobby::UserTankData* DataContext::FindUserTankData(std::string_view tankId) const {
    if (!UserTanks) return nullptr;
    const auto found = std::ranges::find_if(UserTanks->Tanks, [&](const auto& tank) { return tank.TankId == tankId; });
    return found != UserTanks->Tanks.end() ? &*found : nullptr;
}

std::optional<UserTank> DataContext::GetUserTank(std::string_view tankId) const {
    if (const auto* data = FindUserTankData(tankId)) return UserTank(*data);
    return {};
}

int32_t DataContext::GetPlayerProfileLevel() const {
    return ProfileLevel ? ProfileLevel->Level : CachedPrefs::Lobby::ProfileLevelLevel();
}

// The level locks only when both it and the requirement are known. With a requirement of 5, level
// 4 is locked and level 5 is open.
bool DataContext::IsSoloModeLocked() const {
    return socialService_->IsInGroup() ||
           (ProfileLevel && GlobalServerData && ProfileLevel->Level < GlobalServerData->SoloProfileLevelRequirement);
}

bool DataContext::IsPlayTutorialLocked() const { return socialService_->IsInGroup(); }

bool DataContext::IsPlayWithFriendsLocked() const {
    return ProfileLevel && GlobalServerData &&
           ProfileLevel->Level < GlobalServerData->PlayWithFriendsProfileLevelRequirement;
}

void DataContext::BeginSession(int64_t accountId) {
    // They have ended with the last login, and an open one would keep the player from his match.
    socialService_->EndGroupInvitations();
    // The first login compares the id with itself and keeps what has already arrived. After
    // account 7, another login of 7 keeps everything, while 9 goes on to the wipe.
    if (std::exchange(accountId_, accountId).value_or(accountId) == accountId) return;
    // The cast limits the assignment to the lobby answers. Their listeners stay subscribed and
    // hear nothing of it; ResearchState and the control points are untouched.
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

// The mean of the three points: 1, 0.5 and 0 give 0.5.
float DataContext::ControlPointOwnProgressTotal() const {
    return (ControlPointOwnProgressA + ControlPointOwnProgressB + ControlPointOwnProgressC) / 3;
}

float DataContext::ControlPointEnemyProgressTotal() const {
    return (ControlPointEnemyProgressA + ControlPointEnemyProgressB + ControlPointEnemyProgressC) / 3;
}

// Raises no ControlPointStateChanged; that is left to the caller.
void DataContext::ResetControlPointData() {
    ControlPointOwnProgressA = ControlPointOwnProgressB = ControlPointOwnProgressC = 0;
    ControlPointEnemyProgressA = ControlPointEnemyProgressB = ControlPointEnemyProgressC = 0;
}

}  // namespace Vornholt::Game::Client
