/*
 * Decides which tanks are free at present and whether an account may drive a given one.
 */
#include "dev/devlobby/free_tanks.h"

#include <algorithm>

#include "dev/devlobby/account.h"
#include "dev/devlobby/catalogue.h"
#include "dev/devlobby/settings.h"

namespace Vornholt::Dev {

std::vector<std::string> FreeTanks(const DevLobbySettings& settings, const Catalogue& catalogue) {
    // The division rounds down, so days 0 to 6 give week 0 and day 7 gives week 1, changing at
    // midnight UTC.
    constexpr int64_t ticksPerWeek = 7 * 24 * 60 * 60 * Engine::DateTime::TicksPerSecond;
    // The calendar begins on a Monday.
    if (settings.FreeTanks == "week") return catalogue.FreeTanksOf(Engine::Clock::UtcNow().Ticks / ticksPerWeek);
    // Any setting other than "week" frees all tanks.
    std::vector<std::string> all;
    for (const Catalogue::Tank& tank : catalogue.Tanks) all.push_back(tank.Id);
    return all;
}

bool MayDrive(const Account& account, std::string_view tankId, const DevLobbySettings& settings,
              const Catalogue& catalogue) {
    // An unknown tank is refused even if owned.
    return catalogue.FindTank(tankId) &&
           (account.TankOf(tankId).IsOwned || std::ranges::count(FreeTanks(settings, catalogue), tankId));
}

}  // namespace Vornholt::Dev
