/*
 * Runs TCP connections, with TLS on request, and a listener that hands over the accepted ones, all
 * on Asio completions. A connection's state belongs to its I/O thread: reading, closing and the
 * handshake are dispatched there, while `BeginWrite` can be called from elsewhere because it only
 * queues under a mutex. `WriteNext` and `OnWritten` then take turns until the queue is empty.
 * Whatever closes a stream first leaves its reason in `closed_`, and operations that end
 * afterwards report that reason. The shared pointers captured by the completions keep stream and
 * listener alive until the last one has run.
 */
#include "net/transport/tcp_stream.h"

#include <asio/connect.hpp>
#include <asio/dispatch.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/ssl/stream.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <atomic>
#include <deque>
#include <mutex>
#include <optional>

#include "net/transport/io_threads.h"
#include "net/transport/network_listener.h"

namespace Vornholt::Net {

namespace {

using asio::ip::tcp;
using Error = asio::error_code;

EndPoint ToEndPoint(const tcp::endpoint& endPoint) { return {endPoint.address().to_string(), endPoint.port()}; }

class AsioTcpStream final : public TcpStream, public std::enable_shared_from_this<AsioTcpStream> {
public:
    explicit AsioTcpStream(tcp::socket socket) : socket_(std::move(socket)), farewell_(socket_.get_executor()) {}

    void Connect(const std::string& host, int32_t port, Completion done) {
        auto resolver = std::make_shared<tcp::resolver>(socket_.get_executor());
        resolver->async_resolve(
            host, std::to_string(port),
            [self = shared_from_this(), resolver, done = std::move(done)](const Error& error, auto addresses) {
                // Closing the socket does not stop the resolver, so a `Close` during the lookup
                // shows only in `closed_`. Without this check `async_connect` would open the
                // closed socket again.
                if (error || self->closed_) return done(self->StepFailure("OnDnsGetHost failed", error));
                asio::async_connect(self->socket_, addresses, [self, done](const Error& error, const tcp::endpoint&) {
                    if (error || self->closed_) return done(self->StepFailure("OnConnected failed", error));
                    Error ignored;
                    self->socket_.set_option(asio::socket_base::keep_alive(true), ignored);
                    self->Open();
                    done(nullptr);
                });
            });
    }

    /// Takes the addresses and sends small writes at once.
    void Open() {
        Error ignored;
        socket_.set_option(tcp::no_delay(true), ignored);
        local_ = ToEndPoint(socket_.local_endpoint(ignored));
        remote_ = ToEndPoint(socket_.remote_endpoint(ignored));
        isOpen_ = true;
    }

    // From here on reads and writes go through `tls_`, so start them only after `done`, and leave
    // no plain read pending that could swallow bytes of the handshake.
    void Authenticate(TlsSide side, std::shared_ptr<const Certificate> certificate, Completion done) override {
        asio::dispatch(socket_.get_executor(), [self = shared_from_this(), side, certificate = std::move(certificate),
                                                done = std::move(done)] {
            self->certificate_ = certificate;
            self->tls_.emplace(self->socket_, certificate->NewSession(side));
            self->tls_->async_handshake(
                side == TlsSide::Client ? asio::ssl::stream_base::client : asio::ssl::stream_base::server,
                [self, done](const Error& error) { done(self->ToFailure(error, FailureKind::Other)); });
        });
    }

    // `buffer` stays the caller's and must live until `done` has run. It may be filled only in
    // part. The end of the stream arrives as size 0 without a failure.
    void BeginRead(std::span<uint8_t> buffer, ReadCompletion done) override {
        asio::dispatch(socket_.get_executor(), [self = shared_from_this(), buffer, done = std::move(done)]() mutable {
            if (self->closed_) return self->Later([self, done] { done(0, self->closed_); });
            auto completed = [self, done = std::move(done)](const Error& error, size_t size) {
                // A TLS peer that drops the connection without its closing message counts as ended
                // too.
                const bool ended = error == asio::error::eof || error == asio::ssl::error::stream_truncated;
                done(size, ended ? self->closed_ : self->ToFailure(error));
            };
            const asio::mutable_buffer target(buffer.data(), buffer.size());
            if (self->tls_) {
                self->tls_->async_read_some(target, std::move(completed));
            } else {
                self->socket_.async_read_some(target, std::move(completed));
            }
        });
    }

