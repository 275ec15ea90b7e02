#pragma once

#include <span>
#include <string>

#include "net/common/combat.h"
#include "net/common/team.h"
#include "ui/hud/hud_names.h"
#include "ui/hud/messages.h"

namespace Vornholt::Game::Client {
struct SoundEffectSettings;
}

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct PlayerKilled;
struct TeamWipe;
struct TowerDestroyed;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::UI {

/// Chooses banners, announcements and words for what happens in a match. A sound that is null is not played.
struct MessageFormatter {
    using Sound = Game::Core::SoundEffectSpecification;
    using Sounds = Game::Client::SoundEffectSettings;
    using Service = Game::Client::ClientMapService;

    static StatusMessageType GetKillStatusType(int32_t killStreak, int32_t killCombo);
    static const Sound* PlayerKilledAudio(const FromServer::PlayerKilled& message, const Service& service,
                                          const Sounds& sounds);
    static const Sound* TowerDestroyedAudio(const FromServer::TowerDestroyed& message, const Service& service,
                                            const Sounds& sounds);
    static const Sound* TeamWipeAudio(const FromServer::TeamWipe& message, const Service& service,
                                      const Sounds& sounds);

    // Names in the colour of their team.
    static std::string FormatPlayer(int32_t player, Common::Team playerTeam);
    static std::string FormatPlayers(std::span<const int32_t> players, Common::Team team);
    static std::string FormatTeam(Common::Team team);
    static std::string FormatMapObject(ClientMapObject& mapObject);

    static std::string GetGameMessageCaptured(Common::CapturableObjectType type);
    static std::string GetGameMessageLost(Common::CapturableObjectType type);
    static std::string GetStatusMessageCaptured(Common::CapturableObjectType type);
    static std::string GetStatusMessageLost(Common::CapturableObjectType type);
    static std::string GetKillStreakGameMessage(int32_t killStreak);
    static std::string GetKillStreakStatusMessage(int32_t killStreak);
};

}  // namespace Vornholt::UI
