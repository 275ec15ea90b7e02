#include "game/server/objects/server_tank.h"
#include "support/match/match_harness.h"

namespace Vornholt::Game::Server {
namespace {

using Common::GameMode;
using Common::Team;

/// The modifiers of the help, and on how many tanks of the other team it weighs.
struct Help {
    bool HasAny = false;
    int32_t OnFoes = 0;
};

Help HelpOf(const ScriptedClient& player) {
    Help help;
    for (const char* modifier : {"Beginner", "Learner"}) help.HasAny |= player.Tank().HasModifier(modifier);
    for (const auto& foe : player.Tank().MapService().GetTanksOfTeam(Team::Team02))
        help.OnFoes += foe->GetModifierStacks("Outmatched");
    return help;
}

TEST(Beginners, AreHelpedAgainstBotsAloneUntilTheirTenthLevel) {
    const struct {
        GameMode Mode;
        int32_t ProfileLevel;
        bool HasAny;
        int32_t OnFoes;
    } cases[] = {{GameMode::Coop, 0, true, 4},  {GameMode::Coop, 8, true, 4},       {GameMode::Coop, 9, false, 0},
                 {GameMode::Solo, 0, false, 0}, {GameMode::NormalPvp, 0, false, 0}, {GameMode::RankedPvp, 0, false, 0}};
    for (const auto& test : cases) {
        MatchHarness match;
        match.KeepOnlyMapObjects();
        match.Setup.GameMode = test.Mode;
        const ScriptedClient& anna = match.AddPlayer(Team::Team01);
        match.Setup.Players[0].ProfileLevel = test.ProfileLevel;
        match.AddBot(Team::Team02);
        match.Play();
        const Help help = HelpOf(anna);
        EXPECT_EQ(help.HasAny, test.HasAny) << Engine::NameOf(test.Mode) << ' ' << test.ProfileLevel;
        EXPECT_EQ(help.OnFoes, test.OnFoes) << Engine::NameOf(test.Mode) << ' ' << test.ProfileLevel;
    }
}

TEST(Beginners, AreHelpedOnceEachWhetherTheyComeLateDieOrReturn) {
    MatchHarness match;
    match.KeepOnlyMapObjects();
    match.Setup.GameMode = GameMode::Coop;
    match.Configuration.WaitingForPlayersTimeout = 1;
    ScriptedClient& anna = match.AddPlayer(Team::Team01, "Tank024");
    ScriptedClient& late = match.AddPlayer(Team::Team01, "Tank001");
    ScriptedClient& old = match.AddPlayer(Team::Team01, "Tank002");
    match.Setup.Players[0].ProfileLevel = match.Setup.Players[1].ProfileLevel = 0;
    match.Start();
    anna.Login();
    old.Login();
    match.Run(1.5);
    match.Service().StartMatch();
    match.Step();
    EXPECT_TRUE(HelpOf(anna).HasAny);
    EXPECT_FALSE(HelpOf(old).HasAny || HelpOf(late).HasAny);
    EXPECT_EQ(HelpOf(anna).OnFoes, 4);

    late.Login();
    EXPECT_TRUE(HelpOf(late).HasAny);
    EXPECT_EQ(HelpOf(anna).OnFoes, 8);
    late.Disconnect();
    match.Step(2);
    for (const auto& tank : match.Service().Tanks()) tank->SetHullPoints(0);
    match.Step();
    late.Login();
    EXPECT_TRUE(HelpOf(late).HasAny);
    EXPECT_EQ(HelpOf(anna).OnFoes, 8);
}

}  // namespace
}  // namespace Vornholt::Game::Server
