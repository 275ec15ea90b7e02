#include "game/server/npcs/server_lane_unit.h"
#include "game/server/objectives/server_base.h"
#include "support/match/scripted_person.h"

// Matches as bots never play them. Whoever tunes numbers on bots alone would not see that these have gone wrong.
namespace Vornholt::Game::Server {
namespace {

using Common::Team;
using Building = std::shared_ptr<ServerDestructibleObject>;

/// What a team has to lose: the tower before its power source, and when that is gone, the power source.
Building FrontOf(Team team) {
    const IServerMapService& match = IServerMapService::Current();
    const auto sources = match.AllOfTeam<ServerBaseTarget>(team);
    if (sources.empty()) return nullptr;
    for (const auto& tower : match.AllOfTeam<ServerControlTower>(team)) {
        if (tower->IsAlive() && Distance(tower->Position(), sources[0]->Position()) < 80) return tower;
    }
    return sources[0];
}

using Plan = void (*)(ScriptedPerson&);

void Rush(ScriptedPerson& person) {
    const Building target = FrontOf(Common::TeamExtensions::GetEnemyTeam(person.Tank().Team()));
    if (!target || person.Tank().IsDead()) return;
    const float reach = person.Tank().AttackRange() + target->AttackableRadius();
    person.DriveTo(target->Position(), reach - 2);
    if (Distance(person.Tank().Position(), target->Position()) > reach) return;
    person.Attack(*target);
    person.UseSkills(*target);
}

void Defend(ScriptedPerson& person) {
    const Building post = FrontOf(person.Tank().Team());
    if (!post || person.Tank().IsDead()) return;
    person.FightNearBy();
    const bool needsRepair = person.Tank().NormHullPoints() < (person.Tank().IsInBase() ? 0.95f : 0.3f);
    needsRepair ? person.DriveHome() : person.DriveTo(post->Position(), 12);
}

/// Team01 follows a plan, and so many of Team02 defend; the others stay at home. How many minutes the match took, at
/// most so many.
double MinutesOf(int32_t seed, Plan plan, size_t defenders, double most) {
    MatchHarness match(seed);
    std::deque<ScriptedPerson> people;
    for (const Team team : Common::Teams::PlayerTeams) {
        for (const char* tank : {"Tank024", "Tank002", "Tank009", "Tank008"})
            people.emplace_back(match.AddPlayer(team, tank));
    }
    match.Play();
    for (ScriptedPerson& person : people) person.BuyAsRecommended();

    uint32_t ticks = 0;
    const auto thinkAndSeeTheEnd = [&] {
        if (match.Service().MatchResult()) return true;
        if (++ticks % ScriptedPerson::ThoughtTicks != 0) return false;
        for (size_t i = 0; i < people.size(); ++i) {
            if (i < 4) plan(people[i]);
            if (i >= 4 && i < 4 + defenders) Defend(people[i]);
            people[i].Client().Clear();
        }
        return false;
    };
    (void)match.RunUntil(thinkAndSeeTheEnd, most * 60);
    const double minutes = ticks * Engine::Time::StepLength() / 60.;
    std::cout << "seed " << seed << ": " << minutes << " min" << std::endl;
    return minutes;
}

TEST(LongPeople, CannotRushToAVictory) {
    for (int32_t seed = 1; seed <= 3; ++seed) {
        EXPECT_GT(MinutesOf(seed, Rush, 0, 8), 4) << "against nobody";
        EXPECT_GT(MinutesOf(seed, Rush, 2, 8), 5) << "against two at the tower";
    }
}

TEST(LongPeople, WhoOnlyDefendAreDecidedByTheLateCrawlers) {
    for (int32_t seed = 1; seed <= 3; ++seed) EXPECT_LT(MinutesOf(seed, Defend, 4, 31), 30);
}

}  // namespace
}  // namespace Vornholt::Game::Server
