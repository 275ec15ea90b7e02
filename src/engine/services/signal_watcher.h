#pragma once

#include <functional>
#include <thread>
#include <vector>

namespace Engine {

/// Calls back on a thread of its own for each of these signals of the operating system, which then do nothing else.
/// Several may watch the same signal; they end in the reverse order of their beginning.
class SignalWatcher {
public:
    SignalWatcher(std::vector<int> signals, std::function<void(int signal)> callback);
    ~SignalWatcher();
    SignalWatcher(const SignalWatcher&) = delete;
    SignalWatcher& operator=(const SignalWatcher&) = delete;

private:
    struct Watched;
    std::vector<Watched> watched_;
    int pipe_[2] = {-1, -1};
    std::thread thread_;
};

}  // namespace Engine
