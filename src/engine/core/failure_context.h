#pragma once

#include <string_view>
#include <utility>

namespace Engine {

/// While it lives, the barriers of this thread log their failures with its text:
///     const FailureContext context("exception in simulation tick");
class FailureContext {
public:
    explicit FailureContext(std::string_view text) : outer_(std::exchange(current_, text)) {}
    ~FailureContext() { current_ = outer_; }
    FailureContext(const FailureContext&) = delete;

    static std::string_view Current() { return current_; }

private:
    static inline thread_local std::string_view current_;
    const std::string_view outer_;
};

}  // namespace Engine
