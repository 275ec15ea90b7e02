/*
 * Assigns wire numbers to the messages about the connection, the client's device and the session,
 * one table per direction, and gives three of these messages a readable text form.
 */
#include "protocol/lobby/connection.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/lobby/rows.h"

namespace Vornholt::LobbyAgentGameClientProtocol {

using Net::Tag;

constinit const Net::MessageRows GameClientToLobbyAgent::connectionRows = {
    Tag<ClientInfo>(1),          Tag<Alive>(102),
    Tag<LogMessage>(103),        Tag<CloudPingResults>(225),
    Tag<AdTrackingInfo>(256),    Tag<GameMetrics>(258),
    Tag<LobbyPing>(277),         Tag<TestConnectionResponse>(281),
    Tag<GCMPushDeviceId>(283),   Tag<APNSPushDeviceId>(284),
    Tag<DisplayLanguage>(285),   Tag<HackRemoveMeAsapRegisterWithDataManager>(298),
    Tag<RequestRegionData>(302), Tag<AndroidStoreRatingResponse>(303),
};

// Numbers are distinct only within one direction: 102 is Alive towards the agent and AliveResponse
// towards the client.
constinit const Net::MessageRows LobbyAgentToGameClient::connectionRows = {
    Tag<StatusMessage>(100),     Tag<AliveResponse>(102),    Tag<ForceLogout>(108),    Tag<SessionMessage>(163),
    Tag<LobbyPingResponse>(182), Tag<ForceMaintenance>(183), Tag<TestConnection>(186), Tag<RegionData>(203),
};

// Placeholders go by position, so the arguments must keep the order of the labels: {2} is
// TutorialStarted.
std::string GameClientToLobbyAgent::GameMetrics::ToString() const {
    return Engine::Format("MetricName: {0}, MetricValue: {1}, TutorialStarted: {2}, TestGroup: {3}", MetricName,
                          MetricValue, TutorialStarted, TestGroup);
}

std::string GameClientToLobbyAgent::AdTrackingInfo::ToString() const {
    return Engine::Format(
        "TrackerName: {0}, TrackerToken: {1}, Network: {2}, Campaign: {3}, AdGroup: {4}, Creative: {5}, ClickLabel: "
        "{6}, ",
        TrackerName, TrackerToken, Network, Campaign, AdGroup, Creative, ClickLabel);
}

// Shows the type of the wrapped message, not its contents. Message may be null, so it is tested
// before it is dereferenced, and the type is then left empty.
std::string LobbyAgentToGameClient::SessionMessage::ToString() const {
    return Engine::Format("SessionMessage : {{ session: {0}, MessageType: {1} }}", session.ToString(),
                          Message ? Net::ShortName(Net::TypeOf(*Message)) : "");
}

}  // namespace Vornholt::LobbyAgentGameClientProtocol
