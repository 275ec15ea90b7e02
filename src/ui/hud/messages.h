#pragma once

#include <chrono>
#include <string>

#include "client/context/client_configuration_match.h"
#include "engine/core/enum.h"

// What the message feed of the HUD shows. Durations are the seconds that are left.
namespace Vornholt::UI {

using Game::Client::StatusMessageType;

ENUM(MessageType, int32_t, System, Status, Game, Auxiliary);

/// A line of text.
struct Message {
    std::string Content;
    MessageType Type = MessageType::System;
    float Duration = 0;
    std::chrono::milliseconds Timestamp{};  // of the match clock
};

ENUM(StatusMessageBackgroundColor, int32_t, Blue, Red);

/// A banner for a kill or a capture.
struct StatusMessage {
    // Whose icons stand left and right; empty for no icon.
    std::string KillerSpecificationId, VictimSpecificationId;
    StatusMessageType Type = StatusMessageType::Captured;
    StatusMessageBackgroundColor BackgroundColor = StatusMessageBackgroundColor::Blue;
    float Duration = 0;
    std::chrono::milliseconds Timestamp{};
};

ENUM(AuxiliaryMessageType, int32_t, TeamWipe, BossKill);

/// A second banner, for the rare great events.
struct AuxiliaryMessage {
    AuxiliaryMessageType Type = AuxiliaryMessageType::TeamWipe;
    float Duration = 0;
    std::chrono::milliseconds Timestamp{};
};

}  // namespace Vornholt::UI
