/*
 * Carries out GET requests with libcurl on one worker thread that all of them share. The
 * constructor of HttpRequest queues a Transfer in added_ and wakes the thread, which gives it a
 * curl handle, drives the handles together and has Finish record the outcome. Results are plain
 * fields: the thread writes them before it sets Done, and the request's methods read them only
 * after they have seen Done. An abort goes the other way, as a flag followed by a wake-up.
 */
#include "engine/services/http_request.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <thread>
#include <vector>

namespace Engine {

/// Shared with the worker, which alone writes the results, and before it sets `Done`.
struct HttpRequest::Transfer {
    // Set by the constructor before the transfer is queued; the queue's lock hands them over to
    // the thread.
    std::string Address;
    int TimeoutSeconds = 0;
    std::atomic<bool> Done = false, Aborted = false;
    std::atomic<float> Progress = 0;

    std::string Body, Error;
    long Status = 0;
    bool NetworkError = false;
};

/// One thread carries all requests, however fast or slowly the game's frames go by.
class HttpRequest::Worker {
public:
    static Worker& Instance() {
        static Worker worker;
        return worker;
    }

    void Add(std::shared_ptr<Transfer> transfer) {
        {
            std::lock_guard guard(lock_);
            added_.push_back(std::move(transfer));
        }
        // One of the few calls on a multi handle that curl allows from another thread.
        curl_multi_wakeup(multi_);
    }
    void Wake() { curl_multi_wakeup(multi_); }

private:
    struct Running {
        CURL* Handle;
        std::shared_ptr<Transfer> Of;
    };

    // The comma puts curl's global setup before the first handle. The thread is the last member,
    // so everything that Run uses exists when it starts.
    Worker() : multi_((curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init())), thread_([this] { Run(); }) {}

    ~Worker() {
        stopping_ = true;
        Wake();
        // After this, running_ belongs to the destroying thread, which ends what is left before
        // the multi handle goes.
        thread_.join();
        while (!running_.empty()) Finish(running_.back().Handle, CURLE_ABORTED_BY_CALLBACK);
        curl_multi_cleanup(multi_);
        curl_global_cleanup();
    }

    void Run() {
        while (!stopping_) {
            BeginAdded();
            // Backwards, because Finish erases the entry: only those already looked at move up.
            for (size_t i = running_.size(); i-- > 0;)
                if (running_[i].Of->Aborted) Finish(running_[i].Handle, CURLE_ABORTED_BY_CALLBACK);

            int count = 0;
            curl_multi_perform(multi_, &count);
            while (const CURLMsg* message = curl_multi_info_read(multi_, &count))
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            // Sleeps until a socket is ready, a timer of curl is due or a wake-up comes. A wake-up
            // sent before the call still counts, so a request queued after BeginAdded does not
            // wait out the minute.
            curl_multi_poll(multi_, nullptr, 0, 60'000, nullptr);
        }
    }

    void BeginAdded() {
        std::vector<std::shared_ptr<Transfer>> added;
        {
            std::lock_guard guard(lock_);
            // Swapped out, so that the lock is not held while handles are set up.
            added.swap(added_);
        }
        for (auto& transfer : added) {
            CURL* handle = curl_easy_init();
            curl_easy_setopt(handle, CURLOPT_URL, transfer->Address.c_str());
            // Other schemes that curl knows, such as file, are refused, for the address as for
            // redirects.
            curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
            curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
            curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
            curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
            curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
            // Keeps curl from using signals for timeouts, which does not go together with several
            // threads.
            curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
            // For curl 0 means no limit; negative numbers are treated the same.
            curl_easy_setopt(handle, CURLOPT_TIMEOUT, static_cast<long>(std::max(transfer->TimeoutSeconds, 0)));
            // Even a request without time limit ends when the server says nothing any more.
            constexpr long silentSeconds = 30;
            curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT, silentSeconds);
            curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
            curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, silentSeconds);
            // A bare pointer is enough: the entry in running_ keeps the transfer alive until the
            // handle is cleaned up, even if the HttpRequest is gone.
            curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
            curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Receive);
            curl_easy_setopt(handle, CURLOPT_XFERINFODATA, transfer.get());
            curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &ReportProgress);
            // Without this curl does not call the progress function.
            curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
            curl_multi_add_handle(multi_, handle);
            running_.push_back({handle, std::move(transfer)});
        }
    }

    // Takes handle and result by value, since removing the handle invalidates the message they
    // came from. A 404 is no network error: it sets Error to "HTTP status 404" and keeps the body.
    void Finish(CURL* handle, CURLcode result) {
        const auto running =
            std::find_if(running_.begin(), running_.end(), [=](const Running& r) { return r.Handle == handle; });
        Transfer& transfer = *running->Of;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &transfer.Status);
        transfer.NetworkError = result != CURLE_OK;
        if (transfer.NetworkError)
            transfer.Error = result == CURLE_ABORTED_BY_CALLBACK ? "Request aborted" : curl_easy_strerror(result);
        else if (transfer.Status >= 400)
            transfer.Error = "HTTP status " + std::to_string(transfer.Status);
        else
            transfer.Progress = 1;
        // Must follow the results: from here on the owner may read them from its own thread.
        transfer.Done = true;

        // A handle has to leave the multi handle before it is cleaned up.
        curl_multi_remove_handle(multi_, handle);
        curl_easy_cleanup(handle);
        running_.erase(running);
    }

    static size_t Receive(const char* data, size_t size, size_t count, void* transfer) {
        // Counted after unpacking: a small compressed answer may stand for gigabytes.
        constexpr size_t maxBodySize = 256 << 20;
        std::string& body = static_cast<Transfer*>(transfer)->Body;
        if (body.size() + size * count > maxBodySize) return 0;  // fails the transfer
        body.append(data, size * count);
        return size * count;
    }

    static int ReportProgress(void* transfer, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t) {
        // The total is 0 while the length is unknown; the check also avoids a division by zero.
        if (total > 0) static_cast<Transfer*>(transfer)->Progress = static_cast<float>(now) / static_cast<float>(total);
        return 0;
    }

    CURLM* const multi_;
    std::atomic<bool> stopping_ = false;
    std::mutex lock_;
    std::vector<std::shared_ptr<Transfer>> added_;
    std::vector<Running> running_;  // the thread's own
    std::thread thread_;
};

HttpRequest::HttpRequest(const std::string& address, int timeoutSeconds) : transfer_(std::make_shared<Transfer>()) {
    transfer_->Address = address;
    transfer_->TimeoutSeconds = timeoutSeconds;
    Worker::Instance().Add(transfer_);
}

// Does not wait for the thread, which holds its own share of the transfer.
HttpRequest::~HttpRequest() { Abort(); }

bool HttpRequest::IsDone() const { return transfer_->Done; }

float HttpRequest::Progress() const { return transfer_->Progress; }

void HttpRequest::Abort() {
    if (IsDone()) return;
    transfer_->Aborted = true;
    Worker::Instance().Wake();
}

bool HttpRequest::HasNetworkError() const { return IsDone() && transfer_->NetworkError; }

bool HttpRequest::HasHttpError() const { return IsDone() && transfer_->Status >= 400; }

std::string HttpRequest::Error() const { return IsDone() ? transfer_->Error : std::string(); }

// Until it is done the thread may still append to the body, so callers get an empty text.
// Afterwards the reference is good for as long as this request lives.
const std::string& HttpRequest::Body() const {
    static const std::string none;
    return IsDone() ? transfer_->Body : none;
}

}  // namespace Engine
