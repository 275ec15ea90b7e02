#include "net/transport/datagram_transport.h"

#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <algorithm>
#include <asio/io_context.hpp>
#include <asio/ip/udp.hpp>
#include <cstring>
#include <deque>
#include <limits>
#include <list>
#include <stdexcept>

#include "engine/core/time.h"

namespace Vornholt::Net {

namespace {

using asio::ip::udp;

// Seconds, but for the counts.
constexpr double acknowledgeDelay = 0.033;
constexpr double connectInterval = 1;
constexpr double silenceLimit = 5;
constexpr double pingInterval = 1;
constexpr double longestResendInterval = 2;
/// What an acknowledgement takes beyond the round trip: its delay, and the polling of both sides.
constexpr double pollingAllowance = 0.1;
constexpr size_t mostConnections = 64;
constexpr int mostChallengesPerPoll = 100;
/// Messages on their way at once. A match sends each player some 330 short ones a second, and one that was lost holds
/// up the others for two or three round trips.
constexpr uint32_t window = 1024;
/// Their bytes. The receiver keeps no more of what arrives before its turn, whatever a peer sends.
constexpr size_t mostBytesOnTheirWay = 64 * DatagramTransport::MaxMessageSize;
constexpr uint32_t acknowledgedSingly = 64;  // a bit each
constexpr int mostPacketsPerPoll = 2048;

/// Every packet begins with its kind and the key of its connection, which only the two sides know.
enum class Packet : uint8_t {
    Hello,      // client: a new key; as long as the answer, so that nobody can use us to multiply a flood
    Challenge,  // server: a cookie that proves the client's address; the server remembers nothing yet
    Answer,     // client: the cookie
    Accepted,   // server
    Message,    // number, the first number that has not been received, 64 bits for those behind it, payload
    Received,   // where the bits begin, and the rest of that without payload
    Ping,       // time of the sender
    Pong,       // the same time
    Bye,
};

struct Header {
    Packet Kind;
    uint64_t Key;
};

/// Writes and reads numbers as this machine holds them; every machine we run on is little-endian.
class PacketBuffer {
public:
    PacketBuffer() = default;
    explicit PacketBuffer(Packet kind, uint64_t key) {
        Put(kind);
        Put(key);
    }

    template <class T>
    void Put(T value) {
        std::memcpy(bytes_ + size_, &value, sizeof value);
        size_ += sizeof value;
    }
    void Put(std::span<const uint8_t> payload) {
        std::copy(payload.begin(), payload.end(), bytes_ + size_);
        size_ += payload.size();
    }

    std::span<const uint8_t> Data() const { return {bytes_, size_}; }

private:
    uint8_t bytes_[512];
    size_t size_ = 0;
};

/// Reads what `PacketBuffer` wrote; a packet that ends too soon reads as false and zeros.
class PacketReader {
public:
    explicit PacketReader(std::span<const uint8_t> data) : rest_(data) {}

    template <class T>
    bool Get(T& value) {
        value = {};
        if (rest_.size() < sizeof value) return false;
        std::memcpy(&value, rest_.data(), sizeof value);
        rest_ = rest_.subspan(sizeof value);
        return true;
    }
    std::span<const uint8_t> Rest() const { return rest_; }

private:
    std::span<const uint8_t> rest_;
};

uint64_t RandomKey() {
    uint64_t key = 0;
    if (RAND_bytes(reinterpret_cast<uint8_t*>(&key), sizeof key) != 1) throw std::runtime_error("no random numbers");
    return key;
}

}  // namespace

const char* NameOf(DatagramError error) {
    switch (error) {
        case DatagramError::Ok:
            return "Ok";
        case DatagramError::WrongHost:
            return "WrongHost";
        case DatagramError::WrongConnection:
            return "WrongConnection";
        case DatagramError::NoResources:
            return "NoResources";
        case DatagramError::MessageTooLong:
            return "MessageTooLong";
        case DatagramError::Timeout:
            return "Timeout";
    }
    return "Unknown";
}

class DatagramTransport::Connection {
public:
    enum class State { Greeting, Answering, Connected };

    Connection(int32_t id, uint64_t key, udp::endpoint remote, State state, double now)
        : Id(id), Key(key), Remote(std::move(remote)), Stage(state), lastHeard_(now) {}

    bool IsSilent(double now) const { return now - lastHeard_ >= silenceLimit; }
    void Hear(double now) { lastHeard_ = now; }

