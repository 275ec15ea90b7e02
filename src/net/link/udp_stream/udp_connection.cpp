#include "net/link/udp_stream/udp_connection.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "net/link/serializer_worker.h"
#include "net/link/udp_stream/udp_stream_deserializer.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net {

using namespace UdpStreamProtocol;

namespace {

const Engine::Logger udpLog = Engine::Logger::Get("UdpConnection");

constexpr int32_t windowSize = 10240;
constexpr int32_t longestRto = 60000;
constexpr int64_t defaultTimeout = 30000;
constexpr double pingDelayMs = 5000;
constexpr double timerPeriod = 0.05;

double NowMs() { return Engine::Clock::Steady() * 1000; }

template <class T>
std::shared_ptr<const Message> Numbered(decltype(T::PingNr) number) {
    auto message = std::make_shared<T>();
    message->PingNr = number;
    return message;
}

}  // namespace

UdpConnection::~UdpConnection() { InternClose(); }

void UdpConnection::Connect(const std::string& host, int32_t port) {
    const auto socket = UdpSocket::Open();
    const Lock lock(mutex_);
    Reset(socket, {}, false);
    socket->BeginConnect(host, port, [self = Self(), socket](const Failure& failure) {
        const Lock lock(self->mutex_);
        if (socket != self->socket_) return;
        if (failure) {
            self->InternClose();
            return self->Raise<ConnectionFailedEventArgs>(failure);
        }
        const auto onData = [weak = std::weak_ptr(self)](const UdpStreamDeserializer::Datagram& datagram) {
            if (const auto self = weak.lock()) self->OnUdpReceived(*datagram.Content);
        };
        std::make_shared<UdpStreamDeserializer>(socket, onData)->BeginDeserialize();
        self->Send(std::make_shared<ClientHello>());
    });
}

void UdpConnection::Connect(std::shared_ptr<UdpSocket> socket, const EndPoint& remote) {
    const Lock lock(mutex_);
    Reset(std::move(socket), remote, true);
}

void UdpConnection::Reset(std::shared_ptr<UdpSocket> socket, const EndPoint& remote, bool isServer) {
    InternClose();
    socket_ = std::move(socket);
    remote_ = remote;
    isServer_ = isServer;
    lastSeqNr_ = lastInSeqNr_ = -1;
    outCache_.clear();
    inCache_.clear();
    srtt_ = rttVar_ = 0;
    rto_ = 1000;
    firstPing_ = true;
    lastPingNr_ = 255;
    lastPing_ = -pingDelayMs;
    pingCache_.clear();
    lastTimestamp_ = NowMs();
    udpTimer_ = Engine::PoolTimer::Every(timerPeriod, [weak = std::weak_ptr(Self())] {
        if (const auto self = weak.lock()) self->OnTimer();
    });
}

void UdpConnection::OnTimer() {
    const Lock lock(mutex_);
    if (!socket_) return;
    const double now = NowMs();
    const int64_t idle = Timeout;
    const int64_t timeout = !connected_ ? ConnectTimeOutMs.load() : idle == -1 ? defaultTimeout : idle;
    if (timeout != -1 && now - lastTimestamp_ >= timeout) return Lose(FailureKind::TimeOut, "timeout exceeds");
    if (!connected_) return;

    if (now - lastPing_ >= pingDelayMs) {
        lastPing_ = now;
        pingCache_[++lastPingNr_] = now;
        Send(Numbered<Ping>(lastPingNr_));
    }
    bool sentAgain = false;
    for (auto& [number, packet] : outCache_) {
        if (now - packet.LastSendAttempt < rto_) continue;
        SendPacket(number, packet);
        sentAgain = true;
    }
    if (!sentAgain) return;
    for (int32_t* value : {&srtt_, &rttVar_, &rto_}) *value = std::min(2 * *value, longestRto);
}

void UdpConnection::Write(std::shared_ptr<const Message> message) {
    const Lock lock(mutex_);
    if (!socket_) return;
    const int32_t number = ++lastSeqNr_;
    if (!outCache_.empty() && number - outCache_.begin()->first >= windowSize) {
        return Lose(FailureKind::IO, "output buffer full");
    }
    SendPacket(number, outCache_[number] = {message});
    Raise<MessageSentEventArgs>(std::move(message));
}

void UdpConnection::SendPacket(int32_t number, Outgoing& outgoing) {
    outgoing.LastSendAttempt = NowMs();
    Send([number, payload = outgoing.Payload, &protocol = protocol_.Outgoing] {
        const auto encoded = protocol.Encode(*payload);
        auto packet = std::make_shared<Packet>();
        packet->seqNr = packet->ackNr = number;
        packet->data.emplace(encoded->Root().begin(), encoded->Root().end());
        return packet;
    });
}

void UdpConnection::Send(std::shared_ptr<const Message> message) {
    Send([message = std::move(message)] { return message; });
}

