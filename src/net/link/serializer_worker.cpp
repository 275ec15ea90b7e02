#include "net/link/serializer_worker.h"

#include <condition_variable>
#include <mutex>
#include <vector>

namespace Vornholt::Net {

/// Shared with the thread, which may be the last to hold a connection, and with it this worker.
struct SerializerWorker::Queue {
    std::mutex Mutex;
    std::condition_variable Changed;
    std::vector<std::function<void()>> Jobs;
    bool IsShutDown = false;

    void Run() {
        for (std::vector<std::function<void()>> jobs;; jobs.clear()) {
            {
                std::unique_lock lock(Mutex);
                Changed.wait(lock, [this] { return !Jobs.empty() || IsShutDown; });
                if (Jobs.empty()) return;
                jobs.swap(Jobs);
            }
            for (const auto& job : jobs) job();
        }
    }
};

SerializerWorker::SerializerWorker() : queue_(std::make_shared<Queue>()), thread_([queue = queue_] { queue->Run(); }) {}

SerializerWorker::~SerializerWorker() { Shutdown(); }

void SerializerWorker::Add(std::function<void()> job) {
    {
        const std::lock_guard lock(queue_->Mutex);
        if (!queue_->IsShutDown) {
            queue_->Jobs.push_back(std::move(job));
            queue_->Changed.notify_one();
            return;
        }
    }
    job();
}

void SerializerWorker::Shutdown() {
    {
        const std::lock_guard lock(queue_->Mutex);
        queue_->IsShutDown = true;
        queue_->Changed.notify_one();
    }
    if (!thread_.joinable()) return;
    if (thread_.get_id() == std::this_thread::get_id()) {
        thread_.detach();
    } else {
        thread_.join();
    }
}

}  // namespace Vornholt::Net