    bool WasSpokenTo() const { return firstOutgoing_ > 0 || !outgoing_.empty(); }
    bool HasRoom() const { return outgoing_.size() < window; }
    void Queue(std::span<const uint8_t> message) { outgoing_.push_back({{message.begin(), message.end()}}); }

    /// Sends what is due now: new messages, lost ones, acknowledgements, pings, the steps of the handshake.
    template <class Send>
    void SendDue(double now, const Send& send) {
        if (Stage != State::Connected) {
            if (now < nextAttempt_) return;
            nextAttempt_ = now + connectInterval;
            PacketBuffer packet(Stage == State::Greeting ? Packet::Hello : Packet::Answer, Key);
            packet.Put(Cookie);
            return send(packet.Data());
        }
        size_t bytes = 0;
        for (size_t i = 0; i < outgoing_.size() && bytes < mostBytesOnTheirWay; ++i) {
            Outgoing& message = outgoing_[i];
            bytes += message.Data.size();
            if (message.Received || now < message.ResendAt) continue;
            // All messages behind a lost one wait for it, so the first attempts follow each other without backing off.
            const int backOff = 1 << std::max(message.Attempts - 2, 0);
            const double interval = (RoundTrip.value_or(0.1) * 1.5 + pollingAllowance) * backOff;
            message.ResendAt = now + std::min(interval, longestResendInterval);
            message.Attempts = std::min(message.Attempts + 1, 5);
            message.LastPacket = ++packets_;
            send(Numbered(Packet::Message, firstOutgoing_ + static_cast<uint32_t>(i), message.Data).Data());
        }
        if (now >= acknowledgeAt_) send(Acknowledgement().Data());
        if (now >= nextPing_) {
            nextPing_ = now + pingInterval;
            PacketBuffer packet(Packet::Ping, Key);
            packet.Put(now);
            send(packet.Data());
        }
    }

    /// Takes what the peer says it has received, and hands on the messages that are next in order.
    template <class Deliver>
    void OnNumbered(PacketReader packet, bool hasPayload, double now, const Deliver& deliver) {
        uint32_t number, next;
        uint64_t beyond;
        if (!packet.Get(number) || !packet.Get(next) || !packet.Get(beyond)) return;
        OnReceivedByPeer(next, hasPayload ? next : std::max(next, number), beyond);
        if (!hasPayload || IsPaused) return;

        const bool isNext = number == nextIncoming_;
        // A gap is reported at once, so that the peer can fill it before its time-out.
        acknowledgeAt_ = std::min(acknowledgeAt_, isNext && early_.empty() ? now + acknowledgeDelay : now);
        if (number < nextIncoming_ || number - nextIncoming_ >= window) return;
        if (!isNext && earlyBytes_ >= mostBytesOnTheirWay) return;
        if (early_.try_emplace(number, packet.Rest().begin(), packet.Rest().end()).second) {
            earlyBytes_ += packet.Rest().size();
        }
        for (auto first = early_.begin(); first != early_.end() && first->first == nextIncoming_; ++nextIncoming_) {
            earlyBytes_ -= first->second.size();
            deliver(std::move(first->second));
            first = early_.erase(first);
        }
    }

    const int32_t Id;
    const uint64_t Key;
    const udp::endpoint Remote;
    State Stage;
    bool IsPaused = false;
    uint64_t Cookie = 0;
    std::optional<double> RoundTrip;

private:
    struct Outgoing {
        std::vector<uint8_t> Data;
        double ResendAt = 0;
        int Attempts = 0;
        uint64_t LastPacket = 0;  // that carried it
        bool Received = false;
    };

    /// An acknowledgement without payload says with its number where its bits begin. When these do not reach from the
    /// first missing message to the latest one, they tell of the latest: earlier ones told of the others.
    PacketBuffer Acknowledgement() {
        const uint32_t latest = early_.empty() ? nextIncoming_ : early_.rbegin()->first;
        return Numbered(Packet::Received, std::max(latest, nextIncoming_ + acknowledgedSingly) - acknowledgedSingly,
                        {});
    }

    PacketBuffer Numbered(Packet kind, uint32_t number, std::span<const uint8_t> payload) {
        const uint32_t before = kind == Packet::Received ? number : nextIncoming_;
        uint64_t beyond = 0;
        for (auto early = early_.upper_bound(before); early != early_.end(); ++early) {
            if (early->first - before > acknowledgedSingly) break;
            beyond |= uint64_t{1} << (early->first - before - 1);
        }
        PacketBuffer packet(kind, Key);
        packet.Put(number);
        packet.Put(nextIncoming_);
        packet.Put(beyond);
        packet.Put(payload);
        acknowledgeAt_ = std::numeric_limits<double>::infinity();
        return packet;
    }

