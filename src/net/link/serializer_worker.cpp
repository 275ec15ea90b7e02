#include "net/link/serializer_worker.h"

namespace Vornholt::Net {

SerializerWorker& SerializerWorker::ForConnections() {
    // The thread ends with the process. The object stays, for connections that end even later.
    static struct Owner {
        SerializerWorker& Worker = *new SerializerWorker;
        ~Owner() { Worker.Shutdown(); }
    } owner;
    return owner.Worker;
}

void SerializerWorker::Add(std::function<void()> job) {
    {
        const std::lock_guard lock(mutex_);
        if (!isShutDown_) {
            jobs_.push_back(std::move(job));
            changed_.notify_one();
            return;
        }
    }
    job();
}

void SerializerWorker::Run() {
    for (std::vector<std::function<void()>> jobs;; jobs.clear()) {
        {
            std::unique_lock lock(mutex_);
            changed_.wait(lock, [this] { return !jobs_.empty() || isShutDown_; });
            if (jobs_.empty()) return;
            jobs.swap(jobs_);
        }
        for (const auto& job : jobs) job();
    }
}

void SerializerWorker::Shutdown() {
    {
        const std::lock_guard lock(mutex_);
        isShutDown_ = true;
        changed_.notify_one();
    }
    if (thread_.joinable()) thread_.join();
}

}  // namespace Vornholt::Net
