#pragma once

#include <memory>
#include <string>

#include "engine/core/routine.h"

namespace Engine {

/// A GET request over http or https. It runs by itself; ask it now and then, or wait for it in a routine:
///
///     const auto request = std::make_shared<HttpRequest>("https://example.org/news.json", 5);
///     co_await request;
///     if (request->Succeeded()) Show(request->Body());
///
/// Ends with this object.
class HttpRequest : public Waitable {
public:
    /// Whole seconds for the entire request; 0 waits as long as data keeps coming.
    explicit HttpRequest(const std::string& address, int timeoutSeconds = 0);
    ~HttpRequest() override;
    HttpRequest(const HttpRequest&) = delete;
    HttpRequest& operator=(const HttpRequest&) = delete;

    bool IsDone() const;
    /// 0 to 1; stays at 0 while the server does not tell the length.
    float Progress() const;
    /// Makes it done, with a network error.
    void Abort();

    // Once it is done:
    bool Succeeded() const { return !HasNetworkError() && !HasHttpError(); }
    /// No answer, or not the whole of it.
    bool HasNetworkError() const;
    /// An answer with a status from 400 on.
    bool HasHttpError() const;
    /// Empty without an error.
    std::string Error() const;
    const std::string& Body() const;

    bool KeepWaiting() override { return !IsDone(); }

private:
    struct Transfer;
    class Worker;
    std::shared_ptr<Transfer> transfer_;
};

}  // namespace Engine