    /// The peer has everything before `next`, and of what follows `before` the messages whose bits are set.
    void OnReceivedByPeer(uint32_t next, uint32_t before, uint64_t beyond) {
        for (; !outgoing_.empty() && firstOutgoing_ < next; ++firstOutgoing_) {
            OnArrival(outgoing_.front());
            outgoing_.pop_front();
        }
        for (uint32_t i = 0; i < acknowledgedSingly; ++i) {
            const uint32_t index = before + 1 + i - firstOutgoing_;
            if (beyond >> i & 1 && index < outgoing_.size()) OnArrival(outgoing_[index]);
        }
        for (Outgoing& message : outgoing_) {
            if (message.LastPacket + 3 <= latestArrival_) message.ResendAt = 0;  // lost rather than late
        }
    }
    void OnArrival(Outgoing& message) {
        message.Received = true;
        // Of several packets nobody knows which one has arrived.
        if (message.Attempts == 1) latestArrival_ = std::max(latestArrival_, message.LastPacket);
    }

    std::deque<Outgoing> outgoing_;
    uint32_t firstOutgoing_ = 0;
    uint64_t packets_ = 0, latestArrival_ = 0;  // sent, and the last of them that has certainly arrived
    uint32_t nextIncoming_ = 0;
    std::map<uint32_t, std::vector<uint8_t>> early_;  // arrived before their turn
    size_t earlyBytes_ = 0;
    double acknowledgeAt_ = std::numeric_limits<double>::infinity();
    double lastHeard_;
    double nextPing_ = 0;
    double nextAttempt_ = 0;
};

class DatagramTransport::Host {
public:
    Host(int32_t id, const EndPoint& local, int32_t& lastId)
        : id_(id), lastId_(lastId), secret_(RandomKey()), socket_(context_, ToAddress(local)) {
        asio::error_code ignored;
        socket_.set_option(asio::socket_base::receive_buffer_size(1 << 20), ignored);
        socket_.non_blocking(true);
    }

    static udp::endpoint ToAddress(const EndPoint& endPoint) {
        return {asio::ip::make_address(endPoint.Address), static_cast<uint16_t>(endPoint.Port)};
    }
    udp::endpoint Local() const { return socket_.local_endpoint(); }

    int32_t Connect(const EndPoint& remote, double now) {
        connections_.emplace_back(++lastId_, RandomKey(), ToAddress(remote), Connection::State::Greeting, now);
        SendDue(connections_.back(), now);
        return lastId_;
    }

    Connection* Find(int32_t connectionId) {
        const auto found = std::find_if(connections_.begin(), connections_.end(),
                                        [&](const Connection& connection) { return connection.Id == connectionId; });
        return found == connections_.end() ? nullptr : &*found;
    }

    void Disconnect(const Connection& connection) {
        // Nobody repeats the farewell: three copies make it likely to arrive, else the peer waits for its time-out.
        for (int copy = 0; copy < 3; ++copy) Send(connection.Remote, PacketBuffer(Packet::Bye, connection.Key).Data());
        Remove(connection);
    }

    void SendDue(Connection& connection, double now) {
        connection.SendDue(now, [&](std::span<const uint8_t> packet) { Send(connection.Remote, packet); });
    }

