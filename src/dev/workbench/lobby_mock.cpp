/*
 * Fills an empty lobby with a sample player and other accounts, with their friendships, requests,
 * chat, history and season results, and runs a small client for each of the others who is online.
 * The player is created first, because the others are linked to him by his id. Each Step moves the
 * lobby and then the small clients, which log in with their own tokens and react to the messages
 * that arrive. SignIn stores the player's token, so that the real client logs in to the prepared
 * account.
 */
#include "dev/workbench/lobby_mock.h"

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/context/server_settings.h"
#include "dev/devlobby/account_store.h"
#include "dev/devlobby/dev_lobby.h"
#include "dev/devlobby/rewards.h"
#include "dev/devlobby/tokens.h"
#include "engine/core/text.h"
#include "engine/services/json.h"
#include "net/link/generic_client.h"
#include "net/link/network_connection.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/chat.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/group.h"
#include "protocol/lobby/login.h"
#include "protocol/lobby/match_making.h"
#include "protocol/lobby/profile.h"

namespace Vornholt::Dev {

using Common::MissionMode;
using Common::MissionType;
using Common::RewardClass;
using Common::RewardType;
using Common::TankRole;
using Game::Client::CachedPrefs;

namespace {

// Serves as the first part of the account's name and as the mark by which the friends recognise
// his chat lines.
const std::string playerName = "Developer";

// The rows below are filled by position and SampleMissions unpacks them by position, so a new or
// moved field has to be followed in both places.
struct SampleMission {
    MissionType Type;
    int32_t Progress, Goal;
    Reward::Entry Pay;
    MissionMode Mode = MissionMode::Any;
    TankRole Role = TankRole::Any;
};
// A mission is finished when both numbers are equal, as in 478 of 478. The position in this table
// becomes the index of the reward.
const SampleMission sampleMissions[] = {
    {MissionType::DamageDealt, 324, 478, {RewardType::BattlePoints, "", 400}},
    {MissionType::DamageDealt, 478, 478, {RewardType::BraskPoints, "", 4}},
    {MissionType::MarchingCreepsDestroyed, 324, 478, {RewardType::PremiumDays, "PremiumSubscription1Day", 4}},
    {MissionType::MarchingCreepsDestroyed, 12, 20, {RewardType::Supplies, "Supply001", 4}, MissionMode::BotMatch},
    {MissionType::ReaperDestroyed, 0, 1, {RewardType::Components, "ComponentTier03Variant01", 4}, MissionMode::Pvp},
    {MissionType::ReaperDestroyed, 1, 1, {RewardType::ProfilePoints, "", 4}},
    {MissionType::DamageDealt, 90, 478, {RewardType::BattlePoints, "", 40}, MissionMode::Any, TankRole::HighTech},
    {MissionType::MatchesWon, 1, 2, {RewardType::BraskPoints, "", 40}, MissionMode::Pvp, TankRole::Support},
    {MissionType::DamageDealt, 478, 478, {RewardType::BattlePoints, "", 4}, MissionMode::BotMatch, TankRole::Support},
};

// Seen from the sample player: an Invited has a request from him waiting, while an Inviter has
// sent him one.
enum class Relation { Friend, Invited, Inviter, Stranger };

/// The sample's other players. Who has a tank is online.
const struct {
    const char* Name;
    Relation ToPlayer;
    // Null means that AddOthers starts no client for the account, so it never logs in.
    const char* TankId = nullptr;
} others[] = {
    {"Ada", Relation::Friend, "Tank002"},
    {"Bruno", Relation::Friend, "Tank005"},
    {"MaximumOfLetters", Relation::Friend, "Tank007"},
    {"Offline", Relation::Friend},
    {"InvitedOnline", Relation::Invited, "Tank001"},
    {"InvitedOffline", Relation::Invited},
    {"AsksOnline", Relation::Inviter, "Tank006"},
    {"AsksOffline", Relation::Inviter},
    {"Stranger", Relation::Stranger, "Tank008"},
    {"AwayStranger", Relation::Stranger},
};

void AddMissions(Account& account) {
    // Removes any missions the account already has, so that the samples replace them and don't
    // stand beside them.
    std::erase_if(account.Rewards, [](const Reward& reward) { return reward.Mission.has_value(); });
    int32_t index = 0;
    for (const ToClient::MissionStatus& status : SampleMissions()) {
        Reward& reward = account.Rewards.emplace_back();
        reward.Id = account.NextRewardId++;
        reward.Class = RewardClass::Mission;
        reward.Index = index;
        // The index moves on here, after reward.Index has taken it. SampleMissions keeps the order
        // of the table, so the status and the pay of one turn belong to the same row.
        reward.Entries = {sampleMissions[index++].Pay, {RewardType::ActivityPoints, "", 10}};
        reward.Mission = status;
        // Only a finished mission gets a time: 478 of 478 does, 324 of 478 does not.
        if (status.Progress == status.Goal) reward.EarnedAt = UnixNow();
    }
    account.DailyActivity = 14;
    account.WeeklyActivity = 70;
}

void AddConversation(AccountStore& accounts, int64_t playerId, int64_t friendId) {
    int64_t minute = 0;
    for (const char* text :
         {"Hello!", "Are you there?", "In a minute.", "We need somebody who repairs.",
          "A line that is so long that it needs more than one row of the chat, on a phone as well as in "
          "the window of somebody who draws its layout.",
          "<b>Players' tags are words</b>", "On my way", "Good"}) {
        ++minute;
        // The lines start an hour ago and are a minute apart, so the first is 59 minutes old and
        // the eighth 52. Each third one is the player's own, which makes "In a minute." and the
        // line with the tags his.
        accounts.AddLine({.Id = NewToken(),
                          .AccountId = playerId,
                          .FriendId = friendId,
                          .IsOwn = minute % 3 == 0,
                          .Time = UnixNow() - 3600 + 60 * minute,
                          .Text = text,
                          .Seen = true});
    }
}

void AddHistory(Account& account) {
    for (const char* tankId : {"Tank024", "Tank001", "Tank002", "Tank005", "Tank024", "Tank007"}) {
        // The new match is already counted in size() below. So the first one ended an hour ago and
        // has 2 kills, and the sixth ended six hours ago and has 12. The third and the sixth are
        // lost, and those are the solo ones.
        PlayedMatch& match = account.History.emplace_back();
        match.TankId = tankId;
        match.Won = account.History.size() % 3 != 0;
        match.GameMode = match.Won ? Common::GameMode::NormalPvp : Common::GameMode::Solo;
        match.End = UnixNow() - 3600 * int64_t(account.History.size());
        match.Begin = match.End - 700;
        match.Kills = int32_t(2 * account.History.size());
        match.Deaths = 3;
        match.Assists = 7;
    }
    // Set by hand and not summed up from the few matches above.
    account.TotalMatches = 1243;
    account.TotalWins = 799;
}

/// The settings of a player who needs no tutorial any more.
std::string SettingsWithoutTutorials() {
    Game::Client::ServerSettings settings;
    settings.CompletedDailyLoginLevel2Tutorial = settings.CompletedPlayerLevel2Tutorial = true;
    settings.CompletedPlayerLevel4Tutorial = settings.CompletedTankLevel2Tutorial = true;
    settings.CompletedTankLevel5Tutorial = settings.CompletedTankLevel6Tutorial = true;
    // The account keeps its settings as JSON text.
    return Engine::ToJson(settings);
}

}  // namespace

std::vector<ToClient::MissionStatus> SampleMissions() {
    std::vector<ToClient::MissionStatus> missions;
    // The message takes the fields in another order than the table, and it has no place for the
    // pay, which AddMissions reads from the table itself.
    for (const auto& [type, progress, goal, pay, mode, role] : sampleMissions)
        missions.push_back({progress, goal, mode, role, type});
    return missions;
}

/// Another player's client, without a player.
class LobbyMock::Friend {
public:
    Friend(int32_t port, std::string token, std::string tankId)
        : token_(std::move(token)),
          tankId_(std::move(tankId)),
          link_(std::make_shared<Net::GenericClient>(std::make_shared<Net::NetworkConnection>(
              Net::ProtocolOf<ToClient::BaseMessage, FromClient::BaseMessage>))) {
        // The handler keeps a pointer to this object, so a Friend must not move while its link
        // lives.
        link_->EventActions.SetAction<Net::MessageReceivedEventArgs>(
            [this](const auto& event) { answers_.ProcessEvent(*this, *event.Message); });
        link_->Connect("127.0.0.1", port);
        AddAnswers();
    }
    ~Friend() { link_->Close(); }

