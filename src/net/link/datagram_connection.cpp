#include "net/link/datagram_connection.h"

#include <limits>

#include "engine/core/log.h"
#include "net/link/datagram_worker.h"
#include "net/link/frame.h"
#include "net/link/serializer_worker.h"
#include "net/transport/udp_socket.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net {

namespace {

const Engine::Logger datagramLog = Engine::Logger::Get("DatagramConnection");

DatagramTransport& Transport() { return DatagramWorker::Instance().Transport(); }

}  // namespace

DatagramConnection::~DatagramConnection() { Close(); }

void DatagramConnection::Connect(const std::string& host, int32_t port) {
    Close();
    try {
        const EndPoint remote{ResolveAddress(host), port};
        const bool isVersion6 = remote.Address.find(':') != remote.Address.npos;
        hostId_ = DatagramWorker::Instance().AddHost({isVersion6 ? "::" : "0.0.0.0", 0});
        isServer_ = false;
        connectionId_ = Transport().Connect(hostId_, remote);
        DatagramWorker::Instance().AddListener(hostId_, connectionId_,
                                               std::static_pointer_cast<DatagramConnection>(shared_from_this()));
    } catch (...) {
        Raise<ConnectionFailedEventArgs>(std::current_exception());
    }
}

void DatagramConnection::Connect(int32_t hostId, int32_t connectionId) {
    Close();
    hostId_ = hostId;
    connectionId_ = connectionId;
    isServer_ = true;
    DatagramWorker::Instance().AddListener(hostId_, connectionId_,
                                           std::static_pointer_cast<DatagramConnection>(shared_from_this()));
}

void DatagramConnection::Close() {
    frame_.clear();
    unhandledMessages_ = 0;
    if (hostId_ == -1) return;
    DatagramWorker::Instance().RemoveListener(hostId_, connectionId_);
    Transport().Disconnect(hostId_, connectionId_);
    if (!isServer_) DatagramWorker::Instance().RemoveHost(hostId_);
    hostId_ = connectionId_ = -1;
}

void DatagramConnection::CloseWith(const Failure& failure) {
    Close();
    Raise<ConnectionExceptionEventArgs>(failure);
}

void DatagramConnection::Write(std::shared_ptr<const Message> message) {
    SerializerWorker::ForConnections().Add(
        [&outgoing = protocol_.Outgoing, hostId = hostId_.load(), connectionId = connectionId_.load(), message] {
            try {
                const auto encoded = outgoing.Encode(*message);
                DatagramWorker::Instance().AddSendEvent(hostId, connectionId, {encoded, &encoded->Frame});
            } catch (const std::exception& exception) {
                datagramLog.Error("a message cannot be encoded and is lost", exception);
            }
        });
    Raise<MessageSentEventArgs>(std::move(message));
}

float DatagramConnection::PingMs() const {
    const auto roundTrip = Transport().RoundTripMs(hostId_, connectionId_);
    return roundTrip ? static_cast<float>(*roundTrip) : std::numeric_limits<float>::quiet_NaN();
}

void DatagramConnection::OnEvent(const DatagramEvent& event) {
    if (event.Error != DatagramError::Ok) {
        return CloseWith(MakeFailure(FailureKind::IO, std::string("network error ") + NameOf(event.Error)));
    }
    switch (event.Type) {
        case DatagramEvent::Kind::Connect:
            return Raise<ConnectionEstablishedEventArgs>();
        case DatagramEvent::Kind::Disconnect:
            Close();
            return Raise<ConnectionLostEventArgs>(MakeFailure(FailureKind::IO, "disconnect"));
        case DatagramEvent::Kind::Data:
            try {
                return OnData(event.Data);
            } catch (...) {
                return CloseWith(std::current_exception());
            }
        case DatagramEvent::Kind::Nothing:
            return;
    }
}

void DatagramConnection::OnData(std::span<const uint8_t> datagram) {
    // A frame always begins a datagram and ends one.
    const FrameHeader header = ReadFrameHeader(frame_.empty() ? datagram : frame_, protocol_.IncomingFrameLimit);
    if (header.PrefixSize == 0) throw NetworkException(FailureKind::Other, "a frame begins with half a length");
    frame_.insert(frame_.end(), datagram.begin(), datagram.end());
    if (frame_.size() > header.FrameSize) throw NetworkException(FailureKind::Other, "a frame is longer than it says");
    if (frame_.size() < header.FrameSize) return;
    std::shared_ptr<const Message> message = protocol_.Incoming.Decode(std::span(frame_).subspan(header.PrefixSize));
    frame_.clear();
    Raise<MessageReceivedEventArgs>(std::move(message));
    if (++unhandledMessages_ == MessagesPerStep) AwaitOwner();
}

void DatagramConnection::AwaitOwner() {
    Transport().SetPaused(hostId_, connectionId_, true);
    WhenHandled([self = std::static_pointer_cast<DatagramConnection>(shared_from_this())] {
        self->unhandledMessages_ = 0;
        Transport().SetPaused(self->hostId_, self->connectionId_, false);
    });
}

EndPoint DatagramConnection::RemoteEndPoint() const { return Transport().RemoteEndPoint(hostId_, connectionId_); }

}  // namespace Vornholt::Net
