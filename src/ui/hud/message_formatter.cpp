#include "ui/hud/message_formatter.h"

#include "client/context/client_statics.h"
#include "game/core/records/sound_effect_specification.h"
#include "nls/english_names.h"
#include "nls/nls_adapter.h"
#include "nls/static_string_resource.h"
#include "protocol/match/server_to_client/announcements.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

namespace {

using Common::CapturableObjectType;
using Game::Client::AddColorTags;
using Game::Client::ClientStatics;
using Sounds = MessageFormatter::Sounds;

/// A kill that is worth its own banner and announcement.
struct Feat {
    StatusMessageType Banner;
    Game::Core::SoundEffectSpecificationLink Sounds::*Announcement;
};

constexpr int32_t shortestCombo = 2, shortestStreak = 3, longestNamedStreak = 7;
// From the shortest on; the last one also stands for all longer ones.
constexpr Feat combos[] = {{StatusMessageType::DoubleKill, &Sounds::DoubleKill},
                           {StatusMessageType::TripleKill, &Sounds::TripleKill},
                           {StatusMessageType::QuadKill, &Sounds::QuadKill},
                           {StatusMessageType::PentaKill, &Sounds::PentaKill}};
constexpr Feat streaks[] = {{StatusMessageType::Rampage, &Sounds::KillStreak3},
                            {StatusMessageType::Invincible, &Sounds::KillStreak4},
                            {StatusMessageType::Unstoppable, &Sounds::KillStreak5},
                            {StatusMessageType::Devastating, &Sounds::KillStreak6},
                            {StatusMessageType::Dominating, &Sounds::KillStreak7}};

/// Null for an ordinary kill.
const Feat* FeatOf(int32_t killStreak, int32_t killCombo) {
    const auto pick = [](std::span<const Feat> feats, int32_t index) {
        return &feats[std::min(static_cast<size_t>(index), feats.size() - 1)];
    };
    if (killCombo >= shortestCombo) return pick(combos, killCombo - shortestCombo);
    return killStreak >= shortestStreak ? pick(streaks, killStreak - shortestStreak) : nullptr;
}

bool IsPlayer(int32_t instanceId, const MessageFormatter::Service& service) {
    return service.PlayerTank() && service.PlayerTank()->InstanceId() == instanceId;
}

/// The static strings are named like "GameMessageControlPointCaptured".
std::string CaptureText(std::string_view place, CapturableObjectType type, std::string_view event) {
    if (type == CapturableObjectType::None || !Engine::IsDeclared(type)) return {};
    return NLS::Localize(Engine::Format("{0}Message{1}{2}.Static", place, type, event));
}

std::string StreakText(std::string_view place, int32_t killStreak) {
    if (killStreak < shortestStreak) return {};
    return NLS::Localize(
        Engine::Format("{0}MessageKillStreak{1}.Static", place, std::min(killStreak, longestNamedStreak)));
}

}  // namespace

StatusMessageType MessageFormatter::GetKillStatusType(int32_t killStreak, int32_t killCombo) {
    const Feat* feat = FeatOf(killStreak, killCombo);
    return feat ? feat->Banner : StatusMessageType::Destroyed;
}

const MessageFormatter::Sound* MessageFormatter::PlayerKilledAudio(const FromServer::PlayerKilled& message,
                                                                   const Service& service, const Sounds& sounds) {
    const bool isOurKill = message.KillerTeam == service.PlayerTeam();
    if (message.FirstStrike) return sounds.FirstStrike.Get();
    if (const Feat* feat = FeatOf(message.KillStreak, message.KillCombo)) return (sounds.*feat->Announcement).Get();
    if (IsPlayer(message.KillerId, service)) return sounds.YouDestroyedEnemy.Get();
    if (isOurKill && message.KillerType == Common::UnitType::Tank) return sounds.AllyDestroyedEnemy.Get();
    if (IsPlayer(message.VictimId, service)) return sounds.DestroyedYou.Get();
    return !isOurKill && Common::Teams::IsPlayerTeam(message.KillerTeam) ? sounds.DestroyedAlly.Get() : nullptr;
}

const MessageFormatter::Sound* MessageFormatter::TowerDestroyedAudio(const FromServer::TowerDestroyed& message,
                                                                     const Service& service, const Sounds& sounds) {
    if (IsPlayer(message.KillerId, service)) return sounds.YouDestroyedTower.Get();
    return (message.VictimTeam != service.PlayerTeam() ? sounds.AllyDestroyedTower : sounds.EnemyDestroyedTower).Get();
}

const MessageFormatter::Sound* MessageFormatter::TeamWipeAudio(const FromServer::TeamWipe& message,
                                                               const Service& service, const Sounds& sounds) {
    return (message.KillerTeam == service.PlayerTeam() ? sounds.EnemyTeamWiped : sounds.AlliedTeamWiped).Get();
}

std::string MessageFormatter::FormatPlayer(int32_t player, Common::Team playerTeam) {
    return AddColorTags(NLS::LocalizePlayerName(MatchClient().GetPlayerNameById(player)),
                        ClientStatics::GetTeamColor(playerTeam));
}

std::string MessageFormatter::FormatPlayers(std::span<const int32_t> players, Common::Team team) {
    std::vector<std::string> names;
    for (const int32_t player : players) names.push_back(FormatPlayer(player, team));
    return Engine::Join(", ", names);
}

std::string MessageFormatter::FormatTeam(Common::Team team) {
    const bool isOurs = team == MatchClient().PlayerTeam();
    return AddColorTags(isOurs ? StaticStringResource::YourTeam() : StaticStringResource::EnemyTeam(),
                        ClientStatics::GetTeamColor(team));
}

std::string MessageFormatter::FormatMapObject(ClientMapObject& mapObject) {
    if (mapObject.AsTank()) return FormatPlayer(mapObject.Owner(), mapObject.Team());
    const Game::Core::IDestructibleObject* destructible = mapObject.AsDestructible();
    return AddColorTags(destructible ? destructible->SpecificationName() : mapObject.Name(),
                        ClientStatics::GetTeamColor(mapObject.Team()));
}

std::string MessageFormatter::GetGameMessageCaptured(CapturableObjectType type) {
    return CaptureText("Game", type, "Captured");
}

std::string MessageFormatter::GetGameMessageLost(CapturableObjectType type) {
    return CaptureText("Game", type, "Lost");
}

std::string MessageFormatter::GetStatusMessageCaptured(CapturableObjectType type) {
    return CaptureText("Status", type, "Captured");
}

std::string MessageFormatter::GetStatusMessageLost(CapturableObjectType type) {
    return CaptureText("Status", type, "Lost");
}

std::string MessageFormatter::GetKillStreakGameMessage(int32_t killStreak) { return StreakText("Game", killStreak); }

std::string MessageFormatter::GetKillStreakStatusMessage(int32_t killStreak) {
    return StreakText("Status", killStreak);
}

}  // namespace Vornholt::UI
