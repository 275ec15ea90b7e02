#include "net/link/udp_stream/udp_stream_deserializer.h"

#include "engine/core/log.h"
#include "net/wire/serializer.h"

namespace Vornholt::Net {

void UdpStreamDeserializer::BeginDeserialize() {
    static const Engine::Logger log = Engine::Logger::Get("UdpStreamDeserializer");
    socket_->BeginReceive([self = shared_from_this()](std::span<const uint8_t> bytes, const EndPoint& sender,
                                                      const Failure& failure) {
        if (KindOf(failure) == FailureKind::Closed) return;
        if (!failure) {
            try {
                const std::shared_ptr<const Message> message = UdpStreamProtocol::BaseMessage::Protocol.Decode(bytes);
                if (log.IsEnabled(Engine::LogLevel::Info)) {
                    log.Info("received: " + message->ToString() + " size: " + std::to_string(bytes.size()));
                }
                self->onDataReceived_({sender, message});
            } catch (const std::exception& exception) {
                log.Debug("not a message from " + sender.ToString() + ": " + exception.what());
            }
        }
        self->BeginDeserialize();
    });
}

}  // namespace Vornholt::Net
