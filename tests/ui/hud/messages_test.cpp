/*
 * Checks how events of a match become words, sounds and banners. Two tests give made-up events to
 * the formatter and compare its answers with tables; the other two go through the running HUD and
 * watch what appears and when. In those, the waits are matched to the durations of the banners and
 * to the time a ping takes to come back, so one cannot be changed without the other.
 */
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "game/core/records/sound_effect_specification.h"
#include "hud_fixture.h"
#include "protocol/match/server_to_client/announcements.h"
#include "ui/hud/message_controller.h"
#include "ui/hud/message_formatter.h"
#include "ui/hud/message_handlers.h"

namespace Vornholt::UI {
namespace {

using MessagesTest = HudFixture;
using Formatter = MessageFormatter;

// A combo outranks a streak, and a streak outranks a plain kill: streak 5 with combo 2 is a
// DoubleKill, streak 3 alone a Rampage, streak 2 just Destroyed. Values beyond the last step keep
// its result, as combo 6 does with PentaKill.
TEST_F(MessagesTest, AKillHasTheBannerAndTheAnnouncementOfItsGreatestFeat) {
    PlayInPeace();
    using enum StatusMessageType;
    const auto& sounds = ClientContext::Current().ClientConfigurationFixed->SoundEffects;
    // The third id stands for somebody who is neither of the two tanks, for the kills and losses
    // of an ally.
    const int32_t own = Tank().InstanceId(), enemy = HostEnemy().InstanceId(), other = -5;
    const struct {
        int32_t Streak, Combo, Killer, Victim;
        StatusMessageType Banner;
        const Formatter::Sound* Sound;
    } cases[] = {{5, 2, own, enemy, DoubleKill, sounds.DoubleKill.Get()},
                 {0, 6, own, enemy, PentaKill, sounds.PentaKill.Get()},
                 {3, 1, own, enemy, Rampage, sounds.KillStreak3.Get()},
                 {9, 1, enemy, own, Dominating, sounds.KillStreak7.Get()},
                 {2, 1, own, enemy, Destroyed, sounds.YouDestroyedEnemy.Get()},
                 {1, 1, other, enemy, Destroyed, sounds.AllyDestroyedEnemy.Get()},
                 {1, 1, enemy, own, Destroyed, sounds.DestroyedYou.Get()},
                 {1, 1, enemy, other, Destroyed, sounds.DestroyedAlly.Get()}};
    for (const auto& row : cases) {
        // The distance from the start of the table is the row's index, counted from 0.
        SCOPED_TRACE(&row - cases);
        FromServer::PlayerKilled kill;
        kill.KillStreak = row.Streak, kill.KillCombo = row.Combo, kill.KillerId = row.Killer,
        kill.VictimId = row.Victim;
        // An ally's side is told by the killer's team: whoever is not the enemy kills for his own
        // team.
        kill.KillerTeam = row.Killer == enemy ? HostEnemy().Team() : Tank().Team();
        kill.KillerType = Common::UnitType::Tank;
        EXPECT_EQ(Formatter::GetKillStatusType(row.Streak, row.Combo), row.Banner);
        EXPECT_EQ(Formatter::PlayerKilledAudio(kill, Match(), sounds), row.Sound);
    }
}

TEST_F(MessagesTest, EventsAndNamesHaveWords) {
    PlayInPeace();
    using enum Common::CapturableObjectType;
    const int32_t players[] = {Tank().Owner(), OnClient(HostEnemy()).Owner()};
    // The anchors ^ and $ demand the whole text. Types and streaks without a message give an empty
    // one, and a streak of 12 still reads as seven.
    const std::pair<std::string, const char*> cases[] = {
        {Formatter::GetGameMessageCaptured(ControlPoint), "^Your team has captured a control point$"},
        {Formatter::GetGameMessageLost(ObserverSpot), "^The enemy has captured the lookout$"},
        {Formatter::GetStatusMessageCaptured(ObserverSpot), "^Lookout captured$"},
        {Formatter::GetStatusMessageLost(ResearchStation), "^Station lost$"},
        {Formatter::GetStatusMessageLost(None) + Formatter::GetKillStreakGameMessage(2), "^$"},
        {Formatter::GetKillStreakGameMessage(12), "^Seven kills in a row$"},
        {Formatter::GetKillStreakStatusMessage(3), "^Rampage$"},
        {Formatter::FormatTeam(HostEnemy().Team()), "^<color=.*>Enemy team</color>$"},
        {Formatter::FormatPlayers(players, Tank().Team()), "Guest.*</color>, <color=.*Bot</color>$"},
        {Formatter::FormatMapObject(Tank()), "^<color=.*>Guest"}};
    for (const auto& [text, pattern] : cases) EXPECT_THAT(text, testing::ContainsRegex(pattern));
}

TEST_F(MessagesTest, BannersComeOneAtATimeTheGreatestFirst) {
    // Set before the match begins. The other two types have no entry here.
    player.Configuration().StatusMessageTypePriorities.Priorities = {{StatusMessageType::PentaKill, 5}};
    PlayInPeace();
    // The PentaKill is asked for last and still has to come first; the other two keep their order.
    for (const auto type : {StatusMessageType::Captured, StatusMessageType::Lost, StatusMessageType::PentaKill}) {
        MessageController::Current().ShowStatusMessage({.Type = type, .Duration = 2}, nullptr);
    }
    // Goes to a place of its own, so it shows at the same time as the first banner instead of
    // queueing behind it.
    MessageController::Current().ShowAuxiliaryMessage({.Type = AuxiliaryMessageType::TeamWipe, .Duration = 2}, nullptr);
    player.Wait(0.5f);
    player.Picture("banners");
    EXPECT_TRUE(player.Reads("TEAM WIPED OUT"));
    for (const char* word : {"PENTA KILL", "CAPTURED", "LOST"}) {
        EXPECT_THAT(player.TextOf("StatusMessages"), testing::EndsWith(word));
        // Each banner lasts 2 s, so the looks fall at about 0.5, 2.6 and 4.7 s, each within
        // another banner. At 6.8 s nothing may be left.
        player.Wait(2.1f);
    }
    EXPECT_FALSE(player.Sees("StatusMessages") || player.Sees("AuxiliaryMessages"));
}

TEST_F(MessagesTest, TheFifthPingInARowIsRefusedUntilOneHasComeBack) {
    PlayInPeace();
    const auto isPingRefused = [&] {
        // Without this, a refusal still on the screen from the ping before would be read as the
        // answer to this one.
        HudManager::Current().SystemMessages->HideMessage();
        player.Tap("AttackEmote");
        player.Tap("MinimapPicture");
        return player.Reads("Too many signals");
    };
    for (int ping = 1; ping <= 5; ++ping) EXPECT_EQ(isPingRefused(), ping == 5) << ping;
    // Long enough for one ping to come back, so the next is let through.
    player.Wait(1.5f);
    EXPECT_FALSE(isPingRefused());
}

}  // namespace

}  // namespace Vornholt::UI
