#include "dev/devlobby/lobby_fixture.h"
#include "dev/devlobby/rules.h"
#include "engine/services/json.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/developer_requests.h"
#include "protocol/lobby/rewards.h"

namespace Vornholt::Dev {
namespace {

using Common::RewardClass;

auto CountClaimable(const Account& account, RewardClass kind) {
    return std::ranges::count_if(account.Rewards,
                                 [&](const Reward& reward) { return reward.Class == kind && reward.CanBeClaimed(); });
}

FromClient::RequestResetMissions ResetMissions(bool all, bool weekly) {
    FromClient::RequestResetMissions request;
    request.GrantAllMissionsOnly = all;
    request.ResetWeeklyActivityPoints = weekly;
    return request;
}

void SendAll(ScriptedClient& client) {
    client.Send(FromClient::Request10kBP());
    client.Send(FromClient::Request10kBrP());
    client.Send(FromClient::RequestMaxOutTanks());
    client.Send(FromClient::RequestMaxProfileLevel());
    client.Send(FromClient::RequestRookieRewards());
    client.Send(ResetMissions(false, true));
    client.Send(ResetMissions(true, false));
}

TEST_F(DevLobbyTest, GrantsDevelopersWhatTheyAskFor) {
    Lobby().Settings().DevelopmentRights = Common::DevelopmentRights::EnableLobbyDevelopmentMenu;
    ScriptedClient client(Lobby());
    client.LogIn();
    Lobby().Accounts().Edit(client.AccountId).WeeklyActivity = 70;
    SendAll(client);
    ToClient::RewardStatus last;
    for (int answer = 0; answer < 7; ++answer) last = client.ExpectLast<ToClient::RewardStatus>();
    client.ExpectNothing();

    const Account& account = client.Stored();
    EXPECT_EQ(account.BattlePoints, settings_.StartBattlePoints + 10'000);
    EXPECT_EQ(account.BraskPoints, settings_.StartBraskPoints + 10'000);
    EXPECT_GE(account.Tanks.size(), 8);
    for (const AccountTank& tank : account.Tanks) {
        EXPECT_TRUE(tank.IsOwned) << tank.Id;
        EXPECT_EQ(tank.Experience.Level, Common::GlobalStatics::MaxTankLevel) << tank.Id;
    }
    EXPECT_EQ(account.Profile.Level, MaxProfileLevel);
    EXPECT_EQ(CountClaimable(account, RewardClass::PlayerLevelUp), MaxProfileLevel);
    EXPECT_EQ(CountClaimable(account, RewardClass::RookieBonus), 7);
    EXPECT_EQ(last.WeeklyActivityPoints, 0);
    EXPECT_GT(
        std::ranges::count(last.AccountRewards, RewardClass::Mission, &ToClient::RewardStatus::AccountReward::Class),
        3);
}

TEST_F(DevLobbyTest, RefusesDevelopersRequestsToAllOthersAndToFormerOnes) {
    Lobby().Settings().DevelopmentRights = Common::DevelopmentRights::EnableLobbyDevelopmentMenu;
    ScriptedClient client(Lobby());
    client.LogIn();
    Lobby().Settings().DevelopmentRights = Common::DevelopmentRights::EnableLog;
    client.LogIn(client.Token);
    const std::string before = Engine::ToJson(client.Stored());
    SendAll(client);
    client.ExpectNothing();
    EXPECT_EQ(Engine::ToJson(client.Stored()), before);
}

}  // namespace
}  // namespace Vornholt::Dev
