#pragma once

#include <memory>
#include <string>

#include "net/transport/failure.h"
#include "net/wire/message.h"

// What happens on a connection, whatever its transport. Each record is dispatched by its exact class.
namespace Vornholt::Net {

class Connection;

/// The header of an accepted connection that came through a proxy.
struct AWSProxyString {
    std::string Protocol;
    std::string ClientIP;
    int32_t ClientPort = 0;
    std::string ProxyIP;
    int32_t ProxyPort = 0;

    std::string ToString() const {
        return "AWSProxyString(protocol: " + Protocol + ", clientip: " + ClientIP + ":" + std::to_string(ClientPort) +
               " proxyip: " + ProxyIP + ":" + std::to_string(ProxyPort) + ")";
    }
};

struct ConnectionEventArgs {
    std::shared_ptr<Connection> Sender;

    explicit ConnectionEventArgs(std::shared_ptr<Connection> sender) : Sender(std::move(sender)) {}
    virtual ~ConnectionEventArgs() = default;
};

/// The connection is up; inside TLS only the handshake can follow yet.
struct ConnectionEstablishedEventArgs : ConnectionEventArgs {
    using ConnectionEventArgs::ConnectionEventArgs;
};

struct SSLStreamEstablishedEventArgs : ConnectionEventArgs {
    using ConnectionEventArgs::ConnectionEventArgs;
};

struct ConnectionEndedEventArgs : ConnectionEventArgs {
    Failure Exception;

    ConnectionEndedEventArgs(std::shared_ptr<Connection> sender, Failure exception)
        : ConnectionEventArgs(std::move(sender)), Exception(std::move(exception)) {}
};
/// The connection never came up.
struct ConnectionFailedEventArgs : ConnectionEndedEventArgs {
    using ConnectionEndedEventArgs::ConnectionEndedEventArgs;
};
/// An established connection ended: transport failure, end of the stream, idle time-out.
struct ConnectionLostEventArgs : ConnectionEndedEventArgs {
    using ConnectionEndedEventArgs::ConnectionEndedEventArgs;
};
/// The connection was closed because of anything else.
struct ConnectionExceptionEventArgs : ConnectionEndedEventArgs {
    using ConnectionEndedEventArgs::ConnectionEndedEventArgs;
};

struct ProxyStringEventArgs : ConnectionEventArgs {
    std::shared_ptr<const AWSProxyString> ProxyString;

    ProxyStringEventArgs(std::shared_ptr<Connection> sender, std::shared_ptr<const AWSProxyString> proxyString)
        : ConnectionEventArgs(std::move(sender)), ProxyString(std::move(proxyString)) {}
};

struct MessageEventArgs : ConnectionEventArgs {
    std::shared_ptr<const Net::Message> Message;

    MessageEventArgs(std::shared_ptr<Connection> sender, std::shared_ptr<const Net::Message> message)
        : ConnectionEventArgs(std::move(sender)), Message(std::move(message)) {}
};
struct MessageReceivedEventArgs : MessageEventArgs {
    using MessageEventArgs::MessageEventArgs;
};
/// The message has been written; whether it arrived nobody knows.
struct MessageSentEventArgs : MessageEventArgs {
    using MessageEventArgs::MessageEventArgs;
};

}  // namespace Vornholt::Net
