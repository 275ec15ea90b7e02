#pragma once

#include <cstdint>

namespace Vornholt::GameServerGameClientProtocol {

/// What a message of either direction has when it is addressed to one network instance of the match. Receivers ask for
/// it with `dynamic_cast<const IInstanceMessage*>(&message)`.
struct IInstanceMessage {
    int32_t InstanceId = 0;
};

}  // namespace Vornholt::GameServerGameClientProtocol
