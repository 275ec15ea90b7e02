/*
 * Turns messages from the match server into banners, lines of text, map pings and sounds.
 * `OnStart` subscribes one handler for each message type. Kills and captures meet in `ShowBanner`,
 * which adds colour, duration and game time; extra banners go through `ShowSecondBanner`. The
 * other handlers pass their message on to the message controller, the respawn menu, the minimap or
 * the audio controller. The component has no fields of its own: each handler looks up the match,
 * the settings and its target when the message arrives.
 */
#include <algorithm>

#include "client/context/audio_controller.h"
#include "client/context/client_context.h"
#include "engine/core/field_table.h"
#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_objectives.h"
#include "nls/nls_string_resource.h"
#include "nls/static_string_resource.h"
#include "protocol/match/server_to_client/announcements.h"
#include "protocol/match/server_to_client/death_recap.h"
#include "protocol/match/server_to_client/objectives.h"
#include "protocol/match/server_to_client/research.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/hud/message_controller.h"
#include "ui/hud/message_formatter.h"
#include "ui/hud/minimap.h"
#include "ui/hud/respawn_menu.h"

namespace Vornholt::UI {

using Game::Client::AudioController;

namespace {

/// Shows the messages that only tell the player something, by a banner, a line, a ping or a sound. A new one needs a
/// function here and a line in `OnStart`.
class Announcements final : public Component {
public:
    void OnStart() override {
        Show(&Announcements::OnPlayerKilled);
        Show(&Announcements::OnTowerDestroyed);
        Show(&Announcements::OnBossDestroyed);
        Show(&Announcements::OnTeamWipe);
        Show(&Announcements::OnCapture);
        Show(&Announcements::OnSystemMessage);
        Show(&Announcements::OnAutobuyReport);
        Show(&Announcements::OnDeathRecap);
        Show(&Announcements::OnEmotePing);
        Show(&Announcements::OnResearchExecuted);
        Show(&Announcements::OnControlPointCompleted);
    }

private:
    using Sound = Game::Core::SoundEffectSpecification;

    template <class Message>
    void Show(void (Announcements::*show)(const Message&)) {
        // `Message` is deduced from the handler's parameter, so the signature alone decides which
        // message it receives.
        MatchClient().OnMessage<Message>().Add(this, show);
    }

    // --- Banners

    void OnPlayerKilled(const FromServer::PlayerKilled& kill) {
        // A first strike outranks streak and combo: if the same kill also continues a streak, the
        // banner still says `FirstStrike`. The sound is chosen from the whole message, not from
        // this type.
        const StatusMessageType type = kill.FirstStrike
                                           ? StatusMessageType::FirstStrike
                                           : MessageFormatter::GetKillStatusType(kill.KillStreak, kill.KillCombo);
        ShowKill(type, kill, MessageFormatter::PlayerKilledAudio(kill, MatchClient(), Configuration().SoundEffects));
    }

    void OnTowerDestroyed(const FromServer::TowerDestroyed& kill) {
        ShowKill(StatusMessageType::Destroyed, kill,
                 MessageFormatter::TowerDestroyedAudio(kill, MatchClient(), Configuration().SoundEffects));
    }

    void OnBossDestroyed(const FromServer::BossDestroyed& kill) {
        ShowKill(StatusMessageType::Destroyed, kill, nullptr);
        // The first banner appears whichever team made the kill, this one only for the player's
        // own. Neither is given a sound.
        if (kill.KillerTeam == MatchClient().PlayerTeam()) ShowSecondBanner(AuxiliaryMessageType::BossKill, nullptr);
    }

    void OnTeamWipe(const FromServer::TeamWipe& wipe) {
        // The banner is the same whichever team was wiped out; the message itself only affects the
        // choice of sound.
        ShowSecondBanner(AuxiliaryMessageType::TeamWipe,
                         MessageFormatter::TeamWipeAudio(wipe, MatchClient(), Configuration().SoundEffects));
    }

    void OnCapture(const FromServer::CapturableObjectTeamChanged& change) {
        // An objective can also change hands without a tank, as when a tutorial hands it over.
        const auto& tanks = MatchClient().AllTanks();
        // Only the first player listed is shown as the captor. The test for an empty list must
        // come first, since `front()` on an empty container is undefined.
        const auto captor =
            change.Players.empty() ? tanks.end() : std::ranges::find(tanks, change.Players.front(), &ClientTank::Owner);
        // Also ends here when the first player has no tank in the list, so such a capture shows no
        // banner.
        if (captor == tanks.end()) return;
        const auto place = MatchClient().Find<Game::Client::ClientCaptureableObject>(change.InstanceId);
        const bool isOwnTeam = change.Team == MatchClient().PlayerTeam();
        // Reuses the layout of a kill: the captor's tank stands in the killer's place and the
        // objective in the victim's. A change to any team but the player's reads as `Lost`, in
        // red.
        ShowBanner(isOwnTeam ? StatusMessageType::Captured : StatusMessageType::Lost, isOwnTeam,
                   (*captor)->SpecificationId(), Engine::Require(place).SpecificationId(), nullptr);
    }

