#include "client/launcher/aws_region_pinger.h"

#include <algorithm>
#include <stdexcept>

#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/core/engine_log.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/services/http_request.h"
#include "protocol/lobby/connection.h"
#include "protocol/lobby/login.h"

namespace Vornholt::Game::Client {

namespace {
static_assert(Engine::Registered<AWSRegionPinger>);
}

void AWSRegionPinger::ContinuousPing() { throw std::logic_error("Pinging regions continuously is not implemented."); }

void AWSRegionPinger::EvaluateAWSRegionPing(const FromLobby::LoginResponse& response) {
    const ClientContext& context = ClientContext::Current();
    if (context.FakeClientRegion.empty()) {
        StartRoutine(PingRegions(response.availableRegions));
        return;
    }
    constexpr int32_t fakePing = 20;
    ToLobby::CloudPingResults results;
    results.BestRegion = context.FakeClientRegion;
    results.regionsByPing[context.FakeClientRegion] = fakePing;
    SendToLobby(std::move(results));
}

Engine::Routine AWSRegionPinger::PingRegions(Regions regions) const {
    constexpr int rounds = 3, timeoutSeconds = 10;
    ToLobby::CloudPingResults results;
    for (int round = 0; round < rounds; ++round) {
        for (const auto& [name, host] : regions) {
            const double begin = Engine::Clock::Steady();
            const auto request =
                std::make_shared<Engine::HttpRequest>(Engine::Format("http://{0}:{1}", host, Port), timeoutSeconds);
            co_await request;
            if (!request->Succeeded()) continue;
            const int32_t ping = Engine::ToInt(static_cast<float>(Engine::Clock::Steady() - begin) * 1000);
            int32_t& best = results.regionsByPing.try_emplace(name.value_or(""), ping).first->second;
            best = std::min(best, ping);
        }
    }
    if (results.regionsByPing.empty()) co_return;

    Engine::EngineLog::Write(Engine::EngineLogType::Log, "AWS regions by accumulated ping:");
    for (const auto& [name, ping] : results.regionsByPing) {
        Engine::EngineLog::Write(Engine::EngineLogType::Log, Engine::Format("Region: {0}, Ping: {1}", name, ping));
        if (!results.BestRegion || ping <= results.regionsByPing[*results.BestRegion]) results.BestRegion = name;
    }
    SendToLobby(std::move(results));
}

}  // namespace Vornholt::Game::Client
