#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <time.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "net/link/child_process.h"
#include "net/link/test_protocol.h"
#include "net/link/transport.h"

// One server process, a thousand clients in this one: each sends 20 small messages a second and gets each one back.
namespace Vornholt::Net::Test {
namespace {

using namespace std::chrono;

constexpr int clientCount = 1000;
constexpr int messageCount = 200;
constexpr milliseconds interval(50);

/// Like a match server: everything happens in fixed steps of the main thread.
void Serve(Transport transport) {
    EchoServer server;
    Start(server, transport);
    Address::Print(server);
    for (auto next = steady_clock::now();; std::this_thread::sleep_until(next += microseconds(31250))) {
        server.ProcessEvents();
    }
}

double CpuSeconds(pid_t process) {
    clockid_t clock;
    timespec time{};
    if (clock_getcpuclockid(process, &clock) == 0) clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

/// Bytes of memory that the process has in use.
double Memory(pid_t process) {
    double total = 0, resident = 0;
    std::ifstream("/proc/" + std::to_string(process) + "/statm") >> total >> resident;
    return resident * 4096;
}

struct Client {
    std::unique_ptr<GenericClient> Link;
    int32_t Sent = 0;
    int32_t Received = 0;
    bool IsBroken = false;
};

void Load(benchmark::State& state, Transport transport) {
    if (ChildProcess::IsChild()) return Serve(transport);
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);

    for (auto _ : state) {
        ChildProcess server({"--benchmark_filter=Load/" + NameOf(transport)});
        const Address address = Address::Read(server);
        const double memoryBefore = Memory(server.Id());

        std::vector<Client> clients(clientCount);
        const auto processEvents = [&] {
            for (Client& client : clients) client.Link->ProcessEvents();
        };
        for (Client& client : clients) {
            client.Link = std::make_unique<GenericClient>(NewConnection(transport));
            client.Link->EventActions.SetAction<MessageReceivedEventArgs>([&](const MessageReceivedEventArgs& event) {
                if (static_cast<const ToClient::Echo&>(*event.Message).Number != client.Received++) {
                    client.IsBroken = true;
                }
            });
            client.Link->ReferenceSslCertificate = address.ServerCertificate;
            Connect(*client.Link, transport, address.Port);
        }
        const auto allAre = [&](const auto& condition) {
            return std::all_of(clients.begin(), clients.end(), condition);
        };
        const bool connected = PumpUntil(processEvents, [&] {
            return allAre([](const Client& client) {
                return client.Link->ConnectionState() == ClientConnectionState::Connected;
            });
        });

        // Every millisecond another group has its turn, as players do not act at once.
        const double cpuBefore = CpuSeconds(server.Id());
        const auto begin = steady_clock::now();
        for (int step = 0; step < messageCount * interval.count(); ++step) {
            for (size_t i = step % interval.count(); i < clients.size(); i += interval.count()) {
                clients[i].Link->Send(Say(clients[i].Sent++, "twenty small letters"));
            }
            processEvents();
            std::this_thread::sleep_until(begin + milliseconds(step));
        }
        const double seconds = duration<double>(steady_clock::now() - begin).count();
        const double cpu = CpuSeconds(server.Id()) - cpuBefore;
        const double memory = Memory(server.Id()) - memoryBefore;

        const bool complete = PumpUntil(processEvents, [&] {
            return allAre([](const Client& client) { return client.Received == messageCount; });
        });
        if (!connected || !complete || !allAre([](const Client& client) { return !client.IsBroken; })) {
            state.SkipWithError("messages were lost or came out of order");
        }
        state.counters["messages/s"] = 2 * clientCount * messageCount / seconds;
        state.counters["server CPU %"] = 100 * cpu / seconds;
        state.counters["server bytes/connection"] = memory / clientCount;
    }
}

BENCHMARK_CAPTURE(Load, Tcp, Transport::Tcp)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Load, Tls, Transport::Tls)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

}  // namespace
}  // namespace Vornholt::Net::Test
