/*
 * Turns the type of a message into names for people to read.
 */
#include "net/wire/message.h"

#include "engine/core/type.h"

namespace Vornholt::Net {

std::string FullName(MessageType type) { return Engine::FullName(*type); }

std::string ShortName(MessageType type) {
    const std::string name = FullName(type);
    // Without a dot, npos + 1 wraps to 0 and the whole name stays.
    return name.substr(name.rfind('.') + 1);
}

}  // namespace Vornholt::Net
