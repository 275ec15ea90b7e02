/*
 * Carries signals out of the handler through pipes to threads that run the callbacks. The handler
 * writes the signal's number as one byte into the pipe of each watcher; the watcher's thread reads
 * it and calls back if the signal is one of its own.
 */
#include "engine/services/signal_watcher.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <stdexcept>

namespace Engine {

namespace {

/// Write ends of the watchers' pipes: little else than writing is allowed inside a signal handler.
std::array<std::atomic<int>, 8> pipes = {-1, -1, -1, -1, -1, -1, -1, -1};

void TellAll(int signal) {
    // The handler may interrupt code that is about to read errno, which write can change.
    const int error = errno;
    const auto number = static_cast<unsigned char>(signal);
    for (const auto& pipe : pipes)
        if (const int end = pipe; end >= 0) (void)!write(end, &number, 1);
    errno = error;
}

}  // namespace

struct SignalWatcher::Watched {
    int Signal;
    struct sigaction Before;
};

SignalWatcher::SignalWatcher(std::vector<int> signals, std::function<void(int)> callback) {
    if (pipe2(pipe_, O_CLOEXEC) != 0) throw std::runtime_error("No pipe for signals");
    const auto place = std::find(pipes.begin(), pipes.end(), -1);
    if (place == pipes.end()) throw std::logic_error("Too many signal watchers");
    *place = pipe_[1];

    thread_ = std::thread([callback = std::move(callback), signals, end = pipe_[0]] {
        for (unsigned char signal; read(end, &signal, 1) == 1 && signal != 0;)
            if (std::find(signals.begin(), signals.end(), signal) != signals.end()) callback(signal);
    });
    for (const int signal : signals) {
        struct sigaction action {};
        action.sa_handler = TellAll;
        action.sa_flags = SA_RESTART;
        // The former action is kept for the destructor. For a second watcher of the same signal
        // that is TellAll itself, hence the reverse order of ending.
        sigaction(signal, &action, &watched_.emplace_back(Watched{signal, {}}).Before);
    }
}

SignalWatcher::~SignalWatcher() {
    for (const Watched& watched : watched_) sigaction(watched.Signal, &watched.Before, nullptr);
    std::replace(pipes.begin(), pipes.end(), pipe_[1], -1);
    // No signal has the number 0. Bytes already in the pipe are read before it, so their callbacks
    // still run before the join returns.
    const unsigned char end = 0;
    (void)!write(pipe_[1], &end, 1);
    thread_.join();
    close(pipe_[0]);
    close(pipe_[1]);
}

}  // namespace Engine
