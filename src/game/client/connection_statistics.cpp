/*
 * Measures how the match runs and passes the figures on. One component counts the round-trip time
 * in bands and reports their shares to the game server, one fills the developers' labels, and one
 * turns frame times into a frame rate. The first two look the service up anew each time and do
 * without it when there is none. The frame rate meter adds to its match totals while
 * `MeasuresMatch` is set, until `SendFPSStatistics` ends that and reports them.
 */
#include "game/client/connection_statistics.h"

#include <algorithm>
#include <numeric>

#include "client/context/auto_quality_settings.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/services/device.h"
#include "engine/ui/text.h"
#include "game/client/client_map_main.h"
#include "game/client/client_map_service.h"
#include "protocol/lobby/connection.h"
#include "protocol/match/client_to_server/match_service_messages.h"

namespace Vornholt::Game::Client {

using Common::ServerMapState;
using Engine::Format;
using Engine::Time;

namespace {

static_assert(Engine::Registered<ConnectionStateDataCollector, Utils::ClientInfo, FrameRateMeter>);

int32_t PingInMilliseconds(const ClientMapService& service) {
    return Engine::RoundToInt(service.SimulationPing() * 1000);
}

void Show(const Ref<Engine::Text>& label, const std::string& text) {
    if (label) label->SetContent(text);
}

}  // namespace

void ConnectionStateDataCollector::OnFrame() {
    const ServerMapState phase = ClientContext::Current().Phase;
    // Comes before the look at the service, so that the object also goes when there is none.
    if (phase == ServerMapState::MatchFinished) return Engine::Destroy(Object());
    const ClientMapService* service = ClientMapMain::FindService();
    if (phase != ServerMapState::InMatch || !service) return;
    constexpr std::array limits{50, 100, 200};
    // The first limit above the ping gives the band: 49 ms falls into band 0, 50 ms into band 1,
    // and 200 ms, with no limit above it, into band 3.
    ++samples_[std::ranges::upper_bound(limits, PingInMilliseconds(*service)) - limits.begin()];
}

Engine::Routine ConnectionStateDataCollector::Report() {
    for (;;) {
        co_await Engine::Seconds(10);
        ClientMapService* service = ClientMapMain::FindService();
        const auto total = static_cast<float>(std::reduce(samples_.begin(), samples_.end()));
        // Without a sample the shares would divide by zero. Skipping a report leads back to the
        // wait, so the next attempt is ten seconds away.
        if (!service || ClientContext::Current().Phase != ServerMapState::InMatch || total == 0) continue;
        // The samples are not reset, so the shares cover the time since the component began. The
        // bands do not overlap: counts of 30, 50, 15 and 5 are sent as 30, 50, 15 and 5 per cent.
        const auto perCent = [&](size_t band) { return static_cast<float>(samples_[band]) * 100 / total; };
        auto report = std::make_shared<ToServer::GameClientConnectionStats>();
        report->PingLessThan50MSPerCent = perCent(0);
        report->PingLessThan100MSPerCent = perCent(1);
        report->PingLessThan200MSPerCent = perCent(2);
        report->PingGreaterThan200MSPerCent = perCent(3);
        service->Send(std::move(report));
    }
}

void Utils::ClientInfo::OnFixedStep() {
    const ClientMapService* service = ClientMapMain::FindService();
    if (!service || Time::GameTime() < nextUpdateTime_) return;
    nextUpdateTime_ = Time::GameTime() + UpdateInterval;
    const ClientMapMain& main = ClientMapMain::Current();

    const std::string simulation = Format("Sim: {0} ms", PingInMilliseconds(*service));
    const float network = service->NetworkPing();
    // A ping that is not a number means that the transport measures none; then the simulation's
    // figure stands alone.
    Show(PingText, std::isnan(network) ? simulation : Format("Net: {0} ms / {1}", network, simulation));
    Show(TickText, Format("Estimated Tick: {0}", service->EstimatedTick()));
    Show(EventQueueSizeText, Format("Event Queue Size: {0}", main.LastEventQueueSize()));

    // Stores the new total and returns the growth per second: 20480 more bytes within an interval
    // of one second are 20 KB. The stored totals begin at zero, so the first figure holds all
    // bytes counted until then.
    const auto kilobytesPerSecond = [this](int64_t& last, int64_t now) {
        return static_cast<float>(now - std::exchange(last, now)) / UpdateInterval / 1024;
    };
    Show(TrafficIn,
         Format("Traffic In: {0:F2}KB", kilobytesPerSecond(lastBytesReceived_, main.GameClientBytesReceived())));
    Show(TrafficOut, Format("Traffic Out: {0:F2}KB", kilobytesPerSecond(lastBytesSent_, main.GameClientBytesSent())));
}

FrameRateMeter* FrameRateMeter::Find() {
    const SceneObject* object = SceneObject::Find("FPS");
    return object ? object->GetComponent<FrameRateMeter>() : nullptr;
}

void FrameRateMeter::OnFrame() {
    interval_.Seconds += Time::FrameTime();
    ++interval_.Frames;
    if (interval_.Seconds < UpdateInterval) return;
    // Takes the finished interval and starts an empty one in the same step. 15 frames in 0.5
    // seconds give a rate of 30.
    const Count interval = std::exchange(interval_, {});
    const float rate = interval.Rate();
    Show(Label, Format("{0:F0} FPS", rate));
    // A rate of 25 gives band 2, so the interval's seconds count as below 30. From 30 on the band
    // lies outside the array and nothing is added.
    if (const size_t band = Engine::ToUnsigned(rate / 10); band < secondsBelow_.size())
        secondsBelow_[band] += interval.Seconds;
    if (!MeasuresMatch) return;
    match_.Seconds += interval.Seconds;
    match_.Frames += interval.Frames;
    // Both extremes are rates of whole intervals, so a single slow frame shows up only as far as
    // it lowers its interval's average.
    lowestRate_ = std::min(lowestRate_, rate);
    highestRate_ = std::max(highestRate_, rate);
}

void FrameRateMeter::SendFPSStatistics() {
    MeasuresMatch = false;
    // Before a first interval of the match, the lowest rate is still infinity and the highest 0;
    // the smaller of the two then prints 0 as the minimum.
    const std::string text = Format(
        "FPS Statistics: Device: {0}, Avg: {1:F2} / Min: {2:F2} / Max: {3:F2}; SummedTime < 10fps: {4:F2} / SummedTime "
        "< "
        "20fps: {5:F2} / SummedTime < 30fps: {6:F2} / Full measured time: {7:F2} / StartQualitySetting: {8} / "
        "ChosenQualitySetting: {9}.",
        Engine::Device::Current().System.deviceModel, match_.Rate(), std::min(lowestRate_, highestRate_), highestRate_,
        secondsBelow_[0], secondsBelow_[1], secondsBelow_[2], match_.Seconds, AutoQualitySettings::StartupQualityLevel,
        AutoQualitySettings::ChosenQualityLevel);
    Logger::Get("ClientMapService").Info(text);
    SendToLobby(ToLobby::LogMessage(text));
}

}  // namespace Vornholt::Game::Client