    void BeginWrite(SharedBytes bytes, Completion done) override {
        const std::lock_guard lock(mutex_);
        // Looks at what was queued before this write, so one message of any size passes on an idle
        // stream. The write that finds the limit exceeded is queued all the same: its `Done` then
        // gets the reason for closing, like those of the others waiting.
        if (unsent_ > MaxUnsentBytes) {
            Later([self = shared_from_this()] {
                self->CloseWith(MakeFailure(FailureKind::IO, "the peer does not read what it is sent"));
            });
        }
        wasWritten_ = true;
        unsent_ += bytes->size();
        waiting_.push_back({std::move(bytes), std::move(done)});
        // `writing_` is true while a `WriteNext` is posted or a batch is on its way, so only the
        // first write starts the chain. Two chains would share `sending_` and mix their bytes.
        if (!std::exchange(writing_, true)) Later([self = shared_from_this()] { self->WriteNext(); });
    }

    void Close() override {
        asio::dispatch(socket_.get_executor(), [self = shared_from_this()] { self->SayGoodbye(); });
    }

    const EndPoint& LocalEndPoint() const override { return local_; }
    const EndPoint& RemoteEndPoint() const override { return remote_; }

private:
    struct PendingWrite {
        SharedBytes Data;
        Completion Done;
    };

    template <class T>
    void Later(T call) {
        asio::post(socket_.get_executor(), std::move(call));
    }

    /// Sends what has gathered while the last write was on its way, many small frames in one go.
    void WriteNext() {
        // With 100 writes waiting, one batch takes 64 and the next 36.
        constexpr size_t mostAtOnce = 64;
        {
            const std::lock_guard lock(mutex_);
            while (!waiting_.empty() && sending_.size() < mostAtOnce) {
                sending_.push_back(std::move(waiting_.front()));
                waiting_.pop_front();
            }
            // Becomes false under the same lock that found the queue empty, so a `BeginWrite`
            // right after it starts a new chain and its bytes are not left lying.
            writing_ = !sending_.empty();
        }
        if (sending_.empty()) return;
        // Nothing is sent any more, but each waiting write still gets its `Done`. Posting keeps
        // `OnWritten` and `WriteNext` from calling each other ever deeper, one level for every
        // batch.
        if (closed_) return Later([self = shared_from_this()] { self->OnWritten({}); });

        buffers_.clear();
        for (const PendingWrite& write : sending_) buffers_.push_back(asio::buffer(*write.Data));
        auto completed = [self = shared_from_this()](const Error& error, size_t) { self->OnWritten(error); };
        if (tls_) {
            asio::async_write(*tls_, std::span(buffers_), std::move(completed));
        } else {
            asio::async_write(socket_, std::span(buffers_), std::move(completed));
        }
    }

    void OnWritten(const Error& error) {
        if (error && !closed_) CloseWith(ToFailure(error));  // what waits behind it could only follow a torn frame
        size_t size = 0;
        for (const PendingWrite& write : sending_) {
            size += write.Data->size();
            // Called without the lock, and `BeginWrite` does not touch `sending_`, so a `Done` may
            // start the next write.
            write.Done(closed_);
        }
        sending_.clear();
        {
            const std::lock_guard lock(mutex_);
            unsent_ -= size;
        }
        WriteNext();
    }

    /// The system throws away what it has not yet delivered when a closed socket receives anything more. So at first
    /// only our half of the connection ends, and the socket closes when the peer has ended its own. A stranger who was
    /// told nothing does not keep it that long.
    void SayGoodbye() {
        if (closed_ || !isOpen_ || !wasWritten_) return CloseWith(MakeFailure(FailureKind::Closed, "closed"));
        closed_ = MakeFailure(FailureKind::Closed, "closed");
        Error error;
        // Ends the pending operations. As `closed_` is already set, they report `Closed` and not
        // an aborted operation. `SkipRest` must come after this, or its read would be cancelled
        // too.
        socket_.cancel(error);
        socket_.shutdown(tcp::socket::shutdown_send, error);
        farewell_.expires_after(std::chrono::seconds(10));
        // Runs after ten seconds or as soon as `SkipRest` cancels the timer, and closes the socket
        // in both cases, so the error does not matter.
        farewell_.async_wait([self = shared_from_this()](const Error&) {
            Error ignored;
            self->socket_.close(ignored);
        });
        unwanted_.resize(4096);
        SkipRest();
    }

