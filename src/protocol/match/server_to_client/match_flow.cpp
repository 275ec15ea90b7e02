/*
 * Numbers the messages that lead a client through a match, from login to the phases and clocks,
 * and words two of them as text.
 */
#include "protocol/match/server_to_client/match_flow.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

// Ping has the same number, 1, as the client's message of that name, but it is another type in
// another namespace.
constinit const Net::MessageRows matchFlowRows = {
    Tag<Ping>(1),          Tag<TimeSyncResponse>(3),       Tag<SyncGameTime>(12),
    Tag<LoginResult>(115), Tag<StartPhase>(124),           Tag<PlayerLoadingState>(145),
    Tag<Error>(147),       Tag<SpectatorLoginResult>(180), Tag<ReconnectFinished>(182),
    Tag<Preload>(186),
};

std::string StartPhase::ToString() const {
    // Doubled braces print as single ones, and the numbered places take the arguments in order.
    return Engine::Format("StartPhase = {{ Phase: {0}, PhaseTimeSec: {1}, PhaseDurationSec: {2}, WinningTeam : {3} }}",
                          Phase, PhaseTimeSec, PhaseDurationSec, WinningTeam);
}

std::string SyncGameTime::ToString() const {
    return Engine::Format("SyncGameTime = {{ PhaseTime: {0} }}", PhaseTimeSec);
}

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