    void Poll(double now, std::vector<DatagramEvent>& events) {
        challengesLeft_ = mostChallengesPerPoll;
        uint8_t buffer[1024];
        udp::endpoint sender;
        for (int packets = 0; packets < mostPacketsPerPoll; ++packets) {
            asio::error_code error;
            const size_t size = socket_.receive_from(asio::buffer(buffer), sender, 0, error);
            if (error == asio::error::would_block) break;
            if (!error) OnPacket(std::span(buffer, size), sender, now, events);
        }
        for (auto next = connections_.begin(); next != connections_.end();) {
            Connection& connection = *next++;
            if (connection.IsSilent(now)) {
                events.push_back({DatagramEvent::Kind::Disconnect, id_, connection.Id, DatagramError::Timeout, {}});
                Remove(connection);
            } else {
                SendDue(connection, now);
            }
        }
    }

private:
    void OnPacket(std::span<const uint8_t> data, const udp::endpoint& sender, double now,
                  std::vector<DatagramEvent>& events) {
        PacketReader packet(data);
        Packet kind;
        uint64_t key, cookie;
        if (!packet.Get(kind) || !packet.Get(key)) return;

        const auto found = std::find_if(connections_.begin(), connections_.end(), [&](const Connection& connection) {
            return connection.Key == key && connection.Remote == sender;
        });
        if (found == connections_.end()) return OnStranger(kind, key, packet, sender, now, events);

        Connection& connection = *found;
        const auto report = [&](DatagramEvent::Kind type, std::vector<uint8_t> message = {}) {
            events.push_back({type, id_, connection.Id, DatagramError::Ok, std::move(message)});
        };
        connection.Hear(now);
        if (kind == Packet::Bye) {
            report(DatagramEvent::Kind::Disconnect);
            return Remove(connection);
        }
        if (kind == Packet::Challenge) {
            if (connection.Stage != Connection::State::Greeting || !packet.Get(cookie)) return;  // came twice
            connection.Cookie = cookie;
            connection.Stage = Connection::State::Answering;
            return SendCookie(Packet::Answer, key, cookie, sender);
        }
        if (kind == Packet::Answer) return Send(sender, PacketBuffer(Packet::Accepted, key).Data());  // ours was lost
        if (connection.Stage == Connection::State::Greeting) return;
        if (connection.Stage == Connection::State::Answering) {
            // Whatever else a server sends says that it has accepted us.
            connection.Stage = Connection::State::Connected;
            report(DatagramEvent::Kind::Connect);
        }
        double sent;
        if (kind == Packet::Message || kind == Packet::Received) {
            connection.OnNumbered(packet, kind == Packet::Message, now, [&](std::vector<uint8_t> message) {
                report(DatagramEvent::Kind::Data, std::move(message));
            });
        } else if (kind == Packet::Ping && packet.Get(sent)) {
            PacketBuffer pong(Packet::Pong, key);
            pong.Put(sent);
            Send(sender, pong.Data());
        } else if (kind == Packet::Pong && packet.Get(sent) && sent <= now && now - sent < silenceLimit) {
            connection.RoundTrip = now - sent;
        }
    }

    void OnStranger(Packet kind, uint64_t key, PacketReader packet, const udp::endpoint& sender, double now,
                    std::vector<DatagramEvent>& events) {
        uint64_t cookie;
        if (kind == Packet::Hello && packet.Get(cookie)) {
            if (challengesLeft_-- <= 0) return;  // a flood; an honest client asks again
            SendCookie(Packet::Challenge, key, CookieFor(sender, key), sender);
        } else if (kind == Packet::Answer && packet.Get(cookie) && cookie == CookieFor(sender, key)) {
            const auto giveWay = [&](const Connection& former) {
                events.push_back({DatagramEvent::Kind::Disconnect, id_, former.Id, DatagramError::Ok, {}});
                Disconnect(former);
            };
            // The peer has begun anew, or tries to take all places with one socket.
            const auto former = std::ranges::find(connections_, sender, &Connection::Remote);
            if (former != connections_.end()) giveWay(*former);
            if (connections_.size() >= mostConnections) {
                const Connection* stranger = OldestStranger();
                if (!stranger) return;
                giveWay(*stranger);
            }
            connections_.emplace_back(++lastId_, key, sender, Connection::State::Connected, now);
            events.push_back({DatagramEvent::Kind::Connect, id_, lastId_, DatagramError::Ok, {}});
            Send(sender, PacketBuffer(Packet::Accepted, key).Data());
        } else if (kind == Packet::Message || kind == Packet::Ping) {
            Send(sender, PacketBuffer(Packet::Bye, key).Data());  // a peer that missed our farewell
        }
    }

    /// The oldest connection to which the owner has never sent anything, of the address that has most such; or none.
    const Connection* OldestStranger() const {
        std::map<asio::ip::address, std::vector<const Connection*>> strangers;
        for (const Connection& connection : connections_) {
            if (!connection.WasSpokenTo()) strangers[connection.Remote.address()].push_back(&connection);
        }
        const auto busiest =
            std::ranges::max_element(strangers, {}, [](const auto& address) { return address.second.size(); });
        return busiest == strangers.end() ? nullptr : busiest->second.front();
    }

    uint64_t CookieFor(const udp::endpoint& sender, uint64_t key) const {
        uint8_t input[sizeof(sockaddr_in6) + sizeof key] = {};
        const size_t size = std::min(sender.size(), sizeof(sockaddr_in6));
        std::memcpy(input, sender.data(), size);
        std::memcpy(input + size, &key, sizeof key);
        uint8_t digest[EVP_MAX_MD_SIZE];
        HMAC(EVP_sha256(), &secret_, sizeof secret_, input, size + sizeof key, digest, nullptr);
        uint64_t cookie;
        std::memcpy(&cookie, digest, sizeof cookie);
        return cookie;
    }