    void SkipRest() {
        socket_.async_read_some(asio::buffer(unwanted_), [self = shared_from_this()](const Error& error, size_t) {
            error ? void(self->farewell_.cancel()) : self->SkipRest();
        });
    }

    void CloseWith(Failure reason) {
        if (closed_) return;
        closed_ = std::move(reason);
        Error ignored;
        socket_.close(ignored);
    }

    // `closed_` goes first, since closing makes pending operations fail with errors that would
    // hide the actual reason.
    Failure ToFailure(const Error& error, FailureKind kind = FailureKind::IO) const {
        if (closed_) return closed_;
        return error ? MakeFailure(kind, error.message()) : nullptr;
    }
    Failure StepFailure(const char* step, const Error& error) const {
        return closed_ ? closed_ : MakeFailure(FailureKind::General, step, ToFailure(error));
    }

    // On the I/O thread only, but for what `Open` writes before anybody else knows the stream.
    tcp::socket socket_;
    std::optional<asio::ssl::stream<tcp::socket&>> tls_;
    std::shared_ptr<const Certificate> certificate_;
    Failure closed_;  // why it was closed; null while open
    std::vector<PendingWrite> sending_;
    std::vector<asio::const_buffer> buffers_;
    EndPoint local_, remote_;
    bool isOpen_ = false;
    std::atomic<bool> wasWritten_ = false;
    asio::steady_timer farewell_;
    Bytes unwanted_;

    std::mutex mutex_;  // guards the following
    std::deque<PendingWrite> waiting_;
    size_t unsent_ = 0;
    bool writing_ = false;
};

}  // namespace

// Returns before the connection stands, so the stream can be closed while `done` is still pending;
// `done` then gets that failure.
std::shared_ptr<TcpStream> TcpStream::Connect(const std::string& host, int32_t port, Completion done) {
    auto stream = std::make_shared<AsioTcpStream>(tcp::socket(IoThreads::Next()));
    stream->Connect(host, port, std::move(done));
    return stream;
}

/// Stopping must free the port before it returns, so the listening thread and the stopping one take a lock.
struct NetworkListener::Listening : std::enable_shared_from_this<Listening> {
    Listening(asio::io_context& context, const EndPoint& localEndPoint, AcceptHandler onAccept)
        : Acceptor(context, tcp::endpoint(asio::ip::make_address(localEndPoint.Address),
                                          static_cast<uint16_t>(localEndPoint.Port))),
          Pause(context),
          OnAccept(std::move(onAccept)) {}

    void Accept() {
        // `Stop` closes the acceptor under the same lock, so it cannot come between the check and
        // the new accept. After a stop the pending accept fails, waits out the pause, returns here
        // and lets go of this object.
        const std::lock_guard lock(Mutex);
        if (!Acceptor.is_open()) return;
        Acceptor.async_accept(IoThreads::Next(), [self = shared_from_this()](const Error& error, tcp::socket socket) {
            if (!error) {
                auto client = std::make_shared<AsioTcpStream>(std::move(socket));
                client->Open();
                self->OnAccept(std::move(client));
                return self->Accept();
            }
            // One client that left too soon, or no more handles for now: others must still get in.
            self->Pause.expires_after(std::chrono::milliseconds(50));
            self->Pause.async_wait([self](const Error&) { self->Accept(); });
        });
    }

    std::mutex Mutex;
    tcp::acceptor Acceptor;
    asio::steady_timer Pause;
    const AcceptHandler OnAccept;
};

NetworkListener::~NetworkListener() { Stop(); }

void NetworkListener::Start(const EndPoint& localEndPoint, AcceptHandler onAccept) {
    if (listening_) throw NetworkException(FailureKind::InvalidOperation, "already listening");
    // The constructor opens, binds and listens, and throws when one of these fails. `listening_`
    // then stays null and `Start` can be tried again.
    listening_ = std::make_shared<Listening>(IoThreads::Next(), localEndPoint, std::move(onAccept));
    listening_->Accept();
}

void NetworkListener::Stop() {
    if (!listening_) return;
    {
        const std::lock_guard lock(listening_->Mutex);
        Error ignored;
        listening_->Acceptor.close(ignored);
    }
    listening_ = nullptr;
}

EndPoint NetworkListener::LocalEndPoint() const {
    return listening_ ? ToEndPoint(listening_->Acceptor.local_endpoint()) : EndPoint();
}

}  // namespace Vornholt::Net
