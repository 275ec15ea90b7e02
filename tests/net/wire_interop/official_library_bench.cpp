#include <benchmark/benchmark.h>

#include <chrono>

#include "net/wire/buffer.h"
#include "net/wire/serializer.h"
#include "net/wire_interop/samples.h"
#include "tests/net/wire_interop/messages.pb.h"

// Our codec and the official library on the same bytes: times in nanoseconds, and `ratio`, theirs divided by ours. Both
// write into a buffer that is there, and read into a fresh object without an arena.
namespace Vornholt {
namespace {

/// The time of one call: the best of many short runs, since whatever disturbs a run makes it longer.
double BestTime(const auto& call) {
    using Clock = std::chrono::steady_clock;
    const auto time = [&](int calls) {
        const auto start = Clock::now();
        for (int i = 0; i < calls; ++i) call();
        return std::chrono::duration<double, std::nano>(Clock::now() - start).count();
    };
    const int calls = std::max(1, static_cast<int>(20'000 / (time(100) / 100)));
    double best = time(calls);
    for (int i = 0; i < 200; ++i) best = std::min(best, time(calls));
    return best / calls;
}

void Report(benchmark::State& state, const auto& ours, const auto& theirs) {
    for (auto _ : state) {
        const double ourTime = BestTime(ours), theirTime = BestTime(theirs);
        state.counters["ours_ns"] = ourTime;
        state.counters["theirs_ns"] = theirTime;
        state.counters["ratio"] = theirTime / ourTime;
    }
}

template <class Official, class T>
void Write(benchmark::State& state) {
    const T message = Samples::Sample<T>();
    const auto encoded = T::Protocol.Encode(message);
    Official official;
    if (!official.ParseFromArray(encoded->Root().data(), encoded->Root().size())) state.SkipWithError("unread");

    Net::WireWriter writer;
    std::vector<uint8_t> buffer(encoded->Frame.size());
    Report(
        state, [&] { benchmark::DoNotOptimize(T::Protocol.Write(message, writer.Begin(), writer)); },
        [&] { benchmark::DoNotOptimize(official.SerializeToArray(buffer.data(), buffer.size())); });
}

template <class Official, class T>
void Read(benchmark::State& state) {
    const auto encoded = T::Protocol.Encode(Samples::Sample<T>());
    const auto root = encoded->Root();
    Report(
        state, [&] { benchmark::DoNotOptimize(T::Protocol.Decode(root)); },
        [&] {
            const auto official = std::make_unique<Official>();
            benchmark::DoNotOptimize(official->ParseFromArray(root.data(), root.size()));
        });
}

#define COMPARE(Official, T)                                                            \
    BENCHMARK(Write<official::Official, Samples::T>)->Name("write " #T)->Iterations(1); \
    BENCHMARK(Read<official::Official, Samples::T>)->Name("read  " #T)->Iterations(1)

COMPARE(ClientToServer, TimeSyncRequest);
COMPARE(ClientToServer, ActivateUnitSkill);
COMPARE(ClientToServer, UnitMovementMotorCommand);
COMPARE(ServerToClient, TankMovementMotorSynchronization);
COMPARE(ServerToClient, AddUnitEffect);
COMPARE(ServerToClient, TankItems);
COMPARE(ClientToAgent, RequestLogin);
COMPARE(AgentToClient, AccountInformation);
COMPARE(LobbyCoreToServer, BeginMatch);
COMPARE(ServerToLobbyCore, MatchResult);

}  // namespace
}  // namespace Vornholt