    // Does nothing but handle events until the link is connected. Then the login goes out once,
    // and after it a sign of life every ten seconds. As nextAlive_ starts at 0, the first of these
    // is due at once.
    void Step() {
        link_->ProcessEvents();
        if (link_->ConnectionState() != Net::ClientConnectionState::Connected) return;
        // Reads the flag and sets it in one go, so later steps skip the login.
        if (!std::exchange(hasAsked_, true)) {
            FromClient::RequestLogin login;
            login.AuthenticationMethod = Common::AuthenticationMethod::Guest;
            login.GuestToken = token_;
            Send(login);
        }
        constexpr double aliveSeconds = 10;
        if (Engine::Clock::Steady() < nextAlive_) return;
        nextAlive_ = Engine::Clock::Steady() + aliveSeconds;
        Send(FromClient::Alive());
    }

private:
    void Send(auto message) { link_->Send(Share(std::move(message))); }

    // Each action is handed the friend as self and runs inside ProcessEvents, that is, during
    // Step. Together they lead from the login to the acknowledged account, from an invitation into
    // the group, and from there to the request for a match.
    void AddAnswers() {
        answers_.SetAction<ToClient::RequestLoginResponse>(
            [](Friend& self, const auto&) { self.Send(FromClient::AccountInformationAcknowledged()); });
        answers_.SetAction<ToClient::GroupInviteNotification>([](Friend& self, const auto& invitation) {
            FromClient::InvitationAcceptDecline answer;
            answer.Playername = invitation.User->Username;
            answer.InvitationType = Common::InvitationType::Group;
            answer.Accept = true;
            self.Send(answer);
        });
        answers_.SetAction<ToClient::GroupStatus>([](Friend& self, const auto& group) {
            // The exchange stores the new id and gives back the old one, so repeated statuses of
            // one group ask for a match only once. An empty id is stored as well but asks for
            // nothing. Thus whoever leaves group G and comes back to it asks again.
            if (std::exchange(self.groupId_, group.GroupId) == group.GroupId || group.GroupId == Net::Guid{}) return;
            FromClient::RequestMatch request(self.tankId_, Common::Team::Team01);
            request.SelectedGameMode = group.BossGameMode;
            self.Send(request);
        });
        answers_.SetAction<ToClient::ChatMessage>([](Friend& self, const auto& line) {
            // Answers the player alone, otherwise the friends would answer each other's answers
            // without end. Only the start of the name is compared, as his account also has a
            // suffix. A line without a sender counts as one from nobody.
            if (!line.Sender.value_or("").starts_with(playerName)) return;
            FromClient::ChatMessage answer;
            answer.MessageType = line.MessageType;
            const bool isPrivate = line.MessageType == LobbyAgentGameClientProtocol::ChatMessageType::Private;
            // A private line is answered to its sender. Elsewhere the addressee is kept, so that
            // the answer appears where the line was written.
            answer.Addressee = isPrivate ? line.Sender : line.Addressee;
            answer.Message = Engine::Format("{0}? Tell me more.", line.Message);
            self.Send(answer);
        });
    }

