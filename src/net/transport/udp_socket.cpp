/*
 * Sends and receives UDP datagrams through asio and resolves host names. Receives, sends and
 * closing are posted to the socket's executor, where the handlers also read and set the closed
 * flag, which therefore needs no lock. Each handler holds a shared pointer to the socket, so it
 * lives until its pending work has completed. Errors reach the caller as a failure passed to the
 * completion.
 */
#include "net/transport/udp_socket.h"

#include <array>
#include <asio/dispatch.hpp>
#include <asio/ip/udp.hpp>
#include <asio/post.hpp>

#include "net/transport/io_threads.h"

namespace Vornholt::Net {

namespace {

using asio::ip::udp;
using Error = asio::error_code;

udp::endpoint FromEndPoint(const EndPoint& endPoint) {
    return {asio::ip::make_address(endPoint.Address), static_cast<uint16_t>(endPoint.Port)};
}
EndPoint ToEndPoint(const udp::endpoint& endPoint) { return {endPoint.address().to_string(), endPoint.port()}; }

class AsioUdpSocket final : public UdpSocket, public std::enable_shared_from_this<AsioUdpSocket> {
public:
    // Binds at once and throws if that fails. The address is read back from the socket, so a
    // requested port 0 becomes the port the system chose.
    explicit AsioUdpSocket(const EndPoint& local)
        : socket_(IoThreads::Next(), FromEndPoint(local)), local_(ToEndPoint(socket_.local_endpoint())) {}

    void BeginConnect(const std::string& host, int32_t port, ByteStream::Completion done) override {
        auto resolver = std::make_shared<udp::resolver>(socket_.get_executor());
        resolver->async_resolve(udp::v4(), host, std::to_string(port),
                                [self = shared_from_this(), resolver, done = std::move(done)](Error error, auto found) {
                                    // Connecting an asio socket that is closed would open it
                                    // again, hence the test for a close during the look-up.
                                    if (!error && !self->closed_) self->socket_.connect(*found.begin(), error);
                                    done(self->ToFailure(error));
                                });
    }

    void BeginReceive(ReceiveHandler done) override {
        asio::post(socket_.get_executor(), [self = shared_from_this(), done = std::move(done)]() mutable {
            self->socket_.async_receive_from(asio::buffer(self->buffer_), self->sender_,
                                             [self, done = std::move(done)](const Error& error, size_t size) {
                                                 // The span points into the socket's one buffer, so
                                                 // it holds only until the next receive overwrites
                                                 // it.
                                                 done(std::span(self->buffer_).first(size), ToEndPoint(self->sender_),
                                                      self->ToFailure(error));
                                             });
        });
    }

    void BeginSend(SharedBytes datagram, const EndPoint& receiver, ByteStream::Completion done) override {
        asio::post(socket_.get_executor(), [self = shared_from_this(), datagram = std::move(datagram), receiver, done] {
            Error error;
            // Without a receiver this relies on an earlier connect; otherwise the send reports an
            // error.
            if (receiver.Address.empty()) {
                self->socket_.send(asio::buffer(*datagram), 0, error);
            } else {
                self->socket_.send_to(asio::buffer(*datagram), FromEndPoint(receiver), 0, error);
            }
            done(self->ToFailure(error));
        });
    }

    void Close() override {
        asio::post(socket_.get_executor(), [self = shared_from_this()] {
            Error ignored;
            self->closed_ = true;
            self->socket_.close(ignored);
        });
    }

    EndPoint LocalEndPoint() const override { return local_; }

private:
    // Once closed, every result is of kind closed, whatever asio reported, so a receive cancelled
    // by the close is not mistaken for an I/O error.
    Failure ToFailure(const Error& error) const {
        if (closed_) return MakeFailure(FailureKind::Closed, "closed");
        return error ? MakeFailure(FailureKind::IO, error.message()) : nullptr;
    }

    udp::socket socket_;
    const EndPoint local_;
    // Larger than any UDP payload, so no datagram is cut.
    std::array<uint8_t, 65536> buffer_;
    udp::endpoint sender_;
    bool closed_ = false;
};

}  // namespace

std::string ResolveAddress(const std::string& host) {
    asio::io_context context;
    return udp::resolver(context).resolve(host, "").begin()->endpoint().address().to_string();
}

std::shared_ptr<UdpSocket> UdpSocket::Open(const EndPoint& local) { return std::make_shared<AsioUdpSocket>(local); }

}  // namespace Vornholt::Net
