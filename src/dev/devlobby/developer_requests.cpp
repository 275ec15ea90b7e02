/*
 * Registers the requests by which a developer gives his own account currency, levels, tanks or
 * missions. They share one handler, which checks the right, applies the change and sends the
 * resulting state, so a new request needs only its change function.
 */
#include "protocol/lobby/developer_requests.h"

#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/rewards.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/common/global_statics.h"
#include "net/wire/message.h"

namespace Vornholt::Dev {

namespace {

constexpr int32_t currencyGift = 10'000;
const Engine::Logger developerLog = Engine::Logger::Get("LobbyAgent");

void MaxOutTanks(Account& account, const Catalogue& records) {
    for (const Catalogue::Tank& tank : records.Tanks) {
        account.AddTank(tank.Id);
        // Sets the level alone; the other fields of the tank's experience stay as they are.
        account.EditTank(tank.Id).Experience.Level = Common::GlobalStatics::MaxTankLevel;
    }
}

/// The rewards of all levels on the way stay to be claimed.
void MaxOutProfile(Account& account) {
    // Each turn adds just what the present level lacks: with 120 points of 500 it adds 380. The
    // loop relies on that raising the level, and does nothing at the highest one.
    while (account.Profile.Level < MaxProfileLevel)
        AddProfilePoints(account, PointsForProfileLevel(account.Profile.Level) - account.Profile.Points);
}

}  // namespace

void AnswerDeveloperRequests(LobbyAgent& agent) {
    // Each changes the account. What has changed is the answer, and there is none for who may not ask.
    const auto grant = [&agent]<class TRequest>(void (*change)(Account&, const Catalogue&, const TRequest&)) {
        // `change` is copied into the handler, which outlives this function; `agent` is held by
        // reference and must outlive the handler.
        agent.On<TRequest>([&agent, change](Session& session, const TRequest& request) {
            constexpr auto right = Common::DevelopmentRights::EnableLobbyDevelopmentMenu;
            // The login copies these rights from the settings into the account.
            if (!Common::DevelopmentRightsExtension::Contains(agent.AccountOf(session).Rights, right))
                return developerLog.Debug(Engine::Format("Account {0} has no right to {1}.", session.AccountId,
                                                         Net::ShortName(Net::TypeOf(request))));
            Account& account = agent.Edit(session);
            // A copy, not a reference, since `change` may alter the profile and the old state is
            // needed for the comparison below.
            const Progress profile = account.Profile;
            change(account, agent.Records, request);
            agent.Clients.Send(session, UserTanksOf(account, agent.Records));
            agent.Clients.Send(session, DronesOf(account));
            agent.Clients.Send(session, AcquisitionsOf(account, agent.Records));
            if (account.Profile != profile) agent.Clients.Send(session, ProfileLevelOf(profile, account.Profile));
            agent.Clients.Send(session, RewardStatusOf(account));
        });
    };
    // The plus turns the lambda into a function pointer, from which `grant` deduces the request
    // type.
    grant(+[](Account& account, const Catalogue&, const FromClient::Request10kBP&) {
        AddTo(account.BattlePoints, currencyGift);
    });
    grant(+[](Account& account, const Catalogue&, const FromClient::Request10kBrP&) {
        AddTo(account.BraskPoints, currencyGift);
    });
    grant(
        +[](Account& account, const Catalogue&, const FromClient::RequestMaxProfileLevel&) { MaxOutProfile(account); });
    grant(+[](Account& account, const Catalogue& records, const FromClient::RequestMaxOutTanks&) {
        MaxOutTanks(account, records);
    });
    grant(+[](Account& account, const Catalogue&, const FromClient::RequestRookieRewards&) {
        UnlockAllRookieBonuses(account);
    });
    grant(+[](Account& account, const Catalogue&, const FromClient::RequestResetMissions& request) {
        // Returns first, so the missions are not restarted and the weekly points stay, even if the
        // request asks for their reset too.
        if (request.GrantAllMissionsOnly) return AddAllMissions(account);
        RestartMissions(account);
        if (request.ResetWeeklyActivityPoints) account.WeeklyActivity = 0;
    });
}

}  // namespace Vornholt::Dev
