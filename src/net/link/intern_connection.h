#pragma once

#include "net/link/connection.h"

namespace Vornholt::Net {

/// A link inside the process: a message written on one side is handed over as it is, without copy or encoding. Both
/// ends belong to one thread.
class InternConnection : public Connection {
public:
    /// Tests of matches set it: each message is encoded and decoded on the way, so that a field which would not reach a
    /// player online does not reach one in a local match either.
    static inline bool ThroughCodec = false;

    explicit InternConnection(LinkProtocol protocol) : protocol_(protocol) {}

    /// Pairs with the server that listens to the port; the host plays no part. When it returns, the server has
    /// accepted.
    void Connect(const std::string& host, int32_t port) override;
    /// The server's side.
    void Connect(const std::shared_ptr<InternConnection>& client);

    // There is nothing to encrypt and nobody in between.
    void StartSSLAuthenticateAsClient(std::shared_ptr<const Certificate> pinned) override;
    void StartSSLAuthenticateAsServer(std::shared_ptr<const Certificate> own) override;
    void BeginReceiveProxyString() override;

    void Write(std::shared_ptr<const Message> message) override;
    void Close() override;
    float PingMs() const override { return 0; }

private:
    const LinkProtocol protocol_;
    std::weak_ptr<InternConnection> remote_;
    bool isUp_ = false;  // not yet while the server accepts
};

/// The servers of this process, by port and protocol.
class InternServer {
public:
    using AcceptHandler = std::function<void(const std::shared_ptr<InternConnection>& client)>;

    /// Throws for a port that another server of the protocol holds; the same one may come again.
    static void RegisterServer(int32_t port, LinkProtocol protocol, const void* server, AcceptHandler onAccept);
    /// Does nothing for a port that this server does not hold.
    static void DeregisterServer(int32_t port, LinkProtocol protocol, const void* server);
};

}  // namespace Vornholt::Net
