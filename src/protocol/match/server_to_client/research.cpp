/*
 * Ties the research messages to their tags and gives each a ToString that puts its fields straight
 * into a format string.
 */
#include "protocol/match/server_to_client/research.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

constinit const Net::MessageRows researchRows = {
    Tag<ResearchState>(164),
    Tag<ResearchSpotState>(177),
    Tag<ResearchExecuted>(181),
};

// The percentage is printed as the raw fraction, so 0.5 means half way. ResearchProgressLevel is
// not shown. Of the three braces at the end, the first closes {6} and the other two write one
// literal brace.
std::string ResearchState::ToString() const {
    return Engine::Format(
        "ResearchState = {{ ResearchPoints: {0}, SentryCount: {1}, SentryLevel: {2}, ControlPointLevel: {3}, "
        "ObserverSpotLevel: {4}, ResearchStationLevel: {5} ResearchProgressPercentage: {6}}}",
        ResearchPoints, SentryCount, SentryLevel, ControlPointLevel, ObserverSpotLevel, ResearchStationLevel,
        ResearchProgressPercentage);
}

std::string ResearchSpotState::ToString() const {
    return Engine::Format("ResearchSpotState = {{ InstanceId: {0}, SkillActive: {1} }}", InstanceId, SkillActive);
}

// An automatic research reads "PlayerId: -1" with nothing after ControlPointName.
std::string ResearchExecuted::ToString() const {
    return Engine::Format("ResearchExecuted = {{ Type: {0}, PlayerId: {1}, ControlPointName: {2}, Level: {3} }}", Type,
                          PlayerId, ControlPointName, Level);
}

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