    const std::string token_, tankId_;
    const std::shared_ptr<Net::GenericClient> link_;
    Net::ActionSwitch<Net::Message, Friend> answers_;
    bool hasAsked_ = false;
    double nextAlive_ = 0;
    Net::Guid groupId_;
};

LobbyMock::LobbyMock(DevLobby& lobby) : lobby_(lobby), token_(NewToken()) {
    AddPlayer();
    AddOthers();
}
// Defaulted here and not in the header, where Friend is only declared: deleting through unique_ptr
// needs the complete type.
LobbyMock::~LobbyMock() = default;

void LobbyMock::SignIn() const {
    // The token alone is not enough: the stored method has to be Guest, the same way in which the
    // friends log in.
    CachedPrefs::Authentication::SetGuestToken(token_);
    CachedPrefs::Authentication::SetStoredAuthenticationMethod(Common::AuthenticationMethod::Guest);
}

void LobbyMock::Step() {
    // While a purchase is pending, neither the lobby nor the friends move for a second. If it is
    // first seen at 50.0 on the clock, steps return early until 51.0. The start time then stays
    // until nothing is pending, so the lobby can answer without a new delay, and the next purchase
    // waits afresh.
    const auto& client = Game::Client::Context().Lobby();
    if (client && client->IsPurchasePending()) {
        if (!purchaseSince_) purchaseSince_ = Engine::Clock::Steady();
        if (Engine::Clock::Steady() < *purchaseSince_ + 1) return;
    } else {
        purchaseSince_.reset();
    }
    lobby_.Step();
    for (const auto& other : friends_) other->Step();
}

void LobbyMock::AddPlayer() {
    Account& account = lobby_.Accounts().Create(token_);
    playerId_ = account.Id;
    account.Prefix = playerName;
    account.Suffix = "1000";
    account.Country = "DE";
    account.BattlePoints = 50'000;
    account.BraskPoints = 299;
    account.TutorialCompleted = true;
    account.Settings = SettingsWithoutTutorials();
    account.AddPremiumDays(3);
    account.Profile = {21, 0};
    AddProfilePoints(account, PointsForProfileLevel(21) + 2000);
    AddLeaderboardReward(account, 6, 500);
    for (const char* tankId : {"Tank024", "Tank001", "Tank002"}) account.AddTank(tankId);
    account.EditTank("Tank024").Experience.Level = 11;
    account.EditTank("Tank001").Experience.Level = 5;
    // The counts belong to variants 01 to 08 in turn: 17 of the first, 99 of the fourth. The zeros
    // have to stay in the list, because they move the number on.
    for (int32_t variant = 1; const int32_t count : {17, 0, 0, 99, 0, 2, 1, 0})
        account.Components.Add(Engine::Format("ComponentTier01Variant{0:00}", variant++), count);
    account.Supplies.Add("Supply001", 7);

    // Has to precede both the loop below, which claims bonuses already earned, and AddMissions,
    // which throws out missions the account has by then.
    BeginDay(account);
    // Else their pop-up would come before every screen.
    for (Reward& reward : account.Rewards)
        if (reward.Class == RewardClass::RookieBonus && reward.EarnedAt) reward.Claimed = true;
    AddMissions(account);
    AddHistory(account);
}

void LobbyMock::AddOthers() {
    AccountStore& accounts = lobby_.Accounts();
    const int64_t season = accounts.CurrentSeason().Id;
    for (int32_t rank = 1; const auto& [name, relation, tankId] : others) {
        const std::string token = NewToken();
        Account& other = accounts.Create(token);
        // Fetched by id after Create, and again in each turn, so that no reference to the player
        // is held while an account is added.
        Account& player = accounts.Edit(playerId_);
        other.Prefix = name;
        other.Suffix = std::to_string(1000 + other.Id);
        other.Country = "SE";
        other.AddTank("Tank024");
        other.Profile.Level = 3 * rank;
        if (relation == Relation::Friend) {
            // A friendship is entered in both accounts, but a request only in the account of the
            // one who has been asked.
            other.Friends.push_back(player.Id);
            player.Friends.push_back(other.Id);
            // Only the first friend, Ada, finds the player without chat lines, so the conversation
            // is hers alone.
            if (accounts.LinesOf(player.Id).empty()) AddConversation(accounts, player.Id, other.Id);
        } else if (relation == Relation::Invited) {
            other.FriendRequests.push_back(player.Id);
        } else if (relation == Relation::Inviter) {
            player.FriendRequests.push_back(other.Id);
        }
        // The player is the sixth of them.
        for (Account* ranked : {&other, rank == 6 ? &player : nullptr}) {
            if (ranked)
                ranked->Season = {season, 2, 270 + 10 * rank, 660 + 20 * rank, 20, 16 - rank, "Tank024", "Tank001"};
        }
        // The client uses the token its account was created with, and so logs in to just that
        // account. The unique_ptr keeps its address fixed while the vector grows.
        if (tankId) friends_.push_back(std::make_unique<Friend>(lobby_.AgentPort(), token, tankId));
        ++rank;
    }
}

}  // namespace Vornholt::Dev
