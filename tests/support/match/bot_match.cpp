#include "support/match/bot_match.h"

#include "engine/core/random.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_specification.h"
#include "game/server/server_context.h"

namespace Vornholt::Game::Server {

ScriptedClient& AddEightBots(MatchHarness& match, int32_t seed) {
    std::map<Core::UnitSpecification::Role, std::vector<std::string>> tanksByRole;
    for (const auto* tank : ServerContext::Current().ResourceManager()->Tanks()) {
        if (tank->BotTank) tanksByRole[tank->UnitRole].push_back(tank->Id);
    }
    Engine::Random random;
    random.SetSeed(seed);
    // By turns, since his tank does not count as a bot's in all things.
    const Common::Team clientsTeam = Common::Teams::PlayerTeams[seed % 2];
    ScriptedClient* client = nullptr;
    for (const Common::Team team : Common::Teams::PlayerTeams) {
        for (const auto& [role, tanks] : tanksByRole) {
            const std::string& tank = tanks[random.Range(0, static_cast<int32_t>(tanks.size()))];
            if (client || team != clientsTeam) {
                match.AddBot(team, tank, Common::BotMode::UtilityAI);
            } else {
                client = &match.AddPlayer(team, tank);
                match.Setup.Players.back().SimulateAsBot = true;
            }
        }
    }
    return *client;
}

void AddCreepsUpTo(MatchHarness& match, size_t objects) {
    Engine::Random& random = Engine::Random::Game();
    for (size_t count = match.Service().MapObjects().size(); count < objects; ++count) {
        match.Spawn("MarchingCreep", Common::Teams::PlayerTeams[count % 2],
                    {random.Range(120.f, 380.f), 0.05f, random.Range(150.f, 330.f)});
    }
}

}  // namespace Vornholt::Game::Server