    void SendCookie(Packet kind, uint64_t key, uint64_t cookie, const udp::endpoint& receiver) {
        PacketBuffer packet(kind, key);
        packet.Put(cookie);
        Send(receiver, packet.Data());
    }

    /// A packet that the system does not take is a lost packet.
    void Send(const udp::endpoint& receiver, std::span<const uint8_t> packet) {
        asio::error_code ignored;
        socket_.send_to(asio::buffer(packet.data(), packet.size()), receiver, 0, ignored);
    }

    void Remove(const Connection& connection) {
        connections_.remove_if([&](const Connection& other) { return &other == &connection; });
    }

    const int32_t id_;
    int32_t& lastId_;
    const uint64_t secret_;
    asio::io_context context_;  // never run: the socket does not block and is polled
    udp::socket socket_;
    std::list<Connection> connections_;  // the oldest first
    int challengesLeft_ = 0;
};

DatagramTransport::DatagramTransport() = default;
DatagramTransport::~DatagramTransport() = default;

int32_t DatagramTransport::AddHost(const EndPoint& local) {
    const int32_t id = ++lastId_;
    hosts_.emplace(id, std::make_unique<Host>(id, local, lastId_));
    return id;
}

void DatagramTransport::RemoveHost(int32_t hostId) { hosts_.erase(hostId); }

EndPoint DatagramTransport::LocalEndPoint(int32_t hostId) const {
    const udp::endpoint local = hosts_.at(hostId)->Local();
    return {local.address().to_string(), local.port()};
}

int32_t DatagramTransport::Connect(int32_t hostId, const EndPoint& remote) {
    return hosts_.at(hostId)->Connect(remote, Engine::Clock::Steady());
}

void DatagramTransport::Disconnect(int32_t hostId, int32_t connectionId) {
    const auto host = hosts_.find(hostId);
    if (host == hosts_.end()) return;
    if (const Connection* connection = host->second->Find(connectionId)) host->second->Disconnect(*connection);
}

DatagramError DatagramTransport::Send(int32_t hostId, int32_t connectionId, std::span<const uint8_t> message) {
    const auto host = hosts_.find(hostId);
    if (host == hosts_.end()) return DatagramError::WrongHost;
    Connection* connection = host->second->Find(connectionId);
    if (!connection) return DatagramError::WrongConnection;
    if (message.size() > MaxMessageSize) return DatagramError::MessageTooLong;
    if (!connection->HasRoom()) return DatagramError::NoResources;
    connection->Queue(message);
    host->second->SendDue(*connection, Engine::Clock::Steady());
    return DatagramError::Ok;
}

DatagramEvent DatagramTransport::Receive() {
    if (nextEvent_ == events_.size()) {
        const bool reportedAll = !events_.empty();
        events_.clear();
        nextEvent_ = 0;
        if (reportedAll) return {};  // polling again at once would let a flood hold the caller for ever
        const double now = Engine::Clock::Steady();
        for (const auto& [id, host] : hosts_) host->Poll(now, events_);
        if (events_.empty()) return {};
    }
    return std::move(events_[nextEvent_++]);
}

DatagramTransport::Connection* DatagramTransport::Find(int32_t hostId, int32_t connectionId) const {
    const auto host = hosts_.find(hostId);
    return host == hosts_.end() ? nullptr : host->second->Find(connectionId);
}

void DatagramTransport::SetPaused(int32_t hostId, int32_t connectionId, bool paused) {
    if (Connection* connection = Find(hostId, connectionId)) connection->IsPaused = paused;
}

EndPoint DatagramTransport::RemoteEndPoint(int32_t hostId, int32_t connectionId) const {
    const Connection* connection = Find(hostId, connectionId);
    return connection ? EndPoint{connection->Remote.address().to_string(), connection->Remote.port()} : EndPoint();
}

std::optional<int32_t> DatagramTransport::RoundTripMs(int32_t hostId, int32_t connectionId) const {
    const Connection* connection = Find(hostId, connectionId);
    if (!connection || !connection->RoundTrip) return std::nullopt;
    return static_cast<int32_t>(*connection->RoundTrip * 1000);
}

}  // namespace Vornholt::Net
