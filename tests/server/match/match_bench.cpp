#include <benchmark/benchmark.h>
#include <sys/resource.h>

#include <filesystem>
#include <numeric>

#include "game/server/objects/spotting.h"
#include "net/wire/serializer.h"
#include "support/match/bot_match.h"

// A whole match of eight bots on the map as it is played. Times are processor time, so other work on the machine
// disturbs them little.
namespace Vornholt::Game::Server {
namespace {

double ThreadMicroseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e6 + static_cast<double>(now.tv_nsec) / 1e3;
}

/// The yardstick that makes machines comparable: what the libraries alone need for the engine benchmark's tick.
double LibraryTickMicroseconds() {
    const std::string program =
        std::filesystem::read_symlink("/proc/self/exe").replace_filename("engine_navigation_bench");
    FILE* output = popen(
        ("'" + program + "' '--benchmark_filter=whole tick by the library' --benchmark_format=csv 2>/dev/null").c_str(),
        "r");
    double microseconds = 0;
    for (char line[512]; fgets(line, sizeof line, output);)
        sscanf(line, "\"the whole tick by the library\",%*d,%*f,%lf", &microseconds);
    pclose(output);
    return microseconds;
}

void WholeMatch(benchmark::State& state) {
    constexpr int32_t seed = 1;
    MatchHarness match(seed);
    ScriptedClient& client = AddEightBots(match, seed);
    match.Play();

    std::vector<double> ticks;
    double bytes = 0;
    for (auto _ : state) {
        while (!match.Service().MatchResult()) {
            client.Clear();
            const double start = ThreadMicroseconds();
            match.Step();
            ticks.push_back(ThreadMicroseconds() - start);
            for (const auto& message : client.Messages)
                bytes += static_cast<double>(ToClient::BaseMessage::Protocol.Encode(*message)->Frame.size());
        }
    }

    const auto count = static_cast<double>(ticks.size());
    const double mean = std::accumulate(ticks.begin(), ticks.end(), 0.0) / count;
    std::ranges::sort(ticks);
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    state.counters["minutes"] = count * Engine::Time::StepLength() / 60;
    state.counters["tick_mean_us"] = mean;
    state.counters["tick_p99_us"] = ticks[ticks.size() * 99 / 100];
    state.counters["client_bytes_per_s"] = bytes / (count * Engine::Time::StepLength());
    state.counters["memory_mb"] = static_cast<double>(usage.ru_maxrss) / 1024;
    state.counters["ratio"] = LibraryTickMicroseconds() / mean;
}
BENCHMARK(WholeMatch)->Name("a whole match")->Iterations(1)->Unit(benchmark::kSecond);

/// The one pass that grows with the square of the objects: on the map with all that stands on it, in the thick of it.
void Spotting(benchmark::State& state) {
    MatchHarness match;
    AddEightBots(match, 1);
    match.Play();
    match.Run(60);
    AddCreepsUpTo(match, static_cast<size_t>(state.range(0)));
    for (auto _ : state) UpdateSpotting(match.Service());
    state.counters["objects"] = static_cast<double>(match.Service().MapObjects().size());
}
BENCHMARK(Spotting)->Name("the spotting pass")->Arg(120)->Arg(240)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Vornholt::Game::Server
