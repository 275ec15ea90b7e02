#include "support/match/middling_player.h"

#include <algorithm>

#include "game/server/npcs/server_lane_unit.h"

namespace Vornholt::Game::Server {

void MiddlingPlayer::Think() {
    const float hurt = IsClumsy ? 0.15f : 0.35f;  // shares of his hull
    constexpr float repaired = 0.95f;
    constexpr float behindCrawlers = 8;
    constexpr uint32_t thoughtsPerSkill = 20;  // looks at their buttons every five seconds
    const ServerTank& tank = Tank();
    if (tank.IsDead()) return;
    if (!IsClumsy) BuyAsRecommended();
    auto enemy = IsClumsy ? NearestEnemy<ServerControlTower>(tank.AttackRange()) : nullptr;
    if (enemy)
        Attack(*enemy);
    else
        enemy = AttackNearBy();
    if (enemy && ++thoughts_ % thoughtsPerSkill == 0) UseSkills(*enemy);

    if (tank.NormHullPoints() < hurt) isRepairing_ = true;
    if (tank.NormHullPoints() > repaired) isRepairing_ = false;
    if (isRepairing_) return DriveHome();

    const auto crawlers = tank.MapService().GetCreepsOfTeam(tank.Team());
    const auto nearest = std::ranges::min_element(
        crawlers, {}, [&](const auto& crawler) { return Distance(crawler->Position(), tank.Position()); });
    if (nearest != crawlers.end()) DriveTo((*nearest)->Position(), behindCrawlers);
}

}  // namespace Vornholt::Game::Server
