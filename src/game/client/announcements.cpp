/*
 * Turns messages of the game server into banners, lines of text, pings, a death recap and sounds.
 * `HandleAnnouncements` fills the action switch with one handler per message type, and the helpers
 * above it choose type, colour and sound and call the HUD singletons. Handlers that must tell the
 * player's team from the other, or look up map objects, hold the match by reference, so it has to
 * outlive their registration.
 */
#include "game/client/announcements.h"

#include <algorithm>

#include "client/context/audio_controller.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "engine/core/require.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_objectives.h"
#include "game/client/objects/client_tank.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "nls/static_string_resource.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/death_recap.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/research.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/message_controller.h"
#include "ui/hud/message_formatter.h"
#include "ui/hud/minimap.h"
#include "ui/hud/respawn_menu.h"

namespace Vornholt::Game::Client {

using UI::MessageController;
using UI::MessageFormatter;

namespace {

using Sound = Core::SoundEffectSpecification;

// Looked up at each call and not kept, because the constructor of `ClientMapService` puts a newly
// loaded match configuration into the context.
const MessageSettingsMatch& Settings() { return ClientContext::Current().ClientConfigurationMatch->MessageSettings; }
const SoundEffectSettings& Sounds() { return ClientContext::Current().ClientConfigurationFixed->SoundEffects; }

// `isOwnTeam` speaks of the team that gained by the event, not of the victim: its gain is blue, a
// gain of the other team red.
void ShowBanner(StatusMessageType type, bool isOwnTeam, std::string killerId, std::string victimId,
                const Sound* sound) {
    using enum UI::StatusMessageBackgroundColor;
    MessageController::Current().ShowStatusMessage(
        {std::move(killerId), std::move(victimId), type, isOwnTeam ? Blue : Red, Settings().StatusMessageDuration,
         UI::GameTimeDisplay::GetGameTime()},
        sound);
}

// Takes any message with a killer's team and two optional specification ids. An absent id becomes
// an empty string, so a kill without a known killer still gets its banner.
void ShowKill(StatusMessageType type, const auto& kill, const ClientMapService& match, const Sound* sound) {
    ShowBanner(type, kill.KillerTeam == match.PlayerTeam(), kill.KillerSpecificationId.value_or(""),
               kill.VictimSpecificationId.value_or(""), sound);
}

void ShowSecondBanner(UI::AuxiliaryMessageType type, const Sound* sound) {
    MessageController::Current().ShowAuxiliaryMessage(
        {type, Settings().AuxiliaryMessageDuration, UI::GameTimeDisplay::GetGameTime()}, sound);
}

void ShowCapture(const FromServer::CapturableObjectTeamChanged& change, const ClientMapService& match) {
    // An objective can also change hands without a tank, as when a tutorial hands it over.
    const auto& tanks = match.AllTanks();
    // Only the first player listed counts as the captor. The test for an empty list must come
    // first, since `front()` on one is undefined. A missing player and a player without a tank
    // both end at `tanks.end()` and show no banner.
    const auto captor =
        change.Players.empty() ? tanks.end() : std::ranges::find(tanks, change.Players.front(), &ClientTank::Owner);
    if (captor == tanks.end()) return;
    const bool isOwnTeam = change.Team == match.PlayerTeam();
    // Type and colour both follow the new owner: when the other team takes the objective, the
    // banner is `Lost` on red, with the captor's tank first and the objective second.
    ShowBanner(isOwnTeam ? StatusMessageType::Captured : StatusMessageType::Lost, isOwnTeam,
               (*captor)->SpecificationId(),
               Engine::Require(match.Find<ClientCaptureableObject>(change.InstanceId)).SpecificationId(), nullptr);
}

// Taking a pointer to a member function lets one null check serve every sound; without a current
// audio controller nothing is played.
void Play(void (AudioController::*sound)()) {
    if (AudioController* audio = AudioController::Current()) (audio->*sound)();
}

/// The whole team has paid for it, and it may have been bought without anybody's doing.
void ShowResearch(const FromServer::ResearchExecuted& message, const ClientMapService& match) {
    Play(&AudioController::PlayUpgradeResearchSound);
    // Only the type of the research is read from the message, so its name and text come from the
    // first spot that offers it. Returning there keeps a second spot with the same offer from
    // showing the line again. If no spot offers it, the player hears the sound and sees no text.
    for (const auto& object : match.MapObjects()) {
        const auto* spot = dynamic_cast<const ClientResearchSpot*>(object.get());
        if (!spot) continue;
        // Held in a local, so that the iterator found below stays valid while its entry is read.
        const auto offers = spot->Research();
        const auto bought = std::ranges::find(offers, message.Type, &Core::ResearchSkillSpecification::Type);
        if (bought == offers.end()) continue;
        return MessageController::Current().ShowMessage(Engine::Format(NLS::Localize("hud.researched"),
                                                                       NLS::Localize((*bought)->Name),
                                                                       NLS::Localize((*bought)->ShortDescription)));
    }
}

// The fold expression registers one empty action for each type in the list.
template <class... Messages>
void Ignore(Net::ActionSwitch<FromServer::BaseMessage>& actions) {
    (actions.SetAction<Messages>([](const Messages&) {}), ...);
}

}  // namespace

void HandleAnnouncements(Net::ActionSwitch<FromServer::BaseMessage>& on, ClientMapService& match) {
    using namespace FromServer;
    on.SetAction<PlayerKilled>([&match](const PlayerKilled& kill) {
        // A first strike outranks streak and combo: with `FirstStrike` set, the other two are not
        // looked at for the banner.
        const StatusMessageType type = kill.FirstStrike
                                           ? StatusMessageType::FirstStrike
                                           : MessageFormatter::GetKillStatusType(kill.KillStreak, kill.KillCombo);
        ShowKill(type, kill, match, MessageFormatter::PlayerKilledAudio(kill, match, Sounds()));
    });
    // Towers and bosses share the banner type `Destroyed`; a tower also has a sound chosen for it.
    on.SetAction<TowerDestroyed>([&match](const TowerDestroyed& kill) {
        ShowKill(StatusMessageType::Destroyed, kill, match,
                 MessageFormatter::TowerDestroyedAudio(kill, match, Sounds()));
    });
    on.SetAction<BossDestroyed>([&match](const BossDestroyed& kill) {
        ShowKill(StatusMessageType::Destroyed, kill, match, nullptr);
        // The second banner is a reward for the killer's team alone; the other team sees just the
        // first one, in red.
        if (kill.KillerTeam == match.PlayerTeam()) ShowSecondBanner(UI::AuxiliaryMessageType::BossKill, nullptr);
    });
    on.SetAction<TeamWipe>([&match](const TeamWipe& wipe) {
        // The team is not tested here, so both teams get the same banner, and the match is passed
        // on only for the choice of the sound.
        ShowSecondBanner(UI::AuxiliaryMessageType::TeamWipe, MessageFormatter::TeamWipeAudio(wipe, match, Sounds()));
    });
    on.SetAction<CapturableObjectTeamChanged>([&match](const auto& change) { ShowCapture(change, match); });

    on.SetAction<ShowSystemMessage>(
        [](const auto& notice) { MessageController::Current().ShowMessage(notice.Message); });
    on.SetAction<AutobuyShopItemsReport>([](const auto& report) {
        MessageController::Current().ShowMessage(
            NLS::StaticStringResource::MessageAutobuyShopItemsReportFormatCountCredits(report.Count,
                                                                                       report.CreditsSpent));
    });
    on.SetAction<DeathRecap>([](const auto& recap) {
        UI::HudManager::Current().CloseLastPopUpUnlessModal();
        UI::RespawnMenu::Current().SetDeathRecap(recap);
    });
    on.SetAction<EmotePing>(
        [](const auto& ping) { UI::Minimap::Current().ShowEmotePing(ping.LocalPosition, ping.EmoteType); });
    on.SetAction<ResearchExecuted>([&match](const auto& research) { ShowResearch(research, match); });
    on.SetAction<ControlPointCompleted>([](const auto&) { Play(&AudioController::PlayControlPointCompleteSound); });

    // Nothing is shown or played for these.
    Ignore<DominationPointsWarning, ControlPointAttacked, ControlPointDefended, PowerUpPickedUp, MostWantedMessage>(on);
}

}  // namespace Vornholt::Game::Client
