#pragma once

#include <exception>
#include <stdexcept>
#include <string>

namespace Vornholt::Net {

enum class FailureKind {
    Closed,            // this side had already closed the socket or stream
    IO,                // a read or write failed, or the peer ended the stream
    TimeOut,           // the connection's connect or idle time-out elapsed
    InvalidOperation,  // called in a state that forbids it
    MissingArgument,   // a required argument was null
    General,           // names the failed step, with the platform's failure inside
    Other,             // anything else: decoding, authentication, failures of event handlers
};

/// Why an operation or a connection failed; null where nothing failed. Network operations report it, they never throw
/// it at their caller.
using Failure = std::exception_ptr;

class NetworkException : public std::runtime_error {
public:
    NetworkException(FailureKind kind, const std::string& text, Failure inner = nullptr)
        : std::runtime_error(text), Kind(kind), Inner(std::move(inner)) {}

    const FailureKind Kind;
    const Failure Inner;
};

Failure MakeFailure(FailureKind kind, const std::string& text, Failure inner = nullptr);
/// `Other` for every exception that is no `NetworkException`.
FailureKind KindOf(const Failure& failure);
/// The failure's own text; empty for none.
std::string TextOf(const Failure& failure);
/// Type and text of the failure and of those inside it, for logs and session dumps.
std::string FullTextOf(const Failure& failure);

}  // namespace Vornholt::Net
