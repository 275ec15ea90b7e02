#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Engine {

/// Answers GET requests with one page each, on the thread that polls it. Enough for a status page, not for more.
class HttpListener {
public:
    struct Request {
        std::string Path;   // "/status"
        std::string Query;  // "filter=error"; as sent
    };

    /// Listens on all addresses of the machine; port 0 lets the system choose. Throws when the port is taken.
    explicit HttpListener(uint16_t port);
    ~HttpListener();

    uint16_t Port() const;
    /// Answers one waiting request with what `answer` makes of it, a page in UTF-8. False when there is none. A failure
    /// of `answer` is told to the browser and passed on.
    bool Poll(const std::function<std::string(const Request&)>& answer);

private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace Engine
