#include "net/transport/io_threads.h"

#include <openssl/ssl.h>

#include <array>
#include <asio/executor_work_guard.hpp>
#include <atomic>
#include <thread>

#include "engine/core/log.h"

namespace Vornholt::Net {

namespace {

/// A completion that throws must not end the thread, and with it everybody's connections.
void Run(asio::io_context& context) {
    static const Engine::Logger log = Engine::Logger::Get("IoThreads");
    while (!context.stopped()) {
        try {
            context.run();
        } catch (const std::exception& exception) {
            log.Error("exception in a network completion", exception);
        }
    }
}

struct IoThread {
    asio::io_context Context{1};
    asio::executor_work_guard<asio::io_context::executor_type> Work = asio::make_work_guard(Context);
    std::thread Thread{[this] { Run(Context); }};
};

/// Ends the threads with the process. The contexts stay: what still waits in them may refer to each other.
struct Pool {
    /// OpenSSL cleans up at the end of the process too. Started first, it does so after the threads have ended.
    const int Tls = OPENSSL_init_ssl(0, nullptr);
    std::array<IoThread, 2>& Threads = *new std::array<IoThread, 2>;
    std::atomic<unsigned> NextThread = 0;

    ~Pool() {
        for (IoThread& thread : Threads) {
            thread.Context.stop();
            thread.Thread.join();
        }
    }
};

}  // namespace

asio::io_context& IoThreads::Next() {
    static Pool pool;
    return pool.Threads[pool.NextThread++ % pool.Threads.size()].Context;
}

}  // namespace Vornholt::Net
