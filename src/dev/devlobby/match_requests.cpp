#include "dev/devlobby/account_messages.h"
#include "dev/devlobby/lobby_agent.h"
#include "dev/devlobby/match_maker.h"
#include "protocol/lobby/local_match.h"

namespace Vornholt::Dev {

void AnswerMatchRequests(LobbyAgent& agent) {
    using Response = ToClient::MatchMakeResponse;
    const auto failure = Share(With(&Response::Status, Response::MMStatus::FAILURE));
    agent.On<FromClient::RequestMatch>(
        [&agent](Session& session, FromClient::RequestMatch request) {
            // The tutorial is for one.
            const bool isAlone = request.SelectedGameMode == Common::GameMode::Tutorial1;
            const Group* group = isAlone ? nullptr : agent.People.GroupOf(*session.AccountId);
            if (group) request.SelectedGameMode = agent.People.GroupStatusOf(*session.AccountId).BossGameMode;
            if (!agent.Matches.Request(*session.AccountId, request, group) || !group) return;
            // The client speaks only of a new choice, not of a tank that it has kept.
            agent.People.WishesOf[*session.AccountId].TankId = request.TankId.value_or("");
            agent.People.Announce(*session.AccountId);
        },
        failure);
    agent.On<FromClient::ReconnectMatch>(
        [&agent](Session& session, const auto&) { agent.Matches.Reconnect(*session.AccountId); }, failure);
    agent.On<FromClient::AbortMatchMaking>(
        [&agent](Session& session, const auto&) { agent.Matches.Abort(*session.AccountId); },
        Share(With(&Response::Status, Response::MMStatus::CANCELLED)));
    agent.On<FromClient::LocalMatchResult>([&agent](Session& session, const auto& report) {
        agent.Matches.TakeLocalResult(*session.AccountId,
                                      report.MatchResult ? *report.MatchResult : FromServer::MatchResult());
    });
    agent.On<FromClient::MatchFinishedAck>([&agent](Session& session, const auto& ack) {
        Account& account = agent.Edit(session);
        const auto pending = PendingResultOf(account);
        if (pending && pending->MatchId == ack.MatchId && account.Id == ack.AccountId) account.PendingResult.clear();
    });
}

}  // namespace Vornholt::Dev
