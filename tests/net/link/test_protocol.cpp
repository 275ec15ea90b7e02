/*
 * Defines the number each message type has on the wire, the two serializers built from these rows,
 * and the waiting loop of the tests.
 */
#include "net/link/test_protocol.h"

#include <chrono>
#include <thread>

#include "net/wire/codec.h"

namespace Vornholt::Net::Test {

constinit const MessageRows toServerRows = {Tag<ToServer::Say>(1), Tag<ToServer::Wave>(2)};
constinit const MessageRows toClientRows = {Tag<ToClient::Echo>(1)};

const Serializer ToServerSerializer = SerializerOf<ToServer::BaseMessage>({toServerRows});
const Serializer ToClientSerializer = SerializerOf<ToClient::BaseMessage>({toClientRows});

bool PumpUntil(const std::function<void()>& step, const std::function<bool()>& done) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    // Runs the step before the first check, so even a condition that already holds gets one pass.
    // The time is looked at only after a failed check, so a late success still counts.
    for (step(); !done(); step()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}

}  // namespace Vornholt::Net::Test