    // Belongs to the current context's match configuration, so use it at once rather than keep the
    // reference. Both the context and that configuration must exist.
    static const Game::Client::MessageSettingsMatch& Settings() {
        return ClientContext::Current().ClientConfigurationMatch->MessageSettings;
    }

    // The ids are taken by value because they are moved into the message. The colour depends only
    // on `isOwnTeam`, and the time is that of the call, not one sent by the server.
    static void ShowBanner(StatusMessageType type, bool isOwnTeam, std::string killerId, std::string victimId,
                           const Sound* sound) {
        using enum StatusMessageBackgroundColor;
        MessageController::Current().ShowStatusMessage(
            {std::move(killerId), std::move(victimId), type, isOwnTeam ? Blue : Red, Settings().StatusMessageDuration,
             GameTimeDisplay::GetGameTime()},
            sound);
    }

    // `auto` lets one function serve the player, tower and boss messages, which share these three
    // members. An id that the server left out becomes an empty string.
    static void ShowKill(StatusMessageType type, const auto& kill, const Sound* sound) {
        ShowBanner(type, kill.KillerTeam == MatchClient().PlayerTeam(), kill.KillerSpecificationId.value_or(""),
                   kill.VictimSpecificationId.value_or(""), sound);
    }

    static void ShowSecondBanner(AuxiliaryMessageType type, const Sound* sound) {
        MessageController::Current().ShowAuxiliaryMessage(
            {type, Settings().AuxiliaryMessageDuration, GameTimeDisplay::GetGameTime()}, sound);
    }

    // --- Lines of text, pings and sounds

    void OnSystemMessage(const FromServer::ShowSystemMessage& notice) {
        if (notice.Message == FromServer::SystemMessage::AfkWarning) return;  // a line would be overlooked: `Presence`
        MessageController::Current().ShowMessage(notice.Message);
    }

    void OnAutobuyReport(const FromServer::AutobuyShopItemsReport& report) {
        MessageController::Current().ShowMessage(
            StaticStringResource::MessageAutobuyShopItemsReportFormatCountCredits(report.Count, report.CreditsSpent));
    }

    void OnDeathRecap(const FromServer::DeathRecap& recap) {
        // Clears the way for the recap, but a modal pop-up stays open.
        HudManager::Current().CloseLastPopUpUnlessModal();
        RespawnMenu::Current().SetDeathRecap(recap);
    }

    void OnEmotePing(const FromServer::EmotePing& ping) {
        Minimap::Current().ShowEmotePing(ping.LocalPosition, ping.EmoteType);
    }

    /// The whole team has paid for it, and it may have been bought without anybody's doing.
    void OnResearchExecuted(const FromServer::ResearchExecuted& message) {
        if (Common::GameModeExtensions::IsTutorial(MatchClient().GameMode())) return;  // no lesson tells of research
        // Comes before the search, so the sound plays even if no research spot offers this type
        // and no line appears.
        Play(&AudioController::PlayUpgradeResearchSound);
        for (const auto& object : MatchClient().MapObjects()) {
            // The map holds objects of many kinds; the cast gives null for those that are not
            // research spots.
            const auto* spot = dynamic_cast<const Game::Client::ClientResearchSpot*>(object.get());
            if (!spot) continue;
            // Kept in a local because `bought` points into it and is still read for the line of
            // text.
            const auto offers = spot->Research();
            const auto bought = std::ranges::find(offers, message.Type, &Game::Core::ResearchSkillSpecification::Type);
            if (bought == offers.end()) continue;
            // Returns at the first match, so research that several spots offer is announced once,
            // not once for each spot.
            return MessageController::Current().ShowMessage(Engine::Format(NLS::Localize("hud.researched"),
                                                                           NLS::Localize((*bought)->Name),
                                                                           NLS::Localize((*bought)->ShortDescription)));
        }
    }

    void OnControlPointCompleted(const FromServer::ControlPointCompleted&) {
        Play(&AudioController::PlayControlPointCompleteSound);
    }

    static void Play(void (AudioController::*sound)()) {
        // Without an audio controller the sound is dropped silently.
        if (AudioController* audio = AudioController::Current()) (audio->*sound)();
    }
};

static_assert(Engine::Registered<Announcements>);

}  // namespace

}  // namespace Vornholt::UI