void UdpConnection::Send(std::function<std::shared_ptr<const Message>()> make) {
    SerializerWorker::ForConnections().Add([self = Self(), socket = socket_, remote = remote_, make = std::move(make)] {
        const auto done = [self, socket](const Failure& failure) {
            const Lock lock(self->mutex_);
            if (!failure || socket != self->socket_ || KindOf(failure) == FailureKind::Closed) return;
            self->InternClose();
            self->Raise<ConnectionLostEventArgs>(failure);
        };
        try {
            const auto message = make();
            const auto encoded = UdpStreamProtocol::BaseMessage::Protocol.Encode(*message);
            if (udpLog.IsEnabled(Engine::LogLevel::Info)) {
                udpLog.Info("send " + message->ToString() + " size: " + std::to_string(encoded->Root().size()));
            }
            const Bytes datagram(encoded->Root().begin(), encoded->Root().end());
            socket->BeginSend(std::make_shared<Bytes>(datagram), remote, done);
        } catch (...) {
            done(std::current_exception());
        }
    });
}

void UdpConnection::OnUdpReceived(const Message& message) {
    const Lock lock(mutex_);
    if (!socket_) return;
    try {
        if (dynamic_cast<const ServerHello*>(&message)) {
            if (!std::exchange(connected_, true)) Raise<ConnectionEstablishedEventArgs>();
        } else if (dynamic_cast<const ClientHello*>(&message)) {
            connected_ = true;
            Send(std::make_shared<ServerHello>());
        } else if (const auto* ping = dynamic_cast<const Ping*>(&message)) {
            Send(Numbered<PingAck>(ping->PingNr));
        } else if (const auto* pingAck = dynamic_cast<const PingAck*>(&message)) {
            OnPingAck(pingAck->PingNr);
        } else if (const auto* packet = dynamic_cast<const Packet*>(&message)) {
            OnPacket(*packet);
        } else if (const auto* packetAck = dynamic_cast<const PacketAck*>(&message)) {
            lastTimestamp_ = NowMs();
            outCache_.erase(packetAck->AckNr);
        } else if (dynamic_cast<const Bye*>(&message)) {
            Lose(FailureKind::IO, "remote side closed connection");
        }
    } catch (...) {
        InternClose();
        Raise<ConnectionExceptionEventArgs>(std::current_exception());
    }
}

void UdpConnection::OnPacket(const Packet& packet) {
    lastTimestamp_ = NowMs();
    if (packet.seqNr && *packet.seqNr - static_cast<int64_t>(lastInSeqNr_) > windowSize) return;
    if (packet.ackNr) {
        auto answer = std::make_shared<PacketAck>();
        answer->AckNr = *packet.ackNr;
        Send(std::move(answer));
    }
    if (packet.seqNr && *packet.seqNr <= lastInSeqNr_) return;  // a duplicate
    std::shared_ptr<const Message> payload = protocol_.Incoming.Decode(packet.data.value_or(Bytes()));
    if (!packet.seqNr) return Raise<MessageReceivedEventArgs>(std::move(payload));

    inCache_.emplace(*packet.seqNr, std::move(payload));
    while (!inCache_.empty() && inCache_.begin()->first == lastInSeqNr_ + 1) {
        Raise<MessageReceivedEventArgs>(std::move(inCache_.begin()->second));
        inCache_.erase(inCache_.begin());
        ++lastInSeqNr_;
    }
}

void UdpConnection::OnPingAck(uint8_t pingNr) {
    const auto sent = pingCache_.find(pingNr);
    if (sent == pingCache_.end()) return;
    const auto sample = static_cast<int32_t>(std::min<double>(NowMs() - sent->second, longestRto));
    pingCache_.erase(sent);
    if (std::exchange(firstPing_, false)) {
        srtt_ = sample;
        rttVar_ = sample / 2;
    } else {
        rttVar_ = std::abs(srtt_ - sample) / 2 + rttVar_ / 2;
        srtt_ = sample / 2 + srtt_ / 2;
    }
    rto_ = std::clamp(srtt_ + 4 * rttVar_, 1, longestRto);
}

void UdpConnection::BeginReceiveProxyString() {
    Raise<ProxyStringEventArgs>(std::make_shared<AWSProxyString>(AWSProxyString{"UDP4", "0.0.0.0", 0, "0.0.0.0", 0}));
}

void UdpConnection::Close() {
    const Lock lock(mutex_);
    if (!socket_) return;
    Send(std::make_shared<Bye>());
    if (!isServer_) {  // after the farewell has left
        SerializerWorker::ForConnections().Add([socket = socket_] { socket->Close(); });
    }
    socket_ = nullptr;
    InternClose();
}

void UdpConnection::InternClose() {
    connected_ = false;
    udpTimer_ = {};
    if (socket_ && !isServer_) socket_->Close();
    socket_ = nullptr;
}

void UdpConnection::Lose(FailureKind kind, const std::string& text) {
    InternClose();
    Raise<ConnectionLostEventArgs>(MakeFailure(kind, text));
}

EndPoint UdpConnection::RemoteEndPoint() const {
    const Lock lock(mutex_);
    return remote_;
}

float UdpConnection::PingMs() const {
    const Lock lock(mutex_);
    return firstPing_ ? std::numeric_limits<float>::quiet_NaN() : static_cast<float>(srtt_);
}

bool UdpConnection::IsNew() const {
    const Lock lock(mutex_);
    return lastInSeqNr_ == -1 && inCache_.empty();
}

}  // namespace Vornholt::Net
