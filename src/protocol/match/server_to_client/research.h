#pragma once

#include "net/common/combat.h"
#include "protocol/match/server_to_client/base_message.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

/// What the receiver's team has researched.
struct ResearchState : BaseMessage {
    float ResearchPoints = 0;
    int32_t SentryCount = 0;
    int32_t SentryLevel = 0;
    int32_t ControlPointLevel = 0;
    int32_t ObserverSpotLevel = 0;
    int32_t ResearchStationLevel = 0;
    /// Towards the next automatic research: a fraction, above 1 when the team has more points than it takes.
    float ResearchProgressPercentage = 0;
    /// How many automatic researches there have been, or "MAX" when no further one will come.
    Text ResearchProgressLevel;

    static void Fields(auto&& f) {
        f(1, Member<&ResearchState::ResearchPoints>);
        f(2, Member<&ResearchState::SentryCount>);
        f(3, Member<&ResearchState::SentryLevel>);
        f(4, Member<&ResearchState::ControlPointLevel>);
        f(5, Member<&ResearchState::ObserverSpotLevel>);
        f(6, Member<&ResearchState::ResearchStationLevel>);
        f(7, Member<&ResearchState::ResearchProgressPercentage>);
        f(8, Member<&ResearchState::ResearchProgressLevel>);
    }
    std::string ToString() const override;
};

struct ResearchSpotState : BaseMessage, IInstanceMessage {
    /// Whether the skill that was last bought there is active.
    bool SkillActive = false;

    static void Fields(auto&& f) {
        f(1, Member<&ResearchSpotState::InstanceId>);
        f(2, Member<&ResearchSpotState::SkillActive>);
    }
    std::string ToString() const override;
};

struct ResearchExecuted : BaseMessage {
    Common::ResearchType Type{};
    /// Client id of the buyer; -1 for an automatic research.
    int32_t PlayerId = 0;
    /// Where it was bought; empty for an automatic research.
    Text ControlPointName;
    std::optional<int32_t> Level;

    static void Fields(auto&& f) {
        f(1, Member<&ResearchExecuted::Type>);
        f(2, Member<&ResearchExecuted::PlayerId>);
        f(3, Member<&ResearchExecuted::ControlPointName>);
        f(4, Member<&ResearchExecuted::Level>);
    }
    std::string ToString() const override;
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
