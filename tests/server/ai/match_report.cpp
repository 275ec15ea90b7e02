#include "server/ai/match_report.h"

#include "engine/core/text.h"
#include "game/server/npcs/server_lane_unit.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/server_to_client/research.h"
#include "support/match/bot_match.h"

namespace Vornholt::Game::Server {

using Engine::Format;

namespace {

/// Looks at one tank after every step.
class TankWatch {
public:
    TankWatch(ServerTank& tank, MatchReport::Tank& report) : tank_(tank), report_(report) {
        report.Id = tank.TankId();
        report.Team = tank.Team();
        report.Casts.resize(tank.Skills().size());
        recall_ = tank.RecallSkill()->OnActivation.Subscribe([&report](auto&) { ++report.Recalls; });
    }

    void Look() {
        FollowSkills();
        const float now = tank_.MapService().CurrentPhaseTimeSec();
        const bool wantsToDrive = tank_.IsAlive() && tank_.MovementMotor() && tank_.MovementMotor()->IsMoving();
        const bool hasFought = tank_.SummedDamageDealt != std::exchange(report_.Damage, tank_.SummedDamageDealt);
        if (!wantsToDrive || hasFought || Distance(tank_.Position(), place_) > 5) {
            place_ = tank_.Position();
            since_ = now;
        }
        if (now - since_ > report_.LongestStuckSec) {
            report_.LongestStuckSec = now - since_;
            report_.StuckAt = Format("{0:F0} {1:F0} at {2:F0} s", place_.X, place_.Z, since_);
        }
        report_.Kills = tank_.Kills();
        report_.Deaths = tank_.Deaths();
        report_.Purchases = tank_.Statistics.Upgrades.UpgradesExecuted;
    }

private:
    /// Some skills put another in their slot.
    void FollowSkills() {
        for (size_t slot = 0; slot < report_.Casts.size(); ++slot) {
            const auto& skill = tank_.Skills()[slot].Skill();
            auto& [followed, activation] = skills_[slot];
            if (followed == skill || skill->Specification().TargetingType == Core::SkillTargetingType::Passive)
                continue;
            followed = skill;
            int32_t& casts = report_.Casts[slot].emplace(report_.Casts[slot].value_or(0));
            activation = skill->OnActivation.Subscribe([&casts](auto&) { ++casts; });
        }
    }

    ServerTank& tank_;
    MatchReport::Tank& report_;
    std::map<size_t, std::pair<std::shared_ptr<ServerUserTriggeredSkill>, Engine::Subscription>> skills_;  // by slot
    Engine::Subscription recall_;
    Vector3 place_;
    float since_ = 0;
};

/// How many fewer objects pass the test than at the last count, which is brought up to date.
template <class T, class Test>
int32_t Fewer(const IServerMapService& service, Test test, int32_t& lastCount) {
    const auto count = static_cast<int32_t>(std::ranges::count_if(service.All<T>(), test));
    return std::max(std::exchange(lastCount, count) - count, 0);
}

}  // namespace

std::string MatchReport::ToString() const {
    std::string teams[2];
    int32_t kills[2] = {};
    for (const Tank& tank : Tanks) {
        const bool isSecond = tank.Team == Common::Team::Team02;
        teams[isSecond] += " " + tank.Id.substr(4);
        kills[isSecond] += tank.Kills;
    }
    return Format(
        "{0:F1} min, {1} won, kills {2}:{3}, towers {4}, captures {5}+{6}, researches {7}, power-ups {8}, "
        "boss {9};{10} against{11}",
        Minutes, Winner, kills[0], kills[1], TowersDestroyed, Captures, OuterCaptures, Researches, PowerUpsTaken,
        BossesKilled, teams[0], teams[1]);
}

MatchReport PlayBotMatch(int32_t seed, Common::GamePlayMode playMode, double minutes) {
    MatchHarness match(seed);
    match.Setup.PlayMode = playMode;
    ScriptedClient& client = AddEightBots(match, seed);
    match.Prepare();
    IServerMapService& service = match.Service();
    EXPECT_TRUE(match.RunUntil([&] { return service.GameState() == Common::ServerMapState::InMatch; }, 100));

    MatchReport report;
    report.Tanks.resize(service.Tanks().size());
    std::deque<TankWatch> watches;
    for (const auto& tank : service.Tanks()) watches.emplace_back(*tank, report.Tanks[watches.size()]);
    std::vector<Engine::Subscription> subscriptions;
    for (const auto& objective : service.All<ServerCaptureableObject>()) {
        int32_t& count = objective->Is<ServerControlPoint>() ? report.Captures : report.OuterCaptures;
        subscriptions.push_back(objective->OnCaptured.Subscribe([&count](auto&&...) { ++count; }));
    }
    for (const auto& tower : service.All<ServerControlTower>()) {
        subscriptions.push_back(tower->OnDeath.Subscribe([&](auto&) { ++report.TowersDestroyed; }));
    }

    int32_t powerUps = 0, bosses = 0;
    const auto lookAndSeeTheEnd = [&] {
        if (service.MatchResult()) return true;
        report.Minutes = service.CurrentPhaseTimeSec() / 60;
        for (TankWatch& watch : watches) watch.Look();
        report.PowerUpsTaken +=
            Fewer<ServerPowerUpSpot>(service, std::mem_fn(&ServerPowerUpSpot::HasPowerUp), powerUps);
        report.BossesKilled += Fewer<ServerCreep>(service, std::mem_fn(&ServerCreep::IsBoss), bosses);
        report.Researches += static_cast<int32_t>(client.Received<ToClient::ResearchExecuted>().size());
        client.Clear();
        return false;
    };
    if (!match.RunUntil(lookAndSeeTheEnd, minutes * 60)) service.FinishMatch(Common::MatchEndReason::GrandTimeout);

    report.EndReason = service.MatchResult()->EndReason;
    report.Winner = service.MatchResult()->WinningTeam;
    report.Warnings = match.Warnings();
    return report;
}

}  // namespace Vornholt::Game::Server
